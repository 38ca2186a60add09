/*
 * Pins down the exact text that the number helpers, and a few helpers for names and times, return.
 * Tables of input and expected text cover rounding, digit grouping, units and empty values.
 */
import { expect, test } from 'vitest'
import {
  amountIfAny,
  fixtwo_Values,
  fixtwo_Values_amt,
  formatAmount,
  formatRatio,
  numbers_in_localString,
  round_fixtwo_Values,
  wholeAmount,
} from './amounts'
import { GetCodeForName, global_getNowTime } from './made-names'
import { withPadding } from './time-of-day'

// 1.005 is stored as slightly less than that, so plain toFixed(2) would give 1.00. 3,909,000 ms
// are 65 minutes and 9 seconds, of which the full hour is dropped. Month 2 of a Date is March,
// written as 3.
test.each([
  [fixtwo_Values(3.456), '3.46'],
  [fixtwo_Values(1.005), '1.01'],
  [fixtwo_Values('12.5'), '12.50'],
  [fixtwo_Values(0), '0.00'],
  [fixtwo_Values(null), '0.00'],
  [fixtwo_Values(-0.001), '0.00'],
  [fixtwo_Values_amt(1234567.5), '12,34,567.50'],
  [round_fixtwo_Values(12.5, true), '13'],
  [round_fixtwo_Values(12.5, false), '12.50'],
  [withPadding(3_909_000), '05:09'],
  [GetCodeForName(' Spare parts (old)'), 'SPARE_PARTS_OLD'],
  [global_getNowTime('TASK', new Date(2024, 2, 5, 9, 7, 3, 45)), 'TASK_2024_3_5_9_7_3_45'],
])('returns %j', (written, expected) => {
  expect(written).toBe(expected)
})

// An amount that rounds to zero loses its minus sign but keeps its unit ("0 M"), while a real zero
// or no number gives a bare "0".
test.each([
  [[1_234_567], '12,34,567'],
  [[1_234_567, 0, 'whole_number', 'millions'], '1,234,567'],
  [[2_500_000, 0, 'lakhs'], '25 L'],
  [[2_500_000, 2, 'crore'], '0.25 Cr'],
  [['-250000', 1, 'lakhs'], '-2.5 L'],
  [[-12_345_678, 2, 'thousands', 'millions'], '-12,345.68 K'],
  [[-40, 0, 'millions'], '0 M'],
  [[0, 3, 'lakhs'], '0'],
  [[null, 2], '0'],
  [['none', 2, 'crore'], '0'],
] as [Parameters<typeof formatAmount>, string][])('shows %j as %s in reports', (amount, text) => {
  expect(formatAmount(...amount)).toBe(text)
})

test('keeps the decimals of ratios, whatever is chosen for amounts', () => {
  // The arrow function matters: map would otherwise pass the index as the number of decimals.
  expect([0.1834, -0.5, 18.2, null].map((ratio) => formatRatio(ratio))).toEqual([
    '0.18',
    '-0.50',
    '18.20',
    '0',
  ])
  expect(formatRatio(0.1834, 3)).toBe('0.183')
})

test('shows amounts in the same way, and leaves text that is no number as it is', () => {
  const amounts = ['1234567', 1234.5, null, -0.004, '1.2.3']
  const written = ['12,34,567.00', '1,234.50', '0.00', '0.00', '1.2.3']
  expect(amounts.map(numbers_in_localString)).toEqual(written)
  // The two functions differ only for null, which stays blank here instead of becoming 0.00.
  expect(amounts.map(amountIfAny)).toEqual(written.with(2, ''))
  expect([1234567.4, '', null].map(wholeAmount)).toEqual(['12,34,567', '0', '0'])
})
