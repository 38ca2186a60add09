/*
 * Checks that only a matching employee number is cut off a stored name, and that initials come
 * from the first and last word.
 */
import { expect, test } from 'vitest'
import { calledName, initials } from './user-name'

test.each([
  ['E026 - Uma Menon', 'E026', 'Uma Menon', 'UM'],
  ['Asha Rao', 'E001', 'Asha Rao', 'AR'],
  // Users who are not employees have the number "0".
  ['Lift - Desk', '0', 'Lift - Desk', 'LD'],
])('returns the name and the initials of "%s"', (stored, number, name, letters) => {
  expect(calledName(stored, number)).toBe(name)
  expect(initials(calledName(stored, number))).toBe(letters)
})
