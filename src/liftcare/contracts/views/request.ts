import { askedLevels } from '@/approvals/asked-levels'
import { approvalOf } from '@/approvals/decide'
import { contractPurpose, type DecidedRecord } from '@/approvals/kinds'
import { readApprovalLevels } from '@/approvals/levels'
import { ownEntity, type OfEntity } from '@/approvals/own-entity'
import { $api } from '@/frame/requests/http'
import { useRecordList } from '@/frame/requests/record-list'
import { session } from '@/frame/session/session'
import { fingerprint } from '@/kit/forms/unsaved'
import type { Step } from '@/kit/requests/chain'
import { path } from '@/kit/requests/path'
import { FinalError } from '@/kit/requests/save-failure'
import { refreshed } from '@/kit/requests/shared-record'
import type { Id } from '@/kit/values/ids'
import { contractApproval } from '../contract-approval'
import { obstacleOf } from '../purpose'
import { readContractRecord, type ContractRecord } from '../stored-contract'

// Functions shared by all requests for contracts in force: cancellations and demerges.

export const writeContract = (contract: OfEntity & { id: number }, fields: object) =>
  $api.put(path`contract_details/${contract.id}`, {
    contract_details: { ...ownEntity(contract), updated_by: session.number('USER_ID'), ...fields },
  })

/** Returns whether a request is waiting for a decision, or undefined if that cannot be loaded. */
const findUndecided = (id: number) =>
  approvalOf('Contract', id)
    .isWaiting()
    .catch(() => undefined)

/** Whether a request is waiting for a decision. If that is unknown, it does not block another request. */
const isUndecided = async (id: number) => Boolean(await findUndecided(id))

type Asked = DecidedRecord & { id: number }

/** Returns the lifts that have left a contract and those that are to leave, as a string for comparison. */
const leaversOf = ({ demerged_ids, new_demerged_ids }: DecidedRecord) =>
  fingerprint([demerged_ids, new_demerged_ids])

/**
 * Runs before the first save of a request, and stops it if someone else has requested something in the
 * meantime or if the lifts have changed.
 */
export function unlessWaiting(
  contract: Asked,
  obstacle: (now: DecidedRecord, isWaiting: boolean) => string | Promise<string> = obstacleOf,
): Step {
  const { id } = contract
  let isChecked = false
  return {
    failure: 'Nothing was saved.',
    async run() {
      if (isChecked) return
      const [now, isWaiting] = await Promise.all([
        refreshed(contract, () => readContractRecord(id)),
        isUndecided(id),
      ])
      const reason = await obstacle(now, isWaiting)
      if (reason) throw new FinalError(reason)
      if (leaversOf(now) !== leaversOf(contract))
        throw new FinalError('The lifts of this contract have changed in the meantime. Open it again.')
      isChecked = true
    },
  }
}

/**
 * Returns a warning if lifts may still be waiting to be demerged, or an empty string. `mayBeAsked` is whether
 * approvers may have been asked, because their rows could not be loaded.
 */
export const demergeDoubt = (contract: DecidedRecord, mayBeAsked: boolean) =>
  mayBeAsked && contractPurpose(contract) === 'demerge'
    ? 'Lifts of this contract may still be waiting to be demerged.'
    : ''

/**
 * Returns messages about a contract in force that is to be replaced: `reason` if it is waiting for a demerge
 * or a cancellation, and `doubt` if it may be waiting for a demerge. Both are empty if there is nothing to
 * say.
 */
export async function readWaiting(id: Id): Promise<{ reason: string; doubt: string }> {
  const [contract, undecided] = await Promise.all([
    refreshed<Partial<ContractRecord>>({}, () => readContractRecord(id)),
    findUndecided(Number(id)),
  ])
  const named = (text: string) => text && `${contract.contract_no}: ${text}`
  return {
    reason: named(contractPurpose(contract) === 'contract' ? '' : obstacleOf(contract, Boolean(undecided))),
    doubt: named(demergeDoubt(contract, undecided === undefined)),
  }
}

/** Runs before a decision: the request the user has read may have been rejected and replaced by another. */
export const unlessReplaced = (read: Asked): Step => ({
  failure: 'Your decision was not saved.',
  async run() {
    const subject = (record: DecidedRecord) => [contractPurpose(record), record.new_demerged_ids ?? ''].join()
    if (subject(await refreshed(read, () => readContractRecord(read.id))) !== subject(read))
      throw new FinalError('What was requested for this contract has changed in the meantime. Open it again.')
  },
})

/** Loads what must be known about the approvers before anything is requested for a contract. */
export async function readApprovers(id: number) {
  const approval = contractApproval(id, {
    askedLater: askedLevels(async () => (await readContractRecord(id)).cancellation_date),
  })
  const [levels, isTurn, undecided] = await Promise.all([
    readApprovalLevels('Contract'),
    approval.isOpen(),
    findUndecided(id),
  ])
  return {
    approval,
    levels,
    isTurn,
    isWaiting: Boolean(undecided),
    /** Whether approvers may already have been asked, because their rows could not be loaded. */
    mayBeAsked: levels.length > 0 && undecided === undefined,
  }
}
export type Approvers = Awaited<ReturnType<typeof readApprovers>>

export interface Reason {
  id: number
  reason: string
}

export const useReasons = (type: 'Cancellation' | 'Demerger') =>
  useRecordList<Reason>(path`get_reasons_edit_data/${type}/${session.text('ENTITY_ID')}`)
