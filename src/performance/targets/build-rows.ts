import { fixtwo_Values } from '@/kit/values/amounts'
import { isBlank, sameId } from '@/kit/values/ids'
import { firstFault } from '@/kit/values/numbers'
import type { RatingLevel } from '../scorecard/rating-set'
import { monthKey, periodsOf, type Frequency, type Month } from '../year/appraisal-year'
import { baseLevel, deriveBase, deriveStep, ladder } from './ladder'
import type { AssignedTarget, TargetRow } from './target-record'

/** From what the step is taken when a stored target is opened. */
export type StepSource = 'stored' | 'derived'

export interface RowChoice {
  frequency: Frequency
  /** Names of the chosen months; without the others where `onlyChosen` says so. */
  months: readonly string[]
  onlyChosen: boolean
  steps: StepSource
  /** The row is built whatever the frequency of its current target, and starts empty. */
  anew: boolean
}

/** Whether a target of this frequency can be set: there is none yet, or one of the same kind. */
export const takesPart = ({ vr_set_target_frequency: current }: AssignedTarget, frequency: Frequency) =>
  !current || current === frequency

const blankRow = (target: AssignedTarget, levels: readonly RatingLevel[]) => ({
  target,
  date: null,
  shown: true,
  base_performance: null,
  expected_change: null,
  base_target_toggle: false,
  levels: levels.map(() => null),
})

/** A row for each period of each employee KPI, filled with its current target. */
export function buildRows(
  loaded: readonly AssignedTarget[],
  { frequency, months: chosen, onlyChosen, steps, anew }: RowChoice,
  levels: readonly RatingLevel[],
  months: readonly Month[],
): TargetRow[] {
  const byMonth = frequency === 'Monthly' || frequency === 'Custom'
  const all = periodsOf(byMonth ? 'Monthly' : frequency, months)
  const periods = onlyChosen ? chosen.flatMap((name) => all.filter((period) => period.name === name)) : all

  return loaded
    .filter((target) => anew || takesPart(target, frequency))
    .flatMap((target) =>
      periods.map(({ name, month }) => {
        const row: TargetRow = {
          ...blankRow(target, levels),
          period: name,
          column: monthKey(month),
          shown: !byMonth || chosen.includes(name),
        }
        return anew ? row : fillRow(row, frequency, levels, steps)
      }),
    )
}

/** Puts the stored target into a row. The step is the stored one if the levels still follow from it. */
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
 * Takes the base from the stored levels, and the step from the level above it unless a known one leads to them. A base level
 * that is new since then gets the value of the former one, or that to which the others lead: it would be lost.
 */
function readBack(row: TargetRow, levels: readonly RatingLevel[]): TargetRow {
  const base = baseLevel(levels)
  row.base_performance = row.levels[base] ?? row.base_performance ?? deriveBase(row.levels, base)
  row.levels[base] = row.base_performance
  if (!leadsToLevels(row, levels)) row.expected_change = null
  const above = row.levels[base + 1] ?? null
  if (isBlank(row.expected_change) && above !== null && row.base_performance !== null)
    row.expected_change = deriveStep(above, row.base_performance, row.base_target_toggle)
  if (row.levels.some((value) => value !== null)) row.reckonedFrom = groundOf(row)
  return row
}

/** Whether the stored levels follow from the base and the step, but for what was rounded away. */
function leadsToLevels(row: TargetRow, levels: readonly RatingLevel[]): boolean {
  const values = ladder(levels, row.base_performance, row.expected_change, row.base_target_toggle)
  const isClose = (value: unknown, index: number) => Math.abs(Number(value) - Number(values[index])) < 0.01
  const known = row.levels.filter((value) => value !== null)
  // A base alone does not tell how far the levels lie apart.
  if (row.base_performance === null || (isBlank(row.expected_change) && known.length < 2)) return false
  return row.levels.every((value, index) => value === null || isClose(value, index))
}

/** A row for each day of each employee KPI. */
export function buildDays(
  loaded: readonly AssignedTarget[],
  days: readonly { date: string; month: string }[],
  levels: readonly RatingLevel[],
): TargetRow[] {
  return loaded
    .filter((target) => takesPart(target, 'Daily'))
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

/** Some grids keep what they reckon as texts with two decimals, and 0 for nothing. */
const asText = (value: number | null) => (value ? fixtwo_Values(value) : 0)

/** What the levels are reckoned from; without a step the switch says nothing. */
const groundOf = ({ base_performance, expected_change, base_target_toggle }: TargetRow) =>
  [base_performance, expected_change, !isBlank(expected_change) && base_target_toggle].join()

/**
 * Levels stay as they are stored until their base, step or switch changes; those that are new since then join them if they
 * follow from the same.
 */
const stepRow = (row: TargetRow, levels: readonly RatingLevel[], texts: boolean) => {
  const ground = groundOf(row)
  const isStored = row.reckonedFrom === ground
  if (isStored && !(row.levels.includes(null) && leadsToLevels(row, levels))) return
  row.reckonedFrom = ground
  const reckoned = ladder(levels, row.base_performance, row.expected_change, row.base_target_toggle)
  const values = texts ? reckoned.map(asText) : reckoned
  row.levels = isStored ? row.levels.map((value, index) => value ?? values[index]!) : values
}

/** After an edit all periods of the employee KPI follow its switch. */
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

/** After a copy the other periods of those whom it has reached get the levels that are new since they were stored. */
export function stepOthers(
  rows: readonly TargetRow[],
  reached: readonly TargetRow[],
  levels: readonly RatingLevel[],
  texts = false,
) {
  const targets = new Set(reached.map(({ target }) => target))
  for (const row of rows)
    if (row.reckonedFrom !== undefined && targets.has(row.target)) stepRow(row, levels, texts)
}

/**
 * Whom a copied value reaches: what stands below in view, in all periods or in the same one; every row; or the same period
 * everywhere, and then all rows follow the switch as well.
 */
export type CopyScope = 'below' | 'period below' | 'every' | 'period'
export const reachesBelow = (scope: CopyScope) => scope === 'below' || scope === 'period below'

/** Answers the rows that hold the copied value now. */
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

/** A copied change is an amount for some and a percentage for others, as their own switch says: tells for whom it differs. */
export function readOtherwise(reached: readonly TargetRow[], { base_target_toggle: percent }: TargetRow) {
  const others = reached.filter(({ base_target_toggle }) => base_target_toggle !== percent)
  const names = new Set(others.map(({ target }) => `${target.emp_full_name}, ${target.kpi_name_with_code}`))
  const meaning = percent ? 'an amount, not a percentage,' : 'a percentage, not an amount,'
  return names.size ? `The copied change is ${meaning} for ${[...names].join('; ')}` : ''
}

/** Employee KPIs without any value: their targets would hide that they have none. */
export function untyped(rows: readonly TargetRow[]): AssignedTarget[] {
  const targets = new Set(rows.map(({ target }) => target))
  for (const { shown, target, base_performance, expected_change, levels } of rows)
    if (shown && !(isBlank(base_performance) && isBlank(expected_change) && !levels.some(Number)))
      targets.delete(target)
  return [...targets]
}

/** The first base or change that is no number; empty when all are. */
export const targetFault = (rows: readonly TargetRow[]) =>
  firstFault(
    rows
      .filter(({ shown }) => shown)
      .flatMap((row) => {
        const name = `${row.target.emp_full_name}, ${row.target.kpi_name_with_code}, ${row.date ?? row.period}`
        return [row.base_performance, row.expected_change].map((value) => [name, value] as const)
      }),
    { negative: true },
  )
