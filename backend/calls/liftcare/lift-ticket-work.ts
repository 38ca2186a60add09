/*
 * Answers what technicians and their managers ask about work on tickets: assignments, checklists,
 * counts and teams. Most calls first look up the ticket among the rows that the user can see, then
 * gather its assignments or checkpoints from the records. The list of a technician's work starts
 * from the assignments instead, after a check that the user may look at that person. Tickets are
 * shaped by one function for both assigned and open work.
 */
import type { Call, Calls } from '../../engine/call'
import { toDayIn } from '../../engine/dates'
import { usersBelow } from '../../engine/people'
import { follow } from '../../engine/present'
import type { Records } from '../../engine/records'
import { Refusal } from '../../engine/refusal'
import { visibleRow, visibleRows } from '../../engine/scope'
import type { Row } from '../../engine/table'
import { same } from '../../engine/values'
import { findTable } from '../../tables'
import { accountOf, employeeOf } from './lift-attendance'
import { allocationsOf, inScope } from './lift-ticket-reads'

const tickets = findTable('ticket_detail')

/** Returns the assignments of technicians to the ticket that the address names. */
const allocationsIn = (call: Call) =>
  allocationsOf(call.records, visibleRow(call, tickets, call.path.ticket_id).id)

/** Returns an answer about technicians. If there are none yet, the real service may not find the ticket. */
const found = <Answer extends { data: unknown[] }>(call: Call, answer: Answer): Answer => {
  // With proposals, an empty answer passes through as it is.
  if (answer.data.length || call.withProposals) return answer
  throw new Refusal(404, 'This ticket has no technicians yet.')
}

const isDone = ({ status }: Row) => status === 'Completed'

/** Returns the checkpoints of a visit, from the ticket's own checklist or from that of its category. */
function checkpoints(call: Call) {
  // Three addresses share this function. It reads only `ticket_id` from the path; the category and
  // the number of the visit come from the ticket itself, whatever else the address holds.
  const { records, path } = call
  const ticket = visibleRow(call, tickets, path.ticket_id)
  // The test for a category keeps a checklist without one from matching a ticket that has none
  // either.
  const listed = visibleRows(call, findTable('chcklistmasters')).filter(
    ({ active, ticket_category: category }) => active && category && same(category, ticket.ticket_category),
  )
  // The ticket's own checklist comes first, and its `active` field isn't tested here. Otherwise
  // the first active checklist of the category is used.
  const checklist = records.get('chcklistmasters', ticket.checklist_id) ?? listed[0]
  if (!checklist) return { data: [] }
  // Here, a task counts unless `active` is exactly false, so rows that lack the field are kept.
  // The checklists of a category above need a true value.
  const tasks = records
    .holding('chcklist_tasks', 'checklist_id', checklist.id)
    .filter(({ active }) => active !== false)
  return {
    data: tasks.filter(onVisit(records, ticket)).flatMap((task) => {
      const point = { checklist_id: checklist.id, tasks_id: task.id, tasks: task.name }
      const subtasks = records
        .holding('chcklist_subtasks', 'checklist_tasks_id', task.id)
        .filter(({ active }) => active !== false)
      const parts = subtasks.length ? subtasks : [{ id: null, name: null }]
      return parts.map(({ id, name }) => ({ ...point, subtasks_id: id, subtasks: name }))
    }),
  }
}

/** Selects the tasks of a visit. Some tasks are only due on certain visits of a plan. */
function onVisit(records: Records, { auto_assign, visit_no }: Row) {
  return ({ id }: Row) => {
    // A task that lists visits 3 and 6 is shown on visit 3 but not on visit 4. One that lists no
    // visits is due on all of them, and tickets with `auto_assign` off get all tasks.
    const visits = records.holding('chckvisitFrequency', 'task_id', id)
    return !auto_assign || visits.length === 0 || visits.some((visit) => same(visit.visit_no, visit_no))
  }
}

/** Returns a ticket as technicians see it in their list of work. */
function workRow({ records }: Call, ticket: Row, assigned?: Row) {
  const at = (path: string) => follow(records, tickets, ticket, path) ?? null
  // Without an assignment, `assigned_date` is null. With one, it is the day in the time zone of
  // the assignment's entity, which can differ from the day in UTC. The place and the customer are
  // read through the lift, but the contact person comes from the ticket.
  return {
    ticket_id: ticket.id,
    request_id: ticket.ticket_code,
    ticket_category: at('ticket_category.tcatg'),
    assigned_date: assigned
      ? toDayIn(records.get('entities', assigned.entity_id)?.timezone, assigned.inserted_at)
      : null,
    status: ticket.status,
    branch: at('lift_id.branch_id.name'),
    route_no: at('lift_id.route_no.routeno'),
    location: at('lift_id.location.location'),
    lift_code: at('lift_id.lift_code'),
    customername: at('lift_id.customer_id.customername'),
    buildingname: at('lift_id.building_id.buildingname'),
    blockwing: at('lift_id.block_id.block_wing'),
    streetsector: at('lift_id.building_id.streetsector'),
    city_name: at('lift_id.building_id.city_name'),
    contact_number: ticket.contact_person_number ?? null,
    contact_person_name: ticket.contact_person_name ?? null,
    contact_person_number: ticket.contact_person_number ?? null,
    customer_comment: at('customer_comment_id.name'),
  }
}

/**
 * Users count as above themselves, and administrators as above everyone. The id may be text from
 * the address, and a set doesn't match "7" with 7, so it is converted before the lookup.
 */
const isAbove = (call: Call, userId: unknown) =>
  call.user.administrator || same(userId, call.user.id) || usersBelow(call).has(Number(userId))

/** The tickets of technicians, and the work done on them. */
export const liftTicketWorkCalls: Calls = {
  'GET get_tkt_allocation_data/:ticket_id/:user_id': (call) => {
    const { records, path } = call
    // The answer covers all active assignments of this ticket, whichever user the address names.
    const ticket = visibleRow(call, tickets, path.ticket_id)
    const rows = allocationsOf(records, ticket.id)
    // Facts about the ticket, repeated in each row of the answer. With three assignments of which
    // one is completed, `tkt_count` is 3 and `tkt_close_count` is 1 in all three rows.
    const about = {
      tkt_count: rows.length,
      tkt_close_count: rows.filter(isDone).length,
      tkt_status: ticket.status,
      tkt_catg: ticket.ticket_category,
      tkt_chck_catg:
        records.get('chcklistmasters', ticket.checklist_id)?.ticket_category ?? ticket.ticket_category,
      created_by: ticket.created_by ?? null,
    }
    // Without technicians, a call with proposals gets one entry that holds only the facts about
    // the ticket. For other calls the data is empty, which `found` turns into a 404.
    if (rows.length === 0) return found(call, { data: call.withProposals ? [about] : [] })
    return {
      data: rows.map(({ id, assigned_to, assigned_status, sequence_status, status }) => ({
        allocate_id: id,
        assigned_to,
        assigned_names: records.get('users', assigned_to)?.name,
        ...about,
        assigned_status: Number(assigned_status ?? 0),
        sequence_status: Number(sequence_status === true),
        status,
      })),
    }
  },
  'GET get_tktallocate_data_order/:ticket_id': (call) =>
    found(call, {
      data: allocationsIn(call)
        .sort(
          (one, other) =>
            Number(one.sequence_order ?? 0) - Number(other.sequence_order ?? 0) || one.id - other.id,
        )
        .map(({ assigned_to }) => ({ assigned_to })),
    }),
  'GET get_emp_start_time/:ticket_id/:user_id': (call) =>
    found(call, {
      data: allocationsIn(call)
        .filter(({ assigned_to }) => same(assigned_to, call.path.user_id))
        .map((row) => ({
          travel_start_time: row.travel_start_time ?? null,
          travel_end_time: row.end_time ?? null,
          work_start_time: row.from_date ? row.time_in : null,
          work_end_time: row.time_out ?? null,
          emp_status: row.status,
          work_from_date: row.from_date ?? null,
          work_to_date: row.work_to_date ?? null,
        })),
    }),
  'GET get_tkt_sts_count/:ticket_id': (call) => ({
    data: { sts_completed: allocationsIn(call).filter(isDone).length },
  }),
  'GET get_checklist_tkt_catg/:checklist_category_id/:ticket_id': checkpoints,
  'GET get_chck_data_tsdays/:ticket_id/:ticket_category_id/:visit_no': checkpoints,
  'GET get_chck_and_cnt_data/:ticket_id/:checklist_category_id': checkpoints,
  'GET get_tkt_chck_hstry/:ticket_id': (call) => {
    const { records, path } = call
    // Looking up the visible ticket first ties the history to what the user can see; the
    // checkpoints themselves are then read directly from the records.
    const rows = records.holding('checkpoints', 'ticket_id', visibleRow(call, tickets, path.ticket_id).id)
    const name = (table: string, id: unknown) => records.get(table, id)?.name ?? null
    // `true_rows` counts the checked rows of the same technician on this ticket. If someone has
    // five rows and checked three, each of the five says 3.
    return {
      data: rows.map((row) => ({
        checklist: name('chcklistmasters', row.checklist_id),
        technician: name('users', row.users_id),
        task: name('chcklist_tasks', row.task_id),
        subtasks: name('chcklist_subtasks', row.subtask_id),
        remarks: row.remark ?? null,
        completed: Number(row.checked === true),
        user_id: row.users_id,
        true_rows: rows.filter(({ users_id, checked }) => checked === true && same(users_id, row.users_id))
          .length,
      })),
    }
  },

  'GET get_tickets_count/:user_id': (call) => {
    const { records, user, path } = call
    // Asking about someone outside the user's team gives an empty list, not a refusal.
    if (!isAbove(call, path.user_id)) return { data: [] }
    const own = records
      .holding('fms_ticket_detail_allocation', 'assigned_to', path.user_id)
      .filter(({ active }) => active !== false)
      .flatMap((row) => {
        // The empty array drops an assignment whose ticket no longer exists.
        const ticket = records.get('ticket_detail', row.ticket_id)
        return ticket ? workRow(call, ticket, row) : []
      })
    // Users who can edit tickets also see open ones in their branches or from their team, to assign them.
    const isInScope = inScope(call)
    // Reads the assignments directly, as `allocationsOf` would leave out inactive ones. A ticket
    // taken from a team member thus stays visible to the manager, who can assign it again.
    const wasWithTeam = ({ id }: Row) =>
      records
        .holding('fms_ticket_detail_allocation', 'ticket_id', id)
        .some(({ assigned_to }) => isAbove(call, assigned_to))
    // Open tickets are added only when users ask for their own list. Looking at a team member
    // shows just that person's assignments.
    const open =
      user.may('SCN_FMS_TICKETS', 'edit_screen') && same(path.user_id, user.id)
        ? records
            .where('ticket_detail', { status: 'Open', active: true })
            .filter((ticket) => isInScope(ticket) || wasWithTeam(ticket))
        : []
    // Open tickets are passed without an assignment, so they carry no `assigned_date`.
    return { data: [...own, ...open.map((ticket) => workRow(call, ticket))] }
  },
  'GET get_team_members/:user_id': ({ records, path, withProposals }) => {
    // People report to employees, not to accounts, so the user is first turned into an employee. A
    // user without one has an empty team.
    const head = employeeOf(records, path.user_id)
    // Finds direct reports only, not the people below them.
    const team = head ? records.holding('employee', 'reporting_to', head.id) : []
    return {
      data: team
        .filter(({ active }) => active !== false)
        .map((person) => ({
          ...(withProposals && { user_id: accountOf(records, person)?.id ?? null }),
          name: person.name,
          designation: records.get('designation', person.designation_id)?.name ?? null,
          reporting_to_person: head?.name ?? null,
          mobile_number: person.mobile ?? [],
        })),
    }
  },
}
