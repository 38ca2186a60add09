import { expect, test } from 'vitest'
import { calcCrow } from './distance'

test('returns the distance in kilometres', () => {
  expect(calcCrow('19.07', '72.87', 19.07, 72.87)).toBe(0)
  expect(calcCrow(19.07, 72.87, 19.071, 72.87)).toBeCloseTo(0.111, 3)
  expect(calcCrow(0, 0, 0, 90)).toBeCloseTo((6371 * Math.PI) / 2, 6)
})
