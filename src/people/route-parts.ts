import { sameId, toIds, type Id } from '@/kit/values/ids'

/** A route in the server's lists. A route through several locations has one row for each. */
export interface RouteRow {
  id: Id
  routeno?: string
  area_id?: Id | null
  l_id?: Id | null
}

/** Returns the ids without duplicates. */
export const distinct = (values: unknown): Id[] => [...new Set(toIds(values))]

/** Returns the chosen routes with the areas and locations they cover, without duplicates. */
export function routeParts(rows: readonly RouteRow[], chosen: readonly Id[]) {
  const routes = rows.filter(({ id }) => chosen.some((one) => sameId(one, id)))
  return {
    route_id: distinct(chosen),
    area_id: distinct(routes.map((route) => route.area_id)),
    location: distinct(routes.map((route) => route.l_id)),
  }
}

/**
 * Returns the areas and locations of an employee whose routes have changed: with those of new routes, and
 * without those that only removed routes cover. All others stay, because they may have been chosen
 * separately.
 */
export function changedRoutes(
  rows: readonly RouteRow[],
  before: readonly Id[],
  now: { route_id: readonly Id[]; area_id: readonly Id[]; location: readonly Id[] },
) {
  const without = (ids: readonly Id[], others: readonly Id[]) =>
    ids.filter((id) => !others.some((other) => sameId(other, id)))
  const added = routeParts(rows, without(now.route_id, before))
  const removed = routeParts(rows, without(before, now.route_id))
  const current = routeParts(rows, now.route_id)
  const changed = (field: 'area_id' | 'location') => {
    const kept = without(now[field], without(removed[field], current[field]))
    return [...kept, ...without(added[field], kept)]
  }
  return { area_id: changed('area_id'), location: changed('location') }
}
