import { sameId } from '@/kit/values/ids'
import { addDays, addMonths } from './days'
import type { LiftEntry, Visit } from './lift-entry'

/** Months between two visits. Visits with any other frequency have no dates. */
const MONTHS_BETWEEN: Readonly<Record<string, number>> = {
  Monthly: 1,
  'Alternate Month': 2,
  Quarterly: 3,
  'Half Yearly': 6,
  Annual: 12,
  '270 Days': 9,
}

/** Whether visits with this frequency have dates. */
export const isPlanned = ({ frequency_name }: Pick<Visit, 'frequency_name'>) =>
  Object.hasOwn(MONTHS_BETWEEN, frequency_name)

/** A type of visit that belongs to a lift's policy. */
export interface PolicyVisit {
  mandatory_flag: number | null
  frequency_id: number
  frequency_name: string
  visit_type_id: number
  visit_type_name: string
  amc_date_add: number | null
}

/** The visits that belong to a lift's policy; `id` is that of the lift. */
export interface LiftPolicy {
  id: number
  visit_schedule: PolicyVisit[]
}

/** Returns the mandatory visits of a lift's policy, still without dates. */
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

/** Returns the dates of a visit for as long as they pass `fits`. */
function visitDays({ start_date, frequency_name, amc_date_add }: Visit, fits: (day: string) => boolean) {
  const months = isPlanned({ frequency_name }) ? MONTHS_BETWEEN[frequency_name]! : 0
  const days: string[] = []
  if (!start_date || !months) return days
  for (let day = addDays(start_date, amc_date_add); fits(day); day = addMonths(day, months)) days.push(day)
  return days
}

/**
 * Lets the visits of a lift run through all its periods, including the last day. Without a first and last
 * day, they stay as they are.
 */
export function withVisitsInSpan(lift: LiftEntry): LiftEntry {
  const { total_start_date: start_date, total_end_date: end_date } = lift
  if (!start_date || !end_date) return lift
  const visit_schedule = lift.visit_schedule.map((visit) => {
    const spanned = { ...visit, start_date, end_date }
    return { ...spanned, frequency_dates: visitDays(spanned, (day) => day <= end_date) }
  })
  return { ...lift, visit_schedule }
}

/** Recalculates visits that run through all periods of a lift, up to and including its last day. */
export function withDaysAsPlanned(lift: LiftEntry): LiftEntry {
  const spanned = withVisitsInSpan(lift).visit_schedule
  const isWhole = ({ start_date, end_date }: Visit) =>
    start_date === lift.total_start_date && end_date === lift.total_end_date
  return {
    ...lift,
    visit_schedule: lift.visit_schedule.map((visit, place) => (isWhole(visit) ? spanned[place]! : visit)),
  }
}

/** Returns the visit with only the dates between its first and last day. Visits every 270 days get none. */
export function withLaterDays(visit: Visit): Visit {
  const { start_date, end_date, frequency_name } = visit
  const months = frequency_name === '270 Days' ? 0 : (MONTHS_BETWEEN[frequency_name] ?? 0)
  if (!start_date || !end_date || !months) return { ...visit, frequency_dates: [] }
  const later = { ...visit, start_date: addMonths(start_date, months), amc_date_add: 0 }
  return { ...visit, frequency_dates: visitDays(later, (day) => day < end_date) }
}

/** Recalculates the dates of a visit with its own start date. Its last day is excluded. */
export const withOwnDays = (visit: Visit): Visit => ({
  ...visit,
  frequency_dates: visitDays(visit, (day) => visit.end_date !== null && day < visit.end_date),
})
