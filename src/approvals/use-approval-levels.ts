import { reactive } from 'vue'
import { neededRead, type NeededRead } from '@/kit/requests/needed-read'
import type { TransactionType } from './kinds'
import { readApprovalLevels } from './levels'
import { actingUser, firstStatus, isApprovedAtOnce, type ApprovalLevel } from './rows'

/**
 * Loads the approval levels for a new record. Save only if `isKnown`: a record without levels is approved
 * immediately. Pass `reading` to a `FailedRead`.
 */
export function useApprovalLevels(type: TransactionType) {
  const levels = reactive({
    list: [] as ApprovalLevel[],
    reading: neededRead(async () => {
      const read = await readApprovalLevels(type)
      levels.list = read
    }) as NeededRead,
    get isKnown(): boolean {
      return levels.reading.state === 'done'
    },
    /** Returns the approval fields for the new record, which is approved if there are no levels. */
    firstStatus: () => firstStatus(levels.list, actingUser()),
    /** Continues the message after saving, because the list opens on approved records. */
    pendingNote: () => (isApprovedAtOnce(levels.list) ? '' : '. It is under "Pending" until it is approved.'),
  })
  return levels
}
