/*
 * Checks that days in cells are read day first, whatever the separator.
 */
import { expect, test } from 'vitest'
import { dayOf } from './read-cells'

test.each([
  '03/04/2026',
  '03.04.2026',
  ' 03-04-2026',
  '2026-04-03',
  '03-Apr-2026',
  '3-APR-26',
  new Date(2026, 3, 3),
])('reads 3 April 2026 in a cell with %s', (cell) => expect(dayOf(cell)).toBe('2026-04-03'))

// 12/25/2026 fails because 25 would be the month.
test.each(['31/02/2026', '12/25/2026', '31-Apr-2026', 'Apr-26', 'soon', 2026, null])(
  'reads no day in a cell with %s',
  (cell) => expect(dayOf(cell)).toBeNull(),
)
