import { fewNames } from '@/kit/requests/partly-saved'
import { answerOr } from '@/kit/requests/shared-record'
import { nextWorkingDay, type DaysOff } from './days-off'
import { datesOnlyIn } from './missing-times'
import type { StoredPlan } from './plan'
import type { Work } from './work'
import { isOpen, readListed } from './work-so-far'

/**
 * Returns a warning if people still have dates that are no longer in the plan, because the server offers no
 * way to remove them. Otherwise, returns an empty string.
 */
export async function oldDatesWarning(
  work: Work,
  former: Partial<StoredPlan>,
  plan: Partial<StoredPlan>,
  daysOff: DaysOff,
): Promise<string> {
  const removed = datesOnlyIn(former, plan)
  if (removed.length === 0) return ''
  const days = removed
    .flatMap((date) => [date, nextWorkingDay(date, daysOff)])
    .filter((date) => !plan.start_date?.includes(date))
  const listed = await answerOr([], () => readListed(work))
  const holders = listed.filter((row) => isOpen(row) && days.includes(row.start_date ?? ''))
  if (holders.length === 0) return ''
  const names = fewNames([...new Set(holders.map(({ user_name }) => user_name))])
  return `The plan is saved. Dates that are no longer in it stay in the lists of ${names} until they are closed there.`
}
