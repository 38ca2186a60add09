import type { Id } from '@/kit/values/ids'
import { periodsOf, yearEndingIn, type Frequency, type Month } from '@/performance/year/appraisal-year'
import type { Goal, GoalPeriod } from './goal'

/** What has to be reached on a goal in a month or period; an actual also says what has been. */
export interface StoredFigure {
  id: Id
  month: string
  /** The target. */
  value: Amount
  actual_value?: Amount
  year: string
  /** Of a month, not of a longer period. */
  monthly: boolean
}

/** As typed or as stored. */
export type Amount = string | number | null

/** One line of the table in which figures are entered. */
export interface FigureRow {
  month: string
  target: Amount
  actual: Amount
  stored?: StoredFigure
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

/** "Q3" belongs to quarters; a month belongs to none of these. */
export const frequencyOfPeriod = (period?: string) =>
  /^[QHY]\d$/.test(period ?? '') ? OF_LETTER[period!.charAt(0)]! : null

export const periodNames = (frequency: Frequency | null, months: readonly Month[]) =>
  periodsOf(frequency, months).map(({ name }) => name)

/** One year of what is stored: the current one when there is something in it, else the latest. */
export function rowsOfYear<Figure extends { year: string }>(stored: readonly Figure[], current: string) {
  const years = stored.map(({ year }) => year).sort()
  const year = years.includes(current) ? current : (years.at(-1) ?? current)
  return { year, rows: stored.filter((row) => row.year === year) }
}

/** A row for each period, filled with what is stored for it. */
export const gridRows = (periods: readonly string[], stored: readonly StoredFigure[]): FigureRow[] =>
  periods.map((month) => {
    const found = stored.find((row) => row.month === month)
    return { month, target: found?.value ?? null, actual: found?.actual_value ?? null, stored: found }
  })

/** The calendar month from which on a period takes no more results. */
const CLOSES: Record<string, number> = { Q1: 2, Q2: 6, Q3: 9, Q4: 10, H1: 6, H2: 7 }

/** The periods whose results can no longer be entered for the first time. */
export function lockedPeriods(frequency: PeriodFrequency, year: string, today: Date): string[] {
  if (frequency === 'Yearly') return year === yearEndingIn(today.getFullYear() + 1) ? [] : ['Y1']
  const letter = frequency.charAt(0)
  return Object.keys(CLOSES).filter(
    (period) => period.startsWith(letter) && today.getMonth() + 1 >= CLOSES[period]!,
  )
}

/** Only the result of the current month can be corrected. */
export const pastAndComing = (months: readonly Month[], today: Date) =>
  months.filter(({ monthno }) => monthno !== today.getMonth() + 1).map(({ monthname }) => monthname)

export interface FigureForm {
  goal: Goal
  year: string
  monthly: boolean
  entity: string
  user: string
}

const filled = (amount: Amount) => (amount === '' ? null : amount)

/** What was not typed stands as it is stored by now: others may have entered it since the rows were read. */
export const withLatest = (
  rows: readonly FigureRow[],
  latest: readonly StoredFigure[],
  { year, monthly }: FigureForm,
): FigureRow[] =>
  rows.map((row) => {
    const stored = latest.find((one) =>
      row.stored
        ? one.id === row.stored.id
        : one.month === row.month && one.year === year && one.monthly === monthly,
    )
    if (!stored) return row
    const isTyped = filled(row.actual) !== filled(row.stored?.actual_value ?? null)
    const actual = isTyped ? row.actual : (stored.actual_value ?? null)
    return { month: row.month, target: stored.value, actual, stored }
  })

const ownerOf = ({ goal, entity, user }: FigureForm) => ({
  goal_id: goal.id,
  active: true,
  entity,
  created_by: user,
})

export const targetRows = (rows: readonly FigureRow[], form: FigureForm) =>
  rows.map(({ month, target }) => ({
    month,
    value: filled(target),
    year: form.year,
    dept_id: form.goal.department_id,
    monthly: form.monthly,
    ...ownerOf(form),
  }))

/** Results for targets that have none yet. */
export const actualRows = (rows: readonly FigureRow[], form: FigureForm) =>
  targetRows(rows, form).map((row, index) => {
    const { actual, stored } = rows[index]!
    return {
      ...row,
      actual_value: filled(actual),
      ...(stored && { set_target_id: stored.id }),
    }
  })

/** Results that take the place of stored ones; a month that has none yet says whose it is. */
export const changedRows = (rows: readonly FigureRow[], form: FigureForm) =>
  rows.map(({ month, target, actual, stored }) => ({
    ...(stored ? { id: stored.id } : ownerOf(form)),
    month,
    value: filled(target),
    actual_value: filled(actual),
    year: form.year,
    dept_id: form.goal.department_id,
    monthly: form.monthly,
    updated_by: form.monthly ? Number(form.user) : form.user,
  }))
