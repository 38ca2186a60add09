import { isAxiosError } from 'axios'

/** Whether the back end has said no. Nothing was stored then: a record like the one sent is somebody else's. */
export function wasRejected(error: unknown): boolean {
  const status = (isAxiosError(error) && error.response?.status) || 0
  return status >= 400 && status < 500
}

/** Whether the back end does not know what it was asked for. */
export const isNotFound = (error: unknown): boolean => isAxiosError(error) && error.response?.status === 404

/** What a look for stored records finds. Only a line that is down leaves it open; a list that is refused names none. */
export const foundOrNone = <Found extends readonly unknown[] | undefined>(
  looking: Promise<Found>,
): Promise<Found | []> =>
  looking.catch((error: unknown) => {
    if (isAxiosError(error) && !error.response) throw error
    return []
  })

/** What a list shows; nothing at all where the back end refuses it. */
export const ifListed = <Found>(reading: Promise<Found>): Promise<Found | undefined> =>
  reading.catch((error: unknown) => {
    if (!wasRejected(error)) throw error
    return undefined
  })
