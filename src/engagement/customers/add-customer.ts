import { $tenant } from '@/frame/http'
import { session } from '@/frame/session'
import { createOnce } from '@/kit/requests/create-once'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { alike, type Id } from '@/kit/values/ids'
import type { ListedCustomer, newCustomerBody } from './customer'

type CustomerBody = ReturnType<typeof newCustomerBody>

async function findCustomers({ type, ...sent }: CustomerBody): Promise<{ id: Id }[]> {
  const params = { active: true, entity_id: session.text('ENTITY_ID'), type }
  const listed = listOf<ListedCustomer>(await $tenant.get('getCustomerbyType', { params }))
  return listed.filter((row) => alike(row, sent, 'name', 'email', 'mobile', 'city', 'state'))
}

/** Stores one new customer, however often its user has to try, and answers its id. */
export function customerAdder() {
  const create = createOnce({
    find: findCustomers,
    create: async (customer: CustomerBody) =>
      (await $tenant.post<{ data: { id: Id } }>('customer', { customer })).data.data,
    change: ({ id }, customer) => $tenant.put(path`customer/${id}`, { customer }),
  })
  return async (customer: CustomerBody) => (await create(customer)).id
}
