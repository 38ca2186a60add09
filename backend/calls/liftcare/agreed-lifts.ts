/*
 * Answers questions about lifts that are part of a quotation or contract, and sets their status.
 * The merge call joins the plain fields of each lift with figures that underContract works out
 * from the periods and payments of its current contract, all measured against one day. The two
 * status calls start from a quotation or contract that the user can see, check the right to act on
 * it, and only then touch the lifts. Days are compared as text, which works because they are
 * written year first.
 */
import type { Calls } from '../../engine/call'
import { toDay } from '../../engine/dates'
import { presenter } from '../../engine/present'
import type { Records } from '../../engine/records'
import { Refusal } from '../../engine/refusal'
import { checkRight, visibleRow, visibleRows } from '../../engine/scope'
import type { Row, Rows } from '../../engine/table'
import { same, toId, toIds, words } from '../../engine/values'
import {
  CONTRACT,
  isInOwnHands,
  paymentsIn,
  policyOf,
  QUOTATION,
  taxRateOf,
} from '../../mechanisms/liftcare/agreements'
import { decidesOn } from '../../mechanisms/approvals/decisions'
import { outstandingOf } from '../../mechanisms/liftcare/contract-figures'
import { setFreeLifts } from '../../mechanisms/liftcare/contract-state'
import { list } from '../../mechanisms/list'
import { inVersion } from '../../mechanisms/versions'
import { findTable } from '../../tables'
import { LIFT_NAMES } from './lifts'

/**
 * The statuses that a client may give to lifts. A missing status becomes an empty text, which is
 * not in the set and is refused too.
 */
const STATUSES = new Set(['Approved', 'Quotation Created', 'Cancelled'])

/** Returns the visits that a policy includes, one for each visit type and frequency. */
const visitsOf = (records: Rows, policy: unknown) =>
  records
    .holding('ticket_definition', 'policy_id', policy)
    .flatMap((line) =>
      toIds(line.frequency_ids).map((frequency_id) => ({
        mandatory_flag: line.mandatory_flag ? 1 : 0,
        frequency_id,
        frequency_name: records.get('schedule_visit_mstr', frequency_id)?.visit ?? null,
        visit_type_id: line.visit_type_id,
        visit_type_name: records.get('ticket_category_mstr', line.visit_type_id)?.tcatg ?? null,
        amc_date_add: Number(line.amc_date_add ?? 0),
      })),
    )

/** Returns what a lift costs under its contract, what was due up to a day, and what is still to be billed. */
function underContract(records: Records, lift: Row, day: string) {
  const id = lift.contract_id
  // The contract's periods cover all of its lifts, so they are narrowed to this one; the payments
  // are narrowed in the same way below.
  const periods = inVersion(records, CONTRACT.periods, CONTRACT.owner, id).filter((row) =>
    same(row.lift_id, lift.id),
  )
  const { terms, payments } = paymentsIn(records, CONTRACT, id)
  const own = payments.filter((row) => same(row.lift_id, lift.id))
  // A payment due on the day itself counts as due, not as later. With day 2024-05-10 and unbilled
  // payments of 100 on 1 April, 10 May and 1 June, schedule_till is 200 and pending_ids holds only
  // the one of June.
  const later = own.filter((row) => String(row.payment_date) > day && !row.bill_id)
  // The contract's joint rows have no lift of their own, so they are found through the dates on
  // which this lift still has something to bill.
  const days = new Set(later.map(({ payment_date }) => payment_date))
  // Both ends belong to the period. Between periods there is no current one, and per_month is
  // null.
  const current = periods.find((row) => String(row.start_date) <= day && day <= String(row.end_date))
  // The sum of no periods would be 0, so the answer below gives null in that case. With a basic
  // value of 1000 and a tax rate of 18 the total is 1180; a missing rate counts as 0.
  const basic_value = periods.reduce((sum, row) => sum + Number(row.basic_value), 0)
  const new_outstanding = outstandingOf(records, id, lift.id, day)
  return {
    basic_value: periods.length ? basic_value : null,
    total_value: periods.length ? basic_value * (1 + (taxRateOf(records, terms) ?? 0) / 100) : null,
    schedule_till: own.length
      ? own
          .filter((row) => String(row.payment_date) <= day)
          .reduce((sum, row) => sum + Number(row.total_value), 0)
      : null,
    outstanding_till: new_outstanding === null ? [] : [{ new_outstanding }],
    payment_detail: own.map(presenter(records, findTable(CONTRACT.payments))),
    pending_ids: later.map((row) => row.id),
    pending_consolidate_id: inVersion(records, CONTRACT.together, CONTRACT.owner, id)
      .filter((row) => days.has(row.payment_date) && !row.bill_flag)
      .map((row) => row.id),
    payment_frequency: terms?.payment_frequency ?? null,
    payment_term: records.get('payment_term_mstr', terms?.payment_term_id)?.term ?? null,
    year_type: terms?.year_type ?? null,
    tax: records.get('tax_mstr', terms?.tax_id)?.name ?? null,
    payment_schedule_id: terms?.id ?? null,
    per_month: current?.per_month ?? null,
    last_per_month: periods.at(-1)?.per_month ?? null,
  }
}

const FOR_MERGE = `customer_id customer_name lift_code policy_name route_no lift_status contract_no contract_id
  building_name block_name amc_start_date amc_end_date sales_tcv`

/** Lifts in quotations and contracts: their visits, their current contract and their status. */
export const agreedLiftCalls: Calls = {
  'GET getVisitSchedule/ByLift': list('lift', {
    by: 'lift_ids=id',
    answers: 'lift_code policy_name visit_schedule',
    names: { ...LIFT_NAMES, visit_schedule: ({ id }, records) => visitsOf(records, policyOf(records, id)) },
  }),
  'GET getLiftData/for_merge': (call) => {
    const { records, query, now } = call
    // A day that is missing or not shaped like 2024-05-10 is replaced by today. Only the shape is
    // tested.
    const asked = query.one('today_date') ?? ''
    const day = /^\d{4}-\d\d-\d\d$/.test(asked) ? asked : toDay(now)
    const table = findTable('lift')
    // Later entries win, so LIFT_NAMES replaces names of the table, and lift_status gives the
    // status as it is stored.
    const names = { ...table.names, ...LIFT_NAMES, lift_status: ({ status }: Row) => status }
    const chosen = new Set(toIds(query.list('lift_ids')))
    // Asked lifts that the user cannot see are dropped without a refusal.
    const lifts = visibleRows(call, table).filter(({ id }) => chosen.has(id))
    const show = presenter(records, { ...table, names }, words(FOR_MERGE))
    return { data: lifts.map((lift) => ({ ...show(lift), ...underContract(records, lift, day) })) }
  },

  'GET updateStatus/forLift': (call) => {
    const { records, query, user } = call
    // The table name comes from the client and is only matched against these two heads, so no
    // other table can be reached.
    const of = [QUOTATION, CONTRACT].find(({ head }) => head === query.one('table_name'))
    const status = query.one('status') ?? ''
    if (!of || !STATUSES.has(status)) throw new Refusal(422, 'This status cannot be set here.')
    const table = findTable(of.head)
    const row = visibleRow(call, table, toId(query.one('table_id')))
    // Any one of three things is enough: the user decides on its approval, has it in their own
    // hands, or has the right to edit it.
    if (!decidesOn(records, of.type, row.id, user.id) && !isInOwnHands(call, row))
      checkRight(call, table, 'edit_screen', row)
    // Ids in the list whose lift is gone are skipped, as there is nothing to update.
    for (const id of toIds(row.lift_ids)) if (records.get('lift', id)) records.update('lift', id, { status })
    return { status: 1 }
  },
  'GET updateLiftStatus/onCancellation': (call) => {
    const table = findTable(QUOTATION.head)
    const row = visibleRow(call, table, call.query.one('quotation_id'))
    checkRight(call, table, 'edit_screen', row)
    // The cancellation must already be stored, since this call changes only lifts and not the
    // quotation.
    if (row.status !== 'Quotation Cancelled') throw new Refusal(422, 'The quotation has not been cancelled.')
    setFreeLifts(call.records, row, 'Approved')
    return { status: 1 }
  },
}
