import { syncReportRows } from '@/analytics/report-sync'
import { knownLeavers } from '@/approvals/leavers'
import { screen_auth } from '@/frame/session/rights'
import { session } from '@/frame/session/session'
import { global_push_toast } from '@/kit/messages/toast'
import { createOnce } from '@/kit/requests/create-once'
import { logFailure } from '@/kit/requests/log'
import { ExplainedError, reasonOf } from '@/kit/requests/save-failure'
import { isSameMoment, today } from '@/kit/values/dates'
import { sameId, sameValues, toIds, type Id } from '@/kit/values/ids'
import { leastLoadedAssigner } from './least-loaded'
import { listTickets } from './listed-tickets'
import { slaText } from './sla-due'
import type { ReadTicket, Ticket } from './ticket'
import {
  assignsAutomatically,
  candidatesOf,
  END_OF_DAY,
  type ListedService,
  type TicketForm,
} from './ticket-form'
import { changeTicket, createTicket } from './ticket-writes'

type NewTicket = Partial<Ticket>

/** Returns the record for a new ticket. */
export const newTicket = (form: TicketForm, service: ListedService, department_id: Id | null): NewTicket => ({
  department_id,
  ...form,
  service_category_id: form.service_category_id!,
  service_id: form.service_id!,
  is_auto: Boolean(service.assign_type),
  raised_by: session.text('USER_ID'),
  created_by: session.text('USER_ID'),
  raised_date: today(),
  entity: session.number('ENTITY_ID')!,
  sla: slaText(service.sla_reslove_tme),
})

/**
 * Returns the persons in charge of a new ticket without those who have left. Throws if everyone in charge of
 * the service has left and no one else was chosen. `advice` says how to choose someone.
 */
export async function stillInCharge(
  chosen: Id[],
  service: ListedService,
  users: readonly { id: Id }[],
  advice: string,
): Promise<Id[]> {
  const people = chosen.length ? chosen : toIds(service.person_incharge)
  if (people.every((id) => users.some((user) => sameId(user.id, id)))) return chosen
  const left = await knownLeavers()
  const isStaying = (id: Id) => !left.has(String(id))
  const isAssigned =
    assignsAutomatically(service) && candidatesOf(service, users, session.number('USER_ID')).length > 0
  if (!people.some(isStaying) && !isAssigned)
    throw new ExplainedError(`Everyone in charge of this service has left. ${advice}`)
  return chosen.filter(isStaying)
}

/** Returns the tickets of the same day that match the one sent. */
async function findTickets({ raised_date: day, entity, ...sent }: NewTicket) {
  const tickets = await listTickets<ReadTicket>({ from: day, to: day, entity })
  return tickets.filter(
    (ticket) =>
      sameValues(ticket, sent, 'service_id', 'raised_by', 'description') &&
      isSameMoment(ticket.excepted_close_date, sent.excepted_close_date),
  )
}

/**
 * Whether the closing date identifies a ticket. Calculated dates are exact to the second, but one picked by
 * hand may mean the end of a day.
 */
const isUnique = ({ excepted_close_date: date }: NewTicket) => Boolean(date) && !date!.endsWith(END_OF_DAY)

/** Returns a function that saves a new ticket. Retries do not add a second one. */
export function ticketCreator(event: 'raised' | 'raisedInMeeting') {
  const creation = (known?: () => []) =>
    createOnce({
      find: findTickets,
      known,
      create: (ticket: NewTicket) => createTicket(event, ticket),
      change: ({ id }, ticket) => changeTicket('changed', id, ticket),
    })
  let create: ReturnType<typeof creation> | undefined

  return (ticket: NewTicket) => {
    if (!create?.tried()) create = creation(isUnique(ticket) ? () => [] : undefined)
    return create(ticket)
  }
}

/** Returns what to add to the message if a new ticket reaches no one. */
function adviceFor({ person_incharge }: NewTicket, service: ListedService) {
  if (toIds(person_incharge).length || assignsAutomatically(service)) return ''
  const mayEdit = screen_auth('SCN_TKT_TICKETS', 'edit_screen')
  return `. No one is in charge of it yet.${mayEdit ? ' Choose someone with "Edit".' : ''}`
}

/**
 * Returns a function that raises a ticket, and assigns it if its service does so automatically. Retries do
 * not raise a second one.
 */
export function ticketRaiser() {
  const create = ticketCreator('raised')

  return async function raise(ticket: NewTicket, service: ListedService, users: readonly { id: Id }[]) {
    const record = await create(ticket)
    syncReportRows('Tickets', record.id)
    global_push_toast('success', `Ticket Saved Successfully${adviceFor(ticket, service)}`)
    if (!assignsAutomatically(service)) return
    const candidates = candidatesOf(service, users, session.number('USER_ID'))
    try {
      await leastLoadedAssigner({ ...(ticket as Ticket), ...record }, candidates)()
    } catch (error) {
      // The ticket is saved, so this is no reason to raise it again.
      logFailure('Assigning a new ticket', error)
      global_push_toast('error', `${record.tkt_id} was raised, but not assigned. ${reasonOf(error)}`)
    }
  }
}
