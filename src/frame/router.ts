import { createRouter, type RouteLocationNormalized, type Router, type RouterHistory } from 'vue-router'
import { redirectFor } from './guard'
import { isPlatformOwner, session } from './session'
import type { ScreenRoute } from './screen-route'

/** All routes: the pages of people who are not signed in, and the screens inside the frame. */
export function createClientRouter(history: RouterHistory, screens: ScreenRoute[]): Router {
  const router = createRouter({
    history,
    scrollBehavior: (_to, _from, saved) => saved ?? { top: 0 },
    routes: [
      { path: '/', redirect: () => (isPlatformOwner() ? '/admin_landing' : '/show_list') },
      {
        path: '/login',
        name: 'login',
        component: () => import('./sign-in/LoginPage.vue'),
        meta: { isnoadmintoshow: true, iscommontoshow: true },
      },
      {
        path: '/forgotpassword',
        name: 'forgotpassword',
        component: () => import('./sign-in/ForgotPassword.vue'),
        meta: { isnoadmintoshow: true, iscommontoshow: true },
      },
      {
        path: '/forgotpassword_admin',
        name: 'forgotpassword_admin',
        component: () => import('./sign-in/ForgotPassword.vue'),
        meta: { isnoadmintoshow: true, iscommontoshow: true },
      },
      { path: '/', component: () => import('./layout/Layout.vue'), children: screens },
    ],
  })

  router.beforeEach((to) => {
    const written = writtenForm(router, to)
    if (written) return written
    return (
      redirectFor(String(to.name ?? ''), to.meta, {
        token: session.text('TOKEN'),
        domain: session.text('domain'),
        screenRights: session.list('SCREEN_RIGHT_DATASET'),
      }) ?? true
    )
  })
  return router
}

/**
 * Paths are found whatever their letter case, but requests are addressed by the page's path letter by letter:
 * an address typed in another case is first brought to the form in which its route is written.
 */
function writtenForm(router: Router, to: RouteLocationNormalized) {
  if (!to.name) return null
  const written = router.resolve({ name: to.name, params: to.params })
  if (written.path === to.path || written.path.toLowerCase() !== to.path.toLowerCase()) return null
  return { path: written.path, query: to.query, hash: to.hash, replace: true }
}
