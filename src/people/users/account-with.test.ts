/*
 * Checks which account counts as an employee's own when several people share an email, and that
 * capitals in an email don't hide an account saved in lower case. The first test calls
 * `findOwnAccount` directly, the second goes through updating and inactivating an employee.
 */
import { expect, test } from 'vitest'
import { createBackend } from '../../../backend/backend'
import { withChangedResponse } from '../../../test/changed-response'
import { openClient } from '../../../test/client'
import { employeeForm, type EmployeeRecord } from '../employee/employee-form'
import { employeeUpdater } from '../employee/update-employee'
import { changeActivity } from '../landing/employee-activity'
import { findOwnAccount } from './account-with'

// A colleague who has left doesn't count, because only active employees are loaded. Among those
// who remain, the employee must be the only user: if two are users, or none is, the account stays
// untouched. A new employee has no id yet, so any colleague with the same email rules the account
// out.
test.each([
  ['no one else has the email', { is_user: false }, [], true],
  ['the others are not users', { is_user: true }, [{ is_user: false }], true],
  ['the other one has left', { is_user: false }, [{ is_user: true, active: false }], true],
  ['a colleague is a user as well', { is_user: true }, [{ is_user: true }], false],
  ['only a colleague is a user', { is_user: false }, [{ is_user: true }], false],
  ['no one is marked as a user', { is_user: false }, [{ is_user: false }], false],
  ['a new employee shares the email of a colleague', undefined, [{ is_user: true }], false],
])('finds out whether an account belongs to the employee if %s', async (_, employee, colleagues, isOwn) => {
  const { backend } = await openClient('/welcome')
  // Saved with a capital but searched for in lower case below, so colleagues are only recognised
  // if the comparison ignores case.
  const shared = { email: 'Desk@acme.co', entity_id: 1 }
  const account = backend.insert('users', { name: 'Desk', entity: [1], ...shared })
  const own = employee && backend.insert('employee', { ...shared, ...employee })
  for (const colleague of colleagues) backend.insert('employee', { ...shared, ...colleague })

  const found = await findOwnAccount({ id: own?.id, email: 'desk@acme.co' })
  expect(found.account?.id).toBe(isOwn ? account.id : undefined)
  expect(Boolean(found.left)).toBe(!isOwn)
})

test('finds an account saved in lower case if the email of the employee contains capitals', async () => {
  // Makes the lookup with the capital find nothing, as on a server that is case-sensitive. Only
  // the second attempt, in lower case, can then find the account.
  const backend = withChangedResponse(createBackend(), 'validate_mail_user/Imran', () => ({ data: [] }))
  const client = await openClient('/welcome', { backend })
  const Email = 'Imran@acme.co'
  const employee = backend.insert('employee', { ...backend.row('employee', { id: 4 }), email: Email })

  await employeeUpdater(employee as EmployeeRecord)(employeeForm(employee as EmployeeRecord))
  await expect
    .poll(() => client.sent('PUT', 'tapi/users_update_secondarybranch/imran%40acme.co'))
    .toHaveLength(1)
  await changeActivity('inactivate', { id: employee.id, Name: 'Imran Sheikh', Email }, true)
  await expect.poll(() => backend.row('users', { name: 'Imran Sheikh' }).active).toBe(false)
  // The employee's email has a capital, but analytics must get the spelling under which the
  // account was found.
  const inAnalytics = client.writes.find(({ address }) => address.endsWith('analytics_users_soft_delete'))
  expect(inAnalytics?.body).toMatchObject({ active: false, email: 'imran@acme.co' })
})
