/*
 * Checks the two calculations behind the dates of a case. `checkingtable_SLAtime` works out when
 * tasks are due from a start, their SLAs and their dependencies, and `savePlan` decides which
 * ticked tasks are closed and which open ones move. Both are called directly with small rows,
 * without a client.
 */
import { expect, test } from 'vitest'
import { checkingtable_SLAtime, type CaseTask } from './expected-dates'
import { savePlan } from './save-plan'

const task = (id: number, fields: Partial<CaseTask> = {}): CaseTask => ({
  id,
  name: `${id}`,
  subtask_list: [],
  ...fields,
})
const sla = (sla_response: number, sla_response_timespan: string, dependent_on: number | null = 0) => ({
  sla_response,
  sla_response_timespan,
  dependent_on,
})
/**
 * Late in the evening, so that even a few hours lead into the next day.
 */
const base = { date: '2024-03-10', time: '22:30:00' }

test('expects a task after the one it depends on', () => {
  const tasks = [
    task(13, sla(1, 'days', 12)),
    task(12, sla(90, 'mins', 11)),
    task(11, sla(2, 'hrs')),
    task(14),
  ]
  // Task 14 has no SLA and is due at the start itself. Task 11 adds 2 hours to 22:30, task 12 adds
  // 90 minutes to that, and task 13 one more day. The result is ordered by dependency, not as
  // entered.
  expect(
    checkingtable_SLAtime(tasks, base).map(({ id, expected }) => [id, expected.date, expected.time]),
  ).toEqual([
    [14, '2024-03-10', '22:30:00'],
    [11, '2024-03-11', '00:30:00'],
    [12, '2024-03-11', '02:00:00'],
    [13, '2024-03-12', '02:00:00'],
  ])
  // 1500 minutes are 25 hours, so 23:00 on the 10th passes midnight twice.
  const [long] = checkingtable_SLAtime([task(1, sla(1500, 'mins'))], { ...base, time: '23:00:00' })
  expect(long!.expected).toEqual({ date: '2024-03-12', time: '00:00:00' })
})

test('expects a task after the one it waits for, even if that was added to the checklist later', () => {
  const dates = (tasks: CaseTask[]) =>
    checkingtable_SLAtime(tasks, { date: '2026-12-30', time: '09:00:00' }).map(({ id, expected }) => [
      id,
      expected.date,
    ])
  const install = task(1, sla(1, 'days', 2))
  const order = task(2, sla(5, 'days', 3))
  // Task 3 is due 2 days after the start, task 2 5 days later, and task 1 another day later,
  // although task 1 is listed first.
  expect(dates([install, order, task(3, sla(2, 'days'))])).toEqual([
    [3, '2027-01-01'],
    [1, '2027-01-07'],
    [2, '2027-01-06'],
  ])
  // The two tasks wait for each other. The circle is cut at task 1, which counts from the start,
  // and task 2 then adds its 5 days to 31 December.
  expect(dates([install, task(2, sla(5, 'days', 1))])).toEqual([
    [2, '2027-01-05'],
    [1, '2026-12-31'],
  ])
  // As subtasks, the same chain makes the parent due with its latest subtask, which is the first
  // in the list.
  const subtask_list = [install, order, task(3, sla(2, 'days'))].map((one) => ({ ...one, active: 1 }))
  expect(dates([task(7, { subtask_list })])).toEqual([[7, '2027-01-07']])
})

test('expects a task when its last active subtask is done', () => {
  const subtask = (id: number, active: number, allowed: object = {}) => ({
    id,
    name: `${id}`,
    active,
    ...allowed,
  })
  // Subtask 5 is due at 11:00 and subtask 6 an hour later, which gives the first task 12:00. The
  // second has no active subtask, so its own SLA of one hour counts.
  const [first, second] = checkingtable_SLAtime(
    [
      task(1, {
        subtask_list: [subtask(5, 1, sla(3, 'hrs')), subtask(6, 1, sla(1, 'hrs', 5)), subtask(7, 0)],
      }),
      task(2, { ...sla(1, 'hrs'), subtask_list: [subtask(8, 0)] }),
    ].map((row) => ({ dependent_on: 0, ...row })),
    { date: '2024-03-10', time: '08:00:00' },
  )
  expect(first!.subtasks.map(({ id }) => id)).toEqual([5, 6])
  expect(first!.expected.time).toBe('12:00:00')
  expect(second).toMatchObject({ subtasks: [], expected: { time: '09:00:00' } })
})

test('moves the open tasks between a late task and the next closed one', () => {
  const row = (id: number, isMarked: boolean, completion_date: string | null = null) => ({
    id,
    isMarked,
    completion_date,
    expected_date: '2024-03-01',
    expected_time: '09:00:00',
  })
  const rows = [
    row(1, false),
    row(2, true, '2024-03-03'),
    row(3, false),
    row(4, true, '2024-02-28'),
    row(5, false),
  ]
  const plan = savePlan(rows, '12:10:40', true)!
  expect(plan.status).toBe('In Progress')
  expect(plan.closings.map(({ row, completion_date }) => [row.id, completion_date])).toEqual([
    [2, '2024-03-03 12:10:40'],
    [4, '2024-02-28 12:10:40'],
  ])
  // Task 2 is 2 days, 3 hours and 10 minutes late, and task 3 moves by that, without the seconds.
  // Task 4 was closed in time and ends the effect before task 5.
  expect(plan.shifts.map(({ row, by, ...moved }) => [row.id, by.id, moved])).toEqual([
    [3, 2, { expected_date: '2024-03-03', expected_time: '12:10:00' }],
  ])
  expect(savePlan(rows, '00:00:00', false)!.shifts).toEqual([])
  // Tasks that are already closed are not closed again and do not move others again.
  const stored = rows.map((row) => ({ ...row, isStored: row.isMarked }))
  expect(savePlan(stored, '12:10:40', true)).toBeNull()
  // This row has no `isStored`, so it is the only one left to close.
  stored[4] = row(5, true, '2024-03-01') as (typeof stored)[number]
  expect(savePlan(stored, '12:10:40', true)).toMatchObject({ closings: [{ row: { id: 5 } }], shifts: [] })
  // The date was entered later, but the work was done on time.
  const onTime = savePlan([row(1, true, '2024-03-01'), row(2, false)], '12:10:40', true)!
  // 12:10:40 would be after the due time of 09:00, so the due time is stored instead and nothing
  // moves.
  expect(onTime).toMatchObject({ closings: [{ completion_date: '2024-03-01 09:00:00' }], shifts: [] })
  expect(savePlan([row(1, false)], '00:00:00', true)).toBeNull()
  // A ticked task without a date gives nothing to save.
  expect(savePlan([row(1, true)], '00:00:00', true)).toBeNull()
  expect(savePlan([row(1, true, '2024-03-01')], '00:00:00', true)!.status).toBe('Completed')
})
