import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { rowsOrNone } from '@/kit/requests/list-of'
import { today } from '@/kit/values/dates'
import type { Id } from '@/kit/values/ids'

interface LaunchedPeriod {
  /** The name shown to users, such as "Q2 2026-27". */
  year_reviews: string
  reviewer_status: unknown
  /** Ratings open on the day after this date. */
  selffromdt?: string | null
}

/** Returns the names of the open appraisal periods in which an employee has not been fully rated yet. */
export async function readOpenRatings(employee_id: Id): Promise<string[]> {
  const params = { entity_id: session.text('ENTITY_ID'), employee_id }
  const request = $tenant.get('launchedAppsforAppraisal', { params, timeout: 5_000 })
  return (await rowsOrNone<LaunchedPeriod>(request))
    .filter(({ reviewer_status }) => Number(reviewer_status) !== 1)
    .filter(({ selffromdt }) => !selffromdt || today() > selffromdt)
    .map(({ year_reviews }) => year_reviews)
}

/** Returns a message about the appraisals that no one can finish once an employee is inactive. */
export async function unfinishedRatings(employee: Id): Promise<string> {
  const periods = await readOpenRatings(employee)
  return periods.length ? `Not fully rated yet: ${periods.join(', ')}.` : ''
}
