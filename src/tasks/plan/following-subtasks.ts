import { currentOrigin } from '@/frame/session/origin'
import type { Step } from '@/kit/requests/chain'
import { sendEach } from '@/kit/requests/send-all'
import { putFields, type AssignedRecord } from './assigned-record'
import type { Work } from './work'

/**
 * Returns the step that copies the plan or assignees of a task to its subtasks. The subtasks are chosen only
 * once: after a first attempt, they may already have what they lacked.
 */
export function followingSubtasks(
  task: Work,
  fields: () => Partial<AssignedRecord>,
  choose: () => Promise<readonly AssignedRecord[]>,
  /** Returns what else to save in a subtask. */
  rest?: (subtask: AssignedRecord) => Partial<AssignedRecord> | undefined,
) {
  const origin = currentOrigin()
  let subtasks: readonly AssignedRecord[] | undefined
  const step: Step = {
    failure: 'Saved, but the subtasks were not updated.',
    sends: fields,
    async run(sent: Partial<AssignedRecord>) {
      subtasks ??= await choose()
      await sendEach(subtasks, (subtask) =>
        putFields({ ...task, subtask: subtask.id }, { ...sent, ...rest?.(subtask) }, origin),
      )
    },
  }
  /** Returns the chosen subtasks, each with its record before and after the change. */
  const all = () =>
    (subtasks ?? []).map((subtask) => ({
      work: { ...task, subtask: subtask.id },
      record: { ...subtask, ...fields(), ...rest?.(subtask) },
      former: subtask,
    }))
  return { step, all }
}
