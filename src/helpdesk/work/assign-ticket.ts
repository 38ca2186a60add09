import { $tenant } from '@/frame/http'
import { session } from '@/frame/session'
import type { Step } from '@/kit/requests/chain'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { now } from '@/kit/values/dates'
import type { Id } from '@/kit/values/ids'
import type { Allocation, Ticket } from '../tickets/ticket'
import { changeAllocation, changeTicket } from '../tickets/ticket-writes'
import { allocationAdder } from './allocation-rows'

interface Assignment {
  ticket: Ticket
  users: readonly Id[]
  departments: readonly Id[]
  parts: readonly Omit<Allocation, 'id'>[]
  /** The parts that end when the new ones stand. */
  readReplaced: () => Promise<readonly Allocation[]>
  isReassigned: boolean
  /** Once all is stored. */
  done: () => unknown
}

/** Gives a ticket to people: each gets a part of it, and those who had one lose it after that. */
export function assignSteps(assignment: Assignment): Step[] {
  const { ticket, users, departments, readReplaced, isReassigned, done } = assignment
  let replaced: readonly Allocation[] = []
  let parts: (() => Promise<unknown>)[] = []

  return [
    {
      failure: 'The ticket was not assigned.',
      async run() {
        replaced = await readReplaced()
        parts = assignment.parts.map((part) => {
          const add = allocationAdder(replaced)
          return () => add(part)
        })
      },
    },
    {
      failure: 'The ticket was not assigned: its messages could not be handed on.',
      run: () => addressMessages(ticket, users),
    },
    {
      failure: 'The ticket was not assigned to everybody.',
      async run() {
        for (const add of parts) await add()
      },
    },
    {
      failure: 'The new people have the ticket, but the former ones have it still.',
      async run() {
        for (const { id } of replaced) await changeAllocation(id, { active: false, reassignment: true })
      },
    },
    {
      failure: 'The people have their parts, but the ticket does not show it yet.',
      async run() {
        await changeTicket(isReassigned ? 'reassigned' : 'assigned', ticket.id, {
          ticket_status: 'Assigned',
          assigned_date: now(),
          assigned_to: [...users],
          assigned_dept: [...departments],
          assigned_by: session.text('USER_ID'),
        })
        await done()
      },
    },
  ]
}

/** What was written before anybody had the ticket is meant for those who get it. */
async function addressMessages(ticket: Ticket, users: readonly Id[]) {
  const params = { ticket_no: ticket.tkt_id, entity_id: session.text('ENTITY_ID') }
  const messages = listOf<{ id: Id; raised_to: Id[] | null }>(
    await $tenant.get('discussion/by_ticket_no', { params }),
  )
  for (const { id, raised_to } of messages) {
    if (raised_to?.length) continue
    await $tenant.put(path`ticket_discussion/${id}`, { ticket_discussion: { raised_to: users } })
  }
}
