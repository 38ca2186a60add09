/*
 * Builds the ordered requests that carry a ticket from one state to the next: travel, wrong place,
 * start, pause, end, confirmation, assignment, taking back and cancelling. Each builder returns a
 * list of steps whose failure texts assume that the steps before them went through, so their order
 * matters. Entries arrive as functions and are mostly read when a request is sent, so a retry
 * carries what the user has corrected since. The builders share the loaded ticket and its
 * allocations in `TicketWork`; assigning reads them again, and closing updates their counts.
 */
import { sendPushNotification } from '@/frame/commonHelpers'
import { $tenant } from '@/frame/http'
import { session } from '@/frame/session'
import type { Step } from '@/kit/requests/chain'
import { listOf } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { sendAll } from '@/kit/requests/requests'
import { dayjs, today } from '@/kit/values/dates'
import { isBlank, sameId, type Id } from '@/kit/values/ids'
import { allocationRows, type Assignment } from './assignment'
import { checkpointRows, type CheckedPoint, type Checkpoint } from './checkpoints'
import { hasEnded, waitsForNobody, type Ticket } from './ticket'
import type { TicketWork } from './use-ticket'

/** What each deed writes, request by request. All entries are those of the moment at which they are sent. */

export interface Moment {
  date: string
  /**
   * Sent as entered: as `time_in` for a journey or a start, and as `time_out` at the end of work.
   */
  time: string
}

/**
 * Puts the fields under a single key, as in { cancel_tkt_allocate: { status: 'Cancel' } }.
 */
const put = (address: string, wrapper: string, fields: object) => $tenant.put(address, { [wrapper]: fields })

/**
 * Addresses the row of this user on this ticket: ticket 12 and user 4 give
 * close_tkt_allocation/12/4. `OWN` may be declared further down, because a default is evaluated at
 * the call.
 */
const ownAllocation = ({ id, userId }: TicketWork, call: string, fields: object, wrapper = OWN) =>
  put(path`${call}/${id}/${userId}`, wrapper, fields)
const OWN = 'fms_ticket_detail_allocation_params'

/**
 * `more` is spread after the status, so a status in it would win.
 */
const theTicket = (
  { id }: TicketWork,
  call: string,
  status: string,
  wrapper = 'ticket_detail_params',
  more: object = {},
) => put(path`${call}/${id}`, wrapper, { status, ...more })

/** A paused or finished ticket takes its state no second time, so whoever has lost the answer looks it up. */
const isStoredAs =
  ({ id }: TicketWork, status: string) =>
  async () =>
    listOf<Ticket>(await $tenant.get(path`get_tickets_view_tbl/${id}`))[0]?.status === status

const now = () => dayjs().format('HH:mm')

/**
 * These words are also compared with the stored lines in `historyStep`, so a renamed one no longer
 * matches lines written before.
 */
type Operation = 'Assigned' | 'Pause' | 'Closed' | 'Cancel'

/** A line in the history. There is only one of each kind until the ticket is taken back, so none is written twice. */
function historyStep(work: TicketWork, operation: Operation, more: () => object): Step {
  // Read when the steps are built, so the ticket must be loaded by then. The history is kept by
  // this number, not by the id.
  const ticket_no = work.known.ticket!.request_id
  return {
    failure: 'All is stored but the line in the history.',
    // Compares the kind of line alone. One with another comment or author counts as stored too.
    async isStored() {
      const entries = listOf<{ operation: string }>(
        await $tenant.get(path`get_tkt_history_data/${ticket_no}`),
      )
      return entries.some((entry) => entry.operation === operation)
    },
    // `more` is called at sending, so a comment corrected before a retry is the one that is
    // written.
    run: () =>
      $tenant.post('fmsticket_detail_history', {
        fms_ticket_detail_history: { ticket_no, operation, done_by: work.userId, ...more() },
      }),
  }
}

export const travelSteps = (work: TicketWork, start: () => Moment): Step[] => [
  {
    failure: 'The journey is not stored yet.',
    sends: start,
    // The departure goes out as `time_in`; `startSteps` later sends the arrival under the same
    // name.
    run: () =>
      ownAllocation(work, 'emp_travel_start_tkt', { time_in: start().time, travel_start_date: start().date }),
  },
  {
    failure: 'The journey is stored, but the ticket does not say so yet.',
    run: () => theTicket(work, 'emp_travel_start_emp_tkt', 'Travel Started'),
  },
]

export const mismatchSteps = (work: TicketWork, address: () => string): Step[] => [
  {
    failure: 'The place is not stored yet.',
    sends: address,
    run: () =>
      ownAllocation(work, 'emp_miss_match_tkt_allocate', {
        notmatched_location: address(),
        status: 'Site Mismatch',
      }),
  },
  {
    failure: 'The place is stored, but the ticket does not say so yet.',
    run: () => theTicket(work, 'emp_miss_match_tkt_dtl', 'Site Mismatch'),
  },
]

/**
 * One entered moment ends the journey and begins the work: 14:05 is sent both as `end_time` and as
 * `time_in`.
 */
export const startSteps = (work: TicketWork, entries: () => Moment & { address: string }): Step[] => [
  {
    failure: 'The start is not stored yet.',
    sends: entries,
    run() {
      const { date, time, address } = entries()
      return ownAllocation(work, 'emp_start_tkt_allocate', {
        ...{ from_date: today(), travel_end_date: date, time_in: time, end_time: time },
        ...{ location_in: address, status: 'In progress' },
      })
    },
  },
  {
    failure: 'The start is stored, but the ticket does not say so yet.',
    run: () => theTicket(work, 'emp_start_tkt_dtl', 'In progress'),
  },
]

/**
 * Here the ticket comes first and the technician's row second, unlike when work starts. The reason
 * goes to the row, the comments to the history.
 */
export const pauseSteps = (
  work: TicketWork,
  entries: () => { reason: Id | null; comments: string },
): Step[] => [
  {
    failure: 'The pause is not stored yet.',
    isStored: isStoredAs(work, 'Pause'),
    run: () => theTicket(work, 'tkt_hold_cmt', 'Pause', 'hold_cmt'),
  },
  {
    failure: 'The ticket is paused, but without the reason.',
    // The comments are left out, as this request does not carry them.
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
  /** The checklist as it was gone through; empty where the ticket has none. */
  points: readonly Checkpoint[]
}

/**
 * Ends the work of one technician. The ticket goes on once any one of them has ended, or all have, as was agreed. Whoever
 * has ended already only lets it go on.
 */
export function closeSteps(work: TicketWork, closing: () => Closing): Step[] {
  // Requires a loaded ticket. `work.whole` is read again further down, after the counts have been
  // renewed.
  const all = work.whole!
  const own: Step[] = [
    {
      failure: 'The checklist is not stored yet.',
      // A single row of this user is proof enough, since the checklist is sent in one request.
      // Rows of colleagues do not count.
      async isStored() {
        const rows = listOf<CheckedPoint>(await $tenant.get(path`get_tkt_chck_hstry/${work.id}`))
        return rows.some(({ user_id }) => sameId(user_id, work.userId))
      },
      // Without rows this returns 0 and sends nothing, so a ticket without a checklist passes.
      run() {
        const checkpoints = checkpointRows(closing().points, work.id, work.userId, all)
        return checkpoints.length && $tenant.post('multiple_insert_tkt_chckpoints', { checkpoints })
      },
    },
    {
      failure: 'The end of your work is not stored yet.',
      // The points belong to the step before, so they are not among the entries of this one.
      sends() {
        const { points: _, ...end } = closing()
        return end
      },
      run() {
        const { date, time, comment, remark, address } = closing()
        // `close_date` is the instant of sending in UTC, while the date and time below are those
        // entered. Work ended at 17:30 and sent at 17:42 keeps 17:30 as `time_out`.
        const ended = { status: 'Completed', close_date: new Date().toISOString(), closed_by: work.userId }
        return ownAllocation(
          work,
          'close_tkt_allocation',
          {
            ...{ ...ended, close_description: comment },
            ...{ time_out: time, work_to_date: date, location_out: address, remark },
          },
          'close_tkt_allocate',
        )
      },
    },
  ]
  // Built once and spread below, which keeps its failure text and its lookup while `run` gains a
  // condition.
  const written = historyStep(work, 'Closed', () => ({ comments: closing().comment }))
  // Decided when the list is built: if the user's own row has ended, the checklist and the end of
  // work are not sent again.
  return [
    ...(hasEnded(work.known.own) ? [] : own),
    {
      failure: 'Your work is closed, but the ticket is not yet.',
      async run() {
        // Colleagues may have finished since the ticket was loaded, so the count is renewed before
        // `waitsForNobody` judges. An answer without data gives NaN and does not throw.
        if (all.assigned_status === 1) {
          const { data } = await $tenant.get(path`get_tkt_sts_count/${work.id}`)
          for (const row of work.known.allocations) row.tkt_close_count = Number(data.data?.sts_completed)
        }
        // While others still work, the step succeeds without a request and the ticket keeps its
        // status.
        if (waitsForNobody(work.whole!))
          await theTicket(work, 'close_tkt', 'Awaiting response', 'close_tkt_dtl')
      },
    },
    { ...written, run: (sent) => waitsForNobody(work.whole!) && written.run(sent) },
  ]
}

export interface Verdict {
  comment: string
  rating: number | null
  voucher: string | null
}

/**
 * Status and verdict travel in one request. The lookup compares the status alone, so a first
 * verdict that arrived stands, even if the comment was changed before the retry.
 */
export const confirmSteps = (work: TicketWork, verdict: () => Verdict): Step[] => [
  {
    failure: 'The ticket is not closed yet.',
    sends: verdict,
    isStored: isStoredAs(work, 'Closed'),
    run() {
      const { comment, rating, voucher } = verdict()
      // A missing voucher is sent as the text '0'.
      const given = { user_comment: comment, rating, physical_voucher_attachment: voucher || '0' }
      return theTicket(work, 'tkt_cust_close', 'Closed', 'cust_close', given)
    },
  },
]

interface Device {
  device_token: string
  device_flag: unknown
}

/** Tells every device of the technicians. Nobody waits for it. */
function notify(technicians: readonly Id[], ticket_no: string) {
  const body = `A new ticket ${ticket_no} has been assigned to you by ${session.text('USER_NAME')}.`
  // The requests run side by side, each with its own catch: one failure is logged and the other
  // technicians are still told.
  for (const id of technicians)
    $tenant
      .get(path`get_users_device/${id}`)
      .then((answer) => {
        for (const { device_flag, device_token } of listOf<Device>(answer))
          if (device_flag) sendPushNotification(device_token, 'TICKET ASSIGNED', body)
      })
      .catch((error) => logFailure('Devices of a technician', error))
}

/** Puts technicians on a ticket. With a date of the assignment they are told on their devices as well. */
export const assignSteps = (
  work: TicketWork,
  form: () => Assignment & { assigned_date?: string },
): Step[] => {
  const ticket = work.known.ticket!
  // Fixed when the steps are built, whereas `rows` reads the form anew at each call.
  const { assigned_date } = form()
  const rows = () => allocationRows(ticket, form())
  const assigned_to = () => rows().flatMap(({ assigned_to: id }) => (isBlank(id) ? [] : id!))
  const staffing: Step<ReturnType<typeof rows>> = {
    failure: 'Nobody is on the ticket yet.',
    sends: rows,
    async isStored(sent) {
      // After a lost answer the known allocations are out of date, so they are read again first.
      await work.read()
      const stored = work.known.allocations.filter(({ allocate_id }) => allocate_id)
      const isOn = (technician: Id | null) => stored.some(({ assigned_to: id }) => sameId(id, technician))
      // The order does not matter, but the sets must agree: if 4 and 7 were sent, 7 and 4 match,
      // while 4 alone or 4, 7 and 9 do not.
      return stored.length === sent.length && sent.every((row) => isOn(row.assigned_to))
    },
    async run(sent) {
      // Those of an earlier try, which were chosen differently.
      await retire(work)
      await $tenant.post('mutliple_insert_tkt_dtl_allocate', { fms_ticket_detail_allocation: sent })
    },
  }
  return [
    staffing,
    {
      failure: 'The technicians are on the ticket, but it is still open.',
      run: () =>
        theTicket(work, 'assign_techie', 'Assigned', 'ticket_detail_params', {
          assigned_by: work.userId,
          ...(assigned_date && { assigned_date }),
        }),
    },
    historyStep(work, 'Assigned', () => ({ assigned_to: assigned_to() })),
    {
      failure: 'The technicians were not told.',
      // `void` drops the result, so the step ends without waiting for the devices.
      run: () => void (assigned_date && notify(assigned_to(), ticket.request_id)),
    },
  ]
}

/**
 * Takes the known technicians off the ticket. Allocations without an id are skipped, as there is
 * no row to address.
 */
async function retire({ known }: TicketWork) {
  const ids = known.allocations.flatMap(({ allocate_id }) => allocate_id ?? [])
  const { failed } = await sendAll(ids, (id) =>
    put(path`reassign_tkt_allocation/${id}`, 'reassign_tkt_allocate', { status: 'Open', active: false }),
  )
  // Thrown after the other rows were tried. It stops the caller before new technicians are added
  // or the ticket is opened.
  if (failed.length) throw failed[0]!.error
}

/** Takes a ticket back, so that it can be assigned anew. */
export const reassignSteps = (work: TicketWork): Step[] => [
  { failure: 'The technicians still have the ticket.', run: () => retire(work) },
  {
    failure: 'The technicians are off the ticket, but it is not open yet.',
    // The ticket counts as raised at the present time, and is not assigned automatically.
    run: () =>
      theTicket(work, 'reassign_tkt_detail', 'Open', 'reassign_tkt_detail', {
        ...{ auto_assign: false, ticket_raised_time: now() },
      }),
  },
  {
    failure: 'The ticket is open again, but keeps its former history.',
    // Puts the former lines out of use. `historyStep` writes no second line of a kind, so the next
    // round depends on this.
    run: () =>
      put(path`reassign_tkt_hstry/${work.known.ticket!.request_id}`, 'reassign_tkt_hstry', { active: false }),
  },
]

export const cancelSteps = (work: TicketWork, reason: () => string): Step[] => [
  {
    failure: 'The ticket is not cancelled yet.',
    // The address has no user id, unlike that of `ownAllocation`: it is about the ticket's
    // allocations, not one technician's.
    run: () => put(path`cancel_tkt_allocation/${work.id}`, 'cancel_tkt_allocate', { status: 'Cancel' }),
  },
  {
    failure: 'The technicians are off the ticket, but it is not cancelled yet.',
    isStored: isStoredAs(work, 'Cancel'),
    run: () => theTicket(work, 'cancel_tkt_detail', 'Cancel', 'cancel_tkt_detail'),
  },
  historyStep(work, 'Cancel', () => ({ active: true, comments: reason() })),
]
