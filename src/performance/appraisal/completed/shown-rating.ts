import { fixtwo_Values } from '@/kit/values/amounts'

/** Formats a rating with two decimals. Ratings that are switched off are shown as "N/A". */
export const shownRating = (rating: unknown, isOn = true) =>
  isOn ? (Number(rating) ? fixtwo_Values(rating) : String(rating ?? '')) : 'N/A'
