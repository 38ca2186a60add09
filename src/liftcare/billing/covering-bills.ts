import { $tenant } from '@/frame/requests/http'
import { readLookup } from '@/frame/requests/lookups'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { isSameDay, readTimeStamp } from '@/kit/values/dates'
import type { Id } from '@/kit/values/ids'
import type { BillLine } from './bill'
import { readBills } from './bill-lists'

interface Period {
  period_from: string | null
  period_to: string | null
}

const isLater = (day: string | null, than: string | null) => readTimeStamp(day)?.isAfter(readTimeStamp(than))
const overlap = (one: Period, other: Period) =>
  !isLater(one.period_from, other.period_to) && !isLater(other.period_from, one.period_to)

/** Loads the bills of a contract that were not rejected. */
export const readValid = async (contract: Id) =>
  (await readBills({ contract_no: [contract] })).filter(({ status }) => status !== 'rejected')

/** Loads the numbers of all contracts, with their ids. */
export const readContractNumbers = () =>
  readLookup<{ id: Id; contract_no: string }>('contract_no_dataset', {
    table: 'contract_details',
    columns: ['id', 'contract_no'],
  })

/** Returns the id of the contract with this number. */
export const findContract = async (contract_no: string): Promise<Id | undefined> =>
  (await readContractNumbers()).find((contract) => contract.contract_no === contract_no)?.id

/** Loads the payment dates that a bill covers. */
export const readCovered = async (id: Id) =>
  listOf<BillLine>(await $tenant.get(path`billing_raised/${id}`)).map(({ payment_date }) => payment_date)

/**
 * Loads the contract's valid bills for this period, each with a function that checks whether it covers a
 * date.
 */
export async function readCovering(contract: Id, period: Period) {
  const bills = (await readValid(contract)).filter((other) => overlap(other, period))
  return Promise.all(
    bills.map(async ({ id, billing_no }) => {
      const days = await readCovered(id)
      return { id, billing_no, covers: (day: string | null) => days.some((own) => isSameDay(own, day)) }
    }),
  )
}
