import { useRecordList } from '@/frame/requests/record-list'
import { session } from '@/frame/session/session'
import { today } from '@/kit/values/dates'
import type { Id } from '@/kit/values/ids'

/** A launched appraisal period, in which employees are rated. */
export interface LaunchedPeriod {
  year: string
  apptype: string
  appflag: string
  /** The name shown to users, such as "Q2 2026-27". */
  year_reviews: string
  /** Ratings open on the day after this date. */
  selffromdt: string
  reviewer_status: number | null
}

export const useLaunchedPeriods = (employee: () => Id) =>
  useRecordList<LaunchedPeriod>('launchedAppsforAppraisal', {
    params: () => ({ entity_id: session.text('ENTITY_ID'), employee_id: employee() }),
  })

export const hasOpened = ({ selffromdt }: LaunchedPeriod) => today() > selffromdt

/** Returns the period that opened last, or undefined if none has opened yet. */
export const latestOpened = (periods: readonly LaunchedPeriod[]) =>
  periods
    .filter(hasOpened)
    .toSorted((one, other) => one.selffromdt.localeCompare(other.selffromdt))
    .at(-1)

/** Returns the parameters that identify a period in requests. */
export const periodKey = ({
  appflag,
  apptype,
  year,
}: Pick<LaunchedPeriod, 'appflag' | 'apptype' | 'year'>) => ({ appflag, apptype, year })
