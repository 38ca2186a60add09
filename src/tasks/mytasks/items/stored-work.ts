import { $tenant } from '@/frame/http'
import { session } from '@/frame/session'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { changeShared } from '@/kit/requests/shared-record'
import { sameId, type Id } from '@/kit/values/ids'
import type { Occurrence, TaskItem } from './task-item'

export const CLOSING_STATUSES = ['completed', 'abandoned', "couldn't completed"] as const
export type ClosingStatus = (typeof CLOSING_STATUSES)[number]

export const isClosed = (status: string) => (CLOSING_STATUSES as readonly string[]).includes(status)

/** Work as it is stored now; somebody else, or the same person on the phone, may have been quicker. */
export type StoredWork = Pick<Occurrence, 'status' | 'users_id'>

export const readWork = async (id: Id) =>
  (await $tenant.get<{ data: StoredWork }>(path`assigned_tasks/${id}`)).data.data

/** Why nothing can be done with work any more; false as long as it waits for its holder. */
export function whyNotOpen({ status, users_id }: StoredWork, item: TaskItem) {
  if (!sameId(users_id, item.users_id)) return 'It has been handed to somebody else meanwhile.'
  return isClosed(status) && 'It has been closed already.'
}

/** Closings without an answer. Whoever closes the same work anew, perhaps otherwise, goes on from there. */
const unanswered = new Map<string, ClosingStatus>()

/** Why work cannot be closed any more; false as long as it can. */
export const whyNotClosable = (stored: StoredWork, item: TaskItem) =>
  (!sameId(stored.users_id, item.users_id) || stored.status !== unanswered.get(String(item.id))) &&
  whyNotOpen(stored, item)

/** Closes work that still waits for its holder; `write` sends it. */
export async function closeOnce(
  item: TaskItem,
  status: ClosingStatus,
  write: () => Promise<unknown>,
  gone?: () => unknown,
) {
  const id = String(item.id)
  await changeShared({
    read: () => readWork(item.id),
    obstacle(stored) {
      const reason = whyNotClosable(stored, item)
      if (reason) gone?.()
      return reason
    },
    async write() {
      unanswered.set(id, status)
      await write()
      unanswered.delete(id)
    },
  })
}

/** Those of one person's tasks that still wait for their holder, read in one go. */
export async function stillOpen<Item extends TaskItem>(items: readonly Item[]): Promise<Item[]> {
  const [from] = items.map(({ start_date }) => start_date).sort()
  const answer = await $tenant.get(path`tasks_assigned/${items[0]!.users_id}/show/${from}`, {
    params: { entity_id: session.text('ENTITY_ID') },
  })
  const stored = new Map(listOf<Occurrence>(answer).map((row) => [String(row.id), row]))
  return items.filter((item) => {
    const row = stored.get(String(item.id))
    return row && !whyNotOpen(row, item)
  })
}
