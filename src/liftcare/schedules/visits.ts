import { sameId } from '@/kit/values/ids'
import { addDays, addMonths } from './days'
import type { LiftEntry, Visit } from './lift-entry'

/** Months from one visit to the next. Visits of other frequencies have no days of their own. */
const MONTHS_BETWEEN: Readonly<Record<string, number>> = {
  Monthly: 1,
  'Alternate Month': 2,
  Quarterly: 3,
  'Half Yearly': 6,
  Annual: 12,
  '270 Days': 9,
}

/** What the back end tells of the visits that belong to a lift's policy. */
export interface PolicyVisit {
  mandatory_flag: number | null
  frequency_id: number
  frequency_name: string
  visit_type_id: number
  visit_type_name: string
  amc_date_add: number | null
}

/** What the policy of a lift promises. */
export interface LiftPolicy {
  id: number
  visit_schedule: PolicyVisit[]
}

/** The visits that every quotation and contract of a lift carries. */
export const visitsOfPolicy = (
  lift: Pick<Visit, 'lift_id' | 'policy_name'>,
  policies: readonly LiftPolicy[],
): Visit[] =>
  (policies.find(({ id }) => sameId(id, lift.lift_id))?.visit_schedule ?? [])
    .filter(({ mandatory_flag }) => Number(mandatory_flag) === 1)
    .map(({ frequency_id, frequency_name, visit_type_id, visit_type_name, amc_date_add }) => ({
      lift_id: lift.lift_id,
      policy_name: lift.policy_name,
      frequency_id,
      frequency_name,
      visit_type_id,
      visit_type_name,
      amc_date_add: Number(amc_date_add) || 0,
      start_date: null,
      end_date: null,
      frequency_dates: [],
    }))

/** The days of visits as long as one `fits`. */
function visitDays({ start_date, frequency_name, amc_date_add }: Visit, fits: (day: string) => boolean) {
  const months = Object.hasOwn(MONTHS_BETWEEN, frequency_name) ? MONTHS_BETWEEN[frequency_name]! : 0
  const days: string[] = []
  if (!start_date || !months) return days
  for (let day = addDays(start_date, amc_date_add); fits(day); day = addMonths(day, months)) days.push(day)
  return days
}

/** A lift whose visits follow its periods again, the last day included. A lift without a span keeps them as they are. */
export function withVisitsInSpan(lift: LiftEntry): LiftEntry {
  const { total_start_date: start_date, total_end_date: end_date } = lift
  if (!start_date || !end_date) return lift
  const visit_schedule = lift.visit_schedule.map((visit) => {
    const spanned = { ...visit, start_date, end_date }
    return { ...spanned, frequency_dates: visitDays(spanned, (day) => day <= end_date) }
  })
  return { ...lift, visit_schedule }
}

/** A stored lift whose visits go on through all its periods: then somebody comes on the last day as well. */
export function withDaysAsPlanned(lift: LiftEntry): LiftEntry {
  const spanned = withVisitsInSpan(lift).visit_schedule
  const isWhole = ({ start_date, end_date }: Visit) =>
    start_date === lift.total_start_date && end_date === lift.total_end_date
  return {
    ...lift,
    visit_schedule: lift.visit_schedule.map((visit, place) => (isWhole(visit) ? spanned[place]! : visit)),
  }
}

/** Visits that fall on the days between two periods: none on the first day, and none every 270 days. */
export function withLaterDays(visit: Visit): Visit {
  const { start_date, end_date, frequency_name } = visit
  const months = frequency_name === '270 Days' ? 0 : (MONTHS_BETWEEN[frequency_name] ?? 0)
  if (!start_date || !end_date || !months) return { ...visit, frequency_dates: [] }
  const later = { ...visit, start_date: addMonths(start_date, months), amc_date_add: 0 }
  return { ...visit, frequency_dates: visitDays(later, (day) => day < end_date) }
}

/** A visit whose start was chosen by itself: nobody comes on its last day. */
export const withOwnDays = (visit: Visit): Visit => ({
  ...visit,
  frequency_dates: visitDays(visit, (day) => visit.end_date !== null && day < visit.end_date),
})
