import { $tenant } from '@/frame/requests/http'
import { readActiveRecords, type NamedRecord } from '@/frame/requests/record-list'
import { session } from '@/frame/session/session'
import { listOf, rowsOrNone } from '@/kit/requests/list-of'
import { foundOrNone, ifListed } from '@/kit/requests/rejections'
import { answerOr } from '@/kit/requests/shared-record'
import { isSameDay } from '@/kit/values/dates'
import { toIds, type Id } from '@/kit/values/ids'
import { sameText } from '@/kit/values/same-text'
import { MEETING_SERVICE } from '../meetings/meeting-service'
import { readMeetings } from '../meetings/read-meetings'
import { hasTicket } from '../meetings/shared-minutes'
import { findService } from '../tickets/shared-ticket'
import type { Allocation, ReadTicket } from '../tickets/ticket'
import { activeRows } from '../work/allocation-rows'
import { finishOf } from '../work/closing-rule'

/**
 * Returns the ticket with its people, and with whether it was assigned automatically. A ticket from a list
 * may lack all of these.
 */
export async function withPeople(ticket: ReadTicket): Promise<ReadTicket> {
  const { tkt_id, assignedto_list: names, person_incharge, assigned_to, is_auto } = ticket
  const isComplete = assigned_to !== undefined && is_auto !== undefined
  const holder = findHolder(ticket)
  const parts = names?.length && !isComplete ? await activeRows(tkt_id) : []
  return {
    ...ticket,
    ...(await holder),
    person_incharge: person_incharge === undefined ? await peopleInCharge(ticket) : person_incharge,
    assigned_to: assigned_to === undefined ? await assigneesOf(parts, names ?? []) : assigned_to,
    is_auto: is_auto === undefined ? wereAssignedAutomatically(parts) && !isCopy(ticket) : is_auto,
  }
}

type Holder = Pick<Partial<ReadTicket>, 'hold_by' | 'hold_by_name'>

/**
 * Finds out who has put a ticket on hold if the list did not say so. The report on tickets only contains the
 * name, so this returns nothing if several users have it.
 */
const findHolder = ({ id, tkt_id, ticket_status, hold_by }: ReadTicket): Promise<Holder> =>
  answerOr<Holder>({}, async () => {
    if (ticket_status !== 'Hold' || hold_by !== undefined) return {}
    const params = {
      from_date: 'fromDate',
      to_date: 'toDate',
      ticket_id: [id],
      dept_id: 'dept',
      user_id: 'user_Id',
      ser_category: 'serviceCategory',
      status: 'status',
      open_status: 'dont_get_open',
      entity_id: session.text('ENTITY_ID'),
    }
    const [tickets, users] = await Promise.all([
      rowsOrNone<ReadTicket>($tenant.get('gettickets/TicketSummary/byFilter', { params })),
      readActiveRecords('users'),
    ])
    const hold_by_name = tickets.find((row) => row.tkt_id === tkt_id)?.hold_by_name
    const [holder, ...others] = users.filter(({ name }) => name === hold_by_name)
    return holder && !others.length ? { hold_by: holder.id, hold_by_name } : {}
  })

/** Whether a ticket continues a rejected one. Only the numbers of copies have a second hyphen: "TKT-15-A". */
const isCopy = ({ tkt_id }: ReadTicket) => tkt_id.split('-').length > 2

/** People who assign a ticket also choose when it is done. Without that rule, the service has assigned it. */
const wereAssignedAutomatically = (parts: readonly Allocation[]) => finishOf(parts) === 'atOnce'

/**
 * Returns the persons in charge of the service, or those named in the minutes if the ticket is from a
 * meeting.
 */
async function peopleInCharge(ticket: ReadTicket): Promise<Id[]> {
  if (ticket.service !== MEETING_SERVICE)
    return toIds((await findService(ticket.service_id))?.person_incharge)
  const meetings = (await ifListed(readMeetings())) ?? []
  const [people = [], ...others] = meetings
    .flatMap(({ minutes }) => minutes || [])
    .filter(
      (minute) =>
        hasTicket(minute) &&
        sameText(minute.minutes, ticket.description) &&
        // A copy has the date of the rejection.
        (isCopy(ticket) || isSameDay(minute.date, ticket.raised_date)),
    )
    .map(({ person_inchargeList: chosen }) => toIds(chosen?.length ? chosen : ticket.raised_by).toSorted())
  return others.every((other) => String(other) === String(people)) ? people : []
}

/** Returns the people who have a part of the ticket. Tickets from meetings may have no parts, only names. */
async function assigneesOf(parts: readonly Allocation[], names: readonly string[]): Promise<Id[]> {
  if (parts.length || !names.length) return parts.map(({ assigned_to }) => assigned_to)
  const active = await readActiveRecords('users')
  const missing = names.filter((name) => !active.some((user) => user.name === name))
  const leavers = missing.length ? await foundOrNone(readLeavers()) : []
  const users = [...active, ...leavers.filter(({ name }) => missing.includes(name))]
  return [...new Set(names)].flatMap((name) => users.filter((user) => user.name === name)).map(({ id }) => id)
}

const readLeavers = async () =>
  listOf<NamedRecord>(
    await $tenant.get('users', { params: { active: false, entity_id: session.text('ENTITY_ID') } }),
  )
