import { nextTick, onBeforeUnmount, watch } from 'vue'
import { createWebHistory, type Router, type RouterHistory } from 'vue-router'

/**
 * What is open on top of the page, such as dialogs. Each has its own entry in the browser's history, so that
 * "Back" closes it instead of leaving the page. The router does not know these entries: they all keep the
 * position of their page, and `over` counts them.
 */
const open: { close: () => void }[] = []

let pages: RouterHistory
/** The position of the current page in the history. */
let page: number | undefined
/** Whether the router is about to change the history. */
let isLeaving = false
/** Resolves when the entries of closed dialogs have been removed. */
let removal: Promise<void> | null = null
let endRemoval = () => {}
/** Whether the page is being reloaded. Going back over an entry would cancel that. */
let isReloading = false
/** The state of the entry that is being removed. After a reload, the page has only added its visit to this one. */
let removed: object | null = null

const entriesOver = (): number => history.state?.over ?? 0

/** Makes the browser's back button close something on top of the page, by default with Escape. */
export function closeOnBack(isOpen: () => boolean, close = pressEscape): void {
  const mine = { close }
  const end = () => {
    if (open.includes(mine)) open.splice(open.indexOf(mine), 1)
    void matchEntries()
  }
  watch(
    isOpen,
    (opens) => {
      if (!opens) return end()
      open.push(mine)
      void matchEntries()
    },
    { immediate: true },
  )
  onBeforeUnmount(end)
}

/** Closes what is on top, such as a menu before the dialog below it. */
function pressEscape() {
  const focused = document.activeElement ?? document.body
  focused.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }))
}

/** Adds missing entries, and goes back over those whose dialog has closed. */
async function matchEntries() {
  await nextTick()
  if (isLeaving || isReloading || removal || page === undefined || history.state?.position !== page) return
  const surplus = entriesOver() - open.length
  for (let over = entriesOver() + 1; over <= open.length; over++)
    history.pushState({ ...history.state, over }, '')
  if (surplus <= 0) return
  removal = new Promise((resolve) => (endRemoval = resolve))
  removed = history.state
  history.go(-surplus)
}

/** Reloads the page and leaves the entries as they are. If one is being removed, waits for that first. */
export async function reloadWithEntries() {
  isReloading = true
  if (removal) await Promise.race([removal, new Promise((resolve) => setTimeout(resolve, 1000))])
  location.reload()
}

function onPopState(event: PopStateEvent) {
  const isPressed = !removal
  removal = null
  endRemoval()
  isLeaving = false
  const { state, location, createHref } = pages
  if (event.state?.position === state.position) {
    event.stopImmediatePropagation()
    // The address may have changed while something was open on top of the page.
    const here = { ...removed, ...history.state, current: location, over: entriesOver() }
    history.replaceState(here, '', createHref(location))
    if (isPressed && entriesOver() < open.length) open.at(-1)!.close()
  }
  removed = null
  void matchEntries()
}

/**
 * Discards what a previous history has left pending. In tests, each client creates a new one. Routers that are
 * still waiting for the removal of an entry never continue, because their steps would change the new history.
 */
function forgetPrevious() {
  open.length = 0
  page = undefined
  isLeaving = false
  isReloading = false
  removal = null
  removed = null
  endRemoval = () => {}
}

/**
 * Creates the router's history. It hides the entries of dialogs: the router is only notified when the page
 * changes, and its steps count pages.
 */
export function historyOfPages(): RouterHistory {
  // Listens before the router does, to be able to keep events from it.
  window.addEventListener('popstate', onPopState)
  forgetPrevious()
  pages = createWebHistory()
  const { go } = pages
  return Object.assign(pages, {
    go(steps: number, triggerListeners?: boolean) {
      if (removal) return void removal.then(() => this.go(steps, triggerListeners))
      isLeaving = true
      go(steps < 0 ? steps - entriesOver() : steps, triggerListeners)
    },
  })
}

/** Makes the router wait for the removal of these entries, and the entries wait for the router. */
export function keepEntries(router: Router): void {
  router.beforeResolve(async () => {
    while (removal) await removal
    isLeaving = true
  })
  router.afterEach((_to, _from, failure) => {
    isLeaving = false
    if (!failure) page = history.state.position
    void matchEntries()
  })
}
