import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { listOf } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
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
}

/** Loads the users and the days off. Lists that fail to load count as empty. */
export async function readSurroundings(): Promise<Surroundings> {
  const entity = session.text('ENTITY_ID')
  const list = <Row>(address: string) =>
    $tenant
      .get(address)
      .then((answer) => listOf<Row>(answer))
      .catch((error) => {
        logFailure('Surroundings of the tasks', error)
        return [] as Row[]
      })
  const [users, own, holidays, weekOffs] = await Promise.all([
    list<ActiveUser>(path`users?active=true&entity_id=${entity}`),
    $tenant
      .get<{ data: ActiveUser }>(path`users/${session.text('USER_ID')}`)
      .then(({ data }) => data.data)
      .catch(() => null),
    list<Holiday>(path`holiday?active=true&entity_id=${entity}`),
    list<WeekOff>(path`/weekoff?active=true&entity_id=${entity}`),
  ])
  return { users, daysOff: daysOffOf(own?.branch_id ?? null, holidays, weekOffs) }
}
