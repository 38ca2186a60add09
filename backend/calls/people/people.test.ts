/*
 * Tests the employee and user calls from request to stored rows, along with what different roles
 * may see. Most tests start with open, which gives each its own backend and an administrator's
 * session, so changes in one test do not reach the next. Expected names and counts rest on the
 * sample data. The last test skips the requests and works directly on the records of a call.
 */
import { expect, test } from 'vitest'
import { createBackend, type Row } from '../../backend'
import { visibleRows } from '../../engine/scope'
import { findTable } from '../../tables'
import { caller, callOf, signIn } from '../../testing'

/**
 * Employees are found by their exact name, accounts by how their name starts, since an account may
 * carry the last name too. Both helpers search the rows again at each use, so a test can call them
 * after a change to get the new state.
 */
async function open() {
  const backend = createBackend()
  const call = await signIn('Administrator', 'acme', backend)
  const employee = (name: string) => backend.rows('employee').find((row) => row.name === name) as Row
  const user = (name: string) => backend.rows('users').find((row) => String(row.name).startsWith(name)) as Row
  return { backend, call, employee, user }
}

test('creates a user for an employee, who can sign in with the password from the email', async () => {
  const { backend, call, employee } = await open()
  const { id, reporting_to, email, refno } = employee('Neha')
  const head = await call('GET', `/tapi/get_report_id/${employee('Arjun').id}?entity_id=1`)
  expect(head.body.data).toMatchObject({ name: 'Arjun Mehta' })
  // This employee has no account yet, so the answer holds the email and no data key.
  const without = await call('GET', `/tapi/get_report_id/${id}?entity_id=1`)
  expect(without.body).toEqual({ employee: { email } })

  // The reference number is what ties the account to the employee; the name and email play no part
  // in that.
  const user = {
    name: 'Neha',
    email,
    emp_ref_no: refno,
    roles: [3],
    entity: [1],
    entity_id: 1,
    reporting_to_id: reporting_to,
  }
  const added = await call('POST', '/tapi/users?mail_flag=true', { user: { ...user, product_ids: [1, 2] } })
  expect(added.status).toBe(200)
  // The same person again is refused, though this request leaves out the products.
  expect((await call('POST', '/tapi/users?mail_flag=true', { user })).status).toBe(422)
  // The password is known only from the mail. Taking the last one also relies on the refused
  // request above not having added another.
  const { password } = backend.rows('mails').at(-1)?.parameters as { password: string }
  // Uses a new caller, so that the login does not run in the administrator's session.
  const signedIn = await caller(backend)('POST', '/api/sessions/login', { email, password, prefix: 'acme' })
  expect(signedIn.body.result).toBe('success')

  const grant = { users_id: (added.body.data as Row).id, product_id: 1, effective_from: '2030-01-01' }
  await call('POST', '/tapi/user_products', { user_products: grant })
  // Matching against an array also checks its length: there is exactly one row, so the product_ids
  // sent with the account have not left rows of their own.
  expect(backend.rows('user_products').filter((row) => row.users_id === grant.users_id)).toMatchObject([
    grant,
  ])
})

test('changes only the employee, not the user account, and ends the sessions of an inactivated account', async () => {
  const { backend, call, employee, user } = await open()
  // A second session, opened before the changes, shows when the account loses access.
  const meera = await signIn('User', 'acme', backend)
  const before = user('Meera')
  const { id } = employee('Meera')
  const moved = { department_id: 4, reporting_to: employee('Vikram').id, email: 'm@acme.co' }
  expect((await call('PUT', `/tapi/employee/${id}`, { employee: moved })).status).toBe(200)
  expect((await call('PUT', `/tapi/employee/${id}/inactivate`, {})).status).toBe(200)
  // Compares the whole account, so a new email, manager or department that leaked from the
  // employee would show.
  expect(user('Meera')).toEqual(before)
  // Inactivating the employee leaves the session working; the 401 below comes only after the
  // account itself is inactivated.
  expect((await meera('GET', '/tapi/region')).status).toBe(200)

  await call('PUT', `/tapi/users/${before.id}/false/false/inactivate`, {})
  expect((await meera('GET', '/tapi/region')).status).toBe(401)
})

test('rejects a record without its wrapper', async () => {
  const { call, user } = await open()
  const { id, email } = user('Farah')
  // The fields are sent bare instead of inside a user key. The stored email is checked as well,
  // since a refusal should leave the row unchanged.
  expect((await call('PUT', `/tapi/users/${id}`, { email: 'farah.khan@acme.co' })).status).toBe(422)
  expect(user('Farah').email).toBe(email)
})

test('filters, searches and pages the list of employees, and also sends all rows', async () => {
  const { call, employee } = await open()
  const address = '/tapi/get_employee_list_nmt_dept_desig?entity_id=1&page=2&size=3'
  // Values that start with no_ stand for filters that are not set. The count of 18 below shows
  // that they do not narrow the list.
  const rest =
    'name=no_name&email=no_email&department_id=no_department_id&search_Text_value=no_search_Text_value'
  const { body } = await call('GET', `${address}&${rest}&reviewer_key=no_reviewer_key`)
  // The count and total_data cover all 18 matches, while data holds just the three rows of the
  // requested page.
  expect(body).toMatchObject({ count: 18 })
  expect(body.data).toHaveLength(3)
  expect(body.total_data).toHaveLength(18)

  // The filter appraiser_1 is sent in its list form, with brackets, and has to reach the column
  // appraiser1.
  const reportees = await call(
    'GET',
    `${address.replace('page=2', 'page=1')}&appraiser_1[]=${employee('Arjun').id}`,
  )
  expect((reportees.body.data as Row[]).map(({ name }) => name)).toEqual(['Farah', 'Gopal', 'Ravi'])

  const search = async (text: string) => {
    const { body } = await call(
      'GET',
      `/tapi/get_employee_list_nmt_dept_desig?entity_id=1&search_Text_value=${text}`,
    )
    return (body.data as Row[]).map(({ name }) => name)
  }
  // The text is in neither of the names returned, so the match comes from another searched column.
  expect(await search('accountant')).toEqual(['Meera', 'Sanjay'])
  // The row's name is only the first of the two words, so the search must also cover the full
  // name, and it ignores case.
  expect(await search('sanjay patel')).toEqual(['Sanjay'])
})

test('gives the people who reported to a vacant position to its successor', async () => {
  const { call, employee, user } = await open()
  const { id } = employee('Arjun')
  // The current people are read first, because the handover works from lists stored with the
  // position.
  const { body } = await call('GET', `/tapi/get_reporting_id/${id}`)
  const reportees_list = (body.data as Row[]).map((row) => row.id)
  // These keys are the ones that the handover reads. The lists for the other raters are left out,
  // so nobody changes there.
  const left = { reportees_list, appraiser_1_tbd_list: body.employee_appraiser1, tbd: true }
  await call('PUT', `/tapi/employee/${id}`, { employee: left })

  const ravi = employee('Ravi')
  // The account in users_id and the employee in emp_id belong to different people on purpose, so
  // the two expectations below can tell which value went where.
  await call(
    'GET',
    `/tapi/user_reporting_update_tbd?users_id=${user('Vikram').id}&tbd_id=${id}&emp_id=${ravi.id}&entity=1`,
  )
  expect(employee('Farah')).toMatchObject({ reporting_to: ravi.id, appraiser1: ravi.id })
  // The account names the user from users_id, not the account of the successor.
  expect(user('Farah').reporting_to_id).toBe(user('Vikram').id)
})

test('does not show the bank accounts of colleagues to everyone', async () => {
  const { backend, employee } = await open()
  const imran = await signIn('Technician', 'acme', backend)
  const read = async (name: string) =>
    (await imran('GET', `/tapi/employee/${employee(name).id}`)).body.data as Row
  // The signed-in technician sees the bank details in his own record but not in that of a
  // colleague.
  expect(await read('Imran')).toHaveProperty('bank_details')
  expect(await read('Meera')).not.toHaveProperty('bank_details')
  const listed = (await imran('GET', '/tapi/employee?active=true&entity_id=1')).body.data as Row[]
  // The list leaves the field out for the technician as well, so it is no way around the single
  // record.
  expect(listed[0]).not.toHaveProperty('bank_details')
  const reportees = await imran('GET', `/tapi/get_reporting_id/${employee('Vikram').id}`)
  // The comparison is exact: a reportee is given as an id and nothing else.
  expect((reportees.body.data as Row[])[0]).toEqual({ id: employee('Meera').id })
})

test('shows the results of everyone below someone, including people who have just joined', () => {
  const call = callOf('Technician')
  const insert = (table: string, row: object) => call.records.insert(table, { ...row, entity_id: 1 }).id
  const idOf = (name: string) => call.records.where('employee', { name })[0]!.id
  const hire = (reporting_to: number) => insert('employee', { name: 'Somebody', reporting_to })
  const resultOf = (emp_id: number) => insert('monthly_actual', { emp_id, month: 'Apr' })
  // A function, because the visible rows must be determined anew after later inserts.
  const seen = () => visibleRows(call, findTable('monthly_actual')).map(({ id }) => id)
  const first = hire(idOf('Imran'))
  const results = [resultOf(first), resultOf(idOf('Meera'))]
  // The result of a direct report is visible; that of someone outside the technician's line is
  // not.
  expect(results.map((id) => seen().includes(id))).toEqual([true, false])
  // This person is two levels down and joins after the visible rows have already been read once,
  // so a reporting line remembered from the earlier reading would miss the new result.
  const latest = resultOf(hire(first))
  expect(seen()).toContain(latest)
})
