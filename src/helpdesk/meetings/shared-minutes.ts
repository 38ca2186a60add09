import { fingerprint } from '@/kit/forms/unsaved'
import { sharedEntries } from '@/kit/requests/shared-record'
import type { Id } from '@/kit/values/ids'
import { newMinute, type Minute } from './meeting'

const byId = (minutes: readonly Minute[]) => Object.fromEntries(minutes.map((minute) => [minute.id, minute]))

/** Whether an item is an action with a ticket, which can no longer be changed. */
export const hasTicket = (minute: Minute | undefined) =>
  minute?.minutes_type === 'Action' && !minute.edit_flag

/**
 * Returns a function that merges a user's minutes with the latest saved ones. Items that the user has not
 * edited stay as saved. New ones are added at the end, with the next free numbers. The function returns all
 * items, and the user's own by the ids that they have in the form.
 */
export function minutesMerger(meeting: Id, opened: readonly Minute[]) {
  const known = byId(opened)
  const codes = Object.fromEntries(opened.map(({ id, meeting_code }) => [id, meeting_code]))
  const merge = sharedEntries(known, codes)
  /** New items as an earlier attempt may have saved them. */
  const placed = new Map<number, Minute>()

  return function mergeMinutes(mine: readonly Minute[], there: readonly Minute[]) {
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
