import type { Component } from 'vue'
import { createRouter, type RouteLocationNormalized, type RouteRecordRaw, type Router } from 'vue-router'
import { logFailure } from '@/kit/requests/log'
import { global_push_toast } from '@/kit/messages/toast'
import { historyOfPages, keepEntries } from '@/kit/dialogs/history-entries'
import { guardForms } from '@/kit/forms/leaving'
import { OWN_TASKS, redirectFor } from './guard'
import type { ScreenRoute } from './screen-route'
import { isPlatformOwner, session } from '../session/session'

/** The name of the placeholder route for all screens until their routes have been loaded. */
const NOT_LOADED = 'not_loaded'

/**
 * Creates the router. It knows the sign-in pages from the start. All other routes are loaded when the first
 * of them is opened, so that the sign-in page appears sooner.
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
    const canonical = canonicalAddress(router, to)
    if (canonical) return canonical
    const elsewhere = redirectFor(String(to.name ?? ''), to.meta, {
      token: session.text('TOKEN'),
      domain: session.text('domain'),
      screenRights: session.list('SCREEN_RIGHT_DATASET'),
    })
    if (elsewhere === OWN_TASKS) global_push_toast('warning', 'You do not have permission to open that page.')
    return elsewhere ?? true
  })

  guardForms(router)
  // Lets the click on a link finish first: the menu has to close, and compares the link with the open page.
  router.beforeResolve(() => new Promise<void>((resolve) => setTimeout(resolve)))
  keepEntries(router)

  // The files of a page cannot be loaded while offline, or after an update of the client.
  router.onError((error, to) => {
    logFailure('Change of page', error)
    offerToOpen(to.fullPath)
  })
  return router
}

const offerToOpen = (address: string) =>
  global_push_toast('error', 'The page could not be opened.', {
    name: 'Try again',
    run: () => void openAgain(address),
  })

/** How long to wait for the server before the message appears again, in milliseconds. */
const PATIENCE = 10_000

/**
 * Opens a page again, past the browser's cache: an old copy may name files that no longer exist. Stays on the
 * open page if the server cannot be reached, because the browser would replace it with an error page.
 */
async function openAgain(address: string) {
  const page = location.href
  const response = await Promise.race([
    fetch(address, { cache: 'reload' }).catch(() => undefined),
    new Promise<undefined>((resolve) => setTimeout(resolve, PATIENCE)),
  ])
  // The user may have opened another page in the meantime.
  if (location.href !== page) return
  if (response && response.status < 500) location.assign(address)
  else offerToOpen(address)
}

const signedOutPage = (name: string, component: () => Promise<Component>): RouteRecordRaw => ({
  path: `/${name}`,
  name,
  component,
  meta: { isnoadmintoshow: true, iscommontoshow: true },
})

/** Adds the routes. Screens for signed-in users appear inside the layout, all others fill the page. */
function addScreens(router: Router, screens: ScreenRoute[]) {
  if (!router.hasRoute(NOT_LOADED)) return
  const framed = screens.filter((route) => route.meta?.auth)
  router.removeRoute(NOT_LOADED)
  router.addRoute({ path: '/', component: () => import('../layout/Layout.vue'), children: framed })
  for (const route of screens) if (!route.meta?.auth) router.addRoute(route as RouteRecordRaw)
}

/**
 * Returns the address in the spelling of its route, or null if it has that already. The router ignores case
 * and a slash at the end, but requests and forms depend on the exact path.
 */
function canonicalAddress(router: Router, to: RouteLocationNormalized) {
  if (!to.name) return null
  const canonical = router.resolve({ name: to.name, params: to.params })
  if (canonical.path === to.path || comparable(canonical.path) !== comparable(to.path)) return null
  return { path: canonical.path, query: to.query, hash: to.hash, replace: true }
}

const comparable = (path: string) => path.toLowerCase().replace(/\/$/, '')
