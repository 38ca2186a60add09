import { $tenant } from '@/frame/requests/http'
import { currentOrigin } from '@/frame/session/origin'
import { foundOrNone, wasRejected } from '@/kit/requests/rejections'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { FinalError } from '@/kit/requests/save-failure'
import { refreshed } from '@/kit/requests/shared-record'
import { sameId, type Id } from '@/kit/values/ids'
import { isClosed, type ClosingStatus, type Occurrence } from '../../plan/occurrence'
import { workOf } from '../../plan/work-of'
import type { TaskItem } from './task-item'

/** The saved state of work. It may have been changed by someone else, or on another device. */
interface StoredWork extends Partial<Pick<Occurrence, 'task_active' | 'subtask_active'>> {
  status: string
  /** Null if the work is no longer in its holder's list. */
  users_id: Id | null
}

const GONE: StoredWork = { status: '', users_id: null }

/** Returns the saved state of a task. */
export type Look = (item: TaskItem) => StoredWork | Promise<StoredWork>

/**
 * Returns a function that finds tasks of one person with at most two requests. The first list starts with the
 * oldest of these tasks, because lists can span years. It may lack closed work, so a missing task is looked
 * up in the list that showed it.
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

/** Returns the state on the screen. Its lists are reloaded when the user comes back to them. */
export const listedWork = ({ Status, users_id, task_active, subtask_active }: TaskItem): StoredWork => ({
  status: Status,
  users_id,
  task_active,
  subtask_active,
})

/**
 * Returns a function that checks the saved state of several tasks of one person. They share the same
 * responses. A task that cannot be checked counts as unchanged.
 */
export function lookAtAll(items: readonly TaskItem[]) {
  const find = finderOf(items)
  return async (item: TaskItem) => {
    const stored = await refreshed(listedWork(item), () => find(item))
    const { task_active, subtask_active } = stored
    // The task may have been deleted since the list was loaded. Its work then has no next date.
    Object.assign(item, { task_active, subtask_active })
    return stored
  }
}

export const lookAgain = (item: TaskItem) => lookAtAll([item])(item)

export const isWithHolder = ({ users_id }: StoredWork, item: TaskItem) => sameId(users_id, item.users_id)

/** Returns why nothing more can be done with the work, or false if it is open and with its holder. */
export function whyNotOpen(stored: StoredWork, item: TaskItem) {
  if (!isWithHolder(stored, item)) return 'It is no longer in your list.'
  return isClosed(stored.status) && 'It has already been closed.'
}

/** Closings without a response. If the user closes the same work again, it continues from there. */
const unanswered = new Map<string, ClosingStatus>()

/** Returns why the work can no longer be closed, or false if it can. */
export async function whyNotClosable(item: TaskItem, look: Look = lookAgain) {
  const stored = await look(item)
  const isOwnTry = isWithHolder(stored, item) && stored.status === unanswered.get(String(item.id))
  return !isOwnTry && whyNotOpen(stored, item)
}

/** Throws if the work can no longer be closed. */
export async function expectClosable(item: TaskItem, look: Look, gone?: () => unknown) {
  const reason = await whyNotClosable(item, look)
  if (!reason) return
  gone?.()
  throw new FinalError(reason)
}

/** Whether the work may be closed although there was no response. */
export const mayBeClosed = ({ id }: TaskItem) => unanswered.has(String(id))

/** Saves work as closed, and remembers the attempt until there is a response. */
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
    if (wasRejected(error)) {
      if (before) unanswered.set(key, before)
      else unanswered.delete(key)
    }
    throw error
  }
}

/** Returns the tasks that are still open and with their holder, or null if that cannot be checked. */
export async function stillOpen<Item extends TaskItem>(items: readonly Item[]): Promise<Item[] | null> {
  try {
    const stored = await Promise.all(items.map(finderOf(items)))
    return items.filter((item, index) => !whyNotOpen(stored[index]!, item))
  } catch (error) {
    logFailure('Work to be closed', error)
    return null
  }
}
