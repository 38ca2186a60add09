/*
 * Checks the work lists of a user, the changes that close work or hand it over, and the calls that
 * follow from closing it. Every test calls `open`, which builds a backend with a fixed clock, a
 * new task with two assignees and four signed-in callers, so that dates and rows can be compared
 * exactly. The tests then send requests as one of these callers and look at the answer, the stored
 * rows or both.
 */
import { describe, expect, test } from 'vitest'
import { createBackend, type Row } from '../../backend'
import { signIn } from '../../testing'

/** A Wednesday morning. */
const now = () => new Date(2026, 2, 4, 9)

async function open() {
  const backend = createBackend({ now })
  const user = (name: string) =>
    backend.rows('users').find((row) => String(row.name).startsWith(name))?.id as number
  const task = backend.insert('chcklist_tasks', {
    checklist_id: 1,
    name: 'Sweep the yard',
    assignes: [user('Imran'), user('Gopal')],
  })
  const work = (fields: object = {}) =>
    backend.insert('assigned_tasks', {
      checklist_tasks_id: task.id,
      users_id: user('Imran'),
      status: 'assigned',
      start_date: '2026-03-04',
      ...fields,
    })
  const row = (table: string, id: number) => backend.rows(table).find((row) => row.id === id) as Row
  const rows = (table: string, fields: Record<string, unknown>) =>
    backend
      .rows(table)
      .filter((row) => Object.entries(fields).every(([field, value]) => row[field] === value))
  const [asha, vikram, meera, imran] = await Promise.all(
    ['Administrator', 'Manager', 'User', 'Technician'].map((role) => signIn(role, 'acme', backend)),
  )
  return { backend, user, task, work, row, rows, asha: asha!, vikram: vikram!, meera: meera!, imran: imran! }
}

describe('the work of a user', () => {
  test.each([
    'tasks_assigned/ID/show/noDate',
    'get_casebased_for_showlist?user_id=ID&status[]=assigned&from_date=fromDate',
    'gettickets/getAssignedTickets?user_id=ID&from_date=2026-01-01',
    'gettickets/getAllTickets?user_id=ID',
    'getclientvisits_summary?user_id=ID',
    'getMinium/Date?user_id=ID',
  ])('can be read by that user and by the managers above them: %s', async (address) => {
    const { user, asha, vikram, meera, imran } = await open()
    const status = async (call: typeof asha, name: string) =>
      (await call('GET', `/tapi/${address.replace('ID', String(user(name)))}`)).status
    expect(await Promise.all([asha, vikram, imran].map((call) => status(call, 'Imran')))).toEqual([
      200, 200, 200,
    ])
    // Being a colleague is not enough, and the right does not run upwards: the technician cannot
    // read the work of the manager.
    expect(await Promise.all([status(meera, 'Imran'), status(imran, 'Vikram')])).toEqual([403, 403])
  })

  test('starts on the day asked for', async () => {
    const { user, imran, task, work } = await open()
    // Only the first row starts before 4 March. The other two take that day from the defaults in
    // `work`, and the third differs by being completed.
    const [early, late, done] = [{ start_date: '2026-03-01' }, {}, { status: 'completed' }].map(work)
    const read = async (from: string) => {
      const { body } = await imran('GET', `/tapi/tasks_assigned/${user('Imran')}/show/${from}?entity_id=1`)
      const own = (body.data as Row[]).filter(({ checklist_tasks_id }) => checklist_tasks_id === task.id)
      return own.map(({ id }) => id)
    }
    // The day asked for is itself included, and completed work stays in the list.
    expect(await read('2026-03-04')).toEqual([late!.id, done!.id])
    expect(await read('noDate')).toContain(early!.id)
  })

  test('has an earliest open day for each kind', async () => {
    const { backend, user, imran, work } = await open()
    work({ start_date: '2025-01-02' })
    // This row is a day earlier than the open one, so the answer would begin with 2025-01-01 if
    // completed work counted. The closed ticket below plays the same part.
    work({ start_date: '2025-01-01', status: 'completed' })
    const ticket = { entity_id: 1, assigned_to: [user('Imran')], ticket_status: 'Assigned' }
    backend.insert('tickets', { ...ticket, assigned_date: '2025-01-03 10:00:00' })
    backend.insert('tickets', { ...ticket, assigned_date: '2025-01-02 10:00:00', ticket_status: 'Closed' })
    const { body } = await imran('GET', `/tapi/getMinium/Date?user_id=${user('Imran')}`)
    // The order is work, tasks of cases, tickets. No case task is inserted here, so the middle day
    // comes from the data that the backend starts with. The time of the ticket is cut off.
    expect(body.data).toEqual(['2025-01-02', '2026-03-04', '2025-01-03'])
  })
})

test('lets only the assignee close work, and the people above them hand it over as well', async () => {
  const { user, vikram, meera, imran, work, row } = await open()
  const { id } = work()
  const change = async (call: typeof imran, fields: object) =>
    (await call('PUT', `/tapi/assigned_tasks/${id}`, { assigned__tasks: fields })).status
  const closed = { status: 'completed', remarks: 'Done' }
  expect(await change(vikram, closed)).toBe(403)
  const many = { assigned__tasks: [{ id, ...closed }] }
  // The call for many rows must refuse what the call for one row refuses, or it would be a way
  // round the rule.
  expect((await vikram('POST', '/tapi/assigned__tasks_update_multiple', many)).status).toBe(403)
  expect(await change(vikram, { completed_form_data: [{ form_data: [] }] })).toBe(200)

  const handedOver = { status: 'reassigned', users_id: String(user('Meera')), switch_task_flags: 1 }
  const toGopal = { ...handedOver, users_id: user('Gopal') }
  expect(await change(vikram, toGopal)).toBe(200)
  // A new holder alone is refused. The same change passes on the next line, where the status and
  // the flag of a handover go with it.
  expect(await change(vikram, { users_id: user('Imran') })).toBe(403)
  expect(await change(vikram, { ...toGopal, users_id: user('Imran') })).toBe(200)
  // The second request repeats the first after the work has already left the technician, and must
  // still answer 200.
  expect([await change(imran, handedOver), await change(imran, handedOver)]).toEqual([200, 200])
  expect(await change(imran, closed)).toBe(403)
  expect(row('assigned_tasks', id)).toMatchObject({ status: 'reassigned', users_id: user('Meera') })
  expect((await meera('POST', '/tapi/assigned__tasks_update_multiple', many)).status).toBe(200)
  expect(row('assigned_tasks', id)).toMatchObject(closed)
})

test('lets assignees hand over a task for good, but change nothing else', async () => {
  const { user, meera, imran, task, row } = await open()
  const change = async (call: typeof imran, fields: object) =>
    (await call('PUT', `/tapi/chcklist_tasks/${task.id}`, { chcklist_tasks: fields })).status
  const passedOn = { assignes: [user('Gopal'), user('Meera')], department_list: [4] }
  expect(await change(meera, passedOn)).toBe(403)
  // One field beside those of a handover is enough to refuse the whole request, and the last check
  // finds the old name still stored.
  expect(await change(imran, { ...passedOn, name: 'Sweep' })).toBe(403)
  expect([await change(imran, passedOn), await change(imran, passedOn)]).toEqual([200, 200])
  expect(row('chcklist_tasks', task.id)).toMatchObject({ name: 'Sweep the yard', ...passedOn })
})

test('saves missed work as closed and the next as open', async () => {
  const { user, imran, task, rows } = await open()
  const fields = { users_id: String(user('Imran')), checklist_tasks_id: task.id, start_time: '09:00' }
  await imran('POST', '/tapi/assigned_tasks_multiple_insert', {
    assigned__tasks: [
      { ...fields, start_date: '2026-03-03', status: 'abandoned' },
      { ...fields, start_date: '2026-03-05' },
    ],
  })
  // A text id is stored as a number, and '09:00' as '09:00:00'. The second row was sent without a
  // status and is expected as 'assigned'.
  const common = { users_id: user('Imran'), start_time: '09:00:00' }
  expect(rows('assigned_tasks', { checklist_tasks_id: task.id })).toEqual([
    expect.objectContaining({ ...common, status: 'abandoned' }),
    expect.objectContaining({ ...common, status: 'assigned' }),
  ])
})

test('ends the reminders of a closed task, but not those of its subtasks or of colleagues', async () => {
  const { user, imran, task, rows } = await open()
  const trigger = { task_id: task.id, user_id: user('Imran'), reporting_id: user('Vikram') }
  await imran('POST', '/tapi/esclationtriggerbulk', {
    trigger: [trigger, { ...trigger, subtask_id: 1 }, { ...trigger, user_id: user('Gopal') }],
  })
  await imran('GET', `/tapi/esclationtriggerupdate/${task.id}/${user('Imran')}/onlytsk`)
  // The rows stand in the order sent: the task itself, its subtask 1, and the colleague's
  // reminder. Only the first has the right user and no subtask.
  expect(rows('esclationtrigger', { task_id: task.id }).map(({ active }) => active)).toEqual([
    false,
    true,
    true,
  ])
})

test('emails the manager about closed work', async () => {
  const { backend, imran } = await open()
  const told = 'status=completed&task_name=Sweep the yard&status_delay=Delay Task&loggedid=4&flags=Task'
  await imran('GET', `/tapi/assigned_tasks_get/mail/send?${told}`)
  expect(backend.rows('mails').at(-1)).toMatchObject({
    to: ['vikram@acme.co'],
    parameters: { user: 'Imran Sheikh', task_name: 'Sweep the yard', status_delay: 'Delay Task' },
  })
})

test('shows what a task of a case depends on, and completes the case with its last task', async () => {
  const { user, vikram, row, rows } = await open()
  // The word `fromDate` in place of a date must count as no start. Compared as text, '2026-03-04'
  // sorts before 'fromDate', so the list would otherwise be empty.
  const address = `/tapi/get_casebased_for_showlist?user_id=${user('Vikram')}&status[]=assigned&from_date=fromDate`
  const [keys] = (await vikram('GET', address)).body.data as Row[]
  expect(keys).toMatchObject({
    task_name: 'Hand over the keys',
    case_particulars_name: 'Sunrise Towers, lift 3',
  })
  expect(keys?.get_dependent_data_list).toContainEqual({
    checklist_tasks_id: keys?.dependent_on,
    checklist_subtasks_id: null,
    status: 'assigned',
  })

  const instance = Number(keys?.casebased_id)
  const tasks = rows('casebased_tasks', { case_instance_id: instance, status: 'assigned' })
  for (const { id } of tasks) {
    // This runs before each completion, so the case must stay in progress until its last open task
    // is done.
    expect(row('case_instance', instance).status).toBe('In Progress')
    await vikram('PUT', `/tapi/casebased_tasks/${id}`, { casebased_task: { status: 'completed' } })
    await vikram('GET', `/tapi/updated_by_casebasedtask?casebased_id=${instance}`)
  }
  expect(row('case_instance', instance)).toMatchObject({ status: 'Completed', completion_date: '2026-03-04' })
})

test('lists tickets for their assignees, and finished ones also for the person who raised them', async () => {
  const { backend, user, vikram, meera, imran } = await open()
  const ticket = (fields: object) =>
    backend.insert('tickets', {
      raised_by: user('Meera'),
      person_incharge: [user('Vikram')],
      raised_date: '2026-03-04',
      ...fields,
    }).id
  const assigned = { assigned_to: [user('Imran')], assigned_date: '2026-03-04 08:00:00' }
  // Without assignees the ticket falls to the person in charge, and without an assigned date the
  // day on which it was raised counts.
  const fresh = ticket({ ticket_status: '' })
  const running = ticket({ ...assigned, ticket_status: 'Assigned' })
  const done = ticket({ ...assigned, ticket_status: 'Awaiting response' })
  const closed = ticket({ ...assigned, ticket_status: 'Closed' })
  const listed = async (call: typeof imran, name: string) => {
    // A start with a time must still admit a bare date. '2026-03-04 00:00:00' is cut to the 10
    // characters of '2026-03-04' before the two are compared, or the fresh ticket would drop out.
    const from = encodeURIComponent('2026-03-04 00:00:00')
    const query = `user_id=${user(name)}&from_date=${from}&entity_id=1`
    const { body } = await call('GET', `/tapi/gettickets/getAssignedTickets?${query}`)
    return (body.data as Row[]).map(({ id }) => id)
  }
  // The manager is in charge of all four tickets, but the three with an assignee do not count as
  // theirs.
  expect(await listed(vikram, 'Vikram')).toEqual([fresh])
  expect(await listed(imran, 'Imran')).toEqual([running, done, closed])
  // The user raised all four, yet sees just the one that awaits a response.
  expect(await listed(meera, 'Meera')).toEqual([done])
})
