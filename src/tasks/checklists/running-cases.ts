import { fewNames } from '@/kit/requests/partly-saved'
import { foundOrNone } from '@/kit/requests/rejections'
import { shownDate } from '@/kit/values/dates'
import type { Id } from '@/kit/values/ids'
import { readCases } from '../cases/case-records'

/** Returns a sentence that names the cases of a checklist that are not completed, or "" if there are none. */
export async function runningCases(checklist: Id): Promise<string> {
  const running = (await foundOrNone(readCases(checklist))).filter(({ status }) => status !== 'Completed')
  const names = running.map(({ particulars, start_date }) => particulars || shownDate(start_date))
  return names.length ? `Cases still running: ${fewNames(names)}.` : ''
}
