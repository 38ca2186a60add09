import { fixtwo_Values } from '@/kit/values/amounts'
import { shownDate } from '@/kit/values/dates'
import { isBlank, sameId } from '@/kit/values/ids'
import { firstFault } from '@/kit/values/numbers'
import type { RatingLevel } from '../scorecard/rating-set'
import { monthKey, periodsOf, type Frequency, type Month } from '../year/appraisal-year'
import { baseLevel, deriveBase, deriveStep, ladder } from './ladder'
import type { AssignedTarget, TargetRow } from './target-record'

/** Where the change comes from when a saved target is opened: the saved value, or the saved levels. */
export type StepSource = 'stored' | 'derived'

export interface RowChoice {
  frequency: Frequency
  /** The names of the selected months. With `onlyChosen`, there are no rows for other months. */
  months: readonly string[]
  onlyChosen: boolean
  steps: StepSource
  /** Whether rows are built whatever the frequency of the current target, and without its values. */
  startsEmpty: boolean
  /** Returns the months to which a custom target applies. Rows of other months are hidden. */
  customMonths?(target: AssignedTarget, chosen: readonly string[]): readonly string[] | null
}

/** Whether a target of this frequency can be set: if there is none yet, or one of the same frequency. */
export const acceptsFrequency = (
  { vr_set_target_frequency: current }: AssignedTarget,
  frequency: Frequency,
) => !current || current === frequency

const blankRow = (target: AssignedTarget, levels: readonly RatingLevel[]) => ({
  target,
  date: null,
  shown: true,
  base_performance: null,
  expected_change: null,
  base_target_toggle: false,
  levels: levels.map(() => null),
})

/** Returns a row for each period of each employee KPI, with the values of the current target. */
export function buildRows(
  loaded: readonly AssignedTarget[],
  { frequency, months: chosen, onlyChosen, steps, startsEmpty, customMonths }: RowChoice,
  levels: readonly RatingLevel[],
  months: readonly Month[],
): TargetRow[] {
  const byMonth = frequency === 'Monthly' || frequency === 'Custom'
  const all = periodsOf(byMonth ? 'Monthly' : frequency, months)
  const periods = onlyChosen ? chosen.flatMap((name) => all.filter((period) => period.name === name)) : all

  return loaded
    .filter((target) => startsEmpty || acceptsFrequency(target, frequency))
    .flatMap((target) => {
      // A target without months of its own can be edited in all of them.
      const own = frequency === 'Custom' ? customMonths?.(target, chosen) : null
      return periods.map(({ name, month }) => {
        const row: TargetRow = {
          ...blankRow(target, levels),
          period: name,
          column: monthKey(month),
          shown: !byMonth || (chosen.includes(name) && (!own?.length || own.includes(name))),
        }
        return startsEmpty ? row : fillRow(row, frequency, levels, steps)
      })
    })
}

/** Copies the saved target into a row. The saved change is used only if the levels still match it. */
function fillRow(
  row: TargetRow,
  frequency: Frequency,
  levels: readonly RatingLevel[],
  steps: StepSource,
): TargetRow {
  const { target, column } = row
  for (const level of target.vr_monthly_target_dataset ?? []) {
    const isOwn = sameId(level.kpi_id, target.kpi_id) && sameId(level.emp_id, target.employee_id)
    if (!isOwn || level.calculation_frequency !== frequency) continue
    const index = levels.findIndex(({ description }) => description === level.rating_description)
    const value = (level[column] ?? null) as number | null
    if (index >= 0) row.levels[index] = value
    if (level.rating_changeflag === 'Y') row.base_performance = value
    row.base_target_toggle = Boolean(level.base_target_toggle)
    const step = level[`${column}_exp_val`]
    if (steps === 'stored' && !isBlank(step)) row.expected_change = step as string
  }
  return readBack(row, levels)
}

/**
 * Restores the base from the saved levels, and the change from the level above, unless a known change matches
 * them. A new base level gets the value of the previous one, or the value that the other levels lead to.
 */
function readBack(row: TargetRow, levels: readonly RatingLevel[]): TargetRow {
  const base = baseLevel(levels)
  row.base_performance = row.levels[base] ?? row.base_performance ?? deriveBase(row.levels, base)
  row.levels[base] = row.base_performance
  if (!leadsToLevels(row, levels)) row.expected_change = null
  const above = row.levels[base + 1] ?? null
  if (isBlank(row.expected_change) && above !== null && row.base_performance !== null)
    row.expected_change = deriveStep(above, row.base_performance, row.base_target_toggle)
  if (row.levels.some((value) => value !== null)) row.calculatedFrom = inputsOf(row)
  return row
}

/** Whether the saved levels follow from the base and the change, apart from rounding. */
function leadsToLevels(row: TargetRow, levels: readonly RatingLevel[]): boolean {
  const values = ladder(levels, row.base_performance, row.expected_change, row.base_target_toggle)
  const isClose = (value: unknown, index: number) => Math.abs(Number(value) - Number(values[index])) < 0.01
  const known = row.levels.filter((value) => value !== null)
  // A base alone does not show the distance between the levels.
  if (row.base_performance === null || (isBlank(row.expected_change) && known.length < 2)) return false
  return row.levels.every((value, index) => value === null || isClose(value, index))
}

/** Returns a row for each day of each employee KPI. */
export function buildDays(
  loaded: readonly AssignedTarget[],
  days: readonly { date: string; month: string }[],
  levels: readonly RatingLevel[],
): TargetRow[] {
  return loaded
    .filter((target) => acceptsFrequency(target, 'Daily'))
    .flatMap((target) => {
      const stored = daysOf(target)
      return days.map(({ date, month }) => {
        const row: TargetRow = {
          ...blankRow(target, levels),
          period: month,
          column: month.toLowerCase(),
          date,
        }
        for (const day of stored.get(date) ?? []) {
          const index = levels.findIndex(({ description }) => description === day.rating_description)
          if (index >= 0) row.levels[index] = day.freq_value
          if (day.rating_changeflag === 'Y') row.base_performance = day.freq_value
          row.base_target_toggle = Boolean(day.base_target_toggle)
        }
        return readBack(row, levels)
      })
    })
}

const daysOf = ({ vr_daily_target_dataset, kpi_id, employee_id }: AssignedTarget) => {
  const days = new Map<string, NonNullable<typeof vr_daily_target_dataset>>()
  for (const day of vr_daily_target_dataset ?? []) {
    if (!sameId(day.kpi_id, kpi_id) || !sameId(day.emp_id, employee_id)) continue
    days.set(day.freq_date, [...(days.get(day.freq_date) ?? []), day])
  }
  return days
}

const isSameTarget = (one: TargetRow, other: TargetRow) =>
  sameId(one.target.employee_id, other.target.employee_id) && sameId(one.target.kpi_id, other.target.kpi_id)

/** Some grids save the calculated levels as text with two decimals, and empty ones as 0. */
const asText = (value: number | null) => (value ? fixtwo_Values(value) : 0)

/** Returns what the levels are calculated from. Without a change, the percentage switch has no effect. */
const inputsOf = ({ base_performance, expected_change, base_target_toggle }: TargetRow) =>
  [base_performance, expected_change, !isBlank(expected_change) && base_target_toggle].join()

/**
 * Recalculates the levels if the base, the change or the switch has been edited. Otherwise it keeps the saved
 * levels, and only fills in new ones that follow from the same values.
 */
const stepRow = (row: TargetRow, levels: readonly RatingLevel[], texts: boolean) => {
  const inputs = inputsOf(row)
  const isStored = row.calculatedFrom === inputs
  if (isStored && !(row.levels.includes(null) && leadsToLevels(row, levels))) return
  row.calculatedFrom = inputs
  const calculated = ladder(levels, row.base_performance, row.expected_change, row.base_target_toggle)
  const values = texts ? calculated.map(asText) : calculated
  row.levels = isStored ? row.levels.map((value, index) => value ?? values[index]!) : values
}

/** Recalculates all periods of the edited employee KPI, which share its switch for percentages. */
export function restep(
  rows: readonly TargetRow[],
  edited: TargetRow,
  levels: readonly RatingLevel[],
  texts = false,
) {
  for (const row of rows) {
    if (!isSameTarget(row, edited)) continue
    row.base_target_toggle = edited.base_target_toggle
    stepRow(row, levels, texts)
  }
}

/** After a copy, fills in new levels in the other periods of the affected KPIs. */
export function stepOthers(
  rows: readonly TargetRow[],
  reached: readonly TargetRow[],
  levels: readonly RatingLevel[],
  texts = false,
) {
  const targets = new Set(reached.map(({ target }) => target))
  for (const row of rows)
    if (row.calculatedFrom !== undefined && targets.has(row.target)) stepRow(row, levels, texts)
}

/**
 * The rows that a copied value reaches: visible rows below (all, or only in the same period), every row, or
 * the same period of all KPIs. With `period`, all rows also take over the switch for percentages.
 */
export type CopyScope = 'below' | 'period below' | 'every' | 'period'
export const reachesBelow = (scope: CopyScope) => scope === 'below' || scope === 'period below'

/** Copies a value, and returns the rows that now contain it. */
export function copyDown(
  rows: readonly TargetRow[],
  source: TargetRow,
  field: 'base_performance' | 'expected_change',
  scope: CopyScope,
  levels: readonly RatingLevel[],
  texts = false,
): TargetRow[] {
  const value = source[field]
  const { base_target_toggle } = source
  const isBelow = reachesBelow(scope)
  const samePeriod = scope === 'period' || scope === 'period below'
  const switchesAll = scope === 'period'
  const reached: TargetRow[] = []
  for (const row of isBelow ? rows.slice(rows.indexOf(source)) : rows) {
    const isMeant = (row.shown || !isBelow) && (!samePeriod || row.period === source.period)
    if (isMeant) {
      row[field] = value
      reached.push(row)
    }
    if (switchesAll) row.base_target_toggle = base_target_toggle
    if (isMeant || switchesAll) stepRow(row, levels, texts)
  }
  return reached
}

/** Returns a warning if a copied change is an amount for some KPIs and a percentage for others. */
export function unitWarning(reached: readonly TargetRow[], { base_target_toggle: percent }: TargetRow) {
  const others = reached.filter(({ base_target_toggle }) => base_target_toggle !== percent)
  const names = new Set(others.map(({ target }) => `${target.emp_full_name}, ${target.kpi_name_with_code}`))
  const meaning = percent ? 'an amount, not a percentage,' : 'a percentage, not an amount,'
  return names.size ? `The copied change is ${meaning} for ${[...names].join('; ')}` : ''
}

/** Whether a row has a change but no base, often because the change was copied. Its levels start from 0. */
const lacksBase = ({ base_performance, expected_change }: TargetRow) =>
  isBlank(base_performance) && !isBlank(expected_change)

/** Returns the visible employee KPIs without any target. Saving them would look as if they had one. */
export function withoutValues(rows: readonly TargetRow[]): AssignedTarget[] {
  const visible = rows.filter(({ shown }) => shown)
  const targets = new Set(visible.map(({ target }) => target))
  for (const row of visible)
    if (!lacksBase(row) && (!isBlank(row.base_performance) || row.levels.some(Number)))
      targets.delete(row.target)
  return [...targets]
}

/** Returns the visible periods with a change but no base. */
export const withoutBase = (rows: readonly TargetRow[]) => rows.filter((row) => row.shown && lacksBase(row))

/** Clears the changes of some periods, so that those without a base have no target. */
export function clearChanges(rows: readonly TargetRow[], levels: readonly RatingLevel[], texts = false) {
  for (const row of rows) {
    row.expected_change = null
    stepRow(row, levels, texts)
  }
}

export const nameOf = ({ target, date, period }: TargetRow) =>
  `${target.emp_full_name}, ${target.kpi_name_with_code}, ${date ? shownDate(date) : period}`

/** Returns a message about the first base or change that is not a number, or an empty string. */
export const targetFault = (rows: readonly TargetRow[]) =>
  firstFault(
    rows
      .filter(({ shown }) => shown)
      .flatMap((row) =>
        [row.base_performance, row.expected_change].map((value) => [nameOf(row), value] as const),
      ),
    { negative: true },
  )
