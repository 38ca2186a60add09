import { screen, type ScreenRoute } from '@/frame/screen-route'

const policies = { page_code: 'SCN_INCENTIVE_POLICY', page_type: 'landing' } as const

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
]
