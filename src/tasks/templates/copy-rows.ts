import { fingerprint } from '@/kit/forms/unsaved'
import { listOf } from '@/kit/requests/list-of'
import { textsOf, type Texts, type WrittenRow } from '@/kit/requests/row-writer'
import { sameId, type Id } from '@/kit/values/ids'
import type { ChecklistType } from '../checklists/checklist'

/** A checklist of the platform that tenants can copy. */
export interface Template extends Texts {
  template: ChecklistType
  industry: string | null
  process: string | null
  task_template: (Texts & { id: Id; subtask_template: Texts[] | null })[]
}

export interface TaskRow extends WrittenRow {
  /** The task in the template, or null for a row that the user has added. */
  task_id: Id | null
}

export interface SubtaskRow extends WrittenRow {
  /** The task in the new checklist, not the one in the template. */
  checklist_tasks_id: Id | null
  /** Whether the subtask comes from the template. It then stays with its task. */
  isFromTemplate: boolean
}

/** Returns the template from the response, which contains it as a list. */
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

/** Whether the user has entered anything in the row. */
export const isWritten = (row: Texts) => textsOf(row) !== fingerprint({})

export const taskRows = ({ task_template }: Template): TaskRow[] =>
  task_template.map(({ id, name, description }) => ({ id: null, task_id: id, name, description }))

/** Returns the template's subtasks with the new ids of their tasks. Those of removed tasks are left out. */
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

/** Returns the subtasks after tasks were removed. Those added by hand stay, but need a new task. */
export function followTasks(subtasks: readonly SubtaskRow[], tasks: readonly TaskRow[]): SubtaskRow[] {
  const isThere = ({ checklist_tasks_id }: SubtaskRow) =>
    tasks.some(({ id }) => sameId(id, checklist_tasks_id))
  const kept = subtasks.filter((row) => !row.isFromTemplate || isThere(row))
  for (const row of kept) if (!isThere(row)) row.checklist_tasks_id = null
  return kept
}
