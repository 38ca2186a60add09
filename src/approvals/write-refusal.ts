import { $api } from '@/frame/requests/http'
import { runChain } from '@/kit/requests/chain'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { foundOrNone } from '@/kit/requests/rejections'
import { sameId, type Id } from '@/kit/values/ids'
import { approvalKinds, type DecidedRecord, type TransactionType, type Written } from './kinds'
import { ownEntity } from './own-entity'
import { actingUser } from './rows'

/** Ways to load what a rejection depends on. */
export interface RefusalSources {
  /** Loads the record, if the usual call leaves out fields that a rejection depends on. */
  readRecord?(): Promise<DecidedRecord>
  /** Loads what the record has used, and returns a function that makes it available again. */
  readRelease?(): Promise<Written['release']>
}

async function readDecided(type: TransactionType, recordId: number): Promise<DecidedRecord> {
  const { address, parameter } = approvalKinds[type].decidedBy!
  const params = { [parameter]: recordId, version: 0 }
  return (await $api.get<{ data: DecidedRecord }>(address, { params })).data.data
}

/**
 * Whether a contract renews others. These are still in force if it is rejected, unlike those that it merges.
 */
async function isRenewal({ quotation_detail_id: id }: DecidedRecord): Promise<boolean> {
  if (!id) return false
  const quotation = readDecided('Quotation', Number(id))
  return (await foundOrNone(quotation.then((one) => one.renewal_contract_ids ?? []))).length > 0
}

/**
 * Keeps lifts of a rejected record that are in force: another quotation for them may have become a contract,
 * or they are still under the contract that was to be renewed.
 */
async function sparingLive(changes: Written, { lift_ids }: DecidedRecord): Promise<Written> {
  if (!changes.lifts || !lift_ids?.length) return changes
  const request = $api.get('/get_multiple_lift/', { params: { lift_ids } })
  const lifts = await foundOrNone(request.then(listOf<{ id: Id; status?: string | null }>))
  const live = lifts.filter(({ status }) => status === 'Live')
  const others = lift_ids.filter((id) => !live.some((lift) => sameId(lift.id, id)))
  return live.length ? { ...changes, onlyLifts: others } : changes
}

/**
 * Returns what a rejection or resubmission changes in the record itself, or undefined if the server does
 * that.
 */
export async function readWritten(
  type: TransactionType,
  recordId: number,
  { readRecord = () => readDecided(type, recordId), readRelease }: RefusalSources = {},
): Promise<Written | undefined> {
  const { written } = approvalKinds[type]
  const record = typeof written === 'function' ? await readRecord() : {}
  let changes = typeof written === 'function' ? written(record) : written
  if (changes && (type === 'Quotation' || (type === 'Contract' && (await isRenewal(record)))))
    changes = await sparingLive(changes, record)
  return readRelease ? { ...changes, release: await readRelease() } : changes
}

interface Refusal {
  type: TransactionType
  recordId: number
  action: 'reject' | 'resubmit'
  reason: string
  /** Who rejected the record, and when. By default, the signed-in user does so now. */
  rejection?: { rejected_by: number; rejected_on: string | null }
}

/**
 * Updates the record itself after a rejection or resubmission. A rejection also releases what the record has
 * used, such as its lifts and its quotation.
 */
export async function writeRefusal(
  { type, recordId, action, reason, rejection }: Refusal,
  { [action]: status, fields, entity_id, ends, lifts, onlyLifts, frees, release }: Written,
) {
  const { table } = approvalKinds[type]
  if (!table || !(status || fields)) return
  const { userId, now } = actingUser()
  const by =
    action === 'reject'
      ? { rejected_by: userId, rejected_on: now, reason_for_rejection: reason, ...rejection }
      : { resubmited_by: userId, resubmitted_on: now, reason_for_rejection: reason }
  const record = {
    ...ownEntity({ entity_id }),
    ...(status ? { status, ...(ends ? { active: false } : by) } : fields),
    updated_by: userId,
  }
  await $api.put(path`${table}/${recordId}`, { ...(ends && { id: recordId }), [table]: record })
  if (action !== 'reject') return
  // If the quotation cannot be reopened, its lifts are still freed. The failure is shown, because a closed
  // quotation cannot get a new contract.
  if (frees) {
    const address = path`${frees.table}/${frees.id}`
    const reopened = {
      failure: 'The contract is rejected, but its quotation is still closed.',
      run: () => $api.put(address, { [frees.table]: { status: frees.status, updated_by: userId } }),
    }
    await runChain([reopened], address)
  }
  // The usual call sets all lifts of the record. To set the others back afterwards could fail, and would
  // leave lifts in force without their contract's status.
  if (lifts && !onlyLifts)
    await $api.get('/updateStatus/forLift', {
      params: { status: lifts, table_name: table, table_id: recordId },
    })
  if (onlyLifts?.length)
    await $api.put('/multiple_update_lift', { lift_params: onlyLifts.map((id) => ({ id, status: lifts })) })
  await release?.()
}
