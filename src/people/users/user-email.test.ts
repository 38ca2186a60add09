/*
 * Checks whole addresses: quoted names with spaces and bracketed IP addresses pass, while hosts
 * without a dot, doubled or leading dots and comma-separated lists fail.
 */
import { expect, test } from 'vitest'
import { isUserEmail } from './user-email'

test.each([
  ['asha.rao@acme.co', true],
  ['Asha@Mail.Acme.Com', true],
  ['"asha rao"@acme.co', true],
  ['asha@[10.0.0.1]', true],
  ['asha@acme.info', true],
  ['asha@acme', false],
  ['asha..rao@acme.co', false],
  ['.asha@acme.co', false],
  ['asha rao@acme.co', false],
  ['asha@acme.co, x@acme.co', false],
  ['', false],
])('checks whether a user can have the email "%s": %s', (email, expected) => {
  expect(isUserEmail(email)).toBe(expected)
})
