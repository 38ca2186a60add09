import { fixtwo_Values_amt } from '@/kit/values/amounts'
import { isBlank, sameId, type Id } from '@/kit/values/ids'
import type { Month } from '../year/appraisal-year'
import { monthly_dropchanges, type MeasuredKpi, type PeriodRow } from '../year/period-rows'
import { achievement } from './achievement'
import { evaluate_formula, kpisIn } from './formula'

/** A KPI of an employee, with its values from the first day of the year until today. */
export interface StoredScore extends MeasuredKpi {
  kpi_id: Id
  kpi_code: string | null
  assigned_kpi: string | null
  kpi_uom_name: string | null
  type_name: string | null
  ytd_targets: number | string | null
  ytd_actuals: number | string | null
  ytd_variance: number | string | null
  kpi_weigthage: number | string | null
  formula: string | null
  age_variance_formula: string | null
  thumbsForTrgtVsAct?: string | null
}

export interface ScoreRow extends StoredScore {
  uniqueRow: number
  MonthWiseTargetAndActual: PeriodRow[]
}

interface Preparation {
  months: readonly Month[]
  /** The codes of the KPIs that come first, in this order. */
  first: readonly string[]
  /** Whether formulas without a KPI are calculated as well. */
  plainFormulas: boolean
}

/** Prepares the rows for display: adds the periods, sorts the rows and calculates the formulas. */
export function scoreRows(
  stored: readonly StoredScore[],
  { months, first, plainFormulas }: Preparation,
): ScoreRow[] {
  const numbered = stored.map((row, index) => ({
    ...row,
    uniqueRow: index + 1,
    MonthWiseTargetAndActual: monthly_dropchanges(row, months),
  }))
  return applyFormulas(inFixedOrder(numbered, first), plainFormulas)
}

function inFixedOrder(rows: ScoreRow[], first: readonly string[]): ScoreRow[] {
  const place = ({ kpi_code }: ScoreRow) => {
    const index = first.indexOf(kpi_code ?? '')
    return index < 0 ? first.length : index
  }
  return rows.toSorted((one, other) => place(one) - place(other))
}

const hasActual = ({ MonthWiseTargetAndActual: periods }: ScoreRow) =>
  Boolean(periods?.some(({ actuals }) => !isBlank(actuals)))

/**
 * Calculates the KPIs that have a formula. It uses the calculated values of rows above and the loaded values
 * of rows below. If a formula cannot be calculated, the loaded values stay.
 */
export function applyFormulas(rows: readonly ScoreRow[], plainFormulas: boolean): ScoreRow[] {
  const worked = [...rows]
  const places = new Map<number, number>()
  for (const [index, { kpi_id }] of rows.entries()) {
    if (!places.has(Number(kpi_id))) places.set(Number(kpi_id), index)
  }
  const valueOf = (field: 'ytd_targets' | 'ytd_actuals') => (kpi: number) => {
    const place = places.get(kpi)
    return place === undefined ? undefined : Number(worked[place]![field])
  }
  /** Whether any KPI in the formula has an actual. A total of 0 can also mean that there is none. */
  const hasResult = (formula: string) =>
    kpisIn(formula).some((kpi) => {
      const row = worked[places.get(kpi)!]
      return row && hasActual(row)
    })

  for (const [index, row] of rows.entries()) {
    const { formula, age_variance_formula: way } = row
    if (!formula || (!plainFormulas && kpisIn(formula).length === 0)) continue
    const ytd_targets = evaluate_formula(formula, valueOf('ytd_targets'))
    const ytd_actuals = evaluate_formula(formula, valueOf('ytd_actuals'))
    if (ytd_targets === undefined || ytd_actuals === undefined) continue
    worked[index] = {
      ...row,
      ytd_targets,
      ytd_actuals,
      ytd_variance: achievement(way, ytd_targets, ytd_actuals || hasResult(formula) ? ytd_actuals : null),
    }
  }
  return worked
}

/** Returns what decides whether the achievement of a KPI is good. */
export const measureOf = (row: ScoreRow) => ({
  way: row.age_variance_formula,
  hasResult: Boolean(Number(row.ytd_actuals)) || hasActual(row),
})

/** Returns the KPIs that can be used in the formula of another one. */
export const formulaCandidates = (rows: readonly ScoreRow[], edited: ScoreRow) =>
  rows.filter(
    (row) =>
      !sameId(row.kpi_id, edited.kpi_id) &&
      row.assigned_kpi &&
      [row.ytd_variance, row.ytd_targets, row.ytd_actuals].every((value) => Number(value) > 0),
  )

/** Formats an amount, or returns "-" if a formula has divided by zero. */
export const amountText = (value: unknown) =>
  Number.isFinite(Number(value ?? 0)) ? fixtwo_Values_amt(value) : '-'

const NINE = ['Apr', 'May', 'Jun', 'Jul', 'Aug', 'Sep', 'Oct', 'Nov', 'Dec']
/** KPIs for which the table shows the average of the months from April to December. */
const NINE_MONTH_KPIS = ['KPI0020', 'KPI0021', 'KPI0025', 'KPI0027']

/** Returns the target or the actual that the table shows. */
export function shownValue(row: ScoreRow, side: 'targets' | 'actuals'): unknown {
  if (!NINE_MONTH_KPIS.includes(row.kpi_code ?? '')) return row[`ytd_${side}`]
  const months = row.MonthWiseTargetAndActual.filter(({ month }) => NINE.includes(month))
  return months.reduce((sum, month) => sum + (Number(month[side]) || 0), 0) / NINE.length
}
