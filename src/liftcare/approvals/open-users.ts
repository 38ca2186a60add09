import { session } from '@/frame/session/session'
import { sameId, type Id } from '@/kit/values/ids'
import { readListed, type ScopedList } from '../lists/scoped-list'

/** A record with the users who can decide on it now. */
export interface Undecided {
  open_approved_users?: readonly number[] | null
}

/** Whether the signed-in user can decide on a record now. */
export const canDecide = ({ open_approved_users }: Undecided): boolean =>
  open_approved_users?.some((id) => sameId(id, session.number('USER_ID'))) ?? false

/**
 * Returns the users who can decide on a record now, from the list of records waiting for the signed-in user.
 * Throws if the list does not name this user, because it is then not reliable.
 */
export async function readOpenUsers<Row extends Undecided & { id: Id }>(
  list: ScopedList<Row>,
  id: Id,
  words: Record<string, unknown> = {},
): Promise<readonly number[]> {
  const rows = await readListed(list, words)
  const row = rows.find((one) => sameId(one.id, id))
  if (!row?.open_approved_users || !canDecide(row))
    throw new Error(`Cannot find out whose turn it is to decide on record ${id}`)
  return row.open_approved_users
}
