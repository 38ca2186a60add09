/*
 * Checks that the check ids of the ticked tickets decide both the actions on offer and which
 * tickets can still be ticked, from no tick to two alike.
 */
import { expect, it } from 'vitest'
import { ticketTicks } from './tickets'

it.each([
  [[], [], [1, 2, 3, 4]],
  [[1], ['Pending'], [1]],
  [[2, 2], ['Remove', 'Reassign'], [2]],
  [[3], ['Reassign'], [3]],
  [[4], ['Remove'], [4]],
])('offers the actions that ticked tickets with the check ids %j allow', (ticked, actions, open) => {
  const ticks = ticketTicks(ticked.map((check_id) => ({ check_id })))
  expect(ticks.actions).toEqual(actions)
  expect([1, 2, 3, 4].filter((check_id) => ticks.isOpen({ check_id }))).toEqual(open)
})
