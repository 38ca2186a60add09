import { $tenant } from '@/frame/http'
import { path } from '@/kit/requests/path'
import { changeShared } from '@/kit/requests/shared-record'
import { alike, type Id } from '@/kit/values/ids'
import type { ReadTicket, Ticket, TicketStatus } from './ticket'
import { changeTicket, type TicketEvent } from './ticket-writes'

export const readTicket = async (id: Id) =>
  (await $tenant.get<{ data: ReadTicket }>(path`tickets/${id}`)).data.data

const DEEDS: Record<TicketStatus | '', string> = {
  '': 'opened again',
  Assigned: 'assigned',
  'In progress': 'taken up',
  Hold: 'put on hold',
  Reopened: 'reopened',
  'Awaiting response': 'finished',
  Closed: 'closed',
  Cancelled: 'cancelled',
}

/** What others have done with a ticket since it was shown. */
export const doneMeanwhile = ({ ticket_status }: Pick<Ticket, 'ticket_status'>) =>
  `This ticket has been ${DEEDS[ticket_status ?? '']} meanwhile.`

/** The fields that tell a write of one's own, whose answer was lost, from somebody else's. */
const MARKS = ['ticket_status', 'assigned_to', 'hold_by', 'reopened_by', 'closed_by', 'cust_status'] as const

interface Limits {
  /** Whether its user may still do it, as the ticket stands now. */
  allows(now: ReadTicket): boolean
  /** Told when that is over: what the screen shows is out of date. */
  gone?(): unknown
}

/** Changes a ticket that others may have moved on since it was shown, however often its user has to try. */
export function ticketMover(id: Id, { allows, gone }: Limits) {
  const tried: Partial<Ticket>[] = []
  const isOwn = (now: ReadTicket) =>
    tried.some((sent) => sent.ticket_status && alike(now, sent, ...MARKS.filter((mark) => mark in sent)))

  const changeNow = <Answer>(write: (now: ReadTicket) => Promise<Answer>) =>
    changeShared({
      read: () => readTicket(id),
      obstacle(now) {
        if (allows(now) || isOwn(now)) return ''
        gone?.()
        return doneMeanwhile(now)
      },
      write,
    })

  return {
    /** The ticket as it stands now, before anything that belongs to its change is written. */
    look: () => changeNow(async (now) => now),
    change: (event: TicketEvent, fieldsOf: (now: ReadTicket) => Partial<Ticket>) =>
      changeNow((now) => {
        const fields = fieldsOf(now)
        tried.push(fields)
        return changeTicket(event, id, fields)
      }),
  }
}
