import { $api } from '@/frame/requests/http'
import { listOf } from '@/kit/requests/list-of'
import { isNotFound, wasRejected } from '@/kit/requests/rejections'
import { matchingRows, sameId } from '@/kit/values/ids'
import { rowsAddress, type MaterialRequestStage, type TransactionType } from './kinds'
import { readPendingCustomers } from './pending-customers'
import type { StoredApprovalRow } from './rows'

/** Thrown if a response contains only approval rows of other records. */
export class ForeignRowsError extends Error {}

/** Whether the server does not offer approval rows: it has rejected the request, or sent those of other records. */
export const areUnavailable = (error: unknown) => wasRejected(error) || error instanceof ForeignRowsError

/** Loads the approval rows of one record. Not every server supports this. */
export async function readApprovalRows(
  type: TransactionType,
  recordId: number,
  stage?: MaterialRequestStage,
) {
  const { address, parameter, others } = rowsAddress(type, stage)
  const params = { ...others, [parameter]: recordId }
  const rows = listOf<StoredApprovalRow>(await $api.get(address, { params }))
  const own = matchingRows(rows, { transaction_type: type, transaction_type_id: recordId })
  if (rows.length && !own.length) throw new ForeignRowsError(`No approval rows of ${type} ${recordId}`)
  return own
}

type LoadedRows = StoredApprovalRow[] | null | undefined

/**
 * Other calls that include the approval rows of a record. They return undefined if the response does not show
 * them.
 */
const otherCalls: Partial<Record<TransactionType, (recordId: number) => Promise<LoadedRows>>> = {
  /** Searches the list of pending customers. */
  async Customer(recordId) {
    const listed = await readPendingCustomers()
    return listed.find(({ id }) => sameId(id, recordId))?.approval_process
  },
  /** Uses the details of the lift. */
  async Lift(lift_id) {
    const params = { lift_id }
    const [lift] = listOf<{ approval_list?: LoadedRows }>(await $api.get('/getLiftViewData', { params }))
    return lift?.approval_list
  },
  /** Uses the technical approval, which comes first. */
  MR: (recordId) => readApprovalRows('MR', recordId, 'Technical'),
}

/**
 * Loads the approval rows of a record, if necessary through a different call that includes them. Use it to
 * check who was asked.
 */
export async function readAskedRows(type: TransactionType, recordId: number, stage?: MaterialRequestStage) {
  try {
    return await readApprovalRows(type, recordId, stage)
  } catch (error) {
    // Every server supports the calls for a single stage, so a 404 means that no one was asked.
    if (stage && isNotFound(error)) return []
    const rows = await otherCalls[type]?.(recordId)
    if (rows === undefined) throw error
    return rows ?? []
  }
}
