import { sameId, isBlank, type Id } from '@/kit/values/ids'

export type RaterKey = 'self' | 'app1' | 'app2' | 'reviewer'

/** One of the people who rate an employee. `raters` lists them in the order in which they rate. */
export interface Rater {
  key: RaterKey
  /** The number of this rater in requests. */
  person: 0 | 1 | 2 | 3
  name: string
  /** The field of the employee's record that contains this rater's id. */
  field?: 'appraiser1' | 'appraiser2' | 'reviewer'
}

export const raters: readonly Rater[] = [
  { key: 'self', person: 0, name: 'Self' },
  { key: 'app1', person: 1, name: 'Appraiser 1', field: 'appraiser1' },
  { key: 'app2', person: 2, name: 'Appraiser 2', field: 'appraiser2' },
  { key: 'reviewer', person: 3, name: 'Reviewer', field: 'reviewer' },
]

/** Which ratings the tenant has switched on. The reviewer's are always on. */
export type RatingSettings = Record<RaterKey, boolean>

export const ALL_ON: RatingSettings = { self: true, app1: true, app2: true, reviewer: true }

/** The ids of the people who rate an employee. */
export interface RatedBy {
  appraiser1: Id | null
  appraiser2: Id | null
  reviewer: Id | null
}

const isSame = (one: Id | null, other: Id | null) => sameId(one ?? 0, other ?? 0)

/**
 * Returns which raters an employee has. Someone with several roles rates only once: as the reviewer, or
 * otherwise as Appraiser 1.
 */
export function ratedBy({ appraiser1, appraiser2, reviewer }: RatedBy): Record<RaterKey, boolean> {
  const isSet = (id: Id | null) => !isBlank(id) && Number(id) !== 0
  return {
    self: true,
    app1: isSet(appraiser1) && !isSame(appraiser1, reviewer),
    app2: isSet(appraiser2) && !isSame(appraiser2, appraiser1) && !isSame(appraiser2, reviewer),
    reviewer: isSet(reviewer),
  }
}
