import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { listOf } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { wasRejected } from '@/kit/requests/rejections'
import type { Id } from '@/kit/values/ids'
import { daysOffOf, type DaysOff, type Holiday, type WeekOff } from '../../plan/days-off'

export interface ActiveUser {
  id: Id
  name: string
  branch_id: Id | null
  reporting_to_id: Id | null
}

/** What is needed to close work or hand it over, besides the work itself. */
export interface Surroundings {
  users: ActiveUser[]
  daysOff: DaysOff
  /** Whether days off are missing, so that next dates may fall on one. Trying again may help. */
  lacksDaysOff?: boolean
}

/** Loads the users and the days off. Lists that fail to load count as empty. */
export async function readSurroundings(): Promise<Surroundings> {
  const entity = session.text('ENTITY_ID')
  let lacksDaysOff = false
  const missing = (error: unknown) => {
    logFailure('Days off', error)
    lacksDaysOff ||= !wasRejected(error)
  }
  const list = <Row>(address: string) => $tenant.get(address).then((answer) => listOf<Row>(answer))
  const [users, own, holidays, weekOffs] = await Promise.all([
    list<ActiveUser>(path`users?active=true&entity_id=${entity}`).catch((error) => {
      logFailure('Users', error)
      return []
    }),
    $tenant
      .get<{ data: ActiveUser }>(path`users/${session.text('USER_ID')}`)
      .then(({ data }) => data.data)
      .catch(missing),
    list<Holiday>(path`holiday?active=true&entity_id=${entity}`).catch(missing),
    list<WeekOff>(path`/weekoff?active=true&entity_id=${entity}`).catch(missing),
  ])
  return { users, daysOff: daysOffOf(own?.branch_id ?? null, holidays ?? [], weekOffs ?? []), lacksDaysOff }
}
