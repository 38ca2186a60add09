import type { Step } from '@/kit/requests/chain'
import type { LoadedContract } from '../stored-contract'
import { CANCELLED, ending } from './cancellation'

/** What is missing of a cancellation whose last steps failed before its page was closed: its lifts are still under it. */
export function missingSteps({ record, answer }: Pick<LoadedContract, 'answer' | 'record'>): Step[] {
  const { id, status, contract_no } = record
  const isHeld = (lift: (typeof answer.lift_dataset)[number]) =>
    lift.contract_no === contract_no && lift.lift_status === 'Live'
  return status === CANCELLED && answer.lift_dataset.some(isHeld) ? ending(id) : []
}
