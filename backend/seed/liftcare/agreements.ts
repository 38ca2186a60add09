/*
 * Expands a short description of an agreement into its stored rows: a period per lift and year, a
 * visit row per lift, one terms row, the payments of each lift, and a row per payment date that
 * adds up the lifts. The Agreement argument supplies the table and column names, so quotations and
 * contracts share this path. Terms are stored before payments, which refer to them by id.
 */
import { addMonths, dayBefore } from '../../engine/dates'
import type { Records } from '../../engine/records'
import { sumsOf, type Agreement } from '../../mechanisms/liftcare/agreements'
import { adder } from '../rows'

interface Terms {
  lifts: readonly number[]
  /** The first day of the first period. */
  start: string
  /** The price per lift for each year, in order. */
  prices: readonly number[]
  version?: number
  /** The number of months between two payments. */
  every?: keyof typeof FREQUENCIES
}

/**
 * Keys are months and must divide 12, since a year is cut into 12 / every payments.
 */
const FREQUENCIES = { 1: 'Monthly', 3: 'Quarterly' }

/** Adds the rows of a quotation or contract: yearly periods, monthly visits, and regular payments. */
export function seedSets(
  records: Records,
  of: Agreement,
  id: number,
  { lifts, start, prices, version = 1, every = 3 }: Terms,
) {
  const add = adder(records)
  const idOf = (table: string, fields: Record<string, unknown>) => records.where(table, fields)[0]?.id
  const tax = records.where('tax_mstr', { taxper: 18 })[0]
  const owner = { [of.owner]: id, version }
  // End dates are inclusive: two prices from 1 April 2024 end on 31 March 2026.
  const end = dayBefore(addMonths(start, 12 * prices.length))
  // The fixed 18 has to agree with the tax row looked up above: 9000 gives 1620 tax and 10620 in
  // total.
  const amounts = (basic: number) => {
    const tax_amount = (basic * 18) / 100
    return { basic_value: basic, tax_amount, total_value: basic + tax_amount }
  }

  const periods = lifts.flatMap((lift_id) =>
    prices.map((basic_value, year) => {
      const first = addMonths(start, 12 * year)
      // The first year has no earlier price and gets a hike of 0; 36000 followed by 39600 gives
      // 10.
      const before = prices[year - 1]
      return {
        ...owner,
        lift_id,
        renewal_type_id: idOf('renewal_type_mstr', { renewaltype: 'Paid' }),
        no_of_years: 1,
        no_of_months: 0,
        no_of_days: 0,
        total_month: 12,
        amc_start_date: first,
        start_date: first,
        end_date: dayBefore(addMonths(first, 12)),
        basic_value,
        per_month: basic_value / 12,
        hike: before ? Number((((basic_value - before) / before) * 100).toFixed(2)) : 0,
      }
    }),
  )
  add(of.periods, periods)
  add(
    of.visits,
    lifts.map((lift_id) => ({
      ...owner,
      lift_id,
      start_date: start,
      end_date: end,
      visit_type_id: idOf('ticket_category_mstr', { tcatg: 'Preventive maintenance' }),
      frequency_id: idOf('schedule_visit_mstr', { visit: 'Monthly' }),
    })),
  )
  const total = periods.reduce((sum, { basic_value }) => sum + basic_value, 0)
  const [terms] = add(of.terms, [
    {
      ...owner,
      credit_days: 30,
      payment_start_date: start,
      payment_end_date: end,
      basic_value: total,
      total_value_with_tax: amounts(total).total_value,
      year_type: 'moving',
      payment_frequency: FREQUENCIES[every],
      payment_term_id: idOf('payment_term_mstr', { term: 'In Advance' }),
      tax_id: tax?.id,
    },
  ])
  // With every = 3 the months are 0, 3, 6 and 9, and 36000 a year becomes four payments of 9000
  // before tax.
  const payments = periods.flatMap(({ lift_id, amc_start_date, per_month }) =>
    Array.from({ length: 12 / every }, (_, step) => step * every).map((month) => ({
      [of.termsId]: terms,
      lift_id,
      payment_date: addMonths(amc_start_date, month),
      ...amounts(per_month * every),
    })),
  )
  const stored = add(of.payments, payments).map((payment) => records.need(of.payments, payment))
  // Lifts share payment dates, so the set leaves one entry per date: two lifts paid quarterly for
  // two years make 16 payments but 8 dates.
  const days = new Set(payments.map(({ payment_date }) => payment_date))
  add(
    of.together,
    [...days].map((payment_date) => ({
      ...owner,
      payment_date,
      ...sumsOf(stored.filter((row) => row.payment_date === payment_date)),
    })),
  )
}
