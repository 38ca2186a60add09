import { dayjs, STORED_DATE } from '@/kit/values/dates'

/** The first and the last day of an appraisal year. Only day and month count: the year comes back every year. */
export interface YearDates {
  start: string
  end: string
}

const day = (date: ReturnType<typeof dayjs>) => date.format(STORED_DATE)

/** A year that begins on a day ends with the month before, a year later. */
export const yearFromStart = (start: string): YearDates => ({
  start,
  end: day(dayjs(start).startOf('month').add(11, 'month').endOf('month')),
})

/** A year that ends on a day has begun with the month after, a year before. */
export const yearFromEnd = (end: string): YearDates => ({
  start: day(dayjs(end).startOf('month').subtract(11, 'month')),
  end,
})

export const monthOf = (date: string) => dayjs(date).format('MMM')

/** The same day and month in another year, or the last day of that month where it has fewer. */
function inYear(date: string, year: number) {
  const month = dayjs(date).startOf('month').year(year)
  return month.date(Math.min(dayjs(date).date(), month.daysInMonth()))
}

/** Both days are stored in the year in which they are saved. */
export const storedYear = ({ start, end }: YearDates, year: number) => ({
  begin_date: day(inYear(start, year)),
  begin_month: monthOf(start),
  end_date: day(inYear(end, year)),
  end_month: monthOf(end),
})

/** The stored days, the last one after the first again. */
export function shownYear({ begin_date, end_date }: { begin_date: string; end_date: string }): YearDates {
  const start = dayjs(begin_date)
  const end = dayjs(end_date)
  return { start: day(start), end: day(end.isBefore(start) ? inYear(end_date, start.year() + 1) : end) }
}

/** "Calender" is how the year from January is called. */
export const yearType = (firstMonth: string | null | undefined) =>
  firstMonth === 'Jan' ? 'Calender' : 'Financial'
