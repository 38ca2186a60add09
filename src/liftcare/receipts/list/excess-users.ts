import { answerOr } from '@/kit/requests/shared-record'
import { readListed } from '../../lists/scoped-list'
import { readReceipt } from '../form/stored-receipt'
import { receiptApproved, receiptPending, type ListedReceipt } from './receipt-lists'

/** Returns the numbers of later receipts that may have paid bills with the excess of this one. */
export const readExcessUsers = (
  { id }: Pick<ListedReceipt, 'id'>,
  read = () => readReceipt(id),
): Promise<string[]> =>
  answerOr([], async () => {
    const { cont_id, csr_flag, current_excess_amount } = (await read()).receipt
    // An excess in the "CSR Fund" pays no later bills.
    if (!cont_id || csr_flag || !(Number(current_excess_amount) > 0)) return []
    const lists = [receiptApproved(() => {}), receiptPending()]
    const own = await Promise.all(lists.map((list) => readListed(list, { contract_no_id: [cont_id] })))
    return own
      .flat()
      .filter((receipt) => receipt.id > id && receipt.status !== 'Realization Rejected')
      .map(({ rc_no }) => rc_no)
  })
