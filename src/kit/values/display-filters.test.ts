/*
 * Runs each display filter on single values, including missing and unreadable ones, and then
 * checks separately how a time with a time zone is shown.
 */
import { expect, test } from 'vitest'
import {
  capitalize,
  dashIfNull,
  formatCardView,
  formatDate,
  formatTimeStamp,
  numberWithCommas,
  timestamp_to_date,
} from './display-filters'

// `timestamp_to_date` ignores the "Z" and keeps the written day, so its row holds in every time
// zone. In 1234.5678 the comma before 678 comes from counting digits in threes from the end, on
// both sides of the point.
test.each([
  [formatDate, '2024-03-05', '05-03-2024'],
  [formatDate, '2024-03-05T23:30:00', '05-03-2024'],
  [formatDate, '05-03-2024', ''],
  [formatDate, null, ''],
  [timestamp_to_date, '2024-03-05T10:00:00', '05-03-2024'],
  [timestamp_to_date, '2024-03-05', '05-03-2024'],
  [timestamp_to_date, '2024-03-05T23:30:00Z', '05-03-2024'],
  [timestamp_to_date, '2024-02-30', ''],
  [timestamp_to_date, 'soon', ''],
  [formatTimeStamp, '2024-03-05T14:07:00', '05-03-2024 02:07 PM'],
  [formatTimeStamp, undefined, ''],
  [formatCardView, '2024-03-05T14:07:00.123', '05 Mar 2024'],
  [numberWithCommas, 999, '999'],
  [numberWithCommas, 1000, '1,000'],
  [numberWithCommas, -1234, '-1,234'],
  [numberWithCommas, 1234.5678, '1,234.5,678'],
  [numberWithCommas, null, ''],
  [capitalize, 'edit', 'Edit'],
  [capitalize, null, ''],
  [dashIfNull, null, '-'],
  [dashIfNull, undefined, '-'],
  [dashIfNull, '', ''],
  [dashIfNull, 0, 0],
])('%o shows %j as %j', (filter, value, shown) => {
  expect((filter as (value: unknown) => unknown)(value)).toBe(shown)
})

test('shows a time with a time zone as the local date', () => {
  // Local midnight keeps the expected day independent of the device's zone. East of UTC, its ISO
  // text names 4 March, so reading the written day would fail here.
  const midnight = new Date(2024, 2, 5)
  expect(formatDate(midnight.toISOString())).toBe('05-03-2024')
})
