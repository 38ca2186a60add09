import { expect, test } from 'vitest'
import { hundredths, percentOf, sumOf } from './money'

test('amounts are added up in hundredths, halves rounded up as written', () => {
  expect(sumOf([0.1, '0.2', null, '', 'x', -0.005])).toBe(0.29)
  expect([1.005, -1.005, '12.345', 1e-9, Infinity].map(hundredths)).toEqual([101, -101, 1235, 0, 0])
})

test.each([
  [80, 12.5, 10],
  [80, 10, 8],
  ['20.99', '12.5', 2.62],
  // The share itself is not rounded.
  [1000, 33.333, 333.33],
  [100, 1.005, 1.01],
  [67, 1.5, 1.01],
  [null, 10, 0],
  [80, '', 0],
])('of %s are %s percent %s', (amount, percent, share) => expect(percentOf(amount, percent)).toBe(share))
