import { readTimeStamp, shownDate, shownMoment, shownTime, STORED_DATE } from '@/kit/values/dates'
import { isBlank } from '@/kit/values/ids'
import { stateOf } from '../calendar/events'
import type { CaseItem, TicketItem, VisitItem, WorkItem } from '../items/work-lists'
import type { TaskItem } from '../items/task-item'

/** The labels and colours of an item's card. */
export interface CardText {
  /** The kind of the item, shown on the ribbon on phones. */
  kind: string
  ribbon: string
  title: string
  chip: string
  chipColor: string
  lines: [label: string, value: string][]
  /** Shown at the left of the card on phones. */
  date: string | null
  time: string
  /** Whether the card has no date on phones. Its chip then keeps its colour. */
  steady?: boolean
}

const capitals = (value: unknown) => String(value ?? '').toUpperCase()
const text = (value: unknown) => (isBlank(value) ? '-' : String(value))

const TICKET_COLORS: Record<string, string> = {
  Assigned: '#ed5611',
  'In progress': '#08570c',
  Hold: '#de0781',
  'Awaiting response': '#06d4b8',
  Reopened: '#782d0b',
  '': '#0a288a',
}

const LIGHT_SHADES = new Set([
  '#ed5611',
  '#06d4b8',
  '#34946c',
  '#6b8e23',
  'rgb(65, 187, 255)',
  'rgb(255, 122, 0)',
  'palevioletred',
])
/** Returns the text colour for a background colour. White is hard to read on the light ones. */
export const textOn = (shade: string) => (LIGHT_SHADES.has(shade) ? '#000' : '#fff')

function ticketText(ticket: TicketItem, narrow: boolean): CardText {
  const status = String(ticket.ticket_status ?? '')
  const due = readTimeStamp(ticket.excepted_close_date)
  const service = text(ticket.service)
  // Finished tickets have no chip.
  const chip = status in TICKET_COLORS ? status || 'Open' : ''
  return {
    kind: 'Ticket',
    ribbon: 'rgb(81, 45, 168)',
    title: narrow ? String(ticket.tkt_id) : capitals(ticket.tkt_id),
    chip: narrow ? chip : capitals(chip),
    chipColor: TICKET_COLORS[status] ?? '',
    lines: [
      ['Service', narrow ? capitals(service) : service],
      ['Description', text(ticket.description)],
      ['ECD', shownMoment(ticket.excepted_close_date) || '-'],
    ],
    date: due?.format(STORED_DATE) ?? null,
    time: due?.format('HH:mm') ?? '-',
  }
}

const nameOf = (name: string | null, narrow: boolean) => (narrow ? String(name) : capitals(name))

/** Returns the line that names the task of a subtask. It comes first, because phones show only one line. */
const taskLine = (subtask: unknown, task: string): CardText['lines'] =>
  isBlank(subtask) ? [] : [['Task', text(task)]]

const taskText = (task: TaskItem, narrow: boolean): CardText => ({
  kind: 'Checklist',
  ribbon: 'rgb(65, 187, 255)',
  title: nameOf(isBlank(task.subtask_id) ? task.task_name : task.subtask_name, narrow),
  chip: capitals(task.frequency),
  chipColor: '#470973',
  lines: [
    ...taskLine(task.subtask_id, task.task_name),
    ['Checklist', text(task.checklist_name)],
    ['Start Date', [shownDate(task.start_date) || '-', shownTime(task.start_time)].join(' ').trim()],
  ],
  date: task.start_date,
  time: shownTime(task.start_time),
})

const caseText = (task: CaseItem, narrow: boolean): CardText => ({
  kind: 'Case',
  ribbon: 'rgb(255, 122, 0)',
  title: nameOf(isBlank(task.checklist_subtasks_id) ? task.task_name : task.subtask_name, narrow),
  chip: narrow ? 'Case' : 'CASE',
  chipColor: '#34946c',
  lines: [
    ...taskLine(task.checklist_subtasks_id, task.task_name),
    // Without it, the same task of several cases looks the same.
    ['Particulars', text(task.case_particulars_name)],
    ['Checklist', narrow ? capitals(text(task.checklist_name)) : text(task.checklist_name)],
  ],
  date: task.expected_date,
  time: shownTime(task.expected_time) || '-',
})

const visitText = (visit: VisitItem, narrow: boolean, time = shownTime(visit.in_time)): CardText => ({
  kind: 'Visits',
  ribbon: 'palevioletred',
  title: String(visit.company),
  chip: narrow ? capitals(visit.status) : String(visit.status ?? ''),
  chipColor: narrow ? '#6b8e23' : '#34946c',
  lines: [...(time ? [['Time', time] as [string, string]] : []), ['Email', text(visit.email)]],
  date: null,
  time: '',
  steady: true,
})

/** Returns the labels of a card, which differ on phones. */
export function cardText(item: WorkItem, narrow: boolean): CardText {
  if (item.project_flag === 'TKT') return ticketText(item, narrow)
  if (item.project_flag === 'VST') return visitText(item, narrow)
  return item.project_type === 'CaseBased' ? caseText(item, narrow) : taskText(item, narrow)
}

/** Returns red for late work, green for work that is due today, and grey for the rest. */
export function dueColor(item: Exclude<WorkItem, VisitItem>, now: string): string {
  const state = stateOf(item, now)
  if (state === 'Delay') return 'error'
  return state === 'Today' ? 'success' : '#616161'
}
