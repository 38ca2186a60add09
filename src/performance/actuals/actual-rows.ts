import type { Id } from '@/kit/values/ids'
import { firstFault } from '@/kit/values/numbers'
import { monthKey, periodsOf, type Frequency, type Month } from '../year/appraisal-year'
import type { ActualRow, LoadedActuals, SelfRating } from './actual-record'
import { isAhead, isNotApplicable, isRated } from './cell-rules'

interface ActualRules {
  ratings: readonly SelfRating[]
  year: string
  today: Date
  /** Whether actuals that the system fills in are locked. */
  locksAutomated?: boolean
}

/** Returns a row for each period of the KPIs with this frequency. Without `rules`, none is locked. */
export const actualRows = (
  loaded: readonly LoadedActuals[],
  frequency: Frequency,
  months: readonly Month[],
  rules?: ActualRules,
): ActualRow[] =>
  loaded
    .filter((kpi) => kpi.target_calculation_frequency === frequency)
    .flatMap((kpi) =>
      periodsOf(frequency, months, kpi.custom_month).map(({ name, month }) => ({
        kpi,
        period: name,
        month: month.monthname,
        target: kpi[`${monthKey(month)}_target`],
        actual: kpi[`${monthKey(month)}_actual`] ?? '',
        stored: kpi[`${monthKey(month)}_actual`] ?? '',
        actual_id: (kpi[`${monthKey(month)}_actual_id`] || null) as Id | null,
        locked: rules ? lockOf(kpi, frequency, month, months, rules) : '',
        notValid: isNotApplicable(kpi, frequency, month, months, rules?.year),
        shown: true,
      })),
    )

export const ALREADY_RATED = 'Already rated'

function lockOf(
  kpi: LoadedActuals,
  frequency: Frequency,
  month: Month,
  months: readonly Month[],
  { ratings, year, today, locksAutomated }: ActualRules,
): string {
  if (locksAutomated && kpi.target_mode_of_updation === 'automated') return 'Filled in automatically'
  if (isRated(ratings, kpi, frequency, month, months)) return ALREADY_RATED
  return isAhead(month, months, frequency, year, today) ? 'Cannot be entered yet' : ''
}

/** Copies an actual to the unlocked rows below it: to all of them, or only to those of the same period. */
export function copyActual(rows: readonly ActualRow[], source: ActualRow, samePeriod: boolean) {
  for (const row of rows.slice(rows.indexOf(source)))
    if (!row.locked && (!samePeriod || row.period === source.period)) row.actual = source.actual
}

/** Names an actual for messages: "Asha Rao, Sales, April". */
export const actualName = ({ kpi, period, date }: ActualRow) =>
  [kpi.emp_full_name, kpi.assigned_kpi, date ?? period].filter(Boolean).join(', ')

/**
 * Returns a message about the first changed actual that is not a number, or an empty string. An old "-" may be in a
 * locked period, where no one can correct it.
 */
export const actualFault = (rows: readonly ActualRow[]) =>
  firstFault(
    rows.filter(({ actual, stored }) => actual !== stored).map((row) => [actualName(row), row.actual]),
    { negative: true },
  )
