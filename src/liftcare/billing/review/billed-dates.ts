import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { evenIfRefused, foundOrNone } from '@/kit/requests/rejections'
import { isSameDay } from '@/kit/values/dates'
import { sameId, type Id } from '@/kit/values/ids'
import { readStoredContract } from '../../contracts/stored-contract'
import { readBills } from '../bill-lists'
import { findContract, readCovered, readCovering } from '../covering-bills'

/** Returns the ids of the contract's payment dates that only this bill covers. */
async function findDates(id: number): Promise<Id[]> {
  const [bills, days] = await Promise.all([readBills({ billing_no: [id] }), readCovered(id)])
  const bill = bills.find((one) => sameId(one.id, id))
  const contract = bill && (await findContract(bill.contract_no))
  if (!contract) return []
  const [{ consolidate_payment }, covering] = await Promise.all([
    readStoredContract(contract),
    // Two users may have billed the same dates at the same moment.
    foundOrNone(readCovering(contract, bill)),
  ])
  const others = covering.filter((other) => !sameId(other.id, id))
  return consolidate_payment
    .filter(({ payment_date }) => days.some((day) => isSameDay(day, payment_date)))
    .filter(({ payment_date }) => !others.some(({ covers }) => covers(payment_date)))
    .flatMap((date) => date.id ?? [])
}

/**
 * Loads the dates that a bill covers, and returns a function that makes them available for billing again.
 * Call this before the bill is rejected: it may not be listed afterwards.
 */
export async function readBilledDates(id: number) {
  const dates = await foundOrNone(findDates(id))
  return async () => {
    if (!dates.length) return
    const updated_by = session.number('USER_ID')
    const con_consolidate_pmt = dates.map((date) => ({ id: date, bill_flag: false, updated_by }))
    await evenIfRefused($tenant.put('/contract_consolidate_payment_bill_flag', { con_consolidate_pmt }))
  }
}
