import { runChain } from '@/kit/requests/chain'
import type { Id } from '@/kit/values/ids'
import { putFields, readSubtasks } from '../../plan/assigned-record'
import type { Line } from './lines'

/** Marks a task as having no subtasks if the last one is deleted. A case task then has its own SLA again. */
export const endSubtasks = (checklist: Id, task: Line) =>
  runChain([
    {
      failure: `The subtask is deleted, but ${task.stored} still has no "Set SLA".`,
      async run() {
        if ((await readSubtasks(task.id)).length) return
        await putFields({ checklist, task: task.id }, { subtask_status: false })
        task.subtask_status = false
      },
    },
  ])
