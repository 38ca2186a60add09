import { dayjs, STORED_DATE } from '@/kit/values/dates'

export interface DateWindow {
  from: string
  to: string
}

/** Returns the period of this month and the two before it. */
export function recentMonths(now = new Date()): DateWindow {
  const today = dayjs(now)
  return {
    from: today.subtract(2, 'month').startOf('month').format(STORED_DATE),
    to: today.endOf('month').format(STORED_DATE),
  }
}

/** Returns the period to show first. It includes the earliest unfinished ticket, if there is one. */
export function ticketWindow(earliest: string | null | undefined, now = new Date()): DateWindow {
  const recent = recentMonths(now)
  if (!earliest) return recent
  const today = dayjs(now).format(STORED_DATE)
  return earliest < today
    ? { from: earliest, to: recent.to }
    : { from: today, to: dayjs(earliest).endOf('month').format(STORED_DATE) }
}
