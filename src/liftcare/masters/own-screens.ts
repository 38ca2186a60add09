import { screen, type ScreenRoute } from '@/frame/screen-route'

/** A screen that takes the parameters of its path as properties. */
const page = (...route: Parameters<typeof screen>) => ({ ...screen(...route), props: true }) as ScreenRoute

/** Masters that keep sets of lines, or have a form like no other. */
export const ownScreens: ScreenRoute[] = [
  page('/route_mstr/group', 'route_mstr_group', () => import('./places/RouteGroupAdd.vue'), {
    page_code: 'SCN_FMS_ROUTE',
    page_type: 'add_screen',
  }),

  page('/reason', 'reason', () => import('./tickets/ReasonsLanding.vue'), {
    page_code: 'SCN_FMS_CANCELLATION_REASON',
    page_type: 'landing',
  }),
  page('/reason/add', 'reason_add', () => import('./tickets/ReasonsAdd.vue'), {
    page_code: 'SCN_FMS_CANCELLATION_REASON',
    page_type: 'add_screen',
  }),
  page('/reason/edit/:id', 'reason_edit', () => import('./tickets/ReasonsEdit.vue'), {
    page_code: 'SCN_FMS_CANCELLATION_REASON',
    page_type: 'edit_screen',
  }),

  page('/TicketDefinition', 'TicketDefinition', () => import('./tickets/TicketDefinitionLanding.vue'), {
    page_code: 'SCN_FMS_TICKET_DEFINITION',
    page_type: 'landing',
  }),
  page('/TicketDefinition/add', 'ticket_definition_add', () => import('./tickets/TicketDefinitionForm.vue'), {
    page_code: 'SCN_FMS_TICKET_DEFINITION',
    page_type: 'add_screen',
  }),
  page(
    '/TicketDefinition/edit/:id',
    'ticket_definition_edit',
    () => import('./tickets/TicketDefinitionForm.vue'),
    { page_code: 'SCN_FMS_TICKET_DEFINITION', page_type: 'edit_screen' },
  ),

  page(
    '/terms_and_conditions',
    'terms_and_conditions',
    () => import('./terms/TermsAndConditionsLanding.vue'),
    { page_code: 'SCN_FMS_TERMS', page_type: 'landing' },
  ),
  page(
    '/terms_and_conditions/edit/:id',
    'terms_and_conditions_edit',
    () => import('./terms/TermsAndConditionsEdit.vue'),
    { page_code: 'SCN_FMS_TERMS', page_type: 'edit_screen' },
  ),

  page('/price_mstr', 'price_mstr', () => import('./materials/PriceLanding.vue'), {
    page_code: 'SCN_FMS_PRICE_MASTER',
    page_type: 'landing',
  }),
  page('/price_mstr/add', 'price_mstr_add', () => import('./materials/PriceForm.vue'), {
    page_code: 'SCN_FMS_PRICE_MASTER',
    page_type: 'add_screen',
  }),
  page('/price_mstr/edit/:id', 'price_mstr_edit', () => import('./materials/PriceForm.vue'), {
    page_code: 'SCN_FMS_PRICE_MASTER',
    page_type: 'edit_screen',
  }),
  page(
    '/price_mstr/view/:item_mstr_id/:branch_id',
    'price_mstr_view',
    () => import('./materials/PriceView.vue'),
    { page_code: 'SCN_FMS_PRICE_MASTER', page_type: 'landing' },
  ),
]
