import type { Component } from 'vue'
import { createRouter, type RouteLocationNormalized, type RouteRecordRaw, type Router } from 'vue-router'
import { logFailure } from '@/kit/requests/log'
import { global_push_toast } from '@/kit/messages/toast'
import { historyOfPages, keepEntries } from '@/kit/dialogs/history-entries'
import { guardForms } from '@/kit/forms/leaving'
import { OWN_TASKS, redirectFor } from './guard'
import type { ScreenRoute } from './screen-route'
import { isPlatformOwner, session } from '../session/session'

/** Stands for every screen until the table of screens has been loaded. */
const NOT_LOADED = 'not_loaded'

/**
 * The pages of people who are not signed in are known from the start; the table of all other screens is loaded
 * when the first of them is opened, so that signing in does not wait for it.
 */
export function createClientRouter(loadScreens: () => Promise<ScreenRoute[]>): Router {
  const router = createRouter({
    history: historyOfPages(),
    scrollBehavior: (_to, _from, saved) => saved ?? { top: 0 },
    routes: [
      { path: '/', redirect: () => (isPlatformOwner() ? '/admin_landing' : '/show_list') },
      signedOutPage('login', () => import('../sign-in/LoginPage.vue')),
      signedOutPage('forgotpassword', () => import('../sign-in/ForgotPassword.vue')),
      signedOutPage('forgotpassword_admin', () => import('../sign-in/ForgotPassword.vue')),
      { path: '/:rest(.*)*', name: NOT_LOADED, component: {} },
    ],
  })

  router.beforeEach(async (to) => {
    if (to.name === NOT_LOADED) {
      addScreens(router, await loadScreens())
      return { path: to.path, query: to.query, hash: to.hash, replace: true }
    }
    const written = writtenForm(router, to)
    if (written) return written
    const elsewhere = redirectFor(String(to.name ?? ''), to.meta, {
      token: session.text('TOKEN'),
      domain: session.text('domain'),
      screenRights: session.list('SCREEN_RIGHT_DATASET'),
    })
    if (elsewhere === OWN_TASKS) global_push_toast('warning', 'You do not have permission to open that page.')
    return elsewhere ?? true
  })

  guardForms(router)
  keepEntries(router)

  // The browser's back closes an open dialog first. Dialogs overlook it where the page behind has taken another's place.
  router.afterEach(() => history.replaceState({ ...history.state, replaced: false }, ''))

  // Without a connection, or after an update of the client, the files of a page cannot be had.
  router.onError((error, to) => {
    logFailure('Change of page', error)
    global_push_toast('error', 'The page could not be opened.', {
      name: 'Try again',
      run: () => location.assign(to.fullPath),
    })
  })
  return router
}

const signedOutPage = (name: string, component: () => Promise<Component>): RouteRecordRaw => ({
  path: `/${name}`,
  name,
  component,
  meta: { isnoadmintoshow: true, iscommontoshow: true },
})

/** Screens of signed-in users stand inside the frame; the few that anybody may open fill the page. */
function addScreens(router: Router, screens: ScreenRoute[]) {
  if (!router.hasRoute(NOT_LOADED)) return
  const framed = screens.filter((route) => route.meta?.auth)
  router.removeRoute(NOT_LOADED)
  router.addRoute({ path: '/', component: () => import('../layout/Layout.vue'), children: framed })
  for (const route of screens) if (!route.meta?.auth) router.addRoute(route as RouteRecordRaw)
}

/**
 * Paths are found whatever their letter case, and with a slash at their end, but requests are addressed and forms know
 * their own page by the path letter by letter: an address is first brought to the form in which its route is written.
 */
function writtenForm(router: Router, to: RouteLocationNormalized) {
  if (!to.name) return null
  const written = router.resolve({ name: to.name, params: to.params })
  if (written.path === to.path || comparable(written.path) !== comparable(to.path)) return null
  return { path: written.path, query: to.query, hash: to.hash, replace: true }
}

const comparable = (path: string) => path.toLowerCase().replace(/\/$/, '')
