import { $api } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { path } from '@/kit/requests/path'
import { approvalKinds, type DecidedRecord, type TransactionType, type Written } from './kinds'
import { actingUser } from './rows'

/**
 * Returns what a rejection or resubmission changes in the record itself, or undefined if the server does
 * that.
 */
export async function readWritten(
  type: TransactionType,
  recordId: number,
  readRecord?: () => Promise<DecidedRecord>,
): Promise<Written | undefined> {
  const { decidedBy, written } = approvalKinds[type]
  if (typeof written !== 'function') return written
  if (readRecord) return written(await readRecord())
  const { address, parameter } = decidedBy!
  const params = { [parameter]: recordId, version: 0 }
  return written((await $api.get<{ data: DecidedRecord }>(address, { params })).data.data)
}

interface Refusal {
  type: TransactionType
  recordId: number
  action: 'reject' | 'resubmit'
  reason: string
}

/**
 * Updates the record itself after a rejection or resubmission. A rejection also releases its lifts and its
 * quotation.
 */
export async function writeRefusal(
  { type, recordId, action, reason }: Refusal,
  { [action]: status, fields, withEntity, ends, lifts, frees }: Written,
) {
  const { table } = approvalKinds[type]
  if (!table || !(status || fields)) return
  const { userId, now } = actingUser()
  const by =
    action === 'reject'
      ? { rejected_by: userId, rejected_on: now, reason_for_rejection: reason }
      : { resubmited_by: userId, resubmitted_on: now }
  const record = {
    ...(withEntity && { entity_id: session.number('ENTITY_ID') }),
    ...(status ? { status, ...(ends ? { active: false } : by) } : fields),
    updated_by: userId,
  }
  await $api.put(path`${table}/${recordId}`, { ...(ends && { id: recordId }), [table]: record })
  if (action !== 'reject') return
  if (frees)
    await $api.put(path`${frees.table}/${frees.id}`, {
      [frees.table]: { status: frees.status, updated_by: userId },
    })
  if (lifts)
    await $api.get('/updateStatus/forLift', {
      params: { status: lifts, table_name: table, table_id: recordId },
    })
}
