/*
 * Connects the visit addresses to their pages, which load on demand through dynamic imports, and
 * to the right each one is registered with.
 */
import { screen, type ScreenRoute } from '@/frame/routing/screen-route'
import type { RightName } from '@/frame/session/session'

/**
 * The routes share one page code and differ only in `page_type`.
 */
const visits = (page_type: RightName) => ({ page_code: 'SCN_VISITS', page_type })

/**
 * On the landing page, `?flag=add` and `?flag=planadd` both give `adds: true`; without a flag it
 * is false.
 */
export const visitRoutes: ScreenRoute[] = [
  screen(
    '/visits/landing',
    'visits_landing',
    () => import('./VisitsLanding.vue'),
    visits('landing'),
    ({ query }) => ({ adds: query.flag === 'add' || query.flag === 'planadd' }),
  ),
  screen('/logvisit', 'log_visit_landing', () => import('./log/LogVisitLanding.vue'), visits('landing')),
  screen('/logvisit/add', 'engage_log_page', () => import('./log/EngageLogPage.vue'), visits('add_screen')),
  screen(
    '/logvisit/edit/:id',
    'log_visit_edit',
    () => import('./log/LogVisitEdit.vue'),
    visits('edit_screen'),
    true,
  ),
]
