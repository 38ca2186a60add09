/*
 * Calculates escalations on one small reporting line, shared by both tests, and compares who is
 * notified and when.
 */
import { expect, test } from 'vitest'
import { escalationsOf, reportingLine } from './escalation-rows'

/**
 * Ids are looked up as text, so the number 3 and the text '3' find the same person. Person 9
 * reports to themselves.
 */
const line = reportingLine([
  { id: 1, reporting_to_id: 2 },
  { id: 2, reporting_to_id: '3' },
  { id: 3, reporting_to_id: 4 },
  { id: 4, reporting_to_id: null },
  { id: 9, reporting_to_id: 9 },
])
const levels = [
  { mins_hrs: 'Minutes', trigger_mins: 30 },
  { mins_hrs: 'Hours', trigger_mins: '2' },
  { mins_hrs: 'Day', trigger_mins: 1 },
]
const base = { date: '2027-03-10', time: '17:45' }

test('each level counts from the same time and goes one step up the reporting line', () => {
  expect(escalationsOf(1, { levels, exempt: null }, line, base)).toEqual([
    { reporting_id: 2, esclation_date: '2027-03-10', esclation_time: '18:15:00' },
    { reporting_id: '3', esclation_date: '2027-03-10', esclation_time: '19:45:00' },
    { reporting_id: 4, esclation_date: '2027-03-11', esclation_time: '17:45' },
  ])
  // 22:00 plus 420 minutes is 29:00, so the date moves on by one day.
  const overnight = [{ mins_hrs: 'Minutes', trigger_mins: 420 }]
  expect(escalationsOf(1, { levels: overnight, exempt: [] }, line, { ...base, time: '22:00' })).toEqual([
    { reporting_id: 2, esclation_date: '2027-03-11', esclation_time: '05:00:00' },
  ])
})

test('levels end with the reporting line, and the work of exempt people does not escalate', () => {
  const count = (person: number, exempt: (number | string)[] = []) =>
    escalationsOf(person, { levels, exempt }, line, base).length
  // Person 3 gets one level because 4 has no superior, 9 leads straight back to 9, and 77 is not
  // in the line.
  expect([count(3), count(4), count(9), count(77), count(1, ['1'])]).toEqual([1, 0, 0, 0, 0])
})
