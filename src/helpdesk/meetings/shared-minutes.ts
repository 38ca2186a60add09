import { fingerprint } from '@/kit/forms/unsaved'
import { sharedEntries } from '@/kit/requests/shared-record'
import type { Id } from '@/kit/values/ids'
import { newMinute, type Minute } from './meeting'

const byId = (minutes: readonly Minute[]) => Object.fromEntries(minutes.map((minute) => [minute.id, minute]))

/** What is to be done is settled: it stands in a ticket. */
export const hasTicket = (minute: Minute | undefined) =>
  minute?.minutes_type === 'Action' && !minute.edit_flag

/**
 * Lays the minutes of one writer over those that stand there now, as others write at the same meeting: what he has left
 * alone stays theirs, and what he has added comes behind, under the next free numbers. Answers all minutes, and his by the
 * ids that they have with him.
 */
export function minutesMerger(meeting: Id, opened: readonly Minute[]) {
  const known = byId(opened)
  const codes = Object.fromEntries(opened.map(({ id, meeting_code }) => [id, meeting_code]))
  const merge = sharedEntries(known, codes)
  /** New minutes as an earlier try has perhaps stored them. */
  const placed = new Map<number, Minute>()

  return function layOver(mine: readonly Minute[], there: readonly Minute[]) {
    const now = byId(there)
    const old = mine.filter(({ id }) => known[id]).map((one) => (hasTicket(now[one.id]) ? now[one.id]! : one))
    const merged = merge(byId(old), { ...byId(old), ...now })
    const minutes = there.map((one) => merged[one.id] ?? one)
    for (const minute of mine) {
      if (known[minute.id]) continue
      const before = placed.get(minute.id)
      const isThere = before && fingerprint(now[before.id]) === fingerprint(before)
      const { id, meeting_code } = isThere ? before : newMinute(meeting, minutes)
      const own = { ...minute, id, meeting_code }
      placed.set(minute.id, own)
      if (isThere) minutes[minutes.findIndex((one) => one.id === id)] = own
      else minutes.push(own)
    }
    return { minutes, own: new Map([...old.map((one) => [one.id, merged[one.id]!] as const), ...placed]) }
  }
}
