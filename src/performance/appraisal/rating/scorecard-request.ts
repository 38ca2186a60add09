import type { Id } from '@/kit/values/ids'

/** Whose ratings are opened, for which period, and by whom: 0 looks at the reportee's own, 1 to 3 rate. */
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

/** The request that an address carries; null when it is none. Who may rate is decided by the back end all the same. */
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
