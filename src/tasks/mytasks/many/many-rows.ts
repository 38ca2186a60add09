import { reactive } from 'vue'
import { isBlank, sameId, type Id } from '@/kit/values/ids'
import type { ClosingStatus } from '../../plan/occurrence'
import type { TaskItem } from '../items/task-item'

/** A task in the table that closes many at once. */
export interface ManyRow extends TaskItem {
  selectedStatus: ClosingStatus | null
}

/** Returns a new row, so that no status stays chosen when the filter changes. */
export const toRow = (item: TaskItem, selectedStatus: ClosingStatus | null = null): ManyRow =>
  reactive({ ...item, selectedStatus })

export interface ManyFilter {
  from: string | null
  to: string | null
  checklists: Id[]
  tasks: Id[]
  subtasks: Id[]
}

export const noFilter = (): ManyFilter => ({ from: null, to: null, checklists: [], tasks: [], subtasks: [] })

/** Returns the rows within the dates. If records are chosen too, a row has to match at least one. */
export function filterMany<Row extends TaskItem>(rows: readonly Row[], filter: ManyFilter): Row[] {
  const { from, to, checklists, tasks, subtasks } = filter
  const holds = (ids: readonly Id[], id: Id | null) => !isBlank(id) && ids.some((other) => sameId(other, id))
  const isChosen = (row: Row) =>
    checklists.length + tasks.length + subtasks.length === 0 ||
    holds(subtasks, row.subtask_id) ||
    holds(tasks, row.task_id) ||
    holds(checklists, row.checklist_id)
  return rows.filter(
    (row) => (!from || row.start_date >= from) && (!to || row.start_date <= to) && isChosen(row),
  )
}

interface Named {
  id: Id
  name: string
}

/** Returns the records that occur in the rows, each once and in the order of the rows. */
export function choicesOf(
  rows: readonly TaskItem[],
  field: 'checklist_id' | 'task_id' | 'subtask_id',
  records: readonly Named[],
): Named[] {
  const named = new Map(records.map((record) => [String(record.id), record]))
  return [...new Set(rows.map((row) => String(row[field] ?? '')))].flatMap((id) => named.get(id) ?? [])
}
