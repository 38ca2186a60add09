import { $tenant } from '@/frame/http'
import { session } from '@/frame/session'
import { createOnce } from '@/kit/requests/create-once'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { sameId, type Id } from '@/kit/values/ids'
import type { ListedCustomer, newCustomerBody } from './customer'

type CustomerBody = ReturnType<typeof newCustomerBody>

/** The latest one that looks like what was sent. */
async function findCustomer({ type, ...sent }: CustomerBody): Promise<{ id: Id } | undefined> {
  const params = { active: true, entity_id: session.text('ENTITY_ID'), type }
  const listed = listOf<ListedCustomer>(await $tenant.get('getCustomerbyType', { params }))
  return listed.findLast((row) =>
    (['name', 'email', 'mobile', 'city', 'state'] as const).every((field) => sameId(row[field], sent[field])),
  )
}

/** Stores one new customer, however often its user has to try, and answers its id. */
export function customerAdder() {
  const create = createOnce(findCustomer, async (customer: CustomerBody) => {
    const { data } = await $tenant.post('customer', { customer })
    return data.data as { id: Id }
  })
  return async (customer: CustomerBody) => {
    const { record, isNew } = await create(customer)
    if (!isNew) await $tenant.put(path`customer/${record.id}`, { customer })
    return record.id
  }
}
