import { dayjs, STORED_DATE } from '@/kit/values/dates'
import { isDated, type StoredPlan } from './plan'
import { nextWorkingDay, type DaysOff } from './days-off'

/** Returns the first day on which a plan that starts today is due, or null without a plan. */
export function firstDueDay(plan: Partial<StoredPlan>, daysOff: DaysOff, today: string): string | null {
  const { frequency = null } = plan
  if (!frequency) return null
  if (isDated(frequency))
    return plan.start_date?.find((date) => date >= today) ?? plan.start_date?.[0] ?? null

  const isDue = (date: dayjs.Dayjs) => {
    if (frequency === 'Weekly') return includes(plan.day_of_the_week, date.day() + 1)
    if (frequency === 'Monthly') return includes(plan.day_of_the_month, date.date())
    return true
  }
  // 63 days always include a 31st. A plan without days is due immediately.
  const days = Array.from({ length: 63 }, (_, ahead) => dayjs(today).add(ahead, 'day'))
  return nextWorkingDay((days.find(isDue) ?? dayjs(today)).format(STORED_DATE), daysOff)
}

const includes = (days: readonly (number | string)[] | null | undefined, day: number) =>
  (days ?? []).some((chosen) => Number(chosen) === day)
