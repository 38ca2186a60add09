import { attemptSaved, firstAttempt } from '@/frame/requests/first-attempt'
import { useActiveRecords } from '@/frame/requests/record-list'
import { session } from '@/frame/session/session'
import { global_push_toast } from '@/kit/messages/toast'
import type { Step } from '@/kit/requests/chain'
import { ExplainedError } from '@/kit/requests/save-failure'
import { now } from '@/kit/values/dates'
import type { Attachment } from '@/kit/values/files'
import { sameValues, type Id } from '@/kit/values/ids'
import type { ReportingPerson } from '@/late-work/escalation/escalation-rows'
import { ticketMover } from '../tickets/shared-ticket'
import type { ReadTicket, Ticket } from '../tickets/ticket'
import type { TicketEvent } from '../tickets/ticket-writes'
import { assignSteps, type Plan } from './assign-ticket'
import { finishSteps, readBands } from './finish-part'
import { newParts, type PlannedPart } from './ordered-parts'
import { offeredActions, paneActions } from './ticket-actions'
import { applyEscalation, clearTriggers } from './ticket-escalation'

export type Action = 'Assign' | 'Hold' | 'Reopen' | 'Close'

/** What the user has entered for the next action with a ticket. */
export interface WorkEntry {
  action: Action | null
  /** Whether the ticket is being assigned to other people. */
  isReassigned: boolean
  departments: Id[]
  users: Id[]
  /** 0 if any assignee can close the ticket, 1 if all of them have to finish. */
  rule: 0 | 1
  sequence: PlannedPart[]
  tasks: PlannedPart[]
  comments: string
  files: Attachment[]
}

interface Options {
  ticket: ReadTicket
  entry: WorkEntry
  /** Whether closing asks for a comment and files. */
  asksAtClosing: boolean
  /** Called when the ticket has changed and the entries are no longer needed. */
  ended(): unknown
}

export const ASSIGNED_AUTOMATICALLY = 'This ticket was assigned automatically and stays with its assignees.'

/** Returns a function that provides the steps of an action with a ticket. */
export function useActionSteps({ ticket, entry, asksAtClosing, ended }: Options) {
  const user = session.text('USER_ID')
  const people = useActiveRecords<ReportingPerson>('users')
  const bands = readBands(ticket)
  const hasAssignees = Boolean(ticket.assigned_to?.length)

  const attempt = `close ticket ${ticket.id}`
  const tell = (message: string) => {
    attemptSaved(attempt)
    global_push_toast('success', message)
    return ended()
  }

  /**
   * Whether no one else has assigned the ticket. Some lists show this only by its status and the names of its
   * assignees. A ticket can also have the status "Assigned" without any assignees.
   */
  const isLeft = (now: ReadTicket) =>
    sameValues(now, ticket, 'assigned_to') &&
    (hasAssignees ||
      now.ticket_status !== 'Assigned' ||
      sameValues(now, ticket, 'ticket_status', 'assignedto_list'))

  /** Returns the `ticketMover` of an action, which checks again whether the action is allowed. */
  const moverFor = (chosen: Action) =>
    ticketMover(ticket, {
      allows: (now) =>
        offeredActions(paneActions, now, user).includes(chosen) && (chosen !== 'Assign' || isLeft(now)),
      gone() {
        attemptSaved(attempt)
        // Keeps comments and files, which can still be sent if the ticket becomes available again.
        if (!entry.comments && !entry.files.length) void ended()
      },
    })
  /** Created only once, so that they recognise the user's own earlier attempts. */
  const movers = {
    Assign: moverFor('Assign'),
    Hold: moverFor('Hold'),
    Reopen: moverFor('Reopen'),
    Close: moverFor('Close'),
  }

  /**
   * Returns a function that reads the entries for the chosen action. If the user has chosen a different
   * action since, it returns the last entries for this one.
   */
  function entriesOf<Entries>(read: () => Entries): () => Entries {
    const chosen = entry.action
    let last = read()
    return () => (entry.action === chosen ? (last = read()) : last)
  }

  function chosenPlan(): Plan {
    const { users, departments, rule, sequence, tasks } = entry
    const parts = newParts({ ticket, users, rule, sequence, tasks, entity: session.text('ENTITY_ID') })
    if (typeof parts === 'string') throw new ExplainedError(parts)
    return { users, departments, parts }
  }

  /** Ends the alerts to the heads of the previous assignees before it saves those of the new ones. */
  async function escalate(assignees: Id[], former: readonly Id[]) {
    await clearTriggers(ticket.id, former)
    if (people.count === undefined) await people.readAgain()
    await applyEscalation(ticket, assignees, people.rows)
  }

  function assign() {
    if (hasAssignees && ticket.is_auto) throw new ExplainedError(ASSIGNED_AUTOMATICALLY)
    if (hasAssignees && !entry.isReassigned)
      throw new ExplainedError('This ticket is already assigned. Press "Reassign" to choose other people.')
    const plan = entriesOf(chosenPlan)
    return assignSteps({
      ticket,
      plan,
      mover: movers.Assign,
      isReassigned: entry.isReassigned,
      done(former) {
        void escalate([...plan().users], former)
        return tell('Ticket Assigned Successfully')
      },
    })
  }

  /** Returns the steps of an action. Throws if its entries are not valid. */
  return function stepsOf(chosen: Action): Step[] {
    const notes = entriesOf(() => ({ comments: entry.comments, files: entry.files }))
    const change = (event: TicketEvent, fields: () => Partial<Ticket>): Step[] => [
      {
        failure: 'The ticket was not changed.',
        async run() {
          await movers[chosen].change(event, fields)
          return tell('Ticket Updated Successfully')
        },
      },
    ]
    switch (chosen) {
      case 'Hold':
        return change('held', () => ({
          ticket_status: 'Hold',
          hold_comments: notes().comments,
          hold_by: user,
          hold_date: now(),
        }))
      case 'Reopen':
        return change('reopened', () => ({
          ticket_status: 'Reopened',
          reopen_comments: notes().comments,
          reopened_by: user,
          reopen_date: now(),
        }))
      case 'Close': {
        const closed_date = firstAttempt(attempt)
        return finishSteps({
          ticket,
          mover: movers.Close,
          bands,
          closed_date,
          notes: () => (asksAtClosing ? notes() : { comments: '', files: notes().files }),
          done: tell,
        })
      }
      case 'Assign':
        return assign()
    }
  }
}
