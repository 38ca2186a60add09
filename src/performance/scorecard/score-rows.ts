import { fixtwo_Values_amt } from '@/kit/values/amounts'
import { isBlank, sameId, type Id } from '@/kit/values/ids'
import type { Month } from '../year/appraisal-year'
import { monthly_dropchanges, type MeasuredKpi, type PeriodRow } from '../year/period-rows'
import { achievement } from './achievement'
import { evaluate_formula, kpisIn } from './formula'

/** A KPI of an employee, from the first day of the year until today. */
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
  /** Codes of KPIs that stand first, in this order. */
  first: readonly string[]
  /** Whether a formula made of numbers alone counts. */
  plainFormulas: boolean
}

/** The rows as they are shown: numbered, in order, with their months, and with their formulas worked out. */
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

/**
 * Gives KPIs with a formula the values that follow from other rows. Rows further up lend what has been worked out for
 * them, rows further down what was received. What cannot be worked out stays as received.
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
  /** A year without any result is added up to 0 as well. */
  const hasResult = (formula: string) =>
    kpisIn(formula).some((kpi) => {
      const row = worked[places.get(kpi)!]
      return row?.MonthWiseTargetAndActual?.some(({ actuals }) => !isBlank(actuals))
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

/** The KPIs that can be put into the formula of another one. */
export const formulaCandidates = (rows: readonly ScoreRow[], edited: ScoreRow) =>
  rows.filter(
    (row) =>
      !sameId(row.kpi_id, edited.kpi_id) &&
      row.assigned_kpi &&
      [row.ytd_variance, row.ytd_targets, row.ytd_actuals].every((value) => Number(value) > 0),
  )

/** Formulas can divide by nothing: what comes out is no amount. */
export const amountText = (value: unknown) =>
  Number.isFinite(Number(value ?? 0)) ? fixtwo_Values_amt(value) : '-'

const NINE = ['Apr', 'May', 'Jun', 'Jul', 'Aug', 'Sep', 'Oct', 'Nov', 'Dec']
/** KPIs whose table shows the mean of the first nine months. */
const NINE_MONTH_KPIS = ['KPI0020', 'KPI0021', 'KPI0025', 'KPI0027']

/** The target or the actual that the table shows. */
export function shownValue(row: ScoreRow, side: 'targets' | 'actuals'): unknown {
  if (!NINE_MONTH_KPIS.includes(row.kpi_code ?? '')) return row[`ytd_${side}`]
  const months = row.MonthWiseTargetAndActual.filter(({ month }) => NINE.includes(month))
  return months.reduce((sum, month) => sum + (Number(month[side]) || 0), 0) / NINE.length
}
