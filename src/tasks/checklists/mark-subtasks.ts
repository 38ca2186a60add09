import { runChain } from '@/kit/requests/chain'
import type { Id } from '@/kit/values/ids'
import { isOn } from '@/kit/values/switches'
import { putFields, readSubtasks, type AssignedRecord } from '../plan/assigned-record'

/**
 * Saves whether a case task has subtasks, after one was deleted or activated. Without any, the task has its own
 * SLA again.
 */
export const markSubtasks = (checklist: Id, task: Pick<AssignedRecord, 'id' | 'subtask_status'>) =>
  runChain([
    {
      failure: 'The subtask is changed, but its task does not show it yet.',
      async run() {
        const subtask_status = (await readSubtasks(task.id)).length > 0
        if (subtask_status && isOn(task.subtask_status)) return
        await putFields({ checklist, task: task.id }, { subtask_status })
        task.subtask_status = subtask_status
      },
    },
  ])
