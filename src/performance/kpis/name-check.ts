import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { listOf } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { comparable } from '@/kit/values/same-text'

/**
 * Tells whether a KPI's name is still free, and asks only once for a name: saving waits for the question that was asked
 * when the field was left. Without an answer the name counts as free, since the back end looks once more.
 */
export function useNameCheck() {
  let asked = { name: '', isFree: Promise.resolve(true) }

  async function lookUp(name: string) {
    try {
      const params = { entity_id: session.text('ENTITY_ID') }
      const answer = await $tenant.get(path`validate_kpi_addition_name/${name}`, { params })
      return listOf(answer).length === 0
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
