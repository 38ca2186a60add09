/*
 * Checks the rules for due classes, closing and scores as plain functions. The current time is
 * passed in as a string, so no clock has to be mocked, and most cases override a few fields of a
 * shared task.
 */
import { expect, test } from 'vitest'
import { classOfTask, listOfCaseTask, listOfTicket, mayClose, type ClassedTask } from './due-class'
import { delayOf, getDifference, scoreOf, type Slab } from './slab-score'

const noon = '2027-05-10 12:00:00'
const task: ClassedTask = {
  Status: 'assigned',
  frequency: 'Monthly',
  start_date: '2027-05-10',
  end_time: '18:00:00',
}

// The due second itself is still on time: 18:00:00 gives Today and 18:00:01 gives Delay. The
// seconds of `end_time` do not count, so 17:30:45 is already late at 17:30:01. A finished status
// wins over any date.
test.each<[Partial<ClassedTask>, string, string]>([
  [{}, noon, 'Today Task'],
  [{ frequency: 'Daily', occurance: 'Once' }, '2027-05-10 18:00:00', 'Today Task'],
  [{ frequency: 'Daily', occurance: 'Once' }, '2027-05-10 18:00:01', 'Delay Task'],
  [{ frequency: 'Daily', occurance: 'Multiple' }, '2027-05-10 23:59:00', 'Today Task'],
  [{ end_time: null }, '2027-05-10 23:59:00', 'Today Task'],
  [{ end_time: '17:30:45' }, '2027-05-10 17:30:01', 'Delay Task'],
  [{ Status: 'reassigned', start_date: '2027-05-09' }, noon, 'Delay Task'],
  [{ start_date: '2027-05-11' }, noon, 'Upcoming Task'],
  [{ Status: 'abandoned', start_date: '2027-06-01' }, noon, 'abandoned'],
  [{ Status: 'completed', start_date: '2027-05-01' }, noon, 'completed'],
  [{ frequency: null }, noon, 'Assigned'],
])('classifies a task with %o at %s as %s', (fields, now, expected) => {
  expect(classOfTask({ ...task, ...fields }, now)).toBe(expected)
})

test('treats case tasks and tickets as late from their expected time on', () => {
  // The ids are a string in one entry and a number in the other, and both have to match
  // `dependent_on`.
  const caseTask = {
    checklist_subtasks_id: null,
    dependent_on: 4,
    expected_date: '2027-05-10',
    expected_time: '12:00:00',
    get_dependent_data_list: [
      { checklist_tasks_id: '4', checklist_subtasks_id: null, status: 'completed' },
      { checklist_tasks_id: 4, checklist_subtasks_id: 9, status: 'assigned' },
    ],
  }
  expect(listOfCaseTask(caseTask, '2027-05-10 11:59:59')).toBe('Today')
  expect(listOfCaseTask(caseTask, noon)).toBe('Delay')
  // Without a time the case counts as late even nine days before its date.
  expect(listOfCaseTask({ ...caseTask, expected_time: null }, '2027-05-01 00:00:00')).toBe('Delay')

  expect(mayClose(caseTask)).toBe(false)
  expect(mayClose({ ...caseTask, dependent_on: 5 })).toBe(true)
  expect(mayClose({ ...caseTask, checklist_subtasks_id: 1, dependent_on: 4 })).toBe(true)

  const close = (excepted_close_date: string) => listOfTicket({ excepted_close_date }, noon)
  expect(['2027-05-09 23:00:00', '2027-05-10 23:59:59', '2027-05-11 00:00:00'].map(close)).toEqual([
    'Delay',
    'Today',
    'Upcoming',
  ])
})

const slab = (percentage: number, from: Slab['from'], to: Slab['to']) => ({ percentage, from, to })

// Slabs are tried in order of `to`. A delay of 3 fits both 3 to 5 and 1 to 3, and the latter ends
// first, so 80 wins. An empty `to` sorts as 0 and comes before 4. `with_slab` is null without
// slabs, but undefined if none of them applies.
test.each<[string, Slab[], number | null, object]>([
  ['a slab that contains the delay', [slab(50, 3, 5), slab(80, 1, 3)], 3, { without_slab: 0, with_slab: 80 }],
  ['a slab without an end comes first', [slab(60, 2, 4), slab(0, 1, '')], 3, { with_slab: 0 }],
  ['a slab from 0 never applies', [slab(90, 0, 2)], 1, { with_slab: undefined, slab_flag: true }],
  ['closed early', [slab(110, '-3', '-1')], -2, { without_slab: 100, with_slab: 110 }],
  ['no slabs', [], 1.5, { time_taken_to_close: 1.5, with_slab: null, slab_flag: false }],
  ['no due time', [slab(80, 1, 3)], null, { without_slab: 100, with_slab: undefined }],
])('calculates the score: %s', (_, slabs, days, expected) => {
  expect(scoreOf(slabs, days)).toMatchObject(expected)
})

test('counts work that is due several times a day as late from the next day on', () => {
  const round = { ...task, frequency: 'Daily', occurance: 'Multiple', end_time: '11:00:00' }
  const score = (at: string, fields: object = {}) =>
    scoreOf([], delayOf({ ...round, ...fields }, at)).without_slab
  // Due at 23:59:59 instead of 11:00, so noon is early and midnight is one second late. With
  // `Once` the same noon is an hour late.
  expect(score(noon)).toBe(100)
  expect(score('2027-05-11 00:00:00')).toBe(0)
  expect(score(noon, { occurance: 'Once' })).toBe(0)
  expect(score('2027-05-11 00:00:00', { end_time: null })).toBe(100)
})

test('measures the delay in days, with fractions', () => {
  // From midnight to noon of the next day is 36 hours, which is 1.5 days.
  expect(getDifference('2027-05-09', '00:00:00', noon)).toBe(1.5)
  expect(getDifference('2027-05-09', null, noon)).toBeNull()
})
