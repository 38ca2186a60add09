/*
 * Maps the customer addresses to pages that load on demand, each with the page code and type of
 * its right. The list of customers and the choice of recipients for a survey share one component,
 * which tells them apart by its props.
 */
import { screen, type ScreenRoute } from '@/frame/routing/screen-route'

/**
 * `/customer?kind=Vendor` passes `opens: 'Vendor'`, and `/customer/survey/1/Customer/Once` passes
 * `survey` with id "1", type "Customer" and frequency "Once".
 */
export const customerRoutes: ScreenRoute[] = [
  screen(
    '/customer',
    'tenant_customer_landing',
    () => import('./TenantCustomerLanding.vue'),
    { page_code: 'SCN_VISIT_CUSTOMER', page_type: 'landing' },
    ({ query }) => ({ opens: query.kind }),
  ),
  screen(
    '/customer/add/:value',
    'tenant_customer_add',
    () => import('./TenantCustomerAdd.vue'),
    { page_code: 'SCN_VISIT_CUSTOMER', page_type: 'add_screen' },
    true,
  ),
  screen(
    '/customer/edit/:id',
    'tenant_customer_edit',
    () => import('./TenantCustomerEdit.vue'),
    { page_code: 'SCN_REGION', page_type: 'edit_screen' },
    true,
  ),
  screen(
    '/customer/survey/:id/:type/:frequency',
    'survey_customer_page',
    () => import('./TenantCustomerLanding.vue'),
    { page_code: 'SCN_SURVEY', page_type: 'edit_screen' },
    ({ params }) => ({ survey: params }),
  ),
  screen('/customer_report', 'customer_report', () => import('./CustomerReport.vue'), {
    page_code: 'SCN_CUSTOMER_TARGET_REPORT',
    page_type: 'landing',
  }),
]
