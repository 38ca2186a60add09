/*
 * Drives the checklist landing page and its editor through a test client, and checks both what the
 * user sees and what reaches the fake backend. Tests open a page, act by visible labels, and then
 * read the recorded requests or the stored rows. Work that goes on after a message has appeared is
 * awaited with `until`, because the rows may change later than the text. Several tests change
 * backend rows or make requests fail first, and that has to happen before the click or navigation
 * that sends the request.
 */
import { expect, test, vi } from 'vitest'
import { openClient, type Client } from '../../../../test/client'
import { until } from '../../../../test/person'
import { $tenant } from '@/frame/requests/http'
import { dayjs, today } from '@/kit/values/dates'

/**
 * Stored plans count the days of the week from 1, while `day()` of dayjs counts from 0. The same
 * Sunday is therefore 1 in `day_of_the_week` and 0 in the check of `actual_start_date`.
 */
const SUNDAY = 1

/**
 * The number of requests for users who have left. The list itself sends one for the records of former
 * members.
 */
const leaversAsked = (client: Client) =>
  client.sent('GET', 'tapi/users').filter(({ query }) => query.get('active') === 'false').length

test('saves a checklist line by line while the user types', async () => {
  const client = await openClient('/MainChecklist', { as: 'admin' })
  await client.see('Lift service round')
  await client.click('Add checklist')
  await client.fill('Checklist', 'Opening a shop')
  await (await client.beside('Add Checklist')).choose('Type', 'Process')
  await client.fill('Task 1', 'Unlock')
  await client.fill('Task 2', 'Lights')
  // Both tasks must have been posted before the first one is renamed. The rename then has to
  // change the existing row: a second insert would show up below as a third task.
  await until(() => client.sent('POST', 'tapi/chcklist_tasks').length === 2, 'two tasks')
  await client.fill('Task 1', 'Unlock the doors')
  await client.click('Save')
  await client.see('Saved successfully!')
  await client.see('Opening a shop')

  const [created] = client.sent('POST', 'tapi/chcklistmasters')
  // The checklist is created from its name alone, before the type is chosen, so the type must not
  // appear in this first body.
  expect(created!.body).toEqual({
    chcklist: { name: 'Opening a shop', entity: '1', created_by: expect.any(String) },
  })
  const { id } = client.backend.rows('chcklistmasters').at(-1)!
  const tasks = client.backend.rows('chcklist_tasks').filter(({ checklist_id }) => checklist_id === id)
  expect(tasks.map(({ name, display_order }) => [name, display_order])).toEqual([
    ['Unlock the doors', 1],
    ['Lights', 2],
  ])
})

test.each([
  ['/MainChecklist', 'Edit Month end'],
  ['/master_checklist/by_type', 'Month end'],
])('lists a new task below the opened row of its checklist: %s', async (page, edit) => {
  const client = await openClient(page)
  await client.see('Month end')
  await client.click('Details Month end')
  await client.see('Sign the payments')
  await client.click(edit)
  await client.fill('Task 6', 'Lock the books')
  // Leaving the field has already saved the task, so cancelling loses nothing here. For an
  // existing, unlocked checklist, the editor closes as changed, and the new task has to appear in
  // the opened row.
  await client.click('Cancel')
  await client.see('Lock the books')
})

test('deletes a checklist that is cancelled while its name is being saved', async () => {
  const client = await openClient('/MainChecklist', { as: 'admin' })
  await client.see('Lift service round')
  await client.click('Add checklist')
  await client.fill('Task 1', 'Unlock')
  // The events are sent by hand so that nothing is awaited between the change and the click on
  // "Cancel". The save of the name is then still running, and `cancel` has to wait for it: before
  // that the checklist has no id, and it would be left behind without a question.
  const name = document.querySelector<HTMLInputElement>('.checklist-editor input')!
  name.value = 'Second thoughts'
  name.dispatchEvent(new Event('input', { bubbles: true }))
  name.dispatchEvent(new Event('change', { bubbles: true }))
  await client.click('Cancel')
  await client.see('Do you want to discard this new checklist?')
  await client.click('Yes')
  await client.see('Checklist Deleted Successfully')
  expect(client.backend.rows('chcklistmasters').at(-1)).toMatchObject({
    name: 'Second thoughts',
    active: false,
  })
  // The tasks are ended after the checklist itself, so this is polled instead of read once.
  await until(
    () => client.backend.row('chcklist_tasks', { name: 'Unlock' }).active === false,
    'the end of its task',
  )
})

// The two halves differ only in how the editor was opened. With the link, "Cancel" leads straight
// back to the list and the record stays active; with the button, the same steps lead to the
// question about discarding.
test('keeps a cancelled checklist only if a link opened the editor', async () => {
  const client = await openClient('/MainChecklist?flag=added', { as: 'admin' })
  await client.fill('Checklist', 'Begun')
  await client.click('Cancel')
  await client.at('/MainChecklist')
  await client.click('Add checklist')
  await client.fill('Checklist', 'Begun again')
  await client.click('Cancel')
  await client.see('Do you want to discard this new checklist?')
  expect(client.backend.row('chcklistmasters', { name: 'Begun' }).active).not.toBe(false)
})

test('assigns the tasks and subtasks of a role once, by their current plans', async () => {
  const client = await openClient('/MainChecklist')
  const { rows } = client.backend
  const tasks = rows('chcklist_tasks').filter(({ checklist_id }) => checklist_id === 3)
  const [first] = tasks
  // The record still has a date and an end time from an earlier plan.
  const plan = { frequency: 'Daily', occurance: 'Multiple', start_time: ['08:00', '15:00'] }
  client.backend.insert('chcklist_tasks', {
    checklist_id: 3,
    name: 'Count the keys',
    ...plan,
    start_date: ['2025-01-07'],
    end_date: ['2025-01-07'],
    end_time: ['16:00'],
  })
  const added = rows('chcklist_tasks').at(-1)!
  const sweep = client.backend.insert('chcklist_tasks', {
    checklist_id: 3,
    name: 'Sweep the yard',
    frequency: 'Weekly',
    day_of_the_week: [SUNDAY],
    start_time: ['09:00'],
    end_time: ['10:00'],
    subtask_status: true,
  })
  // One subtask that is due and two that are not: the second is inactive and the third has no
  // frequency. Only `bins` may lead to work.
  const [bins, ...others] = [{}, { active: false }, { frequency: null }].map((fields) =>
    client.backend.insert('chcklist_subtasks', { checklist_tasks_id: sweep.id, ...plan, ...fields }),
  )
  // Work of a task itself may have no subtask field or null in it, and both count as null here.
  // `workOf(sweep.id)` thus leaves out the rows of its subtasks.
  const workOf = (task: unknown, subtask: unknown = null) =>
    rows('assigned_tasks').filter(
      (row) => row.checklist_tasks_id === task && (row.checklist_subtasks_id ?? null) === subtask,
    )
  // The count before assigning is the baseline for the check that this task gets no further work.
  const before = workOf(first!.id).length

  await client.click('Assign users Closing the plant')
  const asked = leaversAsked(client)
  // The page cannot tell whether the work behind a lost answer was stored. Trying again must still
  // end with the expected number of rows, without a duplicate.
  client.loseResponse('POST', 'tapi/assigned_tasks')
  await client.click('Save')
  await client.see('Closing the plant is assigned, but not everyone has the work yet.')
  // Everyone chosen is in the list of active users.
  expect(leaversAsked(client)).toBe(asked)
  await client.click('ok')
  await client.click('Try again')
  // The checklist has two assignees, so two rows are expected, even though the plan has two start
  // times.
  await until(() => workOf(added.id).length === 2, 'the new task')
  await client.missAfterwards('not everyone has the work yet')
  await until(() => workOf(sweep.id).length === 2, 'the weekly task')
  await until(() => workOf(sweep.id, bins!.id).length === 2, 'its subtask')
  expect(others.flatMap(({ id }) => workOf(sweep.id, id))).toEqual([])
  expect(client.backend.row('chcklist_subtasks', { id: bins!.id }).assignes).toHaveLength(2)
  expect(workOf(first!.id)).toHaveLength(before)
  const sent = client
    .sent('POST', 'tapi/assigned_tasks')
    .map(({ body }) => (body as { assigned__tasks: Record<string, string> }).assigned__tasks)
  const sentFor = (task: unknown) =>
    sent.filter((row) => row.checklist_tasks_id === task && !row.checklist_subtasks_id)
  for (const row of sentFor(added.id)) {
    expect(row).toMatchObject({ frequency: 'Daily', occurance: 'Multiple' })
    // Dates in this format sort as text. The leftover 2025-01-07 would fail here, which shows that
    // the old date is not reused for a daily plan.
    expect(row.start_date! >= today()).toBe(true)
  }
  // `actual_start_date` keeps the planned Sunday, while `start_date` moves to a later day.
  for (const row of sentFor(sweep.id)) {
    expect(row.day_of_the_week).toBe(SUNDAY)
    expect(dayjs(row.actual_start_date).day()).toBe(0)
    // The plant is closed on Sundays.
    expect(row.start_date! > row.actual_start_date!).toBe(true)
  }
})

test('gives no work to assignees of a role who have left, and says so if no one remains', async () => {
  const client = await openClient('/MainChecklist')
  const { backend } = client
  const { id } = backend.insert('users', { name: 'Old hand', active: false })
  // The only assignee is someone who has left, so no active person remains to receive work.
  await $tenant.patch('chcklistmasters/3', { chcklist: { users_id: [id], assignees: [id] } })
  await client.click('Assign users Closing the plant')
  const asked = leaversAsked(client)
  await client.click('Save')
  await client.see('Closing the plant is assigned, but no one has the work, because all assignees have left.')
  // This id is not among the active users, so the former ones have to be looked up once. The count
  // is relative because the list has already sent such a request.
  expect(leaversAsked(client)).toBe(asked + 1)
  expect(backend.rows('assigned_tasks').filter((row) => row.users_id === id)).toEqual([])
  // The assignee is still recorded on the task, as the people are saved before any work is given
  // out.
  expect(backend.row('chcklist_tasks', { checklist_id: 3 }).assignes).toEqual([id])
})

test('warns that no one has the tasks of a role as long as none has a frequency', async () => {
  const client = await openClient('/MainChecklist')
  // Without a frequency no task is due, but the tasks stay active, and this combination triggers
  // the warning.
  for (const { id, checklist_id } of client.backend.rows('chcklist_tasks'))
    if (checklist_id === 3) await $tenant.put(`chcklist_tasks/${id}`, { chcklist_tasks: { frequency: null } })
  await client.click('Assign users Closing the plant')
  await client.click('Save')
  await client.see('No one has the tasks of Closing the plant yet.')
})

test('deletes a checklist with its tasks and subtasks, so that no one gets new work from it', async () => {
  const client = await openClient('/MainChecklist', { as: 'admin' })
  const { rows, row } = client.backend
  const { id } = row('chcklistmasters', { name: 'Lift service round' })
  const tasks = rows('chcklist_tasks').filter(({ checklist_id }) => checklist_id === id)
  // A row without an `active` field counts as active; only an explicit false ends it.
  const isActive = (table: string, field: string, owners: readonly unknown[]) =>
    rows(table).some((part) => owners.includes(part[field]) && part.active !== false)
  client.fail('PUT', `tapi/chcklist_tasks/${tasks[0]!.id}/inactivate`)
  await client.click('Delete Lift service round')
  await client.click('Yes')
  await client.see('checklist successfully deleted. Future tasks will not be added.')
  // This declines the second question, about work already given out. The tasks must end
  // regardless, and the failed request for the first one is reported.
  await client.click('Cancel')
  await client.see('people may still get new work from it')
  await client.click('Try again')
  await until(() => !isActive('chcklist_tasks', 'checklist_id', [id]), 'the tasks to end')
  const ids = tasks.map((task) => task.id)
  // This is read once, without polling, so the subtasks have to be inactive by the time the last
  // task is.
  expect(isActive('chcklist_subtasks', 'checklist_tasks_id', ids)).toBe(false)
})

test('shares a checklist with everyone if two people transfer it at the same time', async () => {
  const client = await openClient('/MainChecklist', { as: 'admin' })
  await client.click('Transfer Month end')
  await client.choose('Transfer to', 'Farah Khan')
  const checklist = () => client.backend.row('chcklistmasters', { name: 'Month end' })
  const [farah, vikram] = ['Farah Khan', 'Vikram Nair'].map(
    (name) => client.backend.row('users', { name }).id as number,
  )
  // The other transfer is stored after the dialog was filled in. Saving must add to the current
  // value, since writing the list known to the page would drop Vikram.
  await $tenant.put(`chcklistmasters/${checklist().id}`, { chcklist: { transfer: [vikram] } })
  await client.click('Save')
  await client.see('Saved Successfully.!')
  expect(checklist().transfer).toEqual([vikram, farah])
})

test('shows an empty list if the server answers 404 because there are no checklists yet', async () => {
  const client = await openClient('/welcome')
  // Both failures are set up from another page, because the list starts loading as soon as it is
  // opened.
  client.fail('GET', 'tapi/getMinDate/ForChecklist/landing', 404)
  client.fail('GET', 'tapi/chcklistmasters_with_user_id', 404)
  await client.goTo('/MainChecklist')
  await client.see('No checklist in this period')
})

test('asks about the work of two deleted checklists one after the other, and ends the alerts about it', async () => {
  const client = await openClient('/MainChecklist', { as: 'admin' })
  const { rows, row, insert } = client.backend
  const idOf = (name: string) => row('chcklistmasters', { name }).id
  const openWork = (name: string) =>
    rows('assigned_tasks').filter(
      ({ checklist_tasks_id: id, status }) =>
        status === 'assigned' && row('chcklist_tasks', { id }).checklist_id === idOf(name),
    ).length
  // The alert needs a task that someone is assigned to, because it is stored for a user.
  const task = rows('chcklist_tasks').find(
    ({ checklist_id, assignes }) => checklist_id === idOf('Month end') && (assignes as number[])?.length,
  )!
  const [user_id] = task.assignes as number[]
  const alert = insert('esclationtrigger', { task_id: task.id, user_id, active: true })

  // Both deletions are begun before either is answered, so each later click has to be looked up
  // beside the name of its checklist.
  for (const name of ['Month end', 'Lift service round']) await client.click(`Delete ${name}`)
  for (const name of ['Month end', 'Lift service round'])
    await (await client.beside(`Do you want to delete ${name}?`)).click('Yes')
  await client.see('checklist successfully deleted. Future tasks will not be added.')
  await (await client.beside('Delete Month end')).click('Yes')
  await client.see('Checklist Deleted Successfully')
  await (await client.beside('Delete Lift service round')).click('Cancel')
  // "Yes" removed the open work of the first checklist, and "Cancel" kept that of the second.
  expect([openWork('Month end'), openWork('Lift service round') > 0]).toEqual([0, true])
  await until(() => row('esclationtrigger', { id: alert.id }).active === false, 'the end of the alert')
})

test('extends the proposed period when a new month has begun', async () => {
  const client = await openClient('/MainChecklist')
  const last = () => client.sent('GET', 'tapi/chcklistmasters_with_user_id').at(-1)?.query.get('end_date_val')
  // Computed on each call, so the expected date moves along with the faked clock.
  const monthEnd = () => dayjs().endOf('month').format('YYYY-MM-DD')
  await until(() => last() === monthEnd(), 'this month')
  // Only `Date` is faked, so timers keep running and `until` can still wait. From any day in
  // January the clock jumps to 1 February; the proposed end of 31 January has then passed, and
  // "Apply" must ask up to the end of February.
  vi.useFakeTimers({ toFake: ['Date'], now: dayjs().add(1, 'month').startOf('month').toDate() })
  await client.click('Apply')
  await until(() => last() === monthEnd(), 'the next month')
  vi.useRealTimers()
})
