import { addDays, toDay, toMoment } from '../../engine/dates'
import type { Records } from '../../engine/records'
import type { Row } from '../../engine/table'
import { toIds } from '../../engine/values'
import { fullTime, startWork } from '../../mechanisms/tasks/first-work'
import { adder } from '../rows'

type Fields = Record<string, unknown>

/** Adds the work that results from the plans: due, late, still to come and done, with its scores. */
export function seedAssignedWork(records: Records) {
  // Past work is added first, because users who still have open work for a task get no more of it.
  for (const [name, days] of LAPSED) addPast(records, name, days)
  for (const [name, email, ...days] of DONE)
    for (const [index, day] of days.entries()) addDone(records, name, email, day, index % 3 === 2)

  // The samples must not depend on the time of day.
  const midnight = new Date(`${toDay(records.now)}T00:00:00`)
  for (const task of records.all('chcklist_tasks')) {
    const owner = { checklist_tasks_id: task.id, checklist_id: task.checklist_id }
    addSlots(records, task, owner)
    startWork(records, task, undefined, midnight)
    for (const subtask of records.where('chcklist_subtasks', { checklist_tasks_id: task.id })) {
      addSlots(records, subtask, { ...owner, checklist_subtasks_id: subtask.id })
      startWork(records, task, subtask, midnight)
    }
  }
  handOver(records, 'Clean the shaft pits', 'imran@acme.co')

  const band = { slab_flag: true, range_flag: true, range: '' }
  const ofChecklist = { ...band, product_flag: 'MIROVANE_CHCK', checklist_ids: [1] }
  const tickets = records.all('tickets').slice(0, 3)
  const ofTickets = { ...band, product_flag: 'MIROVANE_TKT', ticket_ids: tickets.map(({ id }) => id) }
  adder(records)('slab', [
    { ...ofChecklist, percentage: 100, from: 0, to: 0 },
    { ...ofChecklist, percentage: 60, from: 1, to: 2 },
    { ...ofChecklist, percentage: 0, from: 3, to: null },
    { ...ofTickets, percentage: 50, from: 1, to: 3 },
    { ...ofTickets, percentage: 0, from: 3, to: null },
  ])
}

/** Tasks that were not done, and how many days ago they were due. */
const LAPSED: [name: string, days: number][] = [
  ['Walk through the workshop', 30],
  ['Plan the routes', 2],
  ['Test the brakes', 1],
  ['Compare the bank statement', 1],
  ['Post the cash book', 30],
  ['Read the reports of the branches', 1],
]

/** Tasks that were done, by whom and how many days ago. One in three was late. */
const DONE: [name: string, email: string, ...days: number[]][] = [
  ['Check the machine rooms', 'imran', 3, 4, 5, 12, 40],
  ['Check the machine rooms', 'farah', 3, 6, 9, 45],
  ['Clean the shaft pits', 'farah', 8, 15, 22, 50],
  ['Walk through the workshop', 'vikram', 4, 5, 6, 35],
  ['Remind those who owe us', 'meera', 7, 14, 21, 49],
]

function addDone(records: Records, name: string, email: string, days: number, late: boolean) {
  const [user] = records.where('users', { email: `${email}@acme.co` })
  const row = addPast(records, name, days)
  if (!row || !user) return
  const due = new Date(`${String(row.start_date)}T${String(row.end_time)}`)
  const time_taken_to_close = late ? 0.5 : -0.125
  const closed = new Date(due.getTime() + time_taken_to_close * DAY)
  records.update('assigned_tasks', row.id, {
    users_id: user.id,
    status: 'completed',
    delayed: late,
    remarks: late ? 'The key was missing' : 'All in order',
    completion_date: toMoment(closed),
    time_taken_to_close,
    without_slab: late ? 0 : 100,
    with_slab: late ? 60 : 100,
    slab_flag: true,
    file_details: late ? [PHOTO] : [],
  })
}

const DAY = 24 * 60 * 60 * 1000

/** A picture of a box on a floor. */
const PHOTO = {
  file_name: 'motor.png',
  content_binary:
    'data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAADAAAAAkCAMAAAD4m0k4AAAACVBMVEXW5PeapbEdX9E7wGF5AAAAKElEQVR42mNgGAWjgCaACQsY1TCqgTgNjCgAmwZUFYNfA2EwqoEmGgCrywRxm2GUPAAAAABJRU5ErkJggg==',
  data: {},
}

/** Hands a task over to a colleague, but only this time. */
function handOver(records: Records, name: string, email: string) {
  const [task] = records.where('chcklist_tasks', { name })
  const [colleague] = records.where('users', { email })
  const [work] = records.where('assigned_tasks', { checklist_tasks_id: task?.id, status: 'assigned' })
  if (!task || !colleague || !work) return
  records.insert('assigned_tasks', {
    ...work,
    id: undefined,
    start_date: toDay(records.now),
    users_id: colleague.id,
    status: 'reassigned',
    switch_task_flags: 1,
  })
  records.insert('reassigned_tasks', {
    // In this table, the ids of task and checklist are swapped.
    checklist_tasks_id: task.checklist_id,
    checklist_id: task.id,
    checklist_subtasks_id: 0,
    assign_from: work.users_id,
    assign_to: colleague.id,
  })
}

/** Adds work for the latest day on which the task was due, at least this many days ago. */
function addPast(records: Records, name: string, days: number): Row | undefined {
  const task = records.where('chcklist_tasks', { name })[0]
  if (!task) return undefined
  const { frequency, occurance } = task
  const [weekdays, monthdays] = [toIds(task.day_of_the_week), toIds(task.day_of_the_month)]
  const isDue = (date: Date) =>
    date.getDay() > 0 &&
    (!weekdays.length || weekdays.includes(date.getDay() + 1)) &&
    (!monthdays.length || monthdays.includes(date.getDate()))
  let date = addDays(records.now, -days)
  while (!isDue(date)) date = addDays(date, -1)
  const day = toDay(date)
  const [start_time, end_time] = [task.start_time, task.end_time].map((times) => fullTime(list(times)[0]))
  return records.insert('assigned_tasks', {
    checklist_tasks_id: task.id,
    users_id: toIds(task.assignes)[0],
    status: 'assigned',
    tbl_kpi_additions_id: toIds(task.tbl_kpi_additions_id)[0] ?? null,
    frequency,
    occurance,
    start_date: day,
    start_time,
    end_time,
    ...(weekdays.length ? { day_of_the_week: date.getDay() + 1, actual_start_date: day } : {}),
    ...(monthdays.length ? { day_of_the_month: date.getDate(), actual_monthyear: day.slice(0, 7) } : {}),
  })
}

/** Adds the times of a plan, with separate rows for each person. */
function addSlots(records: Records, work: Row, owner: Fields) {
  const { frequency, occurance } = work
  if (!frequency) return
  const [starts, ends, dates] = [work.start_time, work.end_time, work.start_date].map(list)
  const days = (field: string) =>
    list(work[field]).map((day) => ({ [field]: day, start_time: starts?.[0], end_time: ends?.[0] }))
  const times = () =>
    (starts ?? []).map((start_time, place) => ({
      start_time,
      end_time: ends?.[place],
      start_date: dates?.[place],
      end_date: dates?.[place],
    }))
  const slots: Fields[] =
    frequency === 'Weekly'
      ? days('day_of_the_week')
      : frequency === 'Monthly'
        ? days('day_of_the_month')
        : times()
  for (const users_id of toIds(work.assignes)) {
    for (const slot of slots)
      records.insert('checklist_frequency', { users_id, frequency, occurance, ...slot, ...owner })
  }
}

const list = (value: unknown): unknown[] => [value ?? []].flat()
