/*
 * Holds what a user enters for a receipt and maps it to the field names sent to the server.
 * Bookings and corrections share that mapping, so a change to it affects both.
 */
import { session } from '@/frame/session/session'
import { today } from '@/kit/values/dates'
import type { Id } from '@/kit/values/ids'
import { hundredths } from '@/kit/values/money'
import type { Amount } from '../bills/bill'

/** What the user enters for a receipt. */
export interface ReceiptForm {
  receipt_date: string | null
  mode_of_receipt: Id | null
  instrument_no: string
  instrument_date: string | null
  amount: Amount
  client_ded: Amount
  narrations: Id | null
  payment_received: Id | null
  bank_name: Id | null
}

export const emptyReceipt = (amount: Amount = 0): ReceiptForm => ({
  receipt_date: today(),
  mode_of_receipt: null,
  instrument_no: '',
  instrument_date: null,
  amount,
  client_ded: 0,
  narrations: null,
  payment_received: null,
  bank_name: null,
})

/** Lets the client's deduction follow the deductions from the bills, if it was equal to them before. */
export function followDeductions(form: ReceiptForm, before: number, now: number) {
  // Compares whole hundredths. With 50 before and 70 now, a deduction of 50 becomes 70, but one
  // entered as 60 stays.
  if (hundredths(form.client_ded) === hundredths(before)) form.client_ded = now
}

/**
 * Booking also looks for its own earlier attempt by `instno` and `amt`, so a retry depends on
 * these two keys.
 */
export const receiptFields = (form: ReceiptForm, contract_id: Id | null) => ({
  contract_id,
  rcptdt: form.receipt_date,
  instdt: form.instrument_date,
  instno: form.instrument_no,
  amt: form.amount,
  dedamt: form.client_ded,
  receipt_narration_id: form.narrations,
  mode_of_receipt_id: form.mode_of_receipt,
  payment_received_id: form.payment_received,
  bank_id: form.bank_name,
})

/**
 * Adds who made the correction; a new receipt carries `created_by` instead.
 */
export const changedFields = (form: ReceiptForm, contract: Id | null) => ({
  ...receiptFields(form, contract),
  updated_by: session.number('USER_ID'),
})
