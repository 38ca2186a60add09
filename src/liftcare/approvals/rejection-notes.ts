import { contractPurpose } from '@/approvals/kinds'
import type { InboxRow } from '@/approvals/own-turn'
import { readContractRecord } from '../contracts/stored-contract'

/** What an approver should know before rejecting a record in the inbox. */
export interface RejectionNotes {
  /** What the rejection means. */
  effect?: string
  /** Who sees the reason. */
  reason?: string
}

const CORRECTABLE = {
  effect: 'This is final. To have it corrected, open it with "Approve" and use "Resubmit".',
}
const FINAL = { effect: 'This is final: it cannot be corrected afterwards.' }
const UNSEEN = { reason: 'The person who asked for this will not see the reason' }

/**
 * Returns the notes for a record. A contract has to be loaded first, because they depend on what was
 * requested.
 */
export async function readRejectionNotes(row: InboxRow): Promise<RejectionNotes> {
  switch (row.proc_transaction_type) {
    case 'Lift':
      return { effect: 'This is final: the lift has to be entered again.' }
    case 'Quotation':
      return CORRECTABLE
    case 'Contract': {
      const contract = await readContractRecord(row.transaction_mstr_id)
      return contractPurpose(contract) === 'contract' ? CORRECTABLE : UNSEEN
    }
    case 'Receipt':
      return FINAL
    case 'ItemMaster':
      return { effect: 'This is final. To have it corrected, open it with "Approve" and use "Hold".' }
    case 'MR':
      return { ...FINAL, ...UNSEEN }
    case 'MRQuotation':
    case 'MRContract':
    case 'Billing':
      return UNSEEN
    default:
      return {}
  }
}
