/*
 * Collects what the forms for material requests show about a lift, a ticket and employees, and
 * checks whether an item belongs to a lift's spare parts. `liftFacts` and `employeeFacts` each
 * build a flat set of fields, and the handlers merge them or pick from them. Nothing is written
 * here.
 */
import type { Call, Calls } from '../../engine/call'
import { follow } from '../../engine/present'
import type { Records } from '../../engine/records'
import { visibleRow } from '../../engine/scope'
import { isRecord, same, toBoolean, toIds } from '../../engine/values'
import { findTable } from '../../tables'
import { employeeOf } from './lift-attendance'

/** Returns what a material request shows about its lift. */
function liftFacts(call: Call, id: unknown) {
  const { records } = call
  const table = findTable('lift')
  const lift = visibleRow(call, table, id)
  const at = (path: string) => follow(records, table, lift, path) ?? null
  // The last scope of work decides the policy. `policy_type` holds its id here;
  // `get_basic_emp_details_from_tkts` replaces it with the name, while the other two callers pass
  // the id on.
  const policy = records.holding('scope_of_work', 'lift_id', lift.id).at(-1)?.policy_id ?? null
  // Missing parts of the address are dropped before joining, so plot 12 without a street in North
  // City gives `12, North City`, with no empty place between commas.
  return {
    branch: at('branch_id.name'),
    customer_code: at('customer_id.cust_code'),
    customer_type: at('customer_id.clienttype.clitype'),
    buildingname: at('building_id.buildingname'),
    building_type: at('building_id.type_of_building.btype'),
    address: ['plotno', 'streetsector', 'city_name']
      .map((part) => at(`building_id.${part}`))
      .filter(Boolean)
      .join(', '),
    lift_code: lift.lift_code,
    lift_status: lift.status,
    route_no: at('route_no.routeno'),
    policy_type: policy,
    contract_no: at('contract_id.contract_no'),
    contract_status: at('contract_id.status'),
  }
}

function employeeFacts(records: Records, userId: unknown) {
  const user = records.get('users', userId)
  const employee = employeeOf(records, userId)
  const name = (table: string, id: unknown) => records.get(table, id)?.name ?? null
  // Name and employee number are joined only if both exist, so a user without an employee record
  // shows no stray dash. `mobile` may be one record or a list, and the first record in it supplies
  // the number.
  return {
    employee_name_code: [user?.name, employee?.empno].filter(Boolean).join(' - '),
    department: name('department', employee?.department_id),
    designation: name('designation', employee?.designation_id),
    contact_no: [employee?.mobile].flat().find(isRecord)?.number ?? null,
    e_mail: user?.email ?? null,
    emp_route_no: toIds(employee?.route_id)
      .map((id) => records.get('route_mstr', id)?.routeno)
      .join(', '),
  }
}

/**
 * Returns the group of an item, and whether the customer pays for it (`warranty`). Customers pay if the item
 * is not among the lift's spare parts, or if the reason says so.
 */
function spareMatch({ records, path, withProposals }: Call) {
  const item = records.need('item', path.item_id)
  const reason = records.get('reason_for_requirement', path.reason_id)
  // A spare part counts as included if it is not switched off, is marked `Exist` and matches the
  // item's spare part. All three must hold in the same row.
  const isIncluded = records
    .holding('lift_spare_parts', 'lift_id', path.lift_id)
    .some(
      ({ spare_parts_id, spare_flag, active }) =>
        active !== false && spare_flag === 'Exist' && same(spare_parts_id, item.spare_parts_master_id),
    )
  // The real service may only know the spare parts of the lift.
  if (!isIncluded && !withProposals) return { data: null }
  // For an included part, the reason decides: `warranty` is 1 if it bills the customer and 0 if
  // not. For a part that is not included, it is 1 whatever the reason says.
  return {
    data: {
      group_id: item.spare_group_master_id ?? null,
      package_flag: toBoolean(item.package_flag),
      warranty: Number(!isIncluded || toBoolean(reason?.scope_bill)),
    },
  }
}

/** Details of lifts and employees for material requests. */
export const materialFactCalls: Calls = {
  'GET get_lift_details_by_tickets/:lift_id': (call) => {
    const { lift_code, policy_type } = liftFacts(call, call.path.lift_id)
    return { data: { lift_code, policy_type_id: policy_type } }
  },
  'GET get_basic_emp_details/:lift_id/:user_id': (call) => ({
    data: { ...liftFacts(call, call.path.lift_id), ...employeeFacts(call.records, call.path.user_id) },
  }),
  'GET get_basic_emp_details_from_tkts/:lift_id/:ticket_id': (call) => {
    const { records, path } = call
    const ticket = visibleRow(call, findTable('ticket_detail'), path.ticket_id)
    const facts = liftFacts(call, path.lift_id)
    // The facts are spread first, so that the policy name below replaces the id that `liftFacts`
    // returned. Allocations count unless `active` is exactly `false`.
    return {
      data: {
        ...facts,
        policy_type: records.get('policy_type_mstr', facts.policy_type)?.ptype ?? null,
        ticket_code: ticket.ticket_code,
        ticket_date: ticket.ticket_date,
        ticket_category: records.get('ticket_category_mstr', ticket.ticket_category)?.tcatg ?? null,
        assigned_to: records
          .holding('fms_ticket_detail_allocation', 'ticket_id', ticket.id)
          .filter(({ active }) => active !== false)
          .map(({ assigned_to }) => assigned_to),
      },
    }
  },
  'GET get_emp_details_from_tkts': ({ records, query }) => ({
    data: query.list('assigned_to').map((id) => employeeFacts(records, id)),
  }),
  'GET get_spare_parts_match_details/:lift_id/:item_id/:reason_id': spareMatch,
}
