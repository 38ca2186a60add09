import { dayjs, readTimeStamp, STORED_MOMENT } from '@/kit/values/dates'

/** What a finished task earns when it is so many days late. */
export interface Slab {
  from: number | string | null
  /** Empty for a slab without an end. */
  to: number | string | null
  percentage: number | string
}

export interface Score {
  /** Days between the due time and the closing, below zero when it was closed early; null when nothing was due. */
  time_taken_to_close: number | null
  without_slab: number
  with_slab?: number | string | null
  slab_flag: boolean
}

const DAY = 86_400_000

/** Days since a due date and time. */
export function getDifference(date: string | null, time: string | null, now: string): number | null {
  const due = time ? readTimeStamp(`${date} ${time}`) : null
  return due && dayjs(now, STORED_MOMENT).diff(due) / DAY
}

/** The percentage of the slab that holds so many days; a slab from 0 never holds any. */
export function calculateFromTo(slabs: readonly Slab[], days: number | null): Slab['percentage'] | undefined {
  if (days === null) return undefined
  const ordered = [...slabs].sort((a, b) => Number(a.to) - Number(b.to))
  return ordered.find(({ from, to }) => {
    const start = Number(from)
    const end = Number(to)
    if (!start || start > days) return false
    return end ? days <= end : to === null || to === ''
  })?.percentage
}

export const defaultValue = (days: number | null) => (days !== null && days > 0 ? 0 : 100)

export const scoreOf = (slabs: readonly Slab[], days: number | null): Score => ({
  time_taken_to_close: days,
  without_slab: defaultValue(days),
  with_slab: slabs.length ? calculateFromTo(slabs, days) : null,
  slab_flag: slabs.length > 0,
})
