import { sameId, type Id } from '@/kit/values/ids'
import { sameText } from '@/kit/values/same-text'
import type { RatingLevel } from '../scorecard/rating-set'

/** One number, or two from the lower to the higher: "3", "3-4". */
export function ratingRule(value: unknown): true | string {
  const [, from, to] = /^\s*(\d+(?:\.\d+)?)(?:\s*-\s*(\d+(?:\.\d+)?))?\s*$/.exec(String(value ?? '')) ?? []
  const fits = from !== undefined && (to === undefined || Number(to) > Number(from))
  return fits || 'Enter a number or a range, such as 3-4'
}

/** Targets are laid over one level, from which the others follow. */
export const isBase = ({ changeflag }: RatingLevel) => changeflag === 'Y'

/** Targets and plans tell the levels apart by their descriptions. */
export const descriptionRule =
  (levels: readonly RatingLevel[], id: Id | null) =>
  (value: unknown): true | string => {
    const taken = levels.some((level) => !sameId(level.id, id) && sameText(level.description, value))
    return !taken || 'Another level has this description'
  }
