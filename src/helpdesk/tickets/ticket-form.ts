import { now, readTimeStamp, STORED_MOMENT } from '@/kit/values/dates'
import type { Attachment } from '@/kit/values/files'
import { sameId, toIds, type Id } from '@/kit/values/ids'
import type { StoredService } from '../services/service'
import type { ReadTicket } from './ticket'

/** A service as it is in the list of services. */
export type ListedService = StoredService & { id: Id; sla_reslove_tme: number | null }

export interface TicketForm {
  service_category_id: Id | null
  service_id: Id | null
  service_dept: Id[]
  person_incharge: Id[]
  description: string
  file_details: Attachment[]
  excepted_response_date: string | null
  excepted_close_date: string | null
}

export const blankTicket = (): TicketForm => ({
  service_category_id: null,
  service_id: null,
  service_dept: [],
  person_incharge: [],
  description: '',
  file_details: [],
  excepted_response_date: null,
  excepted_close_date: null,
})

/** Returns a moment in the form in which it is saved. The server may send it with a "T". */
export const storedMoment = (sent: string | null | undefined) =>
  readTimeStamp(sent)?.format(STORED_MOMENT) ?? null

export const formOfTicket = (ticket: ReadTicket): TicketForm => ({
  service_category_id: ticket.service_category_id,
  service_id: ticket.service_id,
  service_dept: toIds(ticket.service_dept),
  person_incharge: toIds(ticket.person_incharge),
  description: ticket.description ?? '',
  file_details: ticket.file_details ?? [],
  excepted_response_date: storedMoment(ticket.excepted_response_date),
  excepted_close_date: storedMoment(ticket.excepted_close_date),
})

/** Whether the tickets of a service are assigned automatically. */
export const assignsAutomatically = ({ assign_type, cat_assgn }: ListedService) =>
  Boolean(assign_type) && !cat_assgn

/** Returns who can get a ticket automatically: first the persons in charge, then the secondary users. */
export const candidatesOf = (
  { person_incharge, secondary_users }: ListedService,
  users: readonly { id: Id }[],
  except: Id | null,
): Id[] => {
  const found = [...toIds(person_incharge), ...toIds(secondary_users)]
  return [...new Set(found)].filter((id) => !sameId(id, except) && users.some((user) => sameId(user.id, id)))
}

export const END_OF_DAY = '23:59:59'

/**
 * Returns the picked day with the previous time. Without one, or if that moment has passed, it is the end of
 * the day.
 */
export function pickedMoment(day: string | null, before: string | null, at = now()) {
  if (!day) return null
  const moment = `${day} ${before?.slice(11) || END_OF_DAY}`
  return moment > at ? moment : `${day} ${END_OF_DAY}`
}
