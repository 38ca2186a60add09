import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { foundOrNone } from '@/kit/requests/lost-answers'
import { listOf } from '@/kit/requests/list-of'
import { sameId, type Id } from '@/kit/values/ids'
import type { SeenTicket } from './known-tickets'
import { toldEmpty } from './told-empty'

interface Question {
  /** The days between which they were raised. */
  from?: string | null
  to?: string | null
  /** None stands for every status but open. */
  statuses?: readonly string[]
  withOpen?: boolean
  /** Also the tickets of others, for administrators. */
  asAdmin?: boolean
  entity?: Id
}

/** The tickets that the user may see: all of them, unless the question is a narrower one. */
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
  return listOf<Row>(await $tenant.get('getTickets/filter', { params })).map(toldEmpty)
}

export async function isAdmin() {
  const params = { id: session.text('USER_ID'), entity_id: session.text('ENTITY_ID') }
  return listOf<string>(await $tenant.get('getUserRoles', { params })).includes('Admin')
}

/** A ticket as lists show it now. That of the user's own work tells more of it than that of all tickets. */
export async function listedTicket({ id, raised_date }: SeenTicket): Promise<SeenTicket | undefined> {
  const params = { user_id: session.text('USER_ID'), entity_id: session.text('ENTITY_ID') }
  const ownWork = $tenant
    .get('gettickets/getAllTickets', { params })
    .then((answer) => listOf<SeenTicket>(answer).map(toldEmpty))
  const find = (tickets: readonly SeenTicket[]) => tickets.find((ticket) => sameId(ticket.id, id))

  const own = find(await foundOrNone(ownWork))
  if (own) return own
  const day = raised_date?.slice(0, 10)
  return find(await listTickets({ from: day, to: day, asAdmin: await isAdmin() }))
}
