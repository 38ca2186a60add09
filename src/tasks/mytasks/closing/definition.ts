import { $tenant } from '@/frame/requests/http'
import { path } from '@/kit/requests/path'
import { isBlank, type Id } from '@/kit/values/ids'
import { clearAlerts } from '../../plan/clear-alerts'
import type { StoredPlan } from '../../plan/plan'
import type { TaskItem } from '../items/task-item'

/** The task or subtask behind the work: its plan, its assignees, and whether it is still active. */
export interface Definition extends Partial<StoredPlan> {
  name?: string
  description?: string | null
  active: boolean | number | null
  assignes: Id[] | null
  department_list: Id[] | null
}

export type WorkItem = Pick<TaskItem, 'task_id' | 'subtask_id'>

export async function readDefinition({ task_id, subtask_id }: WorkItem): Promise<Definition> {
  const address = isBlank(subtask_id)
    ? path`chcklist_tasks/${task_id}`
    : path`chcklist_subtasks/${subtask_id}`
  const { data } = await $tenant.get<{ data: Definition }>(address)
  if (!data.data) throw new Error('The task is missing')
  return data.data
}

/** Turns off the pending escalations of someone's work on a task or subtask. */
export const clearTriggers = ({ task_id, subtask_id, users_id }: WorkItem & Pick<TaskItem, 'users_id'>) =>
  clearAlerts({ task: task_id, subtask: subtask_id }, users_id)
