/** The labels and titles for maintenance periods and their dialog. */
export interface PeriodTexts {
  section: string
  edit: string
  dialog: string
  /** The heading and the buttons of the section for all lifts. */
  common: string
  reset: string
  copy: string
  /** The heading of the section for single lifts. */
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
