import { screensOf } from '../screens-of'

/** The screens for material requests, quotations and contracts. */
export const materialPages = [
  ...screensOf('SCN_FMS_MR_LANDING', [
    ['/mr_landing', 'material_request_landing', 'landing', () => import('./MaterialRequestLanding.vue')],
    [
      '/mr_approval/:id',
      'material_request_approval',
      'landing',
      () => import('./MaterialRequestApproval.vue'),
    ],
    ['/mr_view/:id', 'material_request_view', 'landing', () => import('./MaterialRequestView.vue')],
    ['/indent_landing', 'indent_landing', 'landing', () => import('./IndentLanding.vue')],
  ]),
  ...screensOf('SCN_FMS_MR_QUOTATION', [
    ['/mr_quotation', 'mr_quotation', 'landing', () => import('./MrQuotation.vue')],
  ]),
  ...screensOf('SCN_FMS_MR_CONTRACT', [
    ['/mr_contract_landing', 'mr_contract_landing', 'landing', () => import('./MrContractLanding.vue')],
  ]),
]
