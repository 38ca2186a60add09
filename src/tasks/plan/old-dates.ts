import { readActiveRecords } from '@/frame/requests/record-list'
import { fewNames } from '@/kit/requests/partly-saved'
import { sendAll } from '@/kit/requests/send-all'
import { answerOr } from '@/kit/requests/shared-record'
import { today } from '@/kit/values/dates'
import { groupByFirst } from '@/kit/values/groups'
import { sameId, type Id } from '@/kit/values/ids'
import { nextWorkingDay, type DaysOff } from './days-off'
import { datesOnlyIn, timesOf } from './missing-times'
import { isDated, type PlanKind, type StoredPlan } from './plan'
import type { Work } from './work'
import { isOpen, readListed } from './work-so-far'

const REPEATED = ['Weekly', 'Monthly']

/**
 * Returns a message if a weekly or monthly plan has a new day, but people already have an open date after it.
 * They keep that date, so the new day only counts from then on.
 */
export async function keptDatesNotice(
  work: Work,
  former: Partial<StoredPlan>,
  plan: Partial<StoredPlan>,
  daysOff: DaysOff,
): Promise<string> {
  if (former.frequency !== plan.frequency || !REPEATED.includes(plan.frequency ?? '')) return ''
  const datesIn = (one: Partial<StoredPlan>) => timesOf(one, daysOff).map(({ start_date }) => start_date)
  const before = new Set(datesIn(former))
  const added = datesIn(plan).find((date) => date >= today() && !before.has(date))
  if (!added) return ''
  const listed = await answerOr([], () => readListed(work))
  const holders = groupByFirst(listed.filter(isOpen), ({ user_name }) => user_name).filter((rows) =>
    rows.every(({ start_date }) => (start_date ?? '') > added),
  )
  if (!holders.length) return ''
  const names = fewNames(holders.map(([first]) => first!.user_name))
  return `The plan is saved. The next date stays as it was for ${names}. After that, the new days apply.`
}

/**
 * Returns a sentence that names people who were taken off recurring work, but still have an open date of it.
 * Closing that date gives them the next one. Returns an empty string if there are none, or if that is
 * unknown.
 */
export async function stillDoing(works: readonly Work[], removed: readonly Id[]): Promise<string> {
  if (!removed.length || !works.length) return ''
  const names = await answerOr([], async () => {
    const active = await readActiveRecords('users')
    const gone = new Set(
      active.filter(({ id }) => removed.some((one) => sameId(one, id))).map(({ name }) => name),
    )
    if (!gone.size) return []
    const { done } = await sendAll(works, readListed)
    const open = done.flatMap(({ answer }) => answer.filter(isOpen)).map(({ user_name }) => user_name)
    return [...new Set(open)].filter((name) => gone.has(name))
  })
  return names.length
    ? `Still doing this work, with its next dates: ${fewNames(names)}. They can hand it over in "My tasks" with "Reassign", "Transfer The Task".`
    : ''
}

/** Whether the next date follows when one is closed. */
export const isRecurring = ({ frequency }: { frequency?: string | null }) =>
  Boolean(frequency) && !isDated(frequency as PlanKind)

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
