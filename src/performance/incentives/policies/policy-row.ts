import { fixtwo_Values, fixtwo_Values_amt } from '@/kit/values/amounts'
import type { Column } from '@/kit/lists/record-rows'
import type { Id } from '@/kit/values/ids'
import { getTypeName, hasSlabs, type PolicyType } from './policy-types'
import type { Typed } from './slabs'

/** A goal-based policy as listed by the server. */
export interface Policy {
  id: Id
  type: PolicyType
  emp_id: Id
  kpi_id: Id
  dept_id: Id | null
  sub_debpt_id: Id | null
  employee_name: string
  employee_no: string | null
  emp_full_name: string
  kpi_name_with_code: string
  department_name: string | null
  rating_id: Id | null
  performance_rating: string | null
  threshhold_performance: Typed
  incentive_percentage: Typed
  incentive_amount: Typed
  min_slabs: Typed
  max_slabs: Typed
  interval_for_slabs: Typed
  slabs_percentage_on: 'min' | 'max' | '' | null
  effective_from: string | null
  effective_to: string | null
}

type PolicyColumn = Column<Policy> & {
  /** The types for which the column is shown. By default, it is shown for all. */
  only?: readonly PolicyType[]
}

const isEmpty = (value: unknown) => !Number(value)
export const percent = (value: unknown) => (isEmpty(value) ? '' : `${fixtwo_Values(value)} %`)
const fixed = ['fixed_value', 'fixed_percentage'] as const
const slabs = ['slabs_value', 'slabs_percentage'] as const

const WHOSE: readonly PolicyColumn[] = [
  { text: 'Employee Name', value: 'employee_name' },
  { text: 'Kpi Name', value: 'kpi_name_with_code' },
  { text: 'Department Name', value: 'department_name' },
  { text: 'Base Level Target', value: 'performance_rating' },
]

const TERMS: readonly PolicyColumn[] = [
  { text: 'Threshold %', value: 'threshhold_performance', only: fixed, align: 'end', format: percent },
  {
    text: 'Incentive %',
    value: 'incentive_percentage',
    align: 'end',
    only: ['fixed_percentage'],
    format: percent,
  },
  {
    text: 'Incentive Amount',
    value: 'incentive_amount',
    align: 'end',
    only: ['fixed_value'],
    format: fixtwo_Values_amt,
  },
  { text: 'Min Slabs', value: 'min_slabs', only: slabs, align: 'end', format: fixtwo_Values_amt },
  { text: 'Max Slabs', value: 'max_slabs', only: slabs, align: 'end', format: fixtwo_Values_amt },
  { text: 'Interval', value: 'interval_for_slabs', only: slabs, align: 'end', format: fixtwo_Values_amt },
  { text: '% on', value: 'slabs_percentage_on', only: ['slabs_percentage'] },
]
const FROM: PolicyColumn = { text: 'Effective From', value: 'effective_from' }

const fixedOrder = <Shown extends Column<Policy>>(columns: readonly Shown[]) =>
  columns.map((column) => ({ ...column, sortable: false }))

/** The column with the button that opens the slabs. */
const VIEW: PolicyColumn = { text: 'View', value: 'actions', only: slabs, align: 'end' }

/** Returns the columns for current policies of one type. */
export const activeColumns = (type: PolicyType): Column<Policy>[] =>
  fixedOrder([...WHOSE, ...TERMS, FROM, VIEW].filter(({ only }) => !only || only.includes(type)))

/** Formats for the history, which lists all types together. Fields that a type does not have stay empty. */
const historyFormats: Record<string, Column<Policy>['format']> = {
  threshhold_performance: (value, { type }) => (hasSlabs(type) ? '' : percent(value)),
  incentive_percentage: (value, { type }) => (type === 'fixed_percentage' ? `${fixtwo_Values(value)} %` : ''),
  incentive_amount: (value, { type }) => (hasSlabs(type) || isEmpty(value) ? '' : fixtwo_Values_amt(value)),
}

/** The columns for ended policies, with all types in one table. */
export const historyColumns: Column<Policy>[] = fixedOrder([
  ...WHOSE,
  { text: 'Type', value: 'type', format: getTypeName },
  ...TERMS.map(({ text, value, align }) => ({ text, value, align, format: historyFormats[value] })),
  FROM,
  { text: 'Effective To', value: 'effective_to' },
])

/** The columns of the export, which contains the values as the server sends them. */
export const exportColumns = [
  ...[...WHOSE, ...TERMS, FROM].map(({ text, value }) => ({
    text,
    value: (row: Policy) => Reflect.get(row, value) as string | number | null,
  })),
  { text: VIEW.text, value: () => '' },
]
