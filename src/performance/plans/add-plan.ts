import { $tenant } from '@/frame/http'
import { session } from '@/frame/session'
import { createOnce } from '@/kit/requests/create-once'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { sameId, type Id } from '@/kit/values/ids'
import type { Plan } from './idp'

/** What is sent of a plan; the screens send different parts of it. */
type Sent = Partial<Plan> & { created_by?: Id }

const post = async (idp: Sent) => (await $tenant.post<{ data: { id: Id } }>('idp', { idp })).data.data

async function find(sent: Sent): Promise<{ id: Id } | undefined> {
  const address = path`idp?active=true&entity_id=${session.text('ENTITY_ID')}`
  return listOf<Plan>(await $tenant.get(address)).findLast(
    ({ plans, completion_date, status, tbl_kpi_additions_id }) =>
      plans === sent.plans &&
      status === sent.status &&
      completion_date === sent.completion_date &&
      sameId(tbl_kpi_additions_id, sent.tbl_kpi_additions_id),
  )
}

/** Adds one plan, once, however often it is tried and whatever is changed in between. */
export function planAdder() {
  const create = createOnce(find, post)
  return async (plan: Sent) => {
    const { record, isNew } = await create(plan)
    if (!isNew) await $tenant.put(path`idp/${record.id}`, { idp: plan })
  }
}
