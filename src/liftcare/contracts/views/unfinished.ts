import { contractPurpose } from '@/frame/approvals/kinds'
import type { Step } from '@/kit/requests/chain'
import { leaving } from '../demerge/demerges'
import type { LoadedContract } from '../stored-contract'
import { CANCELLED, ending } from './cancellation'
import type { Approvers } from './request'

/** What is missing of a request to which all approvers have agreed: its last steps failed, and their page was closed. */
export function missingSteps(
  { record, answer }: Pick<LoadedContract, 'answer' | 'record'>,
  agreed: Approvers['agreed'],
): Step[] {
  const { id, status, contract_no, new_demerged_ids } = record
  const purpose = contractPurpose(record)
  if (agreed === 'demerge' && purpose === agreed) return [leaving(id, () => new_demerged_ids!)]
  const holdsLifts = answer.lift_dataset.some((lift) => lift.contract_no === contract_no)
  const isDue = purpose === agreed || (status === CANCELLED && holdsLifts)
  return agreed === 'cancellation' && isDue ? ending(id) : []
}
