import { $api } from '@/frame/requests/http'
import { path } from '@/kit/requests/path'
import { answerOr } from '@/kit/requests/shared-record'
import { isBlank, type Id } from '@/kit/values/ids'
import { isOn } from '@/kit/values/switches'
import type { RejectedRecord } from '../../approvals/refusal'
import { billOf, type Amount, type Bill, type StoredBill } from '../bills/bill'
import { readOpenBills } from './open-bills'
import type { ReceiptForm } from './receipt'

export interface StoredReceipt {
  rc_no?: string | null
  contract_no: string | null
  customer_name: string | null
  customer_code: string | null
  cont_id: Id | null
  mode_of_receipt_id: Id | null
  receipt_date: string | null
  instrument_no: string | null
  instrument_date: string | null
  client_deduction: Amount
  narration_id: Id | null
  amount_booked: Amount
  payment_received_id: Id | null
  bank_id: Id | null
  deposit_flag: boolean
  csr_flag: boolean
  previous_excess_amount: Amount
  current_excess_amount: Amount
  total_excess_amount?: Amount
}

/** Fields that the server may send if the approvers or the bank rejected the receipt. */
export interface RefusedReceipt extends Partial<RejectedRecord> {
  real_reason_for_rejection?: string | null
  real_rejected_by?: Id | null
  real_rejected_on?: string | null
}

export function rejectedReceipt(receipt: RefusedReceipt): RejectedRecord | undefined {
  const { status } = receipt
  if (status === 'Rejected') return { ...receipt, status }
  if (status !== 'Realization Rejected') return
  return {
    status,
    reason_for_rejection: receipt.real_reason_for_rejection,
    rejected_by: receipt.real_rejected_by,
    rejected_on: receipt.real_rejected_on,
  }
}

export const formOfReceipt = (receipt: StoredReceipt): ReceiptForm => ({
  receipt_date: receipt.receipt_date,
  mode_of_receipt: receipt.mode_of_receipt_id,
  instrument_no: receipt.instrument_no ?? '',
  instrument_date: receipt.instrument_date,
  amount: receipt.amount_booked,
  client_ded: receipt.client_deduction,
  narrations: receipt.narration_id,
  payment_received: receipt.payment_received_id,
  bank_name: receipt.bank_id,
})

/**
 * Loads a receipt with its bills. If it has not been allocated yet, these are the open bills of its contract.
 */
export async function readReceipt(id: Id) {
  const { data } = await $api.get<{
    data: StoredReceipt
    exist_flag: boolean
    billing_dataset: StoredBill[] | null
  }>(path`/get_receiptBill_approval_set/${id}`)
  const { deposit_flag, csr_flag } = data.data
  const receipt = { ...data.data, deposit_flag: isOn(deposit_flag), csr_flag: isOn(csr_flag) }
  return { receipt, isAllocated: isOn(data.exist_flag), bills: (data.billing_dataset ?? []).map(billOf) }
}

/** Loads the bills to which the receipt could be allocated if it belonged to another contract. */
export async function readBillsUnder(id: Id, contract: Id): Promise<{ bills: Bill[]; previous: Amount }> {
  const { data } = await $api.get<{ data: { excess: Amount } | null; billing_set: StoredBill[] | null }>(
    path`/get_receipt/byContract/${id}/${contract}`,
  )
  return { bills: (data.billing_set ?? []).map(billOf), previous: data.data?.excess ?? null }
}

type LoadedReceipt = Awaited<ReturnType<typeof readReceipt>>

/**
 * Adds the excess of earlier receipts to a receipt that still has to be allocated to its bills. It is saved without
 * this excess if the allocation is left to the first approval.
 */
export async function withEarlierExcess(id: Id, read: LoadedReceipt): Promise<LoadedReceipt> {
  const { cont_id, deposit_flag, previous_excess_amount: saved } = read.receipt
  if (read.isAllocated || deposit_flag || !cont_id) return read
  const under = await answerOr(undefined, () => readBillsUnder(id, cont_id))
  // An interrupted booking may have saved the excess. If so, the contract's own excess already includes this receipt.
  if (!under && !isBlank(saved)) return read
  const { previous } = under ?? (await readOpenBills(cont_id))
  return { ...read, receipt: { ...read.receipt, previous_excess_amount: Number(previous) } }
}
