import { ADD_OR_LOOK, screensOf } from '../screens-of'

/** The pages for contracts and their deposits. */
export const contractScreens = screensOf('SCN_FMS_CONTRACT', [
  ['/Contract', 'contract_landing', 'landing', () => import('./list/ContractLanding.vue')],
  ['/Contract/View/:id', 'contract_view', 'landing', () => import('./views/ContractView.vue')],
  ['/Contract/Demerge/:id', 'contract_demerge', 'landing', () => import('./demerge/ContractDemerge.vue')],
  ['/Contract/DemergeReview/:id', 'demerge_review', 'landing', () => import('./demerge/DemergeReview.vue')],
  ['/Contract/Create', 'contract_create', ADD_OR_LOOK, () => import('./write/ContractCreate.vue')],
  ['/deposits', 'deposits_landing', 'landing', () => import('./deposits/DepositsLanding.vue')],
  ['/deposits/add', 'deposit_form', 'landing', () => import('./deposits/DepositForm.vue')],
  ['/deposits/view/:id', 'deposit_view', 'landing', () => import('./deposits/DepositView.vue')],
  ['/Contract/Edit/:id', 'contract_edit', 'landing', () => import('./write/ContractEdit.vue')],
  [
    '/Contract/FromQuotation/:id',
    'contract_from_quotation',
    ADD_OR_LOOK,
    () => import('./write/ContractFromQuotation.vue'),
  ],
  [
    '/Contract/Merge/:customer_id/:lift_id',
    'merge_contract',
    ADD_OR_LOOK,
    () => import('./write/MergeContract.vue'),
  ],
  ['/contract_pdf/:id', 'contract_pdf', 'landing', () => import('./print/ContractPdf.vue')],
])
