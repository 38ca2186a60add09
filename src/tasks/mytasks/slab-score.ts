import { dayjs, readTimeStamp, STORED_MOMENT } from '@/kit/values/dates'
import { takesWholeDay, type ClassedTask } from './due-class'

/** The score for closing a task within a range of days of delay. */
export interface Slab {
  from: number | string | null
  /** Empty if the range has no end. */
  to: number | string | null
  percentage: number | string
}

export interface Score {
  /** Days between the due time and the closing. Negative if closed early, null if there was no due time. */
  time_taken_to_close: number | null
  without_slab: number
  with_slab?: number | string | null
  slab_flag: boolean
}

const DAY = 86_400_000

/** Returns the days since a due date and time, or null if there is no time. */
export function getDifference(date: string | null, time: string | null, now: string): number | null {
  const due = time ? readTimeStamp(`${date} ${time}`) : null
  return due && dayjs(now, STORED_MOMENT).diff(due) / DAY
}

/**
 * Returns the days since a task was due. Work that is due several times a day is due at the end of the day.
 */
export const delayOf = (task: Omit<ClassedTask, 'Status'>, now: string) =>
  getDifference(task.start_date, task.end_time && takesWholeDay(task) ? '23:59:59' : task.end_time, now)

/** Returns the percentage of the slab that contains the days. A slab that starts at 0 never applies. */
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
