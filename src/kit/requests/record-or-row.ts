import { isAxiosError } from 'axios'
import { sameId, type Id } from '../values/ids'
import { wasRejected } from './rejections'

/**
 * Loads a record. If the server does not return it by its id, its row in a list is used instead. The row may
 * lack some fields, which must not be written then (`restoreBlanks`).
 */
export async function recordOrRow<Stored extends { id?: Id }>(
  id: Id,
  record: () => Promise<Stored | null | undefined>,
  rows: () => Promise<readonly Stored[]>,
): Promise<Stored> {
  let refusal: unknown
  try {
    const found = await record()
    if (found) return found
  } catch (error) {
    // A network error or a server error says nothing about the record.
    if (isAxiosError(error) && !wasRejected(error)) throw error
    refusal = error
  }
  const row = (await rows()).find((one) => sameId(one.id, id))
  if (!row) throw refusal ?? new Error(`There is no record ${id}`)
  return row
}
