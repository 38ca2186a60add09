/*
 * Checks how typed reference numbers are cleaned and judged, calling the pure functions directly
 * without a server.
 */
import { expect, test } from 'vitest'
import { referenceFault, strippedReference, type ReferenceType } from './reference'

// Zeros are stripped before the length is measured, so "00123" becomes "123" and fits LO.
test.each<[ReferenceType | null, string | null, string]>([
  ['LO', null, 'Required Field'],
  ['LO', '000', 'Required Field'],
  ['LO', '00123', ''],
  ['LO', '1234', 'Maximum length is 3'],
  ['MOD', '12345', ''],
  ['MOD', '12a', 'Enter digits only'],
  ['TPN', '1234567890123456', 'Maximum length is 15'],
])('checks the reference %s %s: "%s"', (type, typed, fault) => {
  expect(referenceFault(type, typed)).toBe(fault)
})

test('removes leading zeros', () => {
  expect(strippedReference(' 00450 ')).toBe('450')
})
