/*
 * Drives the checklist, task and subtask pages as a person would, by their visible labels, against
 * a simulated backend. Each test opens a client, acts on the page, and then checks the texts
 * shown, the requests sent or the rows stored. Failures and lost responses are set up just before
 * the click that should meet them. Request counts cover everything since the client was opened, so
 * a later expectation includes the requests of earlier saves.
 */
import { expect, test, vi } from 'vitest'
import { $tenant } from '@/frame/requests/http'
import { today } from '@/kit/values/dates'
import { createBackend } from '../../../backend/backend'
import { openClient } from '../../../test/client'
import { until } from '../../../test/person'

type Client = Awaited<ReturnType<typeof openClient>>

/** Returns the records that were sent to an address. */
const bodies = (client: Client, method: string, address: string): Record<string, unknown>[] =>
  client.sent(method, `tapi/${address}`).map(({ body }) => Object.values(body as object)[0])

/** Opens the plan of a task. Its two buttons have the same name. */
async function openFrequency(client: Client, task: string, which?: 'with subtasks') {
  await client.see(task)
  // Both buttons carry this label, so only their order tells them apart: the first plans the task
  // alone, the second plans it with its subtasks.
  const name = `[aria-label="Set Frequency ${task}"]`
  // The task can be visible before its buttons, because `takesPlans` is false while the checklist
  // is still being read.
  await until(() => document.querySelector(name) !== null, 'the buttons of the plan')
  document.querySelectorAll<HTMLElement>(name)[which ? 1 : 0]!.click()
  // Waits for the form, so that callers can fill in its fields at once.
  await client.see(`Frequency of ${task}`)
}

test('adds a checklist and its first task, and adds the task only once if the response is lost', async () => {
  const client = await openClient('/master_checklist/add')
  await client.fill('Checklist', 'Opening a shop')
  await client.choose('Select Template', 'Responsibility')
  await client.choose('Assign to', 'Farah Khan')
  // Changing the template after choosing a person must drop that person: the expected body below
  // has no `users_id`.
  await client.choose('Select Template', 'Process')
  await client.click('Add')
  await client.at('/master_checklist')
  expect(bodies(client, 'POST', 'chcklistmasters')).toEqual([
    { name: 'Opening a shop', description: '', templatename: 'process', entity: '1' },
  ])

  await client.click('Show Tasks Opening a shop')
  await client.see('Tasks of Opening a shop')
  // Kept to check that adding the task leads back to this same list.
  const { path } = client
  await client.click('Add task')
  await client.fill('Task Name', 'Unlock')
  // The backend stores the task, but the page never hears of it. One click on Add must still lead
  // back to the list.
  client.loseResponse('POST', 'tapi/chcklist_tasks')
  await client.click('Add')
  await client.at(path)
  await client.see('Unlock')
  // The checklist added above is the newest row, so it is the last one.
  const checklist = client.backend.rows('chcklistmasters').at(-1)!
  expect(
    client.backend.rows('chcklist_tasks').filter((row) => row.checklist_id === checklist.id),
  ).toHaveLength(1)
})

// Covers two checklists: one with a running case, where the question is cancelled, and one
// without, where both questions are answered with Yes.
test('names running cases before a checklist is inactivated, and asks about the work that people have', async () => {
  const client = await openClient('/master_checklist')
  await client.click('Inactivate Handover of a new lift')
  await client.see(
    'Do you want to delete Handover of a new lift? Cases still running: Sunrise Towers, lift 3',
  )
  await client.click('Cancel')
  await client.click('Inactivate Lift service round')
  await client.see('Do you want to delete Lift service round? This cannot be undone.')
  // Asking alone must not change anything, so no request may have been sent before the first Yes.
  expect(client.sent('PUT', 'tapi/chcklistmasters/1/inactivate')).toEqual([])
  await client.click('Yes')
  await client.see('Do you wish to also delete this task already assigned')
  await client.click('Yes')
  await client.see('Checklist Deleted Successfully')
  expect(client.offers('Inactivate Lift service round')).toBe(false)
  // The cancelled checklist must still be in the list.
  expect(client.offers('Inactivate Handover of a new lift')).toBe(true)
})

test('marks whether a case task has subtasks, because it has its own SLA only without them', async () => {
  // The backend is filled before the client opens, so the page finds the task and its subtask on
  // its first load.
  const backend = createBackend()
  const checklist_id = backend.row('chcklistmasters', { templatename: 'case' }).id
  const { id } = backend.insert('chcklist_tasks', { checklist_id, name: 'Paint', subtask_status: true })
  backend.insert('chcklist_subtasks', { checklist_tasks_id: id, name: 'Buy paint', active: true })
  // Reads the row anew at each call, because `until` repeats it while the mark is still changing.
  const marked = () => backend.row('chcklist_tasks', { id }).subtask_status
  const client = await openClient(`/master_checklist_subtasks/${id}?chk_id=${checklist_id}`, { backend })
  // This is the only subtask of the new task, so without it the mark must become false.
  await client.click('Inactivate Buy paint')
  await client.click('Inactivate')
  await until(() => marked() === false, 'the mark to go')
  // An inactivated subtask is listed under Inactive, and only there can it be activated again.
  await client.click('Inactive')
  await client.click('Activate Buy paint')
  await client.click('Activate')
  await until(() => marked() === true, 'the mark')
})

// Saves the same plan three times: the first attempt fails at the task, the second at the times,
// and the third completes. It shows that a retry continues with what is left instead of repeating
// the steps that succeeded.
test('applies the plan of a task to its subtasks, and assigns only the active ones', async () => {
  const client = await openClient('/master_checklist_subtasks/1?chk_id=1')
  const [active, inactive] = client.backend.rows('chcklist_subtasks')
  // This subtask is inactive from the start and is stored with 0 instead of false. It must get no
  // work either.
  client.backend.insert('chcklist_subtasks', { checklist_tasks_id: 1, name: 'Oil the chain', active: 0 })
  await client.click(`Inactivate ${inactive!.name}`)
  await client.click('Inactivate')
  await client.see('Inactivated successfully')
  await client.click('Back')
  await client.at('/master_checklist_tasks/1')

  await openFrequency(client, 'Check the machine rooms', 'with subtasks')
  await client.choose('Frequency', 'Weekly')
  // Thursday is clicked before Monday on purpose: the plan keeps the order of the clicks, so the
  // expected days are 5 and then 2.
  await client.click('Thursday')
  await client.click('Monday')
  await client.fill('Start Time', '09:00')
  await client.fill('End Time', '10:00')
  await client.choose('Assign to', 'Gopal')
  client.fail('PUT', 'tapi/chcklist_tasks/1')
  await client.click('Save')
  await client.see('Not saved')
  // The task is saved before anyone gets work, so a failure there must leave no assignments
  // behind.
  expect(client.sent('POST', 'tapi/assigned_tasks')).toEqual([])

  // Now the task itself is saved, and only the step that stores its times fails.
  client.fail('POST', 'tapi/checklist_frequency')
  await client.click('Save')
  await client.see('Saved, but its times are not saved yet.')
  // The previous times are already deleted, so leaving needs a confirmation.
  await client.click('Cancel')
  await client.see('not saved')
  await client.click('Stay')
  await client.click('Save')
  await client.see('Saved successfully!')
  await client.click('ok')
  // Both the active and the inactivated subtask receive this plan, each in exactly one request in
  // spite of the three attempts.
  const plan = { frequency: 'Weekly', start_time: ['09:00'], end_time: ['10:00'], day_of_the_week: [5, 2] }
  for (const { id } of [active!, inactive!])
    expect(bodies(client, 'PUT', `chcklist_subtasks/${id}`)).toEqual([expect.objectContaining(plan)])
  // The others already have the work.
  const gopal = client.backend.rows('users').find(({ name }) => String(name).startsWith('Gopal'))!.id
  // One row for the task and one for the active subtask, each with day 5, the first of the plan.
  // There is no second row for day 2.
  const given = [
    { users_id: gopal, day_of_the_week: 5 },
    { users_id: gopal, day_of_the_week: 5, checklist_subtasks_id: active!.id },
  ]
  // `toMatchObject` also compares the length of an array, so a row for an inactive subtask or for
  // another person would fail here.
  expect(bodies(client, 'POST', 'assigned_tasks')).toMatchObject(given)

  // Changing only the end time must not assign the work again: the count stays at the two rows
  // from before.
  await openFrequency(client, 'Check the machine rooms', 'with subtasks')
  await client.fill('End Time', '11:00')
  await client.click('Save')
  await client.see('Saved successfully!')
  expect(bodies(client, 'POST', 'assigned_tasks')).toHaveLength(given.length)
})

// Tries each frequency that needs days without choosing any, then adds a date but no times.
test('saves plans without times, but none without days', async () => {
  const client = await openClient('/master_checklist_tasks/4')
  const { id } = client.backend.row('chcklist_tasks', { name: 'Post the cash book' })
  await openFrequency(client, 'Post the cash book')
  for (const frequency of ['Weekly', 'Monthly', 'Custom Date', 'Annual']) {
    await client.choose('Frequency', frequency)
    await client.click('Save')
    await client.see('Fill in all days of the plan.')
    await client.click('ok')
    // The message must be gone before the next round, or that round would find the old one and
    // pass without a new check.
    await client.missAfterwards('Fill in all days of the plan.')
  }
  expect(bodies(client, 'PUT', `chcklist_tasks/${id}`)).toEqual([])
  // Annual is still chosen after the loop, so this one date completes the plan even though no time
  // is given.
  await client.fill('Trigger Date', '10-02-2087')
  await client.click('Save')
  await client.see('Saved successfully!')
})

// Three people already have work on 2087-03-10, for a task and two subtasks. A new date before
// that, 2087-02-10, must still be assigned to them, except to the person whose list fails to load.
test('assigns a new date to people with later work, even if one of their lists cannot be loaded', async () => {
  const client = await openClient('/welcome')
  // Swallows a single error on the console, since one list is made to fail below.
  vi.spyOn(console, 'error').mockImplementationOnce(() => {})
  const { backend } = client
  const people = ['Gopal', 'Farah', 'Imran'].map(
    (name) => backend.rows('users').find((row) => String(row.name).startsWith(name))!.id,
  )
  const [gopal, farah, imran] = people
  const start_date = ['2087-01-10', '2087-01-20', '2087-03-10']
  // Times belong to dates by position, so each of the three dates needs its own start and end.
  const times = { start_time: start_date.map(() => '09:00'), end_time: start_date.map(() => '10:00') }
  const plan = { frequency: 'Custom Date', start_date, ...times, assignes: people }
  const task = backend.insert('chcklist_tasks', { checklist_id: 4, name: 'Count the stock', ...plan })
  const subtask = backend.insert('chcklist_subtasks', { checklist_tasks_id: task.id, name: 'Tools', ...plan })
  // A subtask without a plan, as the list of subtasks may return it.
  const unplanned = backend.insert('chcklist_subtasks', { checklist_tasks_id: task.id, name: 'Rags' })
  // Null stands for the work on the task itself. With three people, this makes nine assigned rows.
  for (const checklist_subtasks_id of [null, subtask.id, unplanned.id])
    for (const users_id of people)
      backend.insert('assigned_tasks', {
        users_id,
        checklist_tasks_id: task.id,
        checklist_subtasks_id,
        entity_id: 1,
        status: 'assigned',
        start_date: '2087-03-10',
      })

  await client.goTo('/master_checklist_tasks/4')
  await openFrequency(client, 'Count the stock', 'with subtasks')
  await client.fill('Trigger Date', '10-02-2087')
  const listOf = (person: unknown) => `tapi/tasks_assigned/${person}/show/${today()}`
  // Only the list of Imran fails. The save must succeed all the same and name him in a warning.
  client.fail('GET', listOf(imran))
  await client.click('Save')
  await client.see('Saved successfully!')
  await client.see('The work of Imran Sheikh could not be loaded.')
  // Three records need the lists of these people, yet each list may be requested only once.
  expect(people.map((person) => client.sent('GET', listOf(person)).length)).toEqual([1, 1, 1])
  const given = bodies(client, 'POST', 'assigned_tasks')
  // Imran gets no row, because it is unknown what work he already has. The rows of the task come
  // first and carry no subtask id, and the subtask without a plan of its own is assigned like the
  // other.
  expect(given.map((row) => [row.users_id, row.start_date, row.checklist_subtasks_id])).toEqual([
    [gopal, '2087-02-10', undefined],
    [farah, '2087-02-10', undefined],
    [gopal, '2087-02-10', subtask.id],
    [farah, '2087-02-10', subtask.id],
    [gopal, '2087-02-10', unplanned.id],
    [farah, '2087-02-10', unplanned.id],
  ])
  // The number matches 3 records times 3 people times 3 dates, so the times are stored for Imran,
  // too.
  expect(bodies(client, 'POST', 'checklist_frequency')).toHaveLength(27)
})

// The only assignee of the task is inactive, so the first save stores a plan that nobody carries
// out. The second save names an active person.
test('assigns nothing to former employees, and warns if no one has the work', async () => {
  const client = await openClient('/welcome')
  const { id } = client.backend.insert('users', { name: 'Old hand', active: false })
  const task = { checklist_id: 4, name: 'Wind the clock', frequency: 'Daily', occurance: 'Once' }
  const times = { start_time: ['09:00'], end_time: ['10:00'] }
  client.backend.insert('chcklist_tasks', { ...task, ...times, assignes: [id] })
  await client.goTo('/master_checklist_tasks/4')
  await openFrequency(client, task.name)
  await client.click('Save')
  await client.see('The plan is saved, but no one has the work. Choose who does it.')
  await client.click('ok')
  await openFrequency(client, task.name)
  await client.choose('Assign to', 'Gopal')
  await client.click('Save')
  await client.see('Saved successfully!')
  // Both counts cover both saves, so the first one must have sent neither work nor times for the
  // former employee.
  expect(bodies(client, 'POST', 'assigned_tasks')).toHaveLength(1)
  expect(bodies(client, 'POST', 'checklist_frequency')).toHaveLength(1)
})

// Nobody is chosen in the form here: the people come from the `users_id` of the checklist.
test('assigns the tasks of a role to its people, and offers no plans for a case', async () => {
  const client = await openClient('/master_checklist_tasks/3')
  const task = client.backend.row('chcklist_tasks', { name: 'Lock up the store' })
  await openFrequency(client, 'Lock up the store')
  await client.see('Rajesh')
  await client.click('Save')
  await client.see('Saved successfully!')
  const { users_id } = client.backend.row('chcklistmasters', { id: 3 })
  expect(bodies(client, 'PUT', `chcklist_tasks/${task.id}`)).toMatchObject([{ assignes: users_id }])

  await client.goTo('/master_checklist_tasks/2')
  // Waits for the checklist and its task first. On a page that is still loading, the missing
  // button would prove nothing.
  await client.see('Tasks of Handover of a new lift')
  await client.see('Collect the papers')
  expect(client.offers('Set Frequency')).toBe(false)
})

test('gives a new subtask the plan, the assignees, the form and the KPIs of its task', async () => {
  const client = await openClient('/welcome')
  const taken = {
    form_name: 'Pits',
    form_data: [{ field_name: 'Water', field_type: 'Yes/No' }],
    department_list: [2],
    tbl_kpi_additions_id: [1],
    sla_response: 2,
    sla_response_timespan: 'hrs',
  }
  // Written directly to the server, so that the task has these fields before the page reads it.
  await $tenant.put('chcklist_tasks/3', { chcklist_tasks: taken })
  const task = client.backend.row('chcklist_tasks', { id: 3 })
  await client.goTo('/chcklist_subtasks/add/3?chk_id=1')
  await client.fill('SubTask Name', 'Take out the water')
  // The first attempt fails before anything is stored, so the second click has to create the
  // subtask and then run the remaining steps.
  client.fail('POST', 'tapi/chcklist_subtasks')
  await client.click('Add')
  await client.see('Not saved')
  await client.click('Add')
  await client.at('/master_checklist_subtasks/3?chk_id=1')
  const { frequency, day_of_the_week, assignes } = task
  const added = client.backend.rows('chcklist_subtasks').at(-1)!
  // The form, the departments, the KPIs and the SLA come from `taken`, the plan and the people
  // from the task as it was before.
  expect(added).toMatchObject({ checklist_tasks_id: 3, frequency, day_of_the_week, assignes, ...taken })
  await until(() => client.sent('POST', 'tapi/form_maintenance').length === 1, 'the entry of its form')
  expect(bodies(client, 'POST', 'assigned_tasks')).toMatchObject([{ checklist_subtasks_id: added.id }])
  // Adding a subtask must also set the mark of its task.
  expect(client.backend.row('chcklist_tasks', { id: 3 }).subtask_status).toBe(true)
})

// Runs the whole path with the rights of an ordinary user, and ends with an assignment whose
// response is lost.
test('lets users who may only add checklists create one, plan it and add subtasks', async () => {
  // With this flag the address leads straight to the form. Without it, the page offers a button,
  // which is tried next.
  const client = await openClient('/MainChecklist?flag=added', { as: 'user' })
  await client.at('/master_checklist/add')
  await client.goTo('/MainChecklist')
  await client.click('Add checklist')
  await client.at('/master_checklist/add')

  await client.fill('Checklist', 'Closing a shop')
  await client.choose('Select Template', 'Process')
  await client.click('Add')
  await client.click('Show Tasks Closing a shop')
  await client.click('Add task')
  await client.fill('Task Name', 'Lock the doors')
  await client.click('Add')
  await openFrequency(client, 'Lock the doors')
  await client.choose('Frequency', 'Weekly')
  await client.click('Monday')
  await client.fill('Start Time', '18:00')
  await client.fill('End Time', '19:00')
  await client.choose('Assign to', 'Meera')
  await client.click('Save')
  await client.see('Saved successfully!')
  await client.click('ok')
  // Works without the right to delete, because `partMaster` waives it for users who may add.
  await client.click('Inactivate Lock the doors')
  await client.click('Inactivate')
  await client.see('Inactivated successfully')

  const task = client.backend.row('chcklist_tasks', { name: 'Post the cash book' })
  // Counted before the subtask is added, as the backend already holds other work.
  const { length } = client.backend.rows('assigned_tasks')
  await client.goTo(`/chcklist_subtasks/add/${task.id}?chk_id=4`)
  await client.fill('SubTask Name', 'Sort the slips')
  // The row is stored although the page reports a failure, so the second click must recognise it
  // and not assign the work twice.
  client.loseResponse('POST', 'tapi/assigned_tasks')
  await client.click('Add')
  await client.see('The subtask is added, but not everyone has the work yet.')
  await client.click('Add')
  await client.at(`/master_checklist_subtasks/${task.id}?chk_id=4`)
  await client.see('Sort the slips')
  // The sum below relies on this: one assignee means exactly one more row, even after two clicks.
  expect(task.assignes).toHaveLength(1)
  expect(client.backend.rows('assigned_tasks')).toHaveLength(length + 1)
})
