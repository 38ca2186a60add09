/*
 * Rejects an inbox row in two stages: first the decision in the inbox, then the update of the
 * record behind it. Between calls, the closure keeps what was read from the record and whether an
 * earlier decision may have reached the server. A retry can thus tell its own saved decision from
 * someone else's.
 */
import type { TransactionType, Written } from '@/approvals/kinds'
import { decideInInbox, type InboxRow } from '@/approvals/own-turn'
import { updateRecordStatus } from '@/approvals/record-status'
import { readWritten, writeRefusal, type RefusalSources } from '@/approvals/write-refusal'
import { global_push_toast } from '@/kit/messages/toast'
import { runChain } from '@/kit/requests/chain'
import { wasRejected } from '@/kit/requests/rejections'
import { FinalError } from '@/kit/requests/save-failure'
import { readBilledDates } from '../billing/review/billed-dates'
import { readContractRecord } from '../contracts/stored-contract'
import { readRefusedOutstanding } from '../contracts/write/refused-outstanding'
import { readPaidDeposit } from '../receipts/form/paid-deposit'

/**
 * Kinds without an entry pass undefined to readWritten. The readers are functions, so building an
 * entry reads nothing yet.
 */
const sources: Partial<Record<TransactionType, (id: number) => RefusalSources>> = {
  Contract: (id) => ({
    readRecord: () => readContractRecord(id),
    readRelease: () => readRefusedOutstanding(id),
  }),
  Billing: (id) => ({ readRelease: () => readBilledDates(id) }),
  Receipt: (id) => ({ readRelease: () => readPaidDeposit(id) }),
}

/**
 * Returns a function that rejects a record in the user's inbox, and then updates the record itself. After a
 * failure, calling it again does only what is missing.
 */
export function inboxRejection(row: InboxRow, stillWaits: () => Promise<boolean>) {
  const { proc_transaction_type: type, transaction_mstr_id: recordId } = row
  let written: Written | undefined
  let mayBeSaved = false

  async function decide(reason: string) {
    if (!(await stillWaits())) {
      // The row no longer waits, and an earlier attempt ended without a clear refusal, so that
      // attempt counts as saved and only the record update remains.
      if (mayBeSaved) return
      throw new FinalError('Someone else has decided on this in the meantime.')
    }
    // Read this before the decision is sent, because the decision changes the record.
    if (!mayBeSaved) written = await readWritten(type, recordId, sources[type]?.(recordId))
    try {
      await decideInInbox(row, 'Reject', reason)
    } catch (error) {
      // Only a clear rejection proves that nothing was saved. After any other error, such as a
      // lost reply, the row is checked again: if it no longer waits, the error is dropped and the
      // update goes ahead.
      mayBeSaved = !wasRejected(error)
      if (!mayBeSaved || (await stillWaits())) throw error
    }
  }

  return async (reason: string) => {
    await decide(reason)
    // Without a result from readWritten, only the status is updated, and the reason is not passed
    // on.
    const update = () =>
      written
        ? writeRefusal({ type, recordId, action: 'reject', reason }, written)
        : updateRecordStatus(type, recordId)
    await runChain([
      {
        failure: 'The rejection is saved, but the record does not show it yet.',
        async run() {
          await update()
          global_push_toast('success', 'Rejected Successfully')
        },
      },
    ])
  }
}
