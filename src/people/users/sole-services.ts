import { knownLeavers } from '@/approvals/leavers'
import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { rowsOrNone } from '@/kit/requests/list-of'
import { sameId, toIds, type Id } from '@/kit/values/ids'

interface Service {
  name: string
  person_incharge?: Id[] | null
}

/** Returns the help desk services that have no one else in charge. People who have left do not count. */
export async function soleServices(user: Id): Promise<string[]> {
  const params = { active: true, entity_id: session.text('ENTITY_ID') }
  const services = await rowsOrNone<Service>($tenant.get('service', { params }))
  const own = services.filter(({ person_incharge }) => toIds(person_incharge).some((id) => sameId(id, user)))
  if (own.length === 0) return []
  const left = await knownLeavers()
  return own
    .filter(({ person_incharge }) =>
      toIds(person_incharge).every((id) => sameId(id, user) || left.has(String(id))),
    )
    .map(({ name }) => name)
}
