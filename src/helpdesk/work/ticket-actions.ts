import type { RightName } from '@/frame/session/session'
import { sameId, toIds, type Id } from '@/kit/values/ids'
import type { ReadTicket, TicketStatus } from '../tickets/ticket'

/** The relation of a user to a ticket. If it is not assigned yet, every user counts as a worker. */
type Party = 'incharge' | 'raiser' | 'holder' | 'worker' | 'anybody'

type ActedOn = Pick<
  ReadTicket,
  'ticket_status' | 'raised_by' | 'person_incharge' | 'assigned_to' | 'assignedto_list' | 'hold_by'
>

export interface ActionRule<Name extends string = string> {
  name: Name
  for: readonly Party[]
  /** The statuses in which the action is offered. "" is an open ticket. */
  in?: readonly (TicketStatus | '')[]
  notIn?: readonly (TicketStatus | '')[]
  /** Only offered while the ticket has no assignees. */
  unassigned?: true
  /** The right that the user needs. */
  right?: RightName
}

/** The statuses of tickets that no one has to work on. */
export const ENDED = ['Awaiting response', 'Closed', 'Cancelled'] as const

/** The actions in the pane of My Tasks and on the ticket's own page. */
export const paneActions = [
  { name: 'Assign', for: ['incharge'], notIn: ['Hold', ...ENDED] },
  { name: 'Hold', for: ['incharge', 'raiser'], notIn: ['Hold', ...ENDED] },
  { name: 'Reopen', for: ['holder'], in: ['Hold'] },
  { name: 'Close', for: ['worker'], notIn: ['', 'Hold', ...ENDED] },
] as const satisfies ActionRule[]

/** The actions on a card, which only open the ticket's page. "Close" is also offered for tickets on hold. */
export const cardActions = [
  { name: 'Reopen', for: ['holder'], in: ['Hold'] },
  { name: 'Assign', for: ['incharge'], notIn: ['Hold', 'Awaiting response'], unassigned: true },
  { name: 'Hold', for: ['incharge', 'raiser'], notIn: ['Hold', 'Awaiting response'] },
  { name: 'Close', for: ['worker'], notIn: ['', 'Awaiting response'] },
  { name: 'Close', for: ['anybody'], in: ['Hold'] },
  { name: 'Close', for: ['raiser'], in: ['Awaiting response'] },
] as const satisfies ActionRule[]

/** The actions in the list of tickets. */
export const listActions = [
  { name: 'Edit', for: ['raiser'], in: [''], right: 'edit_screen' },
  { name: 'View', for: ['anybody'], right: 'landing' },
  { name: 'Action', for: ['anybody'], right: 'edit_screen' },
  { name: 'Cancel', for: ['raiser'], notIn: ['Closed', 'Awaiting response'], right: 'delete_screen' },
] as const satisfies ActionRule[]

const isAmong = (user: Id, ids: readonly Id[] | null | undefined) => toIds(ids).some((id) => sameId(id, user))

const parties: Record<Party, (ticket: ActedOn, user: Id) => boolean> = {
  incharge: (ticket, user) => isAmong(user, ticket.person_incharge),
  raiser: (ticket, user) => sameId(ticket.raised_by, user),
  // If it is not known who put the ticket on hold, everyone who may have done so can reopen it.
  holder: (ticket, user) =>
    ticket.hold_by === undefined
      ? parties.incharge(ticket, user) || parties.raiser(ticket, user)
      : sameId(ticket.hold_by, user),
  // A ticket can have assignees of whom only the names are known.
  worker: ({ assigned_to, assignedto_list }, user) =>
    assigned_to?.length ? isAmong(user, assigned_to) : !assignedto_list?.length,
  anybody: () => true,
}

/** Returns the actions that a user may take with a ticket, each once and in the order of the rules. */
export function offeredActions<Name extends string>(
  rules: readonly ActionRule<Name>[],
  ticket: ActedOn,
  user: Id,
  may: (right: RightName) => boolean = () => true,
): Name[] {
  const status = ticket.ticket_status || ''
  const offered = rules.filter(
    (rule) =>
      (!rule.in || rule.in.includes(status)) &&
      !rule.notIn?.includes(status) &&
      !(rule.unassigned && ticket.assigned_to?.length) &&
      (!rule.right || may(rule.right)) &&
      rule.for.some((party) => parties[party](ticket, user)),
  )
  return [...new Set(offered.map(({ name }) => name))]
}
