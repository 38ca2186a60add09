import { dayjs, STORED_DATE } from '@/kit/values/dates'

export const types = ['month', 'week', 'day', '4day'] as const
export type PeriodType = (typeof types)[number]

/** How events at the same time are shown: stacked or side by side. */
export const modes = ['stack', 'column'] as const
export type OverlapMode = (typeof modes)[number]

/** The sets of weekdays that can be shown, in their order on the screen. Sunday is 0. */
export const weekdays = [
  { title: 'Sun - Sat', days: [0, 1, 2, 3, 4, 5, 6] },
  { title: 'Mon - Sun', days: [1, 2, 3, 4, 5, 6, 0] },
  { title: 'Mon - Fri', days: [1, 2, 3, 4, 5] },
  { title: 'Mon, Wed, Fri', days: [1, 3, 5] },
] as const
export type Weekdays = (typeof weekdays)[number]

const daysFrom = (first: string, count: number) =>
  Array.from({ length: count }, (_, index) => dayjs(first).add(index, 'day').format(STORED_DATE))

/** Returns the visible days of the week that contains a day. */
function weekOf(day: string, shown: readonly number[]): string[] {
  const back = (dayjs(day).day() - shown[0]! + 7) % 7
  const first = dayjs(day).subtract(back, 'day').format(STORED_DATE)
  return daysFrom(first, 7).filter((other) => shown.includes(dayjs(other).day()))
}

/** Returns the visible days of the period around a day, week by week. */
export function weeksOf(type: PeriodType, day: string, shown: readonly number[]): string[][] {
  if (type === 'day' || type === '4day') return [daysFrom(day, type === 'day' ? 1 : 4)]
  if (type === 'week') return [weekOf(day, shown)]
  const month = day.slice(0, 7)
  return Array.from({ length: 6 }, (_, index) =>
    weekOf(dayjs(`${month}-01`).add(index, 'week').format(STORED_DATE), shown),
  ).filter((week) => week.some((other) => other.startsWith(month)))
}

const STEPS = { month: [1, 'month'], week: [7, 'day'], day: [1, 'day'], '4day': [4, 'day'] } as const

/** Moves a day to the next period, or to the previous one. */
export function moved(type: PeriodType, day: string, direction: 1 | -1): string {
  const [count, unit] = STEPS[type]
  return dayjs(day)
    .add(direction * count, unit)
    .format(STORED_DATE)
}

export function periodTitle(type: PeriodType, day: string, shown: readonly number[]): string {
  if (type === 'month') return dayjs(day).format('MMMM YYYY')
  if (type === 'day') return dayjs(day).format('ddd, D MMMM YYYY')
  const days = weeksOf(type, day, shown).flat()
  const [first, last] = [dayjs(days[0]), dayjs(days.at(-1))]
  const pattern = first.isSame(last, 'year') ? (first.isSame(last, 'month') ? 'D' : 'D MMM') : 'D MMM YYYY'
  return `${first.format(pattern)} – ${last.format('D MMM YYYY')}`
}
