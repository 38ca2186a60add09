import { $tenant } from '@/frame/http'
import { path } from '@/kit/requests/path'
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
