import { readTimeStamp, STORED_DATE } from '@/kit/values/dates'
import { isBlank } from '@/kit/values/ids'
import { classOfTask, listOfCaseTask, listOfTicket, type DueList } from '../due-class'
import type { TaskItem } from '../items/task-item'
import type { CaseItem, TicketItem, WorkItem } from '../items/work-lists'

export type CalendarItem = TaskItem | CaseItem | TicketItem

/** The states of work, with their names and colours. */
export const STATES = {
  Today: { text: "Today's task", color: '#17D7A0' },
  Delay: { text: 'Delayed task', color: 'red' },
  Upcoming: { text: 'Upcoming task', color: 'grey' },
  abandoned: { text: 'Abandoned task', color: 'blue' },
  "couldn't completed": { text: "Couldn't complete task", color: 'black' },
  completed: { text: 'Completed task', color: 'orange' },
} as const
export type State = keyof typeof STATES

/** The order of events within a day: open work comes first. */
const URGENCY = ['Delay', 'Today', 'Upcoming', "couldn't completed", 'abandoned', 'completed'] as State[]

/** An item with its first and last day, and with times if it has any. */
export interface Placed {
  item: CalendarItem
  first: string
  last: string
  start: string
  end: string
}

/** An item as it is shown in the calendar, on one day or on several days in a row. */
export interface CalendarEvent {
  key: string
  item: CalendarItem
  name: string
  state: State
  first: string
  last: string
  /** The position in a view with hours: at the time of day, or over the whole day if there is none. */
  start: string
  end: string
}

export const isTask = (item: WorkItem): item is TaskItem =>
  item.project_flag === 'CHCK' && item.project_type === 'NonCaseBased'

function momentsOf(item: CalendarItem): [start: unknown, end: unknown] {
  if (item.project_flag === 'TKT') return [item.assigned_date, item.excepted_close_date]
  return isTask(item) ? [item.start_date, item.end_date] : [item.case_initial_date, item.expected_date]
}

/** Returns the day and, if there is one, the time. Returns null if the value is not a valid date. */
function drawnMoment(value: unknown): string | null {
  const isMoment = /\d:\d/.test(String(value))
  return readTimeStamp(value)?.format(isMoment ? 'YYYY-MM-DD HH:mm' : STORED_DATE) ?? null
}

/** Returns the start and end of an item. If one is missing or the end is too early, both are the same. */
function spanOf(item: CalendarItem): [start: string, end: string] | null {
  const [first, last] = momentsOf(item).map(drawnMoment)
  const start = first ?? last
  if (!start) return null
  const end = last && hasTime(start) && !hasTime(last) ? `${last} 23:59` : last
  return [start, end && end > start ? end : start]
}

export const hasTime = (moment: string) => moment.length > STORED_DATE.length

/** Returns the items with their days. Items without a date and finished tasks of cases are left out. */
export function placeItems(items: readonly CalendarItem[]): Placed[] {
  return items.flatMap((item) => {
    const span = spanOf(item)
    if (!span || (!isTask(item) && item.project_flag === 'CHCK' && item.status === 'completed')) return []
    const [start, end] = span
    return { item, start, end, first: start.slice(0, 10), last: end.slice(0, 10) }
  })
}

const OF_CLASS: Partial<Record<string, DueList>> = { 'Delay Task': 'Delay', 'Today Task': 'Today' }

export function stateOf(item: CalendarItem, now: string): State {
  if (item.project_flag === 'TKT') {
    if (item.ticket_status === 'Closed' || item.ticket_status === 'Cancelled') return 'completed'
    return readTimeStamp(item.excepted_close_date) ? listOfTicket(item, now) : 'Upcoming'
  }
  if (!isTask(item)) return listOfCaseTask(item, now)
  const { Status } = item
  if (Status === 'abandoned' || Status === "couldn't completed" || Status === 'completed') return Status
  return OF_CLASS[classOfTask(item, now)] ?? 'Upcoming'
}

function nameOf(item: CalendarItem): string {
  if (item.project_flag === 'TKT') return String(item.tkt_id)
  if (isTask(item)) return `${item.task_name}  ${item.checklist_name ?? ''} ${item.subtask_name ?? ''}`
  const { checklist_name, case_particulars_name, task_name, checklist_subtasks_id, subtask_name } = item
  const parts = [checklist_name, case_particulars_name, task_name]
  return [...parts, ...(isBlank(checklist_subtasks_id) ? [] : [subtask_name])].join(' - ')
}

/** Returns the items that fall at least partly between two days. */
export const placedBetween = (placed: readonly Placed[], from: string, to: string) =>
  placed.filter(({ first, last }) => first <= to && last >= from)

/** Returns the events on the given days, open work first. */
export function eventsOn(placed: readonly Placed[], days: readonly string[], now: string): CalendarEvent[] {
  const events = placedBetween(placed, days[0]!, days.at(-1)!).flatMap((place): CalendarEvent[] => {
    const { item, start, end } = place
    const shown = days.filter((day) => day >= place.first && day <= place.last)
    const [first, last] = [shown[0], shown.at(-1)]
    if (!first || !last) return []
    const key = [item.project_flag, 'project_type' in item ? item.project_type : '', item.id, first].join()
    const drawn = hasTime(start) ? { start, end } : { start: first, end: last }
    return [{ key, item, name: nameOf(item), state: stateOf(item, now), first, last, ...drawn }]
  })
  return events.sort((a, b) => URGENCY.indexOf(a.state) - URGENCY.indexOf(b.state))
}

export const isOn = ({ first, last }: CalendarEvent, day: string) => first <= day && last >= day

const isFinished = ({ state }: CalendarEvent) => !['Delay', 'Today', 'Upcoming'].includes(state)

/** Returns the events of a week that fit, each with its line, and how many others each day has. */
export function fitEvents(events: readonly CalendarEvent[], days: readonly string[], room: number) {
  // Finished work must not push open work out of view.
  const inOrder = events.toSorted(
    (a, b) =>
      Number(isFinished(a)) - Number(isFinished(b)) ||
      a.first.localeCompare(b.first) ||
      b.last.localeCompare(a.last),
  )
  const lines = Array.from({ length: room }, () => [] as CalendarEvent[])
  const drawn: { event: CalendarEvent; line: number }[] = []
  const more = days.map(() => 0)
  for (const event of inOrder) {
    const line = lines.findIndex((taken) =>
      taken.every(({ first, last }) => last < event.first || first > event.last),
    )
    if (line >= 0) {
      lines[line]!.push(event)
      drawn.push({ event, line })
    } else days.forEach((day, index) => isOn(event, day) && more[index]!++)
  }
  return { drawn, more }
}
