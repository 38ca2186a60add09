/*
 * Works out how many months an instalment covers and at what monthly price. Payments in full, and
 * monthly ones by "fin", are spread over the whole period; others keep the months of the
 * instalment.
 */
import { addDays, wholeMonths } from '../../schedules/days'
import { twoDecimals, wholePart } from '../../schedules/figures'
import type { Period } from '../../schedules/lift-entry'
import type { PaymentRules } from '../../schedules/payments'

/**
 * The last day counts, so one day is added: 2026-04-01 to 2027-03-31 gives 12 months. An open
 * period gives 0.
 */
const monthsIn = ({ amc_start_date: start, end_date: end }: Period) =>
  start && end ? wholeMonths(start, addDays(end, 1)) : 0

/** Returns the months an instalment pays for and the price per month, as bills and reports expect. */
export const monthsPaid: PaymentRules['monthsOf'] = (period, { basic_value, months }, choice) => {
  const isFin = choice.paymentYrRadio === 'fin'
  const { payment_frequency: frequency } = choice
  if (frequency === 'Full in advance' || (isFin && frequency === 'Monthly')) {
    const total_month = monthsIn(period)
    // A value of 12000 over 12 months gives 1000 per month. Without a whole month the price is 0,
    // which avoids dividing by zero.
    return { total_month, per_month: twoDecimals(total_month > 0 ? Number(basic_value) / total_month : 0) }
  }
  return {
    total_month: months,
    per_month: isFin ? twoDecimals(wholePart(period.per_month)) : period.per_month,
  }
}
