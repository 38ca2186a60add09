import { isAxiosError } from 'axios'
import { sameId, type Id } from '../values/ids'
import { wasRejected } from './rejections'

/**
 * A record by itself. Where the service answers none for its id, its row in a list serves: that can know less of the record,
 * and what it lacks is not written (`restoreBlanks`).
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
    // A service that cannot be reached, or is out of order, has said nothing of the record.
    if (isAxiosError(error) && !wasRejected(error)) throw error
    refusal = error
  }
  const row = (await rows()).find((one) => sameId(one.id, id))
  if (!row) throw refusal ?? new Error(`There is no record ${id}`)
  return row
}
