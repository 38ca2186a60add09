import { $tenant } from '@/frame/requests/http'
import { path } from '@/kit/requests/path'
import type { Id } from '@/kit/values/ids'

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

/** Removes the work from people's lists. */
export const removeWork = (part: Part, id: Id) => $tenant.delete(calls[part].remove(id))
