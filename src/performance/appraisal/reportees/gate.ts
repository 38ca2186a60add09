import { $tenant } from '@/frame/requests/http'
import { periodKey } from '../rating/period'
import type { RatedBy, RatingSettings } from '../rating/raters'
import type { ScorecardRequest } from '../rating/scorecard-request'
import { waitingFor, type Gate, type Role } from './flow'

type Asked = Pick<
  ScorecardRequest,
  'entity_id' | 'personType' | 'employee_id' | 'appflag' | 'apptype' | 'year'
>

/** Checks whether a reportee's ratings can be opened now. Returns a message if not, or an empty string. */
export async function askGate(request: Asked, people: RatedBy, role: Role, settings: RatingSettings) {
  const { entity_id, personType, employee_id } = request
  const { data } = await $tenant.get<Gate>('scoreNowcheckingratingAppraisal', {
    params: { entity_id, personType, employee_id, ...periodKey(request) },
  })
  return waitingFor(data, people, role, settings)
}
