/*
 * Describes the columns of a visit table, whose `shows` functions take a visit and its lift.
 */
import type { Visit } from './lift-entry'
import type { PlacedLift } from './lift-places'
import { orDash } from './shown'

const ofLift = (value: 'place' | 'lift_code' | 'policy_name', text: string) => ({
  value,
  text,
  spans: true,
  names: value === 'lift_code',
  // Ignores the visit, but keeps it as the first parameter, so that callers can pass the same
  // arguments to all columns.
  shows: (_: Visit, lift: PlacedLift) => orDash(lift[value]),
})
const ofVisit = (value: 'visit_type_name' | 'frequency_name', text: string) => ({
  value,
  text,
  shows: (visit: Visit) => orDash(visit[value]),
})

/** The columns that identify a visit, both for reading and for editing. */
export const visitColumns = [
  ofLift('place', 'S.NO'),
  ofLift('lift_code', 'Lift Code'),
  ofLift('policy_name', 'Policy'),
  ofVisit('visit_type_name', 'Visit Type'),
  ofVisit('frequency_name', 'Frequency'),
]
