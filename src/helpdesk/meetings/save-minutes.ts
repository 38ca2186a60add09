/*
 * Raises tickets for the new actions of a meeting and then stores its minutes. A save reads the
 * meeting again, raises the tickets, merges the user's items with the ones that are there, and
 * sends the result. The order matters because an item is marked as having a ticket only once that
 * ticket has been raised. The ticket creators live in a map outside the saver, while the last
 * known meeting, its ids and the merge function belong to one saver and are replaced after a
 * successful save.
 */
import { $tenant } from '@/frame/requests/http'
import { currentOrigin, type Origin } from '@/frame/session/origin'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { sendAll } from '@/kit/requests/send-all'
import { refreshed } from '@/kit/requests/shared-record'
import { now } from '@/kit/values/dates'
import type { Id } from '@/kit/values/ids'
import { ticketCreator } from '../tickets/raise-ticket'
import { dueDates, slaText, type DaysOff } from '../tickets/sla-due'
import type { Ticket } from '../tickets/ticket'
import type { Meeting, Minute } from './meeting'
import { getTicketDatas, type MeetingService } from './meeting-service'
import { readMeeting } from './read-meetings'
import { hasTicket, minutesMerger } from './shared-minutes'

interface TicketInputs {
  departments: readonly Id[]
  daysOff: DaysOff
}

/**
 * Keeps the ticket creators of actions until their meeting is saved, so that a retry raises no second ticket.
 * They remain when the dialog is closed.
 */
const raisers = new Map<string, ReturnType<typeof ticketCreator>>()

/**
 * Returns a function that saves the minutes of a meeting, together with what others have written. Each new
 * action gets one ticket, even after retries. Actions without a ticket are returned in `failed`. If the
 * meeting was not saved, `unsaved` holds the error; tickets that were raised are kept.
 */
export function minutesSaver(meeting: Meeting) {
  const origin = currentOrigin()
  let held = meeting
  // The text is part of the key, so a retry with the same text finds its creator again, while a
  // changed text gets a new one.
  const keyOf = ({ id, minutes }: Minute) => `${meeting.id} ${id} ${minutes}`
  let meetingService: MeetingService | undefined
  let mergeMinutes = minutesMerger(meeting.id, meeting.minutes || [])
  let known = new Set(meeting.minutes?.map(({ id }) => id))

  return async function saveMinutes(minutes: readonly Minute[], { departments, daysOff }: TicketInputs) {
    const there = (await refreshed(held, () => readMeeting(held, origin))).minutes || []
    // A new item can have the same id as one that someone else has saved meanwhile. If both are 3
    // and 3 is not in `known`, the user's action is not taken for the other one and still gets its
    // ticket.
    const isSettled = ({ id }: Minute) => known.has(id) && hasTicket(there.find((one) => one.id === id))
    const actions = minutes.filter(
      (minute) => minute.minutes_type === 'Action' && minute.edit_flag && !isSettled(minute),
    )
    if (actions.length) meetingService ??= await getTicketDatas(departments, meeting.user_ids || [], origin)
    /** When the new tickets are due. */
    let due: string | null | undefined
    const { done, failed } = await sendAll(
      actions,
      async (minute) => {
        const raise = raisers.get(keyOf(minute)) ?? ticketCreator('raisedInMeeting')
        // Stored before the call, so that a creator whose attempt fails is there for the retry.
        raisers.set(keyOf(minute), raise)
        const ticket = ticketOf(minute, meetingService!, departments, daysOff, origin)
        await raise(ticket)
        due = ticket.excepted_close_date
      },
      { atOnce: 1 },
    )
    const raised = done.map(({ item }) => item.id)
    for (const { error } of failed) logFailure('Ticket of a minute', error)

    try {
      // `hasTicket` reads a cleared `edit_flag` as "has a ticket". Actions that failed keep their
      // flag, so the next save tries them again.
      const settled = minutes.map((minute) =>
        raised.includes(minute.id) ? { ...minute, edit_flag: false } : minute,
      )
      // The merge can renumber a new item, for example from 3 to 4, so `own` is looked up by the
      // id in the form.
      const { minutes: stored, own } = mergeMinutes(settled, there)
      const action_points = raised.map((id) => {
        const { edit_flag: _, ...minute } = own.get(id)!
        return minute
      })
      const discussion_points = stored.filter((minute) => minute.minutes_type === 'Discussion')
      const meetings = { action_points, minutes: stored, minutes_type: 'Closed', discussion_points }
      await $tenant.put(path`meeting/${meeting.id}`, { meetings })
      // The stored items become the base of the next save. With the old base, items that were just
      // added would count as new again.
      held = { ...held, minutes: stored }
      mergeMinutes = minutesMerger(meeting.id, stored)
      known = new Set(stored.map(({ id }) => id))
      // Deleted only after the meeting is stored. If the request throws, the creators stay for the
      // retry.
      for (const { item } of done) raisers.delete(keyOf(item))
      const missing = failed.map(({ item, error }) => ({ item: own.get(item.id)!, error }))
      return { stored, raised: [], failed: missing, due }
    } catch (unsaved) {
      return { stored: minutes, raised, failed, unsaved }
    }
  }
}

function ticketOf(
  { minutes, date, person_inchargeList, assigned_toList }: Minute,
  { category, service }: MeetingService,
  departments: readonly Id[],
  daysOff: DaysOff,
  { entity, user }: Origin,
): Partial<Ticket> {
  const due = dueDates(service, daysOff)
  return {
    department_id: category.department,
    description: minutes,
    is_auto: service.assign_type,
    raised_by: user,
    created_by: user,
    assigned_by: user,
    excepted_close_date: due.close ?? null,
    excepted_response_date: due.response ?? null,
    entity,
    ticket_status: 'Assigned',
    assigned_dept: [...departments],
    assigned_date: now(),
    service_id: service.id,
    service_dept: service.department_ids,
    service_category_id: service.service_category_id!,
    sla: slaText(service.sla_reslove_tme),
    // Someone must be able to reassign the ticket.
    person_incharge: person_inchargeList.length ? person_inchargeList : [Number(user)],
    raised_date: date ?? undefined,
    assigned_to: assigned_toList,
  }
}
