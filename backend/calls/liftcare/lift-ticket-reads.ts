/*
 * Answers the calls that read tickets and lifts, and the one that adds a ticket. The lists of
 * tickets share one table of names and, for the landing pages, one builder that combines
 * conditions on scope, date and reader. Conditions are functions that first take the call and then
 * a row, so values from the query are read once per call. The helpers for assignments and scope
 * also serve the calls on technicians' work.
 */
import type { Call, Calls } from '../../engine/call'
import { toDay } from '../../engine/dates'
import { chosen } from '../../engine/filters'
import { follow } from '../../engine/present'
import { visibleRows } from '../../engine/scope'
import type { Names, Row, Rows } from '../../engine/table'
import { same, toIds } from '../../engine/values'
import { list, type ListOptions } from '../../mechanisms/list'
import { raiseVisits } from '../../mechanisms/liftcare/planned-visits'
import { inUserScope, namingUser } from '../../mechanisms/user-scope'
import { addRow, readFields } from '../../mechanisms/write'
import { findTable } from '../../tables'

const tickets = findTable('ticket_detail')

/** Returns the assignments of technicians to a ticket. */
export const allocationsOf = (records: Rows, ticket: unknown): Row[] =>
  records
    .holding('fms_ticket_detail_allocation', 'ticket_id', ticket)
    .filter(({ active }) => active !== false)

const reasonOf = ({ id }: Row, records: Rows): Row | undefined => {
  // The last assignment that has a reason wins, so the order of the records matters. A ticket that
  // was never paused has none, which the names below turn into null.
  const paused = allocationsOf(records, id).findLast(({ hold_reason }) => hold_reason)
  return paused && records.get('reason', paused.hold_reason)
}

/**
 * Tells the lists how to fill the fields of an answer. A text is a field or a path through
 * references, such as `ticket_category.tcatg`; a function computes the value from the row and the
 * records.
 */
const NAMES: Names = {
  tkt_id: ({ id }) => id,
  request_id: 'ticket_code',
  date_of_requset: 'ticket_date',
  date_of_request: 'ticket_date',
  ticket_category: 'ticket_category.tcatg',
  assigned_by: 'assigned_by.name',
  // Gives 1 only for true. A missing value becomes 0, like false.
  auto_save_flag: ({ auto_assign }) => Number(auto_assign === true),
  description: 'customer_comment_id.name',
  // Two technicians give two names with a comma between them; a ticket without assignments gives
  // empty text.
  technicial_level_1: ({ id }, records) =>
    allocationsOf(records, id)
      .map(({ assigned_to }) => records.get('users', assigned_to)?.name)
      .join(', '),
  reason_type: (row, records) => reasonOf(row, records)?.reason_type ?? null,
  reason: (row, records) => reasonOf(row, records)?.reason ?? null,
}

/**
 * These columns are both answered and searched, except for `tkt_id`, which `landing` takes out of
 * the search. A column added here therefore changes both.
 */
const LANDING = `tkt_id request_id date_of_requset lift_code ticket_category route_no location buildingname branch
  technicial_level_1 status`

const onTicket =
  ({ records, query }: Call) =>
  ({ id }: Row) => {
    // Only the first chosen employee counts. Without one, all tickets pass this condition.
    const [user] = chosen('employee_id', query.list('employee_id'))
    return !user || allocationsOf(records, id).some(({ assigned_to }) => same(assigned_to, user))
  }

/** Selects tickets that the user works on or has raised, whatever their branch and route. */
const ofReader = ({ records, user, query }: Call) => {
  query.passOver('secondary_branch', 'secondary_route', 'logged_user_id')
  return ({ id, created_by }: Row) =>
    same(created_by, user.id) ||
    allocationsOf(records, id).some(({ assigned_to }) => same(assigned_to, user.id))
}

/**
 * Branch and route are reached through the lift of the ticket, so moving a lift to another branch
 * also moves its tickets into the scope of other users.
 */
export const inScope = inUserScope('ticket_detail', 'lift_id.branch_id', 'lift_id.route_no')

/** Selects tickets whose date has come, or those whose date is still to come. */
const isDue =
  (due: boolean) =>
  ({ now }: Call) =>
  ({ ticket_date }: Row) =>
    String(ticket_date ?? '').slice(0, 10) <= toDay(now) === due

const RAISED = 'assigned_date reason_type reason ticket_raised_time'

/**
 * Runs once for each address at load time and returns the function that answers the requests. The
 * given conditions are added to the one on the employee, and `more` is appended to the common
 * columns, so empty text leaves just those.
 */
const landing = (
  auto_assign: boolean,
  when: NonNullable<ListOptions['when']>,
  more = 'assigned_date reason_type reason',
  sortedBy?: string,
) => {
  // Within this function, `tickets` is the list call and hides the table definition of the same
  // name.
  const tickets = list('ticket_detail', {
    by: `ticket_category_id=ticket_category route_id=lift_id.route_no location_id=lift_id.location
      building_id=lift_id.building_id branch_id=lift_id.branch_id lift_code_id=lift_id ticket_code_id=id`,
    where: { active: true, auto_assign },
    when: [onTicket, ...when],
    date: 'ticket_date',
    names: NAMES,
    answers: `${LANDING} ${more}`,
    search: LANDING.replace('tkt_id', ''),
    sortedBy,
  })
  return (call: Call) => {
    // Must come before the list reads the records, so that what it does to them shows in the same
    // answer. Lists of tickets with `auto_assign` off skip it.
    if (auto_assign) raiseVisits(call.records)
    return tickets(call)
  }
}

const view = list('ticket_detail', {
  by: 'ticket_id=id',
  names: NAMES,
  answers: `tkt_id request_id status date_of_request branch lift_code ticket_category contact_person_name
    contact_person_number assigned_date assigned_by description latitude longitude lift_address auto_save_flag
    frequency_id visit_no physical_voucher_attachment lift_id`,
})

/**
 * The landing calls differ in two ways: those ending in `_lid` show the reader's own tickets, the
 * others those in scope; and `auto_assign` separates planned visits from the rest. If today is
 * 2026-03-10, a planned visit of that day is due and one of 2026-03-11 is in the scheduled list.
 * One without a date is due, as empty text sorts before any day.
 */
export const liftTicketReadCalls: Calls = {
  'GET get_roles_logged_data/:user_id': ({ user, records }) => ({
    data: {
      roles_name: [
        ...toIds(user.record.roles).flatMap((id) => records.get('roles', id)?.name ?? []),
        ...(user.administrator ? ['Admin'] : []),
      ],
    },
  }),

  'GET get_tickets_landing_tbl': landing(true, [inScope, isDue(true)]),
  'GET get_tickets_landing_tbl_lid': landing(true, [namingUser('logged_user_id'), isDue(true), ofReader]),
  'GET get_tickets_landing_tbl_otdata': landing(false, [inScope], RAISED),
  'GET get_tickets_landing_tbl_otdata_lid': landing(false, [namingUser('logged_user_id'), ofReader], RAISED),
  'GET get_scheduledtkts_data': landing(true, [inScope, isDue(false)], '', 'ticket_date'),

  'GET get_tickets_view_tbl/:ticket_id': (call) => {
    // The list gives an array even for one ticket. If that is empty, the record sent without
    // proposals is undefined.
    const answer = view(call) as { data: Row[] }
    // The real service may send the record itself.
    return call.withProposals ? answer : { data: answer.data[0] }
  },

  'GET get_ticket_history_dtl': list('ticket_detail', {
    by: 'selected_lift=lift_id',
    where: { active: true },
    date: 'ticket_date',
    names: { ...NAMES, ticket_no: 'ticket_code', technician: NAMES.technicial_level_1! },
    answers: 'ticket_no ticket_date technician ticket_category status tkt_id',
  }),
  'GET get_lift_data_byId': (call) => {
    const { query, records } = call
    // Builds a condition for one key of the query. A key without a value lets all lifts pass, so
    // the caller can send any mix of the four.
    const asked = (key: string, field: string) => {
      const [value] = chosen(key, query.list(key))
      return (row: Row) => !value || same(row[field], value)
    }
    // A lift must pass all of these. Both `id` and `name` are compared with the customer, so
    // sending two different customers finds nothing.
    const tests = [
      asked('id', 'customer_id'),
      asked('name', 'customer_id'),
      asked('lcode', 'id'),
      asked('bname', 'building_id'),
    ]
    const table = findTable('lift')
    const found = visibleRows(call, table).filter((row) => tests.every((passes) => passes(row)))
    // Null instead of undefined keeps the field in the JSON answer when a reference on the path is
    // empty.
    const at = (row: Row, path: string) => follow(records, table, row, path) ?? null
    return {
      data: found.map((row, place) => ({
        sno: place + 1,
        lift_id: row.id,
        customer_id: row.customer_id ?? null,
        liftcode: row.lift_code,
        lono: row.reference_type_value ?? null,
        contract_no: at(row, 'contract_id.contract_no'),
        branch: at(row, 'branch_id.name'),
        route_no: at(row, 'route_no.routeno'),
        location: at(row, 'location.location'),
        blockwing: at(row, 'block_id.block_wing'),
        buildingname: at(row, 'building_id.buildingname'),
        amc_due_date: row.amc_end_date ?? null,
      })),
    }
  },
  'GET get_Customercomment_data': list('global_mstr', {
    by: 'transaction_type',
    where: { active: true },
    answers: 'name',
  }),
  'POST ticket_detail': (call) => {
    const fields = readFields(tickets, call.body)
    // Only the date is kept, which is that of the sent moment in UTC.
    const ticket_date = String(fields.ticket_date ?? '').slice(0, 10) || null
    // The code is made from the id, which exists only once the row is added. Id 7 gives `T-107`.
    const ticket = addRow(call, tickets, { ...fields, ticket_date })
    const ticket_code = `T-${100 + ticket.id}`
    // Writes the code back to the row, because the lists read it from there as `request_id`.
    call.records.update('ticket_detail', ticket.id, { ticket_code })
    return { data: { ticket_code } }
  },
}
