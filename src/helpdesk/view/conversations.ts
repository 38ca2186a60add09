import type { ShownMessage } from '@/kit/conversation/message'
import { shownMoment } from '@/kit/values/dates'
import { sameId, toIds, type Id } from '@/kit/values/ids'
import type { ReadTicket } from '../tickets/ticket'

export interface Message {
  id: Id
  /** The number of the ticket. */
  ticket_no?: string
  description: string
  raised_by: Id
  /** Empty if the ticket had no assignees yet. */
  raised_to: Id[] | null
  raised_date: string
  read_by: Id[] | null
}

const includes = (ids: readonly Id[] | null, id: Id) => toIds(ids).some((other) => sameId(other, id))

/** Returns the people of a ticket, each once: the raiser, the persons in charge and the assignees. */
export function ticketPeople(ticket: ReadTicket): Id[] {
  const people = [ticket.raised_by, ...(ticket.person_incharge ?? []), ...(ticket.assigned_to ?? [])]
  return people.filter((id, place) => people.findIndex((other) => sameId(other, id)) === place)
}

/**
 * Returns the messages between two people. Those without a recipient are in all conversations of the author.
 */
export function conversation(messages: readonly Message[], user: Id, other: Id) {
  const isFrom = (message: Message, writer: Id, reader: Id) =>
    sameId(message.raised_by, writer) && (!message.raised_to?.length || includes(message.raised_to, reader))
  return messages
    .filter((message) => isFrom(message, user, other) || isFrom(message, other, user))
    .toSorted((a, b) => a.raised_date.localeCompare(b.raised_date) || Number(a.id) - Number(b.id))
}

/** Returns the messages of an author that the user has not read yet. */
export const unread = (messages: readonly Message[], user: Id, writer: Id) =>
  conversation(messages, user, writer).filter(
    (message) => sameId(message.raised_by, writer) && !includes(message.read_by, user),
  )

/** Returns a message in the form in which the conversation shows it. */
export const shownMessage = (message: Message, user: Id): ShownMessage => ({
  content: message.description,
  date: shownMoment(message.raised_date),
  me: sameId(message.raised_by, user) ? 1 : 0,
})
