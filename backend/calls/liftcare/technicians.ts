/*
 * Tells which technicians a service ticket is assigned to and moves tickets between them. Rows of
 * fms_ticket_detail_allocation join a ticket to a user account, so calls that start from an
 * employee first look up the account with userOf. The reads follow ticket, lift and route to name
 * colleagues. The three PUT calls all run through handedOver, which checks rights for each ticket,
 * lets a small step change the allocations and then stores in the ticket whatever fields that step
 * returns.
 */
import type { Call, Calls } from '../../engine/call'
import type { Records } from '../../engine/records'
import { Refusal } from '../../engine/refusal'
import { checkRight, visibleRow } from '../../engine/scope'
import type { Row } from '../../engine/table'
import { isRecord, toId, toIds, words } from '../../engine/values'
import { findTable } from '../../tables'
import { userOf } from '../people/employees'

const employees = findTable('employee')
const tickets = findTable('ticket_detail')

/** Statuses of tickets that no longer need a technician. */
const FINAL = new Set(['Closed', 'Cancel', 'Completed'])

/** Fields with an employee's branch, manager and appraisers. */
const LINE = words('branch_id reporting_to appraisers appraiser1 appraiser2 reviewer effectivefrom')

export const technicianCalls: Calls = {
  'GET list_employee_all/:employee_id': (call) => {
    const row = visibleRow(call, employees, call.path.employee_id)
    // An id that leads to no row gives null, so a missing designation or branch does not fail the
    // call.
    const name = (table: string, id: unknown) => call.records.get(table, id)?.name ?? null
    return {
      data: {
        emp_id: row.id,
        emp_no: row.empno,
        name: row.name,
        designation: name('designation', row.designation_id),
        branch: name('branch', row.branch_id),
        route_id_no: toIds(row.route_id),
        route_name: toIds(row.route_id)
          .flatMap((id) => call.records.get('route_mstr', id)?.routeno ?? [])
          .join(', '),
        area_id: toIds(row.area_id),
        location: toIds(row.location),
        ...Object.fromEntries(LINE.map((field) => [field, row[field] ?? null])),
      },
    }
  },

  'GET employee_ticket_status/:employee_id': (call) => {
    const { records } = call
    const user = userOf(records, visibleRow(call, employees, call.path.employee_id))
    // An employee without an account holds no tickets: the answer is an empty list, not a refusal.
    const own = user ? records.holding('fms_ticket_detail_allocation', 'assigned_to', user.id) : []
    return {
      data: own.flatMap((allocation) => {
        const ticket = records.get('ticket_detail', allocation.ticket_id)
        // Skips allocations that drop has ended, tickets that are gone and tickets in a final
        // status. Only an explicit false ends an allocation; a row without a value in active still
        // counts.
        if (!user || !ticket || allocation.active === false || FINAL.has(String(ticket.status))) return []
        // The route is reached through the ticket's lift. If either link is missing, both route
        // fields become null and nobody counts as sharing the route.
        const route = records.get('route_mstr', records.get('lift', ticket.lift_id)?.route_no)
        // The employee is taken out of both groups, since the answer is about who else could do
        // the work. For user 5 on a ticket also held by 7, on a route shared with 9, together is
        // [7], sharing is [9] and check_id is 2.
        const together = allocated(records, ticket.id).filter(({ id }) => id !== user.id)
        const sharing = route ? usersOnRoute(records, route.id).filter(({ id }) => id !== user.id) : []
        return {
          id: allocation.id,
          ticket_id: ticket.id,
          ticket_no: ticket.ticket_code,
          status: ticket.status,
          route_id: route?.id ?? null,
          routeno: route?.routeno ?? null,
          assigned_date: ticket.assigned_date ?? null,
          assigned_emp: names(together),
          name: user.name,
          others_same_route_emp_name: names(sharing),
          others_same_route_emp_id: sharing.map(({ id }) => id),
          check_id: handOver(together.length > 0, sharing.length > 0),
        }
      }),
    }
  },
  'GET get_existing_technician/:ticket_id': (call) => {
    const { id } = visibleRow(call, tickets, call.path.ticket_id)
    return { data: { existing_emp: names(allocated(call.records, id)) } }
  },
  'GET get_same_route_technician/:route_id': ({ records, path }) => ({
    data: usersOnRoute(records, toId(path.route_id) ?? 0).map(({ id, name }) => ({ id, name })),
  }),

  'PUT ticket_status_pending': (call) => handedOver(call, () => ({ status: 'Open' })),
  'PUT remove_techFrom_ticket': (call) =>
    handedOver(call, (ticket, { assigned_to }) => {
      // The empty object changes no field of the ticket itself; only its allocations end.
      drop(call.records, ticket, assigned_to)
      return {}
    }),
  'PUT bulk_ticket_reasign': (call) =>
    handedOver(call, (ticket, { id, assigned_to }, tech_id) => {
      // The technician is optional in handedOver because the other two steps do without one, so
      // the check belongs here.
      if (!tech_id) throw new Refusal(422, 'Choose a technician.')
      // Must come before the search below. That search would find the technician's own active row,
      // and drop would then leave the ticket without this technician.
      if (tech_id === assigned_to) return {}
      const { records } = call
      const known = records.where('fms_ticket_detail_allocation', {
        ticket_id: ticket,
        assigned_to: tech_id,
        active: true,
      })
      // If the new technician already has the ticket, moving the old row would list that person
      // twice, so the old row just ends. With users 5 and 7 on a ticket, handing it from 5 to 7
      // ends the row of 5; with 5 alone, that row changes to 7.
      if (known.length) drop(records, ticket, assigned_to)
      else {
        for (const row of records.where('fms_ticket_detail_allocation', {
          ticket_id: ticket,
          assigned_to,
          active: true,
        })) {
          records.update('fms_ticket_detail_allocation', row.id, { assigned_to: tech_id })
        }
      }
      // Holds the id of the assignment named in the request, not a user id, and is the same for
      // each ticket of the selection.
      return { reassigned_from: id }
    }),
}

/** Returns what the client offers for a ticket: 1 set to open, 2 remove or reassign, 3 reassign, 4 remove. */
function handOver(together: boolean, sharing: boolean): number {
  if (together) return sharing ? 2 : 4
  return sharing ? 3 : 1
}

/** Changes the tickets selected in a dialog. `id` is the first one's assignment and names the technician. */
function handedOver(
  call: Call,
  step: (ticket: number, allocation: Row, tech?: number) => Record<string, unknown>,
) {
  const { params: sent } = call.body
  if (!isRecord(sent)) throw new Refusal(422, '"params" is missing.')
  const allocation = call.records.need('fms_ticket_detail_allocation', sent.id)
  const rows = toIds(sent.ticket_id).map((id) => {
    const ticket = visibleRow(call, tickets, id)
    checkRight(call, tickets, 'edit_screen', ticket)
    // The step runs while the arguments are built: after both checks, so a ticket that fails them
    // keeps its allocations, and before the ticket is updated with the result.
    return call.records.update('ticket_detail', id, step(id, allocation, toId(sent.tech_id)))
  })
  return { data: rows }
}

/**
 * Ends allocations by marking them inactive instead of deleting them, so the rows remain while
 * allocated passes them over.
 */
function drop(records: Records, ticket: number, user: unknown) {
  for (const { id } of records.where('fms_ticket_detail_allocation', {
    ticket_id: ticket,
    assigned_to: user,
  })) {
    records.update('fms_ticket_detail_allocation', id, { active: false })
  }
}

const names = (people: Row[]) => people.map(({ name }) => name).join(', ')

/** Returns the users to whom a ticket is assigned. */
const allocated = (records: Records, ticket: number): Row[] =>
  records
    .holding('fms_ticket_detail_allocation', 'ticket_id', ticket)
    .filter(({ active }) => active !== false)
    .flatMap(({ assigned_to }) => records.get('users', assigned_to) ?? [])

/**
 * Goes from the route to its employees and on to their accounts. Inactive employees and those
 * without an account drop out, so the result may be shorter than the staff of the route.
 */
const usersOnRoute = (records: Records, route: number): Row[] =>
  records
    .holding('employee', 'route_id', route)
    .filter(({ active }) => active !== false)
    .flatMap((employee) => userOf(records, employee) ?? [])
