/*
 * Lists the routes of the masters that bring their own components, grouped by the screen code
 * passed to screensOf. Each entry gives a path, a name, the kind of screen and a function that
 * loads the component. Because the components are imported inside functions, their code is fetched
 * only when such a function is called. Paths with :id carry the record or type to open, while the
 * view of a price needs both an item and a branch.
 */
import type { ScreenRoute } from '@/frame/routing/screen-route'
import { screensOf } from '../screens-of'

/**
 * Shared by the add and edit routes, as is priceForm. Only the edit path has an :id, so a change
 * to either component affects both screens.
 */
const ticketDefinitionForm = () => import('./tickets/TicketDefinitionForm.vue')
const priceForm = () => import('./materials/PriceForm.vue')

/** Routes for masters whose forms are too special for the master engine. */
export const ownScreens: ScreenRoute[] = [
  ...screensOf('SCN_FMS_ROUTE', [
    [
      '/route_mstr/group',
      'route_mstr_group',
      'add_screen',
      () => import('@/masters/places/RouteGroupAdd.vue'),
    ],
  ]),
  ...screensOf('SCN_FMS_CANCELLATION_REASON', [
    ['/reason', 'reason', 'landing', () => import('./tickets/ReasonsLanding.vue')],
    ['/reason/add', 'reason_add', 'add_screen', () => import('./tickets/ReasonsAdd.vue')],
    ['/reason/edit/:id', 'reason_edit', 'edit_screen', () => import('./tickets/ReasonsEdit.vue')],
  ]),
  ...screensOf('SCN_FMS_TICKET_DEFINITION', [
    [
      '/TicketDefinition',
      'TicketDefinition',
      'landing',
      () => import('./tickets/TicketDefinitionLanding.vue'),
    ],
    ['/TicketDefinition/add', 'ticket_definition_add', 'add_screen', ticketDefinitionForm],
    ['/TicketDefinition/edit/:id', 'ticket_definition_edit', 'edit_screen', ticketDefinitionForm],
  ]),
  ...screensOf('SCN_FMS_TERMS', [
    [
      '/terms_and_conditions',
      'terms_and_conditions',
      'landing',
      () => import('./terms/TermsAndConditionsLanding.vue'),
    ],
    [
      '/terms_and_conditions/edit/:id',
      'terms_and_conditions_edit',
      'edit_screen',
      () => import('./terms/TermsAndConditionsEdit.vue'),
    ],
  ]),
  ...screensOf('SCN_FMS_PRICE_MASTER', [
    ['/price_mstr', 'price_mstr', 'landing', () => import('./materials/PriceLanding.vue')],
    ['/price_mstr/add', 'price_mstr_add', 'add_screen', priceForm],
    ['/price_mstr/edit/:id', 'price_mstr_edit', 'edit_screen', priceForm],
    [
      '/price_mstr/view/:item_mstr_id/:branch_id',
      'price_mstr_view',
      'landing',
      () => import('./materials/PriceView.vue'),
    ],
  ]),
]
