import { dayjs, readTimeStamp, today } from '@/kit/values/dates'
import type { LiftFields } from './lift'

type Dated = Pick<LiftFields, 'reference_type' | 'cust_handover_date' | 'year_of_installation'>

/**
 * Returns the age of a lift in whole years, or null if it is unknown. "LO" lifts count from the customer
 * handover, all others from their year of installation.
 */
export function liftAge(lift: Dated, day = today()): number | null {
  if (!lift.reference_type) return null
  const { cust_handover_date, year_of_installation } = lift
  const start = lift.reference_type === 'LO' ? cust_handover_date : `${year_of_installation}-01-01`
  const begun = readTimeStamp(start)
  return begun && dayjs(day).diff(begun.startOf('day'), 'year')
}
