import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { rowsOrNone } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import type { Id } from '@/kit/values/ids'
import { groupByFirst } from '@/kit/values/groups'

interface AssignedTask {
  task_name: string
  subtask_name?: string | null
  checklist_name?: string | null
  frequency?: string | null
  switch_task_flags?: number | null
  status: string
}

/** Frequencies for which closing a task creates its next date. For the others, all dates exist already. */
const RECURRING = ['Daily', 'Weekly', 'Monthly']
const CLOSED = ['completed', 'abandoned', "couldn't completed"]

/** Returns the recurring tasks that stop when a user leaves: "Sweep, Mop (Closing the plant)". */
export async function recurringTasks(user: Id): Promise<string> {
  const params = { entity_id: session.text('ENTITY_ID') }
  const tasks = await rowsOrNone<AssignedTask>(
    $tenant.get(path`tasks_assigned/${user}/show/noDate`, { params }),
  )
  // Work that was handed over for one time only continues with its previous holder.
  const open = tasks.filter(
    ({ frequency, status, switch_task_flags }) =>
      !CLOSED.includes(status) && RECURRING.includes(frequency ?? '') && Number(switch_task_flags) !== 1,
  )
  return groupByFirst(open, ({ checklist_name }) => checklist_name)
    .map((works) => {
      const names = new Set(works.map(({ task_name, subtask_name }) => subtask_name || task_name))
      return `${[...names].join(', ')} (${works[0]!.checklist_name})`
    })
    .join(', ')
}
