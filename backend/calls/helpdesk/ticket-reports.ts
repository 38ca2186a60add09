/*
 * Builds the ticket reports and two small look-ups about a user. Both reports run through
 * `report`, which picks visible tickets by entity, day of raising and the chosen filters, then
 * presents the members named for that report. The look-ups pass the requested user through
 * `userBelow` first, so they work with the id that it returns.
 */
import type { Call, Calls } from '../../engine/call'
import { chosen } from '../../engine/filters'
import { presenter } from '../../engine/present'
import { visibleRows } from '../../engine/scope'
import type { Row } from '../../engine/table'
import { same, toIds } from '../../engine/values'
import { findTable } from '../../tables'
import { userBelow } from '../tasks/task-reports'
import { hasStatus, isTicketPerson } from './tickets'

const tickets = findTable('tickets')
/**
 * Whatever is not named here counts as unfinished, in this module and in the performance figures
 * alike.
 */
export const ENDED = ['Closed', 'Cancelled']
/** Fields with the people who find a ticket in their lists. */
export const PEOPLE = ['raised_by', 'assigned_to', 'person_incharge']

const SUMMARY = `tkt_id description ticket_status department subdepartment service_category service service_id
  cust_rating raised_date raised_by_name assigned_date assignedto_list assigned_by_name hold_date hold_by_name
  closed_date closed_by_name`
const AGEING = `tkt_id ticket_status department subdepartment service_category service raised_date assigned_date
  hold_date reopen_date reopened_date closed_date`

export const ticketReportCalls: Calls = {
  'GET getUserRoles': (call) => {
    const { records, query } = call
    query.passOver('entity_id')
    // A user without roles gives an empty list, and a role id without a row is left out of the
    // answer.
    const user = records.get('users', userBelow(call, query.one('id')))
    return { data: toIds(user?.roles).flatMap((id) => records.get('roles', id)?.name ?? []) }
  },
  // Returns the day on which the oldest of a user's unfinished tickets was raised.
  'GET getMinDate/ForTicket/landing': (call) => {
    const person = userBelow(call, call.query.one('user_id'))
    // Cuts each moment to its day, such as 2024-05-10, and drops tickets that have no
    // `raised_date`, which would otherwise sort first as empty text.
    const days = visibleRows(call, tickets)
      .filter((row) => same(row.entity_id, call.query.one('entity_id')))
      .filter((row) => !ENDED.includes(String(row.ticket_status)) && isTicketPerson(call, row, person))
      .map(({ raised_date }) => String(raised_date ?? '').slice(0, 10))
      .filter(Boolean)
    // Days in this layout sort as text in order of time. The answer is a list of one day, or an
    // empty list if nothing is unfinished.
    return { data: days.toSorted().slice(0, 1) }
  },
  'GET gettickets/TicketSummary/byFilter': (call) => {
    const statuses = call.query.list('status')
    const withOpen = call.query.one('open_status') === 'get_open'
    return report(call, SUMMARY, (row) => hasStatus(row, statuses, withOpen))
  },
  'GET gettickets/getAllTickets/ageingFilter': (call) => report(call, AGEING),
}

/** Lists the tickets raised in a period, filtered by department, person and category. */
function report(call: Call, members: string, isAsked: (row: Row) => boolean = () => true) {
  const { query, records } = call
  // A filter that is not set arrives as a fixed word, such as `dept_id=dept`. Removing that word
  // leaves no ids, and the choice then drops out of `wanted` instead of matching nothing.
  const ids = (key: string, none: string) => toIds(query.list(key).filter((value) => value !== none))
  const [since] = chosen('from_date', query.list('from_date'))
  const [until] = chosen('to_date', query.list('to_date'))
  // Within a choice one matching field is enough, but all the choices have to match. Department 3
  // and user 7 find a ticket whose `service_dept` is 3 and whose `assigned_to` contains 7.
  const wanted = [
    { fields: ['id'], ids: ids('ticket_id', 'byTicket') },
    { fields: ['department_id', 'service_dept'], ids: ids('dept_id', 'dept') },
    { fields: PEOPLE, ids: ids('user_id', 'user_Id') },
    { fields: ['service_category_id'], ids: ids('ser_category', 'serviceCategory') },
  ].filter((choice) => choice.ids.length)
  const found = visibleRows(call, tickets).filter((row) => {
    // Cutting to the day makes the last day of the period count in full. A ticket without a date
    // has an empty day, which passes only if no start is given.
    const day = String(row.raised_date ?? '').slice(0, 10)
    return (
      same(row.entity_id, query.one('entity_id')) &&
      day >= (since ?? '') &&
      day <= (until ?? '9999') &&
      isAsked(row) &&
      wanted.every((choice) =>
        choice.fields.some((field) => toIds(row[field]).some((id) => choice.ids.includes(id))),
      )
    )
  })
  const present = presenter(records, tickets, members.split(/\s+/))
  // These reports name their tickets only by number.
  return { data: found.map((row) => ({ ...present(row), id: undefined })) }
}
