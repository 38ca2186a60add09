/*
 * Builds the steps that assign a ticket or reassign it. The first step checks that the change is
 * still allowed and loads the existing parts, which the later steps use through two shared
 * variables, so it has to run before them. Messages, new parts, old parts and the ticket itself
 * follow in this order, and each step names what is left undone if it fails.
 */
import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import type { Step } from '@/kit/requests/chain'
import { rowsOrNone } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { now } from '@/kit/values/dates'
import { matchingRows, toIds, type Id } from '@/kit/values/ids'
import type { ticketMover } from '../tickets/shared-ticket'
import type { Allocation, Ticket } from '../tickets/ticket'
import { changeAllocation } from '../tickets/ticket-writes'
import { ticketPeople, type Message } from '../view/conversations'
import { allocationAdder, rowsIfAllowed } from './allocation-rows'

export interface Plan {
  users: readonly Id[]
  departments: readonly Id[]
  parts: readonly Omit<Allocation, 'id'>[]
}

interface Assignment {
  ticket: Ticket
  /** Returns who gets the ticket, as currently chosen. */
  plan: () => Plan
  mover: ReturnType<typeof ticketMover>
  isReassigned: boolean
  /** Called with the previous assignees when everything is saved. */
  done: (former: Id[]) => unknown
}

/**
 * Returns the steps that assign a ticket. Each assignee gets a part. After that, the previous assignees lose
 * theirs, including those from an interrupted assignment.
 */
export function assignSteps({ ticket, plan, mover, isReassigned, done }: Assignment): Step[] {
  // Filled by the first step and kept between steps, so a repeated later step works on the same
  // rows.
  let replaced: readonly Allocation[] = []
  let parts: (() => Promise<unknown>)[] = []

  return [
    {
      failure: 'The ticket was not assigned.',
      sends: plan,
      async run(sent: Plan) {
        // Throws before anything is saved if the ticket may no longer be changed. The rows are
        // read before new parts exist, so the later removal can't hit those.
        replaced = await rowsIfAllowed(mover, ticket.tkt_id)
        // Creating the functions here, not in the step that calls them, lets a repeated call reach
        // the same adder, which adds its part once.
        parts = sent.parts.map((part) => {
          const add = allocationAdder(replaced)
          return () => add(part)
        })
      },
    },
    {
      failure: 'The ticket was not assigned, because its messages could not be passed on.',
      sends: plan,
      run: ({ users }: Plan) => addressMessages(ticket, users),
    },
    {
      failure: 'The ticket was not assigned to everyone.',
      sends: plan,
      async run() {
        // One after another, so the parts are saved in the order of the plan. An empty plan adds
        // nothing, and the ticket still becomes "Assigned".
        for (const add of parts) await add()
      },
    },
    {
      failure: 'The new assignees have the ticket, but the previous ones still have it too.',
      sends: plan,
      async run() {
        // Runs after the new parts exist. An interruption leaves too many assignees rather than
        // none.
        for (const { id } of replaced) await changeAllocation(id, { active: false, reassignment: true })
      },
    },
    {
      failure: 'The assignees have their parts, but the ticket does not show it yet.',
      sends: plan,
      async run({ users, departments }: Plan) {
        await mover.write(isReassigned ? 'reassigned' : 'assigned', () => ({
          ticket_status: 'Assigned',
          assigned_date: now(),
          assigned_to: [...users],
          assigned_dept: [...departments],
          assigned_by: session.text('USER_ID'),
        }))
        // The ticket and its parts can disagree after an interrupted assignment, so both count:
        // [2] and [2, 4] give [2, 4].
        const former = [...(ticket.assigned_to ?? []), ...replaced.map(({ assigned_to }) => assigned_to)]
        await done([...new Set(toIds(former))])
      },
    },
  ]
}

/**
 * Addresses the messages that have no recipient yet to the new assignees too. Those who could read them
 * before keep them in their conversations.
 */
async function addressMessages(ticket: Ticket, users: readonly Id[]) {
  const params = { ticket_no: ticket.tkt_id, entity_id: session.text('ENTITY_ID') }
  const messages = matchingRows(
    await rowsOrNone<Pick<Message, 'id' | 'ticket_no' | 'raised_to'>>(
      $tenant.get('discussion/by_ticket_no', { params }),
    ),
    { ticket_no: ticket.tkt_id },
  )
  // Includes the raiser and the persons in charge as well as the new assignees, since a list of
  // recipients shuts out those it lacks.
  const raised_to = ticketPeople({ ...ticket, assigned_to: [...users] })
  for (const message of messages) {
    // Messages with recipients keep them. This also lets a repeated run continue with those not
    // yet addressed.
    if (message.raised_to?.length) continue
    await $tenant.put(path`ticket_discussion/${message.id}`, { ticket_discussion: { raised_to } })
  }
}
