import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { listOf } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { isOn } from '@/kit/values/switches'
import { ALL_ON, type RatingSettings } from './raters'

/** Returns which ratings the tenant has switched on, or all of them if the settings cannot be loaded. */
export async function readRatingSettings(): Promise<RatingSettings> {
  const params = { active: 'true', type: 'RatingSetting', entity_id: session.text('ENTITY_ID') }
  try {
    type Row = Record<'self_rating' | 'app1_rating' | 'app2_rating', unknown>
    const [row] = listOf<Row>(await $tenant.get('tenant_masters', { params }))
    if (!row) return ALL_ON
    return {
      self: isOn(row.self_rating),
      app1: isOn(row.app1_rating),
      app2: isOn(row.app2_rating),
      reviewer: true,
    }
  } catch (error) {
    logFailure('Rating settings', error)
    return ALL_ON
  }
}

/** Updates the suggested ratings. Errors are only logged, so that the page still opens. */
export const refreshSuggestions = () =>
  $tenant
    .get('on_load_to_suggested_rating_tables', { params: { entity_id: session.text('ENTITY_ID') } })
    .catch((error) => logFailure('Suggested ratings', error))
