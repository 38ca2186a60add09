/*
 * Runs a chain of steps that carries the assignees of a checklist over to its tasks and subtasks
 * and then creates their work. The first step collects the records in `parts` and saves the people
 * on them, and the next reads the known people. The assignment steps and the final check use both,
 * so the order matters.
 */
import { $tenant } from '@/frame/requests/http'
import { currentOrigin } from '@/frame/session/origin'
import { global_push_toast } from '@/kit/messages/toast'
import { runChain } from '@/kit/requests/chain'
import { rowsOrNone } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { sendEach } from '@/kit/requests/send-all'
import type { Id } from '@/kit/values/ids'
import { isOff, isOn } from '@/kit/values/switches'
import {
  putFields,
  readPeople,
  readSubtasks,
  type AssignedRecord,
  type People,
} from '../../plan/assigned-record'
import { assignmentKinds } from '../../plan/assignment-kinds'
import { isRecurring, stillDoing } from '../../plan/old-dates'
import { assignmentSteps } from '../../plan/run-assignment'
import type { Work } from '../../plan/work'
import type { Checklist } from '../checklist'

/**
 * Assigns the tasks and subtasks of a role-based checklist to its assignees, and gives them the work of those
 * with a plan. This runs in the background. After a failure, the user can resume it from the message.
 * `active` holds the ids of users who have not left, and `removed` those who are no longer assigned.
 */
export function handToTasks(
  { id: checklist, name }: Checklist,
  people: People,
  active: readonly Id[],
  removed: readonly Id[],
) {
  const after = `${name} is assigned`
  // Read once at the start, so a step that is resumed later still uses the same origin.
  const origin = currentOrigin()
  let parts: { work: Work; record: AssignedRecord }[] = []
  let known: Awaited<ReturnType<typeof readPeople>>
  // A function, because `parts` is empty until the first step has run. Inactive records and those
  // without a frequency are left out.
  const due = () => parts.filter(({ record }) => !isOff(record.active) && record.frequency)

  return runChain(
    [
      {
        failure: `${after}, but its tasks were not updated.`,
        async run() {
          const tasks = await rowsOrNone<AssignedRecord>(
            $tenant.get(path`/chcklist_tasks/${checklist}/tasks`),
          )
          // Replaces the array instead of adding to it, so running the step again does not list a
          // task twice.
          parts = tasks.map((record) => ({ work: { checklist, task: record.id }, record }))
          await sendEach(
            tasks.filter(({ active, subtask_status }) => !isOff(active) && isOn(subtask_status)),
            async ({ id: task }) => {
              for (const record of await readSubtasks(task))
                parts.push({ work: { checklist, task, subtask: record.id }, record })
            },
          )
          // Saves the people on every part, even on those that are not due, unlike the steps
          // below.
          await sendEach(parts, ({ work }) => putFields(work, people, origin))
          // A checklist whose tasks are all inactive, or that has none, gives no warning.
          if (!due().length && tasks.some(({ active }) => !isOff(active)))
            global_push_toast(
              'warning',
              `No one has the tasks of ${name} yet. Choose "Edit", then "Set Frequency" beside each task.`,
            )
        },
      },
      {
        failure: `${after}, but not everyone has the work yet.`,
        run: async () => (known = await readPeople()),
      },
      ...assignmentSteps({
        kind: assignmentKinds.role,
        assignments: () =>
          due().map(({ work, record }) => ({ work, plan: record, former: record, people: people.assignes })),
        after,
        // Passed as a function because `known` is still unset while the chain is being built.
        known: () => known,
        active,
      }),
      {
        failure: '',
        async run() {
          // Only recurring plans are checked for people in `removed`.
          const works = due()
            .filter(({ record }) => isRecurring(record))
            .map(({ work }) => work)
          const held = await stillDoing(works, removed)
          if (held) global_push_toast('warning', held)
        },
      },
    ],
    path`chcklistmasters/${checklist}/people`,
  )
}
