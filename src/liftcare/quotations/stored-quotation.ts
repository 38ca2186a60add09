import { $api } from '@/frame/requests/http'
import type { Id } from '@/kit/values/ids'
import {
  loadedAgreement,
  rowsIn,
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
  created_by?: number | null
  /** Where its approvers have refused it, or sent it back. */
  reason_for_rejection?: string | null
  rejected_on?: string | null
  resubmitted_on?: string | null
  /** Where it was cancelled. */
  reason_for_cancellation?: string | null
  cancelled_by?: number | null
  cancelled_on?: string | null
  /** The version that was read. */
  version: number | null
  lift_ids: number[]
  terms_and_condition_ids: number[] | null
  /** The contracts that it merges, and those that it renews. */
  merger_contract_ids: number[] | null
  renewal_contract_ids: number[] | null
  /** Those whose lifts change their customer with it. */
  change_customer_contract_ids: number[] | null
}

/** Refused, cancelled, or a contract by now: nobody changes it any more. */
export const isClosed = ({ status }: QuotationRecord) =>
  ['Quotation Rejected', 'Quotation Cancelled', 'Contract Created'].includes(status)

/** Whether its approvers have rejected it or sent it back, or somebody has cancelled it. */
export const isRefused = ({ status }: QuotationRecord) =>
  ['Quotation Rejected', 'Quotation Resubmitted', 'Quotation Cancelled'].includes(status)

export type LoadedQuotation = LoadedAgreement<QuotationRecord>

type StoredQuotation = StoredAgreement<QuotationRecord> & { quotation_visit_schedule: StoredVisits }

/** A quotation as the back end answers it; version 0 is the latest. */
export async function readStoredQuotation(id: Id, version = 0): Promise<StoredQuotation> {
  const params = { quotation_detail_id: id, version, view_screen: true }
  const { data } = await $api.get<StoredQuotation>('/quotation_details_edit', { params })
  const { visits, ...rows } = rowsIn(data, data.quotation_visit_schedule)
  return { ...data, ...rows, quotation_visit_schedule: visits }
}

/** The quotation alone, as it stands now. */
export const readQuotationRecord = async (id: Id) => (await readStoredQuotation(id)).data

/** The same with all its rows, in the form in which pages show it and reckon with it. */
export async function readQuotation(id: Id, lists: AgreementLists, version = 0): Promise<LoadedQuotation> {
  const stored = await readStoredQuotation(id, version)
  return loadedAgreement(stored, stored.quotation_visit_schedule, lists)
}
