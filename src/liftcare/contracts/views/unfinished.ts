import { approvalOf, approvalOpener, readApprovalLevels } from '@/frame/approvals/requests'
import type { RightName } from '@/frame/session/session'
import type { Step } from '@/kit/requests/chain'
import type { LoadedContract } from '../stored-contract'
import { submission } from '../write/into-force'
import { dropOutstanding, writeOutstanding } from '../write/outstanding'
import { CANCELLED, ending } from './cancellation'

/** What was begun with a contract and broke off before its page was closed. */
interface Unfinished {
  text: string
  button: string
  /** Who may finish it. */
  right: RightName
  steps(): Step[] | Promise<Step[]>
}

type Contract = Pick<LoadedContract, 'answer' | 'record' | 'lifts'>

export async function readUnfinished(contract: Contract): Promise<Unfinished | undefined> {
  const { id, status } = contract.record
  if (status === CANCELLED && holdsLifts(contract))
    return {
      text: 'This contract is cancelled, but its lifts are still under it.',
      button: 'Complete cancellation',
      right: 'edit_screen',
      steps: () => ending(id),
    }
  if (status === 'Contract Generated' && (await isUnsent(id)))
    return {
      text: 'Nobody has been asked to approve this contract yet.',
      button: 'Send for approval',
      right: 'add_screen',
      steps: () => sending(contract),
    }
}

const holdsLifts = ({ answer, record }: Contract) =>
  answer.lift_dataset.some(
    ({ contract_no, lift_status }) => contract_no === record.contract_no && lift_status === 'Live',
  )

/** Where nobody says who was asked, a submitted contract counts as sent. */
const isUnsent = (id: number) =>
  approvalOf('Contract', id)
    .isWaiting()
    .then(
      (isWaiting) => !isWaiting,
      () => false,
    )

/** All that follows a submission. A first try, or somebody else, may have stored the approval rows meanwhile. */
async function sending({ record: { id }, lifts }: Contract): Promise<Step[]> {
  const levels = await readApprovalLevels('Contract')
  return submission({
    id: () => id,
    levels,
    lifts: () => lifts,
    ask: approvalOpener('Contract', levels, { once: true, perhapsSent: true }),
    async owe() {
      await dropOutstanding(lifts)
      await writeOutstanding(id, lifts)
    },
  })
}
