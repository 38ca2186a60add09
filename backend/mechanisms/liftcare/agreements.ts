import type { Call, Handler } from '../../engine/call'
import { endOfMonthFrom } from '../../engine/dates'
import { present, presenter } from '../../engine/present'
import type { Records } from '../../engine/records'
import { unguarded, visibleRow } from '../../engine/scope'
import type { Row, Rows, Table } from '../../engine/table'
import { same, toId } from '../../engine/values'
import { findTable } from '../../tables'
import { stateOf } from '../../tables/states'
import { needsApproval } from '../approvals/rounds'
import { storeSet } from '../sets'
import { inVersion, openTo, versionOf } from '../versions'
import { addRow, readFields, sentRows } from '../write'

/** The tables of a quotation, or of the contract made from it. Both have the same sets of rows. */
export interface Agreement {
  /** The name used for approvals and in the log. */
  type: 'Quotation' | 'Contract'
  head: string
  /** The field of the rows that refers to the head record. */
  owner: string
  periods: string
  visits: string
  /** The table with the payment terms. Payments refer to it by the field `termsId`. */
  terms: string
  termsId: string
  payments: string
  /** The table with the payments of all lifts combined. */
  together: string
}

export const QUOTATION: Agreement = {
  type: 'Quotation',
  head: 'quotation_details',
  owner: 'quotation_detail_id',
  periods: 'amc_period',
  visits: 'quotation_visit_schedule',
  terms: 'payment_schedule',
  termsId: 'payment_schedule_id',
  payments: 'payment_details',
  together: 'consolidate_payment',
}

export const CONTRACT: Agreement = {
  type: 'Contract',
  head: 'contract_details',
  owner: 'contract_detail_id',
  periods: 'contract_amc_period',
  visits: 'contract_visit_schedule',
  terms: 'contract_payment_schedule',
  termsId: 'contract_payment_schedule_id',
  payments: 'contract_payment_details',
  together: 'contract_consolidate_payment',
}

/** Whether the user created the agreement and has not submitted it yet, or got it back to correct it. */
export const isInOwnHands = ({ user }: Call, { created_by, status }: Row) =>
  same(created_by, user.id) && ['incomplete', 'resubmitted'].includes(stateOf(status))

/** Opens a table to users who decide on the agreement, and to its author until it is submitted. */
const openIn = (call: Call, table: Table, { type }: Agreement, head: Row): Table =>
  isInOwnHands(call, head) ? unguarded(table) : openTo(call, table, type, head.id)

/**
 * Returns a handler that saves new payment terms, to which the payments sent next belong. They replace those of the
 * same version. Users who decide on the agreement may write them as well.
 */
export const storeTerms =
  (of: Agreement): Handler =>
  (call) => {
    const { records } = call
    const stored = findTable(of.terms)
    const fields = readFields(stored, call.body)
    const head = visibleRow(call, findTable(of.head), fields[of.owner])
    const version = versionOf(call, findTable(of.head), head, of.type)
    const row = addRow(call, openIn(call, stored, of, head), { ...fields, version })
    for (const { id } of records
      .holding(of.terms, of.owner, head.id)
      .filter((one) => one.id !== row.id && same(one.version ?? 1, version))) {
      for (const payment of records.holding(of.payments, of.termsId, id))
        records.remove(of.payments, payment.id)
      records.remove(of.terms, id)
    }
    return { data: present(records, stored, row) }
  }

/** Returns a handler that replaces the payments of all lifts. */
export const storePayments =
  (of: Agreement): Handler =>
  (call) => {
    const stored = findTable(of.payments)
    const terms = visibleRow(call, findTable(of.terms), call.body.payment_schedule_id)
    const table = openIn(call, stored, of, call.records.need(of.head, terms[of.owner]))
    const data = storeSet(call, table, sentRows(stored, call.body), { [of.termsId]: terms.id })
    return { data: data.map((row) => present(call.records, stored, row)) }
  }

/** Returns an agreement's payment terms and payments by lift in a version. 0 is the latest. */
export function paymentsIn(records: Rows, of: Agreement, id: unknown, version = 0) {
  const [terms] = inVersion(records, of.terms, of.owner, id, version)
  return { terms, payments: terms ? records.holding(of.payments, of.termsId, terms.id) : [] }
}

/**
 * Returns the tax rate of payment terms, or null if they have no tax. The saved totals keep the agreed rate, even if
 * the tax has been changed since.
 */
export function taxRateOf(records: Rows, terms?: Row): number | null {
  const tax = records.get('tax_mstr', terms?.tax_id)
  const rate = Number(terms?.total_value_with_tax) / Number(terms?.basic_value) - 1
  if (rate >= 0 && Number.isFinite(rate)) return Number((rate * 100).toFixed(4))
  return tax ? Number(tax.taxper) : null
}

/** Returns the policy of a lift, which is part of its scope of work. */
export const policyOf = (records: Rows, lift: unknown) =>
  toId(records.holding('scope_of_work', 'lift_id', lift).at(-1)?.policy_id)

/** Returns what a policy defines for a type and frequency of visits. */
const definitionOf = (records: Rows, policy: unknown, { visit_type_id, frequency_id }: Row) =>
  records
    .holding('ticket_definition', 'policy_id', policy)
    .find((row) => same(row.visit_type_id, visit_type_id) && same(row.frequency_ids, frequency_id))

/** Returns the head record of an agreement with details of its customer. */
export function headOf({ records }: Call, of: Agreement, row: Row, version: number) {
  const customer = records.get('customer_dtl', row.customer_id)
  return {
    ...present(records, findTable(of.head), row),
    version,
    created_by: row.created_by ?? null,
    cust_code: customer?.cust_code ?? null,
    customername: customer?.customername ?? null,
    clitype: records.get('client_type_mstr', customer?.clienttype)?.clitype ?? null,
    branch: records.get('branch', customer?.branch)?.name ?? null,
  }
}

/** Lets an agreement wait that was saved as approved although it needs approval. */
export const awaitApproval = ({ records }: Call, { type, head }: Agreement, row: Row): Row =>
  stateOf(row.status) === 'approved' && needsApproval(records, type)
    ? records.update(head, row.id, { status: `${type} Generated` })
    : row

/** Returns all sets of rows of an agreement in a version, as the client reads them. */
export function setsIn({ records }: Call, of: Agreement, head: Row, version = 0) {
  const read = (name: string, members?: string[]) => {
    const table = findTable(name)
    return inVersion(records, name, of.owner, head.id, version).map(
      presenter(records, table, members && [...table.lists, ...members]),
    )
  }
  const { terms, payments } = paymentsIn(records, of, head.id, version)
  const visits = read(of.visits)
  return {
    amc_period: read(of.periods, ['entity_id']),
    payment_schedule: terms ? present(records, findTable(of.terms), terms) : null,
    payment_details: payments
      .map(presenter(records, findTable(of.payments)))
      .map((row) => ({
        ...row,
        due_date: row.payment_date ? endOfMonthFrom(String(row.payment_date)) : null,
        tds_value: (Number(row.total_value) * 0.9).toFixed(2),
      })),
    consolidate_payment: read(of.together),
    visit_schedule: [head.lift_ids].flat().flatMap((id) => {
      const lift = records.get('lift', id)
      if (!lift) return []
      const policy = policyOf(records, id)
      return {
        id: lift.id,
        lift_code: lift.lift_code,
        policy_name: records.get('policy_type_mstr', policy)?.ptype ?? null,
        visit_schedule: visits
          .filter(({ lift_id }) => same(lift_id, id))
          .map((row) => ({ ...row, amc_date_add: definitionOf(records, policy, row)?.amc_date_add ?? 0 })),
      }
    }),
  }
}

/** Reduces an agreement to these lifts: removes the rows of all others and updates the totals. */
export function keepLifts(records: Records, of: Agreement, { id }: Row, lifts: readonly number[]) {
  const gone = (row: Row) => !lifts.includes(Number(row.lift_id))
  for (const name of [of.periods, of.visits])
    for (const row of records.holding(name, of.owner, id).filter(gone)) records.remove(name, row.id)
  for (const terms of records.holding(of.terms, of.owner, id)) {
    const payments = records.holding(of.payments, of.termsId, terms.id)
    for (const row of payments.filter(gone)) records.remove(of.payments, row.id)
    const version = toId(terms.version) ?? 1
    const basic_value = inVersion(records, of.periods, of.owner, id, version).reduce(
      (sum, row) => sum + Math.trunc(Number(row.basic_value)),
      0,
    )
    const tax = taxRateOf(records, terms) ?? 0
    const total_value_with_tax = basic_value + (basic_value * tax) / 100
    records.update(of.terms, terms.id, { basic_value, total_value_with_tax })
    const left = payments.filter((row) => !gone(row))
    for (const row of records
      .holding(of.together, of.owner, id)
      .filter((one) => (toId(one.version) ?? 1) === version)) {
      const same = left.filter(({ payment_date }) => payment_date === row.payment_date)
      if (same.length === 0) records.remove(of.together, row.id)
      else records.update(of.together, row.id, sumsOf(same))
    }
  }
}

/** Returns the totals of several payments. */
export const sumsOf = (payments: readonly Row[]) => {
  const sum = (field: string) => payments.reduce((all, row) => all + Number(row[field]), 0).toFixed(2)
  return { basic_value: sum('basic_value'), tax_amount: sum('tax_amount'), total_amount: sum('total_value') }
}
