/*
 * Ends contracts as a whole or for some of their lifts. For a whole contract, the status has to be
 * stored first, and a later call then removes the payments, refusing if that status is not there.
 * A demerge is kept in rows of demerger_details, which stay inactive while pending and become
 * active when finish_demerge carries out the approved request. Both ways meet in dropPayments,
 * which removes payments per lift and then brings the consolidated payments back in line with what
 * is left.
 */
import type { Call, Calls } from '../../engine/call'
import { dayAfter, toDay } from '../../engine/dates'
import { presenter } from '../../engine/present'
import type { Records } from '../../engine/records'
import { Refusal } from '../../engine/refusal'
import { checkRight, unguarded, visibleRow } from '../../engine/scope'
import type { Row } from '../../engine/table'
import { isRecord, same, toId, toIds } from '../../engine/values'
import { CONTRACT, sumsOf } from '../../mechanisms/liftcare/agreements'
import { decidesOn } from '../../mechanisms/approvals/decisions'
import { isGranted } from '../../mechanisms/approvals/outcome'
import { latestRows } from '../../mechanisms/approvals/rounds'
import { outstandingByLift } from '../../mechanisms/liftcare/contract-figures'
import { dropVisits, freeLeavers } from '../../mechanisms/liftcare/contract-state'
import { keepFormerPayments } from '../../mechanisms/liftcare/former-payments'
import { collectedIn } from '../../mechanisms/liftcare/receipt-bills'
import { shareOfStarted } from '../../mechanisms/liftcare/started-period'
import { list } from '../../mechanisms/list'
import { noteVersion } from '../../mechanisms/versions'
import { addRow, changeRow, removeRow, sentRows } from '../../mechanisms/write'
import { findTable } from '../../tables'
import { stateOf } from '../../tables/states'

const { type, head, owner } = CONTRACT
const contracts = findTable(head)
/** Writable without access rules, because everyone who can see a contract may request a demerge. */
const demerges = unguarded(findTable('demerger_details'))

/** Statuses of a contract whose lifts are now under a newer one. */
const REPLACED = new Set(['Merged with O/S', 'Contract Renewed'])

/** Calls to cancel or replace contracts, and to demerge lifts from them. */
export const contractEndCalls: Calls = {
  'GET cancellation_details': list('cancellation_details', { by: 'contract_id' }),
  'GET demerge_details/by_contract': list('demerger_details', {
    by: 'contract_id',
    answers: `contract_id lift_id lift_code active accured inadvance outstanding current_outstanding demerged_date
      reason_for_demerge reason adjustment_value`,
    names: {
      adjustment_value: ({ adjustment }) => adjustment ?? null,
      // The outstanding amounts are worked out for the whole contract and then looked up by lift.
      // A lift without an entry gives null.
      current_outstanding: ({ contract_id, lift_id }, records) =>
        outstandingByLift(records, contract_id).get(lift_id) ?? null,
    },
  }),

  'PUT updateContract/multiple': (call) => ({
    data: sentRows(contracts, call.body).map((sent) => {
      const { id, status, new_contract_id, merged_date } = sent
      // The status alone is not enough: the newer contract must stem from an approved quotation
      // that lists this contract, or a user could mark any contract as replaced.
      if (!REPLACED.has(String(status)) || !isReplaced(call.records, id, new_contract_id))
        throw new Refusal(422, 'A contract can only be replaced by the one that merges or renews it.')
      // The creator of the newer contract may lack the right to change the old one, so the access
      // rules are lifted for that case only.
      const table = isReplacedByOwn(call, id, new_contract_id) ? unguarded(contracts) : contracts
      // Only these fields are taken from what was sent, which keeps the write without access rules
      // narrow. An empty merged_date is left out, so the stored date survives.
      return changeRow(call, table, id, { status, new_contract_id, ...(merged_date ? { merged_date } : {}) })
    }),
  }),
  'GET delete_pending/payments': (call) => {
    const contract = openContract(call, call.query.one('contract_id'))
    // The status must already be stored, because removing payments cannot be undone by this call.
    if (contract.status !== 'Contract Cancelled')
      throw new Refusal(422, 'The contract has not been cancelled.')
    // The contract still runs on its cancellation day, so removal starts one day later: a
    // cancellation on 2026-06-30 keeps a payment due that day and drops those from 2026-07-01.
    // Without a date, today counts.
    const day = String(contract.cancellation_date ?? toDay(call.now)).slice(0, 10)
    dropPayments(call.records, contract, dayAfter(day))
    return { status: 1 }
  },
  'GET delete_pending/payments_on_merger': (call) => {
    const { query, records } = call
    query.passOver('quotation_detail_id', 'logged_user_id', 'change_flag')
    for (const id of toIds(query.list('contract_ids'))) {
      const contract = openContract(call, id)
      if (!REPLACED.has(String(contract.status)))
        throw new Refusal(422, 'The contract has not been merged or renewed.')
      // Unlike a cancellation, a merger removes payments from the merge day itself, with no day
      // added.
      dropPayments(records, contract, String(contract.merged_date ?? toDay(call.now)).slice(0, 10))
    }
    return { status: 1 }
  },

  'POST multipleInsert/Demerger': (call) => {
    const rows = sentRows(demerges, call.body)
    // All contracts are checked before the first row is stored. The table is written without
    // access rules, so this check is what limits a user to contracts they can see.
    for (const { contract_id } of rows) visibleRow(call, contracts, contract_id)
    // Set after the spread, so a sender cannot pass a request off as finished. finish_demerge
    // looks for active being false.
    const stored = rows.map((row) => addRow(call, demerges, { ...row, active: false }))
    return { data: stored.map(presenter(call.records, demerges)) }
  },
  'POST multipleAction/Demerger': (call) => {
    const { insert_params, update_params, delete_params } = call.body
    const rowsOf = (sent: unknown) => (Array.isArray(sent) ? sent.filter(isRecord) : [])
    // Returns a row that may still be edited. Once finish_demerge has set it to active, the
    // payments are gone and the row must stay as the record of that.
    const pending = (id: unknown) => {
      const row = visibleRow(call, demerges, id)
      if (row.active !== false) throw new Refusal(422, 'This lift has already been demerged.')
      return row
    }
    // Deletions come first, then changes, then additions, each after its own check.
    for (const id of toIds(Array.isArray(delete_params) ? delete_params : []))
      removeRow(call, demerges, pending(id).id, 'edit_screen')
    // The id is taken from the checked row, and active is forced back to false, so an edit cannot
    // complete the demerge.
    for (const row of rowsOf(update_params))
      changeRow(call, demerges, pending(row.id).id, { ...row, active: false })
    for (const row of rowsOf(insert_params)) {
      visibleRow(call, contracts, row.contract_id)
      addRow(call, demerges, { ...row, active: false })
    }
    return { status: 1 }
  },
  'POST finish_demerge': (call) => {
    const { records, body, now } = call
    const contract = visibleRow(call, contracts, body.contract_id)
    // A set, so a lift that was sent twice counts once in the comparison of sizes below.
    const leaving = new Set(toIds(body.lift_ids))
    const pending = records
      .holding('demerger_details', 'contract_id', contract.id)
      .filter((row) => row.active === false && leaving.has(Number(row.lift_id)))
    // The response to an earlier request may have been lost after the demerge was saved.
    if (pending.length === 0 && [...leaving].every((id) => toIds(contract.demerged_ids).includes(id)))
      return { status: 1 }
    // The counts must match, or part of the request would be dropped silently. Lifts 4 and 9 with
    // a pending row only for 4 compare 1 with 2, and nothing is carried out.
    if (pending.length !== leaving.size || !isGranted(records, type, contract.id, 'demerge'))
      throw new Refusal(422, 'This demerge has not been approved.')
    // Must come before the loop, which removes and changes the payments that the earlier version
    // still has to show.
    keepFormerPayments(call, contract)
    for (const { id, lift_id, demerged_date } of pending) {
      // The date may carry a time, so it is cut to its ten characters for the day. A missing or
      // empty date means today.
      const day = String(demerged_date || toDay(now)).slice(0, 10)
      records.update('demerger_details', id, { active: true })
      dropPayments(records, contract, day, Number(lift_id))
      dropVisits(records, contract, Number(lift_id), day)
    }
    // A contract without a version counts as version 1, so its first demerge makes it version 2.
    const version = (toId(contract.version) ?? 1) + 1
    // Lifts from earlier demerges are kept in the list. The repeat check above relies on it to
    // recognise a request that has already been carried out.
    const demerged_ids = [...toIds(contract.demerged_ids), ...leaving]
    const row = records.update(head, contract.id, { demerged_ids, new_demerged_ids: [], version })
    noteVersion(call, row, type, version)
    freeLeavers(records)
    // Clears the purpose, so that the next demerge needs its own approval.
    for (const { id } of latestRows(records, type, contract.id))
      records.update('approval_process', id, { purpose: null })
    return { status: 1 }
  },
}

/** Returns a contract, or throws if the user may not end it. */
function openContract(call: Call, id: unknown): Row {
  // There are three ways to pass: being one who decides on the contract, having created the
  // contract that replaces it, or holding the edit right. The right is only checked when the first
  // two fail.
  const row = visibleRow(call, contracts, id)
  if (!decidesOn(call.records, type, row.id, call.user.id) && !isReplacedByOwn(call, id, row.new_contract_id))
    checkRight(call, contracts, 'edit_screen', row)
  return row
}

/** Whether the newer contract comes from an approved quotation that merges or renews this one. */
function isReplaced(records: Records, id: unknown, newer: unknown): boolean {
  // Follows the newer contract to its quotation and reads both lists there. A quotation that is
  // not approved does not count, even if it lists the contract.
  const quotation = records.get('quotation_details', records.get(head, newer)?.quotation_detail_id)
  const replaced = [quotation?.merger_contract_ids, quotation?.renewal_contract_ids].flatMap(toIds)
  return stateOf(quotation?.status) === 'approved' && replaced.includes(Number(id))
}

/** Whether the user created the newer contract that replaces this one, and so may end it. */
const isReplacedByOwn = ({ records, user }: Call, id: unknown, newer: unknown) =>
  isReplaced(records, id, newer) && same(records.get(head, newer)?.created_by, user.id)

/** Deducts removed payments from the totals of a contract, except for what is still owed of them. */
function lowerTotals(records: Records, terms: Row, dropped: readonly Row[], owed: readonly Row[]) {
  // Takes off the dropped sum and adds back the part still owed. A total of 12000 with 3000
  // dropped and 1000 owed becomes 10000. Rounding to two decimals removes the remainders of binary
  // fractions.
  const [before, after] = [sumsOf(dropped), sumsOf(owed)]
  const less = (value: unknown, sum: 'basic_value' | 'total_amount') =>
    Number((Number(value ?? 0) - Number(before[sum]) + Number(after[sum])).toFixed(2))
  records.update(CONTRACT.terms, terms.id, {
    basic_value: less(terms.basic_value, 'basic_value'),
    total_value_with_tax: less(terms.total_value_with_tax, 'total_amount'),
  })
}

/**
 * Removes payments that were neither billed nor paid, from a date on and for one lift or all of them. A single lift
 * still owes its share of a started period.
 */
function dropPayments(records: Records, { id }: Row, from = '', lift?: number) {
  // A receipt also has rows for bills to which nothing was allocated.
  const paid = new Set(
    collectedIn(records, id, 'receipt_bill_allocation').flatMap(({ payment_date, allocated_amount }) =>
      Number(allocated_amount) > 0 ? [payment_date] : [],
    ),
  )
  // Dates are compared as text, which follows the calendar because they start with year, month and
  // day. A stored time only lengthens the text, so a payment on the first day itself still counts
  // as due.
  const isDue = ({ payment_date }: Row) => String(payment_date) >= from && !paid.has(payment_date)
  for (const terms of records.holding(CONTRACT.terms, owner, id)) {
    // A payment that has a bill_id stays, whatever its date. Without a lift, the rows of all lifts
    // qualify.
    const dropped = records
      .holding(CONTRACT.payments, CONTRACT.termsId, terms.id)
      .filter((row) => isDue(row) && !row.bill_id && (!lift || same(row.lift_id, lift)))
    // A share exists only for a single lift. When a whole contract ends, this list is empty and
    // every dropped row is removed.
    const owed = dropped.flatMap((row) => {
      const share = lift && shareOfStarted(records, terms, row, from)
      return share ? { ...row, ...share } : []
    })
    for (const row of dropped) {
      // A row with a share keeps its id and gets the smaller amounts, while the others disappear.
      const share = owed.find(({ id }) => id === row.id)
      if (share) records.update(CONTRACT.payments, row.id, share)
      else records.remove(CONTRACT.payments, row.id)
    }
    // The totals follow only when a single lift leaves. The end of a whole contract leaves them as
    // agreed.
    if (lift) lowerTotals(records, terms, dropped, owed)
  }
  // Read after the loop, so that it holds only the surviving payments, with shares already
  // lowered.
  const left = records
    .holding(CONTRACT.terms, owner, id)
    .flatMap((terms) => records.holding(CONTRACT.payments, CONTRACT.termsId, terms.id))
  for (const row of records
    .holding(CONTRACT.together, owner, id)
    .filter((one) => isDue(one) && !one.bill_flag)) {
    // A consolidated row stands for all payments of one date. If three lifts pay 1000 each and one
    // leaves, the row falls from 3000 to 2000, and it is removed once no payment of that date is
    // left.
    const others = left.filter(({ payment_date }) => payment_date === row.payment_date)
    if (others.length === 0) records.remove(CONTRACT.together, row.id)
    else records.update(CONTRACT.together, row.id, sumsOf(others))
  }
}
