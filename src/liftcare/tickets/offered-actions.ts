import { sameId, type Id } from '@/kit/values/ids'
import { isOn } from '@/kit/values/switches'
import { hasEnded, isWorkDone, type Allocation, type OwnTimes, type Ticket } from './ticket'

const ACTIONS = [
  'ASSIGN',
  'TRAVEL',
  'START',
  'RUNNING SUCCESSFULLY',
  'YET TO REPAIR',
  'SHUTDOWN',
  'REASSIGN',
  'UNPAUSE',
  'CANCEL',
] as const
export type Action = (typeof ACTIONS)[number]

/** Everything that decides what a user can do with a ticket. What could not be loaded is undefined. */
export interface TicketState {
  ticket: Ticket
  allocations: readonly Allocation[] | undefined
  /** The technicians by their turns, starting with the one whose turn it is. */
  order: readonly Id[] | undefined
  own: OwnTimes | null | undefined
  userId: Id
  /** Whether the user can assign technicians to tickets and remove them. */
  dispatches: boolean
  /** Whether dispatchers can also take back colleagues' tickets, and those on which work has begun. */
  takesBackAny?: boolean
  /** The ids of users who have left, as text. */
  left?: Pick<ReadonlySet<string>, 'has'>
}

const isOneOf = (status: string, ...those: string[]) => those.includes(status)

/** Returns the technician whose turn it is. The order may still begin with those who have finished. */
const currentTechnician = (order: readonly Id[], allocations: readonly Allocation[]) =>
  order.find((id) => {
    const own = allocations.filter(({ assigned_to }) => sameId(assigned_to, id))
    return !own.length || own.some(({ status }) => status !== 'Completed')
  })

/** What dispatchers can do with a ticket that has no technicians. It may have been taken back only partly. */
const WITHOUT_TECHNICIANS: Partial<Record<string, Action>> = {
  Open: 'ASSIGN',
  Assigned: 'REASSIGN',
  'Travel Started': 'REASSIGN',
  'Site Mismatch': 'REASSIGN',
  'In progress': 'REASSIGN',
  Pause: 'UNPAUSE',
}

/** Returns the actions that the user can take now, in the order of the buttons. */
export function offeredActions({
  ticket,
  allocations: loaded,
  order = [],
  own,
  userId,
  dispatches,
  takesBackAny = false,
  left = new Set(),
}: TicketState): Action[] {
  if (ticket.status === 'Closed') return []
  const allocations = loaded ?? []
  const all = allocations.at(-1)
  // If the technicians could not be loaded, only an open ticket is sure to have none.
  if (!all) {
    const action = loaded || ticket.status === 'Open' ? WITHOUT_TECHNICIANS[ticket.status] : undefined
    return dispatches && action ? [action] : []
  }
  const { tkt_status: status } = all
  const inSequence = isOn(all.sequence_status)
  const first = currentTechnician(order, allocations)
  const isFirst = sameId(first, userId)
  const isAssignee = allocations.some(({ assigned_to }) => sameId(assigned_to, userId))
  const isNext = isAssignee && (!inSequence || isFirst)
  const hasTravelled = Boolean(own?.travel_start_time)
  const hasStarted = Boolean(own?.work_start_time)
  // If a colleague sets out later, the ticket's status changes, but the user is still at work.
  const isOpen = !isOneOf(status, 'Open', 'Pause', 'Awaiting response', 'Cancel', 'Closed')
  const isAtWork = isOpen && isAssignee && hasStarted && !hasEnded(own)
  // All technicians have finished, but the last one's update of the ticket failed.
  const isLeftOpen = isOpen && isAssignee && hasEnded(own) && isWorkDone(all)
  const isOwnOrPlanned = isOn(ticket.auto_save_flag) || sameId(all.created_by, userId)
  const awaited = allocations.filter(
    ({ assigned_to, status }) => status !== 'Completed' && (!inSequence || sameId(assigned_to, first)),
  )
  /** Whether the ticket waits only for technicians who have left, or for no one. */
  const isStranded = awaited.length > 0 && awaited.every(({ assigned_to: id }) => !id || left.has(String(id)))

  const offered: Record<Action, boolean> = {
    ASSIGN: dispatches && ticket.status === 'Open',
    TRAVEL:
      isNext &&
      own !== undefined &&
      !hasTravelled &&
      !isOneOf(status, 'Pause', 'Cancel', 'Open') &&
      (inSequence || status !== 'Awaiting response'),
    START: isNext && hasTravelled && !hasStarted && isOpen,
    'RUNNING SUCCESSFULLY': (isAtWork && isNext) || isLeftOpen,
    'YET TO REPAIR': isAtWork,
    SHUTDOWN: isAtWork,
    REASSIGN:
      dispatches &&
      (takesBackAny || isStranded
        ? isOneOf(status, 'Assigned', 'Travel Started', 'Site Mismatch', 'In progress')
        : status === 'Assigned' && isOwnOrPlanned),
    UNPAUSE: dispatches && status === 'Pause',
    CANCEL: dispatches && isOneOf(status, 'Assigned', 'In progress'),
  }
  return ACTIONS.filter((action) => offered[action])
}

/** Returns the name of the technician whose turn it is, if the user has to wait for them. */
export function awaitedTechnician({
  allocations = [],
  order = [],
  own,
  userId,
}: Pick<TicketState, 'allocations' | 'order' | 'own' | 'userId'>): string | undefined {
  const all = allocations.at(-1)
  const isAssignee = allocations.some(({ assigned_to }) => sameId(assigned_to, userId))
  if (!isAssignee || !isOn(all!.sequence_status) || own === undefined || hasEnded(own)) return
  const current = currentTechnician(order, allocations)
  if (!current || sameId(current, userId)) return
  if (isOneOf(all!.tkt_status, 'Awaiting response', 'Cancel', 'Closed')) return
  return allocations.find(({ assigned_to }) => sameId(assigned_to, current))?.assigned_names
}
