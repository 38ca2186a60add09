import { now } from '@/kit/values/dates'
import { session } from '../session/session'

/** When each unfinished attempt to save something began. */
export const attempts = new Map<string, string>()

const keyOf = (about: string) => [session.text('domain'), session.text('USER_ID'), about].join(' ')

/**
 * Returns when the user first tried to save this, as "YYYY-MM-DD HH:mm:ss". So work that was done on time
 * stays on time if the connection fails. `about` names the record and the action.
 */
export function firstAttempt(about: string): string {
  const key = keyOf(about)
  const at = attempts.get(key) ?? now()
  attempts.set(key, at)
  return at
}

export const attemptSaved = (about: string) => void attempts.delete(keyOf(about))
