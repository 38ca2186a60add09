/*
 * Checks which pages get a button near both ends, in the middle, and when all of them fit.
 */
import { expect, test } from 'vitest'
import { pageButtons } from './page-buttons'

// For page 10 with 7 buttons, the 5 inner ones start at 10 - 2 = 8.
test.each([
  [1, 1, 7, '1'],
  [2, 2, 7, '1 2'],
  [4, 7, 7, '1 2 3 4 5 6 7'],
  [1, 20, 7, '1 2 3 4 5 6 20'],
  [10, 20, 7, '1 8 9 10 11 12 20'],
  [20, 20, 7, '1 15 16 17 18 19 20'],
  [10, 20, 6, '1 8 9 10 11 20'],
])('page %i of %i, with room for %i buttons, has the buttons %s', (open, last, most, shown) => {
  expect(pageButtons(open, last, most).join(' ')).toBe(shown)
})
