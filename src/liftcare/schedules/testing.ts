import type { LiftEntry, Period } from './lift-entry'
import { blankPeriod, noFirstHike, withPeriods } from './periods'

/** Creates a period from its first day and its length in years, months and days. */
export const period = (
  first: string | null,
  [years, months, days]: number[],
  entries: Partial<Period> = {},
): Period => ({
  ...blankPeriod(first),
  no_of_years: years!,
  no_of_months: months!,
  no_of_days: days!,
  ...entries,
})

/** Creates a lift with these periods. All other fields are blank unless given. */
export const lift = (periods: Period[], entries: Partial<LiftEntry> = {}): LiftEntry => {
  const blank: LiftEntry = {
    lift_id: 1,
    lift_code: 'L1',
    policy_name: '-',
    building_name: '-',
    block: '-',
    lift_make: '-',
    route_no: '-',
    sales_tcv: '-',
    amc_dataset: [],
    visit_schedule: [],
    payment_table_dataset: [],
    total_start_date: null,
    total_end_date: null,
  }
  return withPeriods({ ...blank, ...entries }, periods, noFirstHike)
}
