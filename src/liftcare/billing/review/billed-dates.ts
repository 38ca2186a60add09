import { readLookup } from '@/frame/requests/lookups'
import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { evenIfRefused } from '@/kit/requests/rejections'
import { answerOr } from '@/kit/requests/shared-record'
import { isSameDay } from '@/kit/values/dates'
import { sameId, type Id } from '@/kit/values/ids'
import { readStoredContract } from '../../contracts/stored-contract'
import { readBills } from '../bill-lists'
import { readCovered, readCovering } from '../covering-bills'

/** Returns the ids of the contract's payment dates that only this bill covers. */
async function findDates(id: number): Promise<Id[]> {
  const [bills, days, contracts] = await Promise.all([
    readBills({ billing_no: [id] }),
    readCovered(id),
    readLookup<{ id: Id; contract_no: string }>('contract_no_dataset', {
      table: 'contract_details',
      columns: ['id', 'contract_no'],
    }),
  ])
  const bill = bills.find((one) => sameId(one.id, id))
  const contract = contracts.find(({ contract_no }) => contract_no === bill?.contract_no)
  if (!bill || !contract) return []
  const [{ consolidate_payment }, covering] = await Promise.all([
    readStoredContract(contract.id),
    // Two users may have billed the same dates at the same moment.
    answerOr([], () => readCovering(contract.id, bill)),
  ])
  const others = covering.filter((other) => !sameId(other.id, id))
  return consolidate_payment
    .filter(({ payment_date }) => days.some((day) => isSameDay(day, payment_date)))
    .filter(({ payment_date }) => !others.some(({ covers }) => covers(payment_date)))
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
