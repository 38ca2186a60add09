import { readActiveRecords } from '@/frame/requests/record-list'
import { fewNames } from '@/kit/requests/partly-saved'
import { sendAll } from '@/kit/requests/send-all'
import { answerOr } from '@/kit/requests/shared-record'
import { now, today } from '@/kit/values/dates'
import { groupByFirst } from '@/kit/values/groups'
import { sameId, type Id } from '@/kit/values/ids'
import { fullTime } from '@/kit/values/time-of-day'
import { nextWorkingDay, type DaysOff } from './days-off'
import { datesOnlyIn, timesOf } from './missing-times'
import { isDated, type PlanKind, type StoredPlan } from './plan'
import type { Work } from './work'
import { isOpen, readListed, type ListedWork } from './work-so-far'

const REPEATED = ['Weekly', 'Monthly']

/** Returns the dates of a weekly or monthly plan from today on, each with the time when its work ends. */
const endTimes = (plan: Partial<StoredPlan>, daysOff: DaysOff) =>
  new Map(
    timesOf(plan, daysOff)
      .filter(({ start_date }) => start_date >= today())
      .map(({ start_date, end_time }) => [start_date, end_time]),
  )

/**
 * Returns a message if a weekly or monthly plan has changed, but people keep an open date of the old one:
 * either its day or time is no longer in the plan, or a new day comes before it.
 */
export async function keptDatesNotice(
  work: Work,
  former: Partial<StoredPlan>,
  plan: Partial<StoredPlan>,
  daysOff: DaysOff,
): Promise<string> {
  if (former.frequency !== plan.frequency || !REPEATED.includes(plan.frequency ?? '')) return ''
  const [before, after] = [endTimes(former, daysOff), endTimes(plan, daysOff)]
  const moment = now()
  const [added] = [...after].find(([date, end]) => !before.has(date) && `${date} ${end}` >= moment) ?? []
  if (!added && [...before].every(([date, end]) => after.get(date) === end)) return ''
  /** Whether the work is in a plan. The server may not list its end time. */
  const isIn = (ends: typeof before, { start_date = '', end_time }: ListedWork) =>
    ends.has(start_date) && (!end_time || fullTime(end_time) === ends.get(start_date))

  const listed = await answerOr([], () => readListed(work))
  const holders = groupByFirst(listed.filter(isOpen), ({ user_name }) => user_name).filter(
    (rows) =>
      rows.some((row) => isIn(before, row) && !isIn(after, row)) ||
      (added && rows.every(({ start_date = '' }) => start_date > added)),
  )
  if (!holders.length) return ''
  const names = fewNames(holders.map(([first]) => first!.user_name))
  return `The plan is saved. The next date stays as it was for ${names}. After that, the new plan applies.`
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
