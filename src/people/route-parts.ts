import { sameId, toIds, type Id } from '@/kit/values/ids'

/** A route as lists give it; one that passes through several locations has a row for each. */
export interface RouteRow {
  id: Id
  routeno?: string
  area_id?: Id | null
  l_id?: Id | null
}

/** Ids, each once. */
export const distinct = (values: unknown): Id[] => [...new Set(toIds(values))]

/** The chosen routes with the areas and locations that they cover, each once. */
export function routeParts(rows: readonly RouteRow[], chosen: readonly Id[]) {
  const routes = rows.filter(({ id }) => chosen.some((one) => sameId(one, id)))
  return {
    route_id: distinct(chosen),
    area_id: distinct(routes.map((route) => route.area_id)),
    location: distinct(routes.map((route) => route.l_id)),
  }
}
