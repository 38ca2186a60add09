import { closedQuotations } from '@/approvals/kinds'
import type { OfEntity } from '@/approvals/own-entity'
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

export interface QuotationRecord extends AgreementCustomer, OfEntity {
  id: number
  quotation_no: string
  customer_id: number
  status: string
  created_by?: number | null
  /** Set if the approvers rejected the quotation or sent it back. */
  reason_for_rejection?: string | null
  rejected_on?: string | null
  resubmitted_on?: string | null
  /** Set if the quotation was cancelled. */
  reason_for_cancellation?: string | null
  cancelled_by?: number | null
  cancelled_on?: string | null
  /** The version that was loaded. */
  version: number | null
  lift_ids: number[]
  terms_and_condition_ids: number[] | null
  /** The contracts that the quotation merges, and those that it renews. */
  merger_contract_ids: number[] | null
  renewal_contract_ids: number[] | null
  /** The contracts whose lifts change their customer with this quotation. The server uses either name. */
  change_customer_ids?: number[] | null
  change_customer_contract_ids?: number[] | null
}

/** Whether lifts change their customer with this quotation. */
export const changesCustomer = (quotation: QuotationRecord) =>
  Boolean(quotation.change_customer_ids?.length || quotation.change_customer_contract_ids?.length)

/** Whether the quotation can no longer be changed: it was rejected or cancelled, or has a contract. */
export const isClosed = ({ status }: QuotationRecord) => closedQuotations.has(status)

/** Whether the quotation was rejected, sent back or cancelled. */
export const isRefused = ({ status }: QuotationRecord) =>
  ['Quotation Rejected', 'Quotation Resubmitted', 'Quotation Cancelled'].includes(status)

export type LoadedQuotation = LoadedAgreement<QuotationRecord>

type StoredQuotation = StoredAgreement<QuotationRecord> & { quotation_visit_schedule: StoredVisits }

/** Loads a quotation as the server sends it. Version 0 is the latest. */
export async function readStoredQuotation(id: Id, version = 0): Promise<StoredQuotation> {
  const params = { quotation_detail_id: id, version, view_screen: true }
  const { data } = await $api.get<StoredQuotation>('/quotation_details_edit', { params })
  const { visits, ...rows } = rowsIn(data, data.quotation_visit_schedule)
  return { ...data, ...rows, quotation_visit_schedule: visits }
}

/** Returns the latest version of a quotation without its rows. */
export const readQuotationRecord = async (id: Id) => (await readStoredQuotation(id)).data

/** Loads a quotation with all its rows, in the form in which pages show it and calculate with it. */
export async function readQuotation(id: Id, lists: AgreementLists, version = 0): Promise<LoadedQuotation> {
  const stored = await readStoredQuotation(id, version)
  return loadedAgreement(stored, stored.quotation_visit_schedule, lists)
}
