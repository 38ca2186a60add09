import type { LocationQuery, LocationQueryRaw, RouteLocationRaw } from 'vue-router'
import { backTo } from '@/kit/lists/visit-state'

/**
 * Returns the way back from a lift: to the quotation or contract that opened it, with `gets` in the query, or
 * to the list of lifts. Ignores addresses outside the client.
 */
export function callerOf({ flag, name, id }: LocationQuery, gets: LocationQueryRaw): RouteLocationRaw {
  const path = `${String(name ?? '')}${String(id ?? '')}`
  if (flag === undefined || !/^\/[^/\\]/.test(path)) return backTo('/lift')
  return { path, query: { name: '/Lift', flag: 'true', ...gets }, state: { opener: history.state?.opener } }
}
