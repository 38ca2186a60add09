/*
 * Covers the score report at two levels. The first tests call the calculations and row mappers
 * directly with fixed input. The later ones open the screen on a created backend, in some cases
 * with a failing or altered response, and check what a user then sees.
 */
import { expect, test } from 'vitest'
import { cellText } from '@/kit/lists/record-rows'
import { createBackend } from '../../../../backend/backend'
import { eachRow, withChangedResponse } from '../../../../test/changed-response'
import { openClient } from '../../../../test/client'
import { until } from '../../../../test/person'
import { caseRow, peopleIn, scoreColumns, taskRow, ticketRow, type ScoreRow } from './closed-work'
import { quarterOf } from './quarter'
import { averageScore, completionShare } from './score-figures'

test.each([
  ['2026-12-19', '2026-10-01', '2026-12-31'],
  ['2026-04-01', '2026-04-01', '2026-06-30'],
  ['2026-08-31', '2026-07-01', '2026-09-30'],
])('finds the quarter of %s', (day, start_date, end_date) => {
  // For 2026-08-31 the month index is 7, and 7 % 3 = 1 month back from August is July; two months
  // on, September ends on the 30th.
  expect(quarterOf(day)).toEqual({ start_date, end_date })
})

test('uses the score from slabs if they applied', () => {
  const withSlab = { slab_flag: 1, with_slab: '80', without_slab: 0 }
  const plain = { slab_flag: false, with_slab: 80, without_slab: 100 }
  const slabOfNothing = { slab_flag: true, with_slab: 0, without_slab: 100 }
  const inNoSlab = { slab_flag: true, with_slab: null, without_slab: 100 }
  const unscored = { slab_flag: null, with_slab: null, without_slab: null }
  // The scores are 80, 100 and 100; the unscored item is left out instead of counting as 0, so the
  // average is 280 / 3.
  expect(averageScore([withSlab, plain, inNoSlab, unscored])).toBeCloseTo(93.33)
  // A slab percentage of 0 is a real score and must not fall back to the plain 100.
  expect(averageScore([slabOfNothing])).toBe(0)
  expect(averageScore([])).toBe(0)
})

test('calculates the percentage of completed work', () => {
  // Three closed and one open make 100 * 3 / 4.
  expect(completionShare([2, 0, 1], [1, 0, 0])).toBe(75)
  // Without any work the share is 0, not the NaN that 0 / 0 would give.
  expect(completionShare([0, 0, 0], [0, 0, 0])).toBe(0)
})

test('shows when each kind of closed work was due, and a dash for missing values', () => {
  // The duration is text, as the server may send it, and rounds to "-0.13" in the column.
  const score = { time_taken_to_close: '-0.125', slab_flag: 0, with_slab: null, without_slab: 100 }
  const closed = { completion_date: '2024-03-05 09:00:00', user_name: 'Farah' }
  const rows = [
    taskRow({ ...score, ...closed, task_name: 'Count', start_date: '2024-03-05', end_time: '18:00' }),
    ticketRow({
      ...score,
      ticket_no: 'T1',
      ticket_expected_close_date: null,
      closed_date: '2024-03-05T09:00:00',
      assigned_to_name: 'Farah',
    }),
    caseRow({
      ...score,
      ...closed,
      time_taken_to_close: 'NaN',
      without_slab: null,
      task_name: 'Badge',
      expected_date: '2024-03-05',
      expected_time: null,
    }),
  ]
  expect(rows.map((row) => scoreColumns.map((column) => cellText(column, row)))).toEqual([
    ['Compliance', 'Count', '05-03-2024 18:00', '05-03-2024 09:00:00', '-0.13', '100', 'Farah'],
    ['Ticket', 'T1', '-', '05-03-2024 09:00:00', '-0.13', '100', 'Farah'],
    ['case', 'Badge', '05-03-2024 -', '05-03-2024 09:00:00', '-', '-', 'Farah'],
  ])
})

test.each([
  ['Farah Khan, Gopal Verma', 'Gopal Verma'],
  ['Verma, Gopal', 'Verma, Gopal'],
])('finds the work of %s under the name %s', (employee_name, name) => {
  // The cast is enough because peopleIn reads nothing but employee_name.
  expect(peopleIn({ employee_name } as ScoreRow)).toContain(name)
})

/** Opens the report for a long period, because a new quarter may have no closed work yet. */
async function openReport(as: 'admin' | 'manager', backend = createBackend()) {
  const client = await openClient('/task_score_report', { as, backend })
  // Changed filters count only after Apply, which copies them to the applied ones and loads the
  // lists again.
  await client.fill('Start date', '01-01-2020')
  await client.click('Apply')
  return client
}

test('shows one kind of work, and the other kinds if one cannot be loaded', async () => {
  const client = await openReport('admin')
  await client.see('Clean the shaft pits')
  // For a single type, the other two lists resolve to no rows without sending a request.
  await client.choose('Task type', 'CASE')
  await client.click('Apply')
  await client.missAfterwards('Clean the shaft pits')
  await client.see('1 case')

  // Only the case list fails, so the rows of tasks must stay on screen beside the notice.
  client.fail('GET', 'tapi/completed_casebased_tasks_filter')
  await client.choose('Task type', 'ALL')
  await client.click('Apply')
  await client.see('Rows may be missing')
  await client.see('Clean the shaft pits')
  await client.click('Try again')
  await client.missAfterwards('Rows may be missing')
})

test("shows the closed work of the user's team, or of one person in it", async () => {
  const client = await openReport('manager')
  await client.see('Clean the shaft pits')
  await client.see('Imran Sheikh')
  // The employee is the last of scoreColumns, and the Set counts a person with several rows once.
  const shown = () =>
    new Set([...document.querySelectorAll('tbody tr td:last-child')].map((cell) => cell.textContent.trim()))
  // Without several names at the start, narrowing down to one would prove nothing.
  expect(shown().size).toBeGreaterThan(1)
  await client.choose('Users', 'Imran Sheikh')
  await client.click('Apply')
  // The rows change only after the new responses arrive, so the check has to wait.
  await until(() => shown().size === 1, 'the work of one')
  expect(shown()).toEqual(new Set(['Imran Sheikh']))
})

test('shows steps of cases without an employee unless someone is chosen', async () => {
  // With every name removed, the rows can be matched to nobody, so they may show only while no
  // user is chosen.
  const nameless = eachRow((step) => ({ ...step, user_name: null }))
  const backend = withChangedResponse(createBackend(), 'completed_casebased_tasks_filter', nameless)
  const client = await openReport('admin', backend)
  await client.choose('Task type', 'CASE')
  await client.click('Apply')
  await client.see('1 case')
  await client.choose('Users', 'Imran Sheikh')
  await client.click('Apply')
  await client.missAfterwards('1 case')
})

test('shows no 0 for a value that could not be loaded', async () => {
  // Starting on another screen lets the failure be set up before the report sends its first
  // requests.
  const client = await openClient('/notice')
  client.fail('GET', 'tapi/completed_casebased_tasks')
  await client.goTo('/task_score_report')
  // A figure has no value until all its lists are loaded, so a failed one must not read as a score
  // of 0.
  await client.see('Case score All time, everyone Not loaded')
})
