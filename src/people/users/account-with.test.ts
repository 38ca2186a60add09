import { expect, test } from 'vitest'
import { openClient } from '../../../test/client'
import { findOwnAccount } from './account-with'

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
  const shared = { email: 'Desk@acme.co', entity_id: 1 }
  const account = backend.insert('users', { name: 'Desk', entity: [1], ...shared })
  const own = employee && backend.insert('employee', { ...shared, ...employee })
  for (const colleague of colleagues) backend.insert('employee', { ...shared, ...colleague })

  const found = await findOwnAccount({ id: own?.id, email: 'desk@acme.co' })
  expect(found.account?.id).toBe(isOwn ? account.id : undefined)
  expect(Boolean(found.left)).toBe(!isOwn)
})
