/*
 * Runs `settleWork` against a test backend and compares the stored rows with the dates that should
 * exist afterwards. The tests start with `openWork`, which inserts a weekly task with open dates,
 * reads them back as items and returns functions that settle an item or read the rows again.
 * Several tests then break a request on the client before settling, and resume through the action
 * of a message or by opening another page. The outcome shows in the returned boolean, in the
 * shared `toasts` and in what `leftUnfinished` still holds.
 */
import { expect, test, vi } from 'vitest'
import type { Row } from '../../../../backend/backend'
import { afterThisTest } from '../../../../test/cleanup'
import { openClient } from '../../../../test/client'
import { until } from '../../../../test/person'
import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { toasts } from '@/kit/messages/toast'
import { workOf } from '../../plan/work-of'
import { leftUnfinished } from '../closing/unfinished'
import { readSurroundings } from '../items/surroundings'
import { lookAtAll, type Look } from '../items/stored-work'
import { toTaskItem } from '../items/task-item'
import { settleWork } from './settle'

/**
 * Four Mondays in a row. `settle` ends its range on 2026-11-22, so the first three lie within it
 * and `NEXT` is the first Monday after it.
 */
const [FIRST, SECOND, THIRD, NEXT] = ['2026-11-02', '2026-11-09', '2026-11-16', '2026-11-23'] as const
const INSERT = ['POST', 'tapi/assigned_tasks_multiple_insert'] as const

/** Inserts a task for every Monday, which the user has left open on some dates. */
async function openWork({ weekdays = [2], dates = [FIRST] as string[] } = {}) {
  // The list of messages is shared by the whole module, so it is emptied here. Otherwise
  // `toasts[0]` could be a message of an earlier test, and `tryAgain` could run its action.
  toasts.splice(0)
  const client = await openClient('/welcome', { as: 'manager' })
  const { backend } = client
  const me = session.number('USER_ID')!
  const times = { start_time: '09:00:00', end_time: '10:00:00' }
  const task = backend.insert('chcklist_tasks', {
    checklist_id: backend.insert('chcklistmasters', { name: 'Rounds', templatename: 'process' }).id,
    name: 'Walk through the hall',
    frequency: 'Weekly',
    start_time: ['09:00:00'],
    end_time: ['10:00:00'],
    day_of_the_week: weekdays,
    assignes: [me],
    active: true,
  })
  for (const start_date of dates)
    backend.insert('assigned_tasks', {
      ...times,
      users_id: me,
      checklist_tasks_id: task.id,
      frequency: 'Weekly',
      start_date,
      actual_start_date: start_date,
      day_of_the_week: 2,
      status: 'assigned',
    })
  // Reads the backend anew on each call. The rows are sorted by `actual_start_date`, because dates
  // that were moved off a day off can share a `start_date`.
  const rows = () =>
    backend
      .rows('assigned_tasks')
      .filter(({ checklist_tasks_id }) => checklist_tasks_id === task.id)
      .sort((one, other) => String(one.actual_start_date).localeCompare(String(other.actual_start_date)))
  const items = (await workOf(me))
    .filter((row) => row.checklist_tasks_id === task.id)
    .map((row, index) => toTaskItem(row, index))
  const around = await readSurroundings()
  const daysOff = { dates: new Set<string>(), weekdays: new Set<number>() }
  const ended: string[] = []
  // `daysOff` is passed as the same object that the test receives, so a test can still add days
  // off after `openWork` and before it settles.
  const settle = (item = items[0]!, look?: Look) =>
    settleWork(
      { item, status: 'completed', range: { from: item.start_date, to: '2026-11-22' } },
      { ...around, daysOff },
      () => ended.push(item.start_date),
      look,
    )
  const alerts = () =>
    backend.rows('esclationtrigger').filter(({ active, task_id }) => active && task_id === task.id)
  return { client, items, rows, settle, ended, alerts, daysOff }
}

const settled = [
  ['completed', FIRST],
  ['completed', SECOND],
  ['completed', THIRD],
  ['assigned', NEXT],
]
const datesOf = (rows: Row[]) => rows.map(({ status, start_date }) => [status, start_date])
/**
 * `filter` copies the list first, so actions that add or remove messages while they run do not
 * disturb the loop.
 */
const tryAgain = () => toasts.filter(({ action }) => action).forEach(({ action }) => action!.run())

test.each([
  ['fails', 'fail', ...INSERT],
  ['succeeds without a response', 'cutOff', ...INSERT],
] as const)(
  'saves missed dates only once if the request %s and the user tries again',
  async (_, breaks, method, address) => {
    // Only the insert breaks, so the closing itself is stored and the second step of the chain
    // fails. With `cutOff` the rows may already exist when the user tries again, and a plain
    // repeat would store SECOND, THIRD and NEXT twice.
    const { client, rows, settle, ended } = await openWork()
    client[breaks](method, address)
    expect(await settle()).toBe(false)
    expect(toasts[0]!.message).toContain('is closed, but its missed and next dates are not saved.')
    client.reconnect()
    tryAgain()
    await until(() => ended.length > 0, 'the end')
    expect(datesOf(rows())).toEqual(settled)
    expect(leftUnfinished()).toEqual([])
  },
)

test.each([
  ['before they are saved', 'fail', ...INSERT],
  ['before the response to the closing arrives', 'cutOff', 'PUT', ''],
] as const)(
  'saves missed dates on the next page if the user leaves %s',
  async (_, breaks, method, address) => {
    const { client, items, rows, settle } = await openWork()
    // The address of the closing contains the id of the item, which exists only after `openWork`,
    // so the table of cases cannot name it.
    client[breaks](method, address || `tapi/assigned_tasks/${items[0]!.id}`)
    expect(await settle()).toBe(false)
    client.reconnect()
    // `performance.timeOrigin` is the moment at which a page began to load. Another value makes
    // the same process look like a newly loaded page. The mock has to be undone, or later tests
    // would see that value too.
    const page = vi.spyOn(performance, 'timeOrigin', 'get').mockReturnValue(1)
    afterThisTest(() => page.mockRestore())
    await client.goTo('/show_list')
    await client.see('Walk through the hall was closed. Next date: 23-11-2026, 09:00.')
    expect(datesOf(rows())).toEqual(settled)
    // The closing time is taken once, when settling starts, and is noted with the unfinished work.
    // The missed dates therefore carry the time of the first closing, not that of the page that
    // finished the job.
    expect(rows()[1]).toMatchObject({ delayed: true, completion_date: rows()[0]!.completion_date })
    expect(leftUnfinished()).toEqual([])
  },
)

test.each(['before', 'after'])(
  'closes a subtask without further dates if its task was deleted %s the list was loaded',
  async (moment) => {
    const { client, items, rows, settle } = await openWork()
    const [item] = items
    const { id: _, ...plan } = client.backend.row('chcklist_tasks', { id: item!.task_id })
    const { id: subtask_id } = client.backend.insert('chcklist_subtasks', plan)
    const fields = { checklist_subtasks_id: subtask_id }
    await $tenant.put(`assigned_tasks/${item!.id}`, { assigned__tasks: fields })
    await $tenant.put(`chcklist_tasks/${item!.task_id}`, { chcklist_tasks: { active: false } })
    // With a `subtask_id`, `settleWork` reads `subtask_active`, which is true in both runs, so the
    // flag of the subtask cannot be what stops further dates. `task_active` is what the loaded
    // list says: already false for "before", still true for "after".
    const subtask = { ...item!, subtask_id, subtask_active: true, task_active: moment === 'after' }
    expect(await settle(subtask)).toBe(true)
    expect(datesOf(rows())).toEqual([['completed', FIRST]])
  },
)

test('creates the following dates only once when two overdue dates are retried together', async () => {
  const { client, items, rows, settle, ended, alerts } = await openWork({ dates: [FIRST, SECOND] })
  // Both items send an insert of their own, so a failure is set up for each. Both closings
  // succeed, and the two retries then compete to create THIRD and NEXT.
  client.fail(...INSERT)
  client.fail(...INSERT)
  expect(await Promise.all(items.map((item) => settle(item)))).toEqual([false, false])
  tryAgain()
  await until(() => ended.length > 1, 'both ends')
  expect(datesOf(rows())).toEqual(settled)
  const keys = alerts().map((row) => [row.reporting_id, row.esclation_date, row.esclation_time].join())
  // An empty list would pass the check for duplicates below without proving anything.
  expect(keys.length).toBeGreaterThan(0)
  expect(keys).toHaveLength(new Set(keys).size)
})

test('keeps an open date, and still saves another one that moves to the same working day', async () => {
  const { rows, settle, daysOff } = await openWork({ weekdays: [2, 7], dates: [FIRST, SECOND] })
  // Weekday 1 is Sunday and 7 is Saturday. Saturday 2026-11-07 therefore moves to Monday
  // 2026-11-09, where the task already has an open date of its own.
  daysOff.weekdays.add(1).add(7)
  expect(await settle()).toBe(true)
  // SECOND occurs twice and only `actual_start_date` tells the rows apart: the moved Saturday is
  // completed, while the Monday that was already open stays assigned. Saturday 2026-11-21 moves to
  // NEXT, past the end of the range, so it becomes the next open date.
  expect(rows().map((row) => [row.status, row.start_date, row.actual_start_date])).toEqual([
    ['completed', FIRST, FIRST],
    ['completed', SECOND, '2026-11-07'],
    ['assigned', SECOND, SECOND],
    ['completed', THIRD, '2026-11-14'],
    ['completed', THIRD, THIRD],
    ['assigned', NEXT, '2026-11-21'],
  ])
})

test('checks several tasks with one request, and can still close those whose response was lost', async () => {
  const { client, items, settle } = await openWork({ dates: [FIRST, SECOND] })
  const [unanswered, done] = items.map(({ id }) => `assigned_tasks/${id}`)
  client.loseResponse('PUT', `tapi/${unanswered}`)
  expect(await settle()).toBe(false)
  // Closes the second item directly in the backend, so `items` still holds it as open and only a
  // fresh look can reveal the change.
  await $tenant.put(done!, { assigned__tasks: { status: 'abandoned' } })

  const look = lookAtAll(items)
  expect(await Promise.all(items.map((item) => settle(item, look)))).toEqual([true, false])
  expect(toasts.at(-1)!.message).toBe('Walk through the hall was not settled. It has already been closed.')
  const me = session.text('USER_ID')
  // The second item starts on SECOND. No request for that day shows that the shared look did not
  // ask for it separately.
  expect(client.sent('GET', `tapi/tasks_assigned/${me}/show/${SECOND}`)).toEqual([])
})
