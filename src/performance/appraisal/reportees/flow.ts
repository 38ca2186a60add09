import { sameId, isBlank, type Id } from '@/kit/values/ids'
import type { RatedBy, RaterKey, RatingSettings } from '../rating/raters'

/** A reportee with their ratings, as sent by the server. */
export interface ReporteeRow {
  id: Id
  empno: string | null
  name: string | null
  last_name: string | null
  designation_name: string | null
  appraiser1: Id | null
  appraiser2: Id | null
  reviewer: Id | null
  appraiser1_name: string | null
  appraiser2_name: string | null
  reviewer_name: string | null
  suggested_rating: unknown
  self_rating: unknown
  app1_rating: unknown
  app2_rating: unknown
  reviewer_rating: unknown
  self_status_AppDetails: unknown
  app1_status_AppDetails: unknown
  app2_status_AppDetails: unknown
  reviewer_status_AppDetails: unknown
}

/** The role of a rater: 1 for the first appraiser, 2 for the second, 3 for the reviewer. */
export type Role = 1 | 2 | 3

export interface Flow {
  done: Record<RaterKey, boolean>
  /** Which appraisers do not rate, because they rate in a higher role or there is no second appraiser. */
  spared: { app1: boolean; app2: boolean }
}

const isSame = (one: Id | null, other: Id | null) => sameId(one ?? 0, other ?? 0)

/**
 * Returns which stages are done. Stages that are switched off count as done. After the self-rating, this also
 * applies to appraisers who rate in a higher role, and to a missing second appraiser.
 */
export function flowOf(row: ReporteeRow, settings: RatingSettings): Flow {
  const { appraiser1, appraiser2, reviewer } = row
  const isDone = (key: RaterKey) => !settings[key] || Number(row[`${key}_status_AppDetails`]) === 1
  const done = {
    self: isDone('self'),
    app1: isDone('app1'),
    app2: isDone('app2'),
    reviewer: isDone('reviewer'),
  }
  const taken = isSame(reviewer, appraiser2) || isSame(appraiser1, appraiser2)
  if (done.self) {
    done.app1 ||= isSame(reviewer, appraiser1)
    done.app2 ||= taken || isBlank(appraiser2) || Number(appraiser2) === 0
  }
  return { done, spared: { app1: isSame(reviewer, appraiser1), app2: taken || !row.appraiser2_name } }
}

const scored = { app1: 'Appraiser 1 Scored', app2: 'Appraiser 2 Scored', self: 'Self Rating Done' }

/** Returns the status of an appraisal as shown to a role. */
export function statusOf({ done, spared }: Flow, role: Role, settings: RatingSettings): string {
  const text = (key: keyof typeof scored) => (settings[key] ? scored[key] : 'Rating Pending')
  const afterFirst = () => text(spared.app1 ? 'self' : 'app1')
  if (!done.self) return 'Self Rating Pending'
  if (role === 1) return text(done.app1 ? 'app1' : 'self')
  if (role === 3 && done.reviewer) return 'Reviewer Scored'
  if (!done.app1) return text('self')
  if (!done.app2) return afterFirst()
  if (role === 2) return text('app2')
  return spared.app2 ? afterFirst() : text('app2')
}

/** Returns what a rater can do: rate, view a rating, or nothing yet (null). */
export function actionOf({ done }: Flow, role: Role, settings: RatingSettings) {
  const keys: RaterKey[] = ['self', 'app1', 'app2', 'reviewer']
  const own = keys[role]!
  const isReady = keys.slice(0, role).every((key) => done[key])
  if (isReady && !done[own]) return { name: 'Score Now', person: role } as const
  if (isReady && settings[own]) return { name: 'View rating', person: role } as const
  if (done.self && settings.self) return { name: 'View self rating', person: 0 } as const
  return null
}

/**
 * Whether someone who is also the reviewer still has to rate a reportee in that role. In a list for another
 * role, such a reportee looks finished.
 */
export const isLeftToReviewer = (row: ReporteeRow & { flow: Flow }, role: Role, settings: RatingSettings) =>
  role !== 3 &&
  isPerson(row.reviewer) &&
  isSame(row[`appraiser${role}`], row.reviewer) &&
  actionOf(row.flow, 3, settings)?.name === 'Score Now'

/** The server's response when someone wants to open the ratings of a reportee. */
export interface Gate {
  scorecard: { self_status: unknown; app1_status: unknown; app2_status: unknown }[]
  launchapp: unknown[]
  tbd_emps_tbd: { id: Id }[]
}

const isMissing = (status: unknown) => !status || status === 'null' || status === '0'
const isPerson = (id: Id | null) => !isBlank(id) && Number(id) !== 0

/** Returns a message if the rater still has to wait, or an empty string. */
export function waitingFor(gate: Gate, people: RatedBy, role: Role, settings: RatingSettings): string {
  const { scorecard, launchapp, tbd_emps_tbd: waited } = gate
  if (!scorecard.length) return ''
  if (!launchapp.length) return `Wait till ${role === 3 ? 'Reviewer' : 'Appraiser'} Rating Opens`
  const lacks = (field: keyof Gate['scorecard'][number]) => scorecard.some((one) => isMissing(one[field]))
  const lacksSelf = settings.self && lacks('self_status')
  if (role !== 3) return lacksSelf ? 'Wait for the Employee Rating' : ''

  const { appraiser1, appraiser2, reviewer } = people
  const isWaited = (id: Id | null) => waited.some((one) => sameId(one.id, id ?? 0))
  const needs1 =
    settings.app1 && isPerson(appraiser1) && !isSame(appraiser1, reviewer) && isWaited(appraiser1)
  const needs2 =
    settings.app2 &&
    isPerson(appraiser2) &&
    !isSame(appraiser2, appraiser1) &&
    !isSame(appraiser2, reviewer) &&
    isWaited(appraiser2)
  // The last KPI without a rating decides whom to wait for: Appraiser 1, then Appraiser 2, then the employee.
  const last = scorecard.findLast(
    (one) =>
      (settings.self && isMissing(one.self_status)) ||
      (needs2 && isMissing(one.app2_status)) ||
      (needs1 && isMissing(one.app1_status)),
  )
  if (!last) return ''
  if (needs1 && isMissing(last.app1_status)) return 'Wait for the Appraiser 1 Rating'
  if (needs2 && isMissing(last.app2_status)) return 'Wait for the Appraiser 2 Rating'
  return 'Wait for the Employee Rating'
}

export interface ListedReportee extends ReporteeRow {
  full_name: string
  flow: Flow
  status: string
}
