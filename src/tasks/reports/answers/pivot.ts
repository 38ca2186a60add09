import type { AnswerLine } from '@/kit/answers/answer-lines'
import type { Column } from '@/kit/lists/record-rows'
import { readTimeStamp, STORED_DATE } from '@/kit/values/dates'
import type { Id } from '@/kit/values/ids'

/** One person's task, with the answers to its form. */
export interface Answered {
  id: Id
  /** The person who has the task. Tasks of a case have `assignes_list` instead. */
  user_name?: string | null
  assignes_list?: string[] | null
  completion_date: string | null
  form_name?: string | null
  form_data: unknown
  completed_form_data: AnswerLine[] | null
}

/** One entry of answers. Its cells are only calculated when shown, because there can be thousands. */
export interface AnswerRow {
  id: number
  sno: number
  task: Answered
  entry: AnswerLine
}

const isThere = ({ form_data }: AnswerLine) => form_data.some(({ is_delete }) => !is_delete)

/** Returns who did the task. `user_name` may be empty for tasks of a case. */
export const completedBy = ({ task }: AnswerRow) => task.assignes_list?.join(',') ?? task.user_name ?? ''
export const completedAt = ({ task }: AnswerRow) =>
  readTimeStamp(task.completion_date)?.format(STORED_DATE) ?? '-'

/** Returns the answer to a question. If several questions have the same name, the last one counts. */
const answerTo =
  (question: string) =>
  ({ entry }: AnswerRow) =>
    String(entry.form_data.findLast(({ field_name }) => field_name === question)?.ipval ?? '')

/** Returns all entries of a form as rows, with a column for every question that was ever asked. */
export function pivot(tasks: readonly Answered[]): { rows: AnswerRow[]; columns: Column<AnswerRow>[] } {
  const questions = new Map<string, Pick<Column, 'align'>>()
  const rows: AnswerRow[] = []
  for (const task of tasks) {
    for (const entry of (task.completed_form_data || []).filter(isThere)) {
      for (const { field_name, field_type } of entry.form_data)
        questions.set(field_name, field_type === 'Numeric' ? { align: 'end' } : {})
      rows.push({ id: rows.length + 1, sno: rows.length + 1, task, entry })
    }
  }
  if (rows.length === 0) return { rows, columns: [] }

  const column = (text: string, value: string, show: (row: AnswerRow) => string): Column<AnswerRow> => ({
    text,
    value,
    sortable: false,
    format: (_, row) => show(row),
  })
  const columns = [
    { text: 'S.No', value: 'sno', sortable: false },
    ...[...questions].map(([question, look], place) => ({
      ...column(question, `answer_${place}`, answerTo(question)),
      ...look,
    })),
    { ...column('Completed By', 'completed_by', completedBy), lead: true },
    column('Completed At', 'completed_at', completedAt),
  ]
  return { rows, columns }
}
