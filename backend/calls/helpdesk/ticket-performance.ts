/*
 * Computes ticket figures per request from the tickets that the caller may see in one entity. The
 * counting routes share `countOf`, which narrows the tickets by period and people before it
 * applies a route's own test. The employee reports split tickets into one part per person and
 * group those, and scores come from the rows of `ticket_allocation`.
 */
import type { Call, Calls, Handler } from '../../engine/call'
import { toMoment } from '../../engine/dates'
import { inPeriod } from '../../engine/filters'
import { visibleRows } from '../../engine/scope'
import type { Row } from '../../engine/table'
import { same, toIds } from '../../engine/values'
import { findTable } from '../../tables'
import { average, groups, months, scoreOf } from '../tasks/task-performance'
import { askedPeople } from '../tasks/task-reports'
import { ENDED, PEOPLE } from './ticket-reports'

const tickets = findTable('tickets')

const isClosed = ({ ticket_status }: Row) => ticket_status === 'Closed'
/**
 * A ticket without a status counts as pending too, since only the statuses in `ENDED` are
 * excluded.
 */
const isPending = ({ ticket_status }: Row) => !ENDED.includes(String(ticket_status))
/**
 * A pending ticket is measured against now, even if it still has a `closed_date` from before. Any
 * other ticket is measured against its `closed_date`, or now if that is missing: due on 10 May and
 * closed on 12 May is late. Without a due date a ticket is never late. The moments are compared as
 * text, so they need the same sortable layout.
 */
const isLate =
  ({ now }: Call) =>
  (row: Row) =>
    Boolean(row.excepted_close_date) &&
    String(row.excepted_close_date) < String((isPending(row) ? null : row.closed_date) ?? toMoment(now))

/** Figures on how the chosen people keep up with their tickets. */
export const ticketPerformanceCalls: Calls = {
  'GET get_Total_ticket': countOf(() => () => true),
  'GET getTotal_Tickets_completed': countOf(() => isClosed),
  'GET getTickets_pending': countOf(() => isPending),
  'GET getTickets_delayed': countOf(
    (call) => (row) => (isPending(row) || isClosed(row)) && isLate(call)(row),
  ),

  'GET ticket_employee_performance_report': (call) => {
    const people = askedPeople(call)
    // One ticket can give several shares. Each takes over the `raised_date` of its ticket, so a
    // share counts in the month in which the ticket was raised, not when the share was made or
    // completed.
    const shares = ofPeriod(call).flatMap((ticket) =>
      call.records
        .holding('ticket_allocation', 'ticket_id', ticket.id)
        .filter(({ assigned_to }) => people.has(Number(assigned_to)))
        .map((share) => ({ ...share, raised_date: ticket.raised_date })),
    )
    return {
      data: months(shares, 'raised_date').flatMap(([mnth, rows]) =>
        groups(rows, ({ assigned_to }) => assigned_to).map(([id, own]) => ({
          mnth,
          name: call.records.get('users', id)?.name ?? null,
          score: average(own.filter(({ status }) => status === 'completed').map(scoreOf)),
        })),
      ),
    }
  },

  'GET getemployee_data_Bytickets': (call) => ({
    data: byEmployee(call, ofEntity(call), ({ raised_by }) => toIds([raised_by])).map(
      ({ shares: _, ...row }) => row,
    ),
  }),
  'GET getticketcompleted': (call) => ({
    data: byEmployee(call, ofEntity(call).filter(isClosed), ({ assigned_to }) => toIds(assigned_to)).map(
      ({ shares, ...row }) => ({ ...row, score: average(shares.map(scoreOf)) }),
    ),
  }),
}

const ofEntity = (call: Call) =>
  visibleRows(call, tickets).filter((row) => same(row.entity_id, call.query.one('entity_id')))

/**
 * The period applies to the day of raising, also for figures on completed or delayed tickets.
 */
function ofPeriod(call: Call): Row[] {
  const isAsked = inPeriod(call.query)
  return ofEntity(call).filter(({ raised_date }) => isAsked(raised_date))
}

/**
 * Has to stay a function declaration: the object above calls it while the module loads, when a
 * `const` down here would not be initialised yet.
 */
function countOf(testFor: (call: Call) => (row: Row) => boolean): Handler {
  return (call) => {
    const people = askedPeople(call)
    // A ticket counts once, even if several of the chosen people are involved or one person has
    // several roles in it.
    const own = ofPeriod(call).filter((row) =>
      PEOPLE.some((field) => toIds(row[field]).some((id) => people.has(id))),
    )
    return { data: [{ count: own.filter(testFor(call)).length }] }
  }
}

/** Groups tickets by department, service and employee. */
function byEmployee({ records }: Call, rows: Row[], peopleOf: (row: Row) => number[]) {
  // A ticket shared by two people counts half for each of them, so that the counts add up.
  const parts = rows.flatMap((row) => {
    // A ticket without people yields no parts and is missing from the report. With three people
    // each part is 1/3, and the three add up to one ticket again.
    const people = peopleOf(row)
    return people.map((employee) => ({ ...row, employee, part: 1 / people.length }))
  })
  // The key joins three ids into one text. As JSON the borders between them stay clear, so 1 and
  // 12 cannot be confused with 11 and 2.
  return groups(parts, (part) => JSON.stringify([part.department_id, part.service_id, part.employee])).map(
    ([, own]) => {
      // Any part of a group can supply these fields, because the group's key is made of them.
      const { department_id, service_id, employee } = own[0]!
      return {
        department_id,
        department: records.get('department', department_id)?.name ?? null,
        service_id,
        service: records.get('service', service_id)?.name ?? null,
        id: employee,
        employee: records.get('users', employee)?.name ?? null,
        count: own.reduce((sum, { part }) => sum + Number(part), 0),
        shares: own.flatMap((ticket) =>
          records
            .holding('ticket_allocation', 'ticket_id', ticket.id)
            .filter(({ assigned_to }) => same(assigned_to, employee)),
        ),
      }
    },
  )
}
