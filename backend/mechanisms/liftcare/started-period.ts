import { dayAfter } from '../../engine/dates'
import type { Row, Rows } from '../../engine/table'
import { same } from '../../engine/values'
import { CONTRACT } from './agreements'
import { daysBetween } from './contract-figures'

const dayOf = (value: unknown) => String(value ?? '').slice(0, 10)

/** Returns the first day that a payment at the end of a period covers: the one after the lift's previous payment. */
function startOf(records: Rows, terms: Row, { lift_id, payment_date }: Row): string {
  const previous = records
    .holding(CONTRACT.payments, CONTRACT.termsId, terms.id)
    .filter((row) => same(row.lift_id, lift_id) && dayOf(row.payment_date) < dayOf(payment_date))
    .map((row) => dayOf(row.payment_date))
    .sort()
    .at(-1)
  if (previous) return dayAfter(previous)
  const [first] = records
    .holding(CONTRACT.periods, CONTRACT.owner, terms[CONTRACT.owner])
    .filter((row) => same(row.lift_id, lift_id) && row.start_date)
    .map((row) => dayOf(row.start_date))
    .sort()
  return first ?? dayOf(terms.payment_start_date)
}

/**
 * Returns what a lift still owes of a payment if it leaves its contract on a day, or undefined if it owes nothing.
 * Payments after completion cover the time before them, so the lift owes the days until it leaves.
 */
export function shareOfStarted(records: Rows, terms: Row, payment: Row, day: string) {
  if (records.get('payment_term_mstr', terms.payment_term_id)?.term !== 'After Completion') return undefined
  const start = startOf(records, terms, payment)
  // A single payment for the whole term is due after its first month.
  const isWhole = terms.payment_frequency === 'Full in advance'
  const end = dayOf(isWhole ? terms.payment_end_date : payment.payment_date)
  const share = daysBetween(start, day) / daysBetween(start, dayAfter(end))
  if (!(share > 0)) return undefined
  const part = (value: unknown) => Math.round(Number(value ?? 0) * Math.min(share, 1) * 100) / 100
  const [basic_value, tax_amount] = [part(payment.basic_value), part(payment.tax_amount)]
  return { basic_value, tax_amount, total_value: Number((basic_value + tax_amount).toFixed(2)) }
}
