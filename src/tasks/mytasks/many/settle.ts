import { currentOrigin } from '@/frame/session/origin'
import { session } from '@/frame/session/session'
import { runChain } from '@/kit/requests/chain'
import { path } from '@/kit/requests/path'
import { isBlank } from '@/kit/values/ids'
import { now } from '@/kit/values/dates'
import { isOn } from '@/kit/values/switches'
import { isHandedOverOnce, type ClosingStatus } from '../../plan/occurrence'
import { missedSince, type DateRange, type Missed } from '../../plan/succession/fast-forward'
import { clearTriggers, readDefinition } from '../closing/definition'
import { postMissed } from '../closing/post-missed'
import { forgetUnfinished, noteUnfinished } from '../closing/unfinished'
import { expectClosable, lookAgain, mayBeClosed, storeClosing, type Look } from '../items/stored-work'
import type { Surroundings } from '../items/surroundings'
import { endsWithTask, nameOfItem, type TaskItem } from '../items/task-item'
import { readSlabs } from '../read-slabs'
import { delayOf, scoreOf, type Slab } from '../slab-score'

/** Overdue work that is closed together with everything its task missed since. */
export interface Lapsed {
  item: TaskItem
  status: ClosingStatus
  range: DateRange
}

/** Returns the fields that close work without a comment. */
export function closingFields(item: TaskItem, status: ClosingStatus, slabs: readonly Slab[], at: string) {
  const user = session.text('USER_ID')
  return {
    ...scoreOf(slabs, delayOf(item, at)),
    status,
    completion_date: at,
    updated_by_id: user,
    updated_by: user,
  }
}

/**
 * Closes an overdue task with everything missed since. Returns whether that succeeded. After a failure, the
 * user can resume from the message. `ended` is called as soon as everything is done. Tasks that are settled
 * together share one `look`; a retry checks again.
 */
export function settleWork(
  { item: given, status, range }: Lapsed,
  { users, daysOff }: Surroundings,
  ended: () => unknown,
  look: Look = lookAgain,
): Promise<boolean> {
  const item = { ...given }
  const name = nameOfItem(item)
  const at = now()
  const origin = currentOrigin()
  const isActive = () => isOn(isBlank(item.subtask_id) ? item.task_active : item.subtask_active)
  const isLast = () => !isActive() || endsWithTask(item) || isHandedOverOnce(item)
  let closing: ReturnType<typeof closingFields> & { delayed: true }
  let missed: Missed | null

  return runChain(
    [
      {
        failure: `${name} was not settled.`,
        async run() {
          await expectClosable(item, look)
          look = lookAgain
          const slabs = await readSlabs(item.checklist_id)
          missed = missedSince(item, await readDefinition(item), range, daysOff)
          closing = { ...closingFields(item, status, slabs, at), delayed: true }
          await clearTriggers(item)
          if (!missed) return
          if (isLast()) forgetUnfinished(item)
          else noteUnfinished(item, status, { range, closing })
          try {
            await storeClosing(item, { id: item.id, ...closing, entity: origin.entity })
          } catch (error) {
            // The work is still open, so there is nothing to finish later.
            if (!mayBeClosed(item)) forgetUnfinished(item)
            throw error
          }
          given.Status = status
        },
      },
      {
        failure: `${name} is closed, but its missed and next dates are not saved.`,
        async run() {
          if (!missed || isLast()) return
          await postMissed(item, missed, closing, users, origin)
          forgetUnfinished(item)
        },
      },
      { failure: `${name} is settled.`, run: ended },
    ],
    path`assigned_tasks/${item.id}`,
  )
}
