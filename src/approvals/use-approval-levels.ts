import { reactive } from 'vue'
import { neededRead, type NeededRead } from '@/kit/requests/needed-read'
import type { TransactionType } from './kinds'
import { readApprovalLevels } from './levels'
import { actingUser, firstStatus, type ApprovalLevel } from './rows'

/**
 * The levels that a new record has to pass. A page saves nothing before they are known (`isKnown`), for without a level a
 * record is approved at once, and "not read" is not "none"; `reading` goes to a `FailedRead`.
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
    /** Goes into the new record: it is approved when there is no level. */
    firstStatus: () => firstStatus(levels.list, actingUser()),
  })
  return levels
}
