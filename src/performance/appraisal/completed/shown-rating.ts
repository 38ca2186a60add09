import { fixtwo_Values } from '@/kit/values/amounts'

/** A rating with two decimals; what is missing stays empty, what is switched off says so. */
export const shownRating = (rating: unknown, isOn = true) =>
  isOn ? (Number(rating) ? fixtwo_Values(rating) : String(rating ?? '')) : 'N/A'
