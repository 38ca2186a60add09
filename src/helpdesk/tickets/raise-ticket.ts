import { syncReportRows } from '@/analytics/report-sync'
import { session } from '@/frame/session/session'
import { global_push_toast } from '@/kit/messages/toast'
import { createOnce } from '@/kit/requests/create-once'
import { logFailure } from '@/kit/requests/log'
import { reasonOf } from '@/kit/requests/save-failure'
import { today } from '@/kit/values/dates'
import { sameValues, type Id } from '@/kit/values/ids'
import { leastLoadedAssigner } from './least-loaded'
import { listTickets } from './listed-tickets'
import { slaText } from './sla-due'
import type { ReadTicket, Ticket } from './ticket'
import { assignsItself, candidatesOf, END_OF_DAY, type ListedService, type TicketForm } from './ticket-form'
import { changeTicket, createTicket } from './ticket-writes'

type NewTicket = Partial<Ticket>

/** The record of a new ticket. */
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

/** The tickets of the same day that look like the one sent. */
async function findTickets({ raised_date: day, entity, ...sent }: NewTicket) {
  const tickets = await listTickets<ReadTicket>({ from: day, to: day, entity })
  return tickets.filter((ticket) =>
    sameValues(ticket, sent, 'service_id', 'raised_by', 'description', 'excepted_close_date'),
  )
}

/** Dates are reckoned to the second, and no older ticket has the same; one picked by hand can mean the end of a day. */
const isUnique = ({ excepted_close_date: date }: NewTicket) => Boolean(date) && !date!.endsWith(END_OF_DAY)

/** Stores one ticket, however often its user has to try. */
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

/** Raises one ticket, however often its user has to try, and gives it away where its service does so by itself. */
export function ticketRaiser() {
  const create = ticketCreator('raised')

  return async function raise(ticket: NewTicket, service: ListedService, users: readonly { id: Id }[]) {
    const record = await create(ticket)
    syncReportRows('Tickets', record.id)
    global_push_toast('success', 'Ticket Saved Successfully')
    if (!assignsItself(service)) return
    const candidates = candidatesOf(service, users, session.number('USER_ID'))
    try {
      await leastLoadedAssigner(record.id, candidates)()
    } catch (error) {
      // The ticket is there: nobody must raise it once more.
      logFailure('Assigning a new ticket', error)
      global_push_toast('error', `${record.tkt_id} was raised, but not assigned. ${reasonOf(error)}`)
    }
  }
}
