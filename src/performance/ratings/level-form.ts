import { sameId, type Id } from '@/kit/values/ids'
import { sameText } from '@/kit/values/same-text'
import type { RatingLevel } from '../scorecard/rating-set'

/** Accepts a number or an ascending range, such as "3" or "3-4". */
export function ratingRule(value: unknown): true | string {
  const [, from, to] = /^\s*(\d+(?:\.\d+)?)(?:\s*-\s*(\d+(?:\.\d+)?))?\s*$/.exec(String(value ?? '')) ?? []
  const fits = from !== undefined && (to === undefined || Number(to) > Number(from))
  return fits || 'Enter a number or a range, such as 3-4'
}

/** Whether this is the base level. Targets are set for it, and those of the other levels follow. */
export const isBase = ({ changeflag }: RatingLevel) => changeflag === 'Y'

/** Rejects a description that is taken, because saved targets identify their levels by it. */
export const descriptionRule =
  (levels: readonly RatingLevel[], id: Id | null) =>
  (value: unknown): true | string => {
    const taken = levels.some((level) => !sameId(level.id, id) && sameText(level.description, value))
    return !taken || 'Another level has this description'
  }
