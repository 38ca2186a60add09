/*
 * Times a list screen as its records grow: from the arrival of the answer to the first rows, and
 * from typing in the search to other rows. A script installed before the page's own code notes
 * both moments on `window`, and `measureOnce` reads them there after each load. Missing records
 * are sent through the signed-in page, so its token is at hand. The middle of five loads is
 * reported for each size.
 */
import type { Browser, Page } from 'playwright-core'
import { openAsAdministrator } from '../e2e/acme'

/** How long a list takes to show what has arrived, and to filter it when a key is pressed. */
export interface ListTimes {
  records: number
  shown: number
  filtered: number
}

interface List {
  path: string
  /** Address that answers the records, and the one that stores many at once. */
  read: string
  store: string
  wrapper: string
  record(number: number): object
}

export async function measureList(
  browser: Browser,
  ports: { pages: number; backend: number },
  list: List,
  sizes: number[],
): Promise<ListTimes[]> {
  const page = await openAsAdministrator(browser, ports.pages)
  // Init scripts run in each new document from here on, so the moments are noted afresh on every
  // load.
  await page.addInitScript(watchAnswer(list.read))
  const times: ListTimes[] = []
  let stored = 0
  for (const records of sizes) {
    // Sizes must rise, as records are only added: going from 100 to 1000 sends 900, numbered 100
    // to 999.
    const missing = Array.from({ length: records - stored }, (_, index) => list.record(stored + index))
    await store(page, `http://localhost:${ports.backend}/tapi/${list.store}`, { [list.wrapper]: missing })
    stored = records
    const runs = []
    for (let run = 0; run < 5; run++) runs.push(await measureOnce(page, list.path))
    times.push({
      records,
      shown: middle(runs.map(({ shown }) => shown)),
      filtered: middle(runs.map(({ filtered }) => filtered)),
    })
  }
  await page.close()
  return times
}

const store = (page: Page, address: string, body: object) =>
  page.evaluate(
    async ([to, text]) => {
      const headers = { 'Content-Type': 'application/json', Authorization: `Bearer ${localStorage.TOKEN}` }
      const answer = await fetch(to!, { method: 'POST', headers, body: text })
      if (!answer.ok) throw new Error(`${to} answered ${answer.status}`)
    },
    [address, JSON.stringify(body)],
  )

/** Notes in the page when the records have arrived, and looks at every frame until rows are there. */
const watchAnswer = (read: string) => `
  const open = XMLHttpRequest.prototype.open
  XMLHttpRequest.prototype.open = function (method, address, ...rest) {
    if (address.includes(${JSON.stringify(read)})) {
      this.addEventListener('readystatechange', () => {
        if (this.readyState === 4) window.answeredAt = performance.now()
      })
    }
    return open.call(this, method, address, ...rest)
  }
  requestAnimationFrame(function look() {
    if (document.querySelectorAll('tbody:not([aria-hidden]) tr').length) window.shownAt = performance.now()
    else requestAnimationFrame(look)
  })`

async function measureOnce(page: Page, path: string) {
  await page.goto(new URL(path, page.url()).href)
  await page.waitForFunction(() => 'shownAt' in window)
  return page.evaluate(async () => {
    // `answeredAt` is set only for an XMLHttpRequest whose address contains `list.read`; with
    // several such answers, the latest one counts.
    const { answeredAt, shownAt } = window as unknown as { answeredAt: number; shownAt: number }
    const field = document.querySelector<HTMLInputElement>('.search input')!
    field.focus()
    // Gives work still going on after the first rows time to settle, so that it does not count as
    // filtering.
    await new Promise((resolve) => setTimeout(resolve, 100))
    const before = document.querySelector('tbody')!.textContent
    const start = performance.now()
    field.value = '99'
    field.dispatchEvent(new Event('input', { bubbles: true }))
    // Lists that the back end pages are searched only now.
    field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }))
    while (document.querySelector('tbody')!.textContent === before) await new Promise(requestAnimationFrame)
    return { shown: shownAt - answeredAt, filtered: performance.now() - start }
  })
}

/**
 * Sorts the given array in place, so callers pass one whose order no longer matters. Five numbers
 * give the third smallest; an even count gives the upper of the two in the middle, so 1, 2, 3, 4
 * gives 3. An empty array gives undefined, despite the type.
 */
export const middle = (numbers: number[]) => numbers.sort((a, b) => a - b)[Math.floor(numbers.length / 2)]!
