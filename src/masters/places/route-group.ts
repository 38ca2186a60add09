import { common_fn_distinct_array } from '@/kit/values/list-rows'
import type { Id } from '@/kit/values/ids'

/** A location of a route. A route has one entry for each of its locations. */
export interface RouteEntry {
  id: Id
  routeno: string
  /** The id of the location. */
  l_id: Id
  l_name: string
}

const entriesOf = (entries: readonly RouteEntry[], routes: readonly Id[]) => {
  const chosen = new Set(routes.map(String))
  return entries.filter(({ id }) => chosen.has(String(id)))
}

/** Returns the locations of these routes, each once. */
export const locationsOf = (entries: readonly RouteEntry[], routes: readonly Id[]) =>
  common_fn_distinct_array(entriesOf(entries, routes), ['l_id'])

/** Returns what a new route takes over from those it combines. Ids of shared locations are repeated. */
export const groupedRoute = (entries: readonly RouteEntry[], routes: readonly Id[]) => ({
  location_id: entriesOf(entries, routes).map(({ l_id }) => l_id),
  location_name: locationsOf(entries, routes)
    .map(({ l_name }) => l_name)
    .join(','),
  grp_routeid: [...new Set(routes)],
})
