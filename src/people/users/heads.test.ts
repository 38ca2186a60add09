/*
 * Creates users from employees against a test backend and checks whom the accounts report to
 * afterwards. The helpers turn a stored employee into the row that createUserFromEmployee expects.
 * Moves of accounts run on after that call has returned, so their results are polled or awaited on
 * screen.
 */
import { expect, test } from 'vitest'
import { currentOrigin } from '@/frame/session/origin'
import { openClient } from '../../../test/client'
import { createUserFromEmployee } from './create-user'
import { createUsers } from './create-users'
import { moveAccounts } from './move-account'

async function open() {
  const client = await openClient('/welcome')
  const { backend } = client
  const userOf = (name: string) => backend.row('users', { email: `${name.toLowerCase()}@acme.co` })
  const futureUser = (name: string, parentEmployee?: number) => {
    const { id, email, reporting_to } = backend.row('employee', { name })
    const names = { EmpNo: name, Name: name, Email: String(email) }
    // No refno is passed on, so the reference number is built from the parts. A missing head
    // becomes 0, which stands for no one.
    return { id, ...names, reporting_to: Number(reporting_to), parentEmployee }
  }
  const makeUser = (name: string, parentEmployee?: number) =>
    createUserFromEmployee(futureUser(name, parentEmployee), [], [], { mail: true, origin: currentOrigin() })
  return { client, backend, userOf, futureUser, makeUser }
}

test('finds the account of a head by email if the two are not linked', async () => {
  const { backend, userOf, makeUser } = await open()
  // Without emp_ref_no, only the email can lead from the employee to this account. While the
  // account is inactive it does not count, and the head's email is returned instead.
  const unlinked = { ...userOf('Meera'), emp_ref_no: null }
  backend.insert('users', { ...unlinked, active: false })
  expect(await makeUser('Sanjay')).toEqual({ created: false, headEmail: 'meera@acme.co' })

  backend.insert('users', unlinked)
  expect(await makeUser('Sanjay')).toMatchObject({ created: true })
  // This head is an employee id, whereas the 3 expected below is the id of an account.
  await moveAccounts([{ employee: { id: 4, name: 'Imran' }, head: 3 }])
  expect([userOf('Sanjay'), userOf('Imran')].map((user) => user.reporting_to_id)).toEqual([3, 3])
  expect(userOf('Meera').emp_ref_no).toBeNull()
})

test('lets the accounts of reportees follow when their head becomes a user', async () => {
  const { client, backend, userOf, makeUser } = await open()
  const { id: reporting_to } = backend.row('employee', { name: 'Omkar' })
  backend.insert('employee', { ...backend.row('employee', { name: 'Farah' }), reporting_to })
  const { email } = userOf('Farah')
  // Zoya has the email of Farah's account, which must not raise a warning: moves of reportees are
  // quiet.
  backend.insert('employee', { name: 'Zoya', email, entity_id: 1, reporting_to })

  // With 0 reportees, moveReportees returns before it loads any colleagues. Omkar's 1 is more than
  // the 0 settled ones, so there the list is requested, and fails.
  await makeUser('Tara', 0)
  expect(client.sent('GET', 'tapi/employee')).toEqual([])
  client.fail('GET', 'tapi/employee')
  await makeUser('Omkar', 1)
  await client.see('The user accounts below Omkar may still report to a previous head')
  await client.click('Try again')
  await expect.poll(() => userOf('Farah').reporting_to_id).toBe(userOf('Omkar').id)
  expect(client.reads('stays as it is')).toBe(false)
})

test('sends nothing more for heads who become users together with their reportees', async () => {
  const { client, backend, futureUser } = await open()
  const omkar = backend.row('employee', { name: 'Omkar' })
  backend.insert('employee', { ...backend.row('employee', { name: 'Pooja' }), reporting_to: omkar.id })
  // Pooja is among the new users and reports to Omkar, so 1 of his 1 reportees is settled and the
  // list of colleagues is not needed.
  const employees = [futureUser('Omkar', 1), futureUser('Pooja', 0)]
  const requests = employees.map((employee) => ({ employee, roles: [], grants: [] }))
  const { created } = await createUsers(requests, { mail: true, origin: currentOrigin() })
  expect(created).toHaveLength(2)
  expect(client.sent('GET', 'tapi/employee')).toEqual([])
})

test('gives an existing account the head of the employee, and changes nothing else in it', async () => {
  const { client, backend, userOf, makeUser } = await open()
  // The email is Pooja's, so no second account is added and this one is linked. Its department
  // keeps placeFor from adding a place to the first request.
  const founder = { name: 'Founder', email: 'pooja@acme.co', department_id: 1, entity: [1], entity_id: 1 }
  const { id } = backend.insert('users', founder)
  await makeUser('Pooja')
  await expect
    .poll(() => client.sent('PUT', `tapi/users/${id}`).map(({ body }) => body))
    .toEqual([
      { user: { emp_ref_no: `Pooja-1-${backend.row('employee', { name: 'Pooja' }).id}` } },
      { user: { reporting_to_id: userOf('Sunita').id } },
    ])
})
