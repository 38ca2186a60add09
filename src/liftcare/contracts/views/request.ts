import { contractPurpose, type DecidedRecord } from '@/frame/approvals/kinds'
import { approvalOf, readApprovalLevels } from '@/frame/approvals/requests'
import { $api } from '@/frame/http'
import { useRecordList } from '@/frame/record-list'
import { session } from '@/frame/session'
import type { Step } from '@/kit/requests/chain'
import { path } from '@/kit/requests/path'
import { FinalError } from '@/kit/requests/save-failure'
import { obstacleOf } from '../purpose'

/** What stands behind every change that is wanted of a running contract. */

export const signature = () => ({
  ...{ entity_id: session.number('ENTITY_ID'), updated_by: session.number('USER_ID') },
})

export const writeContract = (id: number, fields: object) =>
  $api.put(path`contract_details/${id}`, { contract_details: { ...signature(), ...fields } })

const readRecord = async (id: number) =>
  (await $api.get<{ data: DecidedRecord }>(path`contract_details/${id}`)).data.data

/** How far the latest request to the approvers of a contract has come. It waits until its last step is taken. */
async function readProgress(id: number) {
  const approval = approvalOf('Contract', id)
  const [record, isUndecided, agreed] = await Promise.all([
    readRecord(id),
    approval.isWaiting(),
    approval.agreedTo(),
  ])
  const isUnfinished = agreed !== 'contract' && agreed === contractPurpose(record)
  return { record, agreed, isWaiting: isUndecided || isUnfinished }
}

/** Goes before the first write: a colleague can have asked for something else meanwhile. */
export function unlessWaiting(id: number, obstacle = obstacleOf): Step {
  let isChecked = false
  return {
    failure: 'Nothing is saved.',
    async run() {
      if (isChecked) return
      const { record, isWaiting } = await readProgress(id)
      const reason = obstacle(record, isWaiting)
      if (reason) throw new FinalError(reason)
      isChecked = true
    },
  }
}

/** Goes before a decision: what its user has read can have been refused meanwhile, and something else asked for. */
export const unlessReplaced = ({ id, ...read }: DecidedRecord & { id: number }): Step => ({
  failure: 'Your decision is not saved.',
  async run() {
    const subject = (record: DecidedRecord) => [contractPurpose(record), record.new_demerged_ids ?? ''].join()
    if (subject(await readRecord(id)) !== subject(read))
      throw new FinalError('Something else is asked for by now. Open the contract again.')
  },
})

/** Steps that are only taken when one before them has found that they are due. */
export const onlyWhen = (isDue: () => boolean, steps: readonly Step[]): Step[] =>
  steps.map((step) => ({ ...step, run: (sent) => isDue() && step.run(sent) }))

/** What has to be known of the approvers of a contract before anything is wanted of it. */
export async function readApprovers(id: number) {
  const approval = approvalOf('Contract', id)
  const [levels, isTurn, { agreed, isWaiting }] = await Promise.all([
    readApprovalLevels('Contract'),
    approval.isOpen(),
    readProgress(id),
  ])
  return { approval, levels, isTurn, agreed, isWaiting }
}
export type Approvers = Awaited<ReturnType<typeof readApprovers>>

export interface Reason {
  id: number
  reason: string
}

export const useReasons = (type: 'Cancellation' | 'Demerger') =>
  useRecordList<Reason>(path`get_reasons_edit_data/${type}/${session.text('ENTITY_ID')}`)
