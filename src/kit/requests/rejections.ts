import { isAxiosError } from 'axios'
import { logFailure } from './log'
import { RejectedError } from './save-failure'

/**
 * Whether the server rejected a request (4xx, or `status` 0 in a response). A rejected request saves nothing,
 * so a similar record is someone else's.
 */
export function wasRejected(error: unknown): boolean {
  if (error instanceof RejectedError) return true
  const status = (isAxiosError(error) && error.response?.status) || 0
  return status >= 400 && status < 500
}

/** Whether the server has not found what was requested (404). */
export const isNotFound = (error: unknown): boolean => isAxiosError(error) && error.response?.status === 404

/**
 * Whether the server has nothing for the user: it has not found it (404), or the user may not see it (403).
 */
export const isHidden = (error: unknown): boolean =>
  isNotFound(error) || (isAxiosError(error) && error.response?.status === 403)

/**
 * Returns the records found, or none if the response is an error or contains no list. Rethrows network errors
 * and timeouts.
 */
export const foundOrNone = <Found extends readonly unknown[] | undefined>(
  looking: Promise<Found>,
): Promise<Found | []> =>
  looking.catch((error: unknown) => {
    if (isAxiosError(error) && !error.response) throw error
    return []
  })

/**
 * Waits for a request that the server may not support, and only logs an error response, so that the next
 * steps still run. Rethrows network errors and timeouts.
 */
export const evenIfRefused = (request: Promise<unknown>): Promise<unknown> =>
  request.catch((error: unknown) => {
    if (isAxiosError(error) && !error.response) throw error
    logFailure('Optional request', error)
  })

/** Returns what was loaded, or undefined if the server rejects the request. */
export const ifListed = <Found>(reading: Promise<Found>): Promise<Found | undefined> =>
  reading.catch((error: unknown) => {
    if (!wasRejected(error)) throw error
    return undefined
  })

/** Returns what was loaded, or undefined if the server has not found it (404). */
export const ifFound = <Found>(reading: Promise<Found>): Promise<Found | undefined> =>
  reading.catch((error: unknown) => {
    if (!isNotFound(error)) throw error
    return undefined
  })

/** Returns what was loaded, or undefined if the server has nothing for the user. See `isHidden`. */
export const ifVisible = <Found>(reading: Promise<Found>): Promise<Found | undefined> =>
  reading.catch((error: unknown) => {
    if (!isHidden(error)) throw error
    return undefined
  })
