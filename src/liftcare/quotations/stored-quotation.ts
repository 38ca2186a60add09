import { $api } from '@/frame/http'
import type { Id } from '@/kit/values/ids'
import {
  loadedAgreement,
  type AgreementCustomer,
  type AgreementLists,
  type LoadedAgreement,
  type StoredAgreement,
  type StoredVisits,
} from '../schedules/stored'

export interface QuotationRecord extends AgreementCustomer {
  id: number
  quotation_no: string
  customer_id: number
  status: string
  /** The version that was read. */
  version: number | null
  lift_ids: number[]
  terms_and_condition_ids: number[] | null
  /** The contracts that it merges, and those that it renews. */
  merger_contract_ids: number[] | null
  renewal_contract_ids: number[] | null
}

export type LoadedQuotation = LoadedAgreement<QuotationRecord>

/** A quotation with all its rows in a version; 0 is the latest. */
export async function readQuotation(id: Id, lists: AgreementLists, version = 0): Promise<LoadedQuotation> {
  const params = { quotation_detail_id: id, version, view_screen: true }
  const { data } = await $api.get<
    StoredAgreement<QuotationRecord> & { quotation_visit_schedule: StoredVisits }
  >('/quotation_details_edit', { params })
  return loadedAgreement(data, data.quotation_visit_schedule, lists)
}
