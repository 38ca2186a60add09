/*
 * Checks which times missingTimes picks from a plan, with the clock stopped at noon on a Monday.
 * Each case gives a plan, the rows that a person has had and the expected times. The plan passes
 * through timesOf, with Sundays off, and its added dates are found by comparison with a former
 * plan that has only 2027-03-05.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { addedDates, missingTimes, timesOf, type Had } from './missing-times'
import type { StoredPlan } from './plan'

// A Monday.
beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'], now: new Date('2027-03-01T12:00:00') }))
afterEach(() => void vi.useRealTimers())

const hours = { start_time: ['09:00'], end_time: ['11:00'] }
/**
 * At 24 times a day, the last days alone hold more than 60 times. The limit in timesOf has to grow
 * with the times per day, or the list would end before today.
 */
const everyHour = Array.from({ length: 24 }, (_, hour) => `${String(hour).padStart(2, '0')}:00`)
const daily: Partial<StoredPlan> = { frequency: 'Daily', occurance: 'Once' }
/**
 * Days 2 and 5 are Monday and Thursday: 2027-03-01, 03-04, 03-08, 03-11. Today's work ended at
 * 11:00 and is over.
 */
const weekly: Partial<StoredPlan> = { ...hours, frequency: 'Weekly', day_of_the_week: [2, 5] }
const dated = (...start_date: string[]): Partial<StoredPlan> => ({
  frequency: 'Custom Date',
  start_date,
  start_time: start_date.map(() => '14:00'),
  end_time: start_date.map(() => '15:00'),
})
const had = (start_date: string, status = 'assigned', switch_task_flags: number | null = null): Had => ({
  frequency: 'Weekly',
  start_date,
  start_time: '09:00:00',
  end_time: '11:00:00',
  status,
  switch_task_flags,
})

test.each<[string, Partial<StoredPlan>, Had[], string[]]>([
  ['begins today while there is time', { ...daily, ...hours, end_time: ['12:30'] }, [], ['2027-03-01 09:00']],
  ['begins later if the time is over', { ...daily, ...hours }, [], ['2027-03-02 09:00']],
  [
    'begins at the next of several times',
    { frequency: 'Daily', occurance: 'Multiple', start_time: ['08:00', '12:30', '16:00'] },
    [],
    ['2027-03-01 12:30'],
  ],
  [
    'finds the next time of a plan for every hour',
    { frequency: 'Daily', occurance: 'Multiple', start_time: everyHour },
    [],
    ['2027-03-01 12:00'],
  ],
  [
    'reads a daily plan without a choice as several times a day',
    { frequency: 'Daily', start_time: ['08:00', '12:30'] },
    [],
    ['2027-03-01 12:30'],
  ],
  ['begins with work that days off have moved to today', dated('2027-02-28'), [], ['2027-03-01 14:00']],
  [
    'leaves out what the person has done, or is doing for a colleague',
    weekly,
    [had('2027-03-04', 'completed'), had('2027-03-08', 'reassigned', 1)],
    ['2027-03-11 09:00'],
  ],
  ['leaves out a day whose time has changed', dated('2027-03-10'), [had('2027-03-10', 'completed')], []],
  ['gives abandoned work back', dated('2027-03-10'), [had('2027-03-10', 'abandoned')], ['2027-03-10 14:00']],
  ['adds nothing to open work', weekly, [had('2027-03-08')], []],
  [
    'adds the next time of a new frequency to later work',
    { ...daily, ...hours },
    [had('2027-03-08')],
    ['2027-03-02 09:00'],
  ],
  [
    'adds only new dates to open work, even if its own date has been removed',
    dated('2027-03-05', '2027-03-27', '2027-04-02'),
    [had('2027-03-30')],
    ['2027-03-27 14:00'],
  ],
])('%s', (_, plan, rows, expected) => {
  // Weekday 1 is Sunday, so work planned for 2027-02-28 moves to today, 2027-03-01.
  const sundays = { dates: new Set<string>(), weekdays: new Set([1]) }
  // In the last case, 03-27 and 04-02 are added. Open work on 03-30 rules out 04-02, and 03-05 is
  // not new, which leaves 03-27.
  const added = addedDates(plan, dated('2027-03-05'))
  const missing = missingTimes(timesOf(plan, sundays), rows, added)
  expect(missing.map(({ start_date, start_time }) => `${start_date} ${start_time!.slice(0, 5)}`)).toEqual(
    expected,
  )
})
