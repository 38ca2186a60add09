/** How the periods of a target grid are chosen above it, and what the grid says of them. */
export interface PeriodChoice {
  /** What is chosen; nothing where the target itself says it. */
  chooses: 'months' | 'frequency' | 'days' | null
  /** Finds a period among those shown. */
  search?: string
  period: string
  empty: string
}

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
