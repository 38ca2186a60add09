import type { Id } from '@/kit/values/ids'
import { readOfTeam } from '../read-of-team'
import type { Walkin } from './walkin'

interface Days {
  from_date?: string | null
  to_date?: string | null
}

/** Loads the walk-ins that these people have recorded, one page or all, and their total number. */
export const readWalkins = (
  { from_date, to_date }: Days,
  people: readonly Id[],
  page?: { page: number; size: number },
) =>
  readOfTeam<Walkin>(
    'getWalkins/filter',
    { live_date: 'noDate', from_date: from_date || 'fromDate', to_date: to_date || 'toDate' },
    people,
    page,
  )
