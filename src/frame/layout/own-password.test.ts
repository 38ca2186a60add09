/*
 * Changes a password through the account menu and checks the outcome by signing in directly, so
 * that the result does not rest on the messages alone.
 */
import { expect, test } from 'vitest'
import { sampleUsers } from '../../../backend/seed'
import { openClient } from '../../../test/client'
import { signIn } from '../sign-in/sign-in'

test('users can change their password if they know the current one', async () => {
  const client = await openClient('/welcome')
  const user = sampleUsers.find(({ tenant, role }) => tenant === 'acme' && role === 'Administrator')!
  const signInWith = (password: string) => signIn(user.email, password, user.tenant)

  await client.click('Account of')
  await client.click('Change password')
  await client.fill('Current password', 'not this one')
  await client.fill('New password', 'Rain over Pune 7')
  await client.fill('Confirm the new password', 'Rain over Pune 8')
  await client.click('Change')
  await client.see('The passwords do not match')
  // The current password is still wrong here. With the two new ones now equal, the form gets as
  // far as having it rejected.
  await client.fill('Confirm the new password', 'Rain over Pune 7')
  await client.click('Change')
  await client.see('The current password is not correct')
  // The rejected attempt must not have saved the new password. After the successful one, the old
  // password is refused instead.
  expect(await signInWith('Rain over Pune 7')).toBe('refused')

  await client.fill('Current password', user.password)
  await client.click('Change')
  await client.see('Your password has been changed')
  expect(await signInWith(user.password)).toBe('refused')
  expect(await signInWith('Rain over Pune 7')).toBe('signed-in')
})
