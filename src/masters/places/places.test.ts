/*
 * Tests the places masters at two levels. The naming of locations and the grouping of routes are
 * checked as plain functions, while route groups and area dates are driven through the forms
 * against a test backend, whose stored rows or received requests are then inspected.
 */
import { expect, it } from 'vitest'
import { openClient } from '../../../test/client'
import { locationNames } from './place-masters'
import { groupedRoute } from './route-group'

const offered = [
  { id: 1, location: 'Saket' },
  { id: 2, location: 'Dwarka' },
]

it.each([
  ['in the order chosen', [2, 1], offered, {}, 'Dwarka,Saket'],
  [
    'with the name that the route has for one that is no longer offered',
    [1, 7],
    offered,
    { location_id: [7, 1], location_name: 'Okhla,Old Saket' },
    'Saket,Okhla',
  ],
  [
    'from the route when the locations could not be read',
    [7],
    undefined,
    { location_id: [7], location_name: 'Okhla' },
    'Okhla',
  ],
])('names the locations of a route %s', (_, chosen, location_id, loaded, names) => {
  // Without a list the key is absent altogether, which makes locationNames fall back on the names
  // saved with the route.
  const entries = location_id ? { location_id } : ({} as Record<string, never[]>)
  expect(locationNames(chosen, { entries, loaded })).toBe(names)
})

it('a route group lists a shared location once for each of its routes', () => {
  const entries = [
    { id: 4, routeno: 'A', l_id: 1, l_name: 'Saket' },
    { id: 4, routeno: 'A', l_id: 2, l_name: 'Dwarka' },
    { id: 5, routeno: 'B', l_id: 1, l_name: 'Saket' },
    { id: 6, routeno: 'C', l_id: 3, l_name: 'Okhla' },
  ]
  // Location 1 belongs to both routes, so its id appears twice but its name once. Ids follow the
  // order of the entries, route 4 before route 5, whereas grp_routeid keeps the order of choice.
  expect(groupedRoute(entries, [5, 4])).toEqual({
    location_id: [1, 2, 1],
    location_name: 'Saket,Dwarka',
    grp_routeid: [5, 4],
  })
})

// After the refusal the form keeps its branch and routes, so a new name is enough for the second
// try.
it('groups the routes of a branch, and rejects a name that is taken', async () => {
  const client = await openClient('/route_mstr')
  await client.click('Group routes')
  await client.choose('Branch', 'Delhi')
  await client.choose('Routes', 'Delhi 1', 'Delhi 2')
  await client.fill('Route Name', 'Delhi 2')
  await client.click('Save')
  await client.see('Name is exists!')
  await client.click('OK')
  await client.fill('Route Name', 'Delhi all')
  await client.click('Save')
  await client.at('/route_mstr')
  expect(client.backend.rows('route_mstr').at(-1)).toMatchObject({
    routeno: 'Delhi all',
    location_id: [1, 2, 3],
    grp_routeid: [1, 2],
    branch_id: 1,
  })
})

it('rejects an area that ends before it begins', async () => {
  const client = await openClient('/area_mstr/add')
  await client.fill('Area Name', 'North')
  await client.choose('Branch', 'Delhi')
  // An end without a start, an end one day too early, and a day that doesn't exist must give the
  // same message.
  for (const [from, to] of [
    ['', '10-05-2024'],
    ['10-05-2024', '09-05-2024'],
    ['10-05-2024', '31-02-2025'],
  ]) {
    await client.fill('Effective From', from!)
    await client.fill('Effective To', to!)
    await client.click('Save')
    await client.see('Please enter valid date')
  }
  // The start is still 10 May from the last round, so this covers an area that begins and ends on
  // one day.
  await client.fill('Effective To', '10-05-2024')
  await client.click('Save')
  await client.at('/area_mstr')
  // One request in total proves that the three refused tries sent nothing.
  expect(client.sent('POST', 'tapi/area_mstr')).toHaveLength(1)
})
