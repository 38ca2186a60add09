import { toDay } from '../../engine/dates'
import type { Row, Rows } from '../../engine/table'
import { same, toIds } from '../../engine/values'
import { CONTRACT, paymentsIn } from './agreements'
import { inVersion } from '../versions'
import { runs } from './contract-state'
import { canBill, contractOf, duesOf, isOwed } from './dues'
import { collected, collectedFor } from './receipt-bills'

const DAY = 24 * 60 * 60 * 1000
export const daysBetween = (from: unknown, to: unknown) =>
  Math.round((Date.parse(String(to).slice(0, 10)) - Date.parse(String(from).slice(0, 10))) / DAY)

const sum = (rows: readonly Row[], field: string) =>
  rows.reduce((all, row) => all + Number(row[field] ?? 0), 0)
const amount = (value: number) => Number(value.toFixed(2))

/** Returns a total of the payments that have fallen due under a contract by today. */
export const scheduledAmount = (
  records: Rows,
  id: unknown,
  field: 'basic_value' | 'tax_amount' | 'total_amount' = 'total_amount',
): number =>
  amount(
    sum(
      duesOf(records, id)
        .filter(({ payment_date }) => String(payment_date) <= toDay(records.now))
        .filter(isOwed(records, id)),
      field,
    ),
  )

/** Returns what is owed under a contract today. It is negative if more has been paid. */
export const balanceOf = (records: Rows, id: unknown): number =>
  amount(scheduledAmount(records, id) - collected(records, id))

/** Returns what a lift owes on a day: the opening balance and payments due since, less what was paid. */
export function outstandingOf(
  records: Rows,
  contract: unknown,
  lift: unknown,
  day = toDay(records.now),
): number | null {
  const opened = records
    .holding('lift_outstanding', 'lift_id', lift)
    .findLast((row) => same(row.contract_id, contract) && String(row.payment_date) <= day)
  if (!opened && !runs(records.get(CONTRACT.head, contract))) return null
  const last = String(opened?.payment_date ?? '')
  const since = paymentsIn(records, CONTRACT, contract)
    .payments.filter(
      ({ lift_id, payment_date }) =>
        same(lift_id, lift) && String(payment_date) > last && String(payment_date) <= day,
    )
    .filter(isOwed(records, contract))
  const owed = Number(opened?.new_outstanding ?? 0) + sum(since, 'total_value')
  return Math.max(amount(owed - collectedFor(records, contract, lift)), 0)
}

/** Returns what a lift owes today, with what its customer still owes under earlier contracts. */
export function outstandingOfLift(records: Rows, { id, contract_id, customer_id }: Row): number | null {
  const isOwn = (contract: unknown) => {
    const owner = records.get(CONTRACT.head, contract)?.customer_id
    return !owner || same(owner, customer_id)
  }
  const opened = records.holding('lift_outstanding', 'lift_id', id).findLast((row) => isOwn(row.contract_id))
  const current = opened?.contract_id ?? contract_id
  const all = new Set(
    records
      .holding(CONTRACT.payments, 'lift_id', id)
      .map((row) => contractOf(records, row))
      .filter(isOwn),
  )
  const owed = isOwn(current) ? outstandingOf(records, current, id) : null
  const left = [...all].flatMap((one) => {
    const contract = records.get(CONTRACT.head, one)
    return contract && (owed === null || !same(one, current)) ? leftUnder(records, contract, id) : []
  })
  const earlier = left.reduce((total, value) => total + value, 0)
  return earlier ? amount(earlier + (owed ?? 0)) : owed
}

/** Returns what a lift still has to pay for the time before its contract was replaced. */
function leftUnder(records: Rows, contract: Row, lift: number): number {
  const isBilled = canBill(records, contract)
  const due = paymentsIn(records, CONTRACT, contract.id).payments.filter(
    (row) =>
      same(row.lift_id, lift) &&
      String(row.payment_date) <= toDay(records.now) &&
      (row.bill_id || isBilled(row)),
  )
  return Math.max(amount(sum(due, 'total_value') - collectedFor(records, contract.id, lift)), 0)
}

/** Returns what each lift of a contract owes today, by lift id. */
export const outstandingByLift = (records: Rows, id: unknown): Map<unknown, number | null> =>
  new Map(
    toIds(records.get(CONTRACT.head, id)?.lift_ids).map((lift) => [lift, outstandingOf(records, id, lift)]),
  )

/** Returns the average price increase in the lifts' current periods, or in all periods if none is current. */
export function hikeOf(records: Rows, id: unknown): number | null {
  const today = toDay(records.now)
  const periods = inVersion(records, CONTRACT.periods, CONTRACT.owner, id)
  const current = periods.filter((row) => String(row.start_date) <= today && today <= String(row.end_date))
  const counted = current.length ? current : periods
  return counted.length ? amount(sum(counted, 'hike') / counted.length) : null
}

/** Returns a function that gives what a lift has been charged in advance, or not been charged yet. */
export function adjustments(records: Rows, id: unknown) {
  const today = toDay(records.now)
  /** The amount charged minus the amount earned, by lift. A contract can have thousands of payments. */
  const ahead = new Map<number, number>()
  const count = ({ lift_id }: Row, amount: number) =>
    ahead.set(Number(lift_id), (ahead.get(Number(lift_id)) ?? 0) + amount)

  for (const period of inVersion(records, CONTRACT.periods, CONTRACT.owner, id)) {
    const { start_date, end_date, basic_value } = period
    const days = daysBetween(start_date, end_date) + 1
    const passed = Math.min(Math.max(daysBetween(start_date, today) + 1, 0), days)
    if (days > 0) count(period, (-Number(basic_value ?? 0) * passed) / days)
  }
  for (const payment of paymentsIn(records, CONTRACT, id).payments)
    if (String(payment.payment_date) <= today) count(payment, Number(payment.basic_value ?? 0))

  return (lift: unknown) => {
    const amount = ahead.get(Number(lift)) ?? 0
    return { D_inadvance: Math.max(amount, 0).toFixed(2), D_accured: Math.max(-amount, 0).toFixed(2) }
  }
}
