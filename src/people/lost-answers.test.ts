/*
 * Tests that repeating or continuing work after a lost response creates no second record, and that
 * an existing account is reused. Each test drives the client against a simulated backend, then
 * counts the rows stored there. Emails differ in case on purpose, because a comparison that minds
 * case would miss the existing record.
 */
import { expect, test } from 'vitest'
import { createBackend } from '../../backend/backend'
import { makeSheet } from '@/kit/values/sheets'
import { openClient } from '../../test/client'
import { employeeAdder } from './employee/add-employee'
import { employeeForm } from './employee/employee-form'
import { createUserFromEmployee } from './users/create-user'

type Client = Awaited<ReturnType<typeof openClient>>

/**
 * Lower-cases the stored email but not the argument, so callers must pass `email` in lower case.
 */
const stored = ({ backend }: Client, table: string, email: string) =>
  backend.rows(table).filter((row) => String(row.email).toLowerCase() === email)

test('an employee whose creation was not answered is there once, with what was changed since', async () => {
  const client = await openClient('/welcome')
  const add = employeeAdder()
  const form = employeeForm({ name: 'Zoya', email: 'Zoya@acme.co', empno: 'E500' })
  const context = { expectedId: null, account: null, routes: [], positions: [] }

  client.loseAnswer('POST', 'tapi/employee')
  // With the lookup failing too, the first attempt cannot find out that the employee was stored,
  // so it rejects. The second attempt must return the same number and save the last name added in
  // between.
  client.fail('GET', 'tapi/validate_mail/Zoya%40acme.co')
  await expect(add(form, context)).rejects.toThrow('Network Error')
  expect(await add({ ...form, last_name: 'Ali' }, context)).toBe('E500')
  expect(stored(client, 'employee', 'zoya@acme.co')).toMatchObject([{ last_name: 'Ali' }])
})

test('a workbook is stored once, whatever the letters of its e-mails', async () => {
  const client = await openClient('/employee')
  const columns = ['EMP ID', 'Name', 'Email', 'Department', 'Designation']
  // The people have no department or designation. The import requires these columns but not their
  // cells, so the workbook is accepted.
  const people = ['Uma@acme.co', 'tom@acme.co'].map((Email, i) => ({ 'EMP ID': `N${i}`, Name: 'New', Email }))
  const sheet = await makeSheet(
    columns.map((text) => ({ text, value: text })),
    people,
  )
  client.loseAnswer('POST', 'tapi/add_employee_multiple_insert')
  await client.attach('Employee workbook', new File([sheet], 'staff.xlsx'))
  await client.at('/employee_mstr/reporting')
  // After the lost response, `importStorer` finds both employees in the server's list and sends
  // nothing more, so one request is expected.
  expect(client.sent('POST', 'tapi/add_employee_multiple_insert')).toHaveLength(1)
  expect(stored(client, 'employee', 'uma@acme.co')).toHaveLength(1)
}, 20_000)

test('an employee becomes a user although the account is there already', async () => {
  const backend = createBackend()
  const tara = backend.rows('employee').find(({ name }) => name === 'Tara')!
  const [role] = backend.rows('roles')
  const client = await openClient('/welcome', { backend })
  backend.insert('users', { name: 'Tara', email: 'TARA@acme.co', entity: [1], entity_id: 1 })

  const row = { id: tara.id, Name: 'Tara', Email: 'tara@acme.co', reporting_to: Number(tara.reporting_to) }
  const outcome = await createUserFromEmployee(row, [role!.id], [], { mail: true })
  expect(outcome).toMatchObject({ created: true })
  // Matching against an array also checks its length: there must be exactly one account, and it
  // must have received the role.
  expect(stored(client, 'users', 'tara@acme.co')).toMatchObject([{ roles: [role!.id] }])
  expect(backend.rows('employee').find(({ id }) => id === tara.id)).toMatchObject({ is_user: true })
})
