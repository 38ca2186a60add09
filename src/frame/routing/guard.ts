import type { RouteMeta } from 'vue-router'
import { OWNER_DOMAIN, type RightName, type ScreenRight } from '../session/session'

interface GuardSession {
  token: string
  domain: string
  screenRights: ScreenRight[]
}

/** Screens that people without a right for them, and people without an account, reach by a link. */
const SURVEY_RESULTS = new Set(['survey_answer_employee_result', 'survey_answer_customer_result'])

/** Where people land who have no right for the screen asked for. */
export const OWN_TASKS = '/show_list'

/** Where the user is sent instead of the screen asked for; null when the screen may be shown. */
export function redirectFor(name: string, meta: RouteMeta, session: GuardSession): string | null {
  const surveyResult = SURVEY_RESULTS.has(name)
  if (!meta.auth && session.token && !surveyResult) return '/'
  if (meta.auth && !session.token) return '/login'
  if (session.domain === OWNER_DOMAIN) return meta.iscommontoshow ? null : '/checklist_Template_page'
  if (meta.isnoadmintoshow || surveyResult || hasRight(meta, session.screenRights)) return null
  return OWN_TASKS
}

function hasRight({ page_code, page_type }: RouteMeta, rights: ScreenRight[]): boolean {
  if (!page_code || !page_type) return false
  const fields = [page_type].flat() as RightName[]
  return rights.some((right) => right.screen_code === page_code && fields.some((field) => right[field]))
}
