import { screensOf } from '../screens-of'

/** The pages for bills. */
export const billingScreens = screensOf('SCN_FMS_BILLING', [
  ['/billing', 'billing_landing', 'landing', () => import('./BillingLanding.vue')],
  ['/billingPDF/:id', 'bill_print', 'landing', () => import('./print/BillPrint.vue')],
])
