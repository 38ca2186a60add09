import type { Id } from '@/kit/values/ids'
import { firstDayOf, periodsOf, yearOf, type Frequency, type Month } from '@/performance/year/appraisal-year'
import type { Goal, GoalPeriod } from './goal'

/** The target of a goal for a month or period. A result also has an actual value. */
export interface StoredFigure {
  id: Id
  month: string
  /** The target. */
  value: Amount
  actual_value?: Amount
  year: string
  /** Whether the figure is for a month instead of a longer period. */
  monthly: boolean
}

/** An amount as it was typed or saved. */
export type Amount = string | number | null

/** The saved figures of a goal. */
export interface Figures {
  targets: readonly StoredFigure[]
  results: readonly StoredFigure[]
}

/** A row of the table in which figures are entered. */
export interface FigureRow {
  month: string
  target: Amount
  actual: Amount
  /** The saved target of this period. `result` is its saved result. */
  aim?: StoredFigure
  result?: StoredFigure
}

export const PERIOD_FREQUENCIES = ['Quarterly', 'HalfYearly', 'Yearly'] as const
export type PeriodFrequency = (typeof PERIOD_FREQUENCIES)[number]

const OF_GOAL: Partial<Record<GoalPeriod, PeriodFrequency>> = {
  Quarterly: 'Quarterly',
  'Half-yearly': 'HalfYearly',
  Annual: 'Yearly',
}
const OF_LETTER: Record<string, PeriodFrequency> = { Q: 'Quarterly', H: 'HalfYearly', Y: 'Yearly' }

export const frequencyOfGoal = ({ period }: Goal) => (period && OF_GOAL[period]) ?? null

/** Returns the frequency of a period like "Q3", or null for a month. */
export const frequencyOfPeriod = (period?: string) =>
  /^[QHY]\d$/.test(period ?? '') ? OF_LETTER[period!.charAt(0)]! : null

export const periodNames = (frequency: Frequency | null, months: readonly Month[]) =>
  periodsOf(frequency, months).map(({ name }) => name)

/** Returns all periods of the frequencies that occur in some figures. Months do not count. */
export function periodsIn(figures: readonly { month: string }[], months: readonly Month[]) {
  const found = new Set(figures.map(({ month }) => frequencyOfPeriod(month)))
  return PERIOD_FREQUENCIES.filter((one) => found.has(one)).flatMap((one) => periodNames(one, months))
}

/**
 * Returns the latest figure of each month and period, because the server may keep the earlier ones as well.
 * New targets are sent for all periods, so an empty one does not replace an earlier figure.
 */
export function latestFigures(stored: readonly StoredFigure[]): StoredFigure[] {
  const placeOf = ({ year, month }: StoredFigure) => `${year} ${month}`
  const isSet = ({ value, actual_value }: StoredFigure) => (filled(value) ?? filled(actual_value)) !== null
  const byAge = stored.toSorted(
    (one, other) => Number(isSet(one)) - Number(isSet(other)) || Number(one.id) - Number(other.id),
  )
  const latest = new Map(byAge.map((row) => [placeOf(row), row]))
  return stored.filter((row) => latest.get(placeOf(row)) === row)
}

/** Returns the years that have at least one target, in order. */
export const yearsWithTargets = (targets: readonly StoredFigure[]) =>
  [...new Set(targets.filter(({ value }) => filled(value) !== null).map(({ year }) => year))].sort()

/** Returns the figures of one year: the current one if it has any, otherwise the latest. */
export function rowsOfYear<Figure extends { year: string }>(stored: readonly Figure[], current: string) {
  const years = stored.map(({ year }) => year).sort()
  const year = years.includes(current) ? current : (years.at(-1) ?? current)
  return { year, rows: stored.filter((row) => row.year === year) }
}

/**
 * Returns a row for each period with its saved figures. A result also holds the target at that time. With
 * `lead` "results", that target is shown instead of the current one, but only if there is a result.
 */
export const gridRows = (
  periods: readonly string[],
  { targets, results }: Figures,
  lead: keyof Figures = 'targets',
): FigureRow[] =>
  periods.map((month) => {
    const [aim, result] = [targets, results].map((rows) => rows.find((row) => row.month === month))
    const isThen = lead === 'results' && filled(result?.actual_value) !== null
    const target = isThen ? (result?.value ?? aim?.value) : (aim?.value ?? result?.value)
    return { month, target: target ?? null, actual: result?.actual_value ?? null, aim, result }
  })

/** The calendar month from which a period of the current year accepts no more results. */
const CLOSES: Record<string, number> = { Q1: 2, Q2: 6, Q3: 9, Q4: 10, H1: 6, H2: 7 }

/**
 * Returns the periods for which it is too late to enter results. For a whole year, results can only be
 * entered in the calendar year in which it begins.
 */
export function lockedPeriods(
  frequency: PeriodFrequency,
  year: string,
  months: readonly Month[],
  today: Date,
): string[] {
  if (frequency === 'Yearly') {
    const begins = firstDayOf(months[0]!, year, months)
    return begins.getFullYear() === today.getFullYear() ? [] : ['Y1']
  }
  const periods = Object.keys(CLOSES).filter((period) => period.startsWith(frequency.charAt(0)))
  const current = yearOf(today, months)
  if (year !== current) return year < current ? periods : []
  return periods.filter((period) => today.getMonth() + 1 >= CLOSES[period]!)
}

/** Returns all months except the current one, whose result is the only one that can be corrected. */
export const pastAndComing = (year: string, months: readonly Month[], today: Date) =>
  months
    .filter(({ monthno }) => year !== yearOf(today, months) || monthno !== today.getMonth() + 1)
    .map(({ monthname }) => monthname)

export interface FigureForm {
  goal: Goal
  year: string
  monthly: boolean
  entity: string
  user: string
}

const filled = (amount: Amount | undefined) => (amount === '' || amount === undefined ? null : amount)

export const hasResult = ({ result }: FigureRow) => filled(result?.actual_value) !== null

type Target = Pick<StoredFigure, 'month' | 'value'>

/** Fills rows without a target with the saved one, because a save sends every row. */
export const keepTargets = (rows: readonly FigureRow[], saved: readonly Target[]): FigureRow[] =>
  rows.map((row) => {
    const { value } = saved.find(({ month }) => month === row.month) ?? {}
    return { ...row, target: filled(row.target) ?? value ?? null }
  })

/** Returns the months whose saved targets are new to the user: others have set them. */
export const setByOthers = (
  rows: readonly FigureRow[],
  now: readonly Target[],
  known: readonly Target[],
): string[] =>
  rows.flatMap(({ month, target }) => {
    const ofMonth = (rows: readonly Target[]) => rows.filter((row) => row.month === month)
    const own = [target, ...ofMonth(known).map(({ value }) => value)].map(Number)
    return ofMonth(now).every(({ value }) => own.includes(Number(value))) ? [] : month
  })

/** Returns the results of some rows by month. */
export const resultsOf = (rows: readonly FigureRow[]): Record<string, Amount> =>
  Object.fromEntries(rows.map(({ month, actual }) => [month, actual]))

export const targetRows = (rows: readonly FigureRow[], form: FigureForm) =>
  rows.map(({ month, target }) => ({
    month,
    value: filled(target),
    year: form.year,
    dept_id: form.goal.department_id,
    monthly: form.monthly,
    goal_id: form.goal.id,
    active: true,
    entity: form.entity,
    created_by: form.user,
  }))

/** Returns new results in the form in which they are sent. */
export const actualRows = (rows: readonly FigureRow[], form: FigureForm) =>
  targetRows(rows, form).map((row, index) => {
    const { actual, aim } = rows[index]!
    return { ...row, actual_value: filled(actual), ...(aim && { set_target_id: aim.id }) }
  })

/** Returns the corrections of saved results in the form in which they are sent. */
export const changedRows = (rows: readonly FigureRow[], form: FigureForm) =>
  rows.flatMap(({ month, target, actual, result }) =>
    result
      ? {
          id: result.id,
          month,
          value: filled(target),
          actual_value: filled(actual),
          year: form.year,
          dept_id: form.goal.department_id,
          monthly: form.monthly,
          updated_by: form.monthly ? Number(form.user) : form.user,
        }
      : [],
  )
