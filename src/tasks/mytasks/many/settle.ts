import { currentOrigin } from '@/frame/session/origin'
import { session } from '@/frame/session/session'
import { runChain } from '@/kit/requests/chain'
import { path } from '@/kit/requests/path'
import { isBlank } from '@/kit/values/ids'
import { now } from '@/kit/values/dates'
import { isOn } from '@/kit/values/switches'
import { isHandedOverOnce, type ClosingStatus } from '../../plan/occurrence'
import { missedSince, type DateRange, type Missed } from '../../plan/succession/fast-forward'
import { readSlabs } from '../closing/closing'
import { clearTriggers, readDefinition } from '../closing/definition'
import { postMissed } from '../closing/post-missed'
import { forgetUnfinished, noteUnfinished } from '../closing/unfinished'
import { expectClosable, lookAgain, mayBeClosed, storeClosing, type Look } from '../items/stored-work'
import type { Surroundings } from '../items/surroundings'
import { nameOfItem, type TaskItem } from '../items/task-item'
import { getDifference, scoreOf, type Slab } from '../slab-score'

/** Overdue work that is settled together with all that its task has asked for since. */
export interface Lapsed {
  item: TaskItem
  status: ClosingStatus
  range: DateRange
}

/** How work is closed that nobody has commented on. */
export function closingFields(item: TaskItem, status: ClosingStatus, slabs: readonly Slab[], at: string) {
  const user = session.text('USER_ID')
  return {
    ...scoreOf(slabs, getDifference(item.start_date, item.end_time, at)),
    status,
    completion_date: at,
    updated_by_id: user,
    updated_by: user,
  }
}

/**
 * Settles one task; answers whether that has come to its end. What has failed can be tried again, and `ended` is told
 * whenever the end is reached. Several that are settled at once share one `look`; another try looks anew.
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
  const isActiveTask = isOn(isBlank(item.subtask_id) ? item.task_active : item.subtask_active)
  const isLast = !isActiveTask || isHandedOverOnce(item)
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
          if (isLast) forgetUnfinished(item)
          else noteUnfinished(item, status, { range, closing })
          try {
            await storeClosing(item, { id: item.id, ...closing, entity: origin.entity })
          } catch (error) {
            // Whoever closes it later, one date at a time, has missed nothing.
            if (!mayBeClosed(item)) forgetUnfinished(item)
            throw error
          }
          given.Status = status
        },
      },
      {
        failure: `${name} is closed, but its missed and next dates are not saved.`,
        async run() {
          if (!missed || isLast) return
          await postMissed(item, missed, closing, users, origin)
          forgetUnfinished(item)
        },
      },
      { failure: `${name} is settled.`, run: ended },
    ],
    path`assigned_tasks/${item.id}`,
  )
}
