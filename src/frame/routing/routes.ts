/*
 * Maps three screens for signed-in users to pages loaded on first visit; the catch-all takes only
 * addresses that no more specific route matches.
 */
import { screen, type ScreenRoute } from './screen-route'

export const routes: ScreenRoute[] = [
  screen('/admin_landing', 'admin_landing', () => import('../home/HomePage.vue'), { iscommontoshow: true }),
  screen('/welcome', 'welcome', () => import('../home/WelcomePage.vue'), {
    isnoadmintoshow: true,
    iscommontoshow: true,
  }),
  screen('/:rest(.*)*', 'not_found', () => import('../home/NotFound.vue'), {
    isnoadmintoshow: true,
    iscommontoshow: true,
  }),
]
