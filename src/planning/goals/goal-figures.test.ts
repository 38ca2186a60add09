/*
 * Checks the calculations behind the figures of a goal without a page or a backend. The tests
 * cover which periods are locked, which of several saved figures counts, what a save sends, and
 * how achievements and reports are worked out. Days are passed in as fixed values, so the outcome
 * does not depend on the clock.
 */
import { expect, test } from 'vitest'
import { achievement, isReached, pointsOf } from './achievement'
import type { Goal } from './goal'
import {
  actualRows,
  changedRows,
  gridRows,
  latestFigures,
  lockedPeriods,
  pastAndComing,
  periodsIn,
  rowsOfYear,
  type StoredFigure,
} from './goal-figures'
import { reportTable, type ReportedGoal } from './report-table'

/**
 * The numbers reveal their origin: `figure(5, 'Jul')` has the target 50 and the result 5.
 */
const figure = (id: number, month: string, more: Partial<StoredFigure> = {}): StoredFigure => ({
  id,
  month,
  value: id * 10,
  actual_value: id,
  year: '2025-26',
  monthly: true,
  ...more,
})

/**
 * The year begins in April: place 0 gives month 4, and place 9 gives 12 % 12 + 1 = 1 for "Jan".
 */
const MONTHS = 'Apr May Jun Jul Aug Sep Oct Nov Dec Jan Feb Mar'
  .split(' ')
  .map((monthname, place) => ({ mnthid: place + 1, monthno: ((place + 3) % 12) + 1, monthname }))

// August is month 8, past the limits of Q1 (2) and Q2 (6) but before that of Q3 (9). In January
// 2025 the year has not begun, so nothing is locked, and in April 2026 it is over, so everything
// is.
test.each([
  ['Quarterly', '2025-08-15', ['Q1', 'Q2']],
  ['Quarterly', '2025-01-15', []],
  ['Quarterly', '2025-10-01', ['Q1', 'Q2', 'Q3', 'Q4']],
  ['Quarterly', '2026-04-05', ['Q1', 'Q2', 'Q3', 'Q4']],
  ['HalfYearly', '2025-06-30', ['H1']],
  ['HalfYearly', '2025-07-01', ['H1', 'H2']],
  ['Yearly', '2025-12-31', []],
  ['Yearly', '2026-01-01', ['Y1']],
] as const)('locks results for %s periods on %s: %j', (frequency, day, locked) => {
  // A time without a zone is read as local time, so the day is the same wherever the test runs.
  expect(lockedPeriods(frequency, '2025-26', MONTHS, new Date(`${day}T12:00`))).toEqual(locked)
})

test.each([
  ['2024-25', ['Y1']],
  ['2025-26', []],
  ['2026-27', ['Y1']],
] as const)('in 2026, if years begin in January, locks these periods of %s: %j', (year, locked) => {
  // With January first, "2025-26" begins in January 2026, the only one of the three to begin in
  // the year of the given day.
  const months = MONTHS.toSorted((one, other) => one.monthno - other.monthno)
  expect(lockedPeriods('Yearly', year, months, new Date('2026-06-01T12:00'))).toEqual(locked)
})

test('shows the current year, or else the latest one with figures', () => {
  const years = ['2023-24', '2025-26', '2024-25'].map((year, id) => figure(id, 'Apr', { year }))
  expect(rowsOfYear(years, '2024-25')).toMatchObject({ year: '2024-25', rows: [{ id: 2 }] })
  expect(rowsOfYear(years, '2026-27')).toMatchObject({ year: '2025-26', rows: [{ id: 1 }] })
  expect(rowsOfYear([], '2026-27')).toEqual({ year: '2026-27', rows: [] })
})

test('uses the latest figure of each period, but keeps earlier targets if the latest were left empty', () => {
  // The result is removed because `figure` sets one, and with it a row without a target would
  // still count as filled.
  const target = (id: number, month: string, value: string | null) =>
    figure(id, month, { value, actual_value: undefined })
  const stored = [target(3, 'Q2', null), target(2, 'Q1', '10'), target(1, 'Q2', '20'), target(4, 'Q1', '15')]
  // Q2 keeps the 20 of id 1, since the newer id 3 is empty. Q1 takes id 4 over id 2. The order is
  // that of the stored rows.
  expect(latestFigures(stored)).toMatchObject([
    { month: 'Q2', value: '20' },
    { month: 'Q1', value: '15' },
  ])
})

test('lists all periods of the frequencies that occur in a year', () => {
  const figures = ['H1', 'Q3', 'Apr'].map((month) => ({ month }))
  // One figure is enough to list its whole frequency, and quarters come before half-years. "Apr"
  // adds nothing.
  expect(periodsIn(figures, MONTHS)).toEqual(['Q1', 'Q2', 'Q3', 'Q4', 'H1', 'H2'])
})

test('sends saved results with their ids, and new ones with their goal and target', () => {
  // May has only a result and Jul only a target. Apr has both, but was not asked for and must not
  // appear.
  const rows = gridRows(['May', 'Jul'], {
    targets: [figure(4, 'Apr'), figure(5, 'Jul')],
    results: [figure(1, 'Apr'), figure(2, 'May')],
  })
  const form = {
    goal: { id: 7, department_id: 3 } as Goal,
    year: '2025-26',
    monthly: true,
    entity: '1',
    user: '9',
  }
  const shared = { year: '2025-26', dept_id: 3, monthly: true }
  const owner = { goal_id: 7, active: true, entity: '1', created_by: '9' }
  expect(changedRows(rows, form)).toEqual([
    { id: 2, month: 'May', value: 20, actual_value: 2, ...shared, updated_by: 9 },
  ])
  // The user's id is sent as a number for months, but as text for longer periods.
  expect(changedRows(rows, { ...form, monthly: false })[0]!.updated_by).toBe('9')
  expect(actualRows(rows, form)).toEqual([
    { ...owner, month: 'May', value: 20, actual_value: 2, ...shared },
    { ...owner, month: 'Jul', value: 50, actual_value: null, ...shared, set_target_id: 5 },
  ])
})

test('shows the target at the time of a result, and the current one for months without a result', () => {
  const results = [figure(1, 'May'), { ...figure(2, 'Jun'), actual_value: '' }]
  const targets = [figure(5, 'May'), figure(6, 'Jun')]
  const rows = gridRows(['May', 'Jun'], { targets, results }, 'results')
  // May shows the 10 saved with its result, not the current 50. The empty result of Jun does not
  // count, so its current target of 60 is shown instead of 20.
  expect(rows.map(({ target }) => target)).toEqual([10, 60])
})

test('only the current month of the current year can be corrected', () => {
  const open = (year: string) =>
    MONTHS.map(({ monthname }) => monthname).filter(
      (month) => !pastAndComing(year, MONTHS, new Date('2026-04-05T12:00')).includes(month),
    )
  // 5 April 2026 already belongs to 2026-27, so no month of 2025-26 is open, not even its own
  // April.
  expect([open('2025-26'), open('2026-27')]).toEqual([[], ['Apr']])
})

test('matches targets and results by month, and shows no achievement without a target', () => {
  const points = pointsOf(
    ['Apr', 'May', 'Jun'],
    [figure(1, 'May', { value: '8' })],
    [figure(2, 'Apr', { value: null, actual_value: '5' }), figure(3, 'May', { actual_value: '8' })],
  )
  expect(points).toEqual([
    { month: 'Apr', target: null, actual: '5' },
    { month: 'May', target: '8', actual: '8' },
  ])
  expect(points.map((point) => achievement(point))).toEqual([0, 100])
  // A missing target counts as 0 here, so Apr is reached with 5 although its achievement is 0.
  expect(points.map((point) => isReached(point))).toEqual([true, true])
})

// If less is better, 7 against a target of 6 gives 6 / 7, or 85.71, and misses it. A missing
// result gives 0 percent but still counts as reached, because it is compared as 0.
test.each([
  [null, '7', 116.67, true],
  ['Actual-Target', '7', 116.67, true],
  ['Target-Actual', '7', 85.71, false],
  ['Target-Actual', '5', 120, true],
  ['Target-Actual', '0', 100, true],
  ['Target/Actual', '3', 50, true],
  ['Target/Actual', null, 0, true],
])(
  'calculates the achievement by the formula of the KPI: %s, %s of 6',
  (formula, actual, percent, reached) => {
    const point = { month: 'May', target: '6', actual }
    expect(achievement(point, formula)).toBeCloseTo(percent, 1)
    expect(isReached(point, formula)).toBe(reached)
  },
)

test('a report has a row for each goal and a column for each label', () => {
  const line = (goal_id: number, result1: string, result2: string): ReportedGoal => ({
    goal_id,
    goal: `Goal ${goal_id}`,
    result1,
    result2,
  })
  // Lines of the same goal are merged, in the order in which goals first appear. The second hyphen
  // in "Q1-Actual--5" is a minus sign, while "1-2" is cut to "1". A label other than target or
  // actual stays in the row but gets no column.
  const { columns, rows } = reportTable([
    line(2, 'Apr-Target-10', 'Apr-Actual-8'),
    line(1, 'Q1-Target-3', 'Q1-Actual--5'),
    line(2, 'May-Target-1-2', 'Apr-Other-9'),
  ])
  expect(columns.map(({ text }) => text)).toEqual([
    'Goal',
    'Apr Target',
    'Apr Actual',
    'Q1 Target',
    'Q1 Actual',
    'May Target',
  ])
  expect(rows).toMatchObject([
    { goal: 'Goal 2', 'Apr Target': '10', 'Apr Actual': '8', 'May Target': '1', 'Apr Other': '9' },
    { goal: 'Goal 1', 'Q1 Target': '3', 'Q1 Actual': '-5' },
  ])
  expect(reportTable([])).toEqual({ columns: [expect.objectContaining({ text: 'Goal' })], rows: [] })
})
