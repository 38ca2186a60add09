import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { readRows, type ListedRows } from '@/kit/lists/listed-rows'
import { createOnce } from '@/kit/requests/create-once'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { sameValues, type Id } from '@/kit/values/ids'
import type { ListedCustomer, newCustomerBody } from './customer'

type CustomerBody = ReturnType<typeof newCustomerBody>

export const customersOf = (type: string) => ({ active: true, entity_id: session.text('ENTITY_ID'), type })

async function findCustomers({ type, ...sent }: CustomerBody): Promise<{ id: Id }[]> {
  const params = customersOf(type)
  const listed = listOf<ListedCustomer>(await $tenant.get('getCustomerbyType', { params }))
  return listed.filter((row) => sameValues(row, sent, 'name', 'email', 'mobile', 'city', 'state'))
}

/**
 * Returns a function that saves a new customer and returns its id. Retries do not add a second one. Customers
 * may share a name, so `others` holds those that existed before.
 */
export function customerAdder(others: ListedRows<ListedCustomer>) {
  const create = createOnce({
    find: findCustomers,
    known: () => readRows(others),
    create: async (customer: CustomerBody) =>
      (await $tenant.post<{ data: { id: Id } }>('customer', { customer })).data.data,
    change: ({ id }, customer) => $tenant.put(path`customer/${id}`, { customer }),
  })
  return async (customer: CustomerBody) => (await create(customer)).id
}
