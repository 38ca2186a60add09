import { readTimeStamp, STORED_DATE, today } from '@/kit/values/dates'
import { isBlank } from '@/kit/values/ids'
import type { CaseItem, TicketItem, VisitItem, WorkItem } from '../items/work-lists'
import type { TaskItem } from '../items/task-item'

/** What a card says of an item: beside a pane, and on a phone. */
export interface CardText {
  /** The kind, on the ribbon of a phone's card. */
  kind: string
  ribbon: string
  title: string
  chip: string
  chipColor: string
  lines: [label: string, value: string][]
  /** The block at the left of a phone's card. */
  date: string | null
  time: string
  /** The chip of a phone's card keeps its colour, whatever the date. */
  steady?: boolean
}

const text = (value: unknown) => (isBlank(value) ? '-' : String(value))

const TICKET_COLORS: Record<string, string> = {
  Assigned: '#ed5611',
  'In progress': '#08570c',
  Hold: '#de0781',
  'Awaiting response': '#06d4b8',
  Reopened: '#782d0b',
  '': '#0a288a',
}

function ticketText(ticket: TicketItem): CardText {
  const status = String(ticket.ticket_status ?? '')
  const due = readTimeStamp(ticket.excepted_close_date)
  return {
    kind: 'Ticket',
    ribbon: 'rgb(81, 45, 168)',
    title: String(ticket.tkt_id),
    // Tickets that are done have no chip.
    chip: status in TICKET_COLORS ? status || 'Open' : '',
    chipColor: TICKET_COLORS[status] ?? '',
    lines: [
      ['Service', text(ticket.service)],
      ['ECD', due?.format('DD-MM-YYYY HH:mm:ss') ?? '-'],
    ],
    date: due?.format(STORED_DATE) ?? null,
    time: due?.format('HH:mm:ss') ?? '-',
  }
}

const taskText = (task: TaskItem): CardText => ({
  kind: 'Checklist',
  ribbon: 'rgb(65, 187, 255)',
  title: String(isBlank(task.subtask_id) ? task.task_name : task.subtask_name),
  chip: task.frequency ?? '',
  chipColor: '#470973',
  lines: [
    ['Checklist', text(task.checklist_name)],
    ['Start Date', text(task.start_date)],
  ],
  date: task.start_date,
  time: task.start_time ?? '',
})

const caseText = (task: CaseItem): CardText => ({
  kind: 'Case',
  ribbon: 'rgb(255, 122, 0)',
  title: String(isBlank(task.checklist_subtasks_id) ? task.task_name : task.subtask_name),
  chip: 'Case',
  chipColor: '#34946c',
  lines: [['Checklist', text(task.checklist_name)]],
  date: task.expected_date,
  time: text(task.expected_time),
})

const visitText = (visit: VisitItem): CardText => ({
  kind: 'Visits',
  ribbon: 'palevioletred',
  title: String(visit.company),
  chip: String(visit.status ?? ''),
  chipColor: '#34946c',
  lines: [['Email', text(visit.email)]],
  date: null,
  time: '',
  steady: true,
})

export function cardText(item: WorkItem): CardText {
  if (item.project_flag === 'TKT') return ticketText(item)
  if (item.project_flag === 'VST') return visitText(item)
  return item.project_type === 'CaseBased' ? caseText(item) : taskText(item)
}

/** Today is green, what has passed grey, what comes orange; without a date there is nothing to hurry for. */
export function ToDaysss(date: string | null): 'green' | 'grey' | 'orange' {
  if (!date || date < today()) return 'grey'
  return date === today() ? 'green' : 'orange'
}
