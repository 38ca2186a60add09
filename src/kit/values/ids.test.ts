/*
 * Checks how loosely typed server values are matched: ids as numbers or text, and switches in
 * several notations.
 */
import { expect, test } from 'vitest'
import { matchingRows } from './ids'
import { isOff, isOn } from './switches'

test('leaves out rows of another record, but keeps rows that do not say to which record they belong', () => {
  const rows = [{ id: 1, survey_id: 7 }, { id: 2, survey_id: '7' }, { id: 3, survey_id: 8 }, { id: 4 }]
  expect(matchingRows(rows, { survey_id: 7 }).map(({ id }) => id)).toEqual([1, 2, 4])
})

// Missing values are neither on nor off, so `isOff` is not simply the opposite of `isOn`.
test.each([
  [[1, '1', true, 'true'], true, false],
  [[0, '0', false, 'false'], false, true],
  [[null, undefined, ''], false, false],
])('reads %j as switches', (stored, on, off) => {
  expect(stored.map(isOn)).toEqual(stored.map(() => on))
  expect(stored.map(isOff)).toEqual(stored.map(() => off))
})
