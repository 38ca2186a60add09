/*
 * Saves assignments with assignmentSteps against a test backend, then reads its tables to see who
 * was given which dates. `open` prepares a task for two people and returns `save` and `openDates`,
 * which share one backend, so a second save meets the rows that the first one left. Tests that
 * need other kinds, plans or failures build their steps themselves. Dates in 2087 lie ahead,
 * whereas those of January 2026 have passed.
 */
import { expect, test } from 'vitest'
import { createBackend } from '../../../backend/backend'
import { openClient } from '../../../test/client'
import { $tenant } from '@/frame/requests/http'
import { reportingLine } from '@/late-work/escalation/escalation-rows'
import { resumable } from '@/kit/requests/chain'
import { assignmentKinds } from './assignment-kinds'
import { noDaysOff } from './days-off'
import { assignmentSteps } from './run-assignment'

/** Inserts a task on fixed dates for Imran and Farah. `had` is Imran's earlier work, `added` new dates. */
async function open(start_date: string[], had: [date: string, status: string][], added: string[] = []) {
  const { backend } = await openClient('/my_profile', { backend: createBackend({ withProposals: false }) })
  const idOf = (name: string) => backend.rows('users').find((row) => String(row.name).startsWith(name))!.id
  const [imran, farah] = [idOf('Imran'), idOf('Farah')]
  const plan = {
    frequency: 'Custom Date' as const,
    start_date,
    start_time: start_date.map(() => '09:00'),
    end_time: start_date.map(() => '10:00'),
  }
  // The former plan lacks the added dates but keeps all times, which does not matter because
  // addedDates compares only `start_date`.
  const former = { ...plan, start_date: start_date.filter((date) => !added.includes(date)) }
  const people = [imran, farah]
  const { id } = backend.insert('chcklist_tasks', {
    checklist_id: 1,
    name: 'Audit',
    ...plan,
    assignes: people,
  })
  // All earlier work is Imran's, so Farah starts without a row.
  for (const [date, status] of had) {
    backend.insert('assigned_tasks', {
      users_id: imran,
      checklist_tasks_id: id,
      entity_id: 1,
      status,
      frequency: 'Custom Date',
      start_date: date,
      actual_start_date: date,
      start_time: '09:00:00',
      completion_date: status === 'assigned' ? null : `${date} 09:30:00`,
    })
  }
  // `before` defaults to the `people` of this call, not to those of the task above. No one counts
  // as newly added unless a test passes other former assignees.
  const save = async (people: number[], before = people) => {
    const steps = assignmentSteps({
      kind: assignmentKinds.task,
      assignments: () => [
        { work: { checklist: 1, task: id }, plan, former: { ...former, assignes: before }, people },
      ],
      after: 'Saved',
      // Without days off, no date moves, so the expected dates are exactly those of the plan.
      known: () => ({ line: reportingLine([]), daysOff: noDaysOff }),
    })
    expect(await resumable(steps).run()).toBeNull()
  }
  // Each open row gives one date, so work that is given twice shows as a repeated date. Rows come
  // in the order of insertion: a date that is given later stands last, even if it is earlier.
  const openDates = (user: number) =>
    backend
      .rows('assigned_tasks')
      .filter((row) => row.checklist_tasks_id === id && row.users_id === user && row.status === 'assigned')
      .map((row) => row.actual_start_date)
  return { imran, farah, save, openDates }
}

test.each([
  ['has done the earlier dates', [['2087-01-10', 'completed']]],
  ['has taken it over from a colleague', []],
] as [string, [string, string][]][])(
  'assigns a new date once to a person with later work who %s',
  async (_, done) => {
    // Imran's open work is on 2087-03-10, so missingTimes considers only the dates before it. It
    // returns 2087-02-10, which is in `added`, but not 2087-01-10, even if he never had it. Farah
    // has no work and gets the first date.
    const dates = ['2087-01-10', '2087-02-10', '2087-03-10', '2087-04-10']
    const had: typeof done = [...done, ['2087-03-10', 'assigned']]
    const { imran, farah, save, openDates } = await open(dates, had, ['2087-02-10'])
    await save([imran, farah])
    await save([imran, farah])
    expect(openDates(imran)).toEqual(['2087-03-10', '2087-02-10'])
    expect(openDates(farah)).toEqual(['2087-01-10'])
  },
)

test('gives earlier dates to a person with later work who is assigned again', async () => {
  const { imran, farah, save, openDates } = await open(
    ['2087-01-10', '2087-02-10', '2087-03-10'],
    [
      ['2087-01-10', 'completed'],
      ['2087-03-10', 'assigned'],
    ],
  )
  // The dates of the plan are unchanged. 2087-02-10 is new to Imran only because the former
  // assignees do not include him.
  await save([farah, imran], [farah])
  expect(openDates(imran)).toEqual(['2087-03-10', '2087-02-10'])
})

test('assigns work once to someone who is listed twice', async () => {
  const { imran, save, openDates } = await open(['2087-01-10'], [])
  // giveWork makes rows for each candidate, so an id that came through twice would get the same
  // date twice.
  await save([imran, imran])
  expect(openDates(imran)).toEqual(['2087-01-10'])
})

test('gives a new assignee the date that is still open after all dates have passed', async () => {
  const { imran, farah, save, openDates } = await open(
    ['2026-01-05', '2026-01-06'],
    [['2026-01-06', 'assigned']],
  )
  // Nothing is left in the plan for Farah, so she gets the time that readOpenTime finds with
  // Imran: 2026-01-06, not the first date of the plan. Without his open row, the save would fail
  // with a message.
  await save([imran, farah])
  expect([openDates(imran), openDates(farah)]).toEqual([['2026-01-06'], ['2026-01-06']])
})

test('assigns work to both of two people with the same name, and again to one who was inactive', async () => {
  const { imran, farah, save, openDates } = await open(['2087-01-10'], [['2087-01-10', 'assigned']])
  const { data } = await $tenant.get<{ data: { name: string } }>(`users/${imran}`)
  // Work listed for a task carries names but no ids, so from here on Imran's open row could be
  // mistaken for Farah's.
  await $tenant.put(`users/${farah}`, { user: { name: data.data.name } })
  await save([farah])
  await save([farah, imran])
  expect([openDates(imran), openDates(farah)]).toEqual([['2087-01-10'], ['2087-01-10']])

  // Inactivating abandons his open row, and activating does not bring it back. missingTimes
  // ignores abandoned rows, so the next save gives him the same date again.
  await $tenant.put(`users/${imran}/false/true/inactivate`, {})
  await $tenant.put(`users/${imran}/activate`, {})
  expect(openDates(imran)).toEqual([])
  await save([farah, imran])
  expect([openDates(imran), openDates(farah)]).toEqual([['2087-01-10'], ['2087-01-10']])
})

test.each(['task', 'subtask'] as const)(
  'gives a %s also to someone who does it for a colleague this time',
  async (kind) => {
    const { backend } = await openClient('/my_profile', { backend: createBackend({ withProposals: false }) })
    const [imran, farah] = ['Imran Sheikh', 'Farah Khan'].map((name) => backend.row('users', { name }).id)
    const times = { start_time: ['09:00'], end_time: ['10:00'] }
    const plan = { frequency: 'Custom Date' as const, start_date: ['2087-01-10', '2087-01-20'], ...times }
    const task = backend.insert('chcklist_tasks', { checklist_id: 1, name: 'Audit' }).id
    const subtask =
      kind === 'subtask' ? backend.insert('chcklist_subtasks', { checklist_tasks_id: task }).id : undefined
    const work = { checklist_tasks_id: task, checklist_subtasks_id: subtask }
    const [covered] = plan.start_date
    // A row that is handed over for one time only counts as taken, but not as open work of his
    // own. Imran therefore gets the next date, 2087-01-20, while the covered date remains free for
    // Farah.
    backend.insert('assigned_tasks', {
      ...work,
      users_id: imran,
      status: 'reassigned',
      switch_task_flags: 1,
      start_date: covered,
      actual_start_date: covered,
      start_time: '09:00:00',
    })
    const steps = assignmentSteps({
      kind: assignmentKinds[kind],
      assignments: () => [{ work: { checklist: 1, task, subtask }, plan, people: [imran!, farah!] }],
      after: 'Saved',
      // Only Imran has a manager here, so the alerts checked below can only stem from his work.
      known: () => ({ line: reportingLine([{ id: imran!, reporting_to_id: farah! }]), daysOff: noDaysOff }),
    })
    expect(await resumable(steps).run()).toBeNull()
    const given = backend.rows('assigned_tasks').filter((row) => row.checklist_tasks_id === task)
    expect(given.map((row) => [row.users_id, row.start_date, row.status])).toEqual([
      [imran, '2087-01-10', 'reassigned'],
      [imran, '2087-01-20', 'assigned'],
      [farah, '2087-01-10', 'assigned'],
    ])
    // Managers are alerted if the new work is late, not that of the colleague.
    const alerts = backend.rows('esclationtrigger').filter((row) => row.task_id === task)
    expect(new Set(alerts.map((row) => row.start_date))).toEqual(new Set(['2087-01-20']))
  },
)

test('gives nothing to people who have left, whichever screen assigns the work', async () => {
  const { backend } = await openClient('/my_profile', { backend: createBackend({ withProposals: false }) })
  const { id: farah } = backend.row('users', { name: 'Farah Khan' })
  const { id: leaver } = backend.insert('users', { name: 'Old hand', active: false })
  // Days count from 1 for Sunday, so 2 is a Monday.
  const plan = {
    frequency: 'Weekly' as const,
    day_of_the_week: [2],
    start_time: ['09:00'],
    end_time: ['10:00'],
  }
  const people = [farah, leaver]
  for (const kind of Object.values(assignmentKinds)) {
    // The stored assignees include the leaver too, because the server may hand out work by itself
    // from the saved record. giveWork must then post the rows instead of asking it.
    const task = backend.insert('chcklist_tasks', { checklist_id: 1, ...plan, assignes: people }).id
    const subtask =
      kind.of === 'SubTask'
        ? backend.insert('chcklist_subtasks', { checklist_tasks_id: task, ...plan, assignes: people }).id
        : undefined
    const steps = assignmentSteps({
      kind,
      assignments: () => [{ work: { checklist: 1, task, subtask }, plan, people }],
      after: 'Saved',
      known: () => ({ line: reportingLine([]), daysOff: noDaysOff }),
    })
    expect(await resumable(steps).run()).toBeNull()
    for (const table of ['assigned_tasks', 'checklist_frequency'])
      for (const row of backend.rows(table).filter((row) => row.checklist_tasks_id === task))
        expect(row.users_id).toBe(farah)
    // The loop above also passes if there are no rows at all. This line proves that work was given
    // for this kind.
    expect(backend.rows('assigned_tasks').at(-1)).toMatchObject({ checklist_tasks_id: task })
  }
})

test('sends only the missing times of a subtask again, because saved ones cannot be deleted', async () => {
  const client = await openClient('/my_profile', { backend: createBackend({ withProposals: false }) })
  const { backend } = client
  const people = ['Imran Sheikh', 'Farah Khan'].map((name) => backend.row('users', { name }).id)
  const plan = { frequency: 'Daily' as const, start_time: ['09:00', '12:00', '15:00'] }
  const task = backend.insert('chcklist_tasks', { checklist_id: 1, name: 'Audit' }).id
  const subtask = backend.insert('chcklist_subtasks', {
    checklist_tasks_id: task,
    ...plan,
    assignes: people,
  }).id
  const steps = assignmentSteps({
    kind: assignmentKinds.subtaskList,
    assignments: () => [{ work: { checklist: 1, task, subtask }, plan, people }],
    after: 'Saved',
  })
  // Both runs must use this one object, so that the second continues where the first failed.
  const save = resumable(steps)
  client.fail('POST', 'tapi/checklist_frequency')
  expect(await save.run()).not.toBeNull()
  expect(await save.run()).toBeNull()
  // Two people with three times each need 6 rows. The seventh request is the repetition of the one
  // that failed.
  expect(client.sent('POST', 'tapi/checklist_frequency')).toHaveLength(7)
  expect(
    backend.rows('checklist_frequency').filter((row) => row.checklist_subtasks_id === subtask),
  ).toHaveLength(6)
})
