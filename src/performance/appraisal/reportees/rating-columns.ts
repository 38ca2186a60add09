import { fixtwo_Values } from '@/kit/values/amounts'
import type { Column } from '@/kit/lists/record-rows'
import type { RaterKey, RatingSettings } from '../rating/raters'
import type { ListedReportee, ReporteeRow, Role } from './flow'

const OFF = 'N/A'
const KEYS: RaterKey[] = ['self', 'app1', 'app2', 'reviewer']

/** Returns the ratings of a reportee as numbers, or as "N/A" if they are switched off. */
export const shownRatings = (row: ReporteeRow, settings: RatingSettings) =>
  Object.fromEntries(
    KEYS.map((key) => [`${key}_rating`, settings[key] ? Number(fixtwo_Values(row[`${key}_rating`])) : OFF]),
  )

const rating = (text: string, value: string): Column<ListedReportee> => ({
  text,
  value,
  align: 'end',
  sortable: false,
  format: (given) => (given === OFF ? OFF : fixtwo_Values(given)),
})

/** Returns columns for the ratings that a role may see. */
export const ratingColumns = (settings: RatingSettings, role: Role) => [
  rating('Suggested Rating', 'suggested_rating'),
  ...(settings.self ? [rating('Self Rating', 'self_rating')] : []),
  rating('Appraiser 1 Rating', 'app1_rating'),
  ...(role >= 2 ? [rating('Appraiser 2 Rating', 'app2_rating')] : []),
  ...(role === 3 ? [rating('Reviewer Rating', 'reviewer_rating')] : []),
]
