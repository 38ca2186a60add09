/*
 * Checks the list helpers on small lists, including that numbering rows and removing columns leave
 * the original list as it was.
 */
import { expect, test } from 'vitest'
import {
  addserialnumber,
  common_fn_distinct_array,
  global_removeByAttr,
  global_totalCalculator,
} from './list-rows'

test('adds the position to copies of the rows', () => {
  const rows = [{ name: 'A' }, { name: 'B' }]
  expect(addserialnumber(rows, 'sno')).toEqual([
    { name: 'A', sno: 1 },
    { name: 'B', sno: 2 },
  ])
  expect(rows[0]).not.toHaveProperty('sno')
})

// Row 2 repeats row 1, because values are compared as text. Rows 3 and 4 would both read "p|q|r"
// if joined with a bar; as JSON arrays they stay distinct.
test('keeps the first row of each combination', () => {
  const rows = [
    { id: 1, a: 1, b: 'x' },
    { id: 2, a: '1', b: 'x' },
    { id: 3, a: 'p|q', b: 'r' },
    { id: 4, a: 'p', b: 'q|r' },
  ]
  expect(common_fn_distinct_array(rows, ['a', 'b']).map(({ id }) => id)).toEqual([1, 3, 4])
})

test('removes columns from a copy of the list, and ignores values in a total that are not numbers', () => {
  const heads = [{ text: 'S.No' }, { text: 'Name' }, { text: 'Action' }]
  expect(global_removeByAttr(heads, 'text', 'Action')).toEqual([{ text: 'S.No' }, { text: 'Name' }])
  expect(heads).toHaveLength(3)
  // "3.5" is converted before adding, and null counts as 0: 2 + 3.5 + 0.
  expect(global_totalCalculator('targets', [{ targets: 2 }, { targets: '3.5' }, { targets: null }])).toBe(5.5)
})
