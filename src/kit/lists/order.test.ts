/*
 * Checks the arithmetic of dragging a row with rows of unequal height: the place it is over, the
 * shifts of all rows, and the final order.
 */
import { expect, test } from 'vitest'
import { moved, placeUnder, shifts } from './order'

const heights = [40, 60, 40, 40]

// A place changes at half the height of the next row: 60 / 2 = 30, so 29 stays and 31 moves on.
test.each([
  [0, 0, 0],
  [0, 29, 0],
  [0, 31, 1],
  [0, 500, 3],
  [3, -61, 2],
  [3, -500, 0],
])('row %i, dragged by %i, is over place %i', (from, distance, place) => {
  expect(placeUnder(heights, from, distance)).toBe(place)
})

test('makes room between the other rows, and returns them in the new order', () => {
  // The dragged row travels 60 + 40 = 100 down, while the two it passes go up by its own height,
  // 40.
  expect(shifts(heights, { from: 0, to: 2 })).toEqual([100, -40, -40, 0])
  expect(shifts(heights, { from: 2, to: 1 })).toEqual([0, 40, -60, 0])
  expect(moved(['a', 'b', 'c', 'd'], { from: 0, to: 2 })).toEqual(['b', 'c', 'a', 'd'])
  expect(moved(['a', 'b', 'c', 'd'], { from: 3, to: 0 })).toEqual(['d', 'a', 'b', 'c'])
})
