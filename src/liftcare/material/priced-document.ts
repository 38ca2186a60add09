import type { Id } from '@/kit/values/ids'

/** The status of a material quotation until everyone has approved it. */
export const NEW_QUOTATION = 'Quotation Created'

export type PricedKind = 'MRQuotation' | 'MRContract'

/** A material quotation or contract in a list. */
export interface ListedDocument {
  mq_id?: Id
  mc_id?: Id
  quotation_no: string
  status?: string
  open_approved_users?: number[] | null
}

export const PRICED_TABS = {
  approved: { text: 'Approved', status: 'Approved' },
  pending: { text: 'Pending', status: 'Pending' },
  toapproved: { text: 'To be Approved', status: 'To_Be_Approved' },
  cancelled: { text: 'Cancelled', status: 'Cancelled' },
}
export type PricedTab = keyof typeof PRICED_TABS
