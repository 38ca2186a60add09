/*
 * Checks how dates, appraisal years and periods are derived from a table of months, whatever month
 * the year begins with. `yearFrom` builds that table for the tests. The results are compared with
 * fixed dates and with the backend's own calculation, because both sides must agree on the year of
 * a day.
 */
import { expect, test } from 'vitest'
import { toDay } from '../../../backend/engine/dates'
import * as backend from '../../../backend/mechanisms/performance/appraisal-year'
import { datesOfYear, periodsOf, yearJustEnded, yearOf, yearsAround, type Month } from './appraisal-year'
import { monthly_dropchanges } from './period-rows'

const NAMES = ['Jan', 'Feb', 'Mar', 'Apr', 'May', 'Jun', 'Jul', 'Aug', 'Sep', 'Oct', 'Nov', 'Dec']

/** Returns the months of a year that begins with the given month. */
const yearFrom = (first: number): Month[] =>
  NAMES.map((_, index) => {
    // `mnthid` is the position in the year and `monthno` the calendar month. If the year begins in
    // April, index 9 gives (3 + 9) % 12 + 1 = 1, January.
    const monthno = ((first - 1 + index) % 12) + 1
    return { mnthid: index + 1, monthno, monthname: NAMES[monthno - 1]! }
  })

test.each([
  { first: 4, today: '2025-02-15', year: '2024-25' },
  { first: 4, today: '2025-03-31', year: '2024-25' },
  { first: 4, today: '2025-04-01', year: '2025-26' },
  { first: 1, today: '2025-12-31', year: '2024-25' },
])('returns $year on $today if years begin in month $first', ({ first, today, year }) => {
  // A time without a zone is read as local time, and noon keeps the calendar day the same wherever
  // the test runs.
  const date = new Date(`${today}T12:00`)
  expect(yearOf(date, yearFrom(first))).toBe(year)
  expect(yearsAround(date)).toHaveLength(9)
  expect(yearsAround(date)).toContain(year)
})

test.each([
  ['2027-04-05', '2026-27'],
  ['2027-05-01', undefined],
  ['2027-03-31', undefined],
])('names the year that ended in the last month, on %s: %s', (day, year) => {
  expect(yearJustEnded(new Date(`${day}T12:00`), yearFrom(4))).toBe(year)
})

// A year that begins in January is named after its second part, so 2024-25 is the calendar year
// 2025.
test.each([
  { from: 3, year: '2023-24', first: '2023-03-01', last: '2024-02-29' },
  { from: 4, year: '2026-27', first: '2026-04-01', last: '2027-03-31' },
  { from: 1, year: '2024-25', first: '2025-01-01', last: '2025-12-31' },
])('lets $year last from $first to $last if years begin in month $from', ({ from, year, first, last }) => {
  expect(datesOfYear(year, yearFrom(from))).toEqual({ first, last })
})

test.each([1, 4, 12])('finds the year of each day, like the back end, if years begin in month %i', (from) => {
  const months = yearFrom(from)
  for (const day of ['2026-01-01', '2026-03-31', '2026-04-01', '2026-06-01', '2026-12-31']) {
    const date = new Date(`${day}T12:00`)
    const year = yearOf(date, months)
    const { first, last } = datesOfYear(year, months)
    // ISO dates sort as text in calendar order, so an unchanged order proves that the day lies
    // within the year.
    expect([first, day, last].toSorted()).toEqual([first, day, last])
    expect(backend.yearOf(date, months)).toBe(year)
    expect(toDay(backend.firstDay(year, 0, months))).toBe(first)
    expect(backend.lastDay(year, months.at(-1), months)).toBe(last)
  }
})

test.each([
  ['Quarterly', 'Q1 Jun, Q2 Sep, Q3 Dec, Q4 Mar'],
  ['HalfYearly', 'H1 Sep, H2 Mar'],
  ['Yearly', 'Y1 Mar'],
  ['Custom', 'May May, Apr Apr'],
  ['', ''],
] as const)('returns the periods of "%s" with their last months', (frequency, periods) => {
  // The listed months matter only for "Custom", where each is a period of its own.
  const found = periodsOf(frequency, yearFrom(4), ['May', 'Apr'])
  expect(found.map(({ name, month }) => `${name} ${month.monthname}`).join(', ')).toBe(periods)
})

test('returns four rows per employee for a quarterly KPI, with the values of the last months', () => {
  const person = { emp_full_name: 'Asha', assigned_kpi: 'Sales', origin_kpi_id: 1 }
  const rows = monthly_dropchanges(
    {
      calculation_frequency: 'Quarterly',
      expandRowDetailed: [
        { ...person, origin_emp_id: 1, jun_target: 5, jun_actual: 4, jun_ytd_variance: 80 },
        { ...person, origin_emp_id: 2 },
      ],
    },
    yearFrom(4),
  )
  expect(rows).toHaveLength(8)
  expect(rows[0]).toMatchObject({
    month: 'Q1',
    targets: '5.00',
    actuals: 4,
    ytd_variance: 80,
    employee_id: 1,
  })
  // Rows are grouped by employee, four each, so index 5 is the second quarter of the second one.
  // Missing values become '0.00'.
  expect(rows[5]).toMatchObject({ month: 'Q2', targets: '0.00', employee_id: 2 })
})
