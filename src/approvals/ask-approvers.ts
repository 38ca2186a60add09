import { $api } from '@/frame/requests/http'
import { global_push_toast } from '@/kit/messages/toast'
import { logFailure } from '@/kit/requests/log'
import { foundOrNone, wasRefused } from '@/kit/requests/refusals'
import { reasonOf } from '@/kit/requests/save-failure'
import { approvalKinds, type TransactionType } from './kinds'
import { readAskedRows } from './read-rows'
import { updateRecordStatus } from './record-status'
import { actingUser, isWaiting, openingRows, type ApprovalLevel } from './rows'

type OpenedType = Exclude<TransactionType, 'ItemMaster'>

/**
 * Returns a function that sends one saved record to its approvers and updates its status. It rejects if that fails; a
 * retry does only what is missing, and creates no second set of rows after a lost response.
 *
 * - `keepsStatus`: the record is in force and about to change, so its status stays.
 * - `once`: the record needs approval only once, so any rows are its own. Otherwise only waiting rows count.
 * - `mayBeSaved`: an earlier attempt may have saved the rows, so check before sending them.
 *
 * If the rows cannot be read, a rejected retry can mean that they are saved: the user is told to check.
 */
export function approvalOpener(
  type: OpenedType,
  levels: ApprovalLevel[],
  { keepsStatus = false, once = false, mayBeSaved = false } = {},
) {
  const { status, statusWithoutLevels, rowsWithoutLevels, refusesRepeats } = approvalKinds[type]
  let rowsMissing = levels.length > 0 || Boolean(rowsWithoutLevels)
  const statusNeeded = status && !keepsStatus && (levels.length > 0 || statusWithoutLevels)
  /** Whether the rows may have been saved although no response came. */
  let rowsMayBeSaved = mayBeSaved
  /** Whether the last check could not read the rows. */
  let isUntold = false

  async function isSent(recordId: number) {
    const reading = readAskedRows(type, recordId)
    isUntold = await reading.then(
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
      rowsMayBeSaved = !wasRefused(error)
      if (rowsMayBeSaved || !isUntold || !refusesRepeats) throw error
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
 * Does the same after a form that does not wait for it. Answers whether it is done; when it is not, the user is told and
 * can repeat what is missing, wherever the screen has gone meanwhile. Forms that save in steps use `approvalOpener`.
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
      global_push_toast('error', 'The record is saved, but was not sent for approval.', {
        name: 'Try again',
        run: send,
      })
      return false
    }
  }
  return send()
}
