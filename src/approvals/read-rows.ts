import { $api } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { listOf } from '@/kit/requests/list-of'
import { fittingRows, sameId } from '@/kit/values/ids'
import { rowsAddress, type MaterialRequestStage, type TransactionType } from './kinds'
import type { StoredApprovalRow } from './rows'

/** An answer that holds the rows of other records alone says nothing of this one. */
export class ForeignRowsError extends Error {}

/** The rows of one record; a service may not answer them. */
export async function readApprovalRows(
  type: TransactionType,
  recordId: number,
  stage?: MaterialRequestStage,
) {
  const { address, parameter, others } = rowsAddress(type, stage)
  const params = { ...others, [parameter]: recordId }
  const rows = listOf<StoredApprovalRow>(await $api.get(address, { params }))
  const own = fittingRows(rows, { transaction_type: type, transaction_type_id: recordId })
  if (rows.length && !own.length) throw new ForeignRowsError(`No approval rows of ${type} ${recordId}`)
  return own
}

type Told = StoredApprovalRow[] | null | undefined

/** What else tells who has been asked about a record; undefined where it does not name the record. */
const toldElsewhere: Partial<Record<TransactionType, (recordId: number) => Promise<Told>>> = {
  /** The list of those that wait. */
  async Customer(recordId) {
    const params = {
      active: true,
      entity_id: session.text('ENTITY_ID'),
      status: 'Pending',
      user_id: session.number('USER_ID'),
    }
    const listed = listOf<{ id: number; approval_process?: Told }>(await $api.get('customer_dtl', { params }))
    return listed.find(({ id }) => sameId(id, recordId))?.approval_process
  },
  /** Its view. */
  async Lift(lift_id) {
    const params = { lift_id }
    const [lift] = listOf<{ approval_list?: Told }>(await $api.get('/getLiftViewData', { params }))
    return lift?.approval_list
  },
  /** Its technical approvers come first. */
  MR: (recordId) => readApprovalRows('MR', recordId, 'Technical'),
}

/** The same, where it only matters who has been asked: not everybody answers the rows by themselves. */
export async function readAskedRows(type: TransactionType, recordId: number, stage?: MaterialRequestStage) {
  try {
    return await readApprovalRows(type, recordId, stage)
  } catch (error) {
    const rows = await toldElsewhere[type]?.(recordId)
    if (rows === undefined) throw error
    return rows ?? []
  }
}
