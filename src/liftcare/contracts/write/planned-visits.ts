import type { LiftEntry, Visit } from '../../schedules/lift-entry'

export interface PlannedVisit {
  lift: LiftEntry
  visit: Visit
  start_date: string
  visit_no: number
}

/** Returns all planned visits with their dates. Each type is numbered from 1 to `top`, over and over. */
export const plannedVisits = (lifts: readonly LiftEntry[], top: (visit: Visit) => number): PlannedVisit[] =>
  lifts.flatMap((lift) =>
    lift.visit_schedule.flatMap((visit) =>
      visit.frequency_dates.map((start_date, place) => ({
        lift,
        visit,
        start_date,
        visit_no: (place % top(visit)) + 1,
      })),
    ),
  )

const VISITS_IN_CYCLE: Readonly<Record<string, number>> = {
  Monthly: 12,
  'Alternate Month': 6,
  Quarterly: 4,
  'Half Yearly': 2,
  Annual: 2,
}

/**
 * Returns the highest number for each type of visit, because the number determines the checklist. `rarest` is
 * the one for visits every "270 Days".
 */
export const byChecklist =
  (rarest: number) =>
  ({ frequency_name }: Visit): number =>
    VISITS_IN_CYCLE[frequency_name] ?? rarest

export const byYear = () => 12
