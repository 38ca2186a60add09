import { fixtwo_Values } from '@/kit/values/amounts'
import { isBlank, type Id } from '@/kit/values/ids'
import { percentOf } from '@/kit/values/money'
import { firstFault } from '@/kit/values/numbers'
import type { RaterKey } from './raters'

/** A KPI of an employee in one period. Each rater has their own fields, such as "app1_rating". */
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

/** Whether a rating has been submitted. It can then no longer be changed. */
export const isSubmitted = (row: RatedRow | undefined, key: RaterKey) => Number(row?.[`${key}_status`]) === 1

const hasStatus = (row: RatedRow, key: RaterKey) => !isBlank(row[`${key}_status`])

/** Whether a rater has submitted all saved ratings. KPIs without one may have been assigned later. */
export function hasRated(rows: readonly RatedRow[], key: RaterKey): boolean {
  const stored = rows.filter((row) => hasStatus(row, key))
  return stored.length > 0 && stored.every((row) => isSubmitted(row, key))
}

/** Whether someone other than the employee has saved or submitted a rating. */
export const isRatedByOthers = (rows: readonly RatedRow[]) =>
  KEYS.slice(1).some((key) => rows.some((row) => hasStatus(row, key)))

/**
 * Whether a rater has submitted the ratings of all KPIs. After another rater has begun, employees can no
 * longer rate new KPIs, so only their saved ratings count.
 */
export function isFinished(rows: readonly RatedRow[], key: RaterKey): boolean {
  if (!rows.length) return false
  return key === 'self' && isRatedByOthers(rows)
    ? hasRated(rows, key)
    : rows.every((row) => isSubmitted(row, key))
}

const KEYS: RaterKey[] = ['self', 'app1', 'app2', 'reviewer']
const codeOf = ({ kpi_name_with_code }: RatedRow) => kpi_name_with_code?.split('-')[0]?.trim() ?? ''

/** Returns the number 0 for a saved rating such as "0.00", which means that there is none. */
const asGiven = (rating: unknown) => (!isBlank(rating) && Number(rating) === 0 ? 0 : rating)

/** Whether a rater's weightage is known. Until they have saved, 0 means that there is none. */
const hasWeightage = (row: RatedRow, key: RaterKey) =>
  Boolean(Number(weightageOf(row, key))) || (hasStatus(row, key) && !isBlank(weightageOf(row, key)))

/** Returns the KPIs that have a weightage, and fills it in for each rater. Codes in `first` come first. */
export function ratedRows(stored: readonly RatedRow[], first: readonly string[]): RatedRow[] {
  const rows = stored
    .filter(({ set_weightage_original }) => Number(set_weightage_original) > 0)
    .map((row, index) => ({
      ...row,
      id: index,
      ...Object.fromEntries(
        KEYS.flatMap((key) => [
          [`${key}_rating`, asGiven(ratingOf(row, key))],
          [`${key}_weightage`, hasWeightage(row, key) ? weightageOf(row, key) : row.set_weightage_original],
        ]),
      ),
    }))
  const place = (row: RatedRow) => (first.includes(codeOf(row)) ? first.indexOf(codeOf(row)) : first.length)
  return rows.toSorted((one, other) => place(one) - place(other))
}

/** Returns the rows without the ratings and remarks that have not been submitted, except the user's own. */
export const withoutDrafts = (rows: readonly RatedRow[], own: readonly RaterKey[]): RatedRow[] =>
  rows.map((row) => {
    const drafts = KEYS.filter((key) => !own.includes(key) && !isSubmitted(row, key))
    const hidden = drafts.flatMap((key) => [`${key}_rating`, `${key}_remarks`])
    return { ...row, ...Object.fromEntries(hidden.map((field) => [field, null])) }
  })

/**
 * Whether a rater has not rated a KPI. An entered 0 is a string and counts as a rating, unlike the number 0.
 */
export const lacksRating = (row: RatedRow, key: RaterKey) =>
  isBlank(ratingOf(row, key)) || ratingOf(row, key) === 0

const numberOf = (value: unknown) => Number(value) || 0

/** Returns a rating multiplied by its weightage in percent, with two decimals. */
export const weighted = (rating: unknown, weightage: unknown) =>
  fixtwo_Values(percentOf(numberOf(rating), numberOf(weightage)))

/** Returns the sum, rounded to three decimals and then to two. */
export const totalOf = (values: readonly unknown[]) =>
  fixtwo_Values(Number(values.reduce<number>((sum, value) => sum + numberOf(value), 0).toFixed(3)))

/** Returns the average of a rater's ratings, or "Pending" until all are submitted. */
export function scoreOf(rows: readonly RatedRow[], key: RaterKey): string {
  if (!rows.length) return '0.00'
  if (!isFinished(rows, key)) return 'Pending'
  return fixtwo_Values(rows.reduce((sum, row) => sum + numberOf(ratingOf(row, key)), 0) / rows.length)
}

/** Returns the highest rating of a range such as "1-5". */
export const upperBound = (range: string | null | undefined) =>
  numberOf(range?.split('-').at(-1)?.trim() ?? 0)

/** Returns why the ratings cannot be saved, or an empty string. Only a submission needs all ratings. */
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
  if (rows.some((row) => lacksRating(row, key))) return 'Please Enter The Rating '
  if (rows.every((row) => numberOf(ratingOf(row, key)) <= bound)) return ''
  const tooHigh =
    key === 'self'
      ? 'Self Rating should not be more than Levels'
      : 'Rating should not be more than Performance Levels'
  return bound ? `${tooHigh}. The highest rating is ${bound}.` : tooHigh
}
