import { dayjs, readTimeStamp, STORED_DATE, STORED_MOMENT } from '@/kit/values/dates'
import { fullTime } from '@/kit/values/time-of-day'
import { classOfTask, listOfCaseTask, listOfTicket, type DueList } from '../due-class'
import type { CaseItem, TicketItem, WorkItem } from '../items/work-lists'
import type { TaskItem } from '../items/task-item'

/** The choices for how many days of upcoming tasks are shown. */
export const DAY_FILTERS = ['7', '14', '30+', '60+', '90+', '120+', '365+'] as const
export type DayFilter = (typeof DAY_FILTERS)[number] | '30'

const TASK_LISTS: Partial<Record<string, DueList>> = {
  'Today Task': 'Today',
  'Delay Task': 'Delay',
  'Upcoming Task': 'Upcoming',
}

interface Work {
  tasks: readonly TaskItem[]
  cases: readonly CaseItem[]
  tickets: readonly TicketItem[]
}

export type DayLists = Record<DueList, WorkItem[]>

const moment = (date: unknown, time: unknown) => `${date ?? '9999'} ${time ?? ''}`

/** Returns the due time shown on an item's card, as text that can be compared. */
function dueOf(item: WorkItem): string {
  if (item.project_flag === 'TKT')
    return readTimeStamp(item.excepted_close_date)?.format(STORED_MOMENT) ?? moment(null, null)
  if (item.project_flag === 'VST') return moment(item.sat_date, null)
  return item.project_type === 'CaseBased'
    ? moment(item.expected_date, item.expected_time)
    : moment(item.start_date, fullTime(item.start_time ?? item.end_time))
}

/** Sorts by checklist, task and subtask, so that tasks that are due at the same time stay together. */
function compareTasks(a: TaskItem, b: TaskItem): number {
  const order = (['checklist_id', 'task_id', 'subtask_id'] as const).map(
    (field) => Number(a[field]) - Number(b[field]),
  )
  return order.find((difference) => difference) ?? 0
}

/** Returns today's, delayed and upcoming work. Each list starts with what is due first. */
export function dayLists({ tasks, cases, tickets }: Work, filter: DayFilter | null, now: string): DayLists {
  const lists: DayLists = { Today: [], Delay: [], Upcoming: [] }
  const end = dayjs(now)
    .add(Number.parseInt(filter ?? '0', 10), 'day')
    .format(STORED_DATE)
  for (const task of tasks.toSorted(compareTasks)) {
    const list = TASK_LISTS[classOfTask(task, now)]
    if (list && (list !== 'Upcoming' || task.start_date < end)) lists[list].push(task)
  }
  for (const item of cases) lists[listOfCaseTask(item, now)].push(item)
  for (const ticket of tickets) lists[listOfTicket(ticket, now)].push(ticket)
  for (const list of Object.values(lists)) {
    const dues = new Map(list.map((item) => [item, dueOf(item)]))
    list.sort((a, b) => dues.get(a)!.localeCompare(dues.get(b)!))
  }
  return lists
}
