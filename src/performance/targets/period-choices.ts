import type { Frequency } from '../year/appraisal-year'

/** How the user selects the periods of a target grid, and the labels that go with it. */
export interface PeriodChoice {
  /** What the user selects. Null if the target determines the periods. */
  chooses: 'months' | 'frequency' | 'days' | null
  /** The label of the field that filters the displayed periods. */
  search?: string
  period: string
  empty: string
}

const nonMonthly = 'choose this frequency in the tab "Non Monthly"'
const WAYS: Partial<Record<Frequency, string>> = {
  Monthly: 'use the tab "Monthly"',
  Quarterly: nonMonthly,
  HalfYearly: nonMonthly,
  Yearly: nonMonthly,
}

/** Says why a KPI has none of the selected periods: its current target has another frequency. */
export const otherFrequency = (current: Frequency) =>
  `The current target has the frequency "${current}". To replace it, ${WAYS[current] ?? 'use the page "Set target"'}.`

const unchosen = 'Choose what the targets are for'

export const byMonths: PeriodChoice = {
  chooses: 'months',
  search: 'Search Month',
  period: 'Month',
  empty: unchosen,
}
export const byFrequency: PeriodChoice = {
  chooses: 'frequency',
  search: 'Search Period',
  period: 'Frequency',
  empty: unchosen,
}
export const byDays: PeriodChoice = {
  chooses: 'days',
  period: 'Frequency Month',
  empty: 'Choose the days and press process',
}
export const fixed: PeriodChoice = {
  chooses: null,
  search: 'Search Period',
  period: 'Frequency',
  empty: 'There is no target to show',
}
