import { today } from '@/kit/values/dates'
import { fullTime } from '@/kit/values/time-of-day'
import { toId, type Id } from '@/kit/values/ids'
import { isOn } from '@/kit/values/switches'

export type VisitStatus = 'Scheduled' | 'Attended' | 'Cancelled'

/** The fields of a visit that every list contains. */
export interface Visit {
  id: Id
  company: string | null
  sat_date: string | null
  in_time: string | null
  status: VisitStatus | null
}

/** The plan of a visit. */
export interface VisitPlan {
  /** Whether the customer was chosen from the list. */
  existing: boolean
  /** The person to meet. */
  name: string | null
  email: string | null
  mobile_no: string | null
  sat_date: string | null
  in_time: string | null
  out_time: string | null
  location: string | null
  other_notes: string | null
  company: string | null
  assign_to_team_member: Id | null
  assign_tome: Id | null
  purpose_of_meeting: Id | null
  interested_in: string | null
  designation: string | null
  /** The id of a customer as a string. Logged visits have a person's name here. */
  contact_person: string | null
}

const TEXTS = [
  'name',
  'email',
  'mobile_no',
  'location',
  'other_notes',
  'company',
  'interested_in',
  'designation',
  'contact_person',
  'out_time',
  'assign_to_team_member',
  'assign_tome',
  'purpose_of_meeting',
] as const satisfies (keyof VisitPlan)[]

/** Returns a new visit at the given date and time. */
export const newVisit = (today: string, time: string) =>
  ({
    existing: false,
    ...Object.fromEntries(TEXTS.map((field) => [field, ''])),
    sat_date: today,
    in_time: time,
  }) as VisitPlan

export const toPlan = ({ existing, sat_date, in_time, ...stored }: VisitPlan) =>
  ({
    existing: isOn(existing),
    ...Object.fromEntries(TEXTS.map((field) => [field, stored[field] || ''])),
    sat_date,
    in_time,
  }) as VisitPlan

/** The name of the customer whose visits have a fixed date and start time. */
const ATTENDANCE = 'Attendance'

export const isFixed = ({ company }: Pick<Visit, 'company'>) => company === ATTENDANCE

/** Returns the id of a visit's customer, or null. Logged visits name a person instead. */
export const customerOf = ({ contact_person }: Pick<VisitPlan, 'contact_person'>): Id | null => {
  const id = toId(contact_person)
  return typeof id === 'number' && id ? id : null
}

export const isLogged = ({ contact_person }: Pick<VisitPlan, 'contact_person'>) => {
  const person = toId(contact_person)
  return typeof person === 'string' && person !== ''
}

export interface Planned extends Pick<VisitPlan, 'assign_tome' | 'assign_to_team_member'> {
  id: Id
  created_by?: Id | null
}

/** Returns the id of the person who makes a visit: the assignee, or else the user who has planned it. */
export const visitorOf = ({ assign_tome, assign_to_team_member, created_by }: Omit<Planned, 'id'>) =>
  Number(assign_tome || assign_to_team_member || created_by)

/** Sorts visits: today's and later ones by date, followed by earlier ones with the latest first. */
export function dueFirst<Row extends Visit>(visits: readonly Row[]): Row[] {
  const startOf = ({ sat_date, in_time }: Row) => `${sat_date ?? ''} ${fullTime(in_time)}`
  const sorted = visits.toSorted((one, other) => startOf(one).localeCompare(startOf(other)))
  const isDue = ({ sat_date }: Row) => (sat_date ?? '') >= today()
  return [...sorted.filter(isDue), ...sorted.filter((visit) => !isDue(visit)).reverse()]
}

export interface Writer {
  user: string
  entity: string
}

/** Returns the fields to save. A visit that the user makes is not assigned to anyone else. */
export const visitBody = (plan: VisitPlan, { user, entity }: Writer) => ({
  existing: plan.existing,
  name: plan.name,
  email: plan.email,
  mobile_no: plan.mobile_no,
  sat_date: plan.sat_date,
  in_time: fullTime(plan.in_time),
  out_time: fullTime(plan.out_time),
  location: plan.location,
  other_notes: plan.other_notes,
  company: plan.company,
  assign_to_team_member: plan.assign_tome ? '' : plan.assign_to_team_member,
  assign_tome: plan.assign_tome || '',
  purpose_of_meeting: plan.purpose_of_meeting,
  interested_in: plan.interested_in,
  created_by: user,
  entity,
  designation: plan.designation,
  contact_person: plan.contact_person,
})

export interface Attendance {
  /** The day on which the visit began. */
  sat_date: string | null
  end_date: string | null
  out_time: string | null
  comments: string
  visittype_id: Id | ''
  pomeeting_id: Id | '' | null
}

/** Returns the request body for the attendance of a planned visit. */
export const attendanceBody = (attendance: Attendance, visit: Visit, { user, entity }: Writer) => ({
  out_time: fullTime(attendance.out_time),
  entity,
  comments: attendance.comments,
  sat_date: attendance.sat_date,
  end_date: attendance.end_date,
  closed_by: user,
  visits_id: visit.id,
  visittype_id: attendance.visittype_id,
  pomeeting_id: attendance.pomeeting_id,
  in_time: visit.in_time,
  company: visit.company,
  status: 'Attended',
})
