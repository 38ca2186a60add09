import { dayjs, STORED_DATE } from '@/kit/values/dates'

/** The first and last day of the appraisal year. Only day and month matter, because it repeats every year. */
export interface YearDates {
  start: string
  end: string
}

const day = (date: ReturnType<typeof dayjs>) => date.format(STORED_DATE)

/** Returns the year that begins on this day. It ends with the last day of its twelfth month. */
export const yearFromStart = (start: string): YearDates => ({
  start,
  end: day(dayjs(start).startOf('month').add(11, 'month').endOf('month')),
})

/** Returns the year that ends on this day. It begins with the first day of the first of its twelve months. */
export const yearFromEnd = (end: string): YearDates => ({
  start: day(dayjs(end).startOf('month').subtract(11, 'month')),
  end,
})

export const monthOf = (date: string) => dayjs(date).format('MMM')

/** Returns the same day in another year. February 29 becomes February 28 if necessary. */
function inYear(date: string, year: number) {
  const month = dayjs(date).startOf('month').year(year)
  return month.date(Math.min(dayjs(date).date(), month.daysInMonth()))
}

/** Returns the fields to save, with both dates moved to the given year. */
export const storedYear = ({ start, end }: YearDates, year: number) => ({
  begin_date: day(inYear(start, year)),
  begin_month: monthOf(start),
  end_date: day(inYear(end, year)),
  end_month: monthOf(end),
})

/** Returns the saved dates. If the end is before the start, it is moved to the next year. */
export function shownYear({ begin_date, end_date }: { begin_date: string; end_date: string }): YearDates {
  const start = dayjs(begin_date)
  const end = dayjs(end_date)
  return { start: day(start), end: day(end.isBefore(start) ? inYear(end_date, start.year() + 1) : end) }
}

/** Returns the type of a year by its first month. "Calender" is spelled as the server expects it. */
export const yearType = (firstMonth: string | null | undefined) =>
  firstMonth === 'Jan' ? 'Calender' : 'Financial'
