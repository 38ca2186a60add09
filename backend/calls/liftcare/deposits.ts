/*
 * Lists, shows, creates and changes the deposits of contracts, and keeps each deposit linked to
 * the receipt that paid it. Both calls that change a deposit go through changeDeposit, which
 * settles who may change what in which status. One of them then runs claimReceipt, which moves the
 * contract's newest deposit receipt over and gives the deposit that loses it a replacement. The
 * link is stored on both sides, as deposit_id on the receipt and receipt_id on the deposit, so the
 * two have to be updated together.
 */
import type { Call, Calls } from '../../engine/call'
import { present } from '../../engine/present'
import type { Records } from '../../engine/records'
import { Refusal } from '../../engine/refusal'
import { unguarded, visibleRow } from '../../engine/scope'
import type { Row } from '../../engine/table'
import { same } from '../../engine/values'
import { CONTRACT, isInOwnHands, paymentsIn } from '../../mechanisms/liftcare/agreements'
import { latestRows } from '../../mechanisms/approvals/rounds'
import { list } from '../../mechanisms/list'
import { inUserScope } from '../../mechanisms/user-scope'
import { openTo } from '../../mechanisms/versions'
import { addRow, changeRow, readFields } from '../../mechanisms/write'
import { findTable } from '../../tables'
import { unapproved } from '../../tables/states'

const deposits = findTable('deposits')
/**
 * The statuses that count as a decision. Moving a deposit into one of them is reserved for
 * administrators.
 */
const DECIDED = new Set(['Deposit Approved', 'Deposit Rejected'])

/** Deposits that customers leave as security for their contracts. */
export const depositCalls: Calls = {
  'GET get_deposits_landing_data': list('deposits', {
    by: `contract_no_id=contract_id customername_id=contract_id.customer_id customer_code_id=contract_id.customer_id
      reference_no_id=id deposit_no_id=id work_order_no_id=contract_id receipt_id receipt_status=receipt_id.status
      app_status=status type_of_deposit=deposit_type_flag`,
    when: [inUserScope('deposits', 'contract_id.customer_id.branch')],
    answers: `deposit_id contract_id status deposit_type emd_instrument_date emd_due_date emd_amount emd_instrument_type
      sd_instrument_date sd_due_date sd_amount sd_instrument_type total_value pending_amount receipt_id receipt_status
      customer_no customer_name contract_no reference_no work_order_no`,
    proposed: 'contract_id',
    names: {
      deposit_id: 'id',
      deposit_type: 'deposit_type_flag',
      emd_instrument_type: 'emd_instrument_type_id',
      sd_instrument_type: 'sd_instrument_type_id',
      // Missing parts count as 0, and a total of 0 is shown as null. A tender fee of 500 and an
      // sd_amount of 2000 with nothing else give 2500.
      total_value: ({ tender_fee, tender_processing_fee, emd_amount, sd_amount }) =>
        [tender_fee, tender_processing_fee, emd_amount, sd_amount].reduce<number>(
          (sum, part) => sum + Number(part ?? 0),
          0,
        ) || null,
      receipt_status: 'receipt_id.status',
      customer_no: 'contract_id.customer_id.cust_code',
      customer_name: 'contract_id.customer_id',
      contract_no: 'contract_id',
      // The work order number is not stored on the deposit, but read from the payment terms of its
      // contract.
      work_order_no: ({ contract_id }, records) =>
        paymentsIn(records, CONTRACT, contract_id).terms?.work_order_no ?? null,
    },
    search: 'status reference_no customer_no customer_name contract_no work_order_no',
  }),
  'GET get_deposit_view_data/:deposit_id': (call) => {
    const row = visibleRow(call, deposits, call.path.deposit_id)
    // Replaces the presented deposit_type with a plain boolean, so a flag that is null or not set
    // reads as false.
    return { data: { ...present(call.records, deposits, row), deposit_type: row.deposit_type_flag === true } }
  },

  'POST deposits': (call) => {
    const fields = readFields(deposits, call.body)
    // The status comes last, so the result of unapproved replaces whatever status the request
    // sent.
    const { id } = addRow(call, deposits, { ...fields, status: unapproved(fields, 'Deposit Created') })
    // The reference number needs the id of the added row: id 5 becomes D-1005.
    const row = call.records.update('deposits', id, { reference_no: `D-${1000 + id}` })
    return { data: present(call.records, deposits, row) }
  },
  'PUT deposits/:id': (call) => ({ data: changeDeposit(call) }),
  'PUT update_deposit_data/:id': (call) => {
    // The change goes first because it throws if the user may not make it, and then no receipt is
    // moved.
    const data = changeDeposit(call)
    claimReceipt(call)
    return { data }
  },
}

/** Changes a deposit. Once an administrator has decided on it, only its pending amount can change. */
function changeDeposit(call: Call) {
  const stored = visibleRow(call, deposits, call.path.id)
  // The status is split off so that it can be written back only as a decision. Any other status
  // sent is dropped without an error.
  const { status, ...fields } = readFields(deposits, call.body, stored)
  // Sending the stored status again is no decision, so a form that returns all its fields does not
  // need an administrator for that.
  const decides = DECIDED.has(String(status)) && status !== stored.status
  if (decides && !call.user.administrator)
    throw new Refusal(403, 'Only administrators can decide on deposits.')
  // For an approved deposit, a request with only pending_amount passes, while one that also holds
  // emd_amount is refused, even if that amount is unchanged.
  const isLate = Object.keys(fields).some((name) => name !== 'pending_amount') || decides
  if (isLate && stored.status !== 'Deposit Created')
    throw new Refusal(422, 'This deposit has already been decided on, and can no longer be changed.')
  // Either reason lifts the usual guard on the table. The second one never covers a decision, and
  // holds only if pending_amount is the sole field sent.
  const isOwn = belongsToOwnDraft(call, stored) || (!decides && isPaidByUser(call, stored, fields))
  // Approvers of the deposit's receipt can change the deposit too.
  const table = isOwn ? unguarded(deposits) : openTo(call, deposits, 'Receipt', stored.receipt_id)
  const row = changeRow(call, table, stored.id, decides ? { ...fields, status } : fields)
  return present(call.records, deposits, row)
}

/** Whether the deposit belongs to a contract that the user created and still has to submit. */
function belongsToOwnDraft(call: Call, { contract_id }: Row) {
  // A deposit whose contract cannot be found belongs to no draft, so the guard stays in place.
  const contract = call.records.get(CONTRACT.head, contract_id)
  return contract !== undefined && isInOwnHands(call, contract)
}

/** Whether only the pending amount changes, by the user who saved the contract's newest deposit receipt. */
const isPaidByUser = ({ records, user }: Call, { contract_id }: Row, fields: object) =>
  Object.keys(fields).every((name) => name === 'pending_amount') &&
  same(newestReceipt(records, contract_id)?.created_by, user.id)

/**
 * Relies on the receipts being held in the order they were added, so that the last one flagged as
 * a deposit is the newest.
 */
const newestReceipt = (records: Records, contract: unknown) =>
  records.holding('receipt', 'contract_id', contract).findLast(({ deposit_flag }) => deposit_flag)

/**
 * Allocates the contract's newest deposit receipt to this deposit, even if it was allocated to another one. A
 * receipt that has been sent for approval stays as it is.
 */
function claimReceipt({ records, path }: Call) {
  const deposit = records.need('deposits', path.id)
  const newest = newestReceipt(records, deposit.contract_id)
  // Without a deposit receipt, or with one that already points here, there is nothing to move,
  // which makes repeated calls harmless.
  if (!newest || same(newest.deposit_id, deposit.id)) return
  // Any approval row for the receipt means that it has been sent, so its allocation is left alone.
  if (latestRows(records, 'Receipt', newest.id).length) return
  // Looked up before the next step overwrites the receipt's link to it.
  const former = records.get('deposits', newest.deposit_id)
  records.update('receipt', newest.id, { deposit_id: deposit.id })
  records.update('deposits', deposit.id, { receipt_id: newest.id })
  if (!former) return
  // Read after the receipt has moved, so the moved one is no longer among them. If receipt 9 goes
  // from deposit 4 to deposit 5, deposit 4 falls back to its last receipt that was not rejected,
  // say 6, or to null if none is left.
  const earlier = records.holding('receipt', 'deposit_id', former.id)
  const last = earlier.findLast(({ status }) => status !== 'Rejected')
  records.update('deposits', former.id, { receipt_id: last?.id ?? null })
}
