/** What people do on a page, and how it shows that it has worked. All places are selectors. */
export interface Deed {
  /** What is clicked, or the field that is typed into. */
  at: string
  text?: string
  /** Lists that the back end searches wait for Enter. */
  enter?: boolean
  /** This is there then. */
  shows?: string
  /** This has another text then. Without either, the next frame counts. */
  changes?: string
}

/** What is read and shown, after a click or by itself. */
export interface Reading {
  click?: string
  /** Part of the address of what is read. */
  answer: string
  shows: string
}

declare global {
  /** In every measured page: waits frame by frame until something is so, and says what it has waited for in vain. */
  function until(awaited: string, isSo?: () => unknown): Promise<void>
}

/** Brings `until` into a page. */
export function addUntil(longestWait: number) {
  globalThis.until = async (awaited, isSo) => {
    const end = performance.now() + longestWait
    while (!(isSo ? isSo() : document.querySelector(awaited))) {
      if (performance.now() > end) throw new Error(`Waited in vain for ${awaited}`)
      await new Promise(requestAnimationFrame)
    }
  }
}

/** Runs in the page: from a click or a key until what follows is drawn. */
export async function timeOfDeed({ at, text, enter, shows, changes }: Deed) {
  await until(at)
  const place = document.querySelector<HTMLInputElement>(at)!
  place.focus()
  await new Promise((resolve) => requestIdleCallback(resolve))
  const before = changes && document.querySelector(changes)?.textContent
  // What follows is seen with a frame, so each time begins with one.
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

/** Runs in the page: from the end of an answer until it is drawn. */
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

/** Runs in the page: from a click until what it opens is filled, and nothing lies over it. */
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
