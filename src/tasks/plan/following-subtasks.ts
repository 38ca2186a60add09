import { currentOrigin } from '@/frame/session/origin'
import type { Step } from '@/kit/requests/chain'
import { sendEach } from '@/kit/requests/send-all'
import type { Id } from '@/kit/values/ids'
import { putFields, type AssignedRecord } from './assigned-record'
import type { Work } from './work'

/**
 * Returns the step that copies the plan or assignees of a task to its subtasks. The subtasks are chosen only
 * once: after a first attempt, they may already have what they lacked.
 */
export function followingSubtasks<Subtask extends { id: Id }>(
  task: Work,
  fields: () => Partial<AssignedRecord>,
  choose: () => Promise<readonly Subtask[]>,
) {
  const origin = currentOrigin()
  let subtasks: readonly Subtask[] | undefined
  const step: Step = {
    failure: 'Saved, but the subtasks were not updated.',
    sends: fields,
    async run(sent: Partial<AssignedRecord>) {
      subtasks ??= await choose()
      await sendEach(subtasks, ({ id }) => putFields({ ...task, subtask: id }, sent, origin))
    },
  }
  /** Returns the chosen subtasks, each with its record before and after the change. */
  const all = () =>
    (subtasks ?? []).map((subtask) => ({
      work: { ...task, subtask: subtask.id },
      record: { ...subtask, ...fields() },
      former: subtask,
    }))
  return { step, all }
}
