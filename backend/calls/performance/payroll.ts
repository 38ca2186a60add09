/*
 * Answers the calls for payrolls and for choosing the employees and places for which pay is set.
 * `placesOf` builds the handlers that list departments or designations in use. `paidEmployees`
 * supplies both lists of employees and decides for each row whether the salary is shown; the call
 * for frequencies then adds the incentive and the state of the pay periods.
 */
import type { Call, Calls, Handler } from '../../engine/call'
import { toDay } from '../../engine/dates'
import { reportingLine } from '../../engine/people'
import { present } from '../../engine/present'
import { visibleRow, visibleRows } from '../../engine/scope'
import type { Row } from '../../engine/table'
import { same, toId } from '../../engine/values'
import { bulk } from '../../mechanisms/bulk'
import { list } from '../../mechanisms/list'
import { baseAmount, payrollOf } from '../../mechanisms/performance/payroll'
import { plainCall } from '../../mechanisms/plain'
import { findTable } from '../../tables'

const payroll = findTable('incentives')
const details = findTable('incentive_detail')

/** Payrolls, and the employees for whom incentives can be set. */
export const payrollCalls: Calls = {
  'GET incentives/:id': (call) => {
    const row = visibleRow(call, payroll, call.path.id)
    // Just the id and names of the employee are passed on, not the whole record.
    const employee = call.records.get('employee', row.employee_id)
    return {
      data: {
        ...present(call.records, payroll, row),
        employee: employee ? { id: employee.id, name: employee.name, last_name: employee.last_name } : null,
        designation: row.designation_id ?? null,
      },
    }
  },

  'GET validate_payroll/:employee_id/:entity_id': ({ records, path }) => ({
    data: records
      .where('incentives', { employee_id: toId(path.employee_id), entity_id: toId(path.entity_id) })
      .map(({ id }) => ({ id })),
  }),
  'POST add_payroll_multiple_insert': bulk('incentives'),
  'PUT incentives/:id/inactivate': (call) => {
    // Read before the change, because afterwards the payroll is inactive in any case.
    const { active } = visibleRow(call, payroll, call.path.id)
    const answer = plainCall(call, payroll, call.path.id, 'inactivate')
    // Only a payroll that was active gets the day. If it is inactivated on 3 June and the call is
    // repeated on 9 June, 3 June stays.
    if (active) call.records.update('incentives', call.path.id, { off_since: toDay(call.now) })
    return answer
  },

  'GET employees/get_department': placesOf('department', 'designation_id branch_id'),
  'GET employees_filters_department+': placesOf('department', 'branch_id'),
  'GET designation_basic+': placesOf('designation', 'branch_id'),
  'GET employees/filter_by_designation': (call) => ({ data: paidEmployees(call).map(({ shown }) => shown) }),
  'GET employees/for_set_frequency': (call) => ({
    data: paidEmployees(call).map(({ employee, shown }) => {
      // If an employee has several active details, the last one is used. Without one, the flag is
      // false and the id and amount are null.
      const detail = visibleRows(call, details).findLast(
        ({ employee_id, active }) => active && same(employee_id, employee.id),
      )
      return {
        ...shown,
        incentive_flag: Boolean(detail),
        incentive_id: detail?.id ?? null,
        base_amount: detail ? baseAmount(call.records, detail) : null,
        designation_id: employee.designation_id ?? null,
        department_id: employee.department_id ?? null,
        subdepartment_id: employee.subdepartment_id ?? null,
        // Whether pay periods are already set. They are then changed in the list of frequencies.
        checked:
          call.records.where('frequency_detail', { employee_id: employee.id, active: true }).length > 0,
      }
    }),
  }),
}

/** Returns the call for the departments or designations of the matching employees. */
function placesOf(table: 'department' | 'designation', by: string): Handler {
  // Built once, while `payrollCalls` is being created; only the returned function runs for each
  // request.
  const employees = list('employee', {
    where: { active: true },
    by: `${by} entity_id`,
    answers: `${table}_id`,
  })
  return (call) => {
    const { data } = employees(call) as { data: Row[] }
    // Places without a matching employee are left out, and shared ones appear once: employees in
    // departments 2, 2 and 5 lead to departments 2 and 5.
    const used = new Set(data.map((row) => row[`${table}_id`]))
    return {
      data: call.records
        .where(table, { active: true })
        .filter(({ id }) => used.has(id))
        .map(({ id, name }) => ({ id, name })),
    }
  }
}

const PAY_SCREENS = ['SCN_PAYROLL', 'SCN_INCENTIVE_POLICY', 'SCN_INCENTIVE_SET_FREQUENCY']

/**
 * Returns the matching employees. Their salaries are only shown to themselves, the managers above them, and
 * users who set pay.
 */
function paidEmployees(call: Call) {
  const { data } = list('employee', {
    where: { active: true },
    by: 'designation_id department_id subdepartment_id entity_id',
    answers: 'emp_full_name',
  })(call) as { data: Row[] }
  // Access to one of these screens is enough.
  const seesAll = PAY_SCREENS.some((screen) => call.user.may(screen, 'landing'))
  // Undefined means that there is no limit. It must stay distinct from an empty line, which would
  // hide every salary.
  const line = seesAll ? undefined : reportingLine(call)
  return data.map((row) => {
    const employee = call.records.need('employee', row.id)
    // A withheld salary ends up as null in both fields below, so the rows have the same shape for
    // every user.
    const pay = !line || line.has(row.id) ? payrollOf(call.records, row.id) : undefined
    const shown = {
      id: row.id,
      emp_full_name: row.emp_full_name,
      annual_ctc: pay?.annual_ctc ?? null,
      average_salary: pay?.monthly_ctc ?? null,
    }
    // The record goes along with the visible fields because the call for frequencies reads the
    // designation and department from it.
    return { employee, shown }
  })
}
