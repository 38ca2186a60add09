import { addMonths, dayAfter, dayBefore, toDay } from '../../engine/dates'
import type { Row, Rows } from '../../engine/table'
import { CONTRACT, paymentsIn } from './agreements'
import { inVersion } from '../versions'
import { isReplaced, runs } from './contract-state'

const { owner, terms: TERMS, termsId, together } = CONTRACT

/** Returns what is due under a contract on each day, from its latest version. */
export const duesOf = (records: Rows, contract: unknown) => inVersion(records, together, owner, contract)

/**
 * Returns a function that checks whether a payment can be billed. Replaced contracts can still bill what was
 * due before they were replaced.
 */
export function canBill(records: Rows, contract: Row): (payment: Row) => boolean {
  if (!isReplaced(contract)) return () => runs(contract)
  const { merged_date, new_contract_id } = contract
  const newer = paymentsIn(records, CONTRACT, new_contract_id).terms
  const end = String(merged_date ?? newer?.payment_start_date ?? toDay(records.now)).slice(0, 10)
  return ({ payment_date }) => String(payment_date) < end
}

/** Returns the payments of single lifts that are due on these days. */
export const liftDues = (records: Rows, contract: unknown, days: ReadonlySet<unknown>) =>
  paymentsIn(records, CONTRACT, contract).payments.filter(({ payment_date }) => days.has(payment_date))

/** Returns the id of the contract that a payment belongs to. */
export const contractOf = (records: Rows, payment: Row | undefined) =>
  records.get(TERMS, payment?.[termsId])?.[owner]

const MONTHS: Record<string, number> = { Monthly: 1, Quarterly: 3, 'Half Yearly': 6, Annual: 12 }

/**
 * Returns the period that a payment covers, which begins or ends on its day. Without a regular frequency, a
 * payment covers the whole term.
 */
export function periodOf(records: Rows, terms: Row, day: string) {
  const months = MONTHS[String(terms.payment_frequency)]
  if (!months) return { start_period: terms.payment_start_date, end_period: terms.payment_end_date }
  const isAfterwards = records.get('payment_term_mstr', terms.payment_term_id)?.term === 'After Completion'
  return isAfterwards
    ? { start_period: addMonths(dayAfter(day), -months), end_period: day }
    : { start_period: day, end_period: dayBefore(addMonths(day, months)) }
}
