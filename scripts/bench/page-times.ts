/** What a user does on a page, and where the result appears. Elements are given as CSS selectors. */
export interface UserAction {
  /** The element to click, or the field to type into. */
  at: string
  text?: string
  /** Whether to press Enter, which starts a search on the server. */
  enter?: boolean
  /** An element that appears as the result. */
  shows?: string
  /** An element whose text changes as the result. Without `shows` and `changes`, the next frame counts. */
  changes?: string
}

/** Data that a page loads and shows, after a click or by itself. */
export interface Reading {
  click?: string
  /** Part of the address that the data comes from. */
  answer: string
  shows: string
}

declare global {
  /** Runs in the page: waits for an element or condition. After a timeout, throws an error that names it. */
  function until(awaited: string, isSo?: () => unknown): Promise<void>
}

/** Adds `until` to a page. */
export function addUntil(longestWait: number) {
  globalThis.until = async (awaited, isSo) => {
    const end = performance.now() + longestWait
    while (!(isSo ? isSo() : document.querySelector(awaited))) {
      if (performance.now() > end) throw new Error(`Waited in vain for ${awaited}`)
      await new Promise(requestAnimationFrame)
    }
  }
}

/** Runs in the page: returns the time from a click or a key until the result is drawn. */
export async function timeOfAction({ at, text, enter, shows, changes }: UserAction) {
  await until(at)
  const place = document.querySelector<HTMLInputElement>(at)!
  place.focus()
  await new Promise((resolve) => requestIdleCallback(resolve))
  const before = changes && document.querySelector(changes)?.textContent
  // Results appear in the next frame, so the measurement starts with a frame, too.
  await new Promise(requestAnimationFrame)
  const start = performance.now()
  if (text === undefined) {
    place.dispatchEvent(new MouseEvent('mousedown', { bubbles: true }))
    place.click()
  } else {
    place.value = text
    place.dispatchEvent(new Event('input', { bubbles: true }))
  }
  if (enter) place.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }))
  if (shows) await until(shows)
  if (changes) {
    await until(`another text in ${changes}`, () => document.querySelector(changes)?.textContent !== before)
  }
  if (!shows && !changes) await new Promise(requestAnimationFrame)
  await new Promise((resolve) => setTimeout(resolve))
  return performance.now() - start
}

/** Runs in the page: returns the time from the end of a response until it is drawn. */
export async function timeFromAnswer({ click, answer, shows }: Reading) {
  if (click) {
    await until(click)
    performance.clearResourceTimings()
    document.querySelector<HTMLElement>(click)!.click()
  }
  await until(shows)
  await new Promise((resolve) => setTimeout(resolve))
  const shown = performance.now()
  const answers = performance.getEntriesByType('resource') as PerformanceResourceTiming[]
  const last = answers.findLast(({ name }) => name.includes(answer))
  if (!last) throw new Error(`Nothing has been read from ${answer}`)
  return shown - last.responseEnd
}

/** Runs in the page: returns the time from a click until its result has content and nothing covers it. */
export async function timeToUse({ click, shows }: { click: string; shows: string }) {
  await until(click)
  const place = document.querySelector<HTMLElement>(click)!
  const { pathname } = place instanceof HTMLAnchorElement ? place : location
  const start = performance.now()
  place.click()
  await until(`${shows} on ${pathname}`, () => {
    const element = location.pathname === pathname && document.querySelector<HTMLElement>(shows)
    if (!element || !(element instanceof HTMLInputElement ? element.value : element.innerText)) return false
    const { left, top } = element.getBoundingClientRect()
    return element.contains(document.elementFromPoint(left + 4, top + 4))
  })
  return performance.now() - start
}
