/*
 * Runs the search and the sorting of lists on small tables. The results are indexes into the
 * unsorted rows, not the rows themselves. A search takes two steps: `searchTexts` makes one text
 * of each row, and `foundPlaces` then keeps the places whose text matches.
 */
import { expect, test } from 'vitest'
import { foundPlaces, searchTexts, sortedPlaces, type Column } from './record-rows'

interface Lift {
  code: string | null
  floors: number | null
  built: string
}

/**
 * `height` is not a field of the rows, so its text comes from `format` alone, which reads
 * `floors`: 9 floors give '27 m'.
 */
const columns: Column<Lift>[] = [
  { text: 'Code', value: 'code' },
  { text: 'Floors', value: 'floors' },
  { text: 'Built', value: 'built', format: (built: string) => built.split('-').reverse().join('-') },
  { text: 'Height', value: 'height', format: (_, { floors }) => (floors ? `${floors * 3} m` : '') },
]
const lifts: Lift[] = [
  { code: 'L10', floors: 9, built: '2021-02-01' },
  { code: 'l9', floors: 12, built: '2019-11-30' },
  { code: null, floors: null, built: '2020-05-17' },
  { code: 'Émile', floors: 3, built: '2020-05-16' },
]

// '9 12' finds nothing although the second row has the cells 'l9' and '12' side by side, because a
// line break separates the cells.
test.each([
  ['l', [0, 1, 3]],
  [' L9 ', [1]],
  ['30-11', [1]],
  ['27 m', [0]],
  ['9 12', []],
  ['null', []],
  ['', [0, 1, 2, 3]],
])('finds the rows that contain %j in one of their cells', (search, found) => {
  expect(foundPlaces([0, 1, 2, 3], searchTexts(lifts, columns, false), search)).toEqual(found)
})

test('also searches the row numbers of a numbered list', () => {
  expect(foundPlaces([0, 1, 2, 3], searchTexts(lifts, [columns[0]!], true), '4')).toEqual([3])
})

// `built` is sorted by its stored text, not by the reversed date on screen. The row without a
// value stays last in both directions, since the direction applies only to filled keys.
test.each([
  ['code', [3, 1, 0, 2], [0, 1, 3, 2]],
  ['floors', [3, 0, 1, 2], [1, 0, 3, 2]],
  ['built', [1, 3, 2, 0], [0, 2, 3, 1]],
  ['height', [3, 0, 1, 2], [1, 0, 3, 2]],
  ['unknown', [0, 1, 2, 3], [0, 1, 2, 3]],
])('sorts by %s, with empty fields last', (column, upwards, downwards) => {
  expect(sortedPlaces(lifts, columns, { column })).toEqual(upwards)
  expect(sortedPlaces(lifts, columns, { column, descending: true })).toEqual(downwards)
})

// Month order needs every key to be a month or its first three letters. A single other name, here
// 'Asha', makes the whole column sort as text.
test('sorts months from April to March, but people by name even if one is called April', () => {
  const sorted = (...names: string[]) =>
    sortedPlaces(
      names.map((name) => ({ name })),
      [{ text: 'Name', value: 'name' }],
      { column: 'name' },
    ).map((place) => names[place])
  expect(sorted('Jan', 'aug', 'April', 'Mar')).toEqual(['April', 'aug', 'Jan', 'Mar'])
  expect(sorted('June', 'Asha', 'April')).toEqual(['April', 'Asha', 'June'])
})

// Ten or more digits count as a phone number, compared without separators or a leading 0 or 91.
// '123 - 456' is too short for that and is searched as plain text. '5551234567' must not match the
// last row, where 555 ends the name and 1234567 is the next cell.
test.each([
  ['98100 12001', [0, 1]],
  ['+91 (98100) 12001', [0, 1]],
  ['09810012001', [0, 1]],
  ['981001-2002', []],
  ['5551234567', []],
  ['123 - 456', [2]],
  ["D'Souza", [3]],
  ['2002 – sita', [2]],
])('a search for %j finds the rows %j, however they write it', (search, found) => {
  const rows = [
    { name: 'Asha', phone: '9810012001' },
    { name: 'Ravi', phone: '+91 98100-12001' },
    { name: '2002 - Sita', phone: '123 - 456' },
    { name: 'Ana D’Souza 555', phone: '1234567' },
  ]
  const texts = searchTexts(
    rows,
    ['name', 'phone'].map((value) => ({ text: value, value })),
    false,
  )
  expect(foundPlaces([0, 1, 2, 3], texts, search)).toEqual(found)
})

test('treats several spaces as one, but finds no text across two columns', () => {
  const names = [{ first: 'Asha  Devi', last: 'Rao' }]
  const both = ['first', 'last'].map((value) => ({ text: value, value }))
  const finds = (text: string) => foundPlaces([0], searchTexts(names, both, false), text).length
  expect(['Asha Devi', 'asha   devi', 'Devi Rao'].map(finds)).toEqual([1, 1, 0])
})
