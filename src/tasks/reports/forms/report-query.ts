import { dayjs, STORED_DATE } from '@/kit/values/dates'
import type { Id } from '@/kit/values/ids'
import { quarterOf } from '../scores/quarter'

/** What is chosen above the report. The list of forms goes by the checklists and by dates of its own. */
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

/** The three months before this one, and what is left of the quarter. */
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

/** The back end knows an empty filter by a word of its own. */
const period = (start: string | null, end: string | null) => ({
  start_dt: start ?? 'Start_date',
  end_dt: end ?? 'End_date',
})
const orWord = (chosen: readonly (Id | string)[], word: string) => (chosen.length ? chosen : word)

/** The questions of the report. Without a choice of people it is about the whole team. */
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
