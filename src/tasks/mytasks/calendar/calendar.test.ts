/*
 * Checks the calendar's calculations and the due colours of cards without a screen, against a
 * fixed moment instead of the real clock. Small factories build the items, which get their span
 * from placeItems and their state and visible days from eventsOn, before fitEvents shares out the
 * lines. The last tests cover the days of a period and the step from one period to the next.
 */
import { expect, test } from 'vitest'
import { dueColor } from '../cards/card-kinds'
import type { TaskItem } from '../items/task-item'
import type { CaseItem, TicketItem } from '../items/work-lists'
import { eventsOn, fitEvents, placeItems, stateOf, type CalendarItem } from './events'
import { moved, weeksOf, type PeriodType } from './period'

/**
 * A Wednesday at noon, so the same day has both past and coming moments.
 */
const now = '2027-05-12 12:00:00'

const task = (fields: Partial<TaskItem>) =>
  ({
    id: 1,
    project_flag: 'CHCK',
    project_type: 'NonCaseBased',
    Status: 'assigned',
    frequency: 'Monthly',
    task_name: 'Sweep',
    checklist_name: 'Yard',
    start_date: '2027-05-12',
    ...fields,
  }) as TaskItem
const ticket = (assigned_date: string | null, excepted_close_date: string | null) =>
  ({ id: 2, project_flag: 'TKT', tkt_id: 'TKT-2', assigned_date, excepted_close_date }) as TicketItem
const caseTask = (fields: Partial<CaseItem>) =>
  ({
    id: 3,
    project_flag: 'CHCK',
    project_type: 'CaseBased',
    status: 'assigned',
    checklist_name: 'Handover',
    case_particulars_name: 'Lift 3',
    task_name: 'Keys',
    case_initial_date: '2027-05-10',
    ...fields,
  }) as CaseItem

/**
 * Monday 10 May to Friday 14 May. Events outside these five days are dropped or cut.
 */
const week = weeksOf('week', '2027-05-12', [1, 2, 3, 4, 5])[0]!
const drawn = (...items: CalendarItem[]) =>
  eventsOn(placeItems(items), week, now).map(({ name, start, end }) => [name, start, end])

// A finished status wins over any date, while "reassigned" is still judged by its date. The two
// tickets due one second before and after noon show that the time counts, not just the day.
test.each<[string, CalendarItem, string]>([
  ['an abandoned task to come', task({ Status: 'abandoned', start_date: '2027-06-01' }), 'abandoned'],
  ['a completed task without a plan', task({ Status: 'completed', frequency: null }), 'completed'],
  ['a reassigned task of yesterday', task({ Status: 'reassigned', start_date: '2027-05-11' }), 'Delay'],
  ['an open task without a plan', task({ frequency: null }), 'Upcoming'],
  ['a ticket that should be closed by now', ticket('2027-05-10', '2027-05-12 11:59:59'), 'Delay'],
  ['a ticket due later today', ticket('2027-05-10', '2027-05-12 12:00:01'), 'Today'],
  ['a closed ticket', { ...ticket('2027-05-10', '2027-05-11'), ticket_status: 'Closed' }, 'completed'],
  ['a ticket without an expected close', ticket('2027-05-10', null), 'Upcoming'],
  ['a task of a case without a time', caseTask({ expected_date: '2027-06-01' }), 'Delay'],
])('finds the right state for %s', (_, item, state) => {
  expect(stateOf(item, now)).toBe(state)
})

test('places an event on the visible days of its span, and at its time if it has one', () => {
  // Only the first task is drawn: 16 May is a Sunday, outside the week, and "soon" is not a date.
  // The space at the end of the name is where a subtask would follow.
  expect(drawn(task({}), task({ start_date: '2027-05-16' }), task({ start_date: 'soon' }))).toEqual([
    ['Sweep  Yard ', '2027-05-12', '2027-05-12'],
  ])
  // An event with a time keeps its real start, even though 8 May lies before the visible week.
  expect(drawn(ticket('2027-05-08 09:30:00', '2027-05-11 17:00:00'))).toEqual([
    ['TKT-2', '2027-05-08 09:30', '2027-05-11 17:00'],
  ])
  // An end before the start is replaced by the start.
  expect(drawn(ticket('2027-05-13', '2027-05-11'))).toEqual([['TKT-2', '2027-05-13', '2027-05-13']])
  expect(drawn(ticket(null, '2027-05-11'))).toEqual([['TKT-2', '2027-05-11', '2027-05-11']])
  // Without times, the span from 10 to 20 May is cut to the visible days and ends on 14 May. The
  // completed task of a case is left out.
  expect(
    drawn(
      caseTask({ expected_date: '2027-05-20', checklist_subtasks_id: 4, subtask_name: 'Spare key' }),
      caseTask({ status: 'completed' }),
    ),
  ).toEqual([['Handover - Lift 3 - Keys - Spare key', '2027-05-10', '2027-05-14']])
})

test('shows the events that fit on each day of a month, and counts the others', () => {
  const long = ticket('2027-05-10', '2027-05-14')
  const tasks = [1, 2, 3].map((id) => task({ id }))
  const events = eventsOn(placeItems([...tasks, long, task({ id: 4, start_date: '2027-05-14' })]), week, now)
  const { drawn, more } = fitEvents(events, week, 2)
  expect(drawn.map(({ event, line }) => [event.item.id, line])).toEqual([
    [2, 0],
    [1, 1],
    [4, 1],
  ])
  // Tasks 2 and 3 find no line on 12 May, the third day.
  expect(more).toEqual([0, 0, 2, 0, 0])

  const ticket_status = 'Closed' as const
  const closed = { ...long, ticket_status }
  const early = { ...ticket('2027-05-10', '2027-05-11'), id: 5, ticket_status }
  const mixed = fitEvents(eventsOn(placeItems([closed, early, task({ id: 1 })]), week, now), week, 1)
  // The open task gets the only line first. The long closed ticket overlaps it and is counted on
  // all five days, but the short one ends on 11 May and still fits.
  expect(mixed.drawn.map(({ event }) => event.item.id)).toEqual([1, 5])
  expect(mixed.more).toEqual([1, 1, 1, 1, 1])
})

test('colours late work red on phones, and work that is still due today green', () => {
  const due = (moment: string) => dueColor(ticket('2027-05-10', moment), now)
  expect(['2027-05-05 10:00', '2027-05-12 11:00', '2027-05-12 18:00', '2027-05-19 10:00'].map(due)).toEqual([
    'error',
    'error',
    'success',
    '#616161',
  ])
})

// 16 May 2027 is a Sunday, so it opens a week that starts on Sunday and closes one that starts on
// Monday. Views of one or four days ignore the chosen weekdays.
test.each<[PeriodType, string, number[], string[]]>([
  ['week', '2027-05-16', [0, 1, 2, 3, 4, 5, 6], ['2027-05-16 2027-05-22']],
  ['week', '2027-05-16', [1, 2, 3, 4, 5, 6, 0], ['2027-05-10 2027-05-16']],
  ['week', '2027-05-16', [1, 3, 5], ['2027-05-10 2027-05-14']],
  ['day', '2027-05-16', [1, 3, 5], ['2027-05-16 2027-05-16']],
  ['4day', '2027-12-30', [1, 3, 5], ['2027-12-30 2028-01-02']],
  // 1 and 2 May 2027 are a weekend, so a month of working days starts with the next week.
  [
    'month',
    '2027-05-31',
    [1, 2, 3, 4, 5],
    [3, 10, 17, 24, 31].map((day) =>
      [
        `2027-05-${String(day).padStart(2, '0')}`,
        day === 31 ? '2027-06-04' : `2027-05-${String(day + 4).padStart(2, '0')}`,
      ].join(' '),
    ),
  ],
])('finds the days of a %s around %s with the weekdays %j', (type, day, shown, expected) => {
  expect(weeksOf(type, day, shown).map((days) => `${days[0]} ${days.at(-1)}`)).toEqual(expected)
})

test('moves from the end of a long month to the end of a shorter one', () => {
  // 2027 is not a leap year, so both month steps stop at 28 February, and four days after 27
  // February is 3 March.
  expect([
    moved('month', '2027-01-31', 1),
    moved('month', '2027-03-31', -1),
    moved('4day', '2027-02-27', 1),
  ]).toEqual(['2027-02-28', '2027-02-28', '2027-03-03'])
})
