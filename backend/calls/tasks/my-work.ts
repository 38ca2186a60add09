import type { Call, Calls } from '../../engine/call'
import { chosen, filterRows, readKeys } from '../../engine/filters'
import { presenter } from '../../engine/present'
import { visibleRows } from '../../engine/scope'
import type { Row, Table } from '../../engine/table'
import { same, toId, toIds, words } from '../../engine/values'
import { isOpen } from '../../mechanisms/tasks/first-work'
import { findTable } from '../../tables'
import { visitorOf } from '../engagement/visits'
import { WHOLE } from '../helpdesk/tickets'
import { userBelow } from './task-reports'

const tickets = findTable('tickets')
const visits = findTable('clientvisits')
const caseTasks = findTable('casebased_tasks')
const occurrences = findTable('assigned_tasks')

/** The work of one user, for that user and for the managers above them. */
export const myWorkCalls: Calls = {
  'GET tasks_assigned/:user_id/show/:from_date': (call) => {
    // Users who can edit checklists see everyone's work, because they assign it.
    const holder = call.user.may('SCN_CHCK_MY_CHECKLIST', 'edit_screen')
      ? toId(call.path.user_id)
      : userBelow(call, call.path.user_id)
    const since = sinceWhen(call.path.from_date)
    return show(
      call,
      occurrences,
      ({ users_id, start_date }) => same(users_id, holder) && from(start_date, since),
      OCCURRENCE,
    )
  },
  'GET get_casebased_for_showlist': (call) => {
    const holder = userBelow(call, call.query.one('user_id'))
    const since = sinceWhen(call.query.one('from_date'))
    const statuses = call.query.list('status')
    return show(
      call,
      caseTasks,
      (row) =>
        same(row.assignes, holder) &&
        (!statuses.length || statuses.includes(String(row.status))) &&
        from(row.expected_date, since),
      CASE_TASK,
    )
  },
  'GET gettickets/getAssignedTickets': (call) => {
    const user = userBelow(call, call.query.one('user_id'))
    const since = sinceWhen(call.query.one('from_date'))
    return show(call, tickets, (row) => isGivenTo(row, user) && from(givenOn(row), since), WHOLE)
  },
  'GET gettickets/getAllTickets': (call) => {
    const user = userBelow(call, call.query.one('user_id'))
    return show(call, tickets, (row) => workersOf(row).includes(user), WHOLE)
  },
  'GET getclientvisits_summary': (call) => {
    const user = userBelow(call, call.query.one('user_id'))
    return show(call, visits, (row) => same(visitorOf(row), user))
  },

  // Returns three dates: the first with open work, with open tasks of cases, and with open tickets.
  'GET getMinium/Date': (call) => {
    const user = userBelow(call, call.query.one('user_id'))
    const earliest = (table: Table, holds: (row: Row) => boolean, dayOf: (row: Row) => unknown) => {
      const days = current(call, table, holds).flatMap((row) => dayOf(row) || [])
      return days.map(String).sort()[0]?.slice(0, 10) ?? null
    }
    return {
      data: [
        earliest(
          occurrences,
          (row) => isOpen(row) && same(row.users_id, user),
          ({ start_date }) => start_date,
        ),
        earliest(
          caseTasks,
          (row) => row.status === 'assigned' && same(row.assignes, user),
          ({ expected_date }) => expected_date,
        ),
        earliest(tickets, (row) => isUnfinished(row) && isGivenTo(row, user), givenOn),
      ],
    }
  },
}

const OCCURRENCE = words(`
  users_id user_name checklist_id checklist_name template_name checklist_tasks_id task_name
  checklist_subtasks_id subtask_name status frequency occurance start_date end_date start_time end_time
  day_of_the_week day_of_the_month actual_start_date actual_monthyear completion_date remarks form_data
  form_name file_details switch_task_flags tbl_kpi_additions_id task_active subtask_active
`)

const CASE_TASK = words(`
  casebased_id checklist_id checklist_name checklist_tasks_id task_name checklist_subtasks_id subtask_name
  case_particulars_name case_initial_date assignes_list expected_date expected_time status completion_date
  remarks file_details form_name form_data completed_form_data dependent_on get_dependent_data_list
`)

/** Returns the date or time that a list begins with, or an empty string if the request names none. */
const sinceWhen = (asked = '') => chosen('from_date', [asked])[0] ?? ''

/** Whether a date or time is not before `since`. Without a time, only the dates count. */
function from(moment: unknown, since: string): boolean {
  const text = String(moment ?? '')
  return !since || (text !== '' && text >= since.slice(0, text.length))
}

const current = (call: Call, table: Table, holds: (row: Row) => boolean) =>
  visibleRows(call, table).filter((row) => row.active !== false && holds(row))

function show(call: Call, table: Table, holds: (row: Row) => boolean, members?: string[]) {
  const { records, query } = call
  const rows = filterRows(records, table, current(call, table, holds), query, readKeys('entity_id'))
  return { data: rows.map(presenter(records, table, members)) }
}

/** Returns the assignees of a ticket, or the people in charge if there are none. */
const workersOf = ({ assigned_to, person_incharge }: Row) =>
  toIds(assigned_to).length ? toIds(assigned_to) : toIds(person_incharge)

/** Whether a ticket is assigned to the user, or was raised by them and awaits their response. */
const isGivenTo = (ticket: Row, user: number) =>
  workersOf(ticket).includes(user) ||
  (ticket.ticket_status === 'Awaiting response' && same(ticket.raised_by, user))

const isUnfinished = ({ ticket_status }: Row) => ticket_status !== 'Closed' && ticket_status !== 'Cancelled'

const givenOn = ({ assigned_date, raised_date }: Row) => assigned_date || raised_date
