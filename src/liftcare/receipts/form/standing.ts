import type { approvalOf } from '@/approvals/decide'
import { screen_auth } from '@/frame/session/rights'
import { isCorrectable, readApproved } from '../list/receipt-lists'
import { readDepositOf } from './deposit'
import { readReceipt } from './stored-receipt'

/** Who is asked decides on a receipt; once all have agreed it can be corrected, unless the bank has paid it already. */
export type Mode = 'reads' | 'decides' | 'corrects'

/** A booked receipt, what its reader can do with it, and the deposit that it pays. */
export async function readStanding(id: number, approval: ReturnType<typeof approvalOf>) {
  const [read, isOpen] = await Promise.all([readReceipt(id), approval.isOpen()])
  const { cont_id, deposit_flag } = read.receipt

  async function findMode(): Promise<Mode> {
    const approved = cont_id && (await readApproved(id, { contract_no_id: [cont_id] }))
    if (!approved) return isOpen ? 'decides' : 'reads'
    return isCorrectable(approved) && screen_auth('SCN_FMS_RECEIPT', 'edit_screen') ? 'corrects' : 'reads'
  }
  const mode = await findMode()
  return { ...read, mode, deposit: mode === 'decides' && deposit_flag ? await readDepositOf(id) : undefined }
}
