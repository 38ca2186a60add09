import { describe, expect, it } from 'vitest'
import type { LiftEntry, Period, Visit } from './lift-entry'
import {
  againstPreviousContract,
  blankPeriod,
  chained,
  noFirstHike,
  paymentSpan,
  totalBasicValue,
  withAnother,
  withHikes,
  without,
  withPeriods,
  yearsOf,
} from './periods'
import {
  consolidated,
  eachPeriodKeepsFirstDay,
  totalWithTax,
  withInstalments,
  type PaymentChoice,
  type PaymentRules,
} from './payments'
import { withOwnDays, withVisitsInSpan } from './visits'

const period = (
  first: string | null,
  [years, months, days]: number[],
  entries: Partial<Period> = {},
): Period => ({
  ...blankPeriod(first),
  no_of_years: years!,
  no_of_months: months!,
  no_of_days: days!,
  ...entries,
})

const lift = (periods: Period[], entries: Partial<LiftEntry> = {}): LiftEntry => {
  const names = {
    lift_code: 'L1',
    policy_name: '-',
    building_name: '-',
    block: '-',
    lift_make: '-',
    route_no: '-',
  }
  const sets = { amc_dataset: [], visit_schedule: [], payment_table_dataset: [] }
  const blank = {
    lift_id: 1,
    ...names,
    sales_tcv: '-',
    ...sets,
    total_start_date: null,
    total_end_date: null,
  }
  return withPeriods({ ...blank, ...entries }, periods, noFirstHike)
}

const paid = { id: 1, renewaltype: 'Comprehensive' }
const free = { id: 2, renewaltype: 'Free' }
const conversion = { id: 3, renewaltype: 'Free to paid' }

describe('maintenance periods', () => {
  it.each([
    ['2025-04-01', [1, 0, 0], 12, '2026-03-31', '2026-04-01'],
    ['2025-04-15', [0, 6, 20], 7, '2025-11-03', '2025-11-04'],
    ['2025-04-01', [0, 0, 10], 0, '2025-04-11', '2025-04-11'],
    ['2025-04-01', [0, 0, 15], 0, '2025-04-16', '2025-04-16'],
    ['2025-04-01', [0, 0, 16], 1, '2025-04-16', '2025-04-17'],
    ['2025-01-31', [0, 1, 0], 1, '2025-02-27', '2025-02-28'],
    ['2025-04-01', [1.5, 0, 0], 18, '2026-09-30', '2026-10-01'],
  ])('from %s for %j last %d paid months, until %s', (first, length, months, last, next) => {
    expect(chained([period(first, length)])[0]).toMatchObject({
      total_month: months,
      end_date: last,
      end_date1: next,
    })
  })

  it('follow each other, also when one is added, removed or moved', () => {
    const starts = (periods: Period[]) => periods.map(({ amc_start_date }) => amc_start_date)
    const three = withAnother(withAnother(chained([period('2025-04-01', [1, 0, 0])])))
    expect(starts(three)).toEqual(['2025-04-01', '2026-04-01', '2027-04-01'])
    expect(starts(without(three, 1))).toEqual(['2025-04-01', '2026-04-01'])
    const moved = three.with(0, { ...three[0]!, amc_start_date: '2025-05-01' })
    expect(starts(chained(moved))).toEqual(['2025-05-01', '2026-05-01', '2027-05-01'])
  })

  it('cost whole amounts, divided by their paid months', () => {
    const one = lift([period('2025-04-01', [0, 3, 0], { basic_value: '1000.75' })])
    expect(one.amc_dataset[0]!.per_month).toBe('333.33')
    expect(totalBasicValue([one, one])).toBe(2000)
  })

  it('name the rise of their price', () => {
    const prices = (...basic: [Period['renewal_type_id'], number][]) =>
      chained(
        basic.map(([renewal_type_id, basic_value]) =>
          period('2025-04-01', [1, 0, 0], { renewal_type_id, basic_value }),
        ),
      )
    const hikes = (periods: Period[], first = noFirstHike, entries: Partial<LiftEntry> = {}) =>
      withHikes(lift([], { sales_tcv: 5000, ...entries }), periods, first).map(({ hike }) => hike)

    expect(hikes(prices([paid, 1200], [paid, 1320], [paid, 1200]))).toEqual([0, '10.00', '-9.09'])
    expect(hikes(prices([free, 0], [paid, 1200], [null, 2400]))).toEqual([0, 0, 0])
    expect(hikes(prices([conversion, 250]))).toEqual(['5.00'])
    expect(hikes(prices([conversion, 250]), noFirstHike, { sales_tcv: '-' })).toEqual([0])
    const before = { previous_contract_per_month: 1000 }
    expect(hikes(prices([paid, 13200]), againstPreviousContract, before)).toEqual(['10.00'])
    expect(hikes(prices([paid, 0]), againstPreviousContract, before)).toEqual(['-100.00'])
    expect(hikes(prices([paid, 13200]), againstPreviousContract)).toEqual([0])
  })

  it('get the fraction of their years back', () => {
    for (const length of [
      [1.5, 0, 0],
      [1.25, 2, 20],
      [2, 1, 3],
    ]) {
      const [stored] = chained([period('2025-04-01', length)])
      expect(yearsOf(stored!)).toBe(length[0])
    }
    // 13 months
    expect(yearsOf(chained([period('2025-04-01', [1.1, 0, 0])])[0]!)).toBe(1.09)
    expect(chained([period('2025-04-01', [1.09, 0, 0])])[0]!.total_month).toBe(13)
  })

  it('span the days over which all lifts are paid for', () => {
    const lifts = [lift([period('2025-05-01', [1, 0, 0])]), lift([period('2025-04-01', [1, 0, 0])]), lift([])]
    expect(paymentSpan(lifts)).toEqual({ payment_start_date: '2025-04-01', payment_end_date: '2026-04-30' })
    expect(paymentSpan([lift([])])).toEqual({ payment_start_date: null, payment_end_date: null })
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

  it.each([
    ['Quarterly', 10, '2025-04-01', ['2025-04-11', '2025-07-11', '2025-10-11', '2026-01-11']],
    ['Annual', 0, '2025-03-31', ['2025-03-31']],
    ['270 Days', 0, '2025-04-01', ['2025-04-01', '2026-01-01']],
    ['Custom', 0, '2025-04-01', []],
    ['constructor', 0, '2025-04-01', []],
  ])('come %s after %d days', (frequency, days, first, expected) => {
    const one = lift([period(first, [1, 0, 0])], { visit_schedule: [visit(frequency, days)] })
    expect(withVisitsInSpan(one).visit_schedule[0]!.frequency_dates).toEqual(expected)
  })

  it('fall on the last day of the lift, but not on that of a start of their own', () => {
    const span = { start_date: '2025-03-31', end_date: '2026-03-31' }
    const whole = { total_start_date: span.start_date, total_end_date: span.end_date }
    const one = { ...lift([]), ...whole, visit_schedule: [visit('Annual', 0)] }
    expect(withVisitsInSpan(one).visit_schedule[0]!.frequency_dates).toEqual(['2025-03-31', '2026-03-31'])
    expect(withOwnDays(visit('Annual', 0, span)).frequency_dates).toEqual(['2025-03-31'])
  })
})

describe('instalments', () => {
  const choice = (entries: Partial<PaymentChoice>): PaymentChoice => ({
    payment_frequency: 'Quarterly',
    payment_term_id: null,
    tax_mstr_id: { id: 1, taxper: 18 },
    paymentYrRadio: 'moving',
    ...entries,
  })
  const rules: PaymentRules = { keepsFirstDay: eachPeriodKeepsFirstDay }
  const afterwards = { payment_term_id: { id: 1, term: 'After Completion' } }

  type Case = [string, string, number[], Partial<PaymentChoice>, [paid: string, due: string, basic: string][]]
  it.each<Case>([
    [
      'by quarters',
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
      'afterwards',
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
      'by quarters of the financial year',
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
      'by months of it',
      '2025-05-15',
      [0, 2, 0],
      { paymentYrRadio: 'fin', payment_frequency: 'Monthly' },
      [
        ['2025-05-15', '2025-05-31', '100.00'],
        ['2025-06-01', '2025-06-30', '100.00'],
      ],
    ],
    [
      'by years of it',
      '2025-06-10',
      [0, 12, 0],
      { paymentYrRadio: 'fin', payment_frequency: 'Annual' },
      [
        ['2025-06-10', '2025-06-30', '1000.00'],
        ['2026-04-01', '2026-04-30', '200.00'],
      ],
    ],
    [
      'after its quarters',
      '2025-05-15',
      [0, 2, 0],
      { paymentYrRadio: 'fin', ...afterwards },
      [['2025-06-30', '2025-07-29', '200.00']],
    ],
    [
      'in advance',
      '2025-04-10',
      [0, 2, 0],
      { payment_frequency: 'Full in advance' },
      [['2025-04-10', '2025-05-09', '200.00']],
    ],
    [
      'in advance, but afterwards, in the financial year',
      '2025-04-10',
      [0, 2, 0],
      { payment_frequency: 'Full in advance', paymentYrRadio: 'fin', ...afterwards },
      [['2025-04-30', '2025-05-29', '200.00']],
    ],
  ])('are dated %s', (_, first, length, chosen, expected) => {
    const [, months] = length
    const one = lift([period(first, length, { basic_value: months! * 100 })])
    const [{ payment_table_dataset: rows }] = withInstalments([one], choice(chosen), rules) as [LiftEntry]
    expect(rows.map((row) => [row.payment_date, row.due_date, row.basic_value])).toEqual(expected)
  })

  it('keep the first day of later periods only where a page says so', () => {
    const two = lift([
      period('2025-03-15', [0, 1, 0], { basic_value: 100 }),
      period(null, [0, 1, 0], { basic_value: 100 }),
    ])
    const days = (keeper: 'each period' | 'lift' | 'none') => {
      const keepsFirstDay = { ...eachPeriodKeepsFirstDay, Monthly: keeper }
      const chosen = choice({ paymentYrRadio: 'fin', payment_frequency: 'Monthly' })
      return withInstalments([two], chosen, { keepsFirstDay })[0]!.payment_table_dataset.map(
        (row) => row.payment_date,
      )
    }
    expect(days('each period')).toEqual(['2025-03-15', '2025-04-15'])
    expect(days('lift')).toEqual(['2025-03-15', '2025-04-01'])
    expect(days('none')).toEqual(['2025-03-01', '2025-04-01'])
  })

  it('carry tax and deduction, and add up day by day over all lifts', () => {
    const price = (basic_value: number) => lift([period('2025-04-01', [0, 3, 0], { basic_value })])
    const lifts = withInstalments([price(300), price(600)], choice({}), rules)
    const amounts = { basic_value: '300.00', tax_amount: '54.00', total_value: '354.00', tds_value: '318.60' }
    expect(lifts[0]!.payment_table_dataset).toEqual([
      { sno: 1, lift_id: 1, payment_date: '2025-04-01', due_date: '2025-04-30', ...amounts },
    ])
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

  it('stay as they were while no tax is chosen', () => {
    const lifts = withInstalments(
      [lift([period('2025-04-01', [0, 3, 0], { basic_value: 300 })])],
      choice({}),
      rules,
    )
    expect(withInstalments(lifts, choice({ tax_mstr_id: null }), rules)).toEqual(lifts)
    expect(totalWithTax(300, choice({ tax_mstr_id: null }))).toBe(0)
  })
})
