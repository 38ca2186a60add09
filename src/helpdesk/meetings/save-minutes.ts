import { $tenant } from '@/frame/http'
import { session } from '@/frame/session'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { sendAll } from '@/kit/requests/requests'
import { now } from '@/kit/values/dates'
import type { Id } from '@/kit/values/ids'
import { ticketCreator } from '../tickets/raise-ticket'
import { dueDates, slaText, type DaysOff } from '../tickets/sla-due'
import type { Ticket } from '../tickets/ticket'
import type { Meeting, Minute } from './meeting'
import { getTicketDatas, type MeetingService } from './meeting-service'

interface Ground {
  departments: readonly Id[]
  daysOff: DaysOff
}

/** Actions whose tickets may be there while their meeting does not say so yet; they outlast the window that was closed. */
const raisers = new Map<string, ReturnType<typeof ticketCreator>>()

/**
 * Stores the minutes of a meeting, however often its user has to try. Every new action becomes a ticket once; those that
 * could not be raised stay new, and are named. `unsaved` says why the meeting itself was not changed; its raised actions
 * have their tickets all the same.
 */
export function minutesSaver(meeting: Meeting) {
  const keyOf = ({ id, minutes }: Minute) => `${meeting.id} ${id} ${minutes}`
  let meetingService: MeetingService | undefined

  return async function saveMinutes(minutes: readonly Minute[], { departments, daysOff }: Ground) {
    const actions = minutes.filter((minute) => minute.minutes_type === 'Action' && minute.edit_flag)
    if (actions.length) meetingService ??= await getTicketDatas(departments, meeting.user_ids ?? [])
    const { done, failed } = await sendAll(
      actions,
      (minute) => {
        const raise = raisers.get(keyOf(minute)) ?? ticketCreator('raisedInMeeting')
        raisers.set(keyOf(minute), raise)
        return raise(ticketOf(minute, meetingService!, departments, daysOff))
      },
      { atOnce: 1 },
    )
    const raised = new Set(done.map(({ item }) => item.id))
    for (const { error } of failed) logFailure('Ticket of a minute', error)

    const stored = minutes.map((minute) =>
      minute.minutes_type === 'Action' && (!minute.edit_flag || raised.has(minute.id))
        ? { ...minute, edit_flag: false }
        : minute,
    )
    const meetings = {
      action_points: actions.filter(({ id }) => raised.has(id)).map(({ edit_flag: _, ...minute }) => minute),
      minutes: stored,
      minutes_type: 'Closed',
      discussion_points: stored.filter((minute) => minute.minutes_type === 'Discussion'),
    }
    const ids = [...raised]
    try {
      await $tenant.put(path`meeting/${meeting.id}`, { meetings })
    } catch (unsaved) {
      return { stored: minutes, raised: ids, failed, unsaved }
    }
    for (const { item } of done) raisers.delete(keyOf(item))
    return { stored, raised: ids, failed }
  }
}

function ticketOf(
  { minutes, date, person_inchargeList, assigned_toList }: Minute,
  { category, service }: MeetingService,
  departments: readonly Id[],
  daysOff: DaysOff,
): Partial<Ticket> {
  const user = session.text('USER_ID')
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
    entity: session.text('ENTITY_ID'),
    ticket_status: 'Assigned',
    assigned_dept: [...departments],
    assigned_date: now(),
    service_id: service.id,
    service_dept: service.department_ids,
    service_category_id: service.service_category_id!,
    sla: slaText(service.sla_reslove_tme),
    person_incharge: person_inchargeList,
    raised_date: date ?? undefined,
    assigned_to: assigned_toList,
  }
}
