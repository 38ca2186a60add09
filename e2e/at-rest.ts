import { setTimeout as sleep } from 'node:timers/promises'
import type { Page } from 'playwright-core'

declare global {
  interface Window {
    /** Set when the page has done what the test asked for. */
    isDone?: boolean
  }
}

/**
 * Waits until a page sets `isDone`, and returns whether it did so in time. A promise in the page is not
 * reliable: the browser may discard it while only the test is waiting for it.
 */
export async function isDone(page: Page, longestWait: number): Promise<boolean> {
  const end = Date.now() + longestWait
  while (!(await page.evaluate(() => window.isDone))) {
    if (Date.now() > end) return false
    await sleep(5)
  }
  return true
}

/** Returns a function that waits until a page has nothing left to do. It returns false after a timeout. */
export function watchWork(page: Page) {
  const underWay = new Set<unknown>()
  page.on('request', (request) => underWay.add(request))
  page.on('requestfinished', (request) => underWay.delete(request))
  page.on('requestfailed', (request) => underWay.delete(request))

  return async function isAtRest(longestWait: number): Promise<boolean> {
    const end = Date.now() + longestWait
    // A page can be idle for a moment between a response and the next request, so it must be idle twice.
    for (let quiet = 0; quiet < 2;) {
      await page.evaluate(awaitIdleness)
      await isDone(page, longestWait)
      const waits = await page.evaluate(showsWaiting)
      quiet = waits || underWay.size > 0 ? 0 : quiet + 1
      if (Date.now() > end) return false
    }
    return true
  }
}

/** Runs in the page: waits until the browser has nothing left to do. */
function awaitIdleness() {
  window.isDone = false
  requestIdleCallback(() => (window.isDone = true), { timeout: 100 })
}

/** Runs in the page: returns whether it shows that something is loading. */
const showsWaiting = () =>
  [...document.querySelectorAll('[role=progressbar], [aria-busy=true]')].some(
    (element) => element.checkVisibility() && element.clientHeight > 0,
  )
