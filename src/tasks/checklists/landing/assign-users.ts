import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { runChain } from '@/kit/requests/chain'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { sendEach } from '@/kit/requests/send-all'
import { isOff } from '@/kit/values/switches'
import { readDaysOff, type AssignedRecord, type People } from '../../plan/assigned-record'
import { assignmentKinds } from '../../plan/assignment-kinds'
import type { DaysOff } from '../../plan/days-off'
import { assignmentSteps } from '../../plan/run-assignment'
import type { Checklist } from '../checklist'

/**
 * Assigns the tasks of a role-based checklist to its assignees, and gives them the work of the tasks with a
 * plan. This runs in the background. After a failure, the user can resume it from the message.
 */
export function handToTasks({ id, name }: Checklist, { assignes, department_list }: People) {
  const after = `${name} is assigned`
  const fields = { assignes, updated_by: session.text('USER_ID'), department_list }
  let tasks: AssignedRecord[] = []
  let daysOff: DaysOff
  const due = () => tasks.filter(({ active, frequency }) => !isOff(active) && frequency)

  return runChain(
    [
      {
        failure: `${after}, but its tasks were not updated.`,
        async run() {
          tasks = listOf<AssignedRecord>(await $tenant.get(path`/chcklist_tasks/${id}/tasks`))
          await sendEach(tasks, (task) =>
            $tenant.put(path`chcklist_tasks/${task.id}`, { chcklist_tasks: fields }),
          )
        },
      },
      {
        failure: `${after}, but not everyone has the work yet.`,
        run: async () => (daysOff = await readDaysOff()),
      },
      ...assignmentSteps({
        kind: assignmentKinds.role,
        assignments: () =>
          due().map((task) => ({
            work: { checklist: id, task: task.id },
            plan: task,
            former: task,
            people: assignes,
          })),
        after,
        known: () => ({ daysOff }),
      }),
    ],
    path`chcklistmasters/${id}/people`,
  )
}
