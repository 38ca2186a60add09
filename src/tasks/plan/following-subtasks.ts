import { currentOrigin } from '@/frame/session/origin'
import type { Step } from '@/kit/requests/chain'
import { sendEach } from '@/kit/requests/send-all'
import type { Id } from '@/kit/values/ids'
import { putFields, type AssignedRecord } from './assigned-record'
import type { Work } from './work'

/**
 * The subtasks that take over the plan or the people of their task. They are chosen once: after a first try they no longer
 * look like those that lack something.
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
  /** Each with its place, what it holds now and what it held before. */
  const all = () =>
    (subtasks ?? []).map((subtask) => ({
      work: { ...task, subtask: subtask.id },
      record: { ...subtask, ...fields() },
      former: subtask,
    }))
  return { step, all }
}
