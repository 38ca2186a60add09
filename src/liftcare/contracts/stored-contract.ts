import type { OfEntity } from '@/approvals/own-entity'
import { $api } from '@/frame/requests/http'
import { foundOrNone } from '@/kit/requests/rejections'
import type { Id } from '@/kit/values/ids'
import type { Typed } from '../schedules/lift-entry'
import {
  loadedAgreement,
  rowsIn,
  type AgreementCustomer,
  type AgreementLists,
  type LoadedAgreement,
  type StoredAgreement,
  type StoredVisits,
} from '../schedules/stored'
import { withDaysAsPlanned } from '../schedules/visits'
import { readDemerges } from './demerge/stored-demerges'
import { withFlag, type StoredDeposit } from './deposits/deposit'

export interface ContractRecord extends AgreementCustomer, OfEntity {
  id: number
  contract_no: string
  customer_id: number
  status: string
  /** The version that was loaded. */
  version: number | null
  quotation_detail_id: number | null
  created_by: number | null
  lift_ids: number[]
  /** The lifts that have left the contract, and those that are to leave. */
  demerged_ids: number[] | null
  new_demerged_ids: number[] | null
  /** The contract that has replaced this one. The server may leave it out. */
  new_contract_id?: number | null
  cancel_flag: boolean | null
  reason_for_cancel: number | null
  cancellation_date: string | null
  /** Set if the approvers rejected the contract or sent it back. */
  reason_for_rejection?: string | null
  rejected_on?: string | null
  resubmitted_on?: string | null
}

export interface ContractAnswer extends StoredAgreement<ContractRecord> {
  lift_dataset: (StoredAgreement<ContractRecord>['lift_dataset'][number] & {
    policy_type_id: number | null
    /** What the lift owes, and the amounts that apply if it leaves today. */
    outstanding: Typed
    D_accured: Typed
    D_inadvance: Typed
    adjustment_value: Typed
  })[]
  visit_schedule: StoredVisits
  payment_schedule:
    | (NonNullable<StoredAgreement<ContractRecord>['payment_schedule']> & {
        cust_agreement_no: string | null
        work_order_no: string | null
      })
    | null
  deposits: StoredDeposit[]
  merger_details: MergedLift[]
}

/** A lift from a contract that this one has replaced. */
export interface MergedLift {
  contract_no: string | null
  lift_code: string | null
  payment_date: string | null
  accured: Typed
  inadvance: Typed
}

export interface LoadedContract extends LoadedAgreement<ContractRecord> {
  answer: ContractAnswer
}

/** Adds the lifts that have left the contract, if the server does not send them with it. */
async function withLeavers(record: ContractRecord, id: Id): Promise<ContractRecord> {
  if (record.demerged_ids !== undefined) return record
  const demerges = await foundOrNone(readDemerges(id))
  return { ...record, demerged_ids: demerges.flatMap(({ active, lift_id }) => (active && lift_id) || []) }
}

/** Loads a contract as the server sends it. Version 0 is the latest. */
export async function readStoredContract(id: Id, version = 0): Promise<ContractAnswer> {
  const params = { contract_detail_id: id, version, view_screen: true }
  const { data } = await $api.get<ContractAnswer>('/contract_details_edit', { params })
  const { visits, ...rows } = rowsIn(data, data.visit_schedule)
  return {
    ...data,
    ...rows,
    visit_schedule: visits,
    data: version ? data.data : await withLeavers(data.data, id),
    // Most contracts have neither, and the server may leave them out.
    deposits: (data.deposits ?? []).map(withFlag),
    merger_details: data.merger_details ?? [],
  }
}

/** Returns the latest version of a contract without its rows. */
export const readContractRecord = async (id: Id) => (await readStoredContract(id)).data

/** Loads a contract with all its rows, in the form in which pages show it and calculate with it. */
export async function readContract(id: Id, lists: AgreementLists, version = 0): Promise<LoadedContract> {
  const answer = await readStoredContract(id, version)
  return { ...loadedAgreement(answer, answer.visit_schedule, lists), answer }
}

/** Loads a contract for a page that does not edit its schedule. */
export async function readShownContract(id: Id, lists: AgreementLists): Promise<LoadedContract> {
  const contract = await readContract(id, lists)
  return { ...contract, lifts: contract.lifts.map(withDaysAsPlanned) }
}
