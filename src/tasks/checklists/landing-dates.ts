import { dayjs, readTimeStamp, STORED_DATE } from '@/kit/values/dates'

export interface Period {
  from: string
  to: string
}

/** Returns the initial period for the list of checklists, depending on their earliest date. */
export function firstPeriod(earliest: string | null | undefined, today: string): Period {
  const now = dayjs(today)
  const endOfMonth = (day: dayjs.Dayjs) => day.endOf('month').format(STORED_DATE)
  const first = readTimeStamp(earliest)
  if (!first)
    return { from: now.subtract(2, 'month').startOf('month').format(STORED_DATE), to: endOfMonth(now) }
  if (first.isBefore(now, 'day')) return { from: first.format(STORED_DATE), to: endOfMonth(now) }
  return { from: today, to: endOfMonth(first) }
}
