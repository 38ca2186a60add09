/*
 * Reads and changes employees, tells who reports to or is rated by someone, and hands the people
 * of a vacant position to a successor. An employee and a user account are separate rows, joined by
 * userOf through the reference number, so a change of manager has to be written to both. For a
 * handover, the lists of people must already be stored with the vacant position, because the call
 * works from those lists and not from the current managers.
 */
import type { Calls } from '../../engine/call'
import { reportingLine } from '../../engine/people'
import { present, presenter } from '../../engine/present'
import type { Records } from '../../engine/records'
import { Refusal } from '../../engine/refusal'
import { checkRight, visibleRow } from '../../engine/scope'
import type { Row } from '../../engine/table'
import { folded, toIds, words } from '../../engine/values'
import { bulk } from '../../mechanisms/bulk'
import { plainCall } from '../../mechanisms/plain'
import { changeRow, sentRows } from '../../mechanisms/write'
import { findTable } from '../../tables'

const employees = findTable('employee')

const PLACE_AND_RATERS = words(
  'department subdepartment designation branch appraisers appraiser1 appraiser2 appraiser3 reviewer',
)

export const employeeCalls: Calls = {
  'POST add_employee_multiple_insert': bulk('employee'),
  'PUT bulk_update_employees': (call) => ({
    data: sentRows(employees, call.body).map((sent) =>
      present(call.records, employees, changeRow(call, employees, sent.id, sent)),
    ),
  }),
  'PUT route_update_employees/:id': (call) => plainCall(call, employees, call.path.id),

  // Only the employee, managers above and users of the employee list get data such as bank accounts.
  'GET employee/:id': (call) => {
    const row = visibleRow(call, employees, call.path.id)
    const open = call.user.may('SCN_EMPLOYEE', 'landing') || reportingLine(call).has(row.id)
    // Appraisers from outside the reporting line need the department and the other appraisers.
    const known = [...employees.lists, ...PLACE_AND_RATERS]
    // The presenter gets the full set of fields for a permitted reader and the reduced set for
    // others, so the choice is made per request and not per field.
    return { data: presenter(call.records, employees, open ? employees.record : known)(row) }
  },
  'GET get_report_id/:employee_id': (call) => {
    const employee = visibleRow(call, employees, call.path.employee_id)
    const user = userOf(call.records, employee)
    const { email } = employee
    // An inactive account is treated like none: the answer then has no data key at all, rather
    // than a null, and still gives the email.
    return user?.active
      ? { data: present(call.records, findTable('users'), user), employee: { email } }
      : { employee: { email } }
  },
  'GET get_reporting_id/:employee_id': (call) => {
    const employee = visibleRow(call, employees, call.path.employee_id)
    // Searches in reverse: it finds the employees who name this one in the given field. The result
    // for data is a list of objects, while the other four keys hold plain ids.
    const by = (field: string) => call.records.holding('employee', field, employee.id)
    return {
      data: by('reporting_to').map(({ id }) => ({ id })),
      employee_appraiser1: by('appraiser1').map(({ id }) => id),
      employee_appraiser2: by('appraiser2').map(({ id }) => id),
      employee_appraiser3: by('appraiser3').map(({ id }) => id),
      employee_reviewer: by('reviewer').map(({ id }) => id),
    }
  },
  'GET user_reporting_update_tbd': (call) => {
    const { records, query } = call
    const position = visibleRow(call, employees, query.one('tbd_id'))
    const successor = visibleRow(call, employees, query.one('emp_id'))
    // The right is checked on the successor, whose row gives the people their new superior.
    checkRight(call, employees, 'edit_screen', successor)
    const user = records.get('users', query.one('users_id'))
    // Checked before the loop, so that without an account no employee is changed.
    if (!user) throw new Refusal(422, 'The user account is missing.')
    // Each entry pairs a list on the vacant position with the field to fill in the people on it:
    // whoever is in appraiser_1_tbd_list gets the successor as appraiser1.
    for (const [left, field] of Object.entries(HANDED_OVER)) {
      for (const id of toIds(position[left])) {
        const row = records.get('employee', id)
        // Skips ids without a row and the successor, who would otherwise become their own manager
        // or appraiser. With reportees 4 and 9 and successor 9, only employee 4 changes.
        if (!row || row.id === successor.id) continue
        records.update('employee', id, { [field]: successor.id })
        // Only the manager is repeated in the account, not appraisers or the reviewer. The account
        // takes a user id where the employee row takes an employee id, hence the two different
        // values.
        const reportee = field === 'reporting_to' && userOf(records, row)
        if (reportee) records.update('users', reportee.id, { reporting_to_id: user.id })
      }
    }
    return { data: [] }
  },
}

/** Lists of people kept with a vacant position, and the field in which they will name the successor. */
const HANDED_OVER = {
  reportees_list: 'reporting_to',
  appraiser_1_tbd_list: 'appraiser1',
  appraiser_2_tbd_list: 'appraiser2',
  appraiser_3_tbd_list: 'appraiser3',
  reviewer_tbd_list: 'reviewer',
}

/** Returns an employee's user account: the one with the same reference number. */
export const userOf = (records: Records, { refno }: Row): Row | undefined =>
  refno ? records.all('users').find(({ emp_ref_no }) => folded(emp_ref_no) === folded(refno)) : undefined
