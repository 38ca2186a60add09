import { screen, type ScreenRoute } from '@/frame/screen-route'

export const checklistRoutes: ScreenRoute[] = [
  screen('/MainChecklist', 'checklist_master_landing', () => import('./landing/ChecklistMasterLanding.vue'), {
    page_code: 'SCN_CHCK_MY_CHECKLIST',
    page_type: 'landing',
  }),
]
