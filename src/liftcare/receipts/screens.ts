import { screensOf } from '../screens-of'

/** The pages for receipts and for outstanding amounts. */
export const receiptScreens = [
  ...screensOf('SCN_FMS_RECEIPT', [
    ['/receipt', 'receipt_landing', 'landing', () => import('./list/ReceiptLanding.vue')],
    ['/receipt/add', 'receipt_entry', 'add_screen', () => import('./form/ReceiptEntry.vue')],
    ['/receipt/edit/:id', 'receipt_edit_approval', 'landing', () => import('./form/ReceiptEditApproval.vue')],
    ['/receipt/view/:id', 'receipt_view', 'landing', () => import('./ReceiptView.vue')],
  ]),
  ...screensOf('SCN_FMS_OUTSTANDING', [
    ['/outstanding_report', 'outstanding_report', 'landing', () => import('./OutstandingReport.vue')],
  ]),
]
