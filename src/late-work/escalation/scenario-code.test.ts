/*
 * Checks how a code is made from the number before it, and how the highest number is read back
 * from codes.
 */
import { expect, test } from 'vitest'
import { codeAfter, highestNumber } from './scenario-code'

test.each([
  ['4', 'ES005'],
  [9, 'ES010'],
  ['99', 'ES100'],
  ['999', 'ES1000'],
  [0, 'ES001'],
  [undefined, ''],
  ['', ''],
  ['x', ''],
])('the code after %j is %j', (before, code) => expect(codeAfter(before)).toBe(code))

test('ignores codes in a different format when looking for the highest number', () => {
  // Only "ES009" and "ES0120" match, so the maximum is 120.
  const codes = ['ES009', 'ES0120', 'X500', 'ES', null]
  expect(highestNumber(codes.map((code) => ({ code })))).toBe(120)
  expect(highestNumber([])).toBe(0)
})
