import { expect, test } from 'vitest'
import { calledName, initials } from './user-name'

test.each([
  ['E026 - Uma Menon', 'E026', 'Uma Menon', 'UM'],
  ['Asha Rao', 'E001', 'Asha Rao', 'AR'],
  // Whoever is no employee has the number "0".
  ['Lift - Desk', '0', 'Lift - Desk', 'LD'],
])('%s is called by name', (stored, number, name, letters) => {
  expect(calledName(stored, number)).toBe(name)
  expect(initials(calledName(stored, number))).toBe(letters)
})
