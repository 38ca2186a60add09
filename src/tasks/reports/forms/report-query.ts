import { dayjs, STORED_DATE } from '@/kit/values/dates'
import type { Id } from '@/kit/values/ids'
import { quarterOf } from '../scores/quarter'

/** The filters of the report. The list of forms uses only the checklists and its own pair of dates. */
export interface ReportFilters {
  start: string | null
  end: string | null
  departments: Id[]
  users: Id[]
  checklists: Id[]
  statuses: string[]
  formStart: string | null
  formEnd: string | null
}

export const STATUSES = ['assigned', 'completed', 'abandoned', 'reassigned', "couldn't completed"]

/** Returns the initial filters: from three months before this one to the end of the quarter. */
export function firstFilters(today: string): ReportFilters {
  return {
    start: dayjs(today).startOf('month').subtract(3, 'month').format(STORED_DATE),
    end: quarterOf(today).end_date,
    departments: [],
    users: [],
    checklists: [],
    statuses: [],
    formStart: null,
    formEnd: null,
  }
}

/** The server expects a placeholder for each empty filter. */
const period = (start: string | null, end: string | null) => ({
  start_dt: start ?? 'Start_date',
  end_dt: end ?? 'End_date',
})
const orWord = (chosen: readonly (Id | string)[], word: string) => (chosen.length ? chosen : word)

/** Returns the parameters for each part of the report. If no one is chosen, it covers the whole team. */
export function reportQueries(filters: ReportFilters, team: readonly Id[], entity_id: string) {
  const chck_id = orWord(filters.checklists, 'Chck_id')
  const work = {
    user_id: filters.users.length ? filters.users : team,
    status: orWord(filters.statuses, 'Status'),
    ...period(filters.start, filters.end),
    entity_id,
  }
  return {
    tasks: { ...work, chck_id },
    people: work,
    forms: { chck_id, ...period(filters.formStart, filters.formEnd), entity_id },
  }
}
