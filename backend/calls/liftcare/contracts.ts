/*
 * Serves the calls about lift contracts: lists split by state, one contract's page with its rows,
 * and the calls that save a contract and its sets of rows. A new contract gets its number and
 * version 1 before it is put up for approval, and the calls that store periods, visits and
 * payments work on a contract that already exists. Saving an existing contract passes several
 * gates in turn: the cancellation check, the choice of the required right, and the choice between
 * the guarded and the unguarded table. The names taken from CONTRACT tie the calls to the same
 * table, approval type and owner field.
 */
import type { Call, Calls } from '../../engine/call'
import { present, presenter } from '../../engine/present'
import { Refusal } from '../../engine/refusal'
import { unguarded, visibleRow } from '../../engine/scope'
import type { Names, Row } from '../../engine/table'
import { isRecord, same, toId, toIds, words } from '../../engine/values'
import {
  awaitApproval,
  CONTRACT,
  headOf,
  isInOwnHands,
  paymentsIn,
  storePayments,
  storeTerms,
} from '../../mechanisms/liftcare/agreements'
import { forMeToApprove, inState } from '../../mechanisms/approvals/state'
import { isGranted } from '../../mechanisms/approvals/outcome'
import { latestRows, openApprovers } from '../../mechanisms/approvals/rounds'
import {
  adjustments,
  balanceOf,
  hikeOf,
  outstandingByLift,
  scheduledAmount,
} from '../../mechanisms/liftcare/contract-figures'
import { dropVisits, liftsUnder, runs } from '../../mechanisms/liftcare/contract-state'
import { contractSets } from '../../mechanisms/liftcare/former-payments'
import { collectedIn } from '../../mechanisms/liftcare/receipt-bills'
import { list } from '../../mechanisms/list'
import { inUserScope } from '../../mechanisms/user-scope'
import { checkSettled } from '../../mechanisms/settled'
import { noteVersion, replaceVersion } from '../../mechanisms/versions'
import { addRow, changeRow, readFields } from '../../mechanisms/write'
import { findTable } from '../../tables'
import { keepFormerTerms, termsIn } from './agreed-terms'
import { LIFT_NAMES } from './lifts'

/**
 * Here head is the name of the contract table, type goes to the approval and version helpers, and
 * owner is the field by which requests name their contract.
 */
const { type, head, owner } = CONTRACT
const contracts = findTable(head)
/**
 * A copy of the lift table in which LIFT_NAMES wins over names of the same key. Spreading into new
 * objects leaves the definition that findTable returned unchanged for its other users.
 */
const lifts = { ...findTable('lift'), names: { ...findTable('lift').names, ...LIFT_NAMES } }

/** The fields of each lift on the contract's pages. */
const OF_LIFT = `lift_code contract_no route_no building_name block_name lift_make_name policy_name policy_id sales_tcv
  status`

/** Returns how many levels have approved, such as "1 of 2 approved". */
function progress(rows: readonly Row[]): string | null {
  // A level stays true only while each of its rows is approved. With level 1 approved, and level 2
  // holding one approved row and one that is not, the map ends as true and false, which gives "1
  // of 2 approved". No rows at all give null instead of "0 of 0".
  const levels = new Map<unknown, boolean>()
  for (const { approval_setting_id: level, approved_status } of rows)
    levels.set(level, (levels.get(level) ?? true) && approved_status === 'Approved')
  const passed = [...levels.values()].filter(Boolean).length
  return levels.size ? `${passed} of ${levels.size} approved` : null
}

/**
 * Values worked out for each row when a list is answered. They apply to each tab, but a tab shows
 * only those that its answers name, so an entry used by a single tab can still live here.
 */
const NAMES: Names = {
  lift_count: (row) => liftsUnder(row).length,
  total_amount: ({ id }, records) => paymentsIn(records, CONTRACT, id).terms?.total_value_with_tax ?? null,
  scheduled_amount: ({ id }, records) => scheduledAmount(records, id),
  // A negative balance is shown as 0, so -500 becomes 0 and 500 stays 500.
  outstanding: ({ id }, records) => Math.max(balanceOf(records, id), 0),
  hike: ({ id }, records) => hikeOf(records, id),
  // Takes the last deposit held for the contract, or null if it has none.
  deposit_cnt_id: ({ id }, records) => records.holding('deposits', 'contract_id', id).at(-1)?.id ?? null,
  // Only an explicit false counts as pending. A demerger whose active field is null or not set is
  // left out.
  pending_demerge_count: ({ id }, records) =>
    records.holding('demerger_details', 'contract_id', id).filter(({ active }) => active === false).length,
  approval_process: ({ id }, records) => progress(latestRows(records, type, id)),
  open_approved_users: openApprovers(type),
}

/**
 * Limits a list by the branch of the contract's customer and the routes of its lifts. The tab of
 * contracts to be approved goes without it and relies on forMeToApprove alone.
 */
const ofUser = inUserScope(head, 'customer_id.branch', 'lift_ids.route_no')

/**
 * Builds the call behind one tab. The tabs share filters, search and basic columns, and differ in
 * the conditions in when and the extra columns in more, which are appended to the answers.
 */
const inTab = (when: ((call: Call) => (row: Row) => boolean)[], more = '') =>
  list(head, {
    by: `active branch_id=customer_id.branch contract_no_id=id customername_id=customer_id customer_code_id=customer_id
      customer_type_id=customer_id.clienttype contract_status=status`,
    when,
    answers: `status contract_no customer_code customer_name customer_type branch city lift_count total_amount
      scheduled_amount ${more}`,
    names: NAMES,
    search: 'status contract_no customer_code customer_name customer_type branch city',
  })

/**
 * Kept as a function of its own because the call that stores periods also has to update the lifts
 * afterwards.
 */
const storePeriods = replaceVersion(CONTRACT.periods, owner, type)

/** The lists of contracts, and single contracts with their sets of rows. */
export const contractCalls: Calls = {
  'GET get_approved_contract': inTab(
    [ofUser, inState('approved')],
    'outstanding hike new_contract_no deposit_cnt_id pending_demerge_count',
  ),
  'GET get_pending_contract': inTab([ofUser, inState('pending')], 'approval_process'),
  'GET get_incomplete_contract': inTab([ofUser, inState('incomplete')]),
  'GET get_rejected_contract': inTab([ofUser, inState('rejected')], 'rejected_name rejected_on'),
  'GET get_resubmit_contract': inTab([ofUser, inState('resubmitted')], 'resubmitted_name resubmitted_on'),
  'GET get_to_be_approved_contract': inTab([forMeToApprove(type)], 'open_approved_users'),
  'GET get_cancelled_contract': inTab([ofUser, inState('cancelled')], 'outstanding'),

  'GET contract_details_edit': (call) => {
    const { records, query } = call
    query.passOver('view_screen')
    const row = visibleRow(call, contracts, query.one(owner))
    // 0 means the latest version.
    const version = toId(query.one('version')) || toId(row.version) || 1
    // If the query gives no version or 0, a contract at version 3 is read at 3, and one without a
    // version at 1. The same number picks the head, the terms and the sets, so that they belong
    // together.
    const sets = contractSets(call, row, version)
    // What is owed, adjusted and received is looked up by contract alone, so these figures do not
    // depend on the version asked for.
    const owed = outstandingByLift(records, row.id)
    // The fields it returns for a lift are spread in last, so they replace the null
    // adjustment_value set just before them.
    const adjustmentOf = adjustments(records, row.id)
    const received = collectedIn(records, row.id, 'receipt_bill_allocation')
    return {
      data: headOf(call, CONTRACT, row, version),
      terms: termsIn(records, type, row, version),
      lift_dataset: toIds(row.lift_ids)
        .flatMap((id) => records.get('lift', id) ?? [])
        .map(presenter(records, lifts, words(OF_LIFT)))
        .map(({ status, policy_id, ...lift }) => ({
          ...lift,
          lift_status: status,
          policy_type_id: policy_id,
          adjustment_value: null,
          outstanding: owed.get(lift.id) ?? null,
          ...adjustmentOf(lift.id),
        })),
      ...sets,
      consolidate_payment: sets.consolidate_payment.map((payment) => {
        // Receipts are matched to a consolidated payment by its date, which has to be strictly
        // equal.
        const own = received.filter(({ payment_date }) => payment_date === payment.payment_date)
        const receipt_amt = own.reduce((sum, { allocated_amount }) => sum + Number(allocated_amount), 0)
        // Allocations of 300 and 200 give 500. A payment without allocations gets null, which
        // keeps "nothing received" apart from a sum of 0.
        return { ...payment, receipt_amt: own.length ? receipt_amt : null }
      }),
      deposits: records
        .holding('deposits', 'contract_id', row.id)
        .map(presenter(records, findTable('deposits'))),
      merger_details: mergedInto(call, row),
    }
  },

  'POST contract_details': (call) => {
    const { records } = call
    const { id } = addRow(call, contracts, call.body)
    // The number derives from the id, which exists only once the row has been added: id 7 becomes
    // CN-2007.
    const row = records.update(head, id, { contract_no: `CN-${2000 + id}`, version: 1 })
    noteVersion(call, row, type, 1)
    return { data: present(records, contracts, awaitApproval(call, CONTRACT, row)) }
  },
  'PUT contract_details/:id': (call) => {
    const stored = visibleRow(call, contracts, call.path.id)
    const fields = readFields(contracts, call.body, stored)
    // Has to come before changeRow, so that a refused cancellation leaves the contract as it was.
    checkCancellation(call, stored, fields)
    // Also runs before the change, while the stored row still carries the terms that are about to
    // be replaced.
    if ('terms_and_condition_ids' in fields) keepFormerTerms(call.records, type, stored)
    const ends = fields.cancel_flag === true || fields.status === 'Contract Cancelled'
    // Ending a contract, or flagging it for cancellation, takes the right to delete. Otherwise a
    // contract in the user's own hands takes the right to add, and any other the right to edit.
    const right = ends ? 'delete_screen' : isInOwnHands(call, stored) ? 'add_screen' : 'edit_screen'
    const table = asksForDemerge(stored, fields) ? unguarded(contracts) : contracts
    const row = changeRow(call, table, stored.id, fields, right)
    // Visits are dropped only at the step into the cancelled status. Saving a cancelled contract
    // again does not repeat it.
    if (row.status === 'Contract Cancelled' && row.status !== stored.status)
      for (const lift of liftsUnder(row)) dropVisits(call.records, row, lift)
    // Only a change of status on a contract that was not yet running starts an approval. Other
    // edits are stored and answered directly.
    const isAsked = row.status !== stored.status && !runs(stored)
    return { data: present(call.records, contracts, isAsked ? awaitApproval(call, CONTRACT, row) : row) }
  },

  'POST multipleInsert/ContractAmcPeriod': (call) => {
    const { records, body } = call
    const answer = storePeriods(call)
    const { id, lift_ids } = records.need(head, body[owner])
    // The lifts are optional: without an array, only the periods are stored. Entries that are not
    // records are skipped.
    const sent = Array.isArray(body.lift_details) ? body.lift_details.filter(isRecord) : []
    if (sent.length > 0) checkSettled(call, findTable(CONTRACT.periods), { [owner]: id })
    for (const { id: lift, contract_id, amc_start_date, amc_end_date } of sent) {
      // Each lift must name this contract and be listed in its lift_ids. Number() lets an id sent
      // as "12" match 12 in that list.
      if (!same(contract_id, id) || !toIds(lift_ids).includes(Number(lift)))
        throw new Refusal(422, 'A lift is not under this contract.')
      records.update('lift', lift, { contract_id: id, amc_start_date, amc_end_date })
    }
    return answer
  },
  'POST multipleInsert/ContractVisitSchedule': replaceVersion(CONTRACT.visits, owner, type),
  'POST contract_payment_schedule': storeTerms(CONTRACT),
  'POST multipleInsert/ContractPaymentDetails': storePayments(CONTRACT),
  'POST bulkInsertContractConsolidate': replaceVersion(CONTRACT.together, owner, type, true),
}

/** Returns the lifts that came from contracts that this one has replaced. */
function mergedInto({ records }: Call, { id, quotation_detail_id }: Row) {
  const quotation = records.get('quotation_details', quotation_detail_id)
  // Wrapping and flattening accepts a single record as well as an array, and a missing quotation
  // or adjustment leaves an empty list.
  const rows = [quotation?.lift_adjustments].flat().filter(isRecord)
  // Yields one entry per lift of each replaced contract, so two former contracts with 3 and 2
  // lifts give 5 entries.
  return records.holding(head, 'new_contract_id', id).flatMap(({ contract_no, merged_date, lift_ids }) =>
    toIds(lift_ids).map((lift_id) => {
      // A lift without an adjustment in the quotation is still listed, with null for both amounts.
      const { accured = null, inadvance = null } = rows.find((row) => same(row.lift_id, lift_id)) ?? {}
      const lift_code = records.get('lift', lift_id)?.lift_code ?? null
      return { contract_no, lift_code, payment_date: merged_date ?? null, accured, inadvance }
    }),
  )
}

/**
 * The only fields that may differ from the stored row in a demerge request. Repeating an unchanged
 * contract_no beside a new demerger_date is fine, but a changed status makes it an ordinary edit
 * that needs the usual rights.
 */
const OF_DEMERGE = new Set(words('demerger_date demerger_flag new_demerged_ids'))

/** Whether a request only asks for a demerge, which everyone who can see the contract may do. */
const asksForDemerge = (stored: Row, fields: object) =>
  runs(stored) &&
  Object.entries(fields).every(([name, value]) => OF_DEMERGE.has(name) || same(stored[name], value))

/** Throws if a contract is to be cancelled although no one has approved that. */
function checkCancellation({ records }: Call, stored: Row, { status }: Record<string, unknown>) {
  // Saving a contract that is already cancelled passes, since nothing is being cancelled anew.
  if (status !== 'Contract Cancelled' || stored.status === status) return
  // The flag is read from the stored row, so it must have been saved by an earlier request.
  // Sending cancel_flag together with the cancelled status is not enough.
  if (!stored.cancel_flag || !isGranted(records, type, stored.id, 'cancellation'))
    throw new Refusal(422, 'The cancellation has not been approved.')
}
