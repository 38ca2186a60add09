import { screen, type ScreenRoute } from '@/frame/screen-route'

export const appraisalRoutes: ScreenRoute[] = [
  screen('/appraisal_add', 'appraisal_add', () => import('./cycle/AppraisalConfiguration.vue'), {
    page_code: 'SCN_APPRAISAL_SET_APPRAISAL_CYCLE',
    page_type: 'landing',
  }),
  screen('/appraisalperiod/add', 'add_appraisal_period', () => import('./cycle/AddAppraisalPeriod.vue'), {
    page_code: 'SCN_APPRAISAL_SET_APPRAISAL_CYCLE',
    page_type: 'add_screen',
  }),
]
