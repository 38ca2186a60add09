import { syncReportRows } from '@/analytics/report-sync'
import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import type { Step } from '@/kit/requests/chain'
import { rowsOrNone } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { sharedEntries } from '@/kit/requests/shared-record'
import { now, readTimeStamp } from '@/kit/values/dates'
import type { Attachment } from '@/kit/values/files'
import { ticketScore, type ScoreBand, type TicketScore } from '../slabs/ticket-score'
import type { ticketMover } from '../tickets/shared-ticket'
import type { Allocation, Ticket } from '../tickets/ticket'
import { changeAllocation } from '../tickets/ticket-writes'
import { activeRows } from './allocation-rows'
import { finishOf, isDone, ownPart } from './closing-rule'
import { clearTriggers } from './ticket-escalation'

/** Returns the score for finishing now, or undefined without a due date or if the bands cannot be loaded. */
export async function readScore({ id, excepted_close_date }: Ticket): Promise<TicketScore | undefined> {
  const due = readTimeStamp(excepted_close_date)
  if (!due) return undefined
  try {
    const bands = await rowsOrNone<ScoreBand>($tenant.get('getSlab/bytickets', { params: { ticket_id: id } }))
    return ticketScore(due.toDate(), new Date(), bands)
  } catch (error) {
    logFailure('Score of a ticket', error)
  }
}

interface Finished {
  ticket: Ticket
  mover: ReturnType<typeof ticketMover>
  score: Promise<TicketScore | undefined>
  /** Returns the comment and the files as currently entered. */
  notes: () => { comments: string; files: readonly Attachment[] }
  /** Called with the message to show when everything is saved. */
  done: (message: string) => unknown
}

/** Returns the steps that finish the user's part of a ticket, and the ticket if no other part is needed. */
export function finishSteps({ ticket, mover, score, notes, done }: Finished): Step[] {
  const user = session.text('USER_ID')
  const merge = sharedEntries({ files: [] as Attachment[] }, {})
  /** The active parts. */
  let rows: readonly Allocation[] = []
  let isAttached = false
  const isMarked = () => finishOf(rows) !== 'atOnce'

  async function countCompleted() {
    const params = { ticket_no: ticket.tkt_id, entity_id: session.text('ENTITY_ID') }
    return (await rowsOrNone($tenant.get('get_completed/ticket_allocation?active=true', { params }))).length
  }

  return [
    {
      failure: 'Nothing was closed.',
      async run() {
        await mover.look()
        rows = await activeRows(ticket.tkt_id)
      },
    },
    {
      failure: 'Your files were not saved, and nothing was closed.',
      sends: () => notes().files,
      async run(files: Attachment[]) {
        if (!files.length && !isAttached) return
        isAttached = true
        await mover.write('changed', (now) => ({
          closed_attach: merge({ files }, { files: now.closed_attach ?? [] }).files,
        }))
      },
    },
    {
      failure: 'Your part was not closed.',
      async run() {
        const own = ownPart(rows, user)
        if (!isMarked() || !own || own.status === 'completed') return
        await changeAllocation(own.id, {
          status: 'completed',
          ...((await score) as object),
          closed_date: now(),
        })
      },
    },
    {
      get failure() {
        return isMarked()
          ? 'Your part is closed, but the ticket does not show it yet.'
          : 'The ticket was not closed.'
      },
      async run() {
        const { comments } = notes()
        const completed = isMarked() ? await countCompleted() : 0
        if (isDone(rows, completed)) {
          if (isMarked()) await clearTriggers(ticket.id, ticket.assigned_to ?? [])
          await mover.write('finished', () => ({
            ticket_status: 'Awaiting response',
            comments,
            closed_by: user,
            closed_date: now(),
          }))
        } else {
          await clearTriggers(ticket.id, [user])
          // Saved first, so that the history entry of the next change contains the comment.
          if (comments) await mover.write('changed', () => ({ comments }))
          await mover.write('partFinished', () => ({ ticket_status: 'In progress' }))
        }
        syncReportRows('Tickets', ticket.id)
        await done(isDone(rows, completed) ? 'Ticket Closed Successfully' : 'Ticket Updated Successfully')
      },
    },
  ]
}
