import { $tenant } from '@/frame/requests/http'
import { currentOrigin, type Origin } from '@/frame/session/origin'
import { logFailure } from '@/kit/requests/log'
import { ifListed, wasRejected } from '@/kit/requests/rejections'
import { sameId } from '@/kit/values/ids'
import { readSetUp } from '@/late-work/escalation/scenario'
import { isHandedOverOnce, isClosed, type Occurrence } from '../../plan/occurrence'
import type { Missed } from '../../plan/succession/fast-forward'
import type { Due } from '../../plan/succession/steps'
import { isOf, workOf } from '../../plan/work-of'
import type { ActiveUser } from '../items/surroundings'
import type { TaskItem } from '../items/task-item'
import { clearTriggers } from './definition'
import { escalateNext } from './follow-up'
import { isSameWork } from '../../plan/succession/same-work'

type Closed = Pick<
  TaskItem,
  'id' | 'users_id' | 'checklist_id' | 'task_id' | 'subtask_id' | 'frequency' | 'occurance' | 'start_date'
>

/** Returns what is saved for every occurrence of the task. */
const occurrenceOf = (item: Closed, due: Due, { entity, user }: Origin) => ({
  users_id: user,
  created_by: user,
  entity,
  checklist_tasks_id: item.task_id,
  checklist_subtasks_id: item.subtask_id,
  frequency: item.frequency,
  ...due,
})

/** Loads the user's work on a task since one of its dates, without any handed over for one time only. */
async function laterWork({ id, task_id, subtask_id, start_date }: Closed, origin: Origin) {
  const rows = (await ifListed(workOf(origin.user, origin, start_date))) ?? []
  return rows
    .filter(isOf({ task: task_id, subtask: subtask_id }))
    .filter((row) => !sameId(row.id, id) && !isHandedOverOnce(row))
}

/** Calls for the same task run one after the other, so that each sees what the previous ones have saved. */
const turns = new Map<string, Promise<unknown>>()
function inTurn<Answer>({ task_id, subtask_id }: Closed, run: () => Promise<Answer>): Promise<Answer> {
  const key = [task_id, subtask_id].join()
  const turn = Promise.allSettled([turns.get(key)]).then(run)
  turns.set(key, turn)
  return turn
}

/**
 * Saves the missed occurrences of a task as closed, and the next one as open. Existing ones are left out: a
 * response may have been lost, or another overdue date may have led to them. Returns the next occurrence if
 * it is open.
 */
export const postMissed = (
  item: Closed,
  { closed, open }: Missed,
  closing: object,
  users: readonly ActiveUser[],
  origin = currentOrigin(),
) =>
  inTurn(item, async () => {
    const next = open && occurrenceOf(item, open, origin)
    const due = [
      ...closed.map((one) => ({ ...occurrenceOf(item, one, origin), ...closing })),
      ...(next ? [next] : []),
    ]
    const lackingIn = (known: readonly Occurrence[]) =>
      due.filter((one) => !known.some((row) => isSameWork(one, row)))

    const known = await laterWork(item, origin)
    const assigned__tasks = lackingIn(known)
    if (assigned__tasks.length)
      await $tenant
        .post('assigned_tasks_multiple_insert', { assigned__tasks })
        .catch(async (error: unknown) => {
          if (wasRejected(error) || lackingIn(await laterWork(item, origin)).length) throw error
        })

    if (!next) return null
    const former = known.filter((row) => isSameWork(next, row))
    if (former.length && former.every(({ status }) => isClosed(status))) return null
    // The work is closed even if its escalations fail.
    await alert(next, item, users, former.length > 0).catch((error) => logFailure('Escalations', error))
    return next
  })

/** Saves the escalations of the next occurrence. If it existed before, turns off its old ones first. */
async function alert(
  next: ReturnType<typeof occurrenceOf>,
  item: Closed,
  users: readonly ActiveUser[],
  isKnown: boolean,
) {
  if (isKnown) await clearTriggers(item)
  await escalateNext(next, item, users, { setUp: await readSetUp('ES001'), everybody: true })
}
