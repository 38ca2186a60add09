import type { approvalOf } from '@/approvals/decide'
import { screen_auth } from '@/frame/session/rights'
import { ifListed } from '@/kit/requests/rejections'
import { answerOr } from '@/kit/requests/shared-record'
import { isCorrectable, readApproved } from '../list/receipt-lists'
import { readDepositOf } from './deposit'
import { readReceipt, withEarlierExcess } from './stored-receipt'

/**
 * What the user can do with a receipt: view it, decide on it when asked to, or correct it. It can be
 * corrected from its approval until the bank has paid it.
 */
export type Mode = 'reads' | 'decides' | 'corrects'

/**
 * Loads a saved receipt, what the user can do with it and, for a decision, the deposit that it pays. The
 * deposit is missing if the user cannot see it.
 */
export async function readStanding(id: number, approval: ReturnType<typeof approvalOf>) {
  const [read, isOpen] = await Promise.all([readReceipt(id), approval.isOpen()])
  const { cont_id, deposit_flag } = read.receipt

  const whole = withEarlierExcess(id, read)
  // Handled below, once the mode is known.
  whole.catch(() => {})
  const approved = (cont_id && (await readApproved(id, { contract_no_id: [cont_id] }))) || undefined

  function findMode(): Mode {
    if (!approved) return isOpen ? 'decides' : 'reads'
    return isCorrectable(approved) && screen_auth('SCN_FMS_RECEIPT', 'edit_screen') ? 'corrects' : 'reads'
  }
  const mode = findMode()
  const paysDeposit = mode === 'decides' && deposit_flag
  // A decision without the excess would lose it, but the receipt can still be viewed.
  const receipt = mode === 'reads' ? await answerOr(read, () => whole) : await whole
  return {
    ...receipt,
    mode,
    /** Whether the bank has refused the receipt. */
    isRefused: approved?.status === 'Realization Rejected',
    deposit: paysDeposit ? await ifListed(readDepositOf(id)) : undefined,
  }
}
