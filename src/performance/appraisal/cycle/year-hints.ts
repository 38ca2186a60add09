import { dayjs, shownDate } from '@/kit/values/dates'
import { firstDayOf, yearOf, type Month } from '../../year/appraisal-year'
import type { CycleEntry, LaunchedRow } from './launch-rows'

type Launched = Omit<LaunchedRow, 'app_type'>

/** Returns the current appraisal year and the one before. */
const yearsOn = (today: Date, months: readonly Month[]) => ({
  current: yearOf(today, months),
  last: yearOf(dayjs(today).subtract(1, 'year').toDate(), months),
})

/** Returns the first day of a period in an appraisal year. */
function periodStart({ from_month }: CycleEntry, year: string, months: readonly Month[]) {
  const first = months.find(({ monthname }) => monthname === from_month) ?? months[0]!
  return dayjs(firstDayOf(first, year, months))
}

/**
 * Returns a hint if the launch opens the current year, but last year is probably meant. Then the latest open
 * appraisal belongs to last year or, if none is open, the ratings would start before the period does.
 */
export function cycleHint(
  period: string,
  entry: CycleEntry,
  open: readonly { year: string }[],
  months: readonly Month[],
  today = new Date(),
): string | undefined {
  const { current, last } = yearsOn(today, months)
  // A whole year is rated after its end, often in the first months of the next one.
  const earliest = periodStart(entry, current, months).add(period === 'Y1' ? 3 : 0, 'month')
  const isLast = open.length
    ? open
        .map(({ year }) => year)
        .toSorted()
        .at(-1) === last
    : dayjs(entry.self_start_dt).isBefore(earliest)
  return entry.app_cyc_flg === 'Current year' && isLast
    ? `Opens ${current}. For ${last}, choose "Last year".`
    : undefined
}

/**
 * Returns a question if launching these rows would end the ratings of the last period of last year. They
 * often continue in the new year, but each launch closes the earlier ones of its periods.
 */
export function endingRatings(
  launched: readonly Launched[],
  rows: readonly Launched[],
  months: readonly Month[],
  today = new Date(),
): string | undefined {
  const isNewYear = months.slice(0, 3).some(({ monthno }) => monthno === today.getMonth() + 1)
  if (!isNewYear) return undefined
  const { last } = yearsOn(today, months)
  const period = rows.at(-1)!.appr_period
  const isOfLastYear = (row: Launched) => {
    const start = dayjs(row.self_start_dt)
    const isDue = start.isBefore(dayjs(today).add(3, 'month'))
    return row.appr_period === period && isDue && !start.isBefore(periodStart(row, last, months))
  }
  const ending = launched.findLast(isOfLastYear)
  const staysOpen = rows.some((row) => row.app_cyc_flg === 'Last year' && isOfLastYear(row))
  return ending && !staysOpen
    ? `This ends the ratings of ${period} ${last}. To keep them open, enter ${shownDate(ending.self_start_dt)} and choose "Last year". Launch anyway?`
    : undefined
}
