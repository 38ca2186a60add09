/*
 * Checks that a team holds the user and everyone below, as numbers and without endless loops.
 */
import { expect, test } from 'vitest'
import { getReportingTo } from './team'

test.each([
  ['nobody below', 5, [5]],
  ['two levels below, in the order of the list', 1, [1, 2, 3, 4]],
  ['a circle', 6, [6, 7]],
  ['an id as text', '2', [2, 4]],
  ['a user who is not in the list', 9, [9]],
])('returns the team: %s', (_, user, team) => {
  // User 4 stands before 3 here, yet comes last in the team of 1, because direct reports are added
  // before the next level.
  const users = [
    { id: 1, reporting_to_id: null },
    { id: 2, reporting_to_id: 1 },
    { id: 4, reporting_to_id: 2 },
    { id: 3, reporting_to_id: 1 },
    { id: 5, reporting_to_id: null },
    { id: 6, reporting_to_id: 7 },
    { id: 7, reporting_to_id: 6 },
  ]
  expect(getReportingTo(users, user)).toEqual(team)
})
