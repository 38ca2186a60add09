import { $api } from '@/frame/requests/http'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import type { Id } from '@/kit/values/ids'

/** The customer who pays, as found in a list of customers or through a contract. */
export interface Payer {
  id: Id
  customername?: string | null
  cust_code?: string | null
}

export interface FoundContract {
  id: Id
  contractno: string
}

const reader =
  <Row extends { id: Id }>(address: string, member: string, more: () => object = () => ({})) =>
  async (text: string, page: number) => {
    const params = { active: true, limit: 25, ...(text && { [member]: text }), page, ...more() }
    return listOf<Row>(await $api.get(address, { params }))
  }

export const customersByName = reader<Payer>('get_customer_name', 'customername')
export const customersByCode = reader<Payer>('get_customer_code', 'cust_code')
/** Returns a search for the contracts of one customer, or of all. */
export const contractsOf = (customer_id: Id | null) =>
  reader<FoundContract>('get_contract_no', 'contractno', () => (customer_id ? { customer_id } : {}))

export async function readPayer(customer: Id): Promise<Payer> {
  const { data } = (await $api.get(path`/get_cust_details_data/${customer}`)).data
  return { id: data.ct_id, customername: data.cust_name, cust_code: data.cust_code }
}

export async function payerOf(contract: Id): Promise<Payer> {
  const { data } = (await $api.get(path`/get_cust_details/${contract}`)).data
  return { id: data.cust_id, customername: data.customer_name, cust_code: data.customer_code }
}
