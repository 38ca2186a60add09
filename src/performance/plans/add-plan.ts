import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { readRows, type ListedRows } from '@/kit/lists/listed-rows'
import { createOnce } from '@/kit/requests/create-once'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { alike, type Id } from '@/kit/values/ids'
import type { Plan } from './idp'

/** What is sent of a plan; the screens send different parts of it. */
type Sent = Partial<Plan> & { created_by?: Id }

async function find(sent: Sent) {
  const address = path`idp?active=true&entity_id=${session.text('ENTITY_ID')}`
  return listOf<Plan>(await $tenant.get(address)).filter((plan) =>
    alike(plan, sent, 'plans', 'status', 'completion_date'),
  )
}

/** Adds one plan to those listed, once, however often it is tried and whatever is changed in between. */
export const planAdder = (listed: ListedRows<Plan>) =>
  createOnce({
    find,
    known: () => readRows(listed),
    create: async (idp: Sent) => void (await $tenant.post('idp', { idp })),
    change: ({ id }, idp) => $tenant.put(path`idp/${id}`, { idp }),
  })
