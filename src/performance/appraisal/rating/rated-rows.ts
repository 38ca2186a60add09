import { fixtwo_Values } from '@/kit/values/amounts'
import { isBlank, type Id } from '@/kit/values/ids'
import { percentOf } from '@/kit/values/money'
import { firstFault } from '@/kit/values/numbers'
import type { RaterKey } from './raters'

/** A KPI of an employee in a period, with the ratings of everybody: "self_rating", "app1_remarks", "reviewer_status" … */
export interface RatedRow {
  kpi_id: Id
  kpi_name: string
  kpi_measures: string | null
  kpi_name_with_code: string | null
  set_weightage_original: number | string | null
  suggested_Rating: number | string | null
  actual_Achive_Value: number | string | null
  baseTargetForRating: number | string | null
  emp_App_Details_id: Id | null
  [field: string]: unknown
}

export const ratingOf = (row: RatedRow, key: RaterKey) => row[`${key}_rating`]
export const weightageOf = (row: RatedRow, key: RaterKey) => row[`${key}_weightage`]

/** Once it is submitted a rating stays as it is. */
export const isSubmitted = (row: RatedRow | undefined, key: RaterKey) => Number(row?.[`${key}_status`]) === 1

const hasStatus = (row: RatedRow, key: RaterKey) => !isBlank(row[`${key}_status`])

/** Whether all that a rater has stored is submitted. KPIs that somebody has got since are rated without it. */
export function hasRated(rows: readonly RatedRow[], key: RaterKey): boolean {
  const stored = rows.filter((row) => hasStatus(row, key))
  return stored.length > 0 && stored.every((row) => isSubmitted(row, key))
}

/**
 * Whether nothing is left to a rater. As long as a KPI is not submitted there is, but the employee stores all ratings
 * together and no longer can once somebody else has begun.
 */
export function isFinished(rows: readonly RatedRow[], key: RaterKey): boolean {
  if (!rows.length) return false
  const isOver = key === 'self' && KEYS.slice(1).some((other) => rows.some((row) => hasStatus(row, other)))
  return isOver ? hasRated(rows, key) : rows.every((row) => isSubmitted(row, key))
}

const KEYS: RaterKey[] = ['self', 'app1', 'app2', 'reviewer']
const codeOf = ({ kpi_name_with_code }: RatedRow) => kpi_name_with_code?.split('-')[0]?.trim() ?? ''

/** A rating that nobody has given can come as 0 in any form. */
const asGiven = (rating: unknown) => (!isBlank(rating) && Number(rating) === 0 ? 0 : rating)

/** The KPIs that count at all, each with a weightage for every rater; those named in `first` stand first. */
export function ratedRows(stored: readonly RatedRow[], first: readonly string[]): RatedRow[] {
  const rows = stored
    .filter(({ set_weightage_original }) => Number(set_weightage_original) > 0)
    .map((row, index) => ({
      ...row,
      id: index,
      ...Object.fromEntries(
        KEYS.flatMap((key) => [
          [`${key}_rating`, asGiven(ratingOf(row, key))],
          [
            `${key}_weightage`,
            Number(weightageOf(row, key)) ? weightageOf(row, key) : row.set_weightage_original,
          ],
        ]),
      ),
    }))
  const place = (row: RatedRow) => (first.includes(codeOf(row)) ? first.indexOf(codeOf(row)) : first.length)
  return rows.toSorted((one, other) => place(one) - place(other))
}

const numberOf = (value: unknown) => Number(value) || 0

/** What a rating is worth under its weightage, with two decimals. */
export const weighted = (rating: unknown, weightage: unknown) =>
  fixtwo_Values(percentOf(numberOf(rating), numberOf(weightage)))

/** A sum is rounded to three decimals, then to two. */
export const totalOf = (values: readonly unknown[]) =>
  fixtwo_Values(Number(values.reduce<number>((sum, value) => sum + numberOf(value), 0).toFixed(3)))

/** The plain mean of all ratings of a rater, once they are submitted. */
export function scoreOf(rows: readonly RatedRow[], key: RaterKey): string {
  if (!rows.length) return '0.00'
  if (!isFinished(rows, key)) return 'Pending'
  return fixtwo_Values(rows.reduce((sum, row) => sum + numberOf(ratingOf(row, key)), 0) / rows.length)
}

/** The highest rating of a range like "1-5". */
export const upperBound = (range: string | null | undefined) =>
  numberOf(range?.split('-').at(-1)?.trim() ?? 0)

/** Why ratings cannot be stored; nothing when they can. Only a submission needs all of them. */
export function refusalOf(rows: readonly RatedRow[], key: RaterKey, submits: boolean, bound: number): string {
  const fault = firstFault(
    rows.flatMap((row) => [
      [`Weightage of ${row.kpi_name}`, weightageOf(row, key)],
      [`Rating of ${row.kpi_name}`, ratingOf(row, key)],
    ]),
  )
  if (fault) return fault
  if (totalOf(rows.map((row) => row.set_weightage_original)) === '0.00')
    return 'Add Weightage to Save or Submit'
  if (totalOf(rows.map((row) => weightageOf(row, key))) !== '100.00')
    return 'Total weightage must be equal to 100 %'
  if (!submits) return ''
  // A typed 0 is a rating, one that came with the row is none.
  if (rows.some((row) => isBlank(ratingOf(row, key)) || ratingOf(row, key) === 0))
    return 'Please Enter The Rating '
  if (rows.every((row) => numberOf(ratingOf(row, key)) <= bound)) return ''
  return key === 'self'
    ? 'Self Rating should not be more than Levels'
    : 'Rating should not be more than Performance Levels'
}
