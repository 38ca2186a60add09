import { isBlank, sameId, type Id } from '@/kit/values/ids'

export interface RatingLevel {
  id: Id
  description: string
  /** A number or a range, such as "3" or "3-4". */
  rating: string | number
  /** "Y" marks the tenant's base level. */
  changeflag: string | null
}

/** The rating level whose targets a scorecard shows, and the level above it. */
export interface RatingSet {
  rating_id: Id | null
  rating_superior_id: Id | 'no_rating_superior_id'
}

export const NO_RATING: RatingSet = { rating_id: null, rating_superior_id: 'no_rating_superior_id' }

/** Returns the base level of the employee's department, or else that of the tenant. */
export function ratingSet(
  levels: readonly RatingLevel[],
  departmentRatings: readonly { rating: Id | null }[],
) {
  const rating_id = departmentRatings.at(-1)?.rating
  if (isBlank(rating_id)) {
    return { ...NO_RATING, rating_id: levels.find(({ changeflag }) => changeflag === 'Y')?.id ?? null }
  }
  const rising = levels.toSorted((one, other) => Number(one.rating) - Number(other.rating) || 0)
  const place = rising.findIndex(({ id }) => sameId(id, rating_id))
  const superior = place < 0 ? undefined : rising[place + 1]?.id
  return { rating_id, rating_superior_id: superior ?? NO_RATING.rating_superior_id } as RatingSet
}

/** The order in which one tenant wants to see its KPIs, by department. All other KPIs follow. */
const ORDERS: Record<string, Record<string, string[]>> = {
  sorvik: {
    'Partner Retail': ['0009', '0004', '0005', '0008', '0010', '0012', '0013'],
    Retail: '0005 0009 0004 0001 0002 0016 0006 0010 0017 0007 0015 0018'.split(' '),
  },
}

/** Returns the codes of the KPIs that come first. */
export const fixedKpiOrder = (tenant: string, department: string): string[] =>
  (ORDERS[tenant]?.[department] ?? []).map((number) => `KPI${number}`)
