import { reactive } from 'vue'
import { $api } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { useTeam } from '@/frame/people/use-team'
import { derivedList, useListedRows, type ListedRows } from '@/kit/lists/listed-rows'
import { readInBatches, joinedById } from '@/kit/requests/read-in-batches'
import { listOf, noneIfMissing } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { ifListed } from '@/kit/requests/rejections'
import { ExplainedError } from '@/kit/requests/save-failure'
import { distinctNames } from '@/kit/values/distinct-names'
import { sameId, type Id } from '@/kit/values/ids'

export interface ApprovedCustomer {
  id: Id
  customername: string
  cust_code: string | null
  branch_id: Id | null
  area: Id | null
  no_of_lifts: number | null
  no_of_lifts_present: number | null
}

/** Loads the approved customers of the given people, who may have none. */
export async function readApprovedCustomers(team: readonly number[]) {
  const params = {
    active: true,
    entity_id: session.text('ENTITY_ID'),
    status: 'Approved',
    user_id: session.number('USER_ID'),
  }
  const asked = readInBatches(team, (reporting) =>
    $api.get('customer_dtl', { params: { ...params, reporting } }),
  )
  const answers = await noneIfMissing(asked)
  return joinedById(answers.map((answer) => listOf<ApprovedCustomer>(answer)))
}

/** Loads the approved customers of the user and their whole team. */
export function useApprovedCustomers(): ListedRows<ApprovedCustomer> {
  const team = useTeam()
  const { show, ...listed } = useListedRows<ApprovedCustomer>('Approved customers')

  const ask = async () => ({ data: { data: await readApprovedCustomers(await team.read()) } })
  const readAgain = () => show(ask())
  readAgain()
  return reactive({ ...listed, readAgain }) as ListedRows<ApprovedCustomer>
}

/** Returns the customers for a pick list, in which those with the same name also show their number. */
export const offeredCustomers = (customers: ListedRows<ApprovedCustomer>) =>
  derivedList(() => {
    const nameOf = distinctNames(
      customers.rows,
      ({ customername }) => customername,
      ({ cust_code }) => cust_code,
    )
    return customers.rows.map((customer) => ({ ...customer, customername: nameOf(customer) }))
  }, customers)

/** Returns a customer once the list is loaded, or undefined if the user cannot see that customer. */
export async function findCustomer(customers: ListedRows<ApprovedCustomer>, customer_id: Id | null) {
  if (customers.count === undefined) await customers.readAgain()
  if (customers.count === undefined) throw new ExplainedError('The customers could not be loaded.')
  return customers.rows.find(({ id }) => sameId(id, customer_id))
}

/** Returns the number of a customer, who may not be in the list: another team may look after them. */
export async function readCustomerNumber(
  customers: ListedRows<ApprovedCustomer>,
  customer_id: Id | null,
): Promise<string | null> {
  const listed = await findCustomer(customers, customer_id)
  return listed ? (listed.cust_code ?? null) : readNumberOf(customer_id)
}

/** The fields that identify a customer. Each response names the customer in a field of its own. */
type CustomerFacts = Partial<Record<'cust_code' | 'cust_name' | 'customername', string | null>>

/** Returns a fact from the customer's own record, or null if the user cannot see it. */
async function readFact(
  customer_id: Id | null,
  factOf: (customer: CustomerFacts) => string | null | undefined,
): Promise<string | null> {
  if (!customer_id) return null
  // Users who may not read one of these can often read the other.
  for (const address of [path`get_cust_details_data/${customer_id}`, path`customer_dtl/${customer_id}`]) {
    const fact = factOf((await ifListed($api.get(address)))?.data.data ?? {})
    if (fact) return fact
  }
  return null
}

/** Returns the number of a customer from the customer's own record. */
export const readNumberOf = (customer_id: Id | null) => readFact(customer_id, ({ cust_code }) => cust_code)

/** Returns the name of a customer from the customer's own record. */
export const readNameOf = (customer_id: Id | null) =>
  readFact(customer_id, ({ cust_name, customername }) => cust_name || customername)
