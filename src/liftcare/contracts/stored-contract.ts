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
import type { StoredDeposit } from './deposits/deposit'

export interface ContractRecord extends AgreementCustomer {
  id: number
  contract_no: string
  customer_id: number
  status: string
  /** The version that was read. */
  version: number | null
  quotation_detail_id: number | null
  lift_ids: number[]
  /** The lifts that have left it, and those that want to. */
  demerged_ids: number[] | null
  new_demerged_ids: number[] | null
  cancel_flag: boolean | null
}

interface ContractAnswer extends StoredAgreement<ContractRecord> {
  lift_dataset: (StoredAgreement<ContractRecord>['lift_dataset'][number] & {
    policy_type_id: number | null
  })[]
  visit_schedule: StoredVisits
  payment_schedule:
    | (NonNullable<StoredAgreement<ContractRecord>['payment_schedule']> & {
        cust_agreement_no: string | null
        work_order_no: string | null
      })
    | null
  deposits: StoredDeposit[]
}

export interface LoadedContract extends LoadedAgreement<ContractRecord> {
  answer: ContractAnswer
}

/** A contract as the back end answers it; version 0 is the latest. */
export async function readStoredContract(id: Id, version = 0): Promise<ContractAnswer> {
  const params = { contract_detail_id: id, version, view_screen: true }
  return (await $api.get<ContractAnswer>('/contract_details_edit', { params })).data
}

/** The same with all its rows, in the form in which pages show it and reckon with it. */
export async function readContract(id: Id, lists: AgreementLists, version = 0): Promise<LoadedContract> {
  const answer = await readStoredContract(id, version)
  return { ...loadedAgreement(answer, answer.visit_schedule, lists), answer }
}
