import { screensOf } from '../screens-of'

/** The pages for quotations. */
export const quotationScreens = screensOf('SCN_FMS_QUOTATION', [
  ['/Quotation', 'quotation_landing', 'landing', () => import('./list/QuotationLanding.vue')],
  ['/Quotation/Create', 'quotation_create', 'add_screen', () => import('./write/QuotationCreate.vue')],
  [
    '/Quotation/Merge',
    'lift_merger_quotation',
    'add_screen',
    () => import('./merge/LiftMergerQuotation.vue'),
  ],
  [
    '/Quotation/Renew',
    'lift_renewal_quotation',
    'add_screen',
    () => import('./merge/LiftRenewalQuotation.vue'),
  ],
  ['/Quotation/Edit/:id', 'quotation_edit', 'landing', () => import('./write/QuotationEdit.vue')],
  ['/Quotation/View/:id', 'quotation_view', 'landing', () => import('./views/QuotationView.vue')],
  [
    '/Quotation/Cancel/:id',
    'quotation_cancel_view',
    'landing',
    () => import('./views/QuotationCancelView.vue'),
  ],
  [
    '/Quotation/LiftCancel/:id',
    'quotation_lift_cancel_view',
    'delete_screen',
    () => import('./views/QuotationLiftCancelView.vue'),
  ],
  [
    '/Quotation/MergeReview/:id',
    'quotation_merge_review',
    'landing',
    () => import('./views/QuotationMergeReview.vue'),
  ],
  ['/quotation_pdf/:id', 'quotation_pdf', 'landing', () => import('./print/QuotationPdf.vue')],
])
