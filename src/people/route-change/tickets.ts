import type { Id } from '@/kit/values/ids'

/** A service ticket of a technician. */
export interface TechnicianTicket {
  /** Names the technician's share in the ticket. */
  id: Id
  ticket_id: Id
  ticket_no: string
  status: string
  route_id: Id | null
  routeno: string | null
  assigned_date: string | null
  assigned_emp: string | null
  /** The technician. */
  name: string
  others_same_route_emp_name: string | null
  /** User accounts of the others on the route. */
  others_same_route_emp_id: (Id | null)[]
  /** What may be done with the ticket. */
  check_id: number
}

export type HandOver = 'Pending' | 'Remove' | 'Reassign'

const ALLOWED: Record<number, readonly HandOver[]> = {
  1: ['Pending'],
  2: ['Remove', 'Reassign'],
  3: ['Reassign'],
  4: ['Remove'],
}

/** All ticked tickets allow the same, so the first one tells what can be done and who may still be ticked. */
export function ticketTicks(ticked: readonly Pick<TechnicianTicket, 'check_id'>[]) {
  const [first] = ticked
  return {
    actions: first ? (ALLOWED[first.check_id] ?? []) : [],
    isOpen: ({ check_id }: Pick<TechnicianTicket, 'check_id'>) => !first || check_id === first.check_id,
  }
}

/** Of tickets that were ticked all at once, those that allow the same as the first. */
export const ofOneClass = <Ticket extends Pick<TechnicianTicket, 'check_id'>>(ticked: readonly Ticket[]) =>
  ticked.filter(ticketTicks(ticked).isOpen)

/** How the ticked tickets are named when they are handed over. */
export const ticketsBody = (ticked: readonly TechnicianTicket[], technician?: Id) => ({
  params: {
    id: ticked[0]?.id,
    ticket_id: ticked.map(({ ticket_id }) => ticket_id),
    ticket_no: ticked.map(({ ticket_no }) => ticket_no),
    ...(technician !== undefined && { tech_id: technician }),
  },
})
