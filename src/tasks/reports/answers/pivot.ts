import type { AnswerLine } from '@/kit/answers/answer-lines'
import type { Column } from '@/kit/lists/record-rows'
import { readTimeStamp, STORED_DATE } from '@/kit/values/dates'
import type { Id } from '@/kit/values/ids'

/** A task of somebody, with the answers to its form. */
export interface Answered {
  id: Id
  /** Whose task it is; tasks of a case have `assignes_list`. */
  user_name?: string | null
  assignes_list?: string[] | null
  completion_date: string | null
  form_name?: string | null
  form_data: unknown
  completed_form_data: AnswerLine[] | null
}

/** One entry of answers. Each answer stands under the key of its column, which is never a text that people typed. */
export interface AnswerRow {
  id: number
  sno: number
  completed_by: string
  completed_at: string
  task: Answered
  entry: AnswerLine
  [answer: `answer_${number}`]: unknown
}

const isThere = ({ form_data }: AnswerLine) => form_data.some(({ is_delete }) => !is_delete)

/** All entries of a form below each other, with a column for every question that was ever asked. */
export function pivot(tasks: readonly Answered[]): { rows: AnswerRow[]; columns: Column<AnswerRow>[] } {
  const keys = new Map<string, `answer_${number}`>()
  const keyOf = (question: string) => {
    if (!keys.has(question)) keys.set(question, `answer_${keys.size}`)
    return keys.get(question)!
  }

  const rows: AnswerRow[] = []
  for (const task of tasks) {
    const completed_by = task.user_name ?? task.assignes_list?.join(',') ?? ''
    const completed_at = readTimeStamp(task.completion_date)?.format(STORED_DATE) ?? '-'
    for (const entry of (task.completed_form_data || []).filter(isThere)) {
      const sno = rows.length + 1
      const row: AnswerRow = { id: sno, sno, completed_by, completed_at, task, entry }
      for (const { field_name, ipval } of entry.form_data) row[keyOf(field_name)] = ipval
      rows.push(row)
    }
  }

  const column = (text: string, value: string): Column<AnswerRow> => ({ text, value, sortable: false })
  const columns = [
    column('S.No', 'sno'),
    ...[...keys].map(([question, key]) => column(question, key)),
    { ...column('Completed By', 'completed_by'), lead: true },
    column('Completed At', 'completed_at'),
  ]
  return { rows, columns: rows.length ? columns : [] }
}
