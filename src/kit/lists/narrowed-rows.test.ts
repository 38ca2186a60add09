/*
 * Runs `narrowedRows` on three small rows and compares the ids that are left, for single filters,
 * combined ones and empty choices.
 */
import { expect, test } from 'vitest'
import { narrowedRows, type Chosen } from './narrowed-rows'

/**
 * The second date has another format and a time late in the day, yet a period ending on 2026-03-02
 * has to include it. The third row has no date, so a period with either bound drops it.
 */
const rows = [
  { id: 1, status: 'Approved', made: '2026-03-01T08:00:00', lifts: 0 },
  { id: 2, status: 'Live', made: '2026-03-02 23:59:00', lifts: 4 },
  { id: 3, status: 'Approved', made: null, lifts: 4 },
]
/**
 * `day` differs from its field `made`, so this filter finds its values only through `column`.
 */
const filters = [{ key: 'status' }, { key: 'day', column: 'made' }, { key: 'lifts' }]

// A chosen 0 is a choice, unlike null or an empty list, and the text '4' has to match the number
// 4.
test.each<[Record<string, Chosen>, number[]]>([
  [{}, [1, 2, 3]],
  [{ status: [], day: { from: null, to: null }, lifts: null }, [1, 2, 3]],
  [{ status: ['Approved', 'Live'], lifts: ['4'] }, [2, 3]],
  [{ lifts: 0 }, [1]],
  [{ day: { from: '2026-03-01', to: '2026-03-01' } }, [1]],
  [{ day: { from: '2026-03-02', to: null } }, [2]],
  [{ day: { from: null, to: '2026-03-02' }, status: ['Approved'] }, [1]],
])('the filters %o leave the rows %o', (chosen, ids) => {
  expect(narrowedRows(rows, filters, chosen).map(({ id }) => id)).toEqual(ids)
})
