import { approvalOpener } from '@/approvals/ask-approvers'
import { withdrawnDemerge } from '@/approvals/kinds'
import { isApprovedAtOnce, isLastDecision, type ApprovalLevel } from '@/approvals/rows'
import { $api } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import { fingerprint } from '@/kit/forms/unsaved'
import { global_push_toast } from '@/kit/messages/toast'
import { onlyWhen, resumable, type Step } from '@/kit/requests/chain'
import { listOf } from '@/kit/requests/list-of'
import { wasRejected } from '@/kit/requests/rejections'
import { ExplainedError } from '@/kit/requests/save-failure'
import { answerOr } from '@/kit/requests/shared-record'
import { today } from '@/kit/values/dates'
import { isBlank, sameId, type Id } from '@/kit/values/ids'
import type { Typed } from '../../schedules/lift-entry'
import { liftsElsewhere, type Ended } from '../lifts-under'
import type { ContractRecord, LoadedContract } from '../stored-contract'
import { unlessWaiting, writeContract, type Approvers } from './request'

export const CANCELLED = 'Contract Cancelled'

/** What a lift still has to pay, or has paid in advance, when its contract ends. */
export interface CancelledLift {
  /** The lift's number in the contract. It does not change when other lifts leave. */
  sno: number
  id: number
  lift_code: string
  outstanding: Typed
  C_accured: string
  C_inadvance: string
}

export const liftsToCancel = ({
  answer,
  record,
}: Pick<LoadedContract, 'answer' | 'record'>): CancelledLift[] =>
  answer.lift_dataset
    .map(({ id, lift_code, outstanding }, place) => ({
      sno: place + 1,
      id,
      lift_code: lift_code ?? '-',
      C_accured: '0',
      C_inadvance: '0',
      outstanding: isBlank(outstanding) ? '-' : outstanding,
    }))
    .filter(({ id }) => !record.demerged_ids?.some((gone) => sameId(gone, id)))

/**
 * Sets the lifts of a cancelled contract to "Cancelled", except `liftsElsewhere`. The usual call would change
 * these, too.
 */
async function cancelLifts(contract: Ended) {
  const elsewhere = await liftsElsewhere(contract)
  if (!elsewhere.length) {
    const params = { status: 'Cancelled', table_name: 'contract_details', table_id: contract.id }
    return $api.get('/updateStatus/forLift', { params })
  }
  const left = contract.lift_ids.filter((lift) => !elsewhere.some((id) => sameId(id, lift)))
  const lifts = left.map((id) => ({ id, status: 'Cancelled' }))
  return lifts.length && $api.put('/lift_status_update', { lifts })
}

/** Returns the steps that end a contract once no more approvals are needed. */
export const ending = (contract: Ended): Step[] => [
  {
    failure: 'The cancellation is approved, but the contract is still in force.',
    run: () => writeContract(contract, { status: CANCELLED }),
  },
  {
    failure: 'The contract is cancelled, but its payments are still expected.',
    run: () => $api.get('/delete_pending/payments', { params: { contract_id: contract.id } }),
  },
  { failure: 'The contract is cancelled, but its lifts are not.', run: () => cancelLifts(contract) },
]

interface SentAmounts {
  contract_id: number
  lift_id: number
  cancellation_date: string
}

/** Whether amounts may have been saved although their request failed. Also true if they cannot be loaded. */
const mayBeSaved = (sent: readonly SentAmounts[]) =>
  answerOr(true, async () => {
    const params = { contract_id: sent[0]?.contract_id }
    const saved = listOf<SentAmounts>(await $api.get('cancellation_details', { params }))
    // Amounts from an earlier day belong to a request that was rejected.
    return saved.some(({ lift_id, cancellation_date: day }) =>
      sent.some((one) => sameId(one.lift_id, lift_id) && (!day || day.startsWith(one.cancellation_date))),
    )
  })

/** Saves the amounts. Does not send them again if they may have been saved: that could add a second set. */
function amountsWriter() {
  let sent: readonly SentAmounts[] | null = null
  let isSaved = false
  return async (rows: readonly SentAmounts[]) => {
    if (sent && (isSaved || (await mayBeSaved(sent)))) {
      if (fingerprint(sent) !== fingerprint(rows))
        global_push_toast('warning', 'The amounts of the lifts stay as you first sent them.')
      return
    }
    sent = rows
    try {
      await $api.post('/multipleInsert/Cancellation_details', { cancellation_details_bulk: rows })
      isSaved = true
    } catch (error) {
      if (!wasRejected(error))
        throw new ExplainedError(
          'The server did not answer, so they may have been saved after all. The next attempt does not save them twice.',
        )
      sent = null
      throw error
    }
  }
}

interface Entry {
  reason: Id | null
  lifts: readonly CancelledLift[]
}

/**
 * Returns a function that requests a cancellation. If no approval is needed, the contract ends immediately.
 */
export function cancellationRequest(contract: ContractRecord, levels: ApprovalLevel[], entry: () => Entry) {
  const { id } = contract
  const open = approvalOpener('Contract', levels, { keepsStatus: !levels.length })
  const day = today()
  return resumable([
    unlessWaiting(contract),
    {
      failure: 'The cancellation was not requested.',
      // With these lifts still listed, the approvers would decide on their demerge instead.
      run: () => contract.new_demerged_ids?.length && writeContract(contract, withdrawnDemerge(contract)),
    },
    {
      failure: 'The cancellation was not requested.',
      sends: () => entry().reason,
      run: (reason_for_cancel) =>
        writeContract(contract, { cancel_flag: true, reason_for_cancel, cancellation_date: today() }),
    },
    {
      failure: 'The amounts of the lifts were not saved.',
      sends: () =>
        entry().lifts.map((lift) => ({
          accured: String(lift.C_accured || 0),
          inadvance: String(lift.C_inadvance || 0),
          cancellation_date: day,
          contract_id: id,
          lift_id: lift.id,
          entity_id: session.number('ENTITY_ID'),
          outstanding: String(lift.outstanding),
        })),
      run: amountsWriter(),
    } as Step,
    { failure: 'The cancellation is saved, but was not sent for approval.', run: () => open(id) },
    ...onlyWhen(() => isApprovedAtOnce(levels), ending(contract)),
  ]).press
}

/** Returns a function that approves a cancellation. The last approval ends the contract. */
export function cancellationApproval(contract: Ended, { approval }: Approvers) {
  let isLast = false
  return resumable([
    {
      failure: 'Your decision was not saved.',
      run: async () => void (isLast = isLastDecision(await approval.decide('approve'))),
    },
    ...onlyWhen(() => isLast, ending(contract)),
  ]).press
}
