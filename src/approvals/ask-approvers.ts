import { $api } from '@/frame/requests/http'
import { global_push_toast } from '@/kit/messages/toast'
import { logFailure } from '@/kit/requests/log'
import { foundOrNone, wasRejected } from '@/kit/requests/rejections'
import { reasonOf, withReason } from '@/kit/requests/save-failure'
import { approvalKinds, type TransactionType } from './kinds'
import { readAskedRows } from './read-rows'
import { updateRecordStatus } from './record-status'
import { actingUser, isWaiting, openingRows, type ApprovalLevel } from './rows'

type OpenedType = Exclude<TransactionType, 'ItemMaster'>

/**
 * Returns a function that sends a saved record to its approvers and updates its status. It rejects if a
 * request fails; calling it again sends only what is missing.
 *
 * - `keepsStatus`: the record is in force and about to change, so its status stays.
 * - `once`: the record needs approval only once, so any rows count as sent. Otherwise only waiting rows do.
 * - `mayBeSaved`: an earlier attempt may have saved the rows, so check before sending them.
 *
 * Some kinds reject rows that are sent twice. If the rows cannot be loaded either, the user is told to check
 * the record.
 */
export function approvalOpener(
  type: OpenedType,
  levels: ApprovalLevel[],
  { keepsStatus = false, once = false, mayBeSaved = false } = {},
) {
  const { status, statusWithoutLevels, rowsWithoutLevels, refusesRepeats } = approvalKinds[type]
  let rowsMissing = levels.length > 0 || Boolean(rowsWithoutLevels)
  const statusNeeded = status && !keepsStatus && (levels.length > 0 || statusWithoutLevels)
  /** Whether an earlier attempt may have saved the rows although it failed. */
  let rowsMayBeSaved = mayBeSaved
  /** Whether the last check could not load the rows. */
  let isUnavailable = false

  async function isSent(recordId: number) {
    const reading = readAskedRows(type, recordId)
    isUnavailable = await reading.then(
      () => false,
      () => true,
    )
    const rows = await foundOrNone(reading)
    return once ? rows.length > 0 : rows.some(isWaiting)
  }

  async function sendRows(recordId: number) {
    const approval_process = openingRows(levels, recordId, actingUser())
    try {
      await $api.post('/approval_process__multiple_insert', { approval_process })
    } catch (error) {
      rowsMayBeSaved = !wasRejected(error)
      if (rowsMayBeSaved || !isUnavailable || !refusesRepeats) throw error
      const hint = `Your first attempt may have been saved. Check the record in its list. ${reasonOf(error)}`
      global_push_toast('warning', hint)
    }
  }

  return async function open(recordId: number): Promise<void> {
    if (rowsMissing && !(rowsMayBeSaved && (await isSent(recordId)))) await sendRows(recordId)
    rowsMissing = false
    if (statusNeeded) await updateRecordStatus(type, recordId)
  }
}

/**
 * Sends a saved record to its approvers and returns whether that worked. If not, a message offers to try
 * again, even after the user has left the screen. Forms that save in steps use `approvalOpener`.
 */
export function insertApprovalDataset(
  type: OpenedType,
  recordId: number,
  levels: ApprovalLevel[],
): Promise<boolean> {
  const open = approvalOpener(type, levels)

  async function send(): Promise<boolean> {
    try {
      await open(recordId)
      return true
    } catch (error) {
      logFailure('Approval rows', error)
      const failure = withReason('The record is saved, but was not sent for approval.', error)
      global_push_toast('error', failure, { name: 'Try again', run: send })
      return false
    }
  }
  return send()
}
