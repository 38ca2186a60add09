import { isAxiosError } from 'axios'

/** Whether the back end has said no. Nothing was stored then: a record like the one sent is somebody else's. */
export function wasRefused(error: unknown): boolean {
  const status = (isAxiosError(error) && error.response?.status) || 0
  return status >= 400 && status < 500
}

/**
 * Creates one record, however often its user has to try: an answer can be lost although the write was done. After a
 * failed try `find` looks for the very record that was sent, whoever has stored it. The record counts as new only when
 * `create` has just answered it; into any other the caller still has to write what has been changed since.
 */
export function createOnce<Sent, Stored>(
  find: (sent: Sent) => Promise<Stored | undefined>,
  create: (sent: Sent) => Promise<Stored>,
) {
  let record: Stored | undefined
  let tried: Sent | undefined

  return async function (sent: Sent): Promise<{ record: Stored; isNew: boolean }> {
    if (!record && tried) record = await find(tried)
    if (record) return { record, isNew: false }
    tried = sent
    try {
      record = await create(sent)
      return { record, isNew: true }
    } catch (error) {
      if (wasRefused(error)) {
        tried = undefined
        throw error
      }
      record = await find(sent).catch(() => undefined)
      if (record) return { record, isNew: false }
      throw error
    }
  }
}
