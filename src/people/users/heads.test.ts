import { expect, test } from 'vitest'
import { currentOrigin } from '@/frame/session/origin'
import { openClient } from '../../../test/client'
import { createUserFromEmployee } from './create-user'
import { moveAccounts } from './move-account'

async function open() {
  const { backend } = await openClient('/welcome')
  const userOf = (name: string) => backend.row('users', { email: `${name.toLowerCase()}@acme.co` })
  const makeUser = (name: string) => {
    const { id, email, reporting_to } = backend.row('employee', { name })
    const row = { id, EmpNo: name, Name: name, Email: String(email), reporting_to: Number(reporting_to) }
    return createUserFromEmployee(row, [], [], { mail: true, origin: currentOrigin() })
  }
  return { backend, userOf, makeUser }
}

test('finds the account of a head by email if the two are not linked', async () => {
  const { backend, userOf, makeUser } = await open()
  const unlinked = { ...userOf('Meera'), emp_ref_no: null }
  backend.insert('users', { ...unlinked, active: false })
  expect(await makeUser('Sanjay')).toEqual({ created: false, headEmail: 'meera@acme.co' })

  backend.insert('users', unlinked)
  expect(await makeUser('Sanjay')).toMatchObject({ created: true })
  await moveAccounts([{ employee: { id: 4, name: 'Imran' }, head: 3 }])
  expect([userOf('Sanjay'), userOf('Imran')].map((user) => user.reporting_to_id)).toEqual([3, 3])
  expect(userOf('Meera').emp_ref_no).toBeNull()
})
