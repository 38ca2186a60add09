import { reactive } from 'vue'
import { global_push_toast } from '@/kit/messages/toast'
import { useWriting } from '@/kit/requests/writing'
import type { TransactionType } from './kinds'
import { approvalOf } from './decide'

interface Options {
  /** What the user knows the record by. */
  code: () => string | undefined
  /** What an approver has changed in the record itself. It is stored before the approval, which needs it. */
  corrections?: () => { isMade: () => boolean; store: () => Promise<boolean> } | undefined
  /** Sent beside an approval, which does not wait for it. */
  beside?: () => unknown
  /** Goes on after the decision. */
  after: () => unknown
}

export type UserDecision = ReturnType<typeof useDecision>

/** What the user decides on the record of a page; `DecisionButtons` shows it. */
export function useDecision(
  type: TransactionType,
  recordId: number,
  { code, corrections, beside, after }: Options,
) {
  const approval = approvalOf(type, recordId)
  const { busy, write } = useWriting(`Decision on ${type}`)

  /** Answers whether all of it is stored; the form says why not. */
  async function storeCorrections() {
    const made = corrections?.()
    if (!made?.isMade()) return true
    await approval.needTurn()
    return made.store()
  }

  async function decide(action: 'approve' | 'reject', reason?: string) {
    await approval.decide(action, reason)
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
        await beside?.()
        await decide('approve')
      })
    },
    reject: (reason: string) => decide('reject', reason),
  })
  return decision
}
