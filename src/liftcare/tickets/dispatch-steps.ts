/*
 * Builds ordered lists of requests that change a ticket's allocations first, then its status, then
 * its history, so the failure text of a step can say what has been done already. The steps share
 * `work.known`, which holds the ticket and the allocations as last read. Form entries arrive
 * through functions, so most are read only when a step needs them. Assigning and taking back both
 * withdraw the known allocations through `retire`, while cancelling uses a single request for the
 * whole ticket.
 */
import { sendPushNotification } from '@/frame/push/send-push'
import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import type { Step } from '@/kit/requests/chain'
import { listOf } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { sendEach } from '@/kit/requests/send-all'
import { dayjs } from '@/kit/values/dates'
import { isBlank, sameId, type Id } from '@/kit/values/ids'
import { isOn } from '@/kit/values/switches'
import { allocationRows, assignmentNote, type Assignment } from './assignment'
import { addToHistory, historyStep, isStoredAs, put, putTicket, readHistory } from './ticket-steps'
import type { TicketWork } from './use-ticket'

// Steps that assign a ticket to technicians, take it back or cancel it.

interface Device {
  device_token: string
  device_flag: unknown
}

/** Notifies the technicians on their devices, without waiting for the result. */
function notify(technicians: readonly Id[], ticket_no: string) {
  const body = `A new ticket ${ticket_no} has been assigned to you by ${session.text('USER_NAME')}.`
  // Each technician has a request and a `catch` of their own, so a failed lookup is logged and the
  // others are still notified.
  for (const id of technicians)
    $tenant
      .get(path`get_users_device/${id}`)
      .then((answer) => {
        for (const { device_flag, device_token } of listOf<Device>(answer))
          if (isOn(device_flag)) sendPushNotification(device_token, 'TICKET ASSIGNED', body)
      })
      .catch((error) => logFailure('Devices of a technician', error))
}

interface Assigning extends Assignment {
  assigned_date: string
  /** Whether to notify the technicians on their devices. */
  notifies?: boolean
  nameOf(technician: Id | null): string | undefined
}

/** Returns the steps that assign technicians to a ticket. */
export const assignSteps = (work: TicketWork, form: () => Assigning): Step[] => {
  // The ticket must be loaded before the steps are built.
  const ticket = work.known.ticket!
  // These two are fixed when the steps are built, whereas `rows` reads the form again on each
  // call.
  const { assigned_date, notifies } = form()
  const rows = () => allocationRows(ticket, form())
  // Rows without a technician are dropped: the ids 7, null and 9 give [7, 9].
  const assigned_to = () => rows().flatMap(({ assigned_to: id }) => (isBlank(id) ? [] : id!))
  const staffing: Step<ReturnType<typeof rows>> = {
    failure: 'The ticket was not assigned to the technicians.',
    sends: rows,
    // Reads the allocations anew and compares only the technicians. If 7 and 9 were sent, stored
    // rows for 7 and 9 match, but 7 and 8 do not, and neither do 7, 8 and 9, because the counts
    // differ.
    async isStored(sent) {
      await work.readTechnicians()
      const stored = work.known.allocations!.filter(({ allocate_id }) => allocate_id)
      const isAssigned = (technician: Id | null) =>
        stored.some(({ assigned_to: id }) => sameId(id, technician))
      return stored.length === sent.length && sent.every((row) => isAssigned(row.assigned_to))
    },
    async run(sent) {
      // An earlier attempt may have assigned other technicians.
      await retire(work)
      await $tenant.post('mutliple_insert_tkt_dtl_allocate', { fms_ticket_detail_allocation: sent })
    },
  }
  return [
    staffing,
    {
      failure: 'The technicians are assigned, but the ticket is still open.',
      run: () =>
        putTicket(work, 'assign_techie', 'Assigned', 'ticket_detail_params', {
          assigned_by: work.userId,
          assigned_date,
        }),
    },
    historyStep(work, 'Assigned', () => {
      // Read once, so that the note and the names in it come from the same state of the form.
      const entries = form()
      const comments = assignmentNote(entries, entries.nameOf)
      return { assigned_to: assigned_to(), ...(comments && { comments }) }
    }),
    {
      failure: 'The technicians were not notified.',
      run: () => void (notifies && notify(assigned_to(), ticket.request_id)),
    },
  ]
}

/**
 * Withdraws only the allocations in `known`, one request for each. Entries without an
 * `allocate_id` are skipped, and if none were loaded there is nothing to send.
 */
async function retire({ known }: TicketWork) {
  const ids = (known.allocations ?? []).flatMap(({ allocate_id }) => allocate_id ?? [])
  await sendEach(ids, (id) =>
    put(path`reassign_tkt_allocation/${id}`, 'reassign_tkt_allocate', { status: 'Open', active: false }),
  )
}

/**
 * Returns the comment for the history of a ticket that is taken back: who had it, and why it was paused. The
 * comments of earlier times come first, because their entries are no longer shown.
 */
async function takenBackNote({ known }: TicketWork): Promise<string> {
  const { pause, reassigned } = await readHistory(known.ticket!.request_id)
  // A set, so that a technician with several allocations is named once.
  const names = new Set((known.allocations ?? []).flatMap(({ assigned_names }) => assigned_names ?? []))
  const parts = [
    names.size ? `Taken back from ${[...names].join(', ')}` : 'Taken back',
    pause && [`Paused by ${pause.done_by_name?.trim() || '-'}`, pause.comments].filter(Boolean).join(': '),
  ]
  // Gives, for example, "Taken back from A, B. Paused by C: no spare part", on a new line after
  // any earlier comment. Empty parts leave no stray separators.
  return [reassigned?.comments, parts.filter(Boolean).join('. ')].filter(Boolean).join('\n')
}

/** Returns the steps that take a ticket back, so that it can be assigned again. */
export const reassignSteps = (work: TicketWork): Step[] => {
  const logged = (error: unknown) => logFailure('History of a ticket that was taken back', error)
  // Filled by the first step and used by the last, because the steps in between deactivate the
  // history it is read from. If reading fails, it stays undefined and no entry is added, but the
  // ticket is still taken back.
  let comments: string | void
  return [
    { failure: '', run: async () => (comments = await takenBackNote(work).catch(logged)) },
    ...takeBackSteps(work),
    { failure: '', run: () => comments && addToHistory(work, 'Reassigned', { comments }).catch(logged) },
  ]
}

const takeBackSteps = (work: TicketWork): Step[] => [
  { failure: 'The technicians still have the ticket.', run: () => retire(work) },
  {
    failure: 'The technicians no longer have the ticket, but it is not open yet.',
    // The raised time restarts at the current time of day, such as 14:05, without a date.
    run: () =>
      putTicket(work, 'reassign_tkt_detail', 'Open', 'reassign_tkt_detail', {
        auto_assign: false,
        ticket_raised_time: dayjs().format('HH:mm'),
      }),
  },
  {
    failure: 'The ticket is open again, but still shows its previous history.',
    run: () =>
      put(path`reassign_tkt_hstry/${work.known.ticket!.request_id}`, 'reassign_tkt_hstry', { active: false }),
  },
]

/**
 * The reason is passed as a function, so it is read for the history entry and not when the steps
 * are built.
 */
export const cancelSteps = (work: TicketWork, reason: () => string): Step[] => [
  {
    failure: 'The ticket was not cancelled.',
    run: () => put(path`cancel_tkt_allocation/${work.id}`, 'cancel_tkt_allocate', { status: 'Cancel' }),
  },
  {
    failure: 'The technicians no longer have the ticket, but it is not cancelled yet.',
    isStored: isStoredAs(work, 'Cancel'),
    run: () => putTicket(work, 'cancel_tkt_detail', 'Cancel', 'cancel_tkt_detail'),
  },
  historyStep(work, 'Cancel', () => ({ active: true, comments: reason() })),
]
