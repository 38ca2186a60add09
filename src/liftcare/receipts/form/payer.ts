import { $api } from '@/frame/requests/http'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import type { Id } from '@/kit/values/ids'
import { contractApproved } from '../../contracts/list/contract-lists'
import { readListed } from '../../lists/scoped-list'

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
  <Row extends { id: Id }>(address: string, member: string) =>
  async (text: string, page: number) => {
    const params = { active: true, limit: 25, ...(text && { [member]: text }), page }
    return listOf<Row>(await $api.get(address, { params }))
  }

export const customersByName = reader<Payer>('get_customer_name', 'customername')
export const customersByCode = reader<Payer>('get_customer_code', 'cust_code')
export const contractsByNumber = reader<FoundContract>('get_contract_no', 'contractno')

/** Returns a search for the contracts of one customer. They are all loaded as one page. */
export const contractsOf = (customer: Id) => async (text: string, page: number) => {
  if (page > 1) return []
  const rows = await readListed(contractApproved(), { customername_id: [customer] })
  return rows.flatMap(({ id, contract_no: contractno }): FoundContract[] =>
    contractno.toLowerCase().includes(text.toLowerCase()) ? [{ id, contractno }] : [],
  )
}

export async function readPayer(customer: Id): Promise<Payer> {
  const { data } = (await $api.get(path`/get_cust_details_data/${customer}`)).data
  return { id: data.ct_id, customername: data.cust_name, cust_code: data.cust_code }
}

export async function payerOf(contract: Id): Promise<Payer> {
  const { data } = (await $api.get(path`/get_cust_details/${contract}`)).data
  return { id: data.cust_id, customername: data.customer_name, cust_code: data.customer_code }
}
