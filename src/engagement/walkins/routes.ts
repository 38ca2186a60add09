/*
 * Maps the walk-in, report and feedback addresses to their screens, each with the page code and
 * type of its right, and loads a screen's component only when it is needed.
 */
import { screen, type ScreenRoute } from '@/frame/routing/screen-route'
import type { RightName } from '@/frame/session/session'

/**
 * The feedback screens share one page code and differ only in the page type.
 */
const feedback = (page_type: RightName) => ({ page_code: 'SCN_WLKN_FEEDBACK_RPRT', page_type })

/**
 * `/walkin/landing?flag=add` sets `adds` to true. Any other flag, or none, gives false.
 */
export const walkinRoutes: ScreenRoute[] = [
  screen(
    '/walkin/landing',
    'walkin_landing',
    () => import('./WalkinLanding.vue'),
    { page_code: 'SCN_WALKINS', page_type: 'landing' },
    ({ query }) => ({ adds: query.flag === 'add' }),
  ),
  screen('/walkin/report', 'walkin_report', () => import('./report/WalkinReport.vue'), {
    page_code: 'SCN_WLK_RPRT',
    page_type: 'landing',
  }),
  screen(
    '/walkin/feedback',
    'feedback_landing',
    () => import('./feedback/FeedbackLanding.vue'),
    feedback('landing'),
  ),
  screen(
    '/walkin/feedback/questions/:id',
    'feedback_question_page',
    () => import('./feedback/FeedbackQuestionPage.vue'),
    feedback('add_screen'),
  ),
  screen(
    '/walkin/feedback/results/:id',
    'feedback_results',
    () => import('./feedback/FeedbackResults.vue'),
    feedback('landing'),
    true,
  ),
]
