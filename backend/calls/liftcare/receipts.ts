/*
 * Records payments on contracts and spreads them over the contracts' bills. A receipt is created
 * first, may take up a deposit of its contract, and later moves on through status changes for
 * approval and for the bank's realization. Allocations and their deductions are stored separately
 * and point back to the receipt, so the receipt must exist before them. What is still due and what
 * is in excess comes from the receipt-bills mechanism, and the calls here only filter it and name
 * it as each page expects. Changes to receipts, allocations and deductions go through `openTo`
 * with the receipt's id, which ties them to that receipt's state.
 */
import type { Call, Calls } from '../../engine/call'
import { present, presenter } from '../../engine/present'
import { Refusal } from '../../engine/refusal'
import { seenRow, visibleRow } from '../../engine/scope'
import type { Row, Table } from '../../engine/table'
import { isRecord, same, toBoolean, toId, words } from '../../engine/values'
import { forMeToApprove, inState } from '../../mechanisms/approvals/state'
import { openApprovers } from '../../mechanisms/approvals/rounds'
import { bulk } from '../../mechanisms/bulk'
import { holding, list } from '../../mechanisms/list'
import {
  allocatedReceipt,
  billsOf,
  billsOfReceipt,
  excessOf,
  receiptsOf,
} from '../../mechanisms/liftcare/receipt-bills'
import { inUserScope } from '../../mechanisms/user-scope'
import { openTo } from '../../mechanisms/versions'
import { addRow, changeRow, readFields, sentRows, storeOne } from '../../mechanisms/write'
import { findTable } from '../../tables'
import { unapproved } from '../../tables/states'

const receipts = findTable('receipt')
const customers = findTable('customer_dtl')
const allocations = findTable('receipt_bill_allocation')
const deductions = findTable('receipt_deductions')

/**
 * Builds the list once, when the module loads, and returns a handler that only prepares the query
 * before passing the call on. Columns in `more` are answered but not searched.
 */
const inTab = (when: ((call: Call) => (row: Row) => boolean)[], more = '') => {
  const answers = `status rc_no receipt_type contract_no customer_code customer_name branch instrument_no receipt_date
    amount_booked client_deduction realized_date realized_amount`
  const answer = list('receipt', {
    when,
    answers: `${answers} ${more}`,
    search: answers,
    by: `branch_id=contract_id.customer_id.branch payment_received_id contract_no_id=contract_id
      cust_code_id=contract_id.customer_id cust_name_id=contract_id.customer_id`,
    names: {
      receipt_type: ({ deposit_flag }) => (deposit_flag ? 'Deposit' : 'Contract'),
      instrument_no: 'instno',
      receipt_date: 'rcptdt',
      amount_booked: 'amt',
      client_deduction: 'dedamt',
      realized_date: 'realdt',
      realized_amount: 'realamt',
      open_approved_users: openApprovers('Receipt'),
    },
  })
  return (call: Call) => {
    // The address already says which list is meant.
    call.query.passOver('active', 'status')
    return answer(call)
  }
}
/** Selects approved receipts, including those that the bank has not paid. */
const isApproved = () => (row: Row) => !['Just Created', 'Rejected'].includes(String(row.status))
/** Final statuses of a receipt. */
const ENDED = new Set(['Rejected', 'Realization Accepted'])
/**
 * A receipt has no branch of its own here, so its scope is found through the contract and that
 * contract's customer.
 */
const ofUser = inUserScope('receipt', 'contract_id.customer_id.branch')

/**
 * Finds receipts of the contract that still await a decision. When a receipt is being edited, its
 * own id is passed as `but`, so that it does not count as another pending one.
 */
const pendingOf = (call: Call, but?: unknown) => ({
  data: receiptsOf(call.records, call.path.contract_id)
    .filter(({ id, status }) => status === 'Just Created' && !same(id, but))
    .map((row) => present(call.records, receipts, row)),
})

/** Returns the deposit that a receipt pays: one with exactly this amount due, or else the first open one. */
function depositOf({ records }: Call, { contract_id, amt }: Record<string, unknown>) {
  // A deposit is open once approved, as long as no receipt is linked to it or something is still
  // pending. A linked deposit with 0 pending is left out.
  const open = records
    .holding('deposits', 'contract_id', contract_id)
    .filter(
      ({ status, receipt_id, pending_amount }) =>
        status === 'Deposit Approved' && (!toId(receipt_id) || Number(pending_amount) > 0),
    )
  // A stored `pending_amount` counts even when it is 0. Only if it is missing does the flag choose
  // between `sd_amount` and `emd_amount`.
  const due = (row: Row) => row.pending_amount ?? (row.deposit_type_flag ? row.sd_amount : row.emd_amount)
  // With 5000 and 8000 due, a receipt of 8000 takes the second deposit and one of 6000 takes the
  // first. Without open deposits the result is undefined. Both sides become numbers, so '8000' and
  // 8000 match.
  return open.find((row) => Number(due(row)) === Number(amt)) ?? open[0]
}

/** Allocates receipts to bills of their contracts, with deductions. */
function allocate(call: Call) {
  for (const { bill_details, deduction_details } of sentRows(allocations, call.body)) {
    if (!isRecord(bill_details)) throw new Refusal(422, 'A bill is missing.')
    // The bill is stored before its deductions because they need its new id.
    const { id } = addRow(call, openTo(call, allocations, 'Receipt', bill_details.receipt_id), bill_details)
    // Deductions may come as one object, a list or not at all. The new id is written after the
    // sent fields, so it replaces any allocation id in them.
    for (const row of [deduction_details].flat().filter(isRecord))
      addRow(call, openTo(call, deductions, 'Receipt', row.receipt_id), {
        ...row,
        receipt_bill_allocation_id: id,
      })
  }
}

/**
 * Gives stored columns the names that the receipt pages read. `deposit_flag` becomes 1 or 0, while
 * `csr_flag` is passed on with false as its default, and missing excess amounts become null.
 */
const bodyOf = (receipt: Row) => ({
  cont_id: receipt.contract_id,
  mode_of_receipt_id: receipt.mode_of_receipt_id,
  receipt_date: receipt.rcptdt,
  instrument_no: receipt.instno,
  instrument_date: receipt.instdt,
  client_deduction: receipt.dedamt,
  narration_id: receipt.receipt_narration_id,
  amount_booked: receipt.amt,
  payment_received_id: receipt.payment_received_id,
  bank_id: receipt.bank_id,
  deposit_flag: receipt.deposit_flag ? 1 : 0,
  csr_flag: receipt.csr_flag ?? false,
  previous_excess_amount: receipt.previous_excess ?? null,
  current_excess_amount: receipt.excess ?? null,
  total_excess_amount: receipt.total_excess ?? null,
})

const PROMISED = 'contract_no customer_code customer_name'
const PROPOSED = `rc_no status rejected_by rejected_on reason_for_rejection real_rejected_by real_rejected_on
  real_reason_for_rejection`

/** Returns a receipt with its contract and customer. We also propose to send the reason if it was rejected. */
function whole({ records, withProposals }: Call, receipt: Row) {
  const show = presenter(records, receipts, words(withProposals ? `${PROMISED} ${PROPOSED}` : PROMISED))
  return { ...show(receipt), ...bodyOf(receipt) }
}

/**
 * The same lift rows go out under different keys, so the caller names the key its page reads.
 */
const offered = (bills: ReturnType<typeof billsOf>, lifts: 'lift_set' | 'lift_wise_dataset') =>
  bills.map(({ lifts: rows, ...bill }) => ({ ...bill, [lifts]: rows }))
/** Returns the bills on which something is still due, without an allocation from this receipt. */
const untouched = (bills: ReturnType<typeof billsOf>) =>
  offered(bills, 'lift_set')
    .filter(({ receipt_outstanding }) => receipt_outstanding > 0)
    .map((bill) => ({ ...bill, total_value: bill.receipt_outstanding, allocated_amount: null }))

/**
 * The rejected tab compares the status itself, so it holds only 'Rejected'. A receipt whose status
 * starts with 'Realization' belongs to the approved tab, whatever the bank decided.
 */
export const receiptCalls: Calls = {
  'GET get_receipt_landing_data_approved': inTab([ofUser, isApproved]),
  'GET get_receipt_landing_data_pending': inTab([ofUser, inState('pending')]),
  'GET get_receipt_landing_data_rejected': inTab([
    ofUser,
    () =>
      ({ status }) =>
        status === 'Rejected',
  ]),
  'GET get_receipt_landing_data_to_be_approved': inTab([forMeToApprove('Receipt')], 'open_approved_users'),

  'GET get_contract_no': list('contract_details', {
    by: 'active',
    answers: 'contractno',
    names: { contractno: 'contract_no' },
    when: [holding('contractno', 'contract_no')],
  }),
  'GET get_cust_details/:contract_id': (call) => {
    // The customer is reached through the contract. If no row comes back for either, the answer
    // has nulls instead of an error.
    const contract = seenRow(call, findTable('contract_details'), call.path.contract_id)
    const customer = seenRow(call, customers, contract?.customer_id)
    return {
      data: {
        customer_name: customer?.customername ?? null,
        customer_code: customer?.cust_code ?? null,
        cust_id: customer?.id ?? null,
      },
    }
  },
  'GET get_cust_details_data/:customer_id': (call) => {
    // Answers the same facts as the call by contract, but straight from the customer and under
    // different keys.
    const customer = seenRow(call, customers, call.path.customer_id)
    return {
      data: {
        cust_name: customer?.customername ?? null,
        cust_code: customer?.cust_code ?? null,
        ct_id: customer?.id ?? null,
      },
    }
  },

  'GET check_receipt_exists/:contract_id': (call) => pendingOf(call),
  'GET check_receipt_edit_exists/:receipt_id/:contract_id': (call) => pendingOf(call, call.path.receipt_id),
  'GET get_exist_flag_data/:contract_id': ({ records, path }) => ({
    data: { receipt_id: allocatedReceipt(records, path.contract_id)?.id ?? null },
  }),
  'GET get_receipt_allocation_data': ({ records, query }) => {
    const contract = toId(query.one('contract_id'))
    const earlier = toId(query.one('previous_receipt_id'))
    const hasEarlier = toBoolean(query.one('exist_data_flag'))
    if (hasEarlier && !earlier) throw new Refusal(422, '"previous_receipt_id" is missing.')
    // Without a contract there are no bills to offer, but the excess is still looked up.
    const bills = contract ? billsOf(records, contract) : []
    const val = { excess: excessOf(records, contract) }
    // The flag chooses the shape of the answer. Neither shape filters by what is due, so settled
    // bills that `billsOf` returns stay in, unlike in the calls that use `untouched`.
    return hasEarlier
      ? { val, billing_set: offered(bills, 'lift_set') }
      : {
          val,
          data: offered(bills, 'lift_wise_dataset').map((bill) => ({ ...bill, allocated_amount: null })),
        }
  },
  'GET get_receiptBill_approval_set/:receipt_id': (call) => {
    const { records, path } = call
    const receipt = visibleRow(call, receipts, path.receipt_id)
    // Stored allocations take precedence. Without them a deposit receipt gets an empty list, and
    // another receipt gets the contract's bills that still have something due.
    const stored = billsOfReceipt(records, receipt)
    return {
      data: whole(call, receipt),
      exist_flag: stored.length > 0,
      billing_dataset: stored.length
        ? stored
        : receipt.deposit_flag
          ? []
          : untouched(billsOf(records, receipt.contract_id, receipt.id)),
    }
  },
  'GET get_receipt/byContract/:receipt_id/:contract_id': ({ records, path }) => {
    // The excess and the bills are both worked out for this same receipt, so the two figures on
    // the page match each other.
    const receipt = toId(path.receipt_id)
    return {
      data: { excess: excessOf(records, path.contract_id, receipt) },
      billing_set: untouched(billsOf(records, path.contract_id, receipt)),
    }
  },
  'GET get_receipt_view_data/:receipt_id': (call) => {
    // Only stored allocations are shown. Unlike the approval call, this one offers no open bills
    // when there are none.
    const receipt = visibleRow(call, receipts, call.path.receipt_id)
    return { data: whole(call, receipt), billing_dataset: billsOfReceipt(call.records, receipt) }
  },

  'POST receipt': (call) => {
    const { records } = call
    const fields = readFields(receipts, call.body)
    // The status is set after the sent fields, so the result of `unapproved` replaces the status
    // that the client sent.
    const stored = addRow(call, receipts, { ...fields, status: unapproved(fields, 'Just Created') })
    const deposit = stored.deposit_flag ? depositOf(call, stored) : undefined
    // The link is kept on both sides: the deposit gets the receipt's id here, and the receipt gets
    // `deposit_id` in the next update. Change both together.
    if (deposit) records.update('deposits', deposit.id, { receipt_id: stored.id })
    // The number is derived from the id, so it needs a second write: id 57 becomes RC-1057.
    const row = records.update('receipt', stored.id, {
      rc_no: `RC-${1000 + stored.id}`,
      deposit_id: deposit?.id ?? null,
    })
    return { data: present(records, receipts, row) }
  },
  // Everyone who can see an approved receipt can record what the bank has paid.
  'PUT receipt/:id': (call) => {
    const { records, path, body } = call
    const stored = visibleRow(call, receipts, path.id)
    const { status, ...fields } = readFields(receipts, body, stored)
    // Sending the same final status again passes this check, so such a request still has to get
    // past `openTo` and `changeRow`.
    if (ENDED.has(String(stored.status)) && status !== stored.status)
      throw new Refusal(422, 'This receipt can no longer be changed.')
    // 'Realization Accepted' with only `realdt` and `realamt` needs just the 'landing' right.
    // Adding `amt` makes it an ordinary edit, which needs 'edit_screen'.
    const isOfBank =
      /^Realization /.test(String(status)) && Object.keys(fields).every((name) => name.startsWith('real'))
    const table = openTo(call, receipts, 'Receipt', stored.id)
    const row = changeRow(call, table, stored.id, body, isOfBank ? 'landing' : 'edit_screen')
    return { data: present(records, receipts, row) }
  },

  'POST insert_bill_allocation_add': (call) => {
    allocate(call)
    return { status: 1 }
  },
  'POST insert_bill_allocation': (call) => {
    const receipt = visibleRow(call, receipts, call.body.receipt_id)
    // `amount` is taken out so that it is not written to the receipt. If `receipt_params` is not
    // an object, there are no fields to change.
    const { amount: _, ...fields } = isRecord(call.body.receipt_params) ? call.body.receipt_params : {}
    changeRow(call, openTo(call, receipts, 'Receipt', receipt.id), receipt.id, fields)
    allocate(call)
    return { status: 1 }
  },
  'POST multiUpdate/BillAllocation': (call) => {
    const { body, records } = call
    const receipt = visibleRow(call, receipts, body.receipt_id)
    const open = (table: Table) => openTo(call, table, 'Receipt', receipt.id)
    // Checks the stored row, not what the client says about it. An id that matches no row fails
    // too.
    const isOwn = (name: string, id: unknown) => same(records.get(name, id)?.receipt_id, receipt.id)
    const sent = sentRows(allocations, body)
    // New and changed deductions are checked and stored alike. One without an `id` is new, so only
    // its receipt and its allocation can be checked.
    const changed = [body.insert_params, body.update_params].flat().filter(isRecord)
    // The whole request is checked before the first write, so one row of another receipt stops it
    // with nothing changed.
    const areOwn =
      sent.every(({ id }) => isOwn('receipt_bill_allocation', id)) &&
      changed.every(
        ({ id, receipt_id, receipt_bill_allocation_id }) =>
          same(receipt_id, receipt.id) &&
          isOwn('receipt_bill_allocation', receipt_bill_allocation_id) &&
          (id === undefined || isOwn('receipt_deductions', id)),
      )
    if (!areOwn) throw new Refusal(422, 'A bill or a deduction does not belong to this receipt.')
    for (const row of sent) changeRow(call, open(allocations), row.id, row)
    for (const row of changed) storeOne(call, open(deductions), row)
    if (isRecord(body.receipt_params)) changeRow(call, open(receipts), receipt.id, body.receipt_params)
    return { status: 1 }
  },
  'POST multi_insert_lift_allocation_receipt': bulk('receipt_lift_allocation'),
  'POST multipleInsert/liftAllocationReceipt': bulk('receipt_lift_allocation'),
}
