/*
 * Lists quotations by approval state, returns one version with its terms, lifts and sets of rows,
 * and creates, edits, cancels or narrows quotations. Most of the work goes to shared mechanisms,
 * which take QUOTATION to know which quotation tables and keys to use. A new quotation is stored,
 * numbered, noted as version 1, given its terms and then put up for approval, in that order,
 * because each later step needs the stored row. An edit ends with the same terms and approval
 * steps, but an already approved quotation is not put up again.
 */
import type { Call, Calls } from '../../engine/call'
import { toMoment } from '../../engine/dates'
import { present, presenter } from '../../engine/present'
import { checkRight, unguarded, visibleRow } from '../../engine/scope'
import type { Names, Row } from '../../engine/table'
import { isRecord, same, toId, toIds, words } from '../../engine/values'
import {
  awaitApproval,
  headOf,
  isInOwnHands,
  keepLifts,
  paymentsIn,
  QUOTATION,
  setsIn,
  storePayments,
  storeTerms,
} from '../../mechanisms/liftcare/agreements'
import { forMeToApprove, inState } from '../../mechanisms/approvals/state'
import { latestRows, openApprovers } from '../../mechanisms/approvals/rounds'
import { change } from '../../mechanisms/change'
import { runs } from '../../mechanisms/liftcare/contract-state'
import { list } from '../../mechanisms/list'
import { inUserScope } from '../../mechanisms/user-scope'
import { noteVersion, replaceVersion } from '../../mechanisms/versions'
import { addRow, changeRow, readFields } from '../../mechanisms/write'
import { findTable } from '../../tables'
import { stateOf } from '../../tables/states'
import { chooseTerms, termsIn } from './agreed-terms'
import { LIFT_NAMES } from './lifts'

/**
 * `head` is the table's name, `owner` the query parameter that carries a quotation's id, and
 * `type` the key under which its versions, terms and approval rounds are looked up.
 */
const { type, head, owner } = QUOTATION
const quotations = findTable(head)
const lifts = { ...findTable('lift'), names: { ...findTable('lift').names, ...LIFT_NAMES } }

/** The fields of each lift on the quotation's pages. */
const OF_LIFT = `lift_code route_no building_name block_name lift_make_name policy_name sales_tcv contract_id
  contract_no`

/**
 * Columns worked out by a function that gets the row and the records. The tabs share this map, and
 * each names the columns it wants in its answers.
 */
const NAMES: Names = {
  lift_count: ({ lift_ids }) => toIds(lift_ids).length,
  // Without payment terms this is null, not 0, so a missing total differs from a total of zero.
  total_amount: ({ id }, records) => paymentsIn(records, QUOTATION, id).terms?.total_value_with_tax ?? null,
  contract_count: ({ id }, records) => records.holding('contract_details', 'quotation_detail_id', id).length,
  // Counts contracts, not approvals: of `merger_contract_ids` 4 and 9, where `runs` accepts only
  // 9, the result is 1.
  pending_count: ({ merger_contract_ids }, records) =>
    toIds(merger_contract_ids).filter((id) => runs(records.get('contract_details', id))).length,
  approval_process: ({ id }, records) => latestRows(records, type, id),
  approved_count: ({ id }, records) =>
    latestRows(records, type, id).filter(({ approved_status }) => approved_status === 'Approved').length,
  open_approved_users: openApprovers(type),
}

/**
 * Reaches the branch through the customer and the routes through the lifts. The to-be-approved tab
 * leaves this out and selects by `forMeToApprove` alone.
 */
const ofUser = inUserScope(head, 'customer_id.branch', 'lift_ids.route_no')

/**
 * Columns in `more` are answered but not searched, because `search` is the same for each tab. `by`
 * adds filters to the shared ones, each pairing a query name with the path it is compared to.
 */
const inTab = (when: ((call: Call) => (row: Row) => boolean)[], more = '', by = '') =>
  list(head, {
    by: `active branch_id=customer_id.branch quotation_no_id=id customername_id=customer_id cust_code_id=customer_id
      customer_type_id=customer_id.clienttype quotation_status=status ${by}`,
    when,
    answers: `status quotation_no customer_code customer_name customer_type branch city lift_count total_amount ${more}`,
    names: NAMES,
    search: 'status quotation_no customer_code customer_name customer_type branch city',
  })

/** The lists of quotations, single quotations with their sets of rows, and changes to them. */
export const quotationCalls: Calls = {
  'GET quotation_landing_approved': inTab(
    [ofUser, inState('approved')],
    'contract_count renewal_contract_ids pending_count',
  ),
  'GET quotation_landing_pending': inTab([ofUser, inState('pending')], 'approval_process approved_count'),
  'GET quotation_landing_incomplete': inTab([ofUser, inState('incomplete')]),
  'GET quotation_landing_reject': inTab(
    [ofUser, inState('rejected')],
    'rejected_name rejected_on',
    'users_id=rejected_by',
  ),
  'GET quotation_landing_resubmit': inTab(
    [ofUser, inState('resubmitted')],
    'resubmitted_name resubmitted_on contract_count',
    'users_id=resubmited_by',
  ),
  'GET quotation_landing_tobe_approved': inTab([forMeToApprove(type)], 'contract_count open_approved_users'),
  'GET quotation_landing_cancelled': inTab(
    [ofUser, inState('cancelled')],
    'cancelled_name cancelled_on',
    'users_id=cancelled_by',
  ),

  'GET quotation_details_edit': (call) => {
    const { records, query } = call
    query.passOver('view_screen')
    const row = visibleRow(call, quotations, query.one(owner))
    // 0 means the latest version.
    const version = toId(query.one('version')) || toId(row.version) || 1
    // `visit_schedule` is taken out because it is answered under another name. The other sets are
    // spread into the answer last, so a set called `data` or `terms` would replace that part.
    const { visit_schedule, ...sets } = setsIn(call, QUOTATION, row, version)
    // The column may hold one object, a list or nothing: a single object becomes a list of one,
    // and null becomes an empty list.
    const adjustments = [row.lift_adjustments].flat().filter(isRecord)
    return {
      data: headOf(call, QUOTATION, row, version),
      terms: termsIn(records, type, row, version),
      lift_dataset: toIds(row.lift_ids)
        .flatMap((id) => records.get('lift', id) ?? [])
        .map(presenter(records, lifts, words(OF_LIFT)))
        .map((lift) => {
          // The first adjustment for the lift counts. A lift without one still appears, with these
          // three fields undefined.
          const { accured, inadvance, merged_date } =
            adjustments.find((one) => same(one.lift_id, lift.id)) ?? {}
          return { ...lift, accured, inadvance, merged_date }
        }),
      ...sets,
      quotation_visit_schedule: visit_schedule,
    }
  },
  'GET common_creation_log': list('creation_log', {
    by: 'transaction_type transaction_type_id',
    answers: 'version created_by inserted_at',
    names: { created_by: 'created_by.name' },
  }),

  'POST quotation_details': (call) => {
    const { records } = call
    const added = addRow(call, quotations, call.body)
    // The number contains the id, so the row must be stored first. The result then replaces the
    // number that the client proposed.
    const quotation_no = numberFor(call, added)
    const row = records.update(head, added.id, { quotation_no, version: 1 })
    noteVersion(call, row, type, 1)
    chooseTerms(records, row, toIds(row.terms_and_condition_ids))
    return { data: present(records, quotations, awaitApproval(call, QUOTATION, row)) }
  },
  'PUT quotation_details/:id': (call) => {
    const { records } = call
    const stored = visibleRow(call, quotations, call.path.id)
    // The chosen terms are taken out of the fields, so that `changeRow` does not write them and
    // `chooseTerms` can handle them below.
    const { terms_and_condition_ids, ...fields } = readFields(quotations, call.body, stored)
    // Both tests need the row as it was before the change, since the new status would alter their
    // result.
    const isFree = isFresh(call, stored) || marksOwnContract(call, stored, fields)
    const row = changeRow(call, isFree ? unguarded(quotations) : quotations, stored.id, fields)
    // Without `changed`, the client has not shown the terms, so they stay as they are.
    if ('changed' in fields) chooseTerms(records, row, toIds(terms_and_condition_ids))
    // The status before the edit decides. Marking an approved quotation 'Contract Created'
    // therefore does not start a new approval.
    const isAsked = stateOf(stored.status) !== 'approved'
    return { data: present(records, quotations, isAsked ? awaitApproval(call, QUOTATION, row) : row) }
  },

  'PUT quotation_status_update/:id': change(head, {
    // The client's fields come first, so the user and time set here replace any `cancelled_by` or
    // `cancelled_on` that was sent.
    set: ({ user, now, body }) => ({
      ...(isRecord(body.quotation_status_update) && body.quotation_status_update),
      cancelled_by: user.id,
      cancelled_on: toMoment(now),
    }),
    needs: ['SCN_FMS_QUOTATION', 'delete_screen'],
  }),
  'PUT quotation_lift_update/:id': (call) => {
    const { records, body } = call
    const row = visibleRow(call, quotations, call.path.id)
    checkRight(call, quotations, 'delete_screen', row)
    const kept = new Set(
      toIds(isRecord(body.quotation_lift_update) ? body.quotation_lift_update.lift_ids : []),
    )
    // Lifts can only be removed here: stored 3, 5, 8 and sent 8, 5, 9 gives 5, 8, in the stored
    // order. If `quotation_lift_update` is not an object, no lift is kept.
    const lift_ids = toIds(row.lift_ids).filter((id) => kept.has(id))
    // This runs before the update, so `keepLifts` gets the row with its former lifts beside the
    // new list.
    keepLifts(records, QUOTATION, row, lift_ids)
    return { data: present(records, quotations, records.update(head, row.id, { lift_ids })) }
  },

  'POST multipleInsert/AmcPeriod': replaceVersion(QUOTATION.periods, owner, type),
  'POST multipleInsert/VisitSchedule': replaceVersion(QUOTATION.visits, owner, type),
  'POST payment_schedule': storeTerms(QUOTATION),
  'POST multipleInsert/PaymentDetails': storePayments(QUOTATION),
  'POST multipleInsertConsolidate': replaceVersion(QUOTATION.together, owner, type, true),
}

/** Whether the user may edit the quotation as its creator, because no one else has decided on it. */
const isFresh = (call: Call, quotation: Row) =>
  isInOwnHands(call, quotation) ||
  (same(quotation.created_by, call.user.id) &&
    stateOf(quotation.status) === 'pending' &&
    latestRows(call.records, type, quotation.id).every(
      ({ approved_by }) => !approved_by || same(approved_by, call.user.id),
    ))

/**
 * One field outside this set, such as an amount, makes the request an ordinary edit.
 */
const MARK = new Set(['status', 'entity_id', 'updated_by'])

/** Whether the request only marks the quotation as having a contract, which the user has created. */
const marksOwnContract = ({ records, user }: Call, { id, status }: Row, fields: Record<string, unknown>) =>
  fields.status === 'Contract Created' &&
  stateOf(status) === 'approved' &&
  Object.keys(fields).every((name) => MARK.has(name)) &&
  records
    .holding('contract_details', 'quotation_detail_id', id)
    .some(({ created_by }) => same(created_by, user.id))

/** Returns the quotation's number, in the format that the client has proposed. */
function numberFor({ records, now }: Call, { id, customer_id, quotation_no }: Row): string {
  // A customer without a code is represented by its id.
  const code = records.get('customer_dtl', customer_id)?.cust_code ?? customer_id
  const year = now.getFullYear()
  // Only the start of the proposal matters. For code C12 and id 57 in 2025, 'KRV-' gives
  // KRV-C12-57-25, and anything else, even no proposal, gives KRV/C12/2025/57.
  return String(quotation_no).startsWith('KRV-')
    ? `KRV-${code}-${id}-${String(year).slice(-2)}`
    : `KRV/${code}/${year}/${id}`
}
