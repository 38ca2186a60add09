import { now } from '@/kit/values/dates'

const attempts = new Map<string, string>()

/**
 * Returns when the user first tried to save this, as "YYYY-MM-DD HH:mm:ss". So work that was done on time
 * stays on time if the connection fails. `about` names the record and the action.
 */
export function firstAttempt(about: string): string {
  const at = attempts.get(about) ?? now()
  attempts.set(about, at)
  return at
}

export const attemptSaved = (about: string) => void attempts.delete(about)
