/*
 * Pins down that amounts are converted, added and multiplied with halves rounded away from zero as
 * the decimals are written, not as binary fractions hold them.
 */
import { expect, test } from 'vitest'
import { hundredths, percentOf, sumOf } from './money'

// In the case of 0.5 and 1e-30, the second amount lies below the 20 counted places and adds
// nothing, yet the half still rounds up to 1.
test.each<[amounts: unknown[], decimals: number | undefined, sum: number]>([
  [[0.1, '0.2', null, '', 'x', Infinity], undefined, 0.3],
  // Only the sum is rounded.
  [[0.333, 0.333, 0.333], undefined, 1],
  [[1, 0.005], undefined, 1.01],
  [[-1, -0.005], undefined, -1.01],
  [[1e12, 0.1, 0.2, -1e12], undefined, 0.3],
  [[0.0005, 0.0005], 3, 0.001],
  [[0.5, 1e-30], 0, 1],
  [[1.4, 1.4], 0, 3],
  [[12.5, 1e-7], undefined, 12.5],
  [[], undefined, 0],
])('%j with %j decimals add up to %d', (amounts, decimals, sum) => {
  expect(sumOf(amounts, decimals)).toBe(sum)
})

test('converts amounts to hundredths, and rounds halves up as written', () => {
  // In binary, 1.005 * 100 is 100.49999999999999, which plain rounding would turn into 100.
  expect([1.005, -1.005, '12.345', 1e-9, Infinity].map(hundredths)).toEqual([101, -101, 1235, 0, 0])
})

test.each([
  [80, 12.5, 10],
  [80, 10, 8],
  ['20.99', '12.5', 2.62],
  // The percentage itself is not rounded.
  [1000, 33.333, 333.33],
  [100, 1.005, 1.01],
  [67, 1.5, 1.01],
  [null, 10, 0],
  [80, '', 0],
])('for %s, %s percent is %s', (amount, percent, share) => expect(percentOf(amount, percent)).toBe(share))
