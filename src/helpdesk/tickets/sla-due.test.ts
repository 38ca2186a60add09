/*
 * Checks how weekly days off and holidays push back a ticket's two due dates, how empty and zero
 * limits are treated, and which days off count for the signed-in user. The due dates are worked
 * out from one fixed Monday morning, so the results do not depend on the clock. The last test
 * stores a branch in the shared session before each call, because `ownDaysOff` is not given one.
 */
import { expect, test } from 'vitest'
import { dayjs } from '@/kit/values/dates'
import { session } from '@/frame/session/session'
import { ownDaysOff } from './own-days-off'
import { dueDates, slaText, type DaysOff } from './sla-due'

const service = {
  sl_response: 2,
  sl_response_timespan: 'hrs',
  sl_resolution: 1,
  sl_resolution_timespan: 'days',
} as const
/** A Monday. */
const now = dayjs('2026-03-02T10:00:00')
const fullDay = (day_of_the_week: number) => ({
  day_of_the_week,
  day_shift: 'FullDay',
  start_time: null,
  end_time: null,
})
/**
 * From 09:00 to 13:30 is 4.5 hours, but only whole hours count, so one Monday adds 4: a response
 * due at 12:00 moves to 16:00.
 */
const half = { day_of_the_week: 2, day_shift: 'HalfDay', start_time: '09:00:00', end_time: '13:30:00' }
const holiday = (from_date: string, to_date = from_date) => ({ holidays: [{ from_date, to_date }] })

// Holidays under way count in full, with their past days: 1 to 3 March adds three days, so 2 March
// 12:00 becomes 5 March 12:00.
test.each<[string, Partial<DaysOff>, string, string]>([
  ['without days off', {}, '2026-03-02 12:00:00', '2026-03-03 10:00:00'],
  ['Tuesdays off', { weekOffs: [fullDay(3)] }, '2026-03-02 12:00:00', '2026-03-04 10:00:00'],
  ['half Mondays off', { weekOffs: [half] }, '2026-03-02 16:00:00', '2026-03-03 14:00:00'],
  ['a holiday on the due day', holiday('2026-03-03'), '2026-03-02 12:00:00', '2026-03-04 10:00:00'],
  [
    'holidays after the due day',
    holiday('2026-03-04', '2026-03-06'),
    '2026-03-02 12:00:00',
    '2026-03-03 10:00:00',
  ],
  ['holidays under way', holiday('2026-03-01', '2026-03-03'), '2026-03-05 12:00:00', '2026-03-06 10:00:00'],
  [
    'holidays that are over',
    holiday('2026-02-27', '2026-03-01'),
    '2026-03-02 12:00:00',
    '2026-03-03 10:00:00',
  ],
])('moves the due dates of a ticket by the days off: %s', (_, daysOff, response, close) => {
  expect(dueDates(service, { weekOffs: [], holidays: [], ...daysOff }, now)).toEqual({ response, close })
})

test('returns no date without a limit, but treats an empty closing limit as 0 when a ticket is edited', () => {
  const open = { ...service, sl_response: '', sl_resolution: '' } as const
  const daysOff = { weekOffs: [], holidays: [] }
  expect(dueDates(open, daysOff, now)).toEqual({ response: null, close: null })
  expect(dueDates({ ...open, sl_response: 0 }, daysOff, now).response).toBeNull()
  // With the last argument the unit is enough. The empty amount adds no time, so the closing date
  // is `now` itself.
  expect(dueDates(open, daysOff, now, true)).toEqual({ response: null, close: '2026-03-02 10:00:00' })
  expect([86_400, 3661, 0, null].map(slaText)).toEqual(['24:00:00', '01:01:01', '00:00:00', '00:00:00'])
})

test("counts the days off of the user's own branch, or each day once if it has none", () => {
  const holidays = [1, 2].map((branch) => ({
    from_date: '2026-03-04',
    to_date: '2026-03-04',
    branch: [branch],
  }))
  // Branches 1 and 2 share Sunday and branch 3 has Saturday, so branch 4, which has no rows, gets
  // both.
  const weekOffs = [1, 2, 3].map((branch) => ({ ...fullDay(branch === 3 ? 7 : 1), branch_id: [branch] }))
  const counted = (branch: string) => {
    session.store({ BRANCH_ID: branch })
    const own = ownDaysOff(holidays, weekOffs)
    return [own.holidays.length, own.weekOffs.map(({ day_of_the_week }) => day_of_the_week)]
  }
  expect(counted('1')).toEqual([1, [1]])
  expect(counted('3')).toEqual([1, [7]])
  expect(counted('4')[0]).toBe(1)
  expect(new Set(counted('4')[1] as number[])).toEqual(new Set([1, 7]))
})
