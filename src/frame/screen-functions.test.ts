/*
 * Checks the small helpers for rows, amounts, key presses, teams, codes and distances, mostly as
 * tables of input and expected output. The list helpers must return copies, since their callers
 * keep using the original rows and headings. Values may arrive as numbers or as text, so several
 * cases mix both forms.
 */
import { expect, test } from 'vitest'
import { alphaNuemericSpace, isNumber, isNumber_allow_negative } from '@/kit/fields/key-filters'
import { fixtwo_Values, fixtwo_Values_amt, round_fixtwo_Values } from './amounts'
import {
  addserialnumber,
  common_fn_distinct_array,
  global_removeByAttr,
  global_totalCalculator,
} from './list-rows'
import { calcCrow, GetCodeForName, global_getNowTime, withPadding } from './screen-functions'
import { getReportingTo } from './team'

test('rows get their position in a copy', () => {
  const rows = [{ name: 'A' }, { name: 'B' }]
  expect(addserialnumber(rows, 'sno')).toEqual([
    { name: 'A', sno: 1 },
    { name: 'B', sno: 2 },
  ])
  expect(rows[0]).not.toHaveProperty('sno')
})

test('the first row of each combination stays', () => {
  // Row 2 goes because 1 and '1' count as equal. Rows 3 and 4 must both stay, although their
  // values joined with a bar would both read "p|q|r".
  const rows = [
    { id: 1, a: 1, b: 'x' },
    { id: 2, a: '1', b: 'x' },
    { id: 3, a: 'p|q', b: 'r' },
    { id: 4, a: 'p', b: 'q|r' },
  ]
  expect(common_fn_distinct_array(rows, ['a', 'b']).map(({ id }) => id)).toEqual([1, 3, 4])
})

test('columns leave a copy, and totals pass over what is no number', () => {
  const heads = [{ text: 'S.No' }, { text: 'Name' }, { text: 'Action' }]
  expect(global_removeByAttr(heads, 'text', 'Action')).toEqual([{ text: 'S.No' }, { text: 'Name' }])
  expect(heads).toHaveLength(3)
  expect(global_totalCalculator('targets', [{ targets: 2 }, { targets: '3.5' }, { targets: null }])).toBe(5.5)
})

test.each([
  ['nobody below', 5, [5]],
  ['two levels below, in the order of the list', 1, [1, 2, 3, 4]],
  ['a circle', 6, [6, 7]],
  ['an id as text', '2', [2, 4]],
  ['a user who is not in the list', 9, [9]],
])('team: %s', (_, user, team) => {
  // User 4 stands before 3 here, yet the team of 1 is 1, 2, 3, 4: direct reports come first, then
  // the level below. Users 6 and 7 report to each other, so the search must not visit anyone
  // twice.
  const users = [
    { id: 1, reporting_to_id: null },
    { id: 2, reporting_to_id: 1 },
    { id: 4, reporting_to_id: 2 },
    { id: 3, reporting_to_id: 1 },
    { id: 5, reporting_to_id: null },
    { id: 6, reporting_to_id: 7 },
    { id: 7, reporting_to_id: 6 },
  ]
  expect(getReportingTo(users, user)).toEqual(team)
})

test.each([
  [isNumber, ['5', '.', 'Backspace'], ['e', '+', '-']],
  [isNumber_allow_negative, ['5', '.', '-', 'Backspace'], ['e', '+']],
  [alphaNuemericSpace, ['a', 'Z', '9', ' ', 'é', 'ह', 'Enter'], ['-', '_', '.', '@']],
])('%o lets %j through and stops %j', (filter, typed, stopped) => {
  const isTyped = (key: string) => {
    const event = new KeyboardEvent('keypress', { key, cancelable: true })
    // The filters get a character code for single characters and 8 for named keys. The event must
    // be cancelable, or defaultPrevented would stay false and each key would seem to pass.
    Object.defineProperty(event, 'which', { value: key.length === 1 ? key.charCodeAt(0) : 8 })
    filter(event)
    return !event.defaultPrevented
  }
  expect([...typed, ...stopped].filter(isTyped)).toEqual(typed)
})

// 1.005 is stored slightly below its written value, so plain toFixed(2) would give 1.00. 3,909,000
// ms are 65 minutes and 9 seconds, and the whole hour is dropped. Month 2 is March, written as 3.
test.each([
  [fixtwo_Values(3.456), '3.46'],
  [fixtwo_Values(1.005), '1.01'],
  [fixtwo_Values('12.5'), '12.50'],
  [fixtwo_Values(0), '0.00'],
  [fixtwo_Values(null), '0.00'],
  [fixtwo_Values(-0.001), '0.00'],
  [fixtwo_Values_amt(1234567.5), '12,34,567.50'],
  [round_fixtwo_Values(12.5, true), '13'],
  [round_fixtwo_Values(12.5, false), '12.50'],
  [withPadding(3_909_000), '05:09'],
  [GetCodeForName(' Spare parts (old)'), 'SPARE_PARTS_OLD'],
  [global_getNowTime('TASK', new Date(2024, 2, 5, 9, 7, 3, 45)), 'TASK_2024_3_5_9_7_3_45'],
])('%j is %j', (written, expected) => {
  expect(written).toBe(expected)
})

test('distance in kilometres', () => {
  expect(calcCrow('19.07', '72.87', 19.07, 72.87)).toBe(0)
  expect(calcCrow(19.07, 72.87, 19.071, 72.87)).toBeCloseTo(0.111, 3)
  expect(calcCrow(0, 0, 0, 90)).toBeCloseTo((6371 * Math.PI) / 2, 6)
})
