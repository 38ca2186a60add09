/*
 * Takes one person through gaining, keeping and losing the product, and compares the names stored
 * under their email after each call. The calls depend on their order, because each starts from the
 * rows that the one before it left.
 */
import { expect, test } from 'vitest'
import { openClient } from '../../test/client'
import { followProducts } from './analytics-users'

test("updates the analytics service after a user's products have changed", async () => {
  const { backend } = await openClient('/welcome')
  const person = { name: 'Kiran Rao', email: 'kiran@acme.test' }
  const known = () =>
    backend
      .rows('analytics_users')
      .filter(({ email }) => email === person.email)
      .map(({ user_name }) => user_name)

  await followProducts(person, false, false)
  expect(known()).toEqual([])
  await followProducts(person, false, true)
  expect(known()).toEqual(['Kiran Rao'])
  // Only the name differs, so the row found by email is edited. Adding instead would leave two
  // names in the list.
  await followProducts({ ...person, name: 'Kiran Rao-Iyer' }, true, true)
  expect(known()).toEqual(['Kiran Rao-Iyer'])
  await followProducts(person, true, false)
  expect(known()).toEqual([])
  // The user had the product, but the service does not know them.
  await followProducts(person, true, true)
  expect(known()).toEqual(['Kiran Rao'])
})
