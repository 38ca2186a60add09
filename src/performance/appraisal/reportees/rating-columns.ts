import { fixtwo_Values } from '@/frame/amounts'
import type { Column } from '@/kit/lists/record-rows'
import type { RatingSettings } from '../rating/raters'
import type { Role } from './flow'
import type { ListedReportee } from './use-reportees'

const rating = (text: string, value: string, isOn = true): Column<ListedReportee> => ({
  text,
  value,
  align: 'end',
  sortable: false,
  format: (given) => (isOn ? fixtwo_Values(given) : 'N/A'),
})

/** The ratings that a role gets to see; those that the tenant has switched off hold nothing. */
export const ratingColumns = (settings: RatingSettings, role: Role) => [
  rating('Suggested Rating', 'suggested_rating'),
  ...(settings.self ? [rating('Self Rating', 'self_rating')] : []),
  rating('Appraiser 1 Rating', 'app1_rating', settings.app1),
  ...(role >= 2 ? [rating('Appraiser 2 Rating', 'app2_rating', settings.app2)] : []),
  ...(role === 3 ? [rating('Reviewer Rating', 'reviewer_rating')] : []),
]
