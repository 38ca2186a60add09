import { now } from '@/kit/values/dates'
import { logFailure } from '@/kit/requests/log'
import { global_push_toast } from '@/kit/messages/toast'
import { $api } from '../http'
import { session } from '../session'
import {
  approvalKinds,
  materialRequestStages,
  type MaterialRequestStage,
  type TransactionType,
} from './kinds'
import { openingRows, type ApprovalLevel, type Decision } from './rows'

/** The signed-in user, acting now. */
const actingUser = () => ({ userId: session.number('USER_ID') ?? 0, now: now() })

/**
 * The levels that a kind of record has to pass. It fails when they cannot be read: only an empty list means
 * that nobody has to approve.
 */
export async function readApprovalLevels(type: TransactionType): Promise<ApprovalLevel[]> {
  const address = approvalKinds[type].levels ?? '/get_approval_list_asclevel'
  const params = { active: true, setting_type: 'NonMonetaryLevel', transaction_type: type }
  const answer = await $api.get<{ data: (ApprovalLevel & { effective_to?: string | null })[] }>(address, {
    params,
  })
  const levels = answer.data.data
  if (!Array.isArray(levels)) throw new Error(`The approval levels of ${type} could not be read`)
  return type === 'ItemMaster' ? levels.filter((level) => !level.effective_to) : levels
}

/**
 * Sends a saved record into approval and has its status brought in line. Answers whether that is done; when it
 * is not, the user is told and can repeat what is missing, wherever the screen has gone meanwhile.
 */
export function insertApprovalDataset(
  type: Exclude<TransactionType, 'ItemMaster'>,
  recordId: number,
  levels: ApprovalLevel[],
): Promise<boolean> {
  const rows = openingRows(levels, recordId, actingUser())
  const { status, statusWithoutLevels } = approvalKinds[type]
  // The back end waits for the rows of a material request, even when there are none.
  let rowsMissing = levels.length > 0 || type === 'MR'
  const statusNeeded = status && (levels.length > 0 || statusWithoutLevels)

  async function send(): Promise<boolean> {
    try {
      if (rowsMissing) await $api.post('/approval_process__multiple_insert', { approval_process: rows })
      rowsMissing = false
      if (statusNeeded) await updateRecordStatus(type, recordId)
      return true
    } catch (error) {
      logFailure('Approval rows', error)
      global_push_toast('error', 'The record is saved but was not sent for approval.', {
        name: 'Try again',
        run: send,
      })
      return false
    }
  }
  return send()
}

/** Stores the decision of an approver; it fails when the back end refuses it. */
export const sendDecision = (decision: Decision) => $api.put(decisionAddress(decision), decision)

const decisionAddress = ({ transaction_type: type, mr_transaction_type: stage }: Decision) =>
  type === 'MR' && stage ? materialRequestStages[stage].decide : '/approval_process_multiple_update'

/** Has the back end bring a record's status in line with its approval rows. */
export async function updateRecordStatus(
  type: TransactionType,
  recordId: number,
  stage?: MaterialRequestStage,
): Promise<void> {
  const { status, parameter = 'id' } = stage ? materialRequestStages[stage] : approvalKinds[type]
  if (status) await $api.get(status, { params: { [parameter]: recordId } })
}
