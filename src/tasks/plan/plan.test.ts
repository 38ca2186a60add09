/*
 * Checks saved plans in three ways: loaded into a draft and turned back into fields, split into
 * slots, and advanced to the next due day. The tests share the sample plans below, so they vary
 * them by spreading into new objects or clone them before loading. The samples keep dates, times
 * and month days in ascending order, because planFields sorts these and an unsorted sample would
 * fail the comparison with its own saved fields.
 */
import { expect, test } from 'vitest'
import { daysOffOf } from './days-off'
import type { StoredPlan } from './plan'
import { blankPlan, isComplete, loadPlan, planFields } from './plan-draft'
import { slotsOf } from './slots'
import { firstAfter } from './succession/changed-plan'

const drafted = (stored: Partial<StoredPlan>) => {
  const draft = blankPlan()
  loadPlan(draft, stored)
  return draft
}

const once: Partial<StoredPlan> = {
  frequency: 'Daily',
  occurance: 'Once',
  start_time: ['09:00'],
  end_time: ['11:00'],
}
const thrice: Partial<StoredPlan> = {
  frequency: 'Daily',
  occurance: 'Multiple',
  start_time: ['08:00', '12:00', '16:00'],
}
const weekly: Partial<StoredPlan> = {
  frequency: 'Weekly',
  start_time: ['09:00'],
  end_time: ['17:45'],
  day_of_the_week: [2, 5],
}
const monthly: Partial<StoredPlan> = {
  frequency: 'Monthly',
  start_time: ['09:00'],
  end_time: ['10:00'],
  day_of_the_month: [5, 20],
}
/**
 * One array serves as start and end dates, since planFields saves the start dates again as end
 * dates. Other end dates would not survive the round trip.
 */
const dates = ['2027-01-10', '2027-03-01']
const custom: Partial<StoredPlan> = {
  frequency: 'Custom Date',
  start_time: ['09:00', '10:00'],
  end_time: ['09:30', '10:30'],
  start_date: dates,
  end_date: dates,
}

test.each([once, thrice, weekly, monthly, custom])('saves a $frequency plan as it was loaded', (stored) => {
  const draft = drafted(structuredClone(stored))
  expect(planFields(draft)).toEqual(stored)
  expect(isComplete(draft)).toBe(true)
})

test('finds gaps in a plan, and returns null while no frequency is chosen', () => {
  // The custom plan has two dates but one end time, so its second row has no end. The quarterly
  // plan gets no rows at all, which counts as incomplete although there is no row with a gap.
  const gaps: Partial<StoredPlan>[] = [
    { ...once, end_time: [] },
    { ...thrice, start_time: ['08:00', ''] },
    { ...weekly, day_of_the_week: [] },
    { ...custom, start_date: dates, end_time: ['09:30'] },
    { frequency: 'Quarterly', start_time: [] },
  ]
  expect(gaps.map((gap) => isComplete(drafted(gap)))).toEqual(gaps.map(() => false))
  expect(isComplete(blankPlan())).toBeNull()
  expect(isComplete({ ...blankPlan(), kind: 'Daily' })).toBeNull()
})

test('keeps what was entered for other frequencies, and sorts days and times', () => {
  const draft = drafted(structuredClone(custom))
  draft.kind = 'Monthly'
  draft.monthly = { start: '09:00', end: '10:00', days: [20, 5] }
  expect(planFields(draft)).toMatchObject({ day_of_the_month: [5, 20] })
  draft.kind = 'Custom Date'
  expect(planFields(draft)).toEqual(custom)
  // A row moves as a whole. The February date takes 11:00 with it, so the start times end up as
  // 09:00, 11:00, 10:00.
  draft.rows['Custom Date'].push({ date: '2027-02-01', start: '11:00', end: '11:30' })
  expect(planFields(draft)).toMatchObject({
    start_date: ['2027-01-10', '2027-02-01', '2027-03-01'],
    start_time: ['09:00', '11:00', '10:00'],
    end_time: ['09:30', '11:30', '10:30'],
  })
  // An empty time is compared as the word "never", which sorts after digits, and is saved as an
  // empty text.
  const late = drafted({ ...thrice, start_time: ['16:00', '', '08:00'] })
  expect(planFields(late)).toMatchObject({ start_time: ['08:00', '16:00', ''] })
})

test('creates a slot for each time of a plan', () => {
  expect(slotsOf(once)).toEqual([{ start_time: '09:00', end_time: '11:00' }])
  expect(slotsOf(thrice)).toEqual([{ start_time: '08:00' }, { start_time: '12:00' }, { start_time: '16:00' }])
  expect(slotsOf(weekly).map((slot) => slot.day_of_the_week)).toEqual([2, 5])
  expect(slotsOf(custom)[1]).toEqual({
    start_date: '2027-03-01',
    end_date: '2027-03-01',
    start_time: '10:00',
    end_time: '10:30',
  })
})

test('starts a plan on its next due day, after any days off', () => {
  // The holiday on Monday the 11th belongs to branch 8, so it must not delay the plans of branch
  // 7.
  const daysOff = daysOffOf(
    '7',
    [
      { from_date: '2027-01-14', to_date: '2027-01-15', branch: [7] },
      { from_date: '2027-01-11', to_date: '2027-01-11', branch: [8] },
    ],
    [{ branch_id: null, day_of_the_week: 1 }],
  )
  const firstDay = (after: string, plan: Partial<StoredPlan>) => firstAfter(after, plan, daysOff)?.start_date
  // A Sunday.
  expect([once, weekly, monthly, custom].map((plan) => firstDay('2027-01-10', plan))).toEqual([
    '2027-01-11',
    '2027-01-11',
    '2027-01-20',
    // The first date of this plan has passed.
    '2027-03-01',
  ])
  // Thursday and Friday are holidays, and Sunday is off.
  expect(firstDay('2027-01-11', weekly)).toBe('2027-01-16')
  // The day after this Saturday is a Sunday, so the daily plan moves on to Monday.
  expect(firstDay('2027-01-16', once)).toBe('2027-01-18')
})
