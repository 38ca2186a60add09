import { fixtwo_Values_amt } from '@/kit/values/amounts'
import type { Column } from '@/kit/lists/record-rows'
import type { Id } from '@/kit/values/ids'
import type { TypedColumns } from '../typed-list'
import type { Payout, PayoutGroup } from './group-payouts'
import { frequencyTitle } from './periods'

/** A pay-out period of an employee who is paid for ratings. */
export interface RatingPayout extends Payout {
  employee_id: Id
  incentive_id: Id
  emp_full_name: string
  designation_name: string | null
  avg_salary: number | string | null
  base_amount: number | string | null
}

/** A pay-out period of an employee who is paid for a goal. */
export interface GoalPayout extends Payout {
  emp_id: Id
  kpi_id: Id
  non_app_inc_id: Id
  employee_no: string | null
  employee_name: string
  kpi_name_with_code: string
}

const column = <Group>(text: string, value: string, rest?: Partial<Column<Group>>): Column<Group> => ({
  text,
  value,
  sortable: false,
  ...rest,
})
const amount = { align: 'end', format: fixtwo_Values_amt } as const

const frequency = column<object>('Frequency', 'type', { format: frequencyTitle })
/** The column with the button that shows the dates of a row. */
const view = column<object>('View', 'actions')

/** Adds the button column, and for the history also a column with the end date. */
const withHistory = <Group extends object>(columns: Column<Group>[], ended: string): TypedColumns<Group> => ({
  of: () => [...columns, view],
  history: [...columns, column(ended, 'effective_to'), view],
})

export type RatingGroup = PayoutGroup<RatingPayout>
const ratedPerson = [
  column<RatingGroup>('Employee Name', 'emp_full_name'),
  column<RatingGroup>('Designation', 'designation_name'),
]
const salary = column<RatingGroup>('Average Salary', 'avg_salary', amount)

export const ratingColumns = withHistory<RatingGroup>(
  [
    ...ratedPerson,
    frequency,
    salary,
    column('Base Incentive Amt', 'base_amount', amount),
    column('EffectiveFrom', 'effective_from'),
  ],
  'EffectiveTo',
)
export const ratedPeople = [
  ...ratedPerson,
  salary,
  column<RatingGroup>('Incentive Base Amt', 'base_amount', amount),
]

export type GoalGroup = PayoutGroup<GoalPayout>
const goalOwner = (kpi: string) => [
  column<GoalGroup>('Employee No.', 'employee_no'),
  column<GoalGroup>('Employee Name', 'employee_name', { lead: true }),
  column<GoalGroup>(kpi, 'kpi_name_with_code'),
]

export const goalColumns = withHistory<GoalGroup>(
  [...goalOwner('Kpi Name'), frequency, column('Effective From', 'effective_from')],
  'Effective To',
)
export const goalOwners = goalOwner('KPI Name')
