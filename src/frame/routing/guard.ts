import type { RouteMeta } from 'vue-router'
import { hasRight } from '../session/rights'
import { OWNER_DOMAIN, type RightName, type ScreenRight } from '../session/session'

interface GuardSession {
  token: string
  domain: string
  screenRights: ScreenRight[]
}

/** Survey pages that open by a link, for users without a right and for people without an account. */
const SURVEY_RESULTS = new Set(['survey_answer_employee_result', 'survey_answer_customer_result'])

/** The page that opens instead if the user has no right for a screen. */
export const OWN_TASKS = '/show_list'

/**
 * Returns the path of the page to open instead of the requested screen, or null if the screen can be shown.
 */
export function redirectFor(name: string, meta: RouteMeta, session: GuardSession): string | null {
  const surveyResult = SURVEY_RESULTS.has(name)
  if (!meta.auth && session.token && !surveyResult) return '/'
  if (meta.auth && !session.token) return '/login'
  if (session.domain === OWNER_DOMAIN) return meta.iscommontoshow ? null : '/checklist_Template_page'
  if (meta.isnoadmintoshow || surveyResult || mayOpen(meta, session.screenRights)) return null
  return OWN_TASKS
}

function mayOpen({ page_code, page_type }: RouteMeta, rights: ScreenRight[]): boolean {
  if (!page_code || !page_type) return false
  const sufficient = [page_type].flat() as RightName[]
  return sufficient.some((right) => hasRight(rights, page_code, right))
}
