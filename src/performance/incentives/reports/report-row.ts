import { fixtwo_Values, fixtwo_Values_amt } from '@/kit/values/amounts'
import { session } from '@/frame/session/session'
import type { Column } from '@/kit/lists/record-rows'
import { shownDate } from '@/kit/values/dates'
import type { Id } from '@/kit/values/ids'
import { hundredths } from '@/kit/values/money'
import { getTypeName, hasSlabs } from '../policies/policy-types'

/** The fields that amounts earned for ratings and for goals have in common. */
export interface ReportRow {
  /** Identifies the row within a response. */
  id: string
  emp_full_name: string
  department_id: Id | null
  designation_id: Id | null
  subdepartment_id: Id | null
  appflag: string | null
  to_paid_on: string | null
  actual_incentive_amount: number
  /** The saved adjustment. It is null or 0 if there is none. */
  adjustment: number | string | null
  adjustment_id: Id | null
  final_incentive_amount: number
}

/** An amount earned for a rating. */
export interface RatingRow extends ReportRow {
  employee_id: Id
  branch_name: string | null
  designation_name: string | null
  deptname: string | null
  year: string
  appraisalperiod: string | null
  suggested_weighted_avg_rating: number
  suggested_incentive_amount: number
  app_self_rating: number
  app_self_inc_amt: number
  final_appraisal_rating: number
}

/** An amount earned for a goal. */
export interface GoalRow extends ReportRow {
  emp_id: Id
  kpi_id: Id
  app_year: string
  sub_type: string
  type: string
  Whichtype: string
  threshhold_performance_and_slabs: number | string | null
}

/** Returns the employee's id, which is in different fields for ratings and for goals. */
export const payeeOf = (row: ReportRow) =>
  (Reflect.get(row, 'employee_id') ?? Reflect.get(row, 'emp_id')) as Id | undefined

const EARNED_FOR = 'employee_id emp_id kpi_id year app_year appflag appraisalperiod sub_type'.split(' ')

/** Returns a key made from the employee, the KPI and the period, to find the row again after a reload. */
export const earnedFor = (row: ReportRow) =>
  JSON.stringify(EARNED_FOR.map((field) => Reflect.get(row, field)))

const rounded = (value: unknown) => (value ? hundredths(value) / 100 : 0)

/** Returns a row with amounts rounded to two decimals. Must be fast: a report can have ten thousand rows. */
function withNumbers(delivered: object, fields: readonly string[], index: number) {
  const row: Record<string, unknown> = { ...delivered, id: `row ${index}` }
  for (const field of fields) row[field] = rounded(row[field])
  return row
}

const RATING_NUMBERS = [
  'suggested_weighted_avg_rating',
  'suggested_incentive_amount',
  'app_self_rating',
  'app_self_inc_amt',
  'final_appraisal_rating',
  'actual_incentive_amount',
  'final_incentive_amount',
]

export function toRatingRow(delivered: object, index: number): RatingRow {
  const row = withNumbers(delivered, RATING_NUMBERS, index)
  row.adjustment = Number(row.adjustment) || 0
  return row as unknown as RatingRow
}

const GOAL_NUMBERS = [
  'inc_percent_amt_all',
  'threshold_achieveof_percent',
  'incentive_amount',
  'actual_performance',
  'target_performance',
  'actual_incentive_amount',
  'incentive_percentage',
  'final_incentive_amount',
]

export function toGoalRow(delivered: object, index: number): GoalRow {
  const row = withNumbers(delivered, GOAL_NUMBERS, index)
  const isFixed = row.type === 'fixed_value' || row.type === 'fixed_percentage'
  row.threshhold_performance_and_slabs = isFixed
    ? rounded(row.threshhold_performance)
    : row.threshhold_performance_slabs
  row.Whichtype = getTypeName(row.type)
  return row as unknown as GoalRow
}

const fixed = <Row>(column: Column<Row>): Column<Row> => ({ sortable: false, ...column })
const plain = (text: string, value: string) => fixed({ text, value })
const payDay = fixed({ text: 'To be Paid On', value: 'to_paid_on', format: shownDate })
const decimals = (text: string, value: string) =>
  fixed({ text, value, align: 'end', format: (given) => fixtwo_Values(given) })
const amount = (text: string, value: string) =>
  fixed({ text, value, align: 'end', format: (given) => fixtwo_Values_amt(given) })

export const ADJUSTMENT = 'adjustment'
const LAST = [
  amount('Actual Incentive Amount', 'actual_incentive_amount'),
  { ...plain('Adjustments if any', ADJUSTMENT), align: 'end' as const, width: 176, stays: true },
  { ...amount('Final Incentive Amount for Pay Out', 'final_incentive_amount'), width: 116, stays: true },
]

/** Returns the columns for ratings. Only `payOut` adds the branch, frequency period and pay-out date. */
export const ratingColumns = (selfRating: boolean, payOut: boolean): Column<RatingRow>[] => [
  plain('Emplyoee Name', 'emp_full_name'),
  ...(payOut ? [plain('Branch', 'branch_name')] : []),
  plain('Designation', 'designation_name'),
  plain('Department', 'deptname'),
  plain('Year', 'year'),
  ...(payOut ? [plain('Frequency Period', 'appraisalperiod')] : []),
  plain('Appraisal Period', 'appflag'),
  decimals('Suggested Weighted Avg Rating', 'suggested_weighted_avg_rating'),
  amount('Suggested Incentive Amount', 'suggested_incentive_amount'),
  ...(selfRating
    ? [
        decimals('Self Weighted Avg Rating', 'app_self_rating'),
        amount('Self Incentive Amount', 'app_self_inc_amt'),
      ]
    : []),
  decimals('Final Appraisal Rating', 'final_appraisal_rating'),
  ...LAST,
  ...(payOut ? [payDay] : []),
]

const withPercent =
  (types: (type: string) => boolean): Column<GoalRow>['format'] =>
  (value, { type }) =>
    fixtwo_Values(value) + (types(type) ? ' %' : '')

/** Returns the columns for goals. With `payOut`, appraisal period and pay-out date replace the branch. */
export const goalColumns = (payOut: boolean): Column<GoalRow>[] => [
  plain('Emplyoee Name', 'emp_full_name'),
  ...(payOut ? [] : [plain('Branch', 'branch_name')]),
  { ...plain('KPI', 'kpi_name_with_code'), width: 170 },
  plain('Designation', 'designation_name'),
  plain('Department', 'department_name'),
  plain('Year', 'app_year'),
  plain('Frequency Period', 'sub_type'),
  ...(payOut ? [plain('Appraisal Period', 'appflag')] : []),
  plain('Incentive type', 'Whichtype'),
  { ...plain('Threshold Performance Level/Slab', 'threshhold_performance_and_slabs'), align: 'end' },
  {
    ...fixed<GoalRow>({ text: 'Incentive Amount / %', value: 'inc_percent_amt_all', align: 'end' }),
    format: withPercent((type) => type.endsWith('_percentage')),
  },
  {
    ...fixed<GoalRow>({
      text: 'Threshold / % of Achievement',
      value: 'threshold_achieveof_percent',
      align: 'end',
    }),
    format: withPercent(hasSlabs),
  },
  amount('Target Performance', 'target_performance'),
  amount('Actual Performance', 'actual_performance'),
  ...LAST,
  ...(payOut ? [payDay] : []),
]

/** The fields of the rating report that have a total. */
export const RATING_SUMS = [
  'suggested_incentive_amount',
  'app_self_inc_amt',
  'actual_incentive_amount',
  'final_incentive_amount',
]
export const GOAL_SUMS = [
  'target_performance',
  'actual_performance',
  'actual_incentive_amount',
  'final_incentive_amount',
]

/** Returns the amount that is paid, including the adjustment. */
const finalAmount = (earned: unknown, adjustment: unknown) =>
  fixtwo_Values((hundredths(earned) + hundredths(adjustment)) / 100)

const shared = (row: ReportRow, adjustment: unknown, earned: unknown) => ({
  deptid: row.department_id,
  designationid: row.designation_id,
  subdeptid: row.subdepartment_id,
  entity: session.text('ENTITY_ID'),
  appflag: row.appflag,
  to_be_paid_on: row.to_paid_on,
  adjustment: fixtwo_Values(adjustment),
  final_incentive_amount: finalAmount(earned, adjustment),
})

/** Returns the record that saves an adjustment. In My Tasks, it is added to the suggested amount. */
export const ratingRecord = (
  row: RatingRow,
  adjustment: unknown,
  type_of_reports: string,
  earned: 'actual_incentive_amount' | 'suggested_incentive_amount' = 'actual_incentive_amount',
) => ({
  ...shared(row, adjustment, row[earned]),
  emp_id: row.employee_id,
  year: row.year,
  appraisal_period: row.appraisalperiod,
  suggested_w_a_s_rating: fixtwo_Values(row.suggested_weighted_avg_rating),
  final_w_a_s_rating: fixtwo_Values(row.final_appraisal_rating),
  suggested_inc_amt: fixtwo_Values(row.suggested_incentive_amount),
  actual_inc_amt: fixtwo_Values(row.actual_incentive_amount),
  app_self_inc_amt: fixtwo_Values(row.app_self_inc_amt),
  app_self_rating: fixtwo_Values(row.app_self_rating),
  type_of_reports,
})

export const goalRecord = (row: GoalRow, adjustment: unknown, type_of_reports: string) => ({
  ...shared(row, adjustment, row.actual_incentive_amount),
  type_of_policy: row.type,
  emp_id: row.emp_id,
  kpi_id: row.kpi_id,
  year: row.app_year,
  sub_type: row.sub_type,
  type_of_reports,
})
