import type { Column } from '@/kit/lists/record-rows'
import { numberOf } from '../../schedules/figures'
import type { LiftEntry, Typed } from '../../schedules/lift-entry'
import { againstPreviousContract } from '../../schedules/periods'
import type { ScheduleRules } from '../../schedules/workbench/use-schedule'
import type { ContractLift } from './contract-lifts'
import { liftColumns, sumsOf, type LiftLine } from './lift-columns'

/** What differs between merging and renewing contracts. */
export interface Variant {
  title: string
  columns: Column<LiftLine>[]
  summary(lines: readonly LiftLine[]): Partial<LiftLine>
  /** Whether lifts bring in an accrued amount or an advance payment. */
  adjusts: boolean
  /** The message if no start date is chosen. */
  noStart: string
  /** Whether the end of this lift's contract counts for the month in which the calendar opens. */
  ends(lift: ContractLift): boolean
  rules: ScheduleRules
  /** Returns the price per month under the previous contract. */
  previousPrice(lift: ContractLift): Typed
  /** Returns the fields that link the quotation to its contracts. */
  follows(contracts: readonly number[], lifts: readonly LiftEntry[]): object
}

const liftKeepsFirstDay = { Monthly: 'lift', 'Half Yearly': 'lift', Annual: 'lift' } as const

export const merger: Variant = {
  title: 'Merge Contracts',
  columns: liftColumns(
    'sno lift policy route contract start end basic scheduled outstanding status building block actions',
  ),
  summary: sumsOf('basic_value', 'schedule_till', 'outstanding_till'),
  adjusts: true,
  noStart: 'Please Select Start Date',
  ends: ({ lift_status }) => lift_status !== 'Live',
  rules: { firstHike: againstPreviousContract, keepsFirstDay: { ...liftKeepsFirstDay, Quarterly: 'none' } },
  previousPrice: ({ per_month, last_per_month }) => (numberOf(per_month) ? per_month : last_per_month),
  follows: (merger_contract_ids, lifts) => ({
    merger_contract_ids,
    lift_adjustments: lifts.map(({ lift_id, accured = null, inadvance = null, merged_date }) => ({
      lift_id,
      accured,
      inadvance,
      merged_date,
    })),
  }),
}

export const renewal: Variant = {
  title: 'Renew Contracts',
  columns: liftColumns(
    'sno lift policy route status building block contract start end basic total scheduled actions',
  ),
  summary: sumsOf('total_value', 'schedule_till'),
  adjusts: false,
  noStart: 'please Select Start Date',
  ends: () => true,
  rules: {
    firstHike: againstPreviousContract,
    keepsFirstDay: { ...liftKeepsFirstDay, Quarterly: 'each period' },
  },
  previousPrice: ({ last_per_month }) => last_per_month,
  follows: (renewal_contract_ids) => ({ renewal_contract_ids }),
}
