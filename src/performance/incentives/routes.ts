/*
 * Lists the screens of the incentive area, pairing a path and a route name with a component and
 * the page code and page type that go with it. The policy and report screens share one pair of
 * codes, and the payroll screens build theirs from a function. Components are imported inside
 * arrow functions, so a screen's code is requested only when its function is called.
 * IncentiveEdit.vue serves two routes, and the view route supplies readonly: true along with the
 * id from the path.
 */
import { screen, type ScreenRoute } from '@/frame/routing/screen-route'
import type { RightName } from '@/frame/session/session'

/**
 * The set_incentive route spreads this object and then names page_type again. The later key wins,
 * so that screen gets SCN_INCENTIVE_POLICY with add_screen.
 */
const policies = { page_code: 'SCN_INCENTIVE_POLICY', page_type: 'landing' } as const
const payroll = (page_type: RightName) => ({ page_code: 'SCN_PAYROLL', page_type })

export const incentiveRoutes: ScreenRoute[] = [
  screen(
    '/incentive_policy',
    'non_appraisals_incentive_policy',
    () => import('./policies/NonAppraisalsIncentivePolicy.vue'),
    policies,
  ),
  screen('/incentive_detail', 'incentive_detail', () => import('./levels/IncentiveDetail.vue'), policies),
  screen('/set_incentive', 'set_incentive', () => import('./SetIncentive.vue'), {
    ...policies,
    page_type: 'add_screen',
  }),
  screen('/payout_frequency', 'pay_out_frequency_page', () => import('./payouts/PayOutFrequencyPage.vue'), {
    page_code: 'SCN_INCENTIVE_SET_FREQUENCY',
    page_type: 'landing',
  }),
  screen('/incentive', 'payroll_landing', () => import('./payroll/PayrollLanding.vue'), payroll('landing')),
  screen('/incentive/add', 'payroll_add', () => import('./payroll/PayrollAdd.vue'), payroll('add_screen')),
  screen(
    '/incentive/edit/:id',
    'incentive_edit',
    () => import('./payroll/IncentiveEdit.vue'),
    payroll('edit_screen'),
    true,
  ),
  screen(
    '/incentive/view/:id',
    'payroll_view',
    () => import('./payroll/IncentiveEdit.vue'),
    payroll('landing'),
    ({ params }) => ({ id: params.id, readonly: true }),
  ),
  screen(
    '/incentive_report_without_payout',
    'incentive_report_without_payout',
    () => import('./reports/IncentiveReportWithOutPayOut.vue'),
    policies,
  ),
  screen(
    '/incentive_payout_report',
    'incentive_payout_report',
    () => import('./reports/NonAppraisalsIncentiveReportPayOut.vue'),
    policies,
  ),
]
