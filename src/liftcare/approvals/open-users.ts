import { session } from '@/frame/session/session'
import { sameId, type Id } from '@/kit/values/ids'
import { readListed, type ScopedList } from '../lists/scoped-list'

interface Waiting {
  id: Id
  open_approved_users?: number[] | null
}

/**
 * Returns the users who can decide on a record now, from the list of records waiting for the signed-in user.
 * Throws if the list does not name this user, because it is then not reliable.
 */
export async function readOpenUsers<Row extends Waiting>(
  list: ScopedList<Row>,
  id: Id,
  words: Record<string, unknown> = {},
): Promise<readonly number[]> {
  const rows = await readListed(list, words)
  const users = rows.find((row) => sameId(row.id, id))?.open_approved_users
  if (!users?.some((user) => sameId(user, session.number('USER_ID'))))
    throw new Error(`Cannot find out whose turn it is to decide on record ${id}`)
  return users
}
