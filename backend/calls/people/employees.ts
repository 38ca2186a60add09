import type { Call, Calls } from '../../engine/call'
import { reportingLine } from '../../engine/people'
import { present, presenter } from '../../engine/present'
import type { Records } from '../../engine/records'
import { Refusal } from '../../engine/refusal'
import { checkRight, visibleRow } from '../../engine/scope'
import type { Row } from '../../engine/table'
import { folded, same, toId, toIds, words } from '../../engine/values'
import { checkAccount } from '../../mechanisms/grants'
import { plainCall } from '../../mechanisms/plain'
import { addRow, changeRow, readFields, sentRows } from '../../mechanisms/write'
import { closeSessions } from '../../session/sessions'
import { findTable } from '../../tables'

const employees = findTable('employee')

const PLACE_AND_RATERS = words(
  'department subdepartment designation branch appraisers appraiser1 appraiser2 appraiser3 reviewer',
)

export const employeeCalls: Calls = {
  'POST employee': (call) => {
    return Array.isArray(call.body.employee) ? saveAll(call) : shown(call, save(call, call.body))
  },
  'PUT employee/:id': (call) => shown(call, save(call, call.body, call.path.id)),
  'POST add_employee_multiple_insert': saveAll,
  'PUT bulk_update_employees': saveAll,
  'PUT route_update_employees/:id': (call) => shown(call, save(call, call.body, call.path.id)),
  'PUT employee/:id/inactivate': (call) => {
    const answer = plainCall(call, employees, call.path.id, 'inactivate')
    const user = userOf(call.records, call.records.need('employee', call.path.id))
    if (user) {
      checkAccount(call, { active: false }, user)
      call.records.update('users', user.id, { active: false })
      closeSessions(call.records, user.id)
    }
    return answer
  },

  // Only the employee, managers above and users of the employee list get data such as bank accounts.
  'GET employee/:id': (call) => {
    const row = visibleRow(call, employees, call.path.id)
    const open = call.user.may('SCN_EMPLOYEE', 'landing') || reportingLine(call).has(row.id)
    // Appraisers from outside the reporting line need the department and the other appraisers.
    const known = [...employees.lists, ...PLACE_AND_RATERS]
    return { data: presenter(call.records, employees, open ? employees.record : known)(row) }
  },
  'GET get_report_id/:employee_id': (call) => {
    if (Number(call.path.employee_id) === 0) return { data: { id: null } }
    const employee = visibleRow(call, employees, call.path.employee_id)
    const user = userOf(call.records, employee)
    const { email } = employee
    return user?.active
      ? { data: present(call.records, findTable('users'), user), employee: { email } }
      : { employee: { email } }
  },
  'GET get_reporting_id/:employee_id': (call) => {
    const employee = visibleRow(call, employees, call.path.employee_id)
    const by = (field: string) =>
      call.records.holding('employee', field, employee.id).filter(({ active }) => active !== false)
    return {
      data: by('reporting_to').map(presenter(call.records, employees, ['name', 'last_name'])),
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
    checkRight(call, employees, 'edit_screen', successor)
    const user = records.get('users', query.one('users_id'))
    if (!user && !call.withProposals) throw new Refusal(422, 'The user account is missing.')
    for (const [left, field] of Object.entries(HANDED_OVER)) {
      for (const id of toIds(position[left])) {
        const row = records.get('employee', id)
        if (!row || row.id === successor.id) continue
        records.update('employee', id, { [field]: successor.id })
        const reportee = field === 'reporting_to' && user && userOf(records, row)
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

function save(call: Call, body: unknown, id?: unknown): Row {
  if (id === undefined) {
    const row = addRow(call, employees, body)
    return call.records.update('employee', row.id, { refno: row.refno || `REF-${row.id}` })
  }
  const fields = readFields(employees, body)
  const row = changeRow(call, employees, id, body)
  if (call.withProposals) carryToUser(call.records, row, fields)
  return row
}

function saveAll(call: Call) {
  const saved = sentRows(employees, call.body).map((fields) => save(call, fields, toId(fields.id)))
  // Reads the rows after all of them are saved, because every write clears the cached lookups.
  return { data: saved.map((row) => present(call.records, employees, row)) }
}

const shown = ({ records }: Call, row: Row) => ({ data: present(records, employees, row) })

/**
 * Returns an employee's user account: the one with the same reference number, or else the same email. If
 * several employees share the email, the account belongs to the only one marked as a user.
 */
export function userOf(records: Records, { id, refno, email, is_user, entity_id }: Row): Row | undefined {
  const users = records.all('users')
  const numbered = users.find(({ emp_ref_no }) => refno && folded(emp_ref_no) === folded(refno))
  if (numbered) return numbered
  const account = users.find((user) => email && folded(user.email) === folded(email))
  if (!account) return undefined
  const others = records
    .where('employee', { active: true, entity_id })
    .filter((other) => other.id !== id && folded(other.email) === folded(email))
  const isOwn = others.length === 0 || (is_user && !others.some((other) => other.is_user))
  return isOwn ? account : undefined
}

/** Fields that are copied from an employee to the user account. */
const SCOPE = [
  'branch_id',
  'department_id',
  'subdepartment_id',
  'designation_id',
  'secondary_branch',
  'secondary_route',
]

function carryToUser(records: Records, employee: Row, changed: Record<string, unknown>) {
  const user = userOf(records, employee)
  if (!user) return
  const fields = Object.fromEntries(
    SCOPE.filter((name) => name in changed).map((name) => [name, employee[name]]),
  )
  if ('reporting_to' in changed) {
    const head = records.get('employee', employee.reporting_to)
    fields.reporting_to_id = (head && userOf(records, head)?.id) ?? 0
  }
  if (Object.entries(fields).some(([name, value]) => !same(user[name], value))) {
    records.update('users', user.id, fields)
  }
}
