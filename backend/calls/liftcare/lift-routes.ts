/*
 * Answers checks on area and route names and lists routes as flat rows, one per location. Both
 * kinds of route list expand a stored route in the same way; the lists by branch then filter the
 * expanded rows, not the routes.
 */
import type { Call, Calls } from '../../engine/call'
import { chosen } from '../../engine/filters'
import type { Records } from '../../engine/records'
import { visibleRows } from '../../engine/scope'
import type { Row } from '../../engine/table'
import { toIds } from '../../engine/values'
import { check } from '../../mechanisms/check'
import { list } from '../../mechanisms/list'
import { plainCall } from '../../mechanisms/plain'
import { findTable } from '../../tables'

/** Areas, locations and the routes through them. */
export const liftRouteCalls: Calls = {
  'GET validate_area': check('area_mstr'),
  'GET validate_area_id': check('area_mstr'),
  'GET validate_location': check('location_mstr'),
  'GET validate_route': check('route_mstr'),
  'GET validate_team': check('team'),
  'GET validate_city': check('city_mstr'),

  'GET route_mstr': (call) => {
    // Expansion comes after the plain call, so the answer can hold more rows than the routes it
    // returned.
    const { data } = plainCall(call, findTable('route_mstr')) as { data: Row[] }
    return { data: data.flatMap((route) => stops(call.records, route)) }
  },
  'GET getLocation_byArea': list('location_mstr', {
    by: 'active area_id entity=entity_id',
    answers: 'location',
  }),
  'GET list_route_branchwise/:branch_id': (call) => ({
    area_mstr: routesOf(call, [call.path.branch_id ?? '']),
  }),
  'GET list_route_branchwise_secondary': (call) => ({
    area_mstr: routesOf(call, chosen('secondary_branch', call.query.list('secondary_branch'))),
  }),
}

/** Returns a route with one row per location, or one row if it has none. */
function stops(records: Records, stored: Row): Row[] {
  const { location_id, id, routeno, location_name, effective_from } = stored
  const route = { id, routeno, location_name, effective_from }
  // An id without a stored location is dropped. If that leaves none, the route still gets its
  // single row with nulls.
  const locations = toIds(location_id).flatMap((location) => records.get('location_mstr', location) ?? [])
  if (locations.length === 0) return [{ ...route, area_id: null, l_id: null, l_name: null }]
  return locations.map((place) => ({
    ...route,
    area_id: place.area_id,
    l_id: place.id,
    l_name: place.location,
  }))
}

/** Returns the active routes of some branches, by the route's own branch or those of its areas. */
function routesOf(call: Call, branches: string[]): Row[] {
  const { records } = call
  // Path and query values are text, so they become numbers to match the ids.
  const wanted = new Set(branches.map(Number))
  const inside = (ids: unknown) => toIds(ids).some((id) => wanted.has(id))
  // The branch test runs on each stop. If a route of branch 1 has stops in areas of branches 2 and
  // 3, asking for 2 returns one row, while asking for 1 returns both.
  return visibleRows(call, findTable('route_mstr'))
    .filter(({ active }) => active === true)
    .flatMap((route) =>
      stops(records, route).filter(
        (stop) => inside(route.branch_id) || inside(records.get('area_mstr', stop.area_id)?.branch_id),
      ),
    )
}
