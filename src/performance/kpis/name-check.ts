import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { rowsOrNone } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { comparable } from '@/kit/values/same-text'

/**
 * Returns a function that checks whether a KPI name is free. It sends one request per name, so that saving
 * waits for the check which began when the user left the field. If the check fails, the name counts as free.
 */
export function useNameCheck() {
  let asked = { name: '', isFree: Promise.resolve(true) }

  async function lookUp(name: string) {
    try {
      const params = { entity_id: session.text('ENTITY_ID') }
      const taken = await rowsOrNone($tenant.get(path`validate_kpi_addition_name/${name}`, { params }))
      return taken.length === 0
    } catch (error) {
      logFailure('Name of a KPI', error)
      asked.name = ''
      return true
    }
  }

  return function isFree(typed: string): Promise<boolean> {
    const name = comparable(typed)
    if (name !== asked.name) asked = { name, isFree: name ? lookUp(name) : Promise.resolve(true) }
    return asked.isFree
  }
}
