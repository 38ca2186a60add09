import type { Frequency } from '../year/appraisal-year'

/** To what a target can be moved, in the order in which it is offered. Daily targets stay daily. */
const OFFERS: Partial<Record<Frequency, Frequency[]>> = {
  Quarterly: ['HalfYearly', 'Yearly', 'Monthly', 'Custom'],
  HalfYearly: ['Yearly', 'Monthly', 'Quarterly', 'Custom'],
  Yearly: ['HalfYearly', 'Monthly', 'Quarterly', 'Custom'],
  Monthly: ['HalfYearly', 'Yearly', 'Quarterly', 'Custom'],
  Custom: ['Monthly', 'HalfYearly', 'Yearly', 'Quarterly'],
}

export const offeredFrequencies = (current: Frequency | '' | null) => (current && OFFERS[current]) || []
