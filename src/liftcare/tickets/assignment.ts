import { shownDate } from '@/kit/values/dates'
import { sameId, type Id } from '@/kit/values/ids'
import type { Ticket } from './ticket'

/** One technician's turn, if technicians work one after the other. */
export interface Turn {
  assigned_to: Id | null
  expected_closure_date: string | null
}

export interface Assignment {
  /** Whether any one technician can finish the ticket, or all have to. */
  rule: 'Any one' | 'All'
  technicians: Id[]
  /** The order of the technicians, if the user has set one. */
  turns: Turn[] | null
  /** Entered only on the "Ticket work" page. */
  expected_closure_date?: string | null
  description?: string
}

/**
 * Returns one row for each technician. "All" sends some values as strings, "Any one" sends them as numbers.
 */
export function allocationRows({ request_id: ticket_no, tkt_id: ticket_id }: Ticket, form: Assignment) {
  const common = {
    ticket_no,
    ticket_id,
    status: 'Assigned',
    expected_closure_date: form.expected_closure_date ?? '',
    description: form.description ?? '',
  }
  if (form.rule === 'All' && form.turns)
    return form.turns.map((turn, place) => ({
      ...common,
      assigned_status: '1',
      sequence_status: true,
      sequence_order: place + 1,
      assigned_to: turn.assigned_to,
      expected_closure_date: turn.expected_closure_date ?? '',
    }))
  const rule =
    form.rule === 'All'
      ? { assigned_status: '1', sequence_order: '0' }
      : { assigned_status: 0, sequence_order: 0 }
  return form.technicians.map((assigned_to) => ({ ...common, ...rule, assigned_to }))
}

/**
 * Returns the description and the expected closure dates of an assignment for the history, where technicians
 * read them. With a sequence, each of them has a date of their own.
 */
export function assignmentNote(
  { rule, turns, description, expected_closure_date }: Assignment,
  nameOf: (technician: Id | null) => string | undefined,
): string {
  const dates =
    rule === 'All' && turns
      ? turns.flatMap(({ assigned_to, expected_closure_date: day }) =>
          day ? `${nameOf(assigned_to) ?? ''} ${shownDate(day)}`.trim() : [],
        )
      : [shownDate(expected_closure_date)].filter(Boolean)
  return [description?.trim(), dates.length && `Expected closure: ${dates.join(', ')}`]
    .filter(Boolean)
    .join('\n')
}

/** Returns the people who can be chosen for a turn: those who have no earlier turn. */
export const availableFor = <Person extends { id: Id }>(
  people: readonly Person[],
  turns: readonly Turn[],
  place: number,
): Person[] =>
  people.filter(({ id }) => !turns.slice(0, place).some(({ assigned_to }) => sameId(assigned_to, id)))

/** Clears each turn whose technician already has an earlier one. */
export const withoutRepeats = (turns: readonly Turn[]): Turn[] =>
  turns.map((turn, place) =>
    turns.slice(0, place).some(({ assigned_to }) => sameId(assigned_to, turn.assigned_to))
      ? { ...turn, assigned_to: null }
      : turn,
  )
