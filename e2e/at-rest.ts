import type { Page } from 'playwright-core'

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
      const waits = await page.evaluate(showsWaiting)
      quiet = waits || underWay.size > 0 ? 0 : quiet + 1
      if (Date.now() > end) return false
    }
    return true
  }
}

/** Runs in the page: whether it tells the user to wait, once the browser has nothing left to do. */
function showsWaiting() {
  const idle = new Promise((resolve) => requestIdleCallback(resolve, { timeout: 100 })).then(() =>
    [...document.querySelectorAll('[role=progressbar], [aria-busy=true]')].some(
      (element) => element.checkVisibility() && element.clientHeight > 0,
    ),
  )
  // The browser may clear away an answer that only the test waits for.
  Object.assign(window, { idle })
  return idle
}
