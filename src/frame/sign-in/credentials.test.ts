/*
 * Checks which addresses pass as e-mail and how a host name yields the tenant's prefix, including
 * hosts that contain none.
 */
import { expect, test } from 'vitest'
import { isEmail, isPrefixTyped, prefixOfHost } from './credentials'

test.each([
  ['asha.rao@north-plant.co', true],
  ['"asha rao"@plant.in', true],
  ['asha@[10.0.0.1]', true],
  ['asha@mail.plant.com', true],
  ['asha@plant.info', true],
  ['asha..rao@plant.in', false],
  ['asha rao@plant.in', false],
  ['@plant.in', false],
  ['asha@plant', false],
  ['asha', false],
])('%s is a valid email: %s', (address, valid) => {
  expect(isEmail(address)).toBe(valid)
})

// The host is compared as a whole, so "localhost:5173" does not ask for a prefix. It is cut only
// at dots, so the port stays in the result.
test.each([
  ['acme.mirovane.test', false, 'acme'],
  ['admin.localhost:5173', false, 'admin'],
  ['localhost:5173', false, 'localhost:5173'],
  ['localhost', true, 'localhost'],
  ['', true, ''],
])('users have to type the prefix on the host "%s": %s', (host, typed, prefix) => {
  expect(isPrefixTyped(host)).toBe(typed)
  expect(prefixOfHost(host)).toBe(prefix)
})
