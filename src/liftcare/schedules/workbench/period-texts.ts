/** What the maintenance periods and their dialog are called. */
export interface PeriodTexts {
  section: string
  edit: string
  dialog: string
  /** The part for all lifts, and what is done with it. */
  common: string
  reset: string
  copy: string
  /** The part for each lift. */
  lifts: string
}

export const PERIOD_TEXTS: PeriodTexts = {
  section: 'Maintenance',
  edit: 'Edit AMC Details',
  dialog: 'AMC Details',
  common: 'For all lifts',
  reset: 'Reset',
  copy: 'Copy to all',
  lifts: 'Lifts',
}
