import { setTimeout as sleep } from 'node:timers/promises'
import type { Page } from 'playwright-core'

declare global {
  interface Window {
    /** What the page was asked to do is done. */
    isDone?: boolean
  }
}

/**
 * Waits for what a page has been told to do, until it sets `isDone`. A promise would not do: the browser may clear it away
 * while only the test waits for it.
 */
export async function isDone(page: Page, longestWait: number): Promise<boolean> {
  const end = Date.now() + longestWait
  while (!(await page.evaluate(() => window.isDone))) {
    if (Date.now() > end) return false
    await sleep(5)
  }
  return true
}

/** Answers how to wait until a page has nothing under way any more; it tells when that takes too long. */
export function watchWork(page: Page) {
  const underWay = new Set<unknown>()
  page.on('request', (request) => underWay.add(request))
  page.on('requestfinished', (request) => underWay.delete(request))
  page.on('requestfailed', (request) => underWay.delete(request))

  return async function isAtRest(longestWait: number): Promise<boolean> {
    const end = Date.now() + longestWait
    // One quiet moment may lie between an answer and the question that follows from it.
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

/** Runs in the page: whether it tells the user to wait. */
const showsWaiting = () =>
  [...document.querySelectorAll('[role=progressbar], [aria-busy=true]')].some(
    (element) => element.checkVisibility() && element.clientHeight > 0,
  )
