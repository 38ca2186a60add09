import type { Id } from '@/kit/values/ids'

export interface TechnicianTicket {
  /** The id of the technician's allocation to the ticket. */
  id: Id
  ticket_id: Id
  ticket_no: string
  status: string
  route_id: Id | null
  routeno: string | null
  assigned_date: string | null
  assigned_emp: string | null
  /** The technician's name. */
  name: string
  others_same_route_emp_name: string | null
  /** User ids of the other people on the route. */
  others_same_route_emp_id: (Id | null)[]
  /** Decides which actions the ticket allows. */
  check_id: number
}

export type HandOver = 'Pending' | 'Remove' | 'Reassign'

const ALLOWED: Record<number, readonly HandOver[]> = {
  1: ['Pending'],
  2: ['Remove', 'Reassign'],
  3: ['Reassign'],
  4: ['Remove'],
}

/** Only tickets that allow the same actions can be ticked together. The first one ticked decides. */
export function ticketTicks(ticked: readonly Pick<TechnicianTicket, 'check_id'>[]) {
  const [first] = ticked
  return {
    actions: first ? (ALLOWED[first.check_id] ?? []) : [],
    isOpen: ({ check_id }: Pick<TechnicianTicket, 'check_id'>) => !first || check_id === first.check_id,
  }
}

/** Returns the ticked tickets that allow the same actions as the first one. */
export const ofOneClass = <Ticket extends Pick<TechnicianTicket, 'check_id'>>(ticked: readonly Ticket[]) =>
  ticked.filter(ticketTicks(ticked).isOpen)

/** Builds the request that hands over the ticked tickets. */
export const ticketsBody = (ticked: readonly TechnicianTicket[], technician?: Id) => ({
  params: {
    id: ticked[0]?.id,
    ticket_id: ticked.map(({ ticket_id }) => ticket_id),
    ticket_no: ticked.map(({ ticket_no }) => ticket_no),
    ...(technician !== undefined && { tech_id: technician }),
  },
})
