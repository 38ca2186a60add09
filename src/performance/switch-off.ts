import { $tenant } from '@/frame/requests/http'
import { inBatches } from '@/kit/requests/batches'
import { ifFound } from '@/kit/requests/rejections'
import type { Id } from '@/kit/values/ids'

/**
 * Ends or deactivates records with a GET request. A 404 means that there is nothing to end: these are the first
 * records, or the response to an earlier attempt was lost.
 */
export const switchOff = (address: string, params: object) => ifFound($tenant.get(address, { params }))

/**
 * Like `switchOff`, for any number of records: an address has no room for hundreds of ids, so they are sent in
 * batches. Removes the ids of each batch from the set when it is done, so that a retry only sends the others.
 */
export async function switchOffAll(ids: Set<Id>, address: string, paramsOf: (batch: Id[]) => object) {
  for (const batch of inBatches([...ids])) {
    await switchOff(address, paramsOf(batch))
    for (const id of batch) ids.delete(id)
  }
}
