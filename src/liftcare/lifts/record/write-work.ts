import { $api } from '@/frame/requests/http'
import type { Id } from '@/kit/values/ids'
import { attributeRows, type AttributeGroup } from './attributes'
import { spareRows, type ScopeOfWork } from './spares'

/** Stores a lift's scope of work with all of its spares; `more` says what else the request tells. */
export const writeScope = (
  { groups, ...scope }: ScopeOfWork,
  lift_id: Id,
  cust_code: string | null,
  more?: { delete_flag: 'true' },
) =>
  $api.post('mutliple_insert_lift_spare', {
    scope_of_work: { ...scope, lift_id },
    lift_spare_parts: spareRows(groups, lift_id, cust_code),
    ...more,
  })

/** Stores all answers of a lift; `owner` names it once more where it is known for long. */
export async function writeHistory(groups: readonly AttributeGroup[], lift_id: Id, owner = {}) {
  const lift_job_history = attributeRows(groups, lift_id)
  if (lift_job_history.length)
    await $api.post('mutliple_insert_lift_job_history', { lift_job_history, ...owner })
}
