import { $tenant } from '@/frame/requests/http'
import { path } from '@/kit/requests/path'
import { recordOrRow } from '@/kit/requests/record-or-row'
import { ifListed } from '@/kit/requests/rejections'
import { FinalError } from '@/kit/requests/save-failure'
import { refreshed } from '@/kit/requests/shared-record'
import { sameValues, type Id } from '@/kit/values/ids'
import type { StoredCategory } from '../services/category'
import { knownTicket, noteTicket, type SeenTicket } from './known-tickets'
import { listedTicket } from './listed-tickets'
import type { ReadTicket, Ticket, TicketStatus } from './ticket'
import type { ListedService } from './ticket-form'
import { emptyToNull } from './empty-to-null'
import { changeTicket, type TicketEvent } from './ticket-writes'

async function one<Stored extends object>(address: string) {
  const { data } = await $tenant.get<{ data?: Stored }>(address)
  return data.data && emptyToNull(data.data)
}

/** Returns the service of a ticket, or undefined if the server does not return it. */
export const findService = async (id: Id) =>
  (await ifListed(one<ListedService>(path`service/${id}`))) ?? undefined

/** Returns the category of a ticket, or undefined if the server does not return it. */
export const findCategory = async (id: Id) =>
  (await ifListed(one<StoredCategory>(path`service_category/${id}`))) ?? undefined

/** Loads a ticket for its page. If it has to be taken from lists, its files and people can be missing. */
export const readTicket = (id: Id) =>
  recordOrRow(
    id,
    () => one<ReadTicket>(path`tickets/${id}`),
    () => rowsOf(id),
  )

const remembered = new WeakSet<ReadTicket>()

/** Whether a ticket was completed with what earlier pages knew. Others may have changed that since. */
export const isRemembered = (ticket: ReadTicket) => remembered.has(ticket)

async function rowsOf(id: Id): Promise<ReadTicket[]> {
  const listed = await listedTicket({ ...knownTicket(id), id }).catch(() => undefined)
  if (listed) noteTicket(listed)
  const known = knownTicket(id) as ReadTicket | undefined
  // A ticket that the user has only saved, but not seen since, lacks names and may have an outdated status.
  if (!known || (!listed && known.service === undefined)) return []
  const ticket = { ...known }
  remembered.add(ticket)
  const service = ticket.service_category_id ? undefined : await findService(ticket.service_id)
  if (service) ticket.service_category_id = service.service_category_id!
  return [ticket]
}

const ACTIONS: Record<TicketStatus | '', string> = {
  '': 'opened again',
  Assigned: 'assigned',
  'In progress': 'taken up',
  Hold: 'put on hold',
  Reopened: 'reopened',
  'Awaiting response': 'finished',
  Closed: 'closed',
  Cancelled: 'cancelled',
}

/** Returns a message that says what others have done with the ticket since it was shown. */
export const changedByOthers = ({ ticket_status }: Pick<Ticket, 'ticket_status'>) =>
  `This ticket has been ${ACTIONS[ticket_status ?? '']} in the meantime.`

/** The fields that distinguish the user's own change, after a lost response, from someone else's. */
const MARKS = ['ticket_status', 'assigned_to', 'hold_by', 'reopened_by', 'closed_by', 'cust_status'] as const

interface Limits {
  /** Whether the user may still make the change to the ticket as it is now. */
  allows(now: ReadTicket): boolean
  /** Called if the change is no longer allowed, because the screen is then out of date. */
  gone?(): unknown
}

/** Changes a ticket unless others have changed it since. Retries recognise the user's own earlier attempts. */
export function ticketMover(ticket: ReadTicket, { allows, gone }: Limits) {
  const tried: Partial<Ticket>[] = []
  /** The ticket as the last check returned it. Some fields may be missing. */
  let seen: Partial<SeenTicket> = {}
  let now = ticket
  let hasFailed = false
  const isOwn = () =>
    tried.some(
      (sent) =>
        sent.ticket_status && sameValues(seen, sent, ...MARKS.filter((mark) => mark in sent && mark in seen)),
    )

  /** Checks whether the change is still allowed. Runs before all requests of the change. */
  async function look() {
    const stored = await refreshed(ticket, async () => (seen = (await listedTicket(ticket)) ?? {}))
    if (!allows(stored) && !isOwn()) {
      gone?.()
      throw new FinalError(changedByOthers(stored))
    }
    now = stored
    hasFailed = false
  }

  /**
   * Sends one of several changes after a check. The check is only repeated if the previous attempt failed.
   */
  async function write(event: TicketEvent, fieldsOf: (now: ReadTicket) => Partial<Ticket>) {
    if (hasFailed) await look()
    const fields = fieldsOf(now)
    tried.push(fields)
    try {
      return await changeTicket(event, ticket.id, fields)
    } catch (error) {
      hasFailed = true
      throw error
    }
  }

  return {
    look,
    write,
    async change(...sent: Parameters<typeof write>) {
      await look()
      return write(...sent)
    },
  }
}
