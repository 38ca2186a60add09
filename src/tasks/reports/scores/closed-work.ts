/*
 * Brings closed tasks, tickets and case tasks into one row shape, so that the report can list and
 * filter them together. Each kind has its own mapper, which puts its differently named dates and
 * person into the shared fields, while all three take the duration and the score from the same
 * helper. Missing numbers become null, and the columns show these and missing dates as a dash.
 */
import type { Column } from '@/kit/lists/record-rows'
import { readTimeStamp, STORED_MOMENT } from '@/kit/values/dates'
import { isBlank } from '@/kit/values/ids'
import { shownMoment } from '../shown-moment'
import { scoreOf, type Scored } from './score-figures'

interface Closed extends Scored {
  time_taken_to_close: number | string | null
}

interface ClosedTask extends Closed {
  task_name: string
  start_date: string | null
  end_time: string | null
  completion_date: string | null
  user_name: string | null
}

interface ClosedTicket extends Closed {
  ticket_no: string
  ticket_expected_close_date: string | null
  closed_date: string | null
  assigned_to_name: string | null
}

interface ClosedCaseTask extends Closed {
  task_name: string
  expected_date: string | null
  expected_time: string | null
  completion_date: string | null
  user_name: string | null
}

/** A closed task or ticket. Its times keep the saved format, so that they can be sorted. */
export interface ScoreRow {
  task_type: string
  task_category: string
  excepted_close_date: string
  actual_closed_date: string
  time_to_close: number | null
  with_slab: number | null
  employee_name: string | null
}

/**
 * Rewrites a time in the one stored format, so "2024-03-05T09:00:00" also gets the space at which
 * shownMoment splits date and time. A missing time gives an empty string.
 */
const moment = (value: string | null) => readTimeStamp(value)?.format(STORED_MOMENT) ?? ''
/**
 * The space stays even if a part is missing: a date without a time gives "2024-03-05 ", which is
 * shown as "05-03-2024 -".
 */
const due = (date: string | null, time: string | null) => `${date ?? ''} ${time ?? ''}`

/**
 * Blank values are sorted out first, because Number(null) and Number('') are 0 and would look like
 * real figures. Text such as "NaN" also gives null.
 */
const number = (value: number | string | null) =>
  isBlank(value) || Number.isNaN(Number(value)) ? null : Number(value)

/**
 * The row's with_slab holds the score that counts, which is without_slab if no slab applied.
 */
const scored = (item: Closed) => ({
  time_to_close: number(item.time_taken_to_close),
  with_slab: scoreOf(item),
})

export const taskRow = (task: ClosedTask): ScoreRow => ({
  task_type: 'Compliance',
  task_category: task.task_name,
  excepted_close_date: due(task.start_date, task.end_time),
  actual_closed_date: moment(task.completion_date),
  employee_name: task.user_name,
  ...scored(task),
})

export const ticketRow = (ticket: ClosedTicket): ScoreRow => ({
  task_type: 'Ticket',
  task_category: ticket.ticket_no,
  excepted_close_date: moment(ticket.ticket_expected_close_date),
  actual_closed_date: moment(ticket.closed_date),
  employee_name: ticket.assigned_to_name,
  ...scored(ticket),
})

export const caseRow = (task: ClosedCaseTask): ScoreRow => ({
  task_type: 'case',
  task_category: task.task_name,
  excepted_close_date: due(task.expected_date, task.expected_time),
  actual_closed_date: moment(task.completion_date),
  employee_name: task.user_name,
  ...scored(task),
})

/** Returns the names in a row. Tasks of cases can have several, and a name can itself contain a comma. */
export const peopleIn = ({ employee_name }: ScoreRow) => {
  const text = employee_name ?? ''
  // The whole text comes first, so "Verma, Gopal" yields "Verma, Gopal", "Verma" and "Gopal".
  return [text, ...text.split(',')].map((name) => name.trim())
}

export const scoreColumns: Column<ScoreRow>[] = [
  { text: 'Task Type', value: 'task_type' },
  { text: 'Task Category', value: 'task_category', lead: true },
  { text: 'Excepted close date', value: 'excepted_close_date', format: shownMoment },
  { text: 'Actual Close', value: 'actual_closed_date', format: shownMoment },
  {
    text: 'Time taken to close',
    value: 'time_to_close',
    align: 'end',
    // Testing the type instead of truthiness keeps a duration of 0 visible as "0.00".
    format: (days) => (typeof days === 'number' ? days.toFixed(2) : '-'),
  },
  { text: 'SLA %', value: 'with_slab', align: 'end', format: (score) => String(score ?? '-') },
  { text: 'Employee', value: 'employee_name' },
]
