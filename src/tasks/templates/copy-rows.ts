import { fingerprint } from '@/kit/forms/unsaved'
import { listOf } from '@/kit/requests/list-of'
import { textsOf, type Texts, type WrittenRow } from '@/kit/requests/row-writer'
import { sameId, type Id } from '@/kit/values/ids'
import type { ChecklistType } from '../checklists/checklist'

/** A checklist of the platform that tenants copy. */
export interface Template extends Texts {
  template: ChecklistType
  industry: string | null
  process: string | null
  task_template: (Texts & { id: Id; subtask_template: Texts[] | null })[]
}

export interface TaskRow extends WrittenRow {
  /** The task of the template; none for a row added by hand. */
  task_id: Id | null
}

export interface SubtaskRow extends WrittenRow {
  /** The task of the new checklist, never that of the template. */
  checklist_tasks_id: Id | null
  /** Where the template puts a subtask, there it stays. */
  isFromTemplate: boolean
}

/** The template in the answer of the platform, which gives it as a list. */
export function templateIn(answer: { data: unknown }): Template {
  const [template] = listOf<Template>(answer)
  if (!template) throw new Error('There is no such template')
  return { ...template, task_template: template.task_template ?? [] }
}

export const blankTask = (): TaskRow => ({ id: null, task_id: null, name: '', description: '' })

export const blankSubtask = (): SubtaskRow => ({
  id: null,
  checklist_tasks_id: null,
  isFromTemplate: false,
  name: '',
  description: '',
})

/** Whether something stands in the row. */
export const isWritten = (row: Texts) => textsOf(row) !== fingerprint({})

export const taskRows = ({ task_template }: Template): TaskRow[] =>
  task_template.map(({ id, name, description }) => ({ id: null, task_id: id, name, description }))

/** The subtasks of the template, each under the new id of its task; those of a task taken out are left out. */
export const mapsubtask = ({ task_template }: Template, tasks: readonly TaskRow[]): SubtaskRow[] =>
  task_template.flatMap(({ id, subtask_template }) => {
    const owner = tasks.find(({ task_id }) => sameId(task_id, id))
    if (!owner?.id) return []
    return (subtask_template ?? []).map(({ name, description }) => ({
      id: null,
      checklist_tasks_id: owner.id,
      isFromTemplate: true,
      name,
      description,
    }))
  })

/** What becomes of the subtasks when tasks are taken out: those added by hand wait for another task. */
export function followTasks(subtasks: readonly SubtaskRow[], tasks: readonly TaskRow[]): SubtaskRow[] {
  const isThere = ({ checklist_tasks_id }: SubtaskRow) =>
    tasks.some(({ id }) => sameId(id, checklist_tasks_id))
  const kept = subtasks.filter((row) => !row.isFromTemplate || isThere(row))
  for (const row of kept) if (!isThere(row)) row.checklist_tasks_id = null
  return kept
}
