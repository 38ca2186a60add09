/*
 * Runs the succession functions on plain data, with no server or clock, and checks which
 * occurrence follows a closed one and which ones an overdue one has missed. Small builders make
 * the closed work, the plan and the days off, and two tables combine them into named rows. Work
 * and plan are separate arguments, so a row can describe work whose plan has been changed since. A
 * test between the tables feeds one result back in as the next closed occurrence, which shows
 * whether the chain ends.
 */
import { expect, test } from 'vitest'
import type { StoredPlan } from '../plan'
import { missedSince } from './fast-forward'
import { nextOccurrence } from './next-occurrence'
import type { DueItem } from './steps'

/**
 * Both lists are empty by default, so `daysOff()` leaves planned dates where they are. Dates have
 * the stored form "YYYY-MM-DD".
 */
const daysOff = (dates: string[] = [], weekdays: number[] = []) => ({
  dates: new Set(dates),
  weekdays: new Set(weekdays),
})
/**
 * Sunday and Saturday, numbered like the days of a weekly plan. In the first row below, 15 June
 * 2024 is a Saturday, so the work moves to Monday the 17th.
 */
const weekend = [1, 7]

/**
 * `more` is spread last so that a row can replace the default times. Without an
 * `actual_start_date`, the steps count from `start_date`, as for work that days off haven't moved.
 */
const item = (frequency: DueItem['frequency'], start_date: string, more: Partial<DueItem> = {}): DueItem => ({
  frequency,
  start_date,
  start_time: '09:00:00',
  end_time: '10:00:00',
  ...more,
})
/**
 * One start and one end for all days of a plan. They lack seconds, while the results are expected
 * as "09:00:00", so the rows also cover the conversion.
 */
const times = { start_time: ['09:00'], end_time: ['10:00'] }
/**
 * 13:00 is listed in two notations and has to count once, which leaves 09:00, 13:00 and 17:00. If
 * both stayed, closing the work at 13:00 would lead to 13:00 again instead of 17:00.
 */
const slots = { start_time: ['09:00', '13:00:00', '13:00', '17:00:00'] }
/**
 * Fixed dates are matched with their times by index, so each date gets its own entry in both time
 * lists. The dates keep the order in which they are passed.
 */
const dated = (...start_date: string[]): Partial<StoredPlan> => ({
  start_date,
  start_time: start_date.map(() => '09:00:00'),
  end_time: start_date.map(() => '10:00:00'),
})

// Each row holds a label, the closed work, its plan, the days off and the expected fields, or null
// at the end of a plan. A plan without a frequency counts as unchanged. Example of a removed day:
// 31 January 2027 is not in [29, 30], so the search starts on the day after it. February has 28
// days, so both days fall on 1 March. Day 30 is expected because day 29 would lead to the same 1
// March once more.
test.each<[string, DueItem, Partial<StoredPlan>, ReturnType<typeof daysOff>, object | null]>([
  [
    'weekly, but monthly from now on',
    item('Weekly', '2024-06-05', { day_of_the_week: 4 }),
    { ...times, frequency: 'Monthly', day_of_the_week: [4], day_of_the_month: [3, 15] },
    daysOff([], weekend),
    { frequency: 'Monthly', start_date: '2024-06-17', day_of_the_month: 15, actual_monthyear: '2024-06' },
  ],
  [
    'once a day, but on fixed dates from now on',
    item('Daily', '2024-06-05', { occurance: 'Once' }),
    { ...dated('2024-06-01', '2024-06-20'), frequency: 'Custom Date' },
    daysOff(),
    { frequency: 'Custom Date', start_date: '2024-06-20', end_date: '2024-06-20', end_time: '10:00:00' },
  ],
  [
    'once a day, but quarterly from the same day on',
    item('Daily', '2024-06-05', { occurance: 'Once' }),
    { ...dated('2024-06-05'), frequency: 'Quarterly' },
    daysOff(),
    { frequency: 'Quarterly', start_date: '2024-09-05', start_time: '09:00:00' },
  ],
  [
    'once a day, but several times from now on',
    item('Daily', '2024-06-05', { occurance: 'Once' }),
    { ...slots, frequency: 'Daily', occurance: 'Multiple' },
    daysOff(),
    { start_date: '2024-06-06', start_time: '09:00:00', end_time: '09:00:00', occurance: 'Multiple' },
  ],
  [
    'monthly, on a day removed from the plan',
    item('Monthly', '2024-06-25', { day_of_the_month: 25, actual_monthyear: '2024-06' }),
    { ...times, day_of_the_month: [10, 20] },
    daysOff(),
    { start_date: '2024-07-10', day_of_the_month: 10, actual_monthyear: '2024-07' },
  ],
  [
    'monthly, moved to a day that the next month lacks',
    item('Monthly', '2027-01-31', { day_of_the_month: 31, actual_monthyear: '2027-01' }),
    { ...times, day_of_the_month: [29, 30] },
    daysOff([], weekend),
    { start_date: '2027-03-01', day_of_the_month: 30, actual_monthyear: '2027-02' },
  ],
  [
    'monthly, moved to the last and the first day',
    item('Monthly', '2027-04-20', { day_of_the_month: 20, actual_monthyear: '2027-04' }),
    { ...times, day_of_the_month: [1, 31] },
    daysOff(),
    { start_date: '2027-05-01', day_of_the_month: 1, actual_monthyear: '2027-05' },
  ],
  [
    'on a date that was replaced',
    item('Annual', '2024-06-25', { actual_start_date: '2024-06-25' }),
    dated('2024-03-01', '2024-09-01'),
    daysOff(),
    { start_date: '2024-09-01', end_date: '2024-09-01' },
  ],
  [
    'on a date that was replaced by an earlier one',
    item('Annual', '2024-06-25'),
    dated('2024-03-01'),
    daysOff(),
    null,
  ],
  [
    'several times a day, at a time removed from the plan',
    item('Daily', '2024-06-03', { occurance: 'Multiple', start_time: '15:00:00' }),
    slots,
    daysOff(),
    { start_date: '2024-06-03', start_time: '17:00:00' },
  ],
  [
    'daily, over a weekend and a holiday',
    item('Daily', '2024-06-07', { occurance: 'Once' }),
    times,
    daysOff(['2024-06-10'], weekend),
    { start_date: '2024-06-11', start_time: '09:00:00', end_time: '10:00:00', occurance: 'Once' },
  ],
  [
    'several times a day, the same day',
    item('Daily', '2024-06-03', { occurance: 'Multiple', start_time: '13:00:00' }),
    slots,
    daysOff(),
    { start_date: '2024-06-03', start_time: '17:00:00', end_time: '17:00:00' },
  ],
  [
    'several times a day, after the last time',
    item('Daily', '2024-06-03', { occurance: 'Multiple', start_time: '17:00:00' }),
    slots,
    daysOff(),
    { start_date: '2024-06-04', start_time: '09:00:00' },
  ],
  [
    'daily, from a plan saved without a choice',
    item('Daily', '2024-06-03', { occurance: null, start_time: '13:00:00' }),
    { ...slots, frequency: 'Daily', occurance: null },
    daysOff(),
    { start_date: '2024-06-03', start_time: '17:00:00', occurance: 'Multiple' },
  ],
  [
    'weekly, counted from the date before a holiday moved it',
    item('Weekly', '2024-06-11', { day_of_the_week: 2, actual_start_date: '2024-06-10' }),
    { ...times, day_of_the_week: [2, 2, 4, 6] },
    daysOff(),
    { start_date: '2024-06-12', day_of_the_week: 4, actual_start_date: '2024-06-12' },
  ],
  [
    'weekly, on days chosen in another order',
    item('Weekly', '2024-06-10', { day_of_the_week: 2 }),
    { ...times, day_of_the_week: [2, 6, 4] },
    daysOff(),
    { start_date: '2024-06-12', day_of_the_week: 4 },
  ],
  [
    'weekly on one day',
    item('Weekly', '2024-06-05', { day_of_the_week: 4 }),
    { ...times, day_of_the_week: [4] },
    daysOff(),
    { start_date: '2024-06-12' },
  ],
  [
    'monthly, on a day that the next month lacks',
    item('Monthly', '2024-01-31', { day_of_the_month: 31 }),
    { ...times, day_of_the_month: [31] },
    daysOff(),
    { start_date: '2024-03-01', actual_monthyear: '2024-02' },
  ],
  [
    'monthly, after a month without that day',
    item('Monthly', '2024-03-01', { day_of_the_month: 31, actual_monthyear: '2024-02' }),
    { ...times, day_of_the_month: [31] },
    daysOff(),
    { start_date: '2024-03-31', actual_monthyear: '2024-03' },
  ],
  [
    'monthly, into the next year',
    item('Monthly', '2024-12-25', { day_of_the_month: 25, actual_monthyear: '2024-12' }),
    { ...times, day_of_the_month: [10, 25] },
    daysOff(),
    { start_date: '2025-01-10', actual_monthyear: '2025-01' },
  ],
  [
    'quarterly, even on a day off',
    item('Quarterly', '2024-11-30'),
    {},
    daysOff(['2025-02-28']),
    { start_date: '2025-02-28', end_date: '2025-02-28', actual_start_date: '2025-02-28' },
  ],
  [
    'on chosen dates, past a holiday',
    item('Custom Date', '2024-03-15'),
    dated('2024-03-01', '2024-03-15', '2024-04-01'),
    daysOff(['2024-04-01']),
    { start_date: '2024-04-02', end_date: '2024-04-01', actual_start_date: '2024-04-01' },
  ],
  ['after the last date', item('Annual', '2024-04-01'), dated('2024-03-01', '2024-04-01'), daysOff(), null],
  ['without a plan', item(null, '2024-04-01'), times, daysOff(), null],
  ['without days', item('Weekly', '2024-04-01'), times, daysOff(), null],
])('finds the next occurrence: %s', (_, closed, plan, off, expected) => {
  const next = nextOccurrence(closed, plan, off)
  // Compares just the fields that a row lists. Null needs its own branch because `toMatchObject`
  // accepts only objects.
  if (expected) expect(next).toMatchObject(expected)
  else expect(next).toBeNull()
})

test('never repeats a date that is listed twice or that days off move onto an earlier one', () => {
  // The second 10 March is dropped as a repetition, which leaves 10 March followed by 1 March.
  const plan = dated('2024-03-10', '2024-03-10', '2024-03-01')
  // Makes 1 to 9 March days off, so the planned 1 March moves to the 10th, the date of the entry
  // before it.
  const off = daysOff(Array.from({ length: 9 }, (_, index) => `2024-03-0${index + 1}`))
  const first = nextOccurrence(item('Custom Date', '2024-03-10'), plan, off)
  // `start_date` equals that of the closed work. Only `actual_start_date` shows that this is the
  // second entry.
  expect(first).toMatchObject({ start_date: '2024-03-10', actual_start_date: '2024-03-01' })
  // The result has no frequency, so `item` supplies it, and `first` replaces the empty date. The
  // lookup by `start_date` finds 10 March again and leads to the same 1 March entry. Date, planned
  // date and time all match the closed work, so the plan ends here.
  expect(nextOccurrence({ ...item('Custom Date', ''), ...first }, plan, off)).toBeNull()
})

type Off = ReturnType<typeof daysOff>
// After the plan come the last day of the range, the days off, the dates expected as missed and
// the date still open. In the weekly row, Thursday 14 March is a day off and moves to the 15th,
// past the end of the range, so it stays open instead of being closed. In the quarterly row, each
// date is counted from the one before: 31 August, 30 November, 29 February, 29 May.
test.each<[string, DueItem, Partial<StoredPlan>, string, Off, string[], string | undefined]>([
  [
    'daily, but weekly from now on',
    item('Daily', '2024-03-04', { occurance: 'Once' }),
    { ...times, frequency: 'Weekly', day_of_the_week: [2] },
    '2024-03-08',
    daysOff(),
    [],
    '2024-03-11',
  ],
  [
    'daily',
    item('Daily', '2024-03-04', { occurance: 'Once' }),
    times,
    '2024-03-08',
    daysOff(['2024-03-06'], weekend),
    ['2024-03-05', '2024-03-07', '2024-03-08'],
    '2024-03-11',
  ],
  [
    'several times a day',
    item('Daily', '2024-03-04', { occurance: 'Multiple', start_time: '13:00:00' }),
    slots,
    '2024-03-05',
    daysOff(),
    ['2024-03-04', '2024-03-05', '2024-03-05', '2024-03-05'],
    '2024-03-06',
  ],
  [
    'weekly, with the last one moved out of the range',
    item('Weekly', '2024-03-04', { day_of_the_week: 2 }),
    { ...times, day_of_the_week: [2, 5] },
    '2024-03-14',
    daysOff(['2024-03-14']),
    ['2024-03-07', '2024-03-11'],
    '2024-03-15',
  ],
  [
    'monthly',
    item('Monthly', '2024-01-25', { day_of_the_month: 25, actual_monthyear: '2024-01' }),
    { ...times, day_of_the_month: [10, 25] },
    '2024-03-12',
    daysOff(),
    ['2024-02-10', '2024-02-25', '2024-03-10'],
    '2024-03-25',
  ],
  [
    'monthly, on a day removed from the plan',
    item('Monthly', '2024-01-25', { day_of_the_month: 25, actual_monthyear: '2024-01' }),
    { ...times, day_of_the_month: [10, 20] },
    '2024-02-15',
    daysOff(),
    ['2024-02-10'],
    '2024-02-20',
  ],
  [
    'on chosen dates',
    item('Custom Date', '2024-01-15'),
    dated('2024-01-15', '2024-02-20', '2024-04-10'),
    '2024-03-31',
    daysOff(),
    ['2024-02-20'],
    '2024-04-10',
  ],
  [
    'on chosen dates, all of them',
    item('Custom Date', '2024-01-15'),
    dated('2024-01-15', '2024-02-20', '2024-04-10'),
    '2024-04-30',
    daysOff(),
    ['2024-02-20', '2024-04-10'],
    undefined,
  ],
  [
    'quarterly',
    item('Quarterly', '2023-08-31', { actual_start_date: '2023-08-31' }),
    {},
    '2024-03-01',
    daysOff(),
    ['2023-11-30', '2024-02-29'],
    '2024-05-29',
  ],
])('finds the missed occurrences: %s', (_, overdue, plan, to, off, closed, open) => {
  // The range starts on the day of the overdue work, which itself must not appear among the
  // missed. Later times on that day do count, such as 17:00 after 13:00. The result is null only
  // for work without a known frequency, and each row has one.
  const missed = missedSince(overdue, plan, { from: overdue.start_date, to }, off)!
  // Compares order and number too: 5 March is expected three times, once for each time of day.
  expect(missed.closed.map(({ start_date }) => start_date)).toEqual(closed)
  // `?.` turns a missing open occurrence into undefined, which is why the table has undefined
  // there and not null.
  expect(missed.open?.start_date).toBe(open)
})
