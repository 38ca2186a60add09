import { $tenant } from '@/frame/requests/http'
import { currentOrigin } from '@/frame/session/origin'
import { foundOrNone, wasRefused } from '@/kit/requests/refusals'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { FinalError } from '@/kit/requests/save-failure'
import { secondLook } from '@/kit/requests/shared-record'
import { sameId, type Id } from '@/kit/values/ids'
import { isClosed, type ClosingStatus, type Occurrence } from '../../plan/occurrence'
import { workOf } from '../../plan/work-of'
import type { TaskItem } from './task-item'

/** Work as it is stored now; somebody else, or the same person on the phone, may have been quicker. */
interface StoredWork {
  status: string
  /** Null once it has left the list of its holder. */
  users_id: Id | null
}

const GONE: StoredWork = { status: '', users_id: null }

/** Tells how a task is stored now. */
export type Look = (item: TaskItem) => StoredWork | Promise<StoredWork>

/**
 * Finds tasks of one person, all in the same answer. Lists can hold years, so it begins with the first day of these tasks;
 * from a day on only open work is promised, and what is missing is looked for in the list that has shown it.
 */
function finderOf(items: readonly TaskItem[]) {
  const [firstDay] = items.map(({ start_date }) => start_date).sort()
  let recent: Promise<Occurrence[]> | undefined
  let whole: Promise<Occurrence[]> | undefined
  return async (item: TaskItem) => {
    const isIt = ({ id }: Occurrence) => sameId(id, item.id)
    recent ??= foundOrNone(workOf(item.users_id, currentOrigin(), firstDay))
    const row = (await recent).find(isIt)
    if (row) return row
    whole ??= workOf(item.users_id, currentOrigin(), item.listed_from)
    return (await whole).find(isIt) ?? GONE
  }
}

/** As its screen has it, whose lists are read anew when people come back to them. */
export const listedWork = ({ Status, users_id }: TaskItem): StoredWork => ({ status: Status, users_id })

/** Looks at several tasks of one person once more, in one go; where that cannot be done, they count as unchanged. */
export function lookAtAll(items: readonly TaskItem[]) {
  const find = finderOf(items)
  return (item: TaskItem) => secondLook(listedWork(item), () => find(item))
}

export const lookAgain = (item: TaskItem) => lookAtAll([item])(item)

export const isWithHolder = ({ users_id }: StoredWork, item: TaskItem) => sameId(users_id, item.users_id)

/** Why nothing can be done with work any more; false as long as it waits for its holder. */
export function whyNotOpen(stored: StoredWork, item: TaskItem) {
  if (!isWithHolder(stored, item)) return 'It is no longer in your list.'
  return isClosed(stored.status) && 'It has already been closed.'
}

/** Closings without an answer. Whoever closes the same work anew, perhaps otherwise, goes on from there. */
const unanswered = new Map<string, ClosingStatus>()

/** Why work cannot be closed any more; false as long as it can. */
export async function whyNotClosable(item: TaskItem, look: Look = lookAgain) {
  const stored = await look(item)
  const isOwnTry = isWithHolder(stored, item) && stored.status === unanswered.get(String(item.id))
  return !isOwnTry && whyNotOpen(stored, item)
}

/** Ends the closing of work that does not wait for its holder any more. */
export async function expectClosable(item: TaskItem, look: Look, gone?: () => unknown) {
  const reason = await whyNotClosable(item, look)
  if (!reason) return
  gone?.()
  throw new FinalError(reason)
}

/** Whether a closing has had no answer: it may be stored. */
export const mayBeClosed = ({ id }: TaskItem) => unanswered.has(String(id))

/** Stores that work is closed. */
export async function storeClosing<Answer>(
  { id }: TaskItem,
  record: { status: ClosingStatus; [field: string]: unknown },
) {
  const key = String(id)
  const before = unanswered.get(key)
  unanswered.set(key, record.status)
  try {
    const answer = await $tenant.put<Answer>(path`assigned_tasks/${id}`, { assigned__tasks: record })
    unanswered.delete(key)
    return answer.data
  } catch (error) {
    if (wasRefused(error)) {
      if (before) unanswered.set(key, before)
      else unanswered.delete(key)
    }
    throw error
  }
}

/** Those of one person's tasks that still wait for their holder, read in one go; null where that fails. */
export async function stillOpen<Item extends TaskItem>(items: readonly Item[]): Promise<Item[] | null> {
  try {
    const stored = await Promise.all(items.map(finderOf(items)))
    return items.filter((item, index) => !whyNotOpen(stored[index]!, item))
  } catch (error) {
    logFailure('Work to be closed', error)
    return null
  }
}
