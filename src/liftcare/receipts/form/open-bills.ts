import { $api } from '@/frame/requests/http'
import { path } from '@/kit/requests/path'
import { isBlank, type Id } from '@/kit/values/ids'
import { hundredths } from '@/kit/values/money'
import { openBills, type Amount, type Bill, type OpenBillsAnswer } from '../bills/bill'

/** Loads all bills of a contract with what its receipts have left unpaid. */
export async function readContractBills(contract_id: Id) {
  const earlier = (await $api.get(path`/get_exist_flag_data/${contract_id}`)).data.data.receipt_id
  const hasEarlier = !isBlank(earlier)
  const params = { contract_id, exist_data_flag: hasEarlier, previous_receipt_id: earlier || 0 }
  const { data } = await $api.get<OpenBillsAnswer>('/get_receipt_allocation_data', { params })
  return { answer: data, hasEarlier }
}

/** The bills to which a new receipt can be allocated, and the excess of earlier receipts. */
export interface OpenBills {
  bills: Bill[]
  previous: Amount
}

export async function readOpenBills(contract_id: Id): Promise<OpenBills> {
  const { answer, hasEarlier } = await readContractBills(contract_id)
  return { bills: openBills(answer, hasEarlier), previous: answer.val?.excess ?? 0 }
}

/** Returns what is due on each day, as a single string for comparison. */
export const duesOf = ({ bills }: OpenBills) =>
  bills.map(({ payment_date, total_value }) => `${payment_date} ${hundredths(total_value)}`).join()
