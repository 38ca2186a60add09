import type { approvalOf } from '@/approvals/decide'
import { screen_auth } from '@/frame/session/rights'
import { isCorrectable, readApproved } from '../list/receipt-lists'
import { readDepositOf } from './deposit'
import { readReceipt } from './stored-receipt'

/**
 * What the user can do with a receipt: view it, decide on it when asked to, or correct it. It can be
 * corrected from its approval until the bank has paid it.
 */
export type Mode = 'reads' | 'decides' | 'corrects'

/** Loads a saved receipt, what the user can do with it and, for a decision, the deposit that it pays. */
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
