/*
 * Pins down how dates and times pass between stored values, date fields and typed text. The
 * readers of stored values take year-first text, those of typed text day-first text, and both give
 * null for a day that is not on the calendar. Text for display is the exception, because it falls
 * back to what was stored.
 */
import { expect, test } from 'vitest'
import {
  dayOfYear,
  finishedDate,
  latestOf,
  parsePickerDate,
  shownText,
  shownTime,
  storedDate,
  timeOfText,
} from './dates'

// `new Date` rolls 29 February 2023 over to 1 March, so the month no longer matches and the result
// is null.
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

// A month may be any beginning of its English name with at least three letters, so "Sept" is found
// but "Janvier" is not. "31-Feb-2027" becomes "31-2-2027" and then fails the strict parsing.
test.each([
  ['03-Jan-2027', '2027-01-03'],
  ['3rd January 2027', '2027-01-03'],
  ['21 Sept. 26', '2026-09-21'],
  ['January 3, 2027', '2027-01-03'],
  ['31/12/26', '2026-12-31'],
  ['31-Feb-2027', null],
  ['3 Janvier 2027', null],
  ['January 2027', null],
])('reads %j as the date %j', (typed, stored) => {
  expect(finishedDate(typed)).toBe(stored)
})

// In "830" the hour takes one digit, because 83 is not an hour. `\d` matches ASCII digits only, so
// other digits give null.
test.each([
  ['8', '08:00'],
  ['830', '08:30'],
  ['0830', '08:30'],
  ['23.59', '23:59'],
  ['08:30:15', '08:30'],
  ['24', null],
  ['8:60', null],
  ['8:3', null],
  ['-8', null],
  ['1e1', null],
  ['२४', null],
  ['８', null],
  ['', null],
  [null, null],
])('reads %j as the time %j', (text, time) => {
  expect(timeOfText(text)).toBe(time)
})

// "2026-02-30" has the form of a date but cannot be read, so the empty result gives way to the
// stored text.
test.each([
  ['2026-12-23', '23-12-2026'],
  ['2026-12-23 14:05:59', '23-12-2026 14:05'],
  ['2026-12-23T14:05:59.000000', '23-12-2026 14:05'],
  ['2026-02-30', '2026-02-30'],
  ['2026-12-23 to 24', '2026-12-23 to 24'],
  ['02:30:45', '02:30:45'],
  ['', ''],
])('shows the stored text %j as %j', (stored, shown) => {
  expect(shownText(stored)).toBe(shown)
})

test('shows times in 24 hours, and finds the latest of several days', () => {
  expect(['14:05:59', '2026-12-23 09:00:00', null, 'x'].map(shownTime)).toEqual(['14:05', '09:00', '', ''])
  // Days are cut to "YYYY-MM-DD" before sorting, so their order as text is their order in time.
  expect(latestOf('2026-12-23', null, '2026-12-24 10:00:00', '')).toBe('2026-12-24')
  expect(latestOf(null)).toBeUndefined()
})

// "510" is null because digits without a separator must be exactly four.
test.each([
  ['5/3', '05-03'],
  ['2902', '29-02'],
  ['31-04', null],
  ['510', null],
])('reads the day and month "%s" as %s', (typed, day) => {
  expect(dayOfYear(typed)).toBe(day)
})
