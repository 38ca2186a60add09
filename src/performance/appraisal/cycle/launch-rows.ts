import { dayjs, STORED_DATE } from '@/kit/values/dates'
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

/** When the employees may begin to rate themselves for a period. */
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

/** A month is launched by the day on which its ratings open. */
export interface MonthEntry {
  days: number | null
  app_cyc_flg: (typeof cycleFlags)[number]
}

/**
 * The latest row as it was entered. A cycle of last year has opened one more row, a year later, which is none of its
 * own.
 */
function enteredRow<Row extends LaunchedRow>(launched: readonly Row[]): Row | undefined {
  const [before, last] = launched.length > 1 ? launched.slice(-2) : [undefined, launched[0]]
  const isPair =
    before?.app_cyc_flg === 'Last year' &&
    last?.app_cyc_flg === 'Current year' &&
    dayjs(before.self_start_dt).add(1, 'year').isSame(last.self_start_dt, 'day')
  return isPair ? before : last
}

/** What has been launched for each period of a frequency. */
export function cycleEntries(
  frequency: CycleFrequency,
  months: readonly Month[],
  launched: readonly LaunchedRow[],
): Record<string, CycleEntry> {
  const periods = periodsOf(frequency, months)
  return Object.fromEntries(
    periods.map(({ name, month }, index) => {
      const before = periods[index - 1]
      const first = before ? months.indexOf(before.month) + 1 : 0
      const row = enteredRow(launched.filter(({ appr_period }) => appr_period === name))
      const entry: CycleEntry = {
        from_month: row?.from_month ?? months[first]!.monthname,
        to_month: row?.to_month ?? month.monthname,
        self_start_dt: row?.self_start_dt ?? null,
        app_cyc_flg: row?.app_cyc_flg ?? 'Current year',
      }
      return [name, entry]
    }),
  )
}

export function monthEntry(launched: readonly LaunchedRow[]): MonthEntry {
  const last = enteredRow(launched)
  return {
    days: last?.self_start_dt ? dayjs(last.self_start_dt).date() : null,
    app_cyc_flg: last?.app_cyc_flg ?? 'Current year',
  }
}

/** The rows of a period: one for this year, or one each for the last and for this one. */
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

/** The rows that open the cycles of a frequency. */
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

/** The rows that open the month of today. */
export function monthRows({ days, app_cyc_flg }: MonthEntry, today = new Date()) {
  const month = dayjs(today).startOf('month')
  const name = month.format('MMM')
  const opened = app_cyc_flg === 'Last year' ? month.subtract(1, 'year') : month
  const self_start_dt = opened.date(Math.min(Number(days), opened.daysInMonth())).format(STORED_DATE)
  const entry = { from_month: name, to_month: name, self_start_dt, app_cyc_flg }
  return rowsOf(name, entry).map((row) => ({ appryr: 'Financial', app_type: 'Monthly', ...row }))
}
