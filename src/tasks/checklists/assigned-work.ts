import { $tenant } from '@/frame/requests/http'
import { path } from '@/kit/requests/path'
import { runChain } from '@/kit/requests/chain'
import { noneIfMissing, rowsOrNone } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { sendAll, sendEach } from '@/kit/requests/send-all'
import { toIds, type Id } from '@/kit/values/ids'
import { isOff, isOn } from '@/kit/values/switches'
import { readSetUp } from '@/late-work/escalation/scenario'
import { readCaseTasks } from '../cases/case-records'
import { readAllSubtasks, type AssignedRecord } from '../plan/assigned-record'
import { clearAlerts } from '../plan/clear-alerts'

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

/**
 * Inactivates the tasks and subtasks of a deleted checklist. Otherwise, people would get the next date whenever
 * they close work from it. Returns whether that succeeded. If not, the user can try again from the message.
 */
export const inactivateTasks = (checklist: Id, name: string) =>
  runChain([
    {
      failure: `${name} is deleted, but people may still get new work from it.`,
      async run() {
        const tasks = await noneIfMissing(readCaseTasks(checklist))
        const subtasks = tasks.flatMap(({ subtask_list }) => subtask_list ?? [])
        // The subtasks come first, because a retry only finds those of active tasks.
        await sendEach(
          subtasks.filter(({ active }) => !isOff(active)),
          ({ id }) => inactivate('subtask', id),
        )
        await sendEach(tasks, ({ id }) => inactivate('task', id))
      },
    },
  ])

/** Removes the work from people's lists. */
export const removeWork = (part: Part, id: Id) => $tenant.delete(calls[part].remove(id))

/** A task or subtask with its assignees. */
interface Assigned {
  task: Id
  subtask?: Id
  people: Id[]
}

async function readAssigned(part: Part, id: Id): Promise<Assigned[]> {
  if (part === 'checklist') {
    const tasks = await rowsOrNone<AssignedRecord>($tenant.get(path`/chcklist_tasks/${id}/tasks`))
    return (await sendAll(tasks, withSubtasks)).done.flatMap(({ answer }) => answer)
  }
  if (part === 'task') return withSubtasks((await $tenant.get(path`chcklist_tasks/${id}`)).data.data)
  const { checklist_tasks_id: task, assignes } = (await $tenant.get(path`chcklist_subtasks/${id}`)).data.data
  return [{ task, subtask: id, people: toIds(assignes) }]
}

async function withSubtasks({ id: task, assignes }: AssignedRecord): Promise<Assigned[]> {
  const subtasks = await readAllSubtasks(task)
  return [
    { task, people: toIds(assignes) },
    ...subtasks.map(({ id: subtask, assignes }) => ({ task, subtask, people: toIds(assignes) })),
  ]
}

/** Turns off the alerts about deleted work, so that no one is told that it is late. A failure is only logged. */
export async function clearAlertsOf(part: Part, id: Id) {
  try {
    if (!isOn((await readSetUp('ES001'))?.esclation_config)) return
    const alerts = (await readAssigned(part, id)).flatMap(({ people, ...work }) =>
      people.map((person) => ({ work, person })),
    )
    await sendEach(alerts, ({ work, person }) => clearAlerts(work, person))
  } catch (error) {
    logFailure('Alerts about deleted work', error)
  }
}
