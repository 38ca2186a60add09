import { useRecordList } from '@/frame/requests/record-list'
import { session } from '@/frame/session/session'
import { today } from '@/kit/values/dates'
import type { Id } from '@/kit/values/ids'

/** A period in which people are being rated. */
export interface LaunchedPeriod {
  year: string
  apptype: string
  appflag: string
  /** What people call it: "Q2 2026-27". */
  year_reviews: string
  /** Ratings open on the day after. */
  selffromdt: string
  reviewer_status: number | null
}

export const useLaunchedPeriods = (employee: () => Id) =>
  useRecordList<LaunchedPeriod>('launchedAppsforAppraisal', {
    params: () => ({ entity_id: session.text('ENTITY_ID'), employee_id: employee() }),
  })

export const hasOpened = ({ selffromdt }: LaunchedPeriod) => today() > selffromdt

/** Names a period in every request about it. */
export const periodKey = ({
  appflag,
  apptype,
  year,
}: Pick<LaunchedPeriod, 'appflag' | 'apptype' | 'year'>) => ({ appflag, apptype, year })
