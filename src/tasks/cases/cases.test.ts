/*
 * Plays whole visits to the case screens against a test back end: starting, replacing,
 * inactivating and closing the cases of a checklist. Each test opens its own client, and many use
 * `insertCase` for a small case with two tasks. Failures and lost responses are arranged before
 * the click that meets them, while `write` changes records behind the open screen as another user
 * would. The tests then compare the messages with the stored rows, because a retry must neither
 * repeat nor lose work.
 */
import { expect, test } from 'vitest'
import { toasts } from '@/kit/messages/toast'
import { openClient } from '../../../test/client'
import { until } from '../../../test/person'

/** Changes a record as another user would. */
const write = ({ backend }: Awaited<ReturnType<typeof openClient>>, address: string, body: object) =>
  backend.handle({
    method: 'PUT',
    url: `/tapi/${address}`,
    headers: { authorization: `Bearer ${localStorage.TOKEN}`, 'content-type': 'application/json' },
    body: JSON.stringify(body),
  })

test('starts a case only once, even if saving it takes several attempts', async () => {
  const client = await openClient('/MainChecklist')
  const { backend } = client
  // The back end already has cases, so the count is taken first and later used to cut off
  // everything but the new ones.
  const before = backend.rows('case_instance').length
  await client.click('New case Handover of a new lift')
  await client.fill('Event Date', '24-12-2026')
  await client.fill('Particulars', 'New shop at the harbour')
  await client.click('SAVE')
  await client.see('Original Assigned Users')
  await client.choose('Assigned Users of Make the test run', 'Gopal Verma')

  // These interruptions hit the first attempts to save. A failed request stores nothing, whereas
  // one whose response is lost may have been carried out, so the client must find out what exists
  // before it sends anything again.
  client.loseResponse('POST', 'tapi/esclationtriggerbulk')
  client.fail('POST', 'tapi/esclationtriggerbulk')
  client.fail('POST', 'tapi/casebased_tasks_multiple_insert')
  await client.click('Save')
  await client.see('The case was not started completely')
  client.loseResponse('POST', 'tapi/casebased_tasks_multiple_insert')
  await client.click('Save')
  await client.see('Save again to continue')
  await client.click('Save')
  await client.see('Saved Successfully!')

  const begun = backend.rows('case_instance').slice(before)
  // Three clicks on Save must lead to one case. The date is typed with the day first and stored
  // with the year first.
  expect(begun).toMatchObject([{ particulars: 'New shop at the harbour', start_date: '2026-12-24' }])
  const tasks = backend.rows('casebased_tasks').filter((row) => row.case_instance_id === begun[0]!.id)
  expect(tasks.map(({ assignes }) => assignes)).toEqual([[8], [4], [9], [9], [2]])
  // Each active alert is reduced to its task, subtask, date and time, so that two equal strings
  // reveal an alert that was stored twice.
  const alerts = backend
    .rows('esclationtrigger')
    .filter((row) => row.case_instance_id === begun[0]!.id && row.active)
    .map((row) => [row.task_id, row.subtask_id, row.esclation_date, row.esclation_time].join())
  expect(alerts).toHaveLength(new Set(alerts).size)
  // The first two parts are task and subtask. Five different pairs show that each of the five
  // tasks got at least one alert, so the retries left no gap.
  expect(new Set(alerts.map((alert) => alert.split(',', 2).join())).size).toBe(5)
  // One mail for each task, however many attempts the case needed.
  expect(client.sent('GET', 'tapi/send_mail_assign_tasks/mail')).toHaveLength(5)
})

test('names steps without people or without an SLA before a case begins', async () => {
  const client = await openClient('/MainChecklist')
  const change = (name: string, chcklist_tasks: object) =>
    write(client, `chcklist_tasks/${client.backend.row('chcklist_tasks', { name }).id}`, { chcklist_tasks })
  // One task loses its people and another its SLA, so each of the two messages has to name a
  // different task.
  await change('Collect the papers', { assignes: [] })
  await change('Hand over the keys', { sla_response: null })
  await client.click('New case Handover of a new lift')
  await client.fill('Event Date', '24-12-2026')
  await client.fill('Particulars', 'New shop at the harbour')
  await client.click('SAVE')
  await client.see('No one is assigned to: Collect the papers. Assign people in the checklist first.')
  await client.see(
    'due as soon as the case begins: Hand over the keys. Use "Set SLA" in the checklist first.',
  )
})

test('warns before leaving a half-replaced case, and saves the latest entries', async () => {
  const client = await openClient('/case_instances')
  const { backend } = client
  const left = backend.row('users', { name: 'Arjun Mehta' })
  const before = backend.rows('case_instance').length
  const keys = backend.row('chcklist_tasks', { name: 'Hand over the keys' }).id
  const { id: case_instance_id } = backend.row('case_instance', {
    particulars: 'Harbour Office, lifts 1 and 2',
  })
  const old = backend.row('casebased_tasks', { checklist_tasks_id: keys, case_instance_id })
  // Assigns the old case's task to user 1, so that the end of the test can show that the
  // replacement takes over people from the old case.
  await write(client, `casebased_tasks/${old.id}`, { casebased_task: { assignes: [1] } })
  await client.click('Handover of a new lift')
  await client.click('Edit Harbour Office, lifts 1 and 2')
  await client.fill('Event Date', '28-12-2026')
  // This user becomes inactive while the dialog is already open, and must not get tasks in the new
  // case.
  await write(client, `users/${left.id}/false/false/inactivate`, {})
  // The old case is inactivated before the new one is created. A refusal at this point leaves the
  // user with neither, which is why closing the dialog has to ask first.
  client.fail('POST', 'tapi/case_instance', 422)
  await client.click('SAVE')
  await client.see('The old case has been removed, but the new one is not complete')
  await client.click('CLOSE')
  await client.see('Leave without saving?')
  await client.click('Stay')

  client.loseResponse('POST', 'tapi/casebased_tasks')
  await client.click('SAVE')
  await client.see('Not saved')
  // The entries change between two attempts. Whatever the earlier attempt has stored must end up
  // with these later values, not with the ones it was first sent with.
  await client.fill('Event Date', '30-12-2026')
  await client.fill('Particulars', 'Harbour Office, lift 2')
  await client.click('SAVE')
  await client.see('Saved Successfully!')
  // The case is saved although a task is left without people; the message only tells the user what
  // remains to be done.
  await client.see('No one is assigned to: Collect the papers. Assign people in the checklist')

  const begun = backend.rows('case_instance').slice(before)
  expect(begun).toMatchObject([{ particulars: 'Harbour Office, lift 2', start_date: '2026-12-30' }])
  // Rows without an `active` field count as active; only an explicit false leaves them out.
  const ofCase = (table: string) =>
    backend.rows(table).filter((row) => row.case_instance_id === begun[0]!.id && row.active !== false)
  const tasks = ofCase('casebased_tasks')
  expect(tasks).toHaveLength(5)
  // Dates stored as year, month and day sort like text, so comparing strings is enough.
  expect(tasks.every(({ expected_date }) => String(expected_date) >= '2026-12-30')).toBe(true)
  expect(tasks.flatMap(({ assignes }) => assignes)).not.toContain(left.id)
  expect(tasks.find((task) => task.checklist_tasks_id === keys)!.assignes).toEqual([1])
  const alerts = ofCase('esclationtrigger')
  expect(alerts.length).toBeGreaterThan(0)
  // All alerts must share one pair of date and text. An alert left over from 28 December or from
  // the earlier particulars would add a second pair to the set.
  expect(new Set(alerts.map((row) => [row.start_date, row.event_description].join()))).toEqual(
    new Set(['2026-12-30,Harbour Office, lift 2']),
  )
})

/**
 * The order matters: `insertCase` creates the tasks in it, so in the tests `tasks[0]` is about the
 * papers and `tasks[1]` about the keys.
 */
const names = ['Collect the papers', 'Hand over the keys']

/** Inserts a case with two tasks assigned to the user. */
function insertCase({ backend }: Awaited<ReturnType<typeof openClient>>) {
  // 'Just Added' is the status that `isFresh` asks for, so the case starts out as one that can be
  // edited and inactivated.
  const { id } = backend.insert('case_instance', {
    checklist_id: 2,
    checklist_case_id: 2,
    particulars: 'Mill',
    start_date: '2026-12-01',
    status: 'Just Added',
  })
  // The tasks get no expected dates here. Tests about late tasks write these themselves.
  const tasks = names.map((name) =>
    backend.insert('casebased_tasks', {
      case_instance_id: id,
      checklist_case_id: 2,
      checklist_tasks_id: backend.row('chcklist_tasks', { name }).id,
      assignes: [1],
      status: 'assigned',
    }),
  )
  // Reads the row again at each call, so a test can follow the status from one save to the next.
  const status = () => backend.row('case_instance', { id }).status
  return { id, tasks, status }
}

test.each([
  ['View Mill', 'Pending Hand over the keys'],
  ['Check list Mill', 'Hand over the keys'],
])('%s: says what a task is waiting for, but lets the user close it', async (way, mark) => {
  const client = await openClient('/case_instances')
  const { tasks } = insertCase(client)
  const [papers, keys] = tasks.map(({ checklist_tasks_id }) => checklist_tasks_id)
  // The dependency is written to the task of the checklist, not to its copy in the case, and the
  // screens of the running case must still show it.
  await write(client, `chcklist_tasks/${keys}`, { chcklist_tasks: { dependent_on: papers } })
  await client.click('Handover of a new lift')
  await client.click(way)
  await client.see('Waiting for: Collect the papers')
  // Waiting is only a hint: the control for closing the task stays available.
  expect(client.offers(mark)).toBe(true)
})

test('names cases by day number, and says where their tasks are', async () => {
  const client = await openClient('/case_instances')
  // Without `particulars`, the case counts as one by day number. It then goes by a general name,
  // offers no Edit, and its view refers people to their own tasks.
  client.backend.insert('case_instance', { checklist_id: 2, start_date: '2026-12-01', status: 'Just Added' })
  await client.click('Handover of a new lift')
  await client.see('Case by day number')
  expect(client.offers('Edit Case by day number')).toBe(false)
  await client.click('View Case by day number')
  await client.see('All assignees have their tasks in "My tasks".')
})

test('neither replaces nor deletes a case that someone has started to work on in the meantime', async () => {
  const client = await openClient('/case_instances')
  const { id, tasks } = insertCase(client)
  const work = (status: string) =>
    write(client, `casebased_tasks/${tasks[0]!.id}`, { casebased_task: { status } })
  await client.click('Handover of a new lift')
  await client.click('Edit Mill')
  // The other user closes a task while the edit dialog is open, so the list behind it still shows
  // the case as untouched. The check has to happen again on saving.
  await work('completed')
  await client.click('SAVE')
  await client.see('Someone has started to work on this case')
  // Takes the work back, so that the second half can start deleting from a case that no one has
  // worked on.
  await work('assigned')
  await client.click('CLOSE')
  await client.click('Inactivate Mill')
  await work('completed')
  await client.click('DELETE')
  await client.see('Mill was not deleted. Someone has started to work on this case')
  // The buttons disappear only once the screen has caught up with the case, which can be after the
  // message.
  await until(() => !client.offers('Inactivate Mill'), 'the buttons to go')
  expect(client.offers('Edit Mill')).toBe(false)
  // The stored status is still 'Just Added', so it cannot be what stopped the deletion. `isFresh`
  // also looks at the number of completed tasks.
  expect(client.backend.row('case_instance', { id })).toMatchObject({ status: 'Just Added', active: true })
})

test('continues to replace a case if the response to its removal was lost', async () => {
  const client = await openClient('/MainChecklist')
  const { id, tasks } = insertCase(client)
  const work = (status: string) =>
    write(client, `casebased_tasks/${tasks[0]!.id}`, { casebased_task: { status } })
  await client.click('Cases Handover of a new lift')
  await client.click('Edit Mill')
  await client.click('SAVE')
  await client.see('Original Assigned Users')
  // The work begins after the first step of the dialog has passed, so the final Save has to check
  // once more.
  await work('completed')
  await client.click('Save')
  await client.see('Not saved. Someone has started to work on this case')
  await work('assigned')
  // The old case is inactivated, but the client does not learn of it. The next attempt finds the
  // case gone and must take that as its own doing, as `mayBeGone` in `expectFresh` allows.
  client.loseResponse('PUT', `tapi/case_instance/${id}/inactivate`)
  await client.click('Save')
  await client.see('Save again to continue')
  await client.click('Save')
  await client.see('Saved Successfully!')
  const cases = client.backend.rows('case_instance').filter(({ particulars }) => particulars === 'Mill')
  // The old case is inactive and exactly one new case has taken its place; a repeated creation
  // would show up as a third entry.
  expect(cases.map(({ active }) => active !== false)).toEqual([false, true])
  const { assignes } = client.backend.row('casebased_tasks', {
    case_instance_id: cases[1]!.id,
    checklist_tasks_id: tasks[0]!.checklist_tasks_id,
  })
  expect(assignes).toEqual([1])
})

test('does not complete a case before all its tasks are closed, or tasks before the case began', async () => {
  const client = await openClient('/case_instances')
  const { id, tasks, status } = insertCase(client)
  await client.click('Handover of a new lift')
  await client.click('View Mill')
  for (const name of names) {
    await client.click(`Pending ${name}`)
    await (await client.beside(name)).fill('Completed On', '22-12-2026')
  }
  // A year too early: the case began on 1 December 2026, so this date is refused before anything
  // is saved.
  await (await client.beside('Hand over the keys')).fill('Completed On', '22-12-2025')
  await client.click('Save')
  await (await client.beside('Hand over the keys: Not before')).click('Ok')
  await (await client.beside('Hand over the keys')).fill('Completed On', '22-12-2026')
  // Both tasks fail to close, so the case must keep its status and get no completion date.
  for (const { id } of tasks) client.fail('PUT', `tapi/casebased_tasks/${id}`)
  await client.click('Save')
  await client.see('Not saved: Collect the papers, Hand over the keys')
  expect(status()).toBe('Just Added')
  expect(client.backend.row('case_instance', { id }).completion_date).toBeNull()
  // Now only the second task fails. The first is closed, which takes the case to 'In Progress' but
  // not further.
  client.fail('PUT', `tapi/casebased_tasks/${tasks[1]!.id}`)
  await client.click('Save')
  await client.see('Not saved: Hand over the keys.')
  expect(status()).toBe('In Progress')

  // The last open task is saved, and only now may the case be completed.
  await client.click('Save')
  await client.see('Mill saved')
  expect(status()).toBe('Completed')
})

test.each([
  ['View Mill', 'Pending Collect the papers', 'Mill saved'],
  ['Check list Mill', 'Collect the papers', 'Saved Successfully!'],
])(
  '%s: completes the case when someone else closes the other task in the meantime',
  async (way, mark, saved) => {
    const client = await openClient('/case_instances')
    const { id, tasks, status } = insertCase(client)
    await client.click('Handover of a new lift')
    await client.click(way)
    await client.click(mark)
    // Only this way of closing needs a date typed in here; the test saves the check list without
    // entering one.
    if (way === 'View Mill')
      await (await client.beside('Collect the papers')).fill('Completed On', '22-12-2026')
    // The other user closes the second task after this screen has loaded it as open.
    const closed = { status: 'completed', completion_date: '2026-12-21 10:00:00', remarks: 'Two keys' }
    await write(client, `casebased_tasks/${tasks[1]!.id}`, { casebased_task: closed })
    await client.click('Save')
    await client.see(saved)
    // This user has closed one task of two. The case is completed only if the status is worked out
    // from the latest rows instead of the ones shown.
    expect(status()).toBe('Completed')
    // The other user's remark must survive, so the save may not write back the older copy of that
    // task.
    expect(
      client.backend.rows('casebased_tasks').filter((task) => task.case_instance_id === id),
    ).toMatchObject([{ status: 'completed' }, { status: 'completed', remarks: 'Two keys' }])
  },
)

test.each([
  ['Check list Mill', 'Collect the papers'],
  ['View Mill', 'Pending Collect the papers'],
])('%s: changes nothing in a case that has been replaced', async (way, mark) => {
  const client = await openClient('/case_instances')
  const { id, tasks, status } = insertCase(client)
  await client.click('Handover of a new lift')
  await client.click(way)
  await client.click(mark)
  if (way === 'View Mill')
    await (await client.beside('Collect the papers')).fill('Completed On', '22-12-2026')
  // The case is inactivated after the user has ticked a task. Saving must stop before the first
  // write, so both the task and the case stay as they were.
  await write(client, `case_instance/${id}/inactivate`, {})
  await client.click('Save')
  await client.see('This case has been replaced or inactivated in the meantime.')
  expect(status()).toBe('Just Added')
  expect(client.backend.row('casebased_tasks', { id: tasks[0]!.id }).status).toBe('assigned')
})

test('saves a check list with the click that completes a short date, but not without a date', async () => {
  const client = await openClient('/case_instances')
  const { tasks } = insertCase(client)
  await client.click('Handover of a new lift')
  await client.click('Check list Mill')
  await client.click('Collect the papers')
  await client.fill('Completed On', '')
  await client.click('Save')
  await client.see('Field is Required')
  // Besides showing the message, the form moves the focus to the date that is missing.
  expect(document.activeElement).toMatchObject({ placeholder: 'DD-MM-YYYY' })
  await client.fill('Completed On', '3/1')
  await client.click('Collect the papers')
  await client.click('Save')
  await client.see('Saved Successfully!')
  // Removes the first success message. Otherwise the same text awaited at the end could be found
  // before the second save has finished.
  toasts.splice(0)
  await client.click('Check list Mill')
  await client.click('Collect the papers')

  // The field is changed directly and the button clicked without a pause in between. This is how a
  // browser behaves when the click itself ends the typing, and the save must already use the new
  // date.
  const date = document.querySelector<HTMLInputElement>('.tick-list .row input:not([type="checkbox"])')!
  date.value = '2/1/27'
  for (const event of ['input', 'change']) date.dispatchEvent(new Event(event, { bubbles: true }))
  document.querySelector<HTMLElement>('.tick-list [type="submit"]')!.click()
  await client.see('Saved Successfully!')
  const stored = client.backend.row('casebased_tasks', { id: tasks[0]!.id })
  // '2/1/27' is read with the day first and a short year, so it means 2 January 2027.
  expect(stored.completion_date).toBe('2027-01-02 00:00:00')
})

test("saves the answers to a task's form, and does not change a task that someone else has closed", async () => {
  const client = await openClient('/case_instances')
  const { id, tasks } = insertCase(client)
  const [papers, keys] = tasks.map((task) => `casebased_tasks/${task.id}`)
  // The form has one field with an empty answer, so the first Save in the dialog is refused until
  // something is entered.
  const form = [{ field_name: 'Pages', field_type: 'Text', optional_or_mad: 1, ipval: '' }]
  await write(client, `chcklist_tasks/${tasks[0]!.checklist_tasks_id}`, {
    chcklist_tasks: { form_name: 'Papers', form_data: form },
  })
  await client.click('Handover of a new lift')
  await client.click('Check list Mill')
  await client.click('Collect the papers')
  const answers = await client.beside('Close')
  await answers.click('Save')
  await client.see('Field is required')
  await client.fill('Pages', '12')
  await answers.click('Save')
  await client.click('Hand over the keys')
  // The task is saved even if its alerts cannot be ended.
  const alerts = `tapi/esclationtriggerupdate/${tasks[0]!.checklist_tasks_id}/${id}/onlytskcase`
  client.fail('GET', alerts)
  // This user has ticked the task too, but has not saved it yet. The tick is dropped, a message
  // names the task, and the remark of the person who closed it stays.
  await write(client, keys!, { casebased_task: { status: 'completed', remarks: 'Two keys' } })
  await client.click('Save')
  await client.see('Already closed by someone else, and shown as they closed it: Hand over the keys')
  await client.see('Saved Successfully!')
  const stored = client.backend.rows('casebased_tasks').filter((task) => task.case_instance_id === id)
  expect(stored).toMatchObject([
    { status: 'completed', completed_form_data: [{ form_data: [{ field_name: 'Pages', ipval: '12' }] }] },
    { status: 'completed', remarks: 'Two keys' },
  ])
  expect(client.sent('PUT', `tapi/${papers}`)).toHaveLength(1)
  // Ending the alerts failed, and it is neither tried again nor allowed to hold up the save.
  expect(client.sent('GET', alerts)).toHaveLength(1)
})

test('moves the other tasks once when a task is late, with their alerts, starting from their latest dates', async () => {
  const client = await openClient('/MainChecklist')
  const { id, tasks } = insertCase(client)
  const [papers, keys] = tasks.map((task) => `casebased_tasks/${task.id}`)
  const due = (expected_date: string) => ({ casebased_task: { expected_date, expected_time: '00:00:00' } })
  await write(client, papers!, due('2026-12-20'))
  await write(client, keys!, due('2026-12-21'))
  await client.click('Cases Handover of a new lift')
  await client.click('View Mill')
  await client.click('Pending Collect the papers')
  await (await client.beside('Collect the papers')).fill('Completed On', '22-12-2026')
  // The second task gets a later date while the view still shows 21 December. Moving it must start
  // from this date: two days after 10 January is 12 January, whereas the old date would give 23
  // December.
  await write(client, keys!, due('2027-01-10'))
  // The new alerts have to go to user 4, although the view was loaded while user 1 had the task.
  await write(client, keys!, { casebased_task: { assignes: [4] } })
  const about = { case_instance_id: id, task_id: tasks[1]!.checklist_tasks_id }
  const old = client.backend.insert('esclationtrigger', {
    ...about,
    user_id: 4,
    esclation_date: '2027-01-10',
  })
  // The first task is closed, but the client hears nothing and reports it as not saved. The second
  // attempt must still see it as late and move the other task, but only once; moving it twice
  // would give 14 January.
  client.loseResponse('PUT', `tapi/${papers}`)
  await client.click('Save')
  await client.see('Not saved: Collect the papers')
  await client.click('Save')
  await client.see('Mill saved')
  const [, moved] = client.backend.rows('casebased_tasks').filter((task) => task.case_instance_id === id)
  expect(moved!.expected_date).toBe('2027-01-12')
  expect(client.sent('PUT', `tapi/${keys}`)).toHaveLength(1)
  const alerts = () => client.backend.rows('esclationtrigger').filter((row) => row.case_instance_id === id)
  // The success message can come before the alerts have been moved, so the test waits for them.
  await until(() => alerts().length > 1, 'the new alerts')
  expect(alerts().filter(({ active }) => active)[0]).toMatchObject({ ...about, user_id: 4 })
  expect(String(alerts().at(-1)!.esclation_date) >= '2027-01-12').toBe(true)
  // The alert for the earlier date is ended, so that no one hears about a task before it is due.
  expect(client.backend.row('esclationtrigger', { id: old.id }).active).toBe(false)
})

test('closes a late task even if the user may not move the others', async () => {
  const client = await openClient('/MainChecklist')
  const { tasks, status } = insertCase(client)
  for (const { id } of tasks)
    await write(client, `casebased_tasks/${id}`, {
      casebased_task: { expected_date: '2026-12-20', expected_time: '00:00:00' },
    })
  await client.click('Cases Handover of a new lift')
  await client.click('View Mill')
  await client.click('Pending Collect the papers')
  await (await client.beside('Collect the papers')).fill('Completed On', '22-12-2026')
  // Closing the task is allowed, but moving the other one is refused. The closing has to stand,
  // and the user is told which date could not be moved.
  client.fail('PUT', `tapi/casebased_tasks/${tasks[1]!.id}`, 403)
  await client.click('Save')
  await client.see('Mill saved')
  await client.see('You do not have permission to move the expected dates of: Hand over the keys')
  // The second task is still open, so the case is not completed.
  expect(status()).toBe('In Progress')
})
