/*
 * Runs the plan and assignee form in a client against an in-memory backend, and checks what the
 * backend holds after a save as well as what the form says. Most tests go through openForm, which
 * inserts a fresh weekly task and returns helpers bound to its id; the others insert their own
 * task and show the form directly. Rows are put on the server before the form is shown, or while
 * it is open where a colleague's change is meant. Requests are made to fail, or to lose their
 * response, just before the click on Save.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { $tenant } from '@/frame/requests/http'
import { dropChanges } from '@/kit/forms/leaving'
import { dayjs, shownDate, today } from '@/kit/values/dates'
import { createBackend } from '../../../backend/backend'
import { openClient } from '../../../test/client'
import FrequencyAssign from './FrequencyAssign.vue'
import { autoAssignSubtask } from './subtask-auto-assign'

type Client = Awaited<ReturnType<typeof openClient>>
type Row = ReturnType<Client['backend']['rows']>[number]

// Several tests provoke failing requests, so console errors are silenced. The void matters: Vitest
// runs a function returned from beforeEach as a cleanup, and the spy is itself a function.
beforeEach(() => void vi.spyOn(console, 'error').mockImplementation(() => {}))
afterEach(() => void vi.restoreAllMocks())

/** Opens a page with a server that offers only what the real one has promised. */
const openPage = () => openClient('/my_profile', { backend: createBackend({ withProposals: false }) })

/** Opens the form for a weekly task that has no assignees yet. */
async function openForm(page?: Client) {
  // A page that is passed in is reused together with its backend, so rows of earlier tasks remain.
  // The helpers below therefore filter by the id of the new task.
  const client = page ?? (await openPage())
  const { backend } = client
  const user = (name: string) => backend.rows('users').find((row) => String(row.name).startsWith(name))!
  // Weekdays count from 1 for Sunday, so 2 and 5 are Monday and Thursday. The empty list of
  // assignees means that no one has work until a test saves some.
  const task = backend.insert('chcklist_tasks', {
    checklist_id: 1,
    name: 'Oil the doors',
    frequency: 'Weekly',
    start_time: ['09:00'],
    end_time: ['10:00'],
    day_of_the_week: [2, 5],
    assignes: [],
    department_list: user('Imran').department_id ? [user('Imran').department_id] : [],
  })
  // Shows the form for assignees if the flag is true, and for the plan if it is false. Tests that
  // prepare more rows on the server call it again afterwards, because the form opened by openForm
  // dates from before them.
  const open = (assigning: boolean) =>
    client.show(`/form/${task.id}/${assigning}`, FrequencyAssign, {
      work: { checklist: 1, task: task.id },
      name: 'Oil the doors',
      assigning,
    })
  await open(true)
  const of = (table: string, field: string) => backend.rows(table).filter((row) => row[field] === task.id)
  // Reads the backend anew at each call, so it can be compared before and after a save. Only the
  // work is sorted; times and reminders keep the order of their rows, so an assertion on them also
  // fixes that order. Reminders that have been turned off are not counted.
  const standing = () => ({
    times: of('checklist_frequency', 'checklist_tasks_id').map(who('users_id')),
    work: of('assigned_tasks', 'checklist_tasks_id').map(who('users_id')).sort(),
    reminders: of('esclationtrigger', 'task_id')
      .filter(({ active }) => active !== false)
      .map(who('user_id')),
    mails: backend.rows('mails').filter(({ kind, record }) => kind === 'work_assigned' && record === task.id)
      .length,
  })
  // Turns the id in the given field into a first name. It is declared after its use in standing,
  // which works because standing is only called once openForm has returned.
  const who = (field: string) => (row: Row) =>
    String(backend.rows('users').find(({ id }) => id === row[field])?.name).split(' ')[0]
  return { client, task, standing, open }
}

/**
 * The requests of a save that are disturbed one at a time. It is a function because three of the
 * addresses contain the id of the task, which is new in each round.
 */
const CALLS = (task: number) => [
  ['PUT', `chcklist_tasks/${task}`],
  ['DELETE', `delete_existing/${task}/delete`],
  ['POST', 'checklist_frequency'],
  ['GET', `assigned_tasks_get/${task}/task_level_assign`],
  ['POST', 'assigned_tasks'],
  ['GET', 'get_scenarios/ES001'],
  ['POST', 'esclationtriggerbulk'],
  ['GET', 'get_scenarios/ES004'],
  ['GET', 'send_mail_assign_tasks/mail'],
]

test.each(['fails', 'is saved, but its response is lost'])(
  'saves everything once when a request %s and the user saves again',
  async (outcome) => {
    let page: Client | undefined
    // The id 0 only serves to get the positions, from 0 to 8. Each round takes a new task on the
    // same page, so what one round has saved cannot satisfy the next.
    for (const place of CALLS(0).keys()) {
      const { client, task, standing } = await openForm(page)
      page = client
      const [method, address] = CALLS(task.id)[place]!
      await client.choose('Assign to', 'Imran', 'Farah')
      if (outcome === 'fails') client.fail(method!, `tapi/${address}`)
      else client.loseResponse(method!, `tapi/${address}`)
      await client.click('Save')
      // The first attempt has to admit the failure, whether nothing was saved or only a part. The
      // form stays open, and the second click on Save must complete the rest without repeating
      // what is already there.
      await client.see(/Oil the doors: (Not saved|Saved, but)/)
      expect(client.reads('Saved successfully!')).toBe(false)
      await client.click('Save')
      await client.see('Saved successfully!')
      await client.click('ok')
      await client.missAfterwards('Saved successfully!')
      const { mails, ...rows } = standing()
      // Two people with two weekdays each make four times, but only one occurrence per person. The
      // address is on both sides merely so that a failed comparison shows which request was
      // disturbed.
      expect({ address, ...rows }).toEqual({
        address,
        times: ['Imran', 'Imran', 'Farah', 'Farah'],
        work: ['Farah', 'Imran'],
        reminders: ['Imran', 'Imran', 'Farah', 'Farah'],
      })
      // An email may have been sent although its response was lost, so it is sent again.
      expect(mails).toBe(address!.startsWith('send_mail') && outcome !== 'fails' ? 3 : 2)
    }
  },
)

test('assigns work that an earlier save left out, but none twice when the plan is corrected', async () => {
  const { client, standing, open } = await openForm()
  await client.choose('Assign to', 'Imran', 'Farah')
  // Two failures are set up because two people are chosen. With both in place neither gets the
  // work, which the empty list below confirms.
  client.fail('POST', 'tapi/assigned_tasks')
  client.fail('POST', 'tapi/assigned_tasks')
  await client.click('Save')
  await client.see('Saved, but not everyone has the work yet.')
  expect(standing().work).toEqual([])
  dropChanges()

  // The first round has to hand out the missing work although only the plan is edited. The second
  // finds the work in place and must add neither occurrences nor emails, so the same expectation
  // holds for both.
  for (const time of ['11:00', '12:00']) {
    await open(false)
    await client.fill('End Time', '08:00')
    await client.click('Save')
    await client.see('Not before 09:00')
    await client.fill('End Time', time)
    await client.click('Save')
    await client.see('Saved successfully!')
    await client.click('ok')
    expect(standing()).toMatchObject({ work: ['Farah', 'Imran'], mails: 2 })
  }
  // Everyone has open work and the days are the same, so there is no need to load anyone's list.
  const lists = ['Farah Khan', 'Imran Sheikh'].flatMap((name) => {
    const { id } = client.backend.row('users', { name })
    return client.sent('GET', `tapi/tasks_assigned/${id}/show/${today()}`)
  })
  expect(lists).toEqual([])
})

test('gives the next date to people who only have later work, because an earlier save has failed', async () => {
  const { client, task, open } = await openForm()
  const { id } = client.backend.row('users', { name: 'Imran Sheikh' })
  await $tenant.put(`chcklist_tasks/${task.id}`, { chcklist_tasks: { assignes: [id] } })
  // The date is far in the future, so it lies after the next Monday or Thursday of the weekly
  // plan. Work that late must not count as the person's next date.
  const date = { start_date: '2087-03-30', actual_start_date: '2087-03-30', start_time: '09:00:00' }
  const work = { checklist_tasks_id: task.id, users_id: id, entity_id: 1, status: 'assigned' }
  client.backend.insert('assigned_tasks', { ...work, ...date, frequency: 'Annual' })
  await open(false)
  await client.fill('End Time', '11:00')
  await client.click('Save')
  await client.see('Saved successfully!')
  const given = client.backend.rows('assigned_tasks').filter((row) => row.checklist_tasks_id === task.id)
  // The old row stays first and untouched, and exactly one weekly occurrence is added to it.
  expect(given.map(({ frequency }) => frequency)).toEqual(['Annual', 'Weekly'])
})

test('says when new assignees begin', async () => {
  const { client, task } = await openForm()
  await client.choose('Assign to', 'Imran')
  await client.click('Save')
  await client.see('Saved successfully!')
  // The first date depends on the day on which the test runs, so it is read from the backend
  // instead of being written out.
  const { start_date } = client.backend.row('assigned_tasks', { checklist_tasks_id: task.id })
  await client.see(`First date: ${shownDate(String(start_date))}.`)
})

test('merges changes that a colleague has saved since the form was opened, or reports them', async () => {
  const { client, task, standing, open } = await openForm()
  const change = (fields: object) => $tenant.put(`chcklist_tasks/${task.id}`, { chcklist_tasks: fields })
  const farah = client.backend.rows('users').find(({ name }) => String(name).startsWith('Farah'))!.id
  await client.choose('Assign to', 'Imran')
  // The open form still knows a task without assignees on Monday and Thursday. The save must keep
  // Farah and the new Tuesday (3) and add Imran, which gives one time per person.
  await change({ assignes: [farah], day_of_the_week: [3] })
  await client.click('Save')
  await client.see('Saved successfully!')
  await client.click('ok')
  expect(standing()).toMatchObject({ times: ['Farah', 'Imran'], work: ['Farah', 'Imran'] })

  await open(false)
  await client.fill('End Time', '11:00')
  // Both sides have now changed the same field, 11:00 in the form and 12:00 on the server, so
  // there is nothing to merge and the save must be refused.
  await change({ end_time: ['12:00'] })
  await client.click('Save')
  await client.see('Someone else has changed the plan in the meantime.')
  // Deleting a record means turning off its active field. The same form is saved again, so the
  // deletion has to be noticed at the time of saving.
  await change({ active: false })
  await client.click('Save')
  await client.see('It has been deleted in the meantime.')
})

test('gives an earlier date also to people with later work, and says that they keep the old date', async () => {
  const client = await openPage()
  const { backend } = client
  const { id } = backend.row('users', { name: 'Imran Sheikh' })
  const times = { start_time: ['09:00'], end_time: ['10:00'] }
  const plan = { frequency: 'Custom Date', start_date: ['2087-03-30'], ...times }
  const task = backend.insert('chcklist_tasks', { checklist_id: 1, name: 'Audit', ...plan, assignes: [id] })
  const work = { checklist_tasks_id: task.id, users_id: id, entity_id: 1 }
  const date = { start_date: '2087-03-30', actual_start_date: '2087-03-30', start_time: '09:00:00' }
  backend.insert('assigned_tasks', { ...work, ...date, frequency: 'Custom Date', status: 'assigned' })

  await client.show('/frequency', FrequencyAssign, {
    work: { checklist: 1, task: task.id },
    name: 'Audit',
    assigning: false,
  })
  // The only date moves from 30 to 28 March. The field takes the day first, whereas the rows store
  // the year first.
  await client.fill('Trigger Date', '28-03-2087')
  await client.click('Save')
  await client.see('Dates that are no longer in it stay in the lists of Imran Sheikh')
  const dates = backend.rows('assigned_tasks').filter((row) => row.checklist_tasks_id === task.id)
  // The occurrence on the 30th is neither moved nor removed; the one on the 28th is added after
  // it. That is why the message names Imran as keeping the old date.
  expect(dates.map((row) => row.actual_start_date)).toEqual(['2087-03-30', '2087-03-28'])
})

test('subtasks follow their task if they had the same days and people, and others keep theirs', async () => {
  const { client, task, open } = await openForm()
  const [imran, farah] = ['Imran Sheikh', 'Farah Khan'].map(
    (name) => client.backend.row('users', { name }).id,
  )
  const { frequency, start_time, end_time, day_of_the_week } = task
  const plan = { frequency, start_time, end_time, day_of_the_week, assignes: [imran] }
  await $tenant.put(`chcklist_tasks/${task.id}`, {
    chcklist_tasks: { assignes: [imran], subtask_status: true },
  })
  const others = { ...plan, day_of_the_week: [3], assignes: [imran, farah] }
  // The first subtask has the days of the task in another order, 5 and 2 instead of 2 and 5, and
  // must still count as having the same plan. The second differs in both days and people.
  const subtasks = [{ ...plan, day_of_the_week: [5, 2] }, others].map((fields) =>
    client.backend.insert('chcklist_subtasks', { checklist_tasks_id: task.id, name: 'Hinges', ...fields }),
  )
  const now = () =>
    subtasks.map(({ id }) => {
      const { day_of_the_week, assignes } = client.backend.row('chcklist_subtasks', { id })
      return [day_of_the_week, assignes]
    })
  await open(false)
  await client.click('Fri')
  await client.click('Save')
  await client.see('Saved successfully!')
  await client.click('ok')
  await open(true)
  // Imran is already chosen, so choosing him again takes him out. Farah alone remains, as the
  // expected assignees of the first subtask show.
  await client.choose('Assign to', 'Farah', 'Imran')
  await client.click('Save')
  await client.see('Still doing this work, with its next dates: Imran Sheikh.')
  expect(now()).toEqual([
    [[2, 5, 6], [farah]],
    [[3], [imran, farah]],
  ])
  const given = client.backend
    .rows('assigned_tasks')
    .filter((row) => row.checklist_subtasks_id === subtasks[0]!.id)
  // Being listed as an assignee is not enough: Farah must also have received an occurrence of the
  // subtask.
  expect(given.map(({ users_id }) => users_id)).toContain(farah)
})

test('says that a new weekday only counts after the date that people already have', async () => {
  const { client, task, open } = await openForm()
  const { id } = client.backend.row('users', { name: 'Imran Sheikh' })
  // A Wednesday, because days off could move the work of a weekend to the new day.
  const next = dayjs().add(2, 'week').day(3)
  // Day.js counts weekdays from 0 and plans count from 1, so Wednesday is 3 in one and 4 in the
  // other. The click further down adds Thursday to the plan.
  const fields = { assignes: [id], day_of_the_week: [next.day() + 1] }
  await $tenant.put(`chcklist_tasks/${task.id}`, { chcklist_tasks: fields })
  const date = { start_date: next.format('YYYY-MM-DD'), actual_start_date: next.format('YYYY-MM-DD') }
  const work = { checklist_tasks_id: task.id, users_id: id, entity_id: 1, status: 'assigned' }
  client.backend.insert('assigned_tasks', { ...work, ...date, start_time: '09:00:00', frequency: 'Weekly' })
  await open(false)
  await client.click(next.add(1, 'day').format('ddd'))
  await client.click('Save')
  await client.see('The next date stays as it was for Imran Sheikh. After that, the new plan applies.')
})

test('says that a corrected time only counts after the date that people already have', async () => {
  const { client, open } = await openForm()
  await client.choose('Assign to', 'Imran')
  await client.click('Save')
  await client.see('Saved successfully!')
  await client.click('ok')
  await open(false)
  await client.fill('End Time', '11:00')
  await client.click('Save')
  await client.see('The next date stays as it was for Imran Sheikh. After that, the new plan applies.')
})

test('says that no one has the work if all assignees have left, and keeps them', async () => {
  const { client, task, standing, open } = await openForm()
  const { id } = client.backend.insert('users', { name: 'Old hand', active: false })
  // The only assignee is an inactive user. The save must create neither times nor work for them,
  // yet leave their id in the task instead of emptying the list.
  await $tenant.put(`chcklist_tasks/${task.id}`, { chcklist_tasks: { assignes: [id] } })
  await open(false)
  await client.fill('End Time', '11:00')
  await client.click('Save')
  await client.see('Saved, but no one has the work, because all assignees have left.')
  expect(standing()).toMatchObject({ times: [], work: [] })
  expect(client.backend.row('chcklist_tasks', { id: task.id }).assignes).toEqual([id])
})

test('plans a new task of a role if the server answers 404 because no one has its work yet', async () => {
  const client = await openPage()
  const { backend } = client
  const { id: checklist, assignees } = backend.row('chcklistmasters', { templatename: 'responsibility' })
  const task = backend.insert('chcklist_tasks', { checklist_id: checklist, name: 'Count the keys' }).id
  await client.show('/frequency', FrequencyAssign, {
    work: { checklist, task },
    name: 'Count the keys',
    assigning: false,
  })
  await client.choose('Frequency', 'Weekly')
  await client.click('Monday')
  await client.fill('Start Time', '09:00')
  await client.fill('End Time', '10:00')
  // The 404 has to be read as an empty list, not as a failure of the save.
  client.fail('GET', `tapi/assigned_tasks_get/${task}/task_level_assign`, 404)
  // The user may not see the lists of the assignees either. Each of them must still get the work
  // exactly once.
  for (const person of assignees as number[])
    client.fail('GET', `tapi/tasks_assigned/${person}/show/noDate`, 403)
  await client.click('Save')
  await client.see('Saved successfully!')
  const given = backend.rows('assigned_tasks').filter((row) => row.checklist_tasks_id === task)
  expect(given.map((row) => row.users_id)).toEqual(assignees)
})

test('saves the assignees of a role-based checklist with the plan of a task, and in its subtasks', async () => {
  const client = await openPage()
  const { backend } = client
  const checklist = backend.row('chcklistmasters', { templatename: 'responsibility' })
  const task = backend.insert('chcklist_tasks', { checklist_id: checklist.id, name: 'Count the keys' })
  await client.show('/frequency', FrequencyAssign, {
    work: { checklist: checklist.id, task: task.id },
    name: 'Count the keys',
    assigning: false,
  })
  await client.choose('Frequency', 'Weekly')
  await client.click('Monday')
  await client.fill('Start Time', '09:00')
  await client.fill('End Time', '10:00')
  await client.click('Save')
  await client.see('Saved successfully!')
  // The task had no people of its own, so those of the checklist are written into it. A checklist
  // without departments is expected to yield an empty list.
  const people = { assignes: checklist.assignees, department_list: checklist.department_list ?? [] }
  expect(backend.row('chcklist_tasks', { id: task.id })).toMatchObject(people)

  // The people are removed from the task again, so the new subtask can only get them from the
  // checklist and not from its task.
  await $tenant.put(`chcklist_tasks/${task.id}`, { chcklist_tasks: { assignes: [], department_list: [] } })
  const added = { taskid: task.id, chid: checklist.id, value: 'Sort them', columName: 'name' as const }
  const subtask = await autoAssignSubtask(added).create({ display_order: 1 })
  expect(backend.row('chcklist_subtasks', { id: subtask })).toMatchObject(people)
})
