/*
 * Exercises the calculation of instalments from a lift's periods and checks the resulting dates,
 * amounts and tolerances as literal values. The tests build lifts, pass them through
 * withInstalments with a payment choice and rules, and read the instalments from the returned
 * lifts. Those lifts then serve as input for consolidated and for fitsPeriods, which compares
 * saved instalments with newly calculated ones. Choice and rules are shared defaults, so a test
 * spells out only what it varies.
 */
import { describe, expect, it } from 'vitest'
import type { LiftEntry } from './lift-entry'
import {
  consolidated,
  eachPeriodKeepsFirstDay,
  fitsPeriods,
  totalWithTax,
  withInstalments,
  type PaymentChoice,
  type PaymentRules,
} from './payments'
import { lift, period } from './testing'

describe('instalments', () => {
  // Defaults to quarterly payment at 18 % tax, counted from the start of each period. A null
  // payment term means payment at the beginning.
  const choice = (entries: Partial<PaymentChoice>): PaymentChoice => ({
    payment_frequency: 'Quarterly',
    payment_term_id: null,
    tax_mstr_id: { id: 1, taxper: 18 },
    paymentYrRadio: 'moving',
    ...entries,
  })
  // Without monthsOf, the instalments carry no total_month or per_month, which the exact
  // comparison of a whole instalment below relies on.
  const rules: PaymentRules = { keepsFirstDay: eachPeriodKeepsFirstDay }
  // The term text must match exactly, because the calculation compares the text and not the id.
  const afterwards = { payment_term_id: { id: 1, term: 'After Completion' } }

  type Case = [string, string, number[], Partial<PaymentChoice>, [paid: string, due: string, basic: string][]]
  // With 100 per month, each amount shows the months it covers. For quarters of the financial year
  // from 15 May, the first instalment covers only May and June, 200.00, and the twelfth month is
  // left for April, 100.00. On short months, each step counts from the previous date, so 31 August
  // leads to 30 November and then 28 February.
  it.each<Case>([
    [
      'every quarter',
      '2025-04-01',
      [0, 10, 0],
      {},
      [
        ['2025-04-01', '2025-04-30', '300.00'],
        ['2025-07-01', '2025-07-31', '300.00'],
        ['2025-10-01', '2025-10-31', '300.00'],
        ['2026-01-01', '2026-01-31', '100.00'],
      ],
    ],
    [
      'after completion',
      '2025-04-01',
      [0, 6, 0],
      afterwards,
      [
        ['2025-06-30', '2025-04-30', '300.00'],
        ['2025-09-30', '2025-07-31', '300.00'],
      ],
    ],
    [
      'on the last day of short months',
      '2025-05-31',
      [0, 12, 0],
      {},
      [
        ['2025-05-31', '2025-06-29', '300.00'],
        ['2025-08-31', '2025-09-29', '300.00'],
        ['2025-11-30', '2025-12-29', '300.00'],
        ['2026-02-28', '2026-03-27', '300.00'],
      ],
    ],
    [
      'every quarter of the financial year',
      '2025-05-15',
      [0, 12, 0],
      { paymentYrRadio: 'fin' },
      [
        ['2025-05-15', '2025-05-31', '200.00'],
        ['2025-07-01', '2025-07-31', '300.00'],
        ['2025-10-01', '2025-10-31', '300.00'],
        ['2026-01-01', '2026-01-31', '300.00'],
        ['2026-04-01', '2026-04-30', '100.00'],
      ],
    ],
    [
      'every month of the financial year',
      '2025-05-15',
      [0, 2, 0],
      { paymentYrRadio: 'fin', payment_frequency: 'Monthly' },
      [
        ['2025-05-15', '2025-05-31', '100.00'],
        ['2025-06-01', '2025-06-30', '100.00'],
      ],
    ],
    [
      'every year of the financial year',
      '2025-06-10',
      [0, 12, 0],
      { paymentYrRadio: 'fin', payment_frequency: 'Annual' },
      [
        ['2025-06-10', '2025-06-30', '1000.00'],
        ['2026-04-01', '2026-04-30', '200.00'],
      ],
    ],
    [
      'after every quarter of the financial year',
      '2025-05-15',
      [0, 2, 0],
      { paymentYrRadio: 'fin', ...afterwards },
      [['2025-06-30', '2025-07-29', '200.00']],
    ],
    [
      'in full, in advance',
      '2025-04-10',
      [0, 2, 0],
      { payment_frequency: 'Full in advance' },
      [['2025-04-10', '2025-05-09', '200.00']],
    ],
    [
      'in full, after completion, in the financial year',
      '2025-04-10',
      [0, 2, 0],
      { payment_frequency: 'Full in advance', paymentYrRadio: 'fin', ...afterwards },
      [['2025-04-30', '2025-05-29', '200.00']],
    ],
  ])('are calculated for payment %s', (_, first, length, chosen, expected) => {
    // Only the months set the price, so a case whose length is given in years would come out free.
    const [, months] = length
    const one = lift([period(first, length, { basic_value: months! * 100 })])
    const [{ payment_table_dataset: rows }] = withInstalments([one], choice(chosen), rules) as [LiftEntry]
    expect(rows.map((row) => [row.payment_date, row.due_date, row.basic_value])).toEqual(expected)
  })

  it('keep the first day of a period only if the rules say so', () => {
    const two = lift([
      period('2025-03-15', [0, 1, 0], { basic_value: 100 }),
      period(null, [0, 1, 0], { basic_value: 100 }),
    ])
    // Overrides the monthly rule alone, matching the monthly frequency chosen below. The financial
    // year is needed too, since moving instalments ignore this rule.
    const days = (keeper: 'each period' | 'lift' | 'none') => {
      const keepsFirstDay = { ...eachPeriodKeepsFirstDay, Monthly: keeper }
      const chosen = choice({ paymentYrRadio: 'fin', payment_frequency: 'Monthly' })
      return withInstalments([two], chosen, { keepsFirstDay })[0]!.payment_table_dataset.map(
        (row) => row.payment_date,
      )
    }
    expect(days('each period')).toEqual(['2025-03-15', '2025-04-15'])
    // The second period begins on 15 April, but an instalment already exists by then, so its date
    // falls back to the first of the month.
    expect(days('lift')).toEqual(['2025-03-15', '2025-04-01'])
    expect(days('none')).toEqual(['2025-03-01', '2025-04-01'])
  })

  it('include tax and deduction, and are added up by day for all lifts', () => {
    const price = (basic_value: number) => lift([period('2025-04-01', [0, 3, 0], { basic_value })])
    const lifts = withInstalments([price(300), price(600)], choice({}), rules)
    // 18 % of 300.00 is 54.00, and 354.00 less 10 % is 318.60.
    const amounts = { basic_value: '300.00', tax_amount: '54.00', total_value: '354.00', tds_value: '318.60' }
    expect(lifts[0]!.payment_table_dataset).toEqual([
      { sno: 1, lift_id: 1, payment_date: '2025-04-01', due_date: '2025-04-30', ...amounts },
    ])
    // Both lifts pay on the same day, so their rows merge: 300 + 600, 54 + 108 and 354 + 708.
    expect(consolidated(lifts)).toEqual([
      {
        sno: 1,
        payment_date: '2025-04-01',
        basic_value: '900.00',
        tax_amount: '162.00',
        total_value: '1062.00',
      },
    ])
    expect(totalWithTax(900, choice({}))).toBe(1062)
  })

  it('leave out free periods, unless the whole lift is free', () => {
    const rows = (...prices: number[]) => {
      const periods = prices.map((basic_value) => period('2025-05-10', [1, 0, 0], { basic_value }))
      const chosen = choice({ paymentYrRadio: 'fin', payment_frequency: 'Annual' })
      // The free period uses up the single kept first day before its instalments are dropped. The
      // priced period therefore starts on 1 May 2026, with 11 months at 1000 up to the end of
      // March and one month after it, numbered from 1 again.
      const keepsFirstDay = { ...eachPeriodKeepsFirstDay, Annual: 'lift' as const }
      const [one] = withInstalments([lift(periods)], chosen, { keepsFirstDay })
      return one!.payment_table_dataset.map((row) => [row.sno, row.payment_date, row.basic_value])
    }
    // Only the free period keeps its first day.
    expect(rows(0, 12_000)).toEqual([
      [1, '2026-05-01', '11000.00'],
      [2, '2027-04-01', '1000.00'],
    ])
    // With nothing priced to keep, the zero instalments remain.
    expect(rows(0)).toEqual([
      [1, '2025-05-10', '0.00'],
      [2, '2026-04-01', '0.00'],
    ])
  })

  it('stay unchanged while no tax is chosen', () => {
    const lifts = withInstalments(
      [lift([period('2025-04-01', [0, 3, 0], { basic_value: 300 })])],
      choice({}),
      rules,
    )
    // The instalments calculated at 18 % survive, whereas the total with tax drops to 0.
    expect(withInstalments(lifts, choice({ tax_mstr_id: null }), rules)).toEqual(lifts)
    expect(totalWithTax(300, choice({ tax_mstr_id: null }))).toBe(0)
  })

  type Price = [start: string, years: number, basic_value: number]
  const agreed = (...prices: Price[]) =>
    withInstalments(
      [lift(prices.map(([start, years, basic_value]) => period(start, [years, 0, 0], { basic_value })))],
      choice({}),
      rules,
    )[0]!
  const one: Price = ['2026-04-01', 1, 100_000]
  // Twelve months allow a gap of 0.12 in the price, far below the 100 added in the second case.
  // The later start and the longer period keep the price within tolerance and fail on the first or
  // last month instead.
  it.each<[string, boolean, Price[], Price[]]>([
    ['the same price', true, [one], [one]],
    ['a new price', false, [one], [['2026-04-01', 1, 100_100]]],
    ['a new price in the second period', false, [one, one], [one, ['2027-04-01', 1, 110_000]]],
    ['a later start', false, [one], [['2026-05-01', 1, 100_000]]],
    ['a longer period', false, [one], [['2026-04-01', 2, 100_000]]],
    ['no periods', true, [one], []],
    ['a first price', false, [], [one]],
  ])('fit their periods or not: %s', (_, fits, before, now) => {
    expect(fitsPeriods(agreed(...before), agreed(...now))).toBe(fits)
  })

  // At 18.004 % the tax is 180040.00 instead of 180000.00. The gap of 40 is within about 100.16,
  // which is 0.16 for rounding plus 0.01 % of the price.
  it.each([
    ['another rate', 12, false],
    ['a rate calculated from rounded totals', '18.004', true],
  ])('fit their periods with %s or not', (_, taxper, fits) => {
    const priced = [lift([period('2026-04-01', [1, 0, 0], { basic_value: 1_000_000 })])]
    const [before] = withInstalments(priced, choice({}), rules)
    const [now] = withInstalments(priced, choice({ tax_mstr_id: { id: 1, taxper } }), rules)
    expect(fitsPeriods(before!, now!)).toBe(fits)
  })

  it('fit their periods if they are split differently, or calculated without rounding the price per month', () => {
    const calculated = agreed(one)
    // Needs one amount for each of the four quarters, as a missing one would turn the sum into NaN
    // and fail the comparison.
    const paid = (...amounts: string[]) => ({
      ...calculated,
      payment_table_dataset: calculated.payment_table_dataset.map((row, place) => ({
        ...row,
        basic_value: amounts[place]!,
      })),
    })
    // 100000 / 12 is rounded to 8333.33, so the calculated sum is 99999.96, and the gap of 0.04 is
    // allowed.
    expect(fitsPeriods(paid('25000.00', '25000.00', '25000.00', '25000.00'), calculated)).toBe(true)
    expect(fitsPeriods(paid('40000.00', '20000.00', '20000.00', '20000.00'), calculated)).toBe(true)
  })
})
