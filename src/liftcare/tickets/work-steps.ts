import { uploadDocument } from '@/frame/documents/stored-document'
import { $tenant } from '@/frame/requests/http'
import { fingerprint } from '@/kit/forms/unsaved'
import type { Step } from '@/kit/requests/chain'
import { rowsOrNone } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { ifFound } from '@/kit/requests/rejections'
import { ExplainedError } from '@/kit/requests/save-failure'
import { today } from '@/kit/values/dates'
import { isBlank, sameId, type Id } from '@/kit/values/ids'
import { isOn } from '@/kit/values/switches'
import { checkpointRows, type CheckedPoint, type Checkpoint } from './checkpoints'
import { hasEnded, isWorkDone } from './ticket'
import { addToHistory, historyStep, isStoredAs, ownAllocation, putTicket, type Moment } from './ticket-steps'
import type { TicketWork } from './use-ticket'

// The steps of a technician's work, from the journey to the customer's confirmation.

export const travelSteps = (work: TicketWork, start: () => Moment): Step[] => [
  {
    failure: 'The journey was not saved.',
    sends: start,
    run: () =>
      ownAllocation(work, 'emp_travel_start_tkt', { time_in: start().time, travel_start_date: start().date }),
  },
  {
    failure: 'The journey is saved, but the ticket does not show it yet.',
    run: () => putTicket(work, 'emp_travel_start_emp_tkt', 'Travel Started'),
  },
]

export const mismatchSteps = (work: TicketWork, address: () => string): Step[] => [
  {
    failure: 'The place was not saved.',
    sends: address,
    run: () =>
      ownAllocation(work, 'emp_miss_match_tkt_allocate', {
        notmatched_location: address(),
        status: 'Site Mismatch',
      }),
  },
  {
    failure: 'The place is saved, but the ticket does not show it yet.',
    run: () => putTicket(work, 'emp_miss_match_tkt_dtl', 'Site Mismatch'),
  },
]

export const startSteps = (work: TicketWork, entries: () => Moment & { address: string }): Step[] => [
  {
    failure: 'The start was not saved.',
    sends: entries,
    run() {
      const { date, time, address } = entries()
      return ownAllocation(work, 'emp_start_tkt_allocate', {
        from_date: today(),
        travel_end_date: date,
        time_in: time,
        end_time: time,
        location_in: address,
        status: 'In progress',
      })
    },
  },
  {
    failure: 'The start is saved, but the ticket does not show it yet.',
    run: () => putTicket(work, 'emp_start_tkt_dtl', 'In progress'),
  },
]

export const pauseSteps = (
  work: TicketWork,
  entries: () => { reason: Id | null; comments: string },
): Step[] => [
  {
    failure: 'The pause was not saved.',
    isStored: isStoredAs(work, 'Pause'),
    run: () => putTicket(work, 'tkt_hold_cmt', 'Pause', 'hold_cmt'),
  },
  {
    failure: 'The ticket is paused, but the reason is not saved.',
    sends: () => entries().reason,
    run: () =>
      ownAllocation(
        work,
        'hold_tkt_allocation',
        { status: 'Pause', hold_reason: entries().reason },
        'hold_tkt_allocation',
      ),
  },
  historyStep(work, 'Pause', () => ({ comments: entries().comments })),
]

export interface Closing extends Moment {
  comment: string
  remark: string
  address: string
  /** The completed checklist; empty if there is none to save. */
  points: readonly Checkpoint[]
}

/** Returns how many points the user has saved. Those of an earlier assignment count as well. */
export async function countCheckedPoints({ id, userId }: Pick<TicketWork, 'id' | 'userId'>): Promise<number> {
  const rows = await rowsOrNone<CheckedPoint>($tenant.get(path`get_tkt_chck_hstry/${id}`))
  return rows.filter(({ user_id }) => sameId(user_id, userId)).length
}

/**
 * Returns the steps that end one technician's work. Once enough technicians have finished, the
 * ticket waits for the customer's confirmation. If the user's own work has already ended, only the ticket and
 * its history are updated. `checkedBefore` is the number of points that the user had already saved.
 */
export function closeSteps(work: TicketWork, closing: () => Closing, checkedBefore: number): Step[] {
  const all = work.whole!
  /** Kept for a retry, which does not show the checklist again. */
  let checkpoints: ReturnType<typeof checkpointRows> = []
  const own: Step[] = [
    {
      failure: 'The checklist was not saved.',
      binds: true,
      isStored: async () => (await countCheckedPoints(work)) > checkedBefore,
      run() {
        const { points } = closing()
        if (points.length) checkpoints = checkpointRows(points, work.id, work.userId, all)
        return checkpoints.length && $tenant.post('multiple_insert_tkt_chckpoints', { checkpoints })
      },
    },
    {
      failure: 'The end of your work was not saved.',
      sends() {
        const { points: _, ...end } = closing()
        return end
      },
      run() {
        const { date, time, comment, remark, address } = closing()
        const ended = { status: 'Completed', close_date: new Date().toISOString(), closed_by: work.userId }
        return ownAllocation(
          work,
          'close_tkt_allocation',
          {
            ...ended,
            close_description: comment,
            time_out: time,
            work_to_date: date,
            location_out: address,
            remark,
          },
          'close_tkt_allocate',
        )
      },
    },
  ]
  const comments = () => {
    const { comment, remark } = closing()
    return [comment, remark && `Remark: ${remark}`].filter(Boolean).join('\n')
  }
  const written = historyStep(work, 'Closed', () => ({ comments: comments() }))
  return [
    ...(hasEnded(work.known.own) ? [] : own),
    {
      failure: 'Your work is closed, but the ticket is not closed yet.',
      async run() {
        if (isOn(all.assigned_status)) {
          const answer = await ifFound($tenant.get(path`get_tkt_sts_count/${work.id}`))
          // The server sends the record itself, a list with only this record, or nothing.
          const [counted] = [answer?.data.data].flat()
          if (isBlank(counted?.sts_completed)) await work.readTechnicians()
          else for (const row of work.known.allocations!) row.tkt_close_count = Number(counted.sts_completed)
        }
        if (isWorkDone(work.whole!)) await putTicket(work, 'close_tkt', 'Awaiting response', 'close_tkt_dtl')
      },
    },
    {
      ...written,
      run(sent) {
        if (isWorkDone(work.whole!)) return written.run(sent)
        // Only the last technician's entry is called "Closed".
        const logged = (error: unknown) => logFailure('Comment of a technician', error)
        return comments() && addToHistory(work, 'Completed', { comments: comments() }).catch(logged)
      },
    },
  ]
}

export interface Verdict {
  comment: string
  rating: number | null
  voucher: string | null
  file: File | null
}

const wordsOf = ({ comment, rating, voucher }: Verdict) => ({
  user_comment: comment,
  rating,
  physical_voucher_attachment: voucher || '0',
})

/**
 * Returns the steps that save the customer's confirmation. A closed ticket accepts no second one, so the
 * voucher is uploaded first, and a message says if later changes are not in it.
 */
export function confirmSteps(work: TicketWork, verdict: () => Verdict): Step[] {
  let sent = verdict()
  let isTold = false
  return [
    {
      failure: 'The voucher was not saved, so the ticket was not closed.',
      sends: () => verdict().voucher,
      run() {
        const { voucher, file } = verdict()
        return voucher && file && uploadDocument(voucher, file)
      },
    },
    {
      failure: 'The ticket was not closed.',
      isStored: isStoredAs(work, 'Closed'),
      run() {
        sent = verdict()
        return putTicket(work, 'tkt_cust_close', 'Closed', 'cust_close', wordsOf(sent))
      },
    },
    {
      failure: 'The ticket was closed as you first confirmed it.',
      run() {
        if (isTold || fingerprint(wordsOf(verdict())) === fingerprint(wordsOf(sent))) return
        isTold = true
        throw new ExplainedError('Your later changes are not in it. Press again to continue.')
      },
    },
  ]
}
