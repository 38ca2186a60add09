/*
 * Declares the screens that add and edit skills and competencies, under one screen code. The type
 * comes from the query only for the plain add screen, where a missing or unknown value falls back
 * to skills.
 */
import { screen, type ScreenRoute } from '@/frame/routing/screen-route'

const page_code = 'SCN_SKILLS_GROUP'

export const skillsRoutes: ScreenRoute[] = [
  screen(
    '/skills/add',
    'skills_add',
    () => import('./SkillsAdd.vue'),
    { page_code, page_type: 'add_screen' },
    // "/skills/add?type=Competencies" adds competencies.
    ({ query }) => ({ data: query.type === 'Competencies' ? 'Competencies' : 'Skills' }),
  ),
  screen('/skills/edit/:id', 'skills_edit', () => import('./SkillsEdit.vue'), {
    page_code,
    page_type: 'edit_screen',
  }),
  screen('/skills_by_type/add', 'skills_add_by_type', () => import('./SkillsAddByType.vue'), {
    page_code,
    page_type: 'add_screen',
  }),
]
