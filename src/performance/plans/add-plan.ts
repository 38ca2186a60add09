import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { readRows, type ListedRows } from '@/kit/lists/listed-rows'
import { createOnce } from '@/kit/requests/create-once'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { sameValues, type Id } from '@/kit/values/ids'
import type { Plan } from './idp'

/** The fields of a plan that are sent, which differ between the screens. */
type Sent = Partial<Plan> & { created_by?: Id }

async function find(sent: Sent) {
  const address = path`idp?active=true&entity_id=${session.text('ENTITY_ID')}`
  return listOf<Plan>(await $tenant.get(address)).filter((plan) =>
    sameValues(plan, sent, 'plans', 'status', 'completion_date'),
  )
}

/** Returns a function that adds a plan. Retries update it instead of adding it again. */
export const planAdder = (listed: ListedRows<Plan>) =>
  createOnce({
    find,
    known: () => readRows(listed),
    create: async (idp: Sent) => void (await $tenant.post('idp', { idp })),
    change: ({ id }, idp) => $tenant.put(path`idp/${id}`, { idp }),
  })
