import { dayjs, readTimeStamp, today } from '@/kit/values/dates'
import type { LiftFields } from './lift'

type Dated = Pick<LiftFields, 'reference_type' | 'cust_handover_date' | 'year_of_installation'>

/**
 * The whole years that a lift has on a day: since it was handed over, or since the year of its installation where its
 * reference comes from elsewhere. Null as long as that is not known.
 */
export function liftAge(lift: Dated, day = today()): number | null {
  if (!lift.reference_type) return null
  const { cust_handover_date, year_of_installation } = lift
  const start = lift.reference_type === 'LO' ? cust_handover_date : `${year_of_installation}-01-01`
  const begun = readTimeStamp(start)
  return begun && dayjs(day).diff(begun.startOf('day'), 'year')
}
