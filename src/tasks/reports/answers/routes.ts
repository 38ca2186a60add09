/*
 * Registers the page that shows the answers of a form, passing the itemObj query value on unparsed
 * and again as a text key.
 */
import { screen, type ScreenRoute } from '@/frame/routing/screen-route'

export const answerRoutes: ScreenRoute[] = [
  screen(
    '/dynamicFormAnswers',
    'dynamic_form_answers',
    () => import('./DynamicFormAnswers.vue'),
    { page_code: 'SCN_CHCK_REPORTS', page_type: 'landing' },
    ({ query: { itemObj } }) => ({ itemObj, key: String(itemObj) }),
  ),
]
