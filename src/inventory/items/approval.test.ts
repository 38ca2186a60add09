/*
 * Checks which approval fields and rows new items and materials get from their levels, including
 * what is approved at once because of who creates it.
 */
import { expect, test } from 'vitest'
import { approvalRows, materialApprovalRows, startingStatus, type ItemLevel } from './approval'

const level = (id: number, user_ids: number[], condition_apply: 'AND' | 'OR' = 'AND'): ItemLevel => ({
  id,
  user_ids,
  condition_apply,
  name: `Level ${id}`,
  type: null,
  setting_type: 'NonMonetaryLevel',
  transaction_type: 'ItemMaster',
})
/**
 * The id is a text while the approvers' ids are numbers, so they match only through `sameId`. The
 * time shows that `startingStatus` keeps just the date.
 */
const creator = { userId: '7', now: '2026-12-24 10:00:00' }

test('approves an item immediately only if no level has an approver', () => {
  expect(startingStatus([level(1, []), level(2, [5])], creator)).toEqual({})
  const approved = { approved_status: 'Approved', approved_by: '7', approved_on: '2026-12-24' }
  expect(startingStatus([level(1, [])], creator)).toEqual(approved)
  expect(approvalRows([level(1, [])], [4], creator)).toEqual([])
})

test('opens the first level with approvers, and names the next level in each row', () => {
  const rows = approvalRows([level(1, []), level(2, [7, 8]), level(3, [5, 6])], [40, 41], creator)
  // Two items with four approvers each make eight rows. Level 1 has no approvers and adds none, so
  // level 2 is the open one.
  expect(rows).toHaveLength(8)
  expect(rows.slice(0, 4).map((row) => [row.user_id, row.open_seq, row.approved_seq])).toEqual([
    [7, true, 3],
    [8, true, 3],
    [5, false, null],
    [6, false, null],
  ])
  expect(new Set(rows.map(({ approved_status }) => approved_status))).toEqual(new Set(['Open']))
})

// In the first case, person 7 has row 2, so rows 1 and 2 are approved and row 3 still waits for
// person 6. In the second, "OR" lets person 7 settle level 2 alone, which adds row 3.
test.each<[who: string, levels: ItemLevel[], approved: number[]]>([
  [
    'second of three who approve together',
    [level(1, [5, 7, 6]), { ...level(2, [8]), condition_apply: 'OR' }],
    [1, 2],
  ],
  ['one of two who approve alone, on the second level', [level(1, [5]), level(2, [7, 6], 'OR')], [1, 2, 3]],
  ['no approver', [level(1, [5])], []],
])(
  'decides which rows of a new material are approved immediately if its creator is %s',
  (_, levels, approved) => {
    const rows = materialApprovalRows(levels, 40, creator)
    expect(rows.filter((row) => row.approved_status === 'Approved').map(({ sno }) => sno)).toEqual(approved)
    expect(rows.filter((row) => row.approved_by === '7' && row.open_seq)).toHaveLength(approved.length)
  },
)
