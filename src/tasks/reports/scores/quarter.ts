import { dayjs, STORED_DATE } from '@/kit/values/dates'

export interface Period {
  start_date: string
  end_date: string
}

/** Returns the first and the last day of the calendar quarter that contains a day. */
export function quarterOf(day: string): Period {
  const month = dayjs(day, STORED_DATE).startOf('month')
  const first = month.subtract(month.month() % 3, 'month')
  return {
    start_date: first.format(STORED_DATE),
    end_date: first.add(2, 'month').endOf('month').format(STORED_DATE),
  }
}
