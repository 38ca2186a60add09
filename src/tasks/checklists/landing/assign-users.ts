import { $tenant } from '@/frame/requests/http'
import { currentOrigin } from '@/frame/session/origin'
import { runChain } from '@/kit/requests/chain'
import { rowsOrNone } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { sendEach } from '@/kit/requests/send-all'
import type { Id } from '@/kit/values/ids'
import { isOff, isOn } from '@/kit/values/switches'
import {
  putFields,
  readDaysOff,
  readSubtasks,
  type AssignedRecord,
  type People,
} from '../../plan/assigned-record'
import { assignmentKinds } from '../../plan/assignment-kinds'
import type { DaysOff } from '../../plan/days-off'
import { assignmentSteps } from '../../plan/run-assignment'
import type { Work } from '../../plan/work'
import type { Checklist } from '../checklist'

/**
 * Assigns the tasks and subtasks of a role-based checklist to its assignees, and gives them the work of those
 * with a plan. This runs in the background. After a failure, the user can resume it from the message. `active`
 * holds the ids of users who have not left.
 */
export function handToTasks({ id: checklist, name }: Checklist, people: People, active: readonly Id[]) {
  const after = `${name} is assigned`
  const origin = currentOrigin()
  let parts: { work: Work; record: AssignedRecord }[] = []
  let daysOff: DaysOff
  const due = () => parts.filter(({ record }) => !isOff(record.active) && record.frequency)

  return runChain(
    [
      {
        failure: `${after}, but its tasks were not updated.`,
        async run() {
          const tasks = await rowsOrNone<AssignedRecord>(
            $tenant.get(path`/chcklist_tasks/${checklist}/tasks`),
          )
          parts = tasks.map((record) => ({ work: { checklist, task: record.id }, record }))
          await sendEach(
            tasks.filter(({ active, subtask_status }) => !isOff(active) && isOn(subtask_status)),
            async ({ id: task }) => {
              for (const record of await readSubtasks(task))
                parts.push({ work: { checklist, task, subtask: record.id }, record })
            },
          )
          await sendEach(parts, ({ work }) => putFields(work, people, origin))
        },
      },
      {
        failure: `${after}, but not everyone has the work yet.`,
        run: async () => (daysOff = await readDaysOff()),
      },
      ...assignmentSteps({
        kind: assignmentKinds.role,
        assignments: () =>
          due().map(({ work, record }) => ({ work, plan: record, former: record, people: people.assignes })),
        after,
        known: () => ({ daysOff }),
        active,
      }),
    ],
    path`chcklistmasters/${checklist}/people`,
  )
}
