import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { wasRefused } from '@/kit/requests/lost-answers'
import { listOf } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { FinalError } from '@/kit/requests/save-failure'
import { secondLook } from '@/kit/requests/shared-record'
import { sameId, type Id } from '@/kit/values/ids'
import type { Occurrence, TaskItem } from './task-item'

export const CLOSING_STATUSES = ['completed', 'abandoned', "couldn't completed"] as const
export type ClosingStatus = (typeof CLOSING_STATUSES)[number]

export const isClosed = (status: string) => (CLOSING_STATUSES as readonly string[]).includes(status)

/** Work as it is stored now; somebody else, or the same person on the phone, may have been quicker. */
interface StoredWork {
  status: string
  /** Null once it has left the list of its holder. */
  users_id: Id | null
}

/** The list in which the screen has found the work, asked in the same way. */
const readList = async ({ users_id, listed_from }: TaskItem) =>
  listOf<Occurrence>(
    await $tenant.get(path`tasks_assigned/${users_id}/show/${listed_from}`, {
      params: { entity_id: session.text('ENTITY_ID') },
    }),
  )

const GONE = { users_id: null }

/** As its screen has it, whose lists are read anew whenever people come back to them. */
const listedWork = ({ Status, users_id }: TaskItem): StoredWork => ({ status: Status, users_id })

/** Looks at work once more; where that cannot be done, it counts as unchanged. */
export const lookAgain = (item: TaskItem) =>
  secondLook(
    listedWork(item),
    async () => (await readList(item)).find(({ id }) => sameId(id, item.id)) ?? GONE,
  )

export const isWithHolder = ({ users_id }: StoredWork, item: TaskItem) => sameId(users_id, item.users_id)

/** Why nothing can be done with work any more; false as long as it waits for its holder. */
export function whyNotOpen(stored: StoredWork, item: TaskItem) {
  if (!isWithHolder(stored, item)) return 'It has left your list meanwhile.'
  return isClosed(stored.status) && 'It has been closed already.'
}

/** Closings without an answer. Whoever closes the same work anew, perhaps otherwise, goes on from there. */
const unanswered = new Map<string, ClosingStatus>()

/** Why work cannot be closed any more; false as long as it can. Work that `isSeen` is not looked at once more. */
export async function whyNotClosable(item: TaskItem, isSeen = false) {
  const stored = isSeen ? listedWork(item) : await lookAgain(item)
  const isOwnTry = isWithHolder(stored, item) && stored.status === unanswered.get(String(item.id))
  return !isOwnTry && whyNotOpen(stored, item)
}

/** Ends the closing of work that does not wait for its holder any more. */
export async function expectClosable(item: TaskItem, gone?: () => unknown, isSeen?: boolean) {
  const reason = await whyNotClosable(item, isSeen)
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
    const stored = new Map((await readList(items[0]!)).map((row) => [String(row.id), row]))
    return items.filter((item) => !whyNotOpen(stored.get(String(item.id)) ?? { status: '', ...GONE }, item))
  } catch (error) {
    logFailure('Work to be closed', error)
    return null
  }
}
