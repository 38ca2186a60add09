import { $tenant } from '@/frame/requests/http'
import { path } from '@/kit/requests/path'
import { runChain } from '@/kit/requests/chain'
import { noneIfMissing } from '@/kit/requests/list-of'
import { sendEach } from '@/kit/requests/send-all'
import type { Id } from '@/kit/values/ids'
import { isOff } from '@/kit/values/switches'
import { readCaseTasks } from '../cases/case-records'
import { readSubtasks } from '../plan/assigned-record'

/** Records that can be deleted while people still have work from them. */
export type Part = 'checklist' | 'task' | 'subtask'

const calls = {
  checklist: {
    count: (id: Id) => path`/chck_existing_assign_check/${id}/check_count`,
    inactivate: (id: Id) => path`/chcklistmasters/${id}/inactivate`,
    remove: (id: Id) => path`/delete_existing_assign_check/${id}/check_delete`,
  },
  task: {
    count: (id: Id) => path`/chck_existing_assign_task/${id}/task_count`,
    inactivate: (id: Id) => path`/chcklist_tasks/${id}/inactivate`,
    remove: (id: Id) => path`/delete_existing_assign_task/${id}/task_delete`,
  },
  subtask: {
    count: (id: Id) => path`/chck_existing_assign_subtasks/${id}/sub_task_count`,
    inactivate: (id: Id) => path`/chcklist_subtasks/${id}/inactivate`,
    remove: (id: Id) => path`/delete_existing_assign_subtasks/${id}/sub_task_delete`,
  },
}

/** Returns how much work people have been given from the record. */
export const countWork = async (part: Part, id: Id) =>
  Number((await $tenant.get<{ data: number }>(calls[part].count(id))).data.data)

export const inactivate = (part: Part, id: Id) => $tenant.put(calls[part].inactivate(id), {})

/** Returns the active tasks and subtasks of a checklist, or the active subtasks of a task. */
async function partsOf(part: Part, id: Id): Promise<[Part, Id][]> {
  if (part === 'subtask') return []
  if (part === 'task') return (await readSubtasks(id)).map((subtask) => ['subtask', subtask.id])
  const tasks = await noneIfMissing(readCaseTasks(id))
  const subtasks = tasks
    .flatMap(({ subtask_list }) => subtask_list ?? [])
    .filter(({ active }) => !isOff(active))
  return [
    ...subtasks.map((subtask): [Part, Id] => ['subtask', subtask.id]),
    ...tasks.map((task): [Part, Id] => ['task', task.id]),
  ]
}

/**
 * Inactivates the tasks and subtasks of a deleted record. Otherwise, people would get the next date whenever
 * they close work from it. Returns whether that succeeded. If not, the user can try again from the message.
 */
export const inactivateParts = (part: Part, id: Id, name: string) =>
  runChain([
    {
      failure: `${name} is deleted, but people may still get new work from it.`,
      run: async () => sendEach(await partsOf(part, id), ([part, id]) => inactivate(part, id)),
    },
  ])

/** Removes the work from people's lists. */
export const removeWork = (part: Part, id: Id) => $tenant.delete(calls[part].remove(id))
