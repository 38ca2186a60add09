import type { Id } from '@/kit/values/ids'
import { dayjs } from '@/kit/values/dates'

/** A ticket in a technician's work list. */
export interface WorkTicket {
  ticket_id: Id
  request_id: Id
  ticket_category: string | null
  /** The day on which the ticket was assigned, or null if it is unassigned. */
  assigned_date: string | null
  status: string
  branch: string | null
  route_no: string | null
  location: string | null
  lift_code: string | null
  customername: string | null
  buildingname: string | null
  blockwing: string | null
  streetsector: string | null
  city_name: string | null
  contact_number: string | null
  contact_person_name: string | null
  contact_person_number: string | null
  customer_comment: string | null
}

/** Returns the address of the ticket's lift. */
export const placeOf = ({ buildingname, blockwing, streetsector, city_name }: WorkTicket) =>
  [buildingname, blockwing, streetsector, city_name].filter(Boolean).join(', ')

export const WORK_LISTS = {
  today: 'Today',
  pending: 'Pending',
  paused: 'Paused',
  previous: 'Previous',
  closed: 'Closed',
}
export type WorkList = keyof typeof WORK_LISTS

/**
 * Sorts the tickets into lists, latest first. A ticket can be in several; one without a date is "previous".
 */
export function splitTickets(tickets: readonly WorkTicket[], today: string): Record<WorkList, WorkTicket[]> {
  const latestFirst = tickets.toSorted((one, other) =>
    (other.assigned_date ?? '').localeCompare(one.assigned_date ?? ''),
  )
  const those = (fits: (ticket: WorkTicket) => boolean) => latestFirst.filter(fits)
  return {
    today: those(({ assigned_date }) => assigned_date === today),
    pending: those(({ status }) => status !== 'Closed' && status !== 'Cancel'),
    paused: those(({ status }) => status === 'Pause'),
    previous: those(({ assigned_date }) => assigned_date !== today),
    closed: those(({ status }) => status === 'Closed'),
  }
}

/** Whether a ticket contains the text in what its card shows first, or in its customer. */
export function matches(ticket: WorkTicket, text: string): boolean {
  const { request_id, lift_code, ticket_category, status, customername, location } = ticket
  const shown = [request_id, lift_code, ticket_category, status, customername, location, placeOf(ticket)]
  const wanted = text.toLowerCase()
  return shown.some((part) => part?.toString().toLowerCase().includes(wanted))
}

/** How far the users' clocks are ahead of the server, in minutes. */
const AHEAD = 5 * 60 + 30

/** Returns the server time in the time zone of its users, or null if it is invalid. */
export function serverClock(text: string): { day: string; time: string } | null {
  const utc = new Date(`${text.slice(0, 19)}Z`)
  if (Number.isNaN(Number(utc))) return null
  const shifted = new Date(Number(utc) + AHEAD * 60_000)
  const local = dayjs(shifted.toISOString().slice(0, 19))
  return { day: local.format('MMM D, YYYY'), time: local.format('h:mm A') }
}
