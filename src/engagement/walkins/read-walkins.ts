import type { Id } from '@/kit/values/ids'
import { readOfTeam, teamPages, type Page } from '../read-of-team'
import type { Walkin } from './walkin'

interface Days {
  from_date?: string | null
  to_date?: string | null
}

const ADDRESS = 'getWalkins/filter'
const filtersOf = ({ from_date, to_date }: Days) => ({
  live_date: 'noDate',
  from_date: from_date || 'fromDate',
  to_date: to_date || 'toDate',
})

/** Loads the walk-ins that these people have recorded, one page or all, and their total number. */
export const readWalkins = (days: Days, people: readonly Id[], page?: Page) =>
  readOfTeam<Walkin>(ADDRESS, filtersOf(days), people, page)

/** Returns a function like `readWalkins` for a list. See `teamPages`. */
export function walkinPages() {
  const read = teamPages<Walkin>(ADDRESS)
  return (days: Days, people: readonly Id[], page?: Page) => read(filtersOf(days), people, page)
}
