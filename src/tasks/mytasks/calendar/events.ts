import { readTimeStamp, STORED_DATE } from '@/kit/values/dates'
import { isBlank } from '@/kit/values/ids'
import { classOfTask, listOfCaseTask, listOfTicket, type DueList } from '../due-class'
import type { TaskItem } from '../items/task-item'
import type { CaseItem, TicketItem } from '../items/work-lists'

export type CalendarItem = TaskItem | CaseItem | TicketItem

/** How work stands, and the colour that says so. */
export const STATES = {
  Today: { text: "Today's task", color: '#17D7A0' },
  Delay: { text: 'Delayed task', color: 'red' },
  Upcoming: { text: 'Upcoming task', color: 'grey' },
  abandoned: { text: 'Abandoned task', color: 'blue' },
  "couldn't completed": { text: "Couldn't complete task", color: 'black' },
  completed: { text: 'Completed task', color: 'orange' },
} as const
export type State = keyof typeof STATES

/** Within a day, what there is to do comes first. */
const URGENCY = ['Delay', 'Today', 'Upcoming', "couldn't completed", 'abandoned', 'completed'] as State[]

/** An item with the days on which it stands. */
export interface Placed {
  item: CalendarItem
  first: string
  last: string
}

/** An item on the calendar. Moments with a time of day are drawn at that time, plain dates over the whole day. */
export interface CalendarEvent {
  key: string
  item: CalendarItem
  name: string
  start: string
  end: string
  state: State
}

export const isTask = (item: CalendarItem): item is TaskItem =>
  item.project_flag === 'CHCK' && item.project_type === 'NonCaseBased'

function momentsOf(item: CalendarItem): [start: unknown, end: unknown] {
  if (item.project_flag === 'TKT') return [item.assigned_date, item.excepted_close_date]
  return isTask(item) ? [item.start_date, item.end_date] : [item.case_initial_date, item.expected_date]
}

/** As it is drawn: the day, and the time where one is given. Null when it is no date of the calendar. */
function drawnMoment(value: unknown): string | null {
  const hasTime = /\d:\d/.test(String(value))
  return readTimeStamp(value)?.format(hasTime ? 'YYYY-MM-DD HH:mm' : STORED_DATE) ?? null
}

/** From when to when an item is drawn; what has no start stands on its end, and what ends before it starts on its start. */
function drawnSpan(item: CalendarItem): [start: string, end: string] | null {
  const [first, last] = momentsOf(item).map(drawnMoment)
  const start = first ?? last
  if (!start) return null
  return [start, last && last > start ? last : start]
}

/** Reads the days of each item once; finished tasks of cases are left out. */
export function placeItems(items: readonly CalendarItem[]): Placed[] {
  return items.flatMap((item) => {
    const span = drawnSpan(item)
    if (!span || (!isTask(item) && item.project_flag === 'CHCK' && item.status === 'completed')) return []
    return { item, first: span[0].slice(0, 10), last: span[1].slice(0, 10) }
  })
}

const OF_CLASS: Partial<Record<string, DueList>> = { 'Delay Task': 'Delay', 'Today Task': 'Today' }

export function stateOf(item: CalendarItem, now: string): State {
  if (item.project_flag === 'TKT')
    return readTimeStamp(item.excepted_close_date) ? listOfTicket(item, now) : 'Upcoming'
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

/** The events on days that stand beside each other. What begins before them or ends after them is cut there. */
export function eventsOn(placed: readonly Placed[], days: readonly string[], now: string): CalendarEvent[] {
  const [from, to] = [days[0]!, days.at(-1)!]
  const events = placed.flatMap(({ item, first, last }): CalendarEvent[] => {
    if (first > to || last < from) return []
    const shown = days.filter((day) => day >= first && day <= last)
    if (shown.length === 0) return []
    const [start, end] = drawnSpan(item)!
    const [begin, finish] = [shown[0]!, shown.at(-1)!]
    const isTimed = start.length > STORED_DATE.length
    return [
      {
        key: [item.project_flag, 'project_type' in item ? item.project_type : '', item.id, begin].join(),
        item,
        name: nameOf(item),
        start: begin === first ? start : `${begin}${isTimed ? ' 00:00' : ''}`,
        end: finish === last ? end : `${finish}${isTimed ? ' 23:59' : ''}`,
        state: stateOf(item, now),
      },
    ]
  })
  return events.sort((a, b) => URGENCY.indexOf(a.state) - URGENCY.indexOf(b.state))
}

export const isOn = ({ start, end }: CalendarEvent, day: string) =>
  start.slice(0, 10) <= day && end.slice(0, 10) >= day

/** The events of a week that find room, so many on each other, and how many others there are on each day. */
export function fitEvents(events: readonly CalendarEvent[], days: readonly string[], room: number) {
  const byDay = events.toSorted(
    (a, b) => a.start.slice(0, 10).localeCompare(b.start.slice(0, 10)) || b.end.localeCompare(a.end),
  )
  const takenUntil = Array<string>(room).fill('')
  const drawn = byDay.filter(({ start, end }) => {
    const free = takenUntil.findIndex((day) => day < start.slice(0, 10))
    if (free < 0) return false
    takenUntil[free] = end.slice(0, 10)
    return true
  })
  const isDrawn = new Set(drawn)
  const others = events.filter((event) => !isDrawn.has(event))
  const more = days.map((day) => [day, others.filter((event) => isOn(event, day)).length] as const)
  return { drawn, more }
}
