import { expect, test } from 'vitest'
import { dayOf } from './read-cells'

test.each(['25/12/2026', '25.12.2026', ' 25-12-2026', '2026-12-25', new Date(2026, 11, 25)])(
  'reads the day in a cell with %s',
  (cell) => expect(dayOf(cell)).toBe('2026-12-25'),
)

test('reads the day before the month', () => expect(dayOf('03/04/2026')).toBe('2026-04-03'))

test.each(['31/02/2026', '12/25/2026', 'soon', 2026, null])('reads no day in a cell with %s', (cell) =>
  expect(dayOf(cell)).toBeNull(),
)
