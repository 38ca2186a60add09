import type { LocationQuery, LocationQueryRaw, RouteLocationRaw } from 'vue-router'
import { asLeft } from '@/kit/lists/visit-state'

/**
 * Where a lift's page leads back to: the quotation or contract that has opened it, which gets back what it wants to know,
 * or the list of lifts. An address that is none of the client's own is not followed.
 */
export function callerOf({ flag, name, id }: LocationQuery, gets: LocationQueryRaw): RouteLocationRaw {
  const path = `${String(name ?? '')}${String(id ?? '')}`
  if (flag === undefined || !/^\/[^/\\]/.test(path)) return asLeft('/lift')
  return { path, query: { name: '/Lift', flag: 'true', ...gets } }
}
