import { approvalOpener } from '@/approvals/ask-approvers'
import { approvalOf } from '@/approvals/decide'
import { contractPurpose } from '@/approvals/kinds'
import { readApprovalLevels } from '@/approvals/levels'
import { screen_auth } from '@/frame/session/rights'
import type { Step } from '@/kit/requests/chain'
import { answerOr } from '@/kit/requests/shared-record'
import { sameId } from '@/kit/values/ids'
import { readListed } from '../../lists/scoped-list'
import { contractPending } from '../list/contract-lists'
import { liftsElsewhere, liftsUnder } from '../lifts-under'
import { mayWrite } from '../purpose'
import type { LoadedContract } from '../stored-contract'
import { submission } from '../write/into-force'
import { dropOutstanding, writeOutstanding } from '../write/outstanding'
import { CANCELLED, ending } from './cancellation'

/** Interrupted work on a contract, and how to finish it. */
interface Unfinished {
  text: string
  button: string
  /** Whether the user may finish it. */
  isOffered: boolean
  /** The steps that finish it. If there are none, the user finishes it on the edit page. */
  steps?(): Step[] | Promise<Step[]>
}

type Contract = Pick<LoadedContract, 'answer' | 'record' | 'lifts'>

export async function readUnfinished(contract: Contract): Promise<Unfinished | undefined> {
  const { id, status } = contract.record
  if (status === 'Contract Incomplete')
    return {
      text: 'This contract is not complete yet.',
      button: 'Edit',
      isOffered: mayWrite(contract.record),
    }
  if (status === 'Contract Resubmitted')
    return {
      text: 'This contract was sent back to be corrected.',
      button: 'Edit',
      isOffered: mayWrite(contract.record),
    }
  if (status === CANCELLED && (await holdsLifts(contract)))
    return {
      text: 'This contract is cancelled, but its lifts are still under it.',
      button: 'Complete cancellation',
      isOffered: screen_auth('SCN_FMS_CONTRACT', 'edit_screen'),
      steps: () => ending(contract.record),
    }
  const isNew = contractPurpose(contract.record) === 'contract'
  if (status === 'Contract Generated' && isNew && (await isUnsent(id)))
    return {
      text: 'This contract has not been sent for approval yet.',
      button: 'Send for approval',
      isOffered: screen_auth('SCN_FMS_CONTRACT', 'add_screen'),
      steps: () => sending(contract),
    }
}

/** Whether lifts of a contract are still live under it. */
async function holdsLifts({ answer, record }: Contract): Promise<boolean> {
  const under = await liftsUnder(answer, { onlyKnown: true })
  const live = under.filter(({ lift_status }) => lift_status === 'Live')
  const elsewhere = live.length ? await liftsElsewhere(record) : []
  return live.some(({ id }) => !elsewhere.some((gone) => sameId(gone, id)))
}

/** Whether no approver is currently asked to decide on a submitted contract. False if that is unknown. */
async function isUnsent(id: number): Promise<boolean> {
  return answerOr(false, async () => {
    const [listed] = await readListed(contractPending(), { contract_no_id: [id] })
    const progress = listed?.approval_process
    return progress === null || progress === '' || !(await approvalOf('Contract', id).isWaiting())
  })
}

/** Returns the steps that follow a submission. The approval rows may already have been saved. */
async function sending({ record: { id }, lifts }: Contract): Promise<Step[]> {
  const levels = await readApprovalLevels('Contract')
  return submission({
    id: () => id,
    levels,
    lifts: () => lifts,
    ask: approvalOpener('Contract', levels, { once: true, mayBeSaved: true }),
    async owe() {
      await dropOutstanding(lifts)
      await writeOutstanding(id, lifts)
    },
  })
}
