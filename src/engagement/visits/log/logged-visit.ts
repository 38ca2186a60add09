/*
 * Cuts a visit down to the fields that a logged visit uses, and passes its times through
 * `fullTime` for saving.
 */
import { fullTime } from '@/kit/values/time-of-day'
import type { VisitPlan } from '../visit'

const FIELDS = [
  'company',
  'contact_person',
  'designation',
  'mobile_no',
  'email',
  'in_time',
  'sat_date',
  'out_time',
  'location',
  'other_notes',
  'purpose_of_meeting',
  'interested_in',
] as const satisfies (keyof VisitPlan)[]

/** A logged visit. Its `contact_person` is a name, not the id of a customer. */
export type LoggedVisit = Pick<VisitPlan, (typeof FIELDS)[number]>

/**
 * A missing field becomes null, while an empty string stays as it is.
 */
export const toLogged = (visit: VisitPlan) =>
  Object.fromEntries(FIELDS.map((field) => [field, visit[field] ?? null])) as unknown as LoggedVisit

/**
 * The times come after the spread so that they replace the unconverted ones.
 */
export const loggedBody = (visit: LoggedVisit) => ({
  ...visit,
  in_time: fullTime(visit.in_time),
  out_time: fullTime(visit.out_time),
})
