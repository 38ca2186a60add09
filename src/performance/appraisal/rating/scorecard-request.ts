import type { Id } from '@/kit/values/ids'

/** Whose ratings to open, for which period and in which role: 0 only shows the self-ratings, 1 to 3 rate. */
export interface ScorecardRequest {
  entity_id: string
  personType: 0 | 1 | 2 | 3
  department_id: Id
  sub_department_id: Id
  employee_id: Id
  appflag: string
  apptype: string
  year: string
  year_reviews: string
}

/** Returns the request in an address, or null if it is invalid. The server checks who may see the ratings. */
export function requestOf(text: unknown): ScorecardRequest | null {
  try {
    const asked = JSON.parse(String(text)) as Partial<ScorecardRequest> | null
    const isWhole = asked?.employee_id && asked.appflag && asked.apptype && asked.year
    return isWhole && [0, 1, 2, 3].includes(Number(asked.personType))
      ? ({ ...asked, personType: Number(asked.personType) } as ScorecardRequest)
      : null
  } catch {
    return null
  }
}
