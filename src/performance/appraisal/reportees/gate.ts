import { $tenant } from '@/frame/requests/http'
import { periodKey } from '../rating/period'
import type { RatedBy, RatingSettings } from '../rating/raters'
import type { ScorecardRequest } from '../rating/scorecard-request'
import { waitingFor, type Gate, type Role } from './flow'

type Asked = Pick<
  ScorecardRequest,
  'entity_id' | 'personType' | 'employee_id' | 'appflag' | 'apptype' | 'year'
>

/** Asks whether the ratings of a reportee can be opened now; answers why not, or nothing when they can. */
export async function askGate(request: Asked, people: RatedBy, role: Role, settings: RatingSettings) {
  const { entity_id, personType, employee_id } = request
  const { data } = await $tenant.get<Gate>('scoreNowcheckingratingAppraisal', {
    params: { entity_id, personType, employee_id, ...periodKey(request) },
  })
  return waitingFor(data, people, role, settings)
}
