/*
 * Checks the arithmetic on times in seconds, in both directions, and how sums past midnight and
 * stored durations are shown.
 */
import { expect, test } from 'vitest'
import { addTimes, secsToTime, durationText, timeToSecs } from './time-of-day'

test('reads times with or without seconds, and shows durations of more than 24 hours', () => {
  expect(['09:30', '09:30:15', '', '7'].map(timeToSecs)).toEqual([34_200, 34_215, 0, 25_200])
  expect([3600, 90_000, 61].map(secsToTime)).toEqual(['1:00:00', '25:00:00', '0:01:01'])
})

// 23:30:00 is 84,600 seconds; 2,700 more make 87,300, which is one day of 86,400 plus 900 seconds,
// hence 00:15:00.
test.each([
  ['23:30:00', '0:45:00', '00:15:00', 1],
  ['17:45', '0:30:00', '18:15:00', 0],
  ['22:00', '7:00:00', '05:00:00', 1],
  ['10:00', '48:00:00', '10:00:00', 2],
])('%s plus %s is %s, %i days later', (time, duration, sum, days) => {
  expect(addTimes(time, duration)).toEqual({ time: sum, days })
})

test.each([
  ['48:00:00', '48 hours'],
  ['01:30:00', '1 hour 30 minutes'],
  ['00:01', '1 minute'],
  [null, ''],
])('shows the duration %s as "%s"', (stored, read) => {
  expect(durationText(stored)).toBe(read)
})
