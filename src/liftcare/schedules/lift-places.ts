import { sameId, type Id } from '@/kit/values/ids'
import type { LiftEntry } from './lift-entry'

/** The lifts that have left a contract, and those that are about to. */
export interface Demerged {
  demerged_ids?: readonly Id[] | null
  new_demerged_ids?: readonly Id[] | null
}

const isAmong = (ids: readonly Id[] | null | undefined, { lift_id }: LiftEntry) =>
  ids?.some((id) => sameId(id, lift_id))

/** Returns yellow for a lift that has left the contract, and blue for one that is about to. */
export const tintOf =
  ({ demerged_ids, new_demerged_ids }: Demerged) =>
  (lift: LiftEntry): string | undefined => {
    if (isAmong(demerged_ids, lift)) return '#ede853'
    return isAmong(new_demerged_ids, lift) ? '#93a8fa' : undefined
  }

export type PlacedLift = LiftEntry & { place: number }

/** Numbers the lifts for display in tables. */
export const placed = (lifts: readonly LiftEntry[]): PlacedLift[] =>
  lifts.map((lift, index) => ({ ...lift, place: index + 1 }))
