import { readLookup } from '@/frame/requests/lookups'
import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { evenIfRefused } from '@/kit/requests/rejections'
import { answerOr } from '@/kit/requests/shared-record'
import { isSameDay } from '@/kit/values/dates'
import { sameId, type Id } from '@/kit/values/ids'
import { readStoredContract } from '../../contracts/stored-contract'
import type { BillLine } from '../bill'
import { readBills } from '../bill-lists'

/** Returns the ids of the contract's payment dates that a bill covers. */
async function findDates(id: number): Promise<Id[]> {
  const [bills, lines, contracts] = await Promise.all([
    readBills({ billing_no: [id] }),
    $tenant.get(path`billing_raised/${id}`).then(listOf<BillLine>),
    readLookup<{ id: Id; contract_no: string }>('contract_no_dataset', {
      table: 'contract_details',
      columns: ['id', 'contract_no'],
    }),
  ])
  const bill = bills.find((one) => sameId(one.id, id))
  const contract = contracts.find(({ contract_no }) => contract_no === bill?.contract_no)
  if (!contract) return []
  const { consolidate_payment } = await readStoredContract(contract.id)
  return consolidate_payment
    .filter(({ payment_date }) => lines.some((line) => isSameDay(line.payment_date, payment_date)))
    .flatMap((date) => date.id ?? [])
}

/**
 * Loads the dates that a bill covers, and returns a function that makes them available for billing again. Call
 * this before the bill is rejected: it may not be listed afterwards.
 */
export async function readBilledDates(id: number) {
  const dates = await answerOr([], () => findDates(id))
  return async () => {
    if (!dates.length) return
    const updated_by = session.number('USER_ID')
    const con_consolidate_pmt = dates.map((date) => ({ id: date, bill_flag: false, updated_by }))
    await evenIfRefused($tenant.put('/contract_consolidate_payment_bill_flag', { con_consolidate_pmt }))
  }
}
