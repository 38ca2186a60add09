import type { Frequency } from '../year/appraisal-year'

/** The frequencies to which a target can change, in the order shown. Daily targets stay daily. */
const OFFERS: Partial<Record<Frequency, Frequency[]>> = {
  Quarterly: ['HalfYearly', 'Yearly', 'Monthly', 'Custom'],
  HalfYearly: ['Yearly', 'Monthly', 'Quarterly', 'Custom'],
  Yearly: ['HalfYearly', 'Monthly', 'Quarterly', 'Custom'],
  Monthly: ['HalfYearly', 'Yearly', 'Quarterly', 'Custom'],
  Custom: ['Monthly', 'HalfYearly', 'Yearly', 'Quarterly'],
}

export const offeredFrequencies = (current: Frequency | '' | null) => (current && OFFERS[current]) || []
