import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { listOf } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { wasRejected } from '@/kit/requests/rejections'
import { sameId, type Id } from '@/kit/values/ids'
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
  /** The user's own days off. */
  daysOff: DaysOff
  /** Returns the days off of a branch. */
  daysOffIn?(branch: Id | null): DaysOff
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
  const daysOffIn = (branch: Id | null) => daysOffOf(branch, holidays ?? [], weekOffs ?? [])
  return { users, daysOff: daysOffIn(own?.branch_id ?? null), daysOffIn, lacksDaysOff }
}

/** Returns the days off of the person who holds the work, which their head may hand over. */
export function daysOffOfHolder({ users, daysOff, daysOffIn }: Surroundings, holder: Id): DaysOff {
  const person = users.find(({ id }) => sameId(id, holder))
  const isUser = sameId(holder, session.text('USER_ID'))
  return person && daysOffIn && !isUser ? daysOffIn(person.branch_id) : daysOff
}
