import { approvalOf } from '@/approvals/decide'
import { isWaiting } from '@/approvals/rows'
import { screen_auth } from '@/frame/session/rights'
import { session } from '@/frame/session/session'
import { answerOr } from '@/kit/requests/shared-record'
import { sameId, type Id } from '@/kit/values/ids'
import { readListed } from '../lists/scoped-list'
import { pendingQuotations } from './list/quotation-lists'
import type { LoadedQuotation } from './stored-quotation'

interface Begun {
  status: string
  created_by?: Id | null
}

export const mayEdit = () => screen_auth('SCN_FMS_QUOTATION', 'edit_screen')

/** Whether the user may finish a quotation. Users who may only add quotations can finish their own. */
export const mayFinish = ({ created_by }: Begun) =>
  mayEdit() ||
  (screen_auth('SCN_FMS_QUOTATION', 'add_screen') && sameId(created_by, session.number('USER_ID')))

export const isDraft = ({ status }: Begun) => status === 'Quotation Incomplete'

/** Whether no approver is currently asked to decide on a submitted quotation. False if that is unknown. */
async function isUnsent(id: number): Promise<boolean> {
  return answerOr(false, async () => {
    const [listed] = await readListed(pendingQuotations(), { quotation_no_id: [id] })
    const rows = listed?.approval_process
    return !(rows ? rows.some(isWaiting) : await approvalOf('Quotation', id).isWaiting())
  })
}

/**
 * Returns what is still to be done for a quotation: missing rows or the approval, if its page was closed too
 * early, or corrections, if the approvers sent it back.
 */
export async function leftOf({ record, lifts, consolidated }: LoadedQuotation) {
  if (isDraft(record)) return 'rows'
  if (record.status === 'Quotation Resubmitted') return 'corrections'
  if (record.status !== 'Quotation Generated' || !(await isUnsent(record.id))) return undefined
  return consolidated.length && lifts.every(({ amc_dataset }) => amc_dataset.length) ? 'approval' : 'rows'
}
