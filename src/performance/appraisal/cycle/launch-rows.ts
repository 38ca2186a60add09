import { dayjs, latestOf, STORED_DATE, type Dayjs } from '@/kit/values/dates'
import type { Id } from '@/kit/values/ids'
import { periodsOf, type Frequency, type Month } from '../../year/appraisal-year'
import { yearType } from './year-dates'

export const cycleFrequencies = [
  'Yearly',
  'HalfYearly',
  'Quarterly',
  'Monthly',
] as const satisfies Frequency[]
export type CycleFrequency = (typeof cycleFrequencies)[number]

export const cycleFlags = ['Last year', 'Current year'] as const

/** A period to launch, with its months and the date from which employees can rate themselves. */
export interface CycleEntry {
  from_month: string
  to_month: string
  self_start_dt: string | null
  app_cyc_flg: (typeof cycleFlags)[number]
}

export interface LaunchedRow extends CycleEntry {
  app_type: CycleFrequency
  appr_period: string
}

/** An open appraisal. */
export interface OpenPeriod {
  id: Id
  flag: string
  type: CycleFrequency
  year: string
  self_from_date: string | null
  reviewer_from_date: string | null
  reviewer_to_date: string | null
  reviewer_date: string | null
}

/** A month to launch. `days` is the day of the month from which employees can rate themselves. */
export interface MonthEntry {
  days: number | null
  app_cyc_flg: (typeof cycleFlags)[number]
}

/**
 * Returns the row that the user launched last. A cycle of last year also creates a row one year later, which
 * is skipped here.
 */
function enteredRow<Row extends LaunchedRow>(launched: readonly Row[]): Row | undefined {
  const [before, last] = launched.length > 1 ? launched.slice(-2) : [undefined, launched[0]]
  const isPair =
    before?.app_cyc_flg === 'Last year' &&
    last?.app_cyc_flg === 'Current year' &&
    dayjs(before.self_start_dt).add(1, 'year').isSame(last.self_start_dt, 'day')
  return isPair ? before : last
}

/**
 * Returns the start date to propose: the launched one, or that of an appraisal opened since then if it is later.
 * Once the launched ratings are open, a later date would close them. It is then proposed only if it belongs to
 * the next ratings (`isNext`).
 */
function startOf(
  launched: string | null | undefined,
  opened: readonly (string | null)[],
  isNext: (day: Dayjs, launched: Dayjs) => boolean,
  today: Date,
) {
  const isOpen = launched && dayjs(launched).isBefore(today, 'day')
  return latestOf(launched, ...opened.filter((day) => !isOpen || isNext(dayjs(day), dayjs(launched)))) ?? null
}

/** Returns an entry for each period, with the values that were launched last or with defaults. */
export function cycleEntries(
  frequency: CycleFrequency,
  months: readonly Month[],
  launched: readonly LaunchedRow[],
  open: readonly OpenPeriod[] = [],
  today = new Date(),
): Record<string, CycleEntry> {
  const periods = periodsOf(frequency, months)
  return Object.fromEntries(
    periods.map(({ name, month }, index) => {
      const before = periods[index - 1]
      const first = before ? months.indexOf(before.month) + 1 : 0
      const row = enteredRow(launched.filter(({ appr_period }) => appr_period === name))
      const opened = open.filter(({ type, flag }) => type === frequency && flag === name)
      const entry: CycleEntry = {
        from_month: row?.from_month ?? months[first]!.monthname,
        to_month: row?.to_month ?? month.monthname,
        self_start_dt: startOf(
          row?.self_start_dt,
          opened.map(({ self_from_date }) => self_from_date),
          (day, launched) => day.subtract(6, 'month').isAfter(launched),
          today,
        ),
        app_cyc_flg: row?.app_cyc_flg ?? 'Current year',
      }
      return [name, entry]
    }),
  )
}

/** Returns the entry for the current month, with the values that were launched last or opened since then. */
export function monthEntry(
  launched: readonly LaunchedRow[],
  open: readonly OpenPeriod[] = [],
  today = new Date(),
): MonthEntry {
  const last = enteredRow(launched)
  const start = startOf(
    // If the cycle is of last year, the last row has the date in this year.
    launched.at(-1)?.self_start_dt,
    open
      .filter(({ type, flag }) => type === 'Monthly' && flag === dayjs(today).format('MMM'))
      .map(({ self_from_date }) => self_from_date)
      .filter((date) => dayjs(date).isSame(today, 'month')),
    (day, launched) => !day.isSame(launched, 'month'),
    today,
  )
  return { days: start ? dayjs(start).date() : null, app_cyc_flg: last?.app_cyc_flg ?? 'Current year' }
}

/** Returns one row for the current year, or two rows if the cycle is of last year. */
function rowsOf(period: string, { self_start_dt, app_cyc_flg, ...months }: CycleEntry) {
  const opens = dayjs(self_start_dt)
  const shared = {
    appr_period: period,
    ...months,
    appr_strt_mnth: opens.format('MMM'),
    appr_start_dt: opens.format('DD-MM'),
  }
  const row = (flag: CycleEntry['app_cyc_flg'], later: number) => ({
    ...shared,
    self_start_dt: opens.add(later, 'year').format(STORED_DATE),
    app_cyc_flg: flag,
  })
  return app_cyc_flg === 'Last year'
    ? [row('Last year', 0), row('Current year', 1)]
    : [row('Current year', 0)]
}

/** Returns the rows to save when a frequency is launched. */
export const launchRows = (
  frequency: Exclude<CycleFrequency, 'Monthly'>,
  entries: Readonly<Record<string, CycleEntry>>,
  firstMonth: string | null | undefined,
) =>
  Object.entries(entries).flatMap(([period, entry]) =>
    rowsOf(period, entry).map((row) => ({
      appryr: frequency === 'Yearly' ? 'Financial' : yearType(firstMonth),
      app_type: frequency,
      ...row,
    })),
  )

/** Returns the rows to save when the current month is launched. */
export function monthRows({ days, app_cyc_flg }: MonthEntry, today = new Date()) {
  const month = dayjs(today).startOf('month')
  const name = month.format('MMM')
  const opened = app_cyc_flg === 'Last year' ? month.subtract(1, 'year') : month
  const self_start_dt = opened.date(Math.min(Number(days), opened.daysInMonth())).format(STORED_DATE)
  const entry = { from_month: name, to_month: name, self_start_dt, app_cyc_flg }
  return rowsOf(name, entry).map((row) => ({ appryr: 'Financial', app_type: 'Monthly', ...row }))
}
