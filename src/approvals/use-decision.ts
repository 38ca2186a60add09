import { reactive } from 'vue'
import { global_push_toast } from '@/kit/messages/toast'
import { partlySaved } from '@/kit/requests/partly-saved'
import { useWriting } from '@/kit/requests/writing'
import type { TransactionType } from './kinds'
import { approvalOf } from './decide'

interface Options {
  /** The code by which users know the record. */
  code: () => string | undefined
  /** Changes that the approver has made in the record itself. They are saved before the approval. */
  corrections?: () => { isMade: () => boolean; store: () => Promise<boolean> } | undefined
  /** Starts before an approval is sent. The approval does not wait for it. */
  beside?: () => void
  /** Runs after the decision is saved. */
  after: () => unknown
}

const NOT_SHOWN = 'Your approval is saved, but the record does not show it yet.'

export type UserDecision = ReturnType<typeof useDecision>

/** Lets the user decide on the record of a page. `DecisionButtons` shows the buttons. */
export function useDecision(
  type: TransactionType,
  recordId: number,
  { code, corrections, beside, after }: Options,
) {
  const approval = approvalOf(type, recordId)
  const { busy, write } = useWriting(`Decision on ${type}`)

  /** Saves the approver's changes and returns whether all are saved. The form shows any error. */
  async function storeCorrections() {
    const made = corrections?.()
    if (!made?.isMade()) return true
    await approval.needTurn()
    return made.store()
  }

  /** Whether an approval is saved that the record does not show yet. A retry then only updates the record. */
  let isUnshown = false
  async function decide(action: 'approve' | 'reject', reason?: string) {
    if (action !== 'approve' || !isUnshown) await approval.decide(action, reason)
    isUnshown = action === 'approve'
    if (isUnshown) await approval.showApproval().catch(partlySaved(NOT_SHOWN))
    isUnshown = false
    decision.isOpen = false
    const done = action === 'approve' ? 'Approved' : 'Rejected'
    global_push_toast('success', `${code()} ${done} Successfully`)
    void after()
  }

  const decision = reactive({
    approval,
    /** Whether it is the user's turn. */
    isOpen: false,
    busy,
    async read() {
      decision.isOpen = await approval.isOpen()
    },
    async approve() {
      await write(async () => {
        if (!(await storeCorrections())) return
        beside?.()
        await decide('approve')
      })
    },
    reject: (reason: string) => decide('reject', reason),
  })
  return decision
}
