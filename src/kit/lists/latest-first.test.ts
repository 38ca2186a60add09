/*
 * Checks the order by date and by id, with ids and dates in mixed formats.
 */
import { expect, test } from 'vitest'
import { latestFirst } from './latest-first'

test('puts the latest rows first, and those without a date last', () => {
  const rows = [
    { id: 1, made: '2026-12-01' },
    { id: '10', made: '2026-12-30T09:00:00' },
    { id: 9, made: null },
    { id: 2, made: '2026-12-30 10:00:00' },
    { id: 3, made: '2026-12-01' },
  ]
  const ids = (list: readonly { id: unknown }[]) => list.map(({ id }) => Number(id))
  expect(ids(latestFirst(rows, 'made'))).toEqual([2, 10, 3, 1, 9])
  // Ids are compared as numbers: as text, "10" would come after 9.
  expect(ids(latestFirst(rows))).toEqual([10, 9, 3, 2, 1])
})
