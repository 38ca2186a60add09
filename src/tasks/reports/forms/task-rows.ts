import type { AnswerLine } from '@/kit/answers/answer-lines'
import type { Column } from '@/kit/lists/record-rows'
import { joinedById } from '@/kit/requests/read-in-batches'
import { listOf } from '@/kit/requests/list-of'
import { shownDate, shownMoment, shownTime } from '@/kit/values/dates'
import type { Attachment } from '@/kit/values/files'

/** One person's task and its outcome. */
interface ReportedTask {
  task_name: string | null
  subtask_name: string | null
  user_name: string | null
  /** The date on which the task is due. */
  start_date: string | null
  end_time: string | null
  status: string | null
  /** The comment of the person who has the task. The server may leave it out. */
  remarks?: string | null
  completion_date: string | null
  form_name: string | null
  completed_form_data: AnswerLine[] | null
  /** 0 or "0" if there are none. */
  file_details: Attachment[] | 0 | '0' | null
}

export interface TaskRow extends ReportedTask {
  id: number
  kind: string
  due: string
}

const taskColumns: Column<TaskRow>[] = [
  { text: 'Kind', value: 'kind' },
  { text: 'Task', value: 'task_name', lead: true },
  { text: 'Subtask', value: 'subtask_name' },
  { text: 'Person', value: 'user_name' },
  {
    text: 'Due',
    value: 'due',
    format: (_, row) => `${shownDate(row.start_date)} ${shownTime(row.end_time)}`.trim(),
  },
  { text: 'Status', value: 'status', chip: true },
  { text: 'Completion', value: 'completion_date', format: (moment) => shownMoment(moment) || '-' },
]

const COMMENT: Column<TaskRow> = { text: 'Comment', value: 'remarks' }

/** Returns the columns, with the comments if there are any. */
export const columnsFor = (rows: readonly TaskRow[]) =>
  rows.some(({ remarks }) => remarks) ? [...taskColumns, COMMENT] : taskColumns

const KINDS = [
  ['data', 'Task'],
  ['casebased_tasks', 'Case task'],
  ['virtual_assigned_tasks', 'Still to come'],
] as const

/**
 * Returns the three lists in the responses as one. Rows are numbered again, because the ids come from
 * different tables. Tasks still to come have no record yet, so each of them is kept.
 */
export const taskRows = (answers: readonly { data: unknown }[]): TaskRow[] =>
  KINDS.flatMap(([member, kind]) => {
    const lists = answers.map((answer) => listOf<ReportedTask>(answer, member))
    const tasks = kind === 'Still to come' ? lists.flat() : joinedById(lists)
    return tasks.map((task) => ({ ...task, kind, due: `${task.start_date ?? ''} ${task.end_time ?? ''}` }))
  }).map((task, index) => ({ ...task, id: index + 1 }))

export const attachmentsOf = ({ file_details }: ReportedTask): Attachment[] =>
  Array.isArray(file_details) ? file_details : []

export const nameOfTask = ({ subtask_name, task_name }: ReportedTask) => subtask_name || task_name || ''

/** Returns the answers given with a task as a table: a row per entry, and the questions as headings. */
export const answerTable = ({ completed_form_data, user_name, completion_date }: ReportedTask) =>
  (completed_form_data || []).map(({ form_data }, index) =>
    Object.fromEntries([
      ['S.No', index + 1],
      ...form_data.map(({ field_name, ipval }) => [field_name, ipval]),
      ['Completed By', user_name],
      ['Completed At', completion_date],
    ]),
  )
