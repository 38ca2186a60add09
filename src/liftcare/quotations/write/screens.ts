import { screensOf } from '../../screens-of'

/** Where quotations are made and changed. */
export const quotationForms = screensOf('SCN_FMS_QUOTATION', [
  ['/Quotation/Create', 'quotation_create', 'add_screen', () => import('./QuotationCreate.vue')],
  ['/Quotation/Edit/:id', 'quotation_edit', 'landing', () => import('./QuotationEdit.vue')],
])
