/*
 * Checks that adding employees, importing a workbook and linking user accounts leave the right
 * rows behind when a request fails or an account already exists. The tests open a client on a test
 * backend, run the real adders or pages against it, and compare the stored rows. In the failure
 * tests, the fault is set up before the call that meets it, and the step is then repeated or its
 * outcome inspected. The account tests insert rows with clashing addresses or names first, because
 * those decide whether an account is linked or refused.
 */
import { expect, test } from 'vitest'
import { currentOrigin } from '@/frame/session/origin'
import type { Id } from '@/kit/values/ids'
import { makeSheet } from '@/kit/values/sheets'
import { createBackend } from '../../backend/backend'
import { openClient } from '../../test/client'
import { employeeAdder } from './employee/add-employee'
import { employeeForm } from './employee/employee-form'
import { headAdder } from './landing/add-head'
import { employeeRow } from './landing/employee-row'
import { createUserFromEmployee } from './users/create-user'

type Client = Awaited<ReturnType<typeof openClient>>

const stored = ({ backend }: Client, table: string, email: string) =>
  backend.rows(table).filter((row) => String(row.email).toLowerCase() === email)

test('creates an employee only once after a lost response, and saves later corrections', async () => {
  const client = await openClient('/welcome')
  const add = employeeAdder()
  const form = employeeForm({ name: 'Zoya', email: 'Zoya@acme.co', empno: 'E500' })
  const context = { expectedId: null, account: null, routes: [], positions: [] }

  // The first attempt has to reject, or the second call would not be a repeat.
  client.cutOff('POST', 'tapi/employee')
  await expect(add(form, context)).rejects.toThrow('Network Error')
  client.reconnect()
  // The second attempt carries a changed last name. A single stored row with "Ali" therefore
  // proves two things: no second employee was created, and the correction was written to the
  // first.
  expect(await add({ ...form, last_name: 'Ali' }, context)).toBe('E500')
  expect(stored(client, 'employee', 'zoya@acme.co')).toMatchObject([{ last_name: 'Ali' }])
})

test('imports a workbook only once after a lost response, even if its emails contain capitals', async () => {
  const client = await openClient('/employee')
  const columns = ['EMP ID', 'Name', 'Email', 'Department', 'Designation']
  // The numbers come from the index: "N0" for Uma and "N1" for Tom. Only Uma's address has a
  // capital, which is why her row is the one counted below.
  const people = ['Uma@acme.co', 'tom@acme.co'].map((Email, i) => ({ 'EMP ID': `N${i}`, Name: 'New', Email }))
  const sheet = await makeSheet(
    columns.map((text) => ({ text, value: text })),
    people,
  )
  // Must come before the workbook is attached, because attaching it sends the import.
  client.loseResponse('POST', 'tapi/add_employee_multiple_insert')
  await client.attach('Employee workbook', new File([sheet], 'staff.xlsx'))
  // Reaching this page shows that the import counts as done even though its response never
  // arrived.
  await client.at('/employee_mstr/reporting')
  expect(client.sent('POST', 'tapi/add_employee_multiple_insert')).toHaveLength(1)
  expect(stored(client, 'employee', 'uma@acme.co')).toHaveLength(1)
})

test('reports that people do not report to the new holder of a TBD position yet, and tries again', async () => {
  const client = await openClient('/welcome')
  const { backend } = client
  // Employee 4 is waiting for whoever fills this position.
  const position = backend.insert('employee', { name: 'Open', entity_id: 1, tbd: true, reportees_list: [4] })
  const tara = backend.row('employee', { name: 'Tara' })
  const row = {
    id: tara.id,
    EmpNo: 'E1',
    Name: 'Tara',
    Email: 'tara@acme.co',
    reporting_to: Number(tara.reporting_to),
    tbd_id: position.id,
  }
  // While this request fails, employee 4 is not handed over to Tara. The account is created all
  // the same, so the result below is still `created: true`.
  client.fail('GET', 'tapi/user_reporting_update_tbd')
  const options = { mail: true, origin: currentOrigin() }
  expect(await createUserFromEmployee(row, [], [], options)).toMatchObject({ created: true })
  await client.see('The reportees of the open position do not report to Tara yet')
  await client.click('Try again')
  // Polls because the click does not wait for the repeated handover to be stored.
  await expect.poll(() => backend.row('employee', { id: 4 }).reporting_to).toBe(tara.id)
})

test('adds an employee even if the reportees of a TBD position cannot be handed over yet', async () => {
  const backend = createBackend({ withProposals: false })
  const client = await openClient('/welcome', { backend })
  const position = backend.insert('employee', { name: 'Open', entity_id: 1, tbd: true, reportees_list: [4] })
  // The name also serves as the employee number, so a successful call returns the name itself.
  // `account` is the id of an existing user account, or null if there is none.
  const add = (name: string, account: Id | null) => {
    const email = `${name}@acme.co`.toLowerCase()
    const form = { ...employeeForm({ name, email, empno: name }), fills_position: true, tbd_id: position.id }
    return employeeAdder()(form, { expectedId: null, account, routes: [], positions: [] })
  }
  // The server needs the user account, which does not exist before "Add user".
  expect(await add('Zoya', null)).toBe('Zoya')

  const account = backend.insert('users', { name: 'Uma', email: 'uma@acme.co', entity: [1], entity_id: 1 })
  // Set only after Zoya was added, so that the failure hits the handover to Uma.
  client.fail('GET', 'tapi/user_reporting_update_tbd')
  expect(await add('Uma', account.id)).toBe('Uma')
  await client.see('The reportees of the open position do not report to Uma yet')
  await client.click('Try again')
  const { id } = backend.row('employee', { name: 'Uma' })
  await expect.poll(() => backend.row('employee', { id: 4 }).reporting_to).toBe(id)
})

test('links an employee who becomes a user to their existing account, but not to that of a colleague', async () => {
  const client = await openClient('/welcome')
  const { backend } = client
  const [role] = backend.rows('roles')
  // Takes the address from the employee's own row, so the accounts inserted below are matched by
  // the address stored there.
  const makeUser = (name: string) => {
    const { id, email, reporting_to } = backend.row('employee', { name })
    const row = { id, EmpNo: name, Name: name, Email: String(email), reporting_to: Number(reporting_to) }
    return createUserFromEmployee(row, [role!.id], [], { mail: true, origin: currentOrigin() })
  }
  // Tara's account differs from her employee row in the case of its address and has no roles yet.
  backend.insert('users', { name: 'Tara', email: 'TARA@acme.co', entity: [1], entity_id: 1 })
  // Omkar's address on an account with another name and with roles of its own.
  backend.insert('users', {
    name: 'Front desk',
    email: 'omkar@acme.co',
    entity: [1],
    entity_id: 1,
    roles: [2],
  })
  // This account belongs to Uma, an employee who is already a user with the address. Ravi must not
  // get it, although the address looks like his.
  backend.insert('users', { name: 'Uma', email: 'ravi@acme.co', entity: [1], entity_id: 1 })
  backend.insert('employee', { name: 'Uma', email: 'ravi@acme.co', is_user: true, entity_id: 1 })

  expect(await makeUser('Tara')).toMatchObject({ created: true })
  // An account without roles receives the chosen role. The single entry shows that no second
  // account was created.
  expect(stored(client, 'users', 'tara@acme.co')).toMatchObject([{ roles: [role!.id] }])
  expect(await makeUser('Omkar')).toMatchObject({ created: true })
  const { refno } = backend.row('employee', { name: 'Omkar', is_user: true })
  // An account that has roles keeps them and its name. Just the reference to the employee is
  // added.
  expect(stored(client, 'users', 'omkar@acme.co')).toMatchObject([
    { name: 'Front desk', roles: [2], emp_ref_no: refno },
  ])
  await client.see('Omkar already had a user account, which keeps its roles and products.')
  await expect(makeUser('Ravi')).rejects.toThrow()
})

// "Founder" differs from the name of the new head and "Uma" equals it. The account keeps its name
// either way.
test.each(['Founder', 'Uma'])('links a new head to their existing account with the name %s', async (name) => {
  const client = await openClient('/welcome')
  const { backend } = client
  backend.insert('users', { name, email: 'uma@acme.co', entity: [1], entity_id: 1, roles: [2] })
  const below = employeeRow({ id: 3, empno: 'E003', name: 'Meera', email: 'meera@acme.co' })
  const head = { name: 'Uma', last_name: '', email: 'uma@acme.co', empno: 'E100', designation_id: 1 }
  await headAdder(below, currentOrigin())(head, [1], [])

  const [founder] = stored(client, 'users', 'uma@acme.co')
  expect(founder).toMatchObject({ name, roles: [2], emp_ref_no: 'E100-1' })
  expect(backend.row('employee', { name: 'Uma' })).toMatchObject({ is_user: true, refno: 'E100-1' })
  // Meera's account points to the account of the new head, not to the employee id.
  await expect.poll(() => backend.row('users', { email: 'meera@acme.co' }).reporting_to_id).toBe(founder!.id)
})
