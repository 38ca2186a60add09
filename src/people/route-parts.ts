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
