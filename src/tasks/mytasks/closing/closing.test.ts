/*
 * Checks that closing work or handing it over leaves exactly the right rows in the test backend,
 * even when requests break off halfway. `openWork` stores a weekly task with one assigned date and
 * loads it as an item, which the tests then pass to `closeWork` or `handOver`. `client.fail` makes
 * a request fail without effect, while `client.loseResponse` lets the server act but hides its
 * answer, so the code under test can't know the outcome. A test then tries again by a second call,
 * by the action of a toast, or by opening the next page, and compares the stored rows. One test
 * covers the tasks of a case, which wait for each other.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { afterThisTest } from '../../../../test/cleanup'
import { openClient } from '../../../../test/client'
import { until } from '../../../../test/person'
import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { toasts } from '@/kit/messages/toast'
import type { Occurrence } from '../../plan/occurrence'
import { closeCaseTask } from '../cases/close-case-task'
import { handOver } from '../handover/hand-over'
import { notesStored } from '../items/notes'
import { readSurroundings } from '../items/surroundings'
import { toTaskItem, type TaskItem } from '../items/task-item'
import type { CaseItem } from '../items/work-lists'
import { closeWork, closingHosts } from './closing'
import type { Definition } from './definition'
import { hasNextDate } from './post-next'
import { leftUnfinished } from './unfinished'

// Empties the shared list in place. Several tests take the first toast that has an action, and
// would otherwise run one left by an earlier test.
beforeEach(() => void toasts.splice(0))

/** Inserts a weekly task of the user that was due on a Monday, and loads it as an item. */
async function openWork(fields: object = {}) {
  // `fields` overrides columns of the assigned row only, not of the plan in `chcklist_tasks`. A
  // test that needs a different plan has to change that as well.
  const client = await openClient('/welcome', { as: 'manager' })
  const { backend } = client
  // Rows hold numeric ids, and the tests compare them with `!==`, so the text from the session is
  // converted first.
  const me = Number(session.text('USER_ID'))
  const checklist = backend.insert('chcklistmasters', { name: 'Rounds', templatename: 'process' })
  // The plan from which later dates are derived. Day 2 goes with Monday 2026-12-07, so the next
  // weekly date is 2026-12-14.
  const task = backend.insert('chcklist_tasks', {
    checklist_id: checklist.id,
    name: 'Walk through the hall',
    frequency: 'Weekly',
    start_time: ['09:00:00'],
    end_time: ['10:00:00'],
    day_of_the_week: [2],
    assignes: [me],
    active: true,
  })
  // The single date that is open at the start. It ends at 10:00, and closing it after that counts
  // as late.
  const { id } = backend.insert('assigned_tasks', {
    users_id: me,
    checklist_tasks_id: task.id,
    frequency: 'Weekly',
    start_date: '2026-12-07',
    start_time: '09:00:00',
    end_time: '10:00:00',
    day_of_the_week: 2,
    status: 'assigned',
    ...fields,
  })
  // Reads the work back through the server, so that the item has the shape that the lists really
  // receive. This is also one request for `noDate`, which tests that count such requests must
  // allow for.
  const read = await $tenant.get<{ data: Occurrence[] }>(`tasks_assigned/${me}/show/noDate`, {
    params: { entity_id: 1 },
  })
  const item = toTaskItem(
    read.data.data.find((row) => row.id === id)!,
    0,
  )
  // Reads the backend anew on every call and leaves out work of other tasks. The date that was
  // closed comes first and dates created later follow, which is why tests rely on `rows()[0]` and
  // `rows()[1]`.
  const rows = () => backend.rows('assigned_tasks').filter((row) => row.checklist_tasks_id === task.id)
  return { client, item, rows, me, task, around: await readSurroundings() }
}

test('creates the next date once after work is closed, even if responses are lost', async () => {
  const { client, item, rows, around } = await openWork()
  const ended: unknown[] = []
  // Both requests take effect on the server, but their answers never arrive. Simply sending them
  // again would create a second date or a second alert.
  client.loseResponse('POST', 'tapi/assigned_tasks')
  client.loseResponse('POST', 'tapi/esclationtriggerbulk')
  const isDone = await closeWork({ item, status: 'completed', answers: [] }, closingHosts.landing, around, {
    ended: (next) => ended.push(next?.start_date),
  })
  // The chain has stopped before its last step, so `ended` has not run, yet the next date is
  // already stored.
  expect(isDone).toBe(false)
  expect(rows().map(({ status, start_date }) => [status, start_date])).toEqual([
    ['completed', '2026-12-07'],
    ['assigned', '2026-12-14'],
  ])
  expect(rows()[0]).toMatchObject({ delayed: true, without_slab: 0 })

  // Resumes the chain at the step that failed. A single retry is enough to reach the end here,
  // although two responses were lost.
  toasts.find(({ action }) => action)!.action!.run()
  await until(() => ended.length > 0, 'the end')
  expect(ended).toEqual(['2026-12-14'])
  expect(rows()).toHaveLength(2)
  // Shows that the retry did not begin again with the first step, which would have saved the
  // closing twice.
  expect(client.sent('PUT', `tapi/assigned_tasks/${item.id}`)).toHaveLength(1)
  const alerts = client.backend
    .rows('esclationtrigger')
    .filter(({ active, task_id }) => active && task_id === item.task_id)
  // Before escalations are sent a second time, `closeWork` clears those of the earlier try.
  // Without that, two active alerts could remain for one date.
  expect(alerts).toHaveLength(1)
})

test('saves the time of the first attempt if the connection fails, and sends the email in the background', async () => {
  const { client, item, rows, around } = await openWork()
  // Fakes only the date. Real timers keep running, so that waiting with `until` still works. At
  // 09:50 the work is on time, because it ends at 10:00.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-12-07T09:50:00') })
  afterThisTest(() => void vi.useRealTimers())
  // Each call gets a fresh copy, because `closeWork` writes the new status to the item it is
  // given.
  const close = () =>
    closeWork({ item: { ...item }, status: 'completed', answers: [] }, closingHosts.landing, around, {})
  client.fail('PUT', `tapi/assigned_tasks/${item.id}`)
  expect(await close()).toBe(false)
  // By now the work would be late. `closeWork` still uses 09:50, because `firstAttempt` keeps the
  // time under the address and status, and both are the same in this second call.
  vi.setSystemTime(new Date('2026-12-07T11:30:00'))
  // The email has a chain of its own that `closeWork` does not wait for, so its failure does not
  // change the result `true`.
  client.fail('GET', 'tapi/assigned_tasks_get/mail/send')
  expect(await close()).toBe(true)
  // `delayed` is stored as `false` rather than left out, because the task is weekly. For other
  // tasks that don't take the whole day, it is only saved when the work is late.
  expect(rows()[0]).toMatchObject({
    completion_date: '2026-12-07 09:50:00',
    delayed: false,
    without_slab: 100,
  })
  expect(client.sent('POST', 'tapi/esclationtriggerbulk')).toHaveLength(1)

  // Counted before the retry, so that the test waits for one more email and not for any that were
  // there before.
  const { length } = client.backend.rows('mails')
  await until(() => toasts.some(({ action }) => action), 'the offer to send the email again')
  expect(toasts[0]!.message).toContain('is closed, but the email about it was not sent.')
  toasts[0]!.action!.run()
  await until(() => client.backend.rows('mails').length > length, 'the email')
})

test('closes work and creates its next date only once, even from two devices', async () => {
  const { item, rows, around } = await openWork()
  const close = () =>
    closeWork({ item: { ...item }, status: 'completed', answers: [] }, closingHosts.landing, around, {})
  expect(await close()).toBe(true)
  // The copy still says that the work is open, as on a second device with an outdated list. Only
  // the look at the server reveals that it was closed.
  expect(await close()).toBe(false)
  expect(toasts[0]!.message).toBe('Walk through the hall was not closed. It has already been closed.')
  expect(rows()).toHaveLength(2)
})

test('searches all work ever assigned only if the task is missing from the recent list', async () => {
  const { client, item, me, around } = await openWork()
  const close = () =>
    closeWork({ item: { ...item }, status: 'completed', answers: [] }, closingHosts.landing, around, {})
  const readsOf = (from: string) => client.sent('GET', `tapi/tasks_assigned/${me}/show/${from}`).length
  // Taken after `openWork`, which has already read this list itself.
  const before = readsOf('noDate')
  expect(await close()).toBe(true)
  expect(readsOf('noDate')).toBe(before)

  // With the recent list refused, the closed work can only be recognised through the search of
  // everything.
  client.fail('GET', `tapi/tasks_assigned/${me}/show/${item.start_date}`, 404)
  expect(await close()).toBe(false)
  expect(toasts[0]!.message).toBe('Walk through the hall was not closed. It has already been closed.')
})

test('does not recreate a planned date that was completed early', async () => {
  // The second date is far in the future, so it is still to come whenever the test runs, and
  // completing it counts as early.
  const [frequency, start_date] = ['Custom Date', ['2026-12-07', '2087-03-03']]
  const { client, item, rows, task, around } = await openWork({ frequency, day_of_the_week: null })
  const times = { start_time: ['09:00:00', '09:00:00'], end_time: ['10:00:00', '10:00:00'] }
  await $tenant.put(`chcklist_tasks/${task.id}`, { chcklist_tasks: { frequency, start_date, ...times } })
  // Leaves out the id, so that the inserted copy becomes a row of its own.
  const { id: _, ...own } = rows()[0]!
  const later = { start_date: start_date[1], actual_start_date: start_date[1], status: 'completed' }
  client.backend.insert('assigned_tasks', { ...own, ...later })
  await closeWork({ item, status: 'completed', answers: [] }, closingHosts.landing, around, {})
  // A third row would mean that 2087-03-03 had been created again although it was already
  // completed.
  expect(rows().map(({ status }) => status)).toEqual(['completed', 'completed'])
})

test('does not recreate a date that was closed early if the task has continued since', async () => {
  const { client, item, rows, task, around } = await openWork()
  const { id: _, ...own } = rows()[0]!
  // The date planned for 14 December was moved to the 15th and then abandoned. Its planned day is
  // only found in `actual_start_date`, so a comparison of `start_date` alone would take the 14th
  // for free.
  const moved = { start_date: '2026-12-15', actual_start_date: '2026-12-14' }
  client.backend.insert('assigned_tasks', { ...own, ...moved, status: 'abandoned' })
  // The copy keeps the status `assigned`, so the task already continues on 21 December.
  client.backend.insert('assigned_tasks', { ...own, start_date: '2026-12-21' })
  const ended: unknown[] = []
  await closeWork({ item, status: 'completed', answers: [] }, closingHosts.landing, around, {
    ended: (next) => ended.push(next?.start_date),
  })
  expect(rows().map(({ status }) => status)).toEqual(['completed', 'abandoned', 'assigned'])
  // `ended` receives the date that exists already, although nothing was created by this closing.
  expect(ended).toEqual(['2026-12-21'])
  const alerts = client.backend
    .rows('esclationtrigger')
    .filter((row) => row.active && row.task_id === task.id)
  // The alerts belong to the existing date as well. Compared as a set, because one date may have
  // several alerts.
  expect(new Set(alerts.map(({ start_date }) => start_date))).toEqual(new Set(['2026-12-21']))
})

test('creates each next date once for someone who also does the task for a colleague', async () => {
  const { client, item, rows, me, around } = await openWork()
  const { id: _, ...own } = rows()[0]!
  // The same day a second time for the same user, now as work taken over from someone else.
  client.backend.insert('assigned_tasks', { ...own, status: 'reassigned', switch_task_flags: 0 })
  const second = toTaskItem(rows()[1] as unknown as Occurrence, 1)
  // Closes one after the other, so that the second closing can find the next date that the first
  // has created.
  for (const one of [item, second])
    await closeWork({ item: one, status: 'completed', answers: [] }, closingHosts.landing, around, {})
  expect(rows().map(({ users_id, start_date }) => [users_id, start_date])).toEqual([
    [me, '2026-12-07'],
    [me, '2026-12-07'],
    [me, '2026-12-14'],
  ])
})

test('closes and hands over work even if its latest state cannot be loaded', async () => {
  const { client, item, rows, me, around } = await openWork()
  // Refuses both the list from the day of the work and the full list, so that no look at the
  // latest state can succeed. It takes the item because the next date is in a list with a
  // different start.
  const refuseLooks = ({ start_date }: TaskItem) =>
    [start_date, 'noDate'].forEach((from) =>
      client.fail('GET', `tapi/tasks_assigned/${me}/show/${from}`, 404),
    )
  refuseLooks(item)
  await closeWork({ item, status: 'completed', answers: [] }, closingHosts.landing, around, {})
  expect(rows().map(({ status }) => status)).toEqual(['completed', 'assigned'])

  const next = toTaskItem(rows()[1] as unknown as Occurrence, 0)
  const to = client.backend.rows('users').find(({ id }) => id !== me)!.id
  refuseLooks(next)
  await handOver(
    next,
    () => ({ to, departments: [], mode: 'transfertask' }),
    around.daysOff,
    () => {},
  )()
  // A transfer changes the row itself: the same second row now belongs to the other person.
  expect(rows()[1]).toMatchObject({ status: 'reassigned', users_id: to })
})

test('closes work with a different status after a lost response, and still creates its next date', async () => {
  const { client, item, rows, around } = await openWork()
  const close = (status: 'completed' | 'abandoned') =>
    closeWork({ item: { ...item }, status, answers: [] }, closingHosts.landing, around, {})
  // The server now has the work as completed, but the user is told that closing failed and may
  // choose differently.
  client.loseResponse('PUT', `tapi/assigned_tasks/${item.id}`)
  expect(await close('completed')).toBe(false)
  // Unlike work closed on another device, this may be closed again, since the user's own first
  // answer never arrived. The later choice replaces the stored status.
  expect(await close('abandoned')).toBe(true)
  expect(rows().map(({ status }) => status)).toEqual(['abandoned', 'assigned'])
})

test.each(['closed', 'handed over'])(
  'creates the next date on the next page if the response was lost when work was %s',
  async (what) => {
    const { client, item, rows, me, around } = await openWork()
    const to = client.backend.rows('users').find(({ id }) => id !== me)!.id
    client.loseResponse('PUT', `tapi/assigned_tasks/${item.id}`)
    if (what === 'closed') {
      await closeWork({ item, status: 'completed', answers: [] }, closingHosts.landing, around, {})
      expect(toasts[0]!.message).toContain('may already be closed, but has no next date yet.')
    } else
      await handOver(
        item,
        () => ({ to, departments: [], mode: 'only_one' }),
        around.daysOff,
        () => {},
      )()
    // The chain stopped after its first request, so the next date is still to be created by the
    // next page.
    expect(rows()).toHaveLength(1)

    // `performance.timeOrigin` is the moment at which a page was started. A different value makes
    // the code take what follows for a new page.
    const page = vi.spyOn(performance, 'timeOrigin', 'get').mockReturnValue(1)
    afterThisTest(() => page.mockRestore())
    // The server may answer 404 because the user has no other work.
    if (what !== 'closed') client.fail('GET', `tapi/tasks_assigned/${me}/show/2026-12-07`, 404)
    await client.goTo('/show_list')
    await client.see(`Walk through the hall was ${what}. Next date: 14-12-2026, 09:00.`)
    // After a single hand-over, the row belongs to the other person, but the next date returns to
    // the user.
    expect(rows().map(({ users_id, start_date }) => [users_id, start_date])).toEqual([
      [what === 'closed' ? me : to, '2026-12-07'],
      [me, '2026-12-14'],
    ])
    expect(leftUnfinished()).toEqual([])
  },
)

test.each(['on the next attempt', 'on the next page'])(
  'creates no next date %s if the task of a subtask has been deleted since',
  async (when) => {
    const { client, item, rows, task, around } = await openWork()
    const { id: _, ...plan } = client.backend.row('chcklist_tasks', { id: task.id })
    const subtask = client.backend.insert('chcklist_subtasks', { ...plan, checklist_tasks_id: task.id })
    const fields = { checklist_subtasks_id: subtask.id }
    await $tenant.put(`assigned_tasks/${item.id}`, { assigned__tasks: fields })
    // The closing itself is saved, and only the creation of the next date fails. That leaves the
    // work noted as unfinished.
    client.fail('POST', 'tapi/assigned_tasks')
    // The item still says that task and subtask are active, as when the list was loaded. The task
    // is deleted only after the first attempt.
    const opened = { ...item, subtask_id: subtask.id, task_active: true, subtask_active: true }
    await closeWork({ item: opened, status: 'completed', answers: [] }, closingHosts.landing, around, {})
    await $tenant.put(`chcklist_tasks/${task.id}`, { chcklist_tasks: { active: false } })

    const page = vi.spyOn(performance, 'timeOrigin', 'get').mockReturnValue(1)
    afterThisTest(() => page.mockRestore())
    expect(leftUnfinished()).toHaveLength(1)
    // A new page starts from the stored note, while the toast resumes the running chain, which
    // looks at the work again before its second try.
    if (when === 'on the next page') await client.goTo('/show_list')
    else toasts.find(({ action }) => action)!.action!.run()
    // Polls because neither way lets the test wait for the end. The note must go even though no
    // date was created, or every later page would try again.
    await expect.poll(leftUnfinished).toEqual([])
    expect(rows().map(({ status }) => status)).toEqual(['completed'])
  },
)

test('recognises a hand-over with a lost response on the next attempt, and creates the next date', async () => {
  const { client, item, rows, me, around } = await openWork()
  const [first, second] = client.backend.rows('users').filter(({ id }) => id !== me)
  const hand = (to: number) => {
    const choice = { to, departments: [], mode: 'only_one' as const }
    return handOver(
      { ...item },
      () => choice,
      around.daysOff,
      () => {},
    )()
  }
  client.loseResponse('PUT', `tapi/assigned_tasks/${item.id}`)
  expect(await hand(first!.id)).toBe(false)
  // The first hand-over did reach the server, so this attempt does not send the work on to the
  // second person. It only adds the next date that was still to be created.
  expect(await hand(second!.id)).toBe(true)
  expect(rows().map(({ users_id }) => users_id)).toEqual([first!.id, me])
})

test('can still continue a hand-over with a lost response after an attempt to close the work', async () => {
  const { client, item, rows, me, around } = await openWork()
  const other = client.backend.rows('users').find(({ id }) => id !== me)!.id
  const choice = { to: other, departments: [], mode: 'only_one' as const }
  client.loseResponse('PUT', `tapi/assigned_tasks/${item.id}`)
  await handOver(
    { ...item },
    () => choice,
    around.daysOff,
    () => {},
  )()
  // The work belongs to someone else by now, so closing is refused. The offer to continue the
  // hand-over must survive this.
  expect(await closeWork({ item, status: 'completed', answers: [] }, closingHosts.landing, around, {})).toBe(
    false,
  )
  toasts.find(({ action }) => action)!.action!.run()
  await until(() => rows().length > 1, 'the next date')
  expect(rows().map(({ users_id, status }) => [users_id, status])).toEqual([
    [other, 'reassigned'],
    [me, 'assigned'],
  ])
})

test('creates the next date of the previous holder after a single hand-over, but not after a transfer', async () => {
  const { client, item, rows, me, task, around } = await openWork()
  const [other] = client.backend.rows('users').filter(({ id }) => id !== me)
  const hand = (to: number) =>
    handOver(
      item,
      () => ({ to, departments: [], mode: 'only_one' }),
      around.daysOff,
      () => {},
    )()
  client.loseResponse('PUT', `tapi/assigned_tasks/${item.id}`)
  expect(await hand(other!.id)).toBe(false)
  toasts[0]!.action!.run()
  await until(() => rows().length > 1, 'the next date')
  // The flag marks only the row that was handed over once. The user's own next date must not
  // inherit it.
  expect(rows().map(({ users_id, switch_task_flags }) => [users_id, switch_task_flags ?? null])).toEqual([
    [other!.id, 1],
    [me, null],
  ])

  const next = toTaskItem(rows()[1] as unknown as Occurrence, 0)
  const transfer = () => ({ to: other!.id, departments: [3], mode: 'transfertask' as const })
  const about = { task_id: task.id, user_id: me, reporting_id: 1 }
  // An alert about the user that is not tied to a date, to show that a transfer also turns off
  // alerts like this one.
  const alert = client.backend.insert('esclationtrigger', about)
  await handOver(next, transfer, around.daysOff, () => {})()
  expect(client.backend.row('esclationtrigger', { id: alert.id }).active).toBe(false)
  // No third row: after a transfer, the user gets no further date, and the plan names the new
  // person and department instead.
  expect(rows()).toHaveLength(2)
  const changed = client.backend.rows('chcklist_tasks').find(({ id }) => id === task.id)
  expect(changed).toMatchObject({ assignes: [other!.id], department_list: [3] })
})

test('alerts the heads of the new holder, and those of the previous one about their next date', async () => {
  // A Monday far ahead, so that alerts for this date and for the next one, 9 December 2030, are
  // both still to come.
  const { client, item, me, task, around } = await openWork({ start_date: '2030-12-02' })
  const { id: to } = client.backend.row('users', { email: 'imran@acme.co' })
  await handOver(
    item,
    () => ({ to, departments: [], mode: 'only_one' }),
    around.daysOff,
    () => {},
  )()
  const alerts = () =>
    client.backend
      .rows('esclationtrigger')
      .filter(({ active, task_id }) => active && task_id === task.id)
      .map(({ user_id, start_date }) => `${String(user_id)} ${String(start_date)}`)
  await expect.poll(() => new Set(alerts())).toEqual(new Set([`${to} 2030-12-02`, `${me} 2030-12-09`]))
})

test('hands work over with the comment and the files that its holder has added', async () => {
  const { client, item, rows, me, around } = await openWork()
  const to = client.backend.rows('users').find(({ id }) => id !== me)!.id
  // Marks the present notes as saved before new ones are added, so that the comment and the file
  // count as changes that are not stored yet.
  notesStored(item)
  const notes = { remarks: 'Only hall 2 is left', file_details: [{ file: 'hall.jpg' }] }
  Object.assign(item, notes)
  await handOver(
    item,
    () => ({ to, departments: [], mode: 'only_one' }),
    around.daysOff,
    () => {},
  )()
  expect(rows()[0]).toMatchObject({ users_id: to, ...notes })
  // The notes belong to the work that was handed over and must not be copied to the next date.
  expect(rows()[1]!.remarks ?? null).toBeNull()
})

test('hands work over to the person chosen last if the first attempt failed', async () => {
  const { client, item, rows, me, around } = await openWork()
  const [first, second] = client.backend.rows('users').filter(({ id }) => id !== me)
  let to = first!.id
  // A function, so that the retry reads `to` again. A fixed object would send the work to the
  // first person.
  const choice = () => ({ to, departments: [], mode: 'transfertask' as const })
  client.fail('PUT', `tapi/assigned_tasks/${item.id}`)
  expect(await handOver(item, choice, around.daysOff, () => {})()).toBe(false)
  to = second!.id
  toasts[0]!.action!.run()
  await until(() => rows()[0]!.users_id !== me, 'the hand-over')
  expect(rows()[0]!.users_id).toBe(second!.id)
})

test('creates no next date for a subtask if its task is deleted while the list is open', async () => {
  const { client, item, rows, task, around } = await openWork()
  const { id: _, ...plan } = client.backend.row('chcklist_tasks', { id: task.id })
  const subtask = client.backend.insert('chcklist_subtasks', { ...plan, checklist_tasks_id: task.id })
  const fields = { checklist_subtasks_id: subtask.id }
  await $tenant.put(`assigned_tasks/${item.id}`, { assigned__tasks: fields })
  // The item was loaded before this, so its own fields still describe the task as active. Closing
  // has to learn of the deletion from the server.
  await $tenant.put(`chcklist_tasks/${task.id}`, { chcklist_tasks: { active: false } })
  const opened = { ...item, subtask_id: subtask.id, subtask_active: true }
  await closeWork({ item: opened, status: 'completed', answers: [] }, closingHosts.landing, around, {})
  expect(rows().map(({ status }) => status)).toEqual(['completed'])
})

test('moves the tasks that waited for a late task of a case by its delay, each only once', async () => {
  const client = await openClient('/welcome', { as: 'manager' })
  const { backend } = client
  const me = Number(session.text('USER_ID'))
  const { id: case_instance_id } = backend.insert('case_instance', { checklist_id: 2, status: 'Just Added' })
  // Adds a task to the plan and its row in this case. `dependent_on` refers to the id in the plan,
  // so `task` is needed for dependencies and alerts, and `id` for the row with the due date.
  const addTask = (name: string, dependent_on: number | null, expected_date: string) => {
    const task = backend.insert('chcklist_tasks', { checklist_id: 2, name, dependent_on, active: true })
    const due = { expected_date, expected_time: '09:00:00', status: 'assigned', assignes: [me] }
    const part = { case_instance_id, checklist_case_id: 2, checklist_tasks_id: task.id }
    return { task: task.id, id: backend.insert('casebased_tasks', { ...due, ...part }).id }
  }
  const order = addTask('Order parts', null, '2026-12-01')
  const install = addTask('Install', order.task, '2026-12-02')
  // Waits for the first task only through "Install", so it has to be found in a second round.
  // Within this test, the name `test` stands for this task, not for the function of Vitest.
  const test = addTask('Test', install.task, '2026-12-03')
  const paint = addTask('Paint', null, '2026-12-02')
  // The first task was due on 1 December at 09:00, so it is 2 days, 2 hours and 30 minutes late,
  // or 3030 minutes. The 40 seconds are dropped.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-12-03T11:30:40') })
  afterThisTest(() => void vi.useRealTimers())

  const params = { user_id: me, entity_id: 1 }
  const list = await $tenant.get<{ data: CaseItem[] }>('/get_casebased_for_showlist', { params })
  const item = list.data.data.find(({ id }) => id === order.id)!
  // "Install" has been moved by the time this request fails, so the retry meets one task that is
  // done and one that is not.
  client.fail('PUT', `tapi/casebased_tasks/${test.id}`)
  let isDone = false
  expect(await closeCaseTask(item, [], { ended: () => (isDone = true) })).toBe(false)
  toasts.find(({ action }) => action)!.action!.run()
  await until(() => isDone, 'the end')
  const due = ({ id }: { id: number }) => {
    const { expected_date, expected_time } = backend.row('casebased_tasks', { id })
    return [expected_date, expected_time].join(' ')
  }
  // "Install" goes from 2 December, 09:00 to 4 December, 11:30. On the retry, its date matches the
  // result of the move, so it is not sent again. A second move would give 6 December, 14:00.
  // "Paint" waits for nothing and stays.
  expect([install, test, paint].map(due)).toEqual([
    '2026-12-04 11:30:00',
    '2026-12-05 11:30:00',
    '2026-12-02 09:00:00',
  ])
  const alerted = () =>
    backend
      .rows('esclationtrigger')
      .filter((row) => row.active && row.case_instance_id === case_instance_id)
      .map(({ task_id }) => task_id)
  // "Install" is alerted too, although the retry did not move it, because `moveNextTasks` also
  // returns tasks that already have the new date.
  await expect.poll(() => new Set(alerted())).toEqual(new Set([install.task, test.task]))
})

test('expects a next date while the task is active, whatever the format of that field', async () => {
  const { item, task, around } = await openWork()
  const comesBack = (active: unknown) =>
    hasNextDate(item, { ...task, active } as unknown as Definition, around.daysOff)
  // The text `'false'` is truthy in JavaScript, so a plain check of the field would wrongly expect
  // a next date.
  expect([true, 'true', 1, 'false', 0].map(comesBack)).toEqual([true, true, true, false, false])

  // A subtask stays active when its task is deleted, but ends with it.
  Object.assign(item, { subtask_id: 1, task_active: 0 })
  expect(comesBack(true)).toBe(false)
})
