/*
 * Checks two helpers on small literal tables: one changes its lines in place, the other builds a
 * new result from rows and chosen ids.
 */
import { expect, it } from 'vitest'
import { copyDown } from './copy-down'
import { routeParts } from './route-parts'

it('copies a value into the lines below, and never shares a list between lines', () => {
  const lines = [
    { branch: 1, channel: [1] },
    { branch: 2, channel: [2, 3] },
    { branch: 3, channel: [] },
    { branch: 4, channel: [4] },
  ]
  copyDown(lines, 1, 'branch')
  copyDown(lines, 1, 'channel')
  copyDown(lines, 3, 'branch')
  lines[2]!.channel.push(9)
  expect(lines).toEqual([
    { branch: 1, channel: [1] },
    { branch: 2, channel: [2, 3] },
    { branch: 2, channel: [2, 3, 9] },
    { branch: 2, channel: [2, 3] },
  ])
})

it('returns the areas and locations of the chosen routes without duplicates', () => {
  const rows = [
    { id: 1, area_id: 10, l_id: 100 },
    { id: 1, area_id: 10, l_id: 101 },
    { id: 2, area_id: 10, l_id: 100 },
    { id: 3, area_id: 30, l_id: 300 },
    { id: 4, area_id: null, l_id: null },
  ]
  // The text '1' and the number 1 count as one route. Route 4 has neither area nor location, so it
  // adds no null.
  expect(routeParts(rows, ['1', 2, 4, 1])).toEqual({
    route_id: [1, 2, 4],
    area_id: [10],
    location: [100, 101],
  })
  expect(routeParts(rows, [])).toEqual({ route_id: [], area_id: [], location: [] })
})
