import { nextTick, onBeforeUnmount, watch } from 'vue'
import { createWebHistory, type Router, type RouterHistory } from 'vue-router'

/**
 * Whatever lies over a page has an entry of its own in the browser's history, and "back" closes it instead of leaving the
 * page. The router knows nothing of these entries: all of one page bear its position, and `over` counts what lies there.
 */
const open: { close: () => void }[] = []

let pages: RouterHistory
/** The position of the page in view. */
let page: number | undefined
/** The router is about to change the history. */
let isLeaving = false
/** Ends when the entries of what was closed are gone. */
let removal: Promise<void> | null = null
let endRemoval = () => {}

const entriesOver = (): number => history.state?.over ?? 0

/** Has the browser's back close something that lies over the page: as Escape does, unless told otherwise. */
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

/** Closes what is on top, a list of choices before the dialog below it. */
function pressEscape() {
  const focused = document.activeElement ?? document.body
  focused.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape', bubbles: true }))
}

/** Adds the entries that are missing, and goes back over those that stand for nothing any more. */
async function matchEntries() {
  await nextTick()
  if (isLeaving || removal || page === undefined || history.state?.position !== page) return
  const surplus = entriesOver() - open.length
  for (let over = entriesOver() + 1; over <= open.length; over++)
    history.pushState({ ...history.state, over }, '')
  if (surplus <= 0) return
  removal = new Promise((resolve) => (endRemoval = resolve))
  history.go(-surplus)
}

function onPopState(event: PopStateEvent) {
  const isPressed = !removal
  removal = null
  endRemoval()
  isLeaving = false
  const { state, location, createHref } = pages
  if (event.state?.position === state.position) {
    event.stopImmediatePropagation()
    // The address may have changed while something lay over the page.
    const here = { ...history.state, current: location, over: entriesOver() }
    history.replaceState(here, '', createHref(location))
    if (isPressed && entriesOver() < open.length) open.at(-1)!.close()
  }
  void matchEntries()
}

/** The history for the router: it hears only of other pages, and its steps lead from page to page. */
export function historyOfPages(): RouterHistory {
  // Whoever listens first can keep the event from the others.
  window.addEventListener('popstate', onPopState)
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

/** Has the router and the entries of what lies over its pages wait for each other. */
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
