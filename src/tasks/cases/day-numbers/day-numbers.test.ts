/*
 * Drives the by-day case dialog through a test client and then checks the rows its backend holds.
 * The tests cover a save that is interrupted and resumed, a start date changed between two
 * attempts, and tasks that nobody can receive. Each test opens its own client. Where assignments
 * are counted, the number of rows present beforehand is taken first, so only what the test added
 * is judged.
 */
import { expect, test } from 'vitest'
import { openClient } from '../../../../test/client'
import { until } from '../../../../test/person'
import { $tenant } from '@/frame/requests/http'
import { toIds } from '@/kit/values/ids'

test('assigns each task once, on its day', async () => {
  const client = await openClient('/case_instances_by_day')
  const { backend } = client
  const before = backend.rows('assigned_tasks').length
  const running = backend.rows('case_instance')
  await client.click('Create Instance Handover of a new lift')
  await client.fill('Start Date', '30-12-2026')
  await client.fill('Start Time', '09:00')
  // Day 1 is the start date itself, so day 3 from 30-12-2026 adds two days and gives 2027-01-01,
  // which also crosses the year.
  await client.fill('Day No', '3')
  client.fail('POST', 'tapi/assigned_tasks')
  await client.click('Save')
  await client.see('Save again to continue')
  await client.click('Save')
  await client.see('Case saved')

  const work = backend.rows('assigned_tasks').slice(before)
  const task = (name: string) => backend.row('chcklist_tasks', { name }).id
  const datesOf = (name: string) =>
    work
      .filter((row) => row.checklist_tasks_id === task(name))
      .map(({ users_id, start_date }) => [users_id, start_date])
  // Two saves were needed, so a higher count would mean that the second one repeated assignments
  // the first had already stored.
  expect(work).toHaveLength(6)
  expect(datesOf('Collect the papers')).toEqual([[8, '2027-01-01']])
  expect(datesOf('Hand over the keys')).toEqual([[2, '2026-12-30']])
  const cases = backend.rows('case_instance')
  expect(cases.slice(0, running.length)).toEqual(running)
  // The array must match in length too, so this also proves that the retry continued the same case
  // and did not add a second one.
  expect(cases.slice(running.length)).toMatchObject([{ start_date: '2026-12-30' }])

  await client.click('Create Instance Handover of a new lift')
  // The dialog fills in the stored case after opening. Saving before a day number can be read
  // could act on incomplete entries.
  await until(() => client.reads('Day No'), 'the stored case')
  await client.click('Save')
  await client.see('Everyone already has the work of this case, and will get it again.')
  // The save stops at the message, so the count stays where the first case left it.
  expect(backend.rows('assigned_tasks')).toHaveLength(before + 6)
})

test('keeps the dates that people already have after a failed save, and assigns nothing twice', async () => {
  const client = await openClient('/case_instances_by_day')
  const { backend } = client
  const before = backend.rows('assigned_tasks').length
  const given = () => backend.rows('assigned_tasks').slice(before)
  await client.click('Create Instance Handover of a new lift')
  await client.fill('Start Date', '30-12-2026')
  await client.fill('Start Time', '09:00')
  // Without a response, the client can't tell whether the assignment was stored. The 422 below is
  // a clear refusal instead, so both kinds of failure are covered.
  client.loseResponse('POST', 'tapi/assigned_tasks')
  client.fail('POST', 'tapi/assigned_tasks', 422)
  await client.click('Save')
  await client.see('Save again to continue')
  await client.see('Someone already has this task')
  // Must be read before the second save, because it decides which date each task should have at
  // the end.
  const had = new Set(given().map((row) => row.checklist_tasks_id))
  expect(had.size).toBeLessThan(5)
  await client.click('Cancel')
  await client.see('Leave without saving?')
  await client.click('Stay')

  await client.fill('Start Date', '04-01-2027')
  await client.click('Save')
  await client.see('Case saved')
  expect(given()).toHaveLength(6)
  for (const { checklist_tasks_id, start_date } of given()) {
    // Work handed out by the first attempt keeps 2026-12-30, and only tasks assigned afterwards
    // take the new start date.
    expect(start_date).toBe(had.has(checklist_tasks_id) ? '2026-12-30' : '2027-01-04')
    // The task's own record holds its date as a list with one entry and must agree with the date
    // people were given.
    expect(backend.row('chcklist_tasks', { id: checklist_tasks_id }).start_date).toEqual([start_date])
  }
})

test('gives nothing to people who have left, and names the task that no one gets', async () => {
  const client = await openClient('/case_instances_by_day')
  const { backend } = client
  const { id: leaver } = backend.insert('users', { name: 'Old hand', active: false })
  const { id, assignes } = backend.row('chcklist_tasks', { name: 'Make the test run' })
  const keys = backend.row('chcklist_tasks', { name: 'Hand over the keys' }).id
  await $tenant.put(`chcklist_tasks/${id}`, { chcklist_tasks: { assignes: [leaver] } })
  // Mixes the leaver with the assignees read from the other task, so this task still reaches
  // someone and only the first is named in the message.
  await $tenant.put(`chcklist_tasks/${keys}`, { chcklist_tasks: { assignes: [leaver, ...toIds(assignes)] } })
  await client.click('Create Instance Handover of a new lift')
  await client.fill('Start Date', '30-12-2026')
  await client.fill('Start Time', '09:00')
  await client.click('Save')
  await client.see('Case saved, but no one gets Make the test run: all assignees have left.')
  expect(backend.rows('assigned_tasks').filter((row) => row.users_id === leaver)).toEqual([])
  // Leavers are skipped when work is assigned, but saving must not remove them from the task
  // itself.
  expect(backend.row('chcklist_tasks', { id }).assignes).toEqual([leaver])
})

test('names a task that no one gets because all its subtasks are deleted', async () => {
  const client = await openClient('/case_instances_by_day')
  const { backend } = client
  const { id } = backend.row('chcklist_tasks', { name: 'Make the test run' })
  // A status of 1 makes `dayRow` treat the task as having subtasks.
  await $tenant.put(`chcklist_tasks/${id}`, { chcklist_tasks: { subtask_status: 1 } })
  await client.click('Create Instance Handover of a new lift')
  await client.fill('Start Date', '30-12-2026')
  await client.fill('Start Time', '09:00')
  await client.click('Save')
  await client.see('Case saved, but no one gets Make the test run')
  await until(() => !client.offers('Save'), 'the dialog to close')
})
