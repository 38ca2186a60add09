import { $api } from '@/frame/requests/http'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { answerOr } from '@/kit/requests/shared-record'
import type { Id } from '@/kit/values/ids'
import { contractApproved, contractCancelled } from '../../contracts/list/contract-lists'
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

/**
 * Returns a search for the contracts of one customer, including cancelled ones that still owe something. They are
 * all loaded as one page. If none of them fits, it searches all contracts: these lists only include those of the
 * user's branches.
 */
export const contractsOf = (customer: Id) => async (text: string, page: number) => {
  if (page > 1) return []
  const own = { customername_id: [customer] }
  const [approved, cancelled] = await Promise.all([
    readListed(contractApproved(), own),
    answerOr([], () => readListed(contractCancelled(), own)),
  ])
  const owing = cancelled.filter(({ outstanding }) => Number(outstanding) > 0)
  const found = [...approved, ...owing].flatMap(({ id, contract_no: contractno }): FoundContract[] =>
    contractno.toLowerCase().includes(text.toLowerCase()) ? [{ id, contractno }] : [],
  )
  return found.length || !text ? found : contractsByNumber(text, page)
}

export async function readPayer(customer: Id): Promise<Payer> {
  const { data } = (await $api.get(path`/get_cust_details_data/${customer}`)).data
  return { id: data.ct_id, customername: data.cust_name, cust_code: data.cust_code }
}

export async function payerOf(contract: Id): Promise<Payer> {
  const { data } = (await $api.get(path`/get_cust_details/${contract}`)).data
  return { id: data.cust_id, customername: data.customer_name, cust_code: data.customer_code }
}
