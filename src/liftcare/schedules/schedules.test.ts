/*
 * Checks the date and price calculations behind quotations and contracts: chains of periods,
 * hikes, payment spans, suggested lengths and visit dates. Most cases pass small made-up lifts and
 * periods through a function and compare the result with fixed dates or amounts. Amounts and
 * percentages that are calculated come back as text with two decimals, whereas a hike that does
 * not apply is the number 0, so the type in an expected value matters.
 */
import { describe, expect, it } from 'vitest'
import type { LiftEntry, Period, Visit } from './lift-entry'
import {
  againstPreviousContract,
  chained,
  noFirstHike,
  paymentSpan,
  totalBasicValue,
  withAnother,
  withHikes,
  without,
  yearsOf,
} from './periods'
import { lift, period } from './testing'
import { withOwnDays, withVisitsInSpan } from './visits'
import { draftLifts, followEntries } from './workbench/draft-periods'

const paid = { id: 1, renewaltype: 'Comprehensive' }
const free = { id: 2, renewaltype: 'Free' }
const conversion = { id: 3, renewaltype: 'Free to paid' }

describe('maintenance periods', () => {
  // Days beyond 15 count as one more paid month: 6 months and 20 days make 7, while 15 days make
  // 0. With paid months, the last day is the one before the next period begins: 15 April plus 6
  // months and 20 days is 4 November, so the period ends on the 3rd. Without a paid month, both
  // dates are the same. One month from 31 January is cut to 28 February, the end of the shorter
  // month.
  it.each([
    ['2025-04-01', [1, 0, 0], 12, '2026-03-31', '2026-04-01'],
    ['2025-04-15', [0, 6, 20], 7, '2025-11-03', '2025-11-04'],
    ['2025-04-01', [0, 0, 10], 0, '2025-04-11', '2025-04-11'],
    ['2025-04-01', [0, 0, 15], 0, '2025-04-16', '2025-04-16'],
    ['2025-04-01', [0, 0, 16], 1, '2025-04-16', '2025-04-17'],
    ['2025-01-31', [0, 1, 0], 1, '2025-02-27', '2025-02-28'],
    ['2025-04-01', [1.5, 0, 0], 18, '2026-09-30', '2026-10-01'],
  ])('from %s with the length %j have %d paid months and end on %s', (first, length, months, last, next) => {
    expect(chained([period(first, length)])[0]).toMatchObject({
      total_month: months,
      end_date: last,
      end_date1: next,
    })
  })

  it('follow each other, even after one is added, removed or moved', () => {
    const starts = (periods: Period[]) => periods.map(({ amc_start_date }) => amc_start_date)
    const three = withAnother(withAnother(chained([period('2025-04-01', [1, 0, 0])])))
    expect(starts(three)).toEqual(['2025-04-01', '2026-04-01', '2027-04-01'])
    // The former third period moves up by a year to close the gap.
    expect(starts(without(three, 1))).toEqual(['2025-04-01', '2026-04-01'])
    // Only the first start is changed here, so the later periods still have their old dates until
    // `chained` runs.
    const moved = three.with(0, { ...three[0]!, amc_start_date: '2025-05-01' })
    expect(starts(chained(moved))).toEqual(['2025-05-01', '2026-05-01', '2027-05-01'])
  })

  it('ignore the decimals of prices, and divide the price by the paid months', () => {
    // 1000.75 counts as 1000, and 1000 / 3 is 333.33; with the decimals it would be 333.58.
    const one = lift([period('2025-04-01', [0, 3, 0], { basic_value: '1000.75' })])
    expect(one.amc_dataset[0]!.per_month).toBe('333.33')
    expect(totalBasicValue([one, one])).toBe(2000)
  })

  it('show by how much the price has risen', () => {
    // Each period lasts one year, so the yearly prices can be compared directly. `chained` moves
    // the equal start dates apart.
    const prices = (...basic: [Period['renewal_type_id'], number][]) =>
      chained(
        basic.map(([renewal_type_id, basic_value]) =>
          period('2025-04-01', [1, 0, 0], { renewal_type_id, basic_value }),
        ),
      )
    const hikes = (periods: Period[], first = noFirstHike, entries: Partial<LiftEntry> = {}) =>
      withHikes(lift([], { sales_tcv: 5000, ...entries }), periods, first).map(({ hike }) => hike)

    expect(hikes(prices([paid, 1200], [paid, 1320], [paid, 1200]))).toEqual([0, '10.00', '-9.09'])
    // The fall is far below 0.01 percent and must not appear as "-0.00".
    expect(hikes(prices([paid, 1_200_000], [paid, 1_199_999]))).toEqual([0, '0.00'])
    // There is no hike after a free period, nor for a period without a renewal type, although its
    // price doubles.
    expect(hikes(prices([free, 0], [paid, 1200], [null, 2400]))).toEqual([0, 0, 0])
    // A conversion from free to paid is measured against `sales_tcv`: 250 of 5000 is 5 percent.
    // The "-" in the next case is what loading puts in place of a missing value.
    expect(hikes(prices([conversion, 250]))).toEqual(['5.00'])
    expect(hikes(prices([conversion, 250]), noFirstHike, { sales_tcv: '-' })).toEqual([0])
    const before = { previous_contract_per_month: 1000 }
    // 13200 a year is 1100 per month, 10 percent above the previous 1000.
    expect(hikes(prices([paid, 13200]), againstPreviousContract, before)).toEqual(['10.00'])
    expect(hikes(prices([paid, 0]), againstPreviousContract, before)).toEqual(['-100.00'])
    expect(hikes(prices([paid, 13200]), againstPreviousContract)).toEqual([0])
  })

  it('restore the fraction of their years from the saved months', () => {
    // The second length makes 15 + 2 + 1 = 18 paid months, the last one from its 20 days.
    // `yearsOf` must take the months and the extra one off again to get back to 1.25.
    for (const length of [
      [1.5, 0, 0],
      [1.25, 2, 20],
      [2, 1, 3],
    ]) {
      const [stored] = chained([period('2025-04-01', length)])
      expect(yearsOf(stored!)).toBe(length[0])
    }
    // 1.1 years count as 13 months.
    expect(yearsOf(chained([period('2025-04-01', [1.1, 0, 0])])[0]!)).toBe(1.09)
    // The restored value must lead to the same months when it is calculated again: 1.09 × 12 is
    // 13.08, but 1.08 × 12 would be 12.96 and fall short of 13.
    expect(chained([period('2025-04-01', [1.09, 0, 0])])[0]!.total_month).toBe(13)
  })

  it('cover the days from the earliest start to the latest end', () => {
    // The earliest start and the latest end come from different lifts, and the lift without
    // periods must not affect either.
    const lifts = [lift([period('2025-05-01', [1, 0, 0])]), lift([period('2025-04-01', [1, 0, 0])]), lift([])]
    expect(paymentSpan(lifts)).toEqual({ payment_start_date: '2025-04-01', payment_end_date: '2026-04-30' })
    expect(paymentSpan([lift([])])).toEqual({ payment_start_date: null, payment_end_date: null })
  })
})

describe('the length up to a given day', () => {
  const follow = (stored: Period[], start: string, entries: Partial<Period> = {}) => {
    const [draft] = draftLifts([lift(stored)])
    const [one] = draft!.amc_dataset
    // Changes the draft in place, as `followEntries` does too, so the results are read from the
    // same object.
    Object.assign(one!, entries, { amc_start_date: start })
    followEntries([one!], [], 0, '2027-03-31')
    return [one!.no_of_years, one!.no_of_months, one!.no_of_days, one!.end_date]
  }

  it('is suggested again for another first day, also after the dialog was reopened', () => {
    expect(follow([], '2026-04-01')).toEqual([1, 0, 0, '2027-03-31'])
    // The stored year ends exactly on the given day, so it counts as suggested and shrinks to 10
    // months when the start moves to June.
    expect(follow([period('2026-04-01', [1, 0, 0])], '2026-06-01')).toEqual([0, 10, 0, '2027-03-31'])
  })

  it('does not replace a length that the user has entered', () => {
    // Six months from April end before the given day, so this length counts as the user's own and
    // is kept.
    expect(follow([period('2026-04-01', [0, 6, 0])], '2026-06-01')).toEqual([0, 6, 0, '2026-11-30'])
    expect(follow([], '2026-04-01', { no_of_months: '3' })).toEqual([0, '3', 0, '2026-06-30'])
  })
})

describe('visits', () => {
  const visit = (frequency_name: string, amc_date_add: number, span: Partial<Visit> = {}): Visit => ({
    lift_id: 1,
    policy_name: '-',
    visit_type_id: 1,
    visit_type_name: 'Service',
    frequency_id: 1,
    frequency_name,
    amc_date_add,
    start_date: null,
    end_date: null,
    frequency_dates: [],
    ...span,
  })

  // "270 Days" means nine calendar months: counting 270 days from 1 April would give 27 December.
  // The annual visit appears once because its period ends on 30 March 2026, a day before the
  // second would be due. Plain objects inherit a property called "constructor", so a careless
  // lookup by name would find something for it.
  it.each([
    ['Quarterly', 10, '2025-04-01', ['2025-04-11', '2025-07-11', '2025-10-11', '2026-01-11']],
    ['Annual', 0, '2025-03-31', ['2025-03-31']],
    ['270 Days', 0, '2025-04-01', ['2025-04-01', '2026-01-01']],
    ['Custom', 0, '2025-04-01', []],
    ['constructor', 0, '2025-04-01', []],
  ])('are dated by frequency "%s", the first after %d days', (frequency, days, first, expected) => {
    const one = lift([period(first, [1, 0, 0])], { visit_schedule: [visit(frequency, days)] })
    expect(withVisitsInSpan(one).visit_schedule[0]!.frequency_dates).toEqual(expected)
  })

  it('include the last day, unless they have a start date of their own', () => {
    // The span is one day longer than a year, so the second annual visit falls exactly on its last
    // day.
    const span = { start_date: '2025-03-31', end_date: '2026-03-31' }
    const whole = { total_start_date: span.start_date, total_end_date: span.end_date }
    const one = { ...lift([]), ...whole, visit_schedule: [visit('Annual', 0)] }
    expect(withVisitsInSpan(one).visit_schedule[0]!.frequency_dates).toEqual(['2025-03-31', '2026-03-31'])
    expect(withOwnDays(visit('Annual', 0, span)).frequency_dates).toEqual(['2025-03-31'])
  })
})
