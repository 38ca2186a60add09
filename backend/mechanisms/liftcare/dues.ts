import { addMonths, dayAfter, dayBefore, toDay } from '../../engine/dates'
import type { Row, Rows } from '../../engine/table'
import { CONTRACT, paymentsIn } from './agreements'
import { inVersion } from '../versions'
import { stateOf } from '../../tables/states'
import { isReplaced, runs } from './contract-state'

const { owner, terms: TERMS, termsId, together } = CONTRACT

/** Returns what is due under a contract on each day, from its latest version. */
export const duesOf = (records: Rows, contract: unknown) => inVersion(records, together, owner, contract)

/** Returns the day on which the contract that has replaced this one begins. */
function startOfNewer(records: Rows, { merged_date, new_contract_id }: Row): string {
  const newer = paymentsIn(records, CONTRACT, new_contract_id).terms
  return String(merged_date ?? newer?.payment_start_date ?? toDay(records.now)).slice(0, 10)
}

/** Returns a function that checks whether a contract applies on a day: a replaced one does until the newer begins. */
export function appliesOn(records: Rows, contract: Row): (day: string) => boolean {
  if (!isReplaced(contract)) return () => runs(contract)
  const end = startOfNewer(records, contract)
  return (day) => day < end
}

/**
 * Returns a function that checks whether a payment can be billed. Contracts that were replaced or cancelled can
 * still bill what was due before.
 */
export function canBill(records: Rows, contract: Row): (payment: Row) => boolean {
  const applies = appliesOn(records, contract)
  const { status, cancellation_date } = contract
  if (stateOf(status) !== 'cancelled') return ({ payment_date }) => applies(String(payment_date))
  return ({ payment_date }) => String(payment_date) <= String(cancellation_date ?? '').slice(0, 10)
}

/**
 * Returns a function that checks whether a payment is still owed under its contract. If the contract was replaced
 * early, the newer one charges for the time from its first day on, except for what has already been billed.
 */
export function isOwed(records: Rows, contract: unknown): (payment: Row) => boolean {
  const row = records.get(CONTRACT.head, contract)
  if (!row || !isReplaced(row)) return () => true
  const applies = appliesOn(records, row)
  return ({ payment_date, bill_flag, bill_id }) =>
    Boolean(bill_flag || bill_id) || applies(String(payment_date))
}

/** Returns the payments of single lifts that are due on these days. */
export const liftDues = (records: Rows, contract: unknown, days: ReadonlySet<unknown>) =>
  paymentsIn(records, CONTRACT, contract).payments.filter(({ payment_date }) => days.has(payment_date))

/** Returns the id of the contract that a payment belongs to. */
export const contractOf = (records: Rows, payment: Row | undefined) =>
  records.get(TERMS, payment?.[termsId])?.[owner]

const MONTHS: Record<string, number> = { Monthly: 1, Quarterly: 3, 'Half Yearly': 6, Annual: 12 }

/** Returns the part of the financial year, from April to March, that contains a day. */
function partOfYear(day: string, months: number) {
  const monthOfYear = (Number(day.slice(5, 7)) + 8) % 12
  const start = addMonths(`${day.slice(0, 8)}01`, -(monthOfYear % months))
  return { start, end: dayBefore(addMonths(start, months)) }
}

const earliest = (...days: unknown[]) => days.filter(Boolean).map(String).sort()[0]
const latest = (...days: unknown[]) => days.filter(Boolean).map(String).sort().at(-1)

/**
 * Returns the days on which the lifts that pay on a day have paid before, and will pay next. Lifts without other
 * payments get a day long ago, or in the far future.
 */
function paymentsAround(payments: readonly Row[], day: string) {
  const days = new Map<unknown, string[]>()
  for (const { lift_id, payment_date } of payments) if (payment_date === day) days.set(lift_id, [])
  for (const { lift_id, payment_date } of payments) days.get(lift_id)?.push(String(payment_date))
  const all = [...days.values()]
  return {
    previous: earliest(...all.map((own) => latest(...own.filter((one) => one < day)) ?? '1000-01-01')),
    next: latest(...all.map((own) => earliest(...own.filter((one) => one > day)) ?? '9999-01-01')),
  }
}

/**
 * Returns the period that the payments of a day cover. It begins or ends on that day, and stays within the contract
 * and between the other payments of the same lifts, because the last one can be for fewer months. Without a regular
 * frequency, a payment covers the whole term.
 */
export function periodOf(records: Rows, terms: Row, payments: readonly Row[], day: string) {
  const months = MONTHS[String(terms.payment_frequency)]
  const [first, last] = [terms.payment_start_date, terms.payment_end_date]
  if (!months) return { start_period: first, end_period: last }
  const isAfterwards = records.get('payment_term_mstr', terms.payment_term_id)?.term === 'After Completion'
  const { start, end } =
    terms.year_type === 'fin'
      ? partOfYear(day, months)
      : { start: addMonths(dayAfter(day), -months), end: dayBefore(addMonths(day, months)) }
  const { previous, next } = paymentsAround(payments, day)
  return isAfterwards
    ? { start_period: latest(first, start, previous && dayAfter(previous)), end_period: earliest(last, day) }
    : { start_period: latest(first, day), end_period: earliest(last, end, next && dayBefore(next)) }
}
