import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { listOf } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { isOn } from '@/kit/values/switches'
import { ALL_ON, type RatingSettings } from './raters'

/** Which ratings the tenant has switched on; all of them when that cannot be read. */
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

/** Brings the suggested ratings up to date; the screens go on whatever comes of it. */
export const refreshSuggestions = () =>
  $tenant
    .get('on_load_to_suggested_rating_tables', { params: { entity_id: session.text('ENTITY_ID') } })
    .catch((error) => logFailure('Suggested ratings', error))
