/*
 * Checks how checklists turn into assigned work, and how checklists, templates, visits and reports
 * are read and changed. `open` prepares a back end with a fixed clock and one holiday, and returns
 * helpers that look rows up by name or insert them directly. The tests then go through the calls
 * of a signed-in user and compare the answers or the stored rows. Several sign in a second user to
 * the same back end, so both work on the same data.
 */
import { describe, expect, test } from 'vitest'
import { createBackend, type Row } from '../../backend'
import { signIn } from '../../testing'

/** A Wednesday. Sundays are off, and the 5th is a holiday. */
const now = () => new Date(2026, 2, 4, 9)

/**
 * Passing false for `withProposals` restricts the back end to the behaviour of the real service.
 * The holiday is inserted before anything is assigned, because due dates have to move past it.
 */
async function open(role = 'Manager', withProposals = true) {
  const backend = createBackend({ now, withProposals })
  backend.insert('holiday', {
    name: 'Road race',
    from_date: '2026-03-05',
    to_date: '2026-03-05',
    branch: [1, 2],
  })
  const call = await signIn(role, 'acme', backend)
  const row = (table: string, name: string) => backend.rows(table).find((row) => row.name === name) as Row
  const user = (name: string) => backend.rows('users').find((row) => String(row.name).startsWith(name))?.id
  const task = (fields: object) =>
    backend.insert('chcklist_tasks', {
      checklist_id: row('chcklistmasters', 'Lift service round').id,
      ...fields,
    })
  // Reads the table afresh at each call, so a test can compare the work before and after a change.
  const workOf = (id: number) =>
    backend.rows('assigned_tasks').filter(({ checklist_tasks_id }) => checklist_tasks_id === id)
  /** Adds a task with a subtask, and returns a function that lets the back end assign the subtask. */
  const subtask = (fields: object) => {
    const { id: checklist_tasks_id } = task({ name: 'Sweep' })
    const { id } = backend.insert('chcklist_subtasks', { checklist_tasks_id, ...fields })
    // Assigning waits for this function, so a test can trigger it repeatedly for the same subtask.
    // It returns all work of the parent task, which is new and thus has no work from elsewhere.
    return async () => {
      await call('GET', `/tapi/holiday_weekoff_skip_assign_task?task_id=${id}&flags=SubTask`)
      return workOf(checklist_tasks_id)
    }
  }
  return { backend, call, row, user, task, subtask, workOf }
}

/**
 * Start and end times are parallel lists: the first start belongs to the first end. At the fixed
 * time of 9:00 this slot is just beginning, so daily work still falls due today.
 */
const hours = { start_time: ['09:00'], end_time: ['10:00'] }

describe('the first work of a subtask', () => {
  // Weekdays count from Sunday as 1, so 5 is Thursday. That is the holiday on 5 March, and the
  // work moves to the 6th while `actual_start_date` keeps the 5th. Likewise, 8 March is a Sunday,
  // so monthly work moves to the 9th but keeps 8 as its day. For named days, each date goes with
  // the time at the same position: January is over, so the second date brings 11:00 to 12:00.
  test.each([
    ['today', { frequency: 'Daily', occurance: 'Once' }, { start_date: '2026-03-04', occurance: 'Once' }],
    [
      'the next chosen weekday, past a holiday',
      { frequency: 'Weekly', day_of_the_week: [2, 5] },
      { start_date: '2026-03-06', actual_start_date: '2026-03-05', day_of_the_week: 5 },
    ],
    [
      'the next chosen day of the month, past a Sunday',
      { frequency: 'Monthly', day_of_the_month: ['1', '8'] },
      { start_date: '2026-03-09', actual_monthyear: '2026-03', day_of_the_month: 8 },
    ],
    [
      'a day that not every month has',
      { frequency: 'Monthly', day_of_the_month: [31] },
      { start_date: '2026-03-31', actual_monthyear: '2026-03' },
    ],
    [
      'the next of the named days',
      {
        frequency: 'Half Yearly',
        start_date: ['2026-01-07', '2026-07-07'],
        start_time: ['08:00', '11:00'],
        end_time: ['09:00', '12:00'],
      },
      { start_date: '2026-07-07', end_date: '2026-07-07', start_time: '11:00:00', end_time: '12:00:00' },
    ],
  ])('falls due: %s', async (_, plan, due) => {
    const { user, subtask } = await open()
    const start = subtask({ ...hours, ...plan, assignes: [user('Imran')] })
    expect(await start()).toEqual([
      expect.objectContaining({
        users_id: user('Imran'),
        status: 'assigned',
        frequency: plan.frequency,
        ...due,
      }),
    ])
  })

  test('goes to each of its assignees once', async () => {
    const { user, subtask } = await open()
    const plan = { ...hours, frequency: 'Daily', occurance: 'Once' }
    const start = subtask({ ...plan, assignes: [user('Farah'), user('Gopal')] })
    await start()
    // The second start must not add anything, so two assignees still have one piece of work each.
    expect((await start()).map(({ users_id }) => users_id)).toEqual([user('Farah'), user('Gopal')])
    // Without assignees there is nobody to give the work to, so none is created.
    expect(await subtask(plan)()).toEqual([])
  })

  // The first entry of each list is due at once, the second after the first is completed. At 9:00
  // the slot of 08:00 is over, so 12:00 comes first; the next day is the holiday, which leaves
  // 08:00 on the 6th. Day 31 counted on from the end of April gives 1 May.
  test.each([
    [
      'several times a day',
      { frequency: 'Daily', occurance: 'Multiple', start_time: ['08:00', '12:00'] },
      ['2026-03-04 12:00:00', '2026-03-06 08:00:00'],
    ],
    [
      'on the 31st, which April lacks',
      { ...hours, frequency: 'Monthly', day_of_the_month: [31] },
      ['2026-03-31 09:00:00', '2026-05-01 09:00:00'],
    ],
  ])('begins at the next time that is not over and that the person has not had: %s', async (_, plan, due) => {
    const { backend, user, subtask } = await open()
    const start = subtask({ ...plan, assignes: [user('Imran')] })
    const times = async () =>
      (await start()).map(({ start_date, start_time }) => `${start_date} ${start_time}`)
    expect(await times()).toEqual(due.slice(0, 1))
    // The fallback object only satisfies the type checker, as the line before has shown that there
    // is one piece of work.
    const [{ id } = { id: 0 }] = await start()
    const imran = await signIn('Technician', 'acme', backend)
    await imran('PUT', `/tapi/assigned_tasks/${id}`, { assigned__tasks: { status: 'completed' } })
    // Completed work stays in the list, so both times are expected, and the next slot must differ
    // from the one the person has had.
    expect(await times()).toEqual(due)
  })
})

test('dates only repeated work that is sent alone, by its own fields', async () => {
  const { call, user, task, workOf } = await open()
  // The task has days and a start date of its own, which must not leak into the work sent. Its day
  // 4 is Wednesday, today, whereas the work sent asks for day 6, Friday the 6th.
  const { id } = task({ ...hours, frequency: 'Weekly', day_of_the_week: [4, 6], start_date: ['2026-05-01'] })
  const send = (address: string, assigned__tasks: object) =>
    call('POST', `/tapi/${address}`, { assigned__tasks })
  const sent = { users_id: user('Imran'), checklist_tasks_id: id, start_time: '14:30' }
  const weekly = { ...sent, frequency: 'Weekly', day_of_the_week: 6 }
  await send('assigned_tasks', weekly)
  await send('assigned_tasks', { ...weekly, start_date: '2026-06-01' })
  await send('assigned_tasks', { ...sent, frequency: 'Custom Date' })
  await send('assigned_tasks', sent)
  await send('assigned_tasks_multiple_insert', [weekly])
  const dates = workOf(id).map(({ start_date }) => start_date ?? null)
  // In the order sent: a date worked out from the weekday, a date that was given and is kept, then
  // none for a custom date, for work without a frequency, and for work sent in bulk.
  expect(dates).toEqual(['2026-03-06', '2026-06-01', null, null, null])
  // The end time stays empty although the task has one, which again shows that only the sent
  // fields count.
  expect(workOf(id)[0]).toMatchObject({ status: 'assigned', start_time: '14:30:00', end_time: null })
})

test('does no more than the real service has promised, if asked to', async () => {
  const { backend, call } = await open('Administrator', false)
  await call('POST', '/tapi/chcklistmasters?entity_id=1', { chcklist: { name: 'Opening a shop' } })
  // The entity stands only in the address, and without the proposals it must not reach the stored
  // row.
  expect(backend.row('chcklistmasters', { name: 'Opening a shop' }).entity_id).toBeNull()
})

test('saves each time of a task once, and removes them without those of its subtasks', async () => {
  const { backend, call, user, task } = await open()
  const { id } = task({ name: 'Sweep' })
  const frequency = {
    users_id: user('Imran'),
    checklist_tasks_id: id,
    frequency: 'Daily',
    start_time: '09:00',
  }
  // Four requests give three rows: the second repeats the first, while another time or a subtask
  // makes a slot of its own.
  for (const more of [{}, {}, { start_time: '12:00' }, { checklist_subtasks_id: 1 }])
    await call('POST', '/tapi/checklist_frequency', { frequency: { ...frequency, ...more } })
  const slots = () => backend.rows('checklist_frequency').filter((row) => row.checklist_tasks_id === id)
  expect(slots()).toHaveLength(3)
  const administrator = await signIn('Administrator', 'acme', backend)
  await administrator('DELETE', `/tapi/delete_existing/${id}/delete`)
  expect(slots()).toEqual([expect.objectContaining({ checklist_subtasks_id: 1 })])
})

test('counts and removes the open work of a task, but keeps what is done', async () => {
  const { call, row, workOf } = await open()
  const { id } = row('chcklist_tasks', 'Check the machine rooms')
  // Has to be taken before the removal, as it serves as the expected remainder at the end.
  const done = workOf(id).filter(({ status }) => status === 'completed')
  const count = async () => (await call('GET', `/tapi/chck_existing_assign_task/${id}/task_count`)).body.data
  expect(await count()).toBe(workOf(id).length - done.length)
  await call('DELETE', `/tapi/delete_existing_assign_task/${id}/task_delete`)
  expect(await count()).toBe(0)
  expect(workOf(id)).toEqual(done)
})

test('shows checklists to the people involved and to managers above them', async () => {
  const { backend, user } = await open()
  // Each user asks for everybody, so differences between the answers come from the back end
  // narrowing the list to the user and those below.
  const everybody = backend.rows('users').map(({ id }) => `users_id[]=${id}`)
  const seen = async (role: string, more = '') => {
    const call = await signIn(role, 'acme', backend)
    const dates = 'start_date_val=2026-01-01&end_date_val=2026-12-31&entity_id=1&active=true'
    // A filter given in `more` replaces all three placeholders, which stand for no restriction, so
    // the remaining filters are then missing from the address altogether.
    const rest = more || 'temp_id=All&dept_ids=no_depts&assignee_ids=no_assignees'
    const { body } = await call(
      'GET',
      `/tapi/chcklistmasters_with_user_id?${everybody.join('&')}&${dates}&${rest}`,
    )
    return (body.data as Row[]).map(({ name }) => name)
  }
  expect(await seen('Administrator')).toHaveLength(5)
  expect(await seen('Manager')).toEqual(['Lift service round', 'Handover of a new lift', 'Month end'])
  expect(await seen('User')).toEqual(['Month end'])
  expect(await seen('Administrator', 'temp_id=case')).toEqual(['Handover of a new lift'])
  expect(await seen('Administrator', `temp_id=All&assignee_ids[]=${user('Meera')}`)).toEqual(['Month end'])
})

// The first case also finds a checklist that the back end starts with, as it leaves the industry
// open. The other two find only the shops inserted below.
test.each([
  ['All/case', ['Handover of a new lift', 'Opening']],
  ['Retail/All', ['Opening', 'Closing']],
  ['Retail/process', ['Closing']],
])('lists checklists by industry and type, with "All" for any: %s', async (filter, expected) => {
  const { backend, call } = await open('Administrator')
  const shop = { industry: 'Retail', entity_id: 1 }
  backend.insert('chcklistmasters', { name: 'Opening', templatename: 'case', ...shop })
  backend.insert('chcklistmasters', { name: 'Closing', templatename: 'process', ...shop })
  const { body } = await call('GET', `/tapi/chcklistmasters/${filter}/filter?active=true`)
  expect((body.data as Row[]).map(({ name }) => name)).toEqual(expected)
})

test('lets a tenant change its own processes only', async () => {
  const { backend, call } = await open('Administrator')
  await call('PUT', '/tapi/process/1', { process: { name: 'Renamed' } })
  const names = async (tenant: string, role: string) => {
    const other = await signIn(role, tenant, backend)
    return ((await other('GET', '/api/process?active=true')).body.data as Row[])[0]?.name
  }
  // The change is visible to another user of the same tenant, while the other tenants still read
  // the old name from the same back end.
  expect(await names('acme', 'Manager')).toBe('Renamed')
  expect(await names('orchid', 'Administrator')).toBe('Preventive maintenance')
  expect(await names('admin', 'Platform owner')).toBe('Preventive maintenance')
})

test('returns a template with its tasks and their subtasks', async () => {
  const { call } = await open()
  const [template] = (await call('GET', '/api/adopt/1/adopt')).body.data as Row[]
  expect(template).toMatchObject({ template: 'process', industry: 'Lifts and escalators' })
  const [first] = template?.task_template as Row[]
  // Each subtask repeats the id of its task, so the expected value takes it from the answer.
  expect(first?.subtask_template).toContainEqual({ name: 'Car door', description: '', task_id: first?.id })
})

test('returns the visits of a task by frequency, and replaces them with a new set', async () => {
  const { call } = await open('Administrator')
  // An empty text as the visit number records a frequency for which no visit is chosen.
  const store = (visits: [frequency: number, visit_no: number | ''][]) =>
    call('POST', '/tapi/multipleInsert/chckvisitFrequency', {
      checklist_visit_frequency_bulk: visits.map(([frequency, visit_no]) => ({
        checklist_id: 1,
        task_id: 1,
        frequency,
        visit_no,
      })),
    })
  const stored = async () => (await call('GET', '/tapi/get_chck_visit_ref_data/1/1')).body.data
  await store([
    [1, 3],
    [1, 7],
    [5, ''],
  ])
  // Rows of one frequency are gathered into one entry, and the empty visit number yields an empty
  // list instead of dropping the frequency.
  expect(await stored()).toEqual([
    { frequency: 1, visit_no: [3, 7] },
    { frequency: 5, visit_no: [] },
  ])
  // Storing only adds rows, so the old visits must go first, or frequency 1 would still be in the
  // answer.
  await call('DELETE', '/tapi/deleteChecklistData/1')
  await store([[5, 2]])
  expect(await stored()).toEqual([{ frequency: 5, visit_no: [2] }])
})

test('returns report rows with their count and latest date', async () => {
  const { call, row, workOf } = await open()
  const { id } = row('chcklist_tasks', 'Read the meters')
  const { body } = await call(
    'GET',
    `/tapi/checklist_tasks_report_vitalscope_getby_checklistId?entity_id=1&sub_domain=cmp_acme&task_id=${id}`,
  )
  expect(body.data).toHaveLength(workOf(id).length)
  const { id: checklist_id, name: checklist_name } = row('chcklistmasters', 'Lift service round')
  expect(body.data).toContainEqual(expect.objectContaining({ checklist_id, checklist_name }))
  // The count comes as a list with a single entry, next to the rows and not among them.
  expect(body.count).toEqual([{ count: workOf(id).length, max_date: '2026-03-04' }])
})
