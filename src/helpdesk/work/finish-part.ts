import { syncReportRows } from '@/analytics/report-sync'
import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import type { Step } from '@/kit/requests/chain'
import { rowsOrNone } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { sharedEntries } from '@/kit/requests/shared-record'
import { readTimeStamp } from '@/kit/values/dates'
import type { Attachment } from '@/kit/values/files'
import { sameId } from '@/kit/values/ids'
import { ticketScore, type ScoreBand } from '../slabs/ticket-score'
import type { ticketMover } from '../tickets/shared-ticket'
import type { Allocation, Ticket } from '../tickets/ticket'
import { changeAllocation } from '../tickets/ticket-writes'
import { rowsIfAllowed } from './allocation-rows'
import { finishOf, isDone, ownPart } from './closing-rule'
import { clearTriggers } from './ticket-escalation'

/** Loads the score bands of a ticket. Returns undefined without a due date or if they cannot be loaded. */
export async function readBands({ id, excepted_close_date }: Ticket): Promise<ScoreBand[] | undefined> {
  if (!readTimeStamp(excepted_close_date)) return undefined
  try {
    return await rowsOrNone<ScoreBand>($tenant.get('getSlab/bytickets', { params: { ticket_id: id } }))
  } catch (error) {
    logFailure('Score of a ticket', error)
  }
}

/** Returns the score for finishing a ticket at this moment. */
function scoreOf({ excepted_close_date }: Ticket, closed_date: string, bands: ScoreBand[] | undefined) {
  const [due, end] = [readTimeStamp(excepted_close_date), readTimeStamp(closed_date)]
  return due && end && bands && ticketScore(due.toDate(), end.toDate(), bands)
}

const CONFIRM_AS_RAISER = '. You raised it yourself, so press "Confirm" on its page as well.'

interface Finished {
  ticket: Ticket
  mover: ReturnType<typeof ticketMover>
  bands: Promise<ScoreBand[] | undefined>
  /** When the user first tried to finish. A retry after a failure does not make the work late. */
  closed_date: string
  /** Returns the comment and the files as currently entered. */
  notes: () => { comments: string; files: readonly Attachment[] }
  /** Called with the message to show when everything is saved. */
  done: (message: string) => unknown
}

/** Returns the steps that finish the user's part of a ticket, and the ticket if no other part is needed. */
export function finishSteps({ ticket, mover, bands, closed_date, notes, done }: Finished): Step[] {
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
        rows = await rowsIfAllowed(mover, ticket.tkt_id)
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
          ...scoreOf(ticket, closed_date, await bands),
          closed_date,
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
          if (isMarked()) void clearTriggers(ticket.id, ticket.assigned_to ?? [])
          await mover.write('finished', () => ({
            ticket_status: 'Awaiting response',
            comments,
            closed_by: user,
            closed_date,
          }))
        } else {
          void clearTriggers(ticket.id, [user])
          // Saved first, so that the history entry of the next change contains the comment.
          if (comments) await mover.write('changed', () => ({ comments }))
          await mover.write('partFinished', () => ({ ticket_status: 'In progress' }))
        }
        syncReportRows('Tickets', ticket.id)
        const toConfirm = sameId(ticket.raised_by, user) ? CONFIRM_AS_RAISER : ''
        await done(
          isDone(rows, completed) ? `Ticket Closed Successfully${toConfirm}` : 'Ticket Updated Successfully',
        )
      },
    },
  ]
}
