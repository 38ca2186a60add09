import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { foundOrNone } from '@/kit/requests/rejections'
import { listOf, rowsOrNone } from '@/kit/requests/list-of'
import { sameId, type Id } from '@/kit/values/ids'
import type { SeenTicket } from './known-tickets'
import { emptyToNull } from './empty-to-null'

interface Question {
  /** The period in which the tickets were raised. */
  from?: string | null
  to?: string | null
  /** An empty list means every status except open. */
  statuses?: readonly string[]
  withOpen?: boolean
  /** Whether to include the tickets of others, for administrators. */
  asAdmin?: boolean
  entity?: Id
}

/** Loads the user's tickets, filtered by period and status. Without options, these are all of them. */
export async function listTickets<Row extends SeenTicket>({
  from,
  to,
  statuses = [],
  withOpen = true,
  asAdmin = false,
  entity = session.text('ENTITY_ID'),
}: Question): Promise<Row[]> {
  const params = {
    from_date: from || 'fromDate',
    to_date: to || 'toDate',
    status: statuses.length ? statuses : 'status',
    user_id: session.text('USER_ID'),
    openStatus: withOpen ? 'get_open' : 'dont_get_open',
    admin_flag: asAdmin ? 'admin_flag' : 'not_admin',
    entity_id: entity,
  }
  return (await rowsOrNone<Row>($tenant.get('getTickets/filter', { params }))).map(emptyToNull)
}

export async function isAdmin() {
  const params = { id: session.text('USER_ID'), entity_id: session.text('ENTITY_ID') }
  return (await rowsOrNone<string>($tenant.get('getUserRoles', { params }))).includes('Admin')
}

/**
 * Returns the latest state of a ticket in the lists. The lists of the user's own work come first, because
 * they contain more fields than the list of all tickets.
 */
export async function listedTicket({ id, raised_date }: SeenTicket): Promise<SeenTicket | undefined> {
  const day = raised_date?.slice(0, 10)
  const find = (tickets: readonly SeenTicket[]) => tickets.find((ticket) => sameId(ticket.id, id))
  async function findOwn(list: string, since?: { from_date: string }) {
    const params = { user_id: session.text('USER_ID'), ...since, entity_id: session.text('ENTITY_ID') }
    const ownWork = $tenant
      .get(`gettickets/${list}`, { params })
      .then((answer) => listOf<SeenTicket>(answer).map(emptyToNull))
    return find(await foundOrNone(ownWork))
  }

  const findUnfinished = (raised: string) =>
    findOwn('getAssignedTickets', { from_date: `${raised.slice(0, 10)} 00:00:00` })

  // The list of unfinished work is short, and nearly always contains the ticket.
  const unfinished = raised_date && (await findUnfinished(raised_date))
  if (unfinished) return unfinished

  const role = isAdmin()
  const findAny = async () => find(await listTickets({ from: day, to: day, asAdmin: await role }))
  // Without the day, this list contains all tickets, so it is only loaded if nothing else helps.
  const ofDay = day ? findAny() : undefined
  // A failure only matters if the user's own lists do not contain the ticket.
  for (const request of [role, ofDay]) request?.catch(() => undefined)
  const own = await findOwn('getAllTickets')
  if (own) return own
  const row = await (ofDay ?? findAny())
  if (raised_date || !row?.raised_date) return row
  // Now that the date is known, the list of unfinished work can be loaded, too.
  return (await findUnfinished(row.raised_date).catch(() => undefined)) ?? row
}
