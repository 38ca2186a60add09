import { expect, test } from 'vitest'
import { numberFault, plainNumber, readNumber, type NumberLimits } from './numbers'

const NONE = 'Enter a number, such as 1200.50'

test.each<[text: string | number | null, number: number | null, plain?: string]>([
  ['1200.50', 1200.5, '1200.50'],
  [' 12\t', 12, '12'],
  ['.5', 0.5, '.5'],
  ['5.', 5, '5'],
  ['-3', -3, '-3'],
  ['015000', 15_000, '15000'],
  ['0.50', 0.5, '0.50'],
  ['5,00,000', 500_000, '500000'],
  ['12,34,567.5', 1_234_567.5, '1234567.5'],
  ['1,234,567', 1_234_567, '1234567'],
  ['-1,200', -1200, '-1200'],
  ['(2,500.00)', -2500, '-2500.00'],
  ['₹\u00a050,000.00', 50_000, '50000.00'],
  ['₹ (1,00,000)', -100_000, '-100000'],
  ['(₹ 500)', -500, '-500'],
  ['-₹5', -5, '-5'],
  ['5 €', 5, '5'],
  ['Rs. 1,20,500/-', 120_500, '120500'],
  ['INR 1,500.50', 1500.5, '1500.50'],
  ['Rs', NaN, 'Rs'],
  ['', null, ''],
  ['  ', null, ''],
  [null, null],
  [1e-7, 1e-7],
  ['9a.5', NaN, '9a.5'],
  ['1200.5.5', NaN],
  ['1,5', NaN, '1,5'],
  ['5,0000', NaN],
  ['1 200', NaN],
  ['1e5', NaN],
  ['0x10', NaN],
  ['Infinity', NaN],
  ['-', NaN],
  ['₹ -', NaN],
  ['₹', NaN, '₹'],
  ['5₹5', NaN],
  ['(-5)', NaN, '(-5)'],
  ['(see note 5)', NaN, '(see note 5)'],
  ['.', NaN],
  ['1-2', NaN],
  ['२४', NaN],
  ['１２', NaN],
])('reads %j as the number %j', (text, number, plain) => {
  expect(readNumber(text)).toBe(number)
  expect(numberFault(text, { negative: true })).toBe(Number.isNaN(number) ? NONE : '')
  if (plain !== undefined) expect(plainNumber(text as string)).toBe(plain)
})

test.each<[text: string, limits: NumberLimits, fault: string]>([
  ['-1', {}, 'Not less than 0'],
  ['-1', { least: -5 }, ''],
  ['(5)', {}, 'Not less than 0'],
  ['0', { least: 1 }, 'Not less than 1'],
  ['100.01', { most: 100 }, 'Not more than 100'],
  ['100.00', { most: 100 }, ''],
  ['1.5', { decimals: 0 }, 'Enter a whole number'],
  ['2.0', { decimals: 0 }, ''],
  ['x', { decimals: 0 }, 'Enter a number, such as 12'],
  ['1.005', { decimals: 2 }, 'At most 2 decimals'],
  ['1,200.50', { decimals: 2 }, ''],
  ['', { least: 1 }, ''],
])('checks %j with the limits %j: %j', (text, limits, fault) => {
  expect(numberFault(text, limits)).toBe(fault)
})
