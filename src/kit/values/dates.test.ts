import { expect, test } from 'vitest'
import { parsePickerDate, storedDate, timeOfText } from './dates'

test.each([
  ['2024-03-05T10:00:00', '05-03-2024'],
  ['2024-03-05', '05-03-2024'],
  ['2024-3-5', '05-03-2024'],
  ['2024-03-05 23:59:59.999999', '05-03-2024'],
  ['2023-02-29', null],
  ['05-03-2024', null],
  ['', null],
  [null, null],
])('a date field shows %j as %j', (stored, shown) => {
  expect(parsePickerDate(stored)).toBe(shown)
})

test.each([
  ['05-03-2024', '2024-03-05'],
  [' 05-03-2024 ', '2024-03-05'],
  ['31-02-2024', null],
  ['5-3-24', null],
  ['2024-03-05', null],
  ['', null],
  [null, null],
])('the text %j is stored as %j', (typed, stored) => {
  expect(storedDate(typed)).toBe(stored)
})

test.each([
  ['8', '08:00'],
  ['830', '08:30'],
  ['0830', '08:30'],
  ['23.59', '23:59'],
  ['08:30:15', '08:30'],
  ['24', null],
  ['8:60', null],
  ['8:3', null],
  ['', null],
  [null, null],
])('the text %j names the time %j', (text, time) => {
  expect(timeOfText(text)).toBe(time)
})
