import type { Browser, Page } from 'playwright-core'
import { openAsAdministrator } from '../e2e/acme'
import { watchWork } from '../e2e/at-rest'

/** A line of 20 Mbit/s, as people have it at home. */
const LINE = { offline: false, latency: 20, downloadThroughput: 20e6 / 8, uploadThroughput: 20e6 / 8 }

const LONGEST_WAIT = 120_000
const RUNS = 3

/** What people click on to open a screen, and what they wait for there, as selectors. */
export interface Opening {
  title: string
  /** The page on which they click, and how the path of the screen begins. */
  from: string
  to: string
  click: string
  awaited: string
  /** What narrows the rows on every key, or with Enter. */
  search?: string
}

interface Records {
  /** Address that stores many at once, and the member of the body that holds them. */
  store: string
  wrapper: string
  record(number: number): object
}

export interface OpeningTimes {
  usable: number
  bytes: number
  filtered: number | undefined
}

/** Times of every opening with each number of records. */
export async function measureOpenings(
  browser: Browser,
  ports: { pages: number; backend: number },
  openings: Opening[],
  { store, wrapper, record }: Records,
  sizes: number[],
): Promise<OpeningTimes[][]> {
  const page = await openAsAdministrator(await browser.newContext(), ports.pages)
  const times: OpeningTimes[][] = openings.map(() => [])
  let stored = 0
  for (const size of sizes) {
    const missing = Array.from({ length: size - stored }, (_, index) => record(stored + index))
    await send(page, `http://localhost:${ports.backend}/tapi/${store}`, { [wrapper]: missing })
    stored = size
    for (const [index, opening] of openings.entries()) times[index]!.push(await measureOpening(page, opening))
  }
  await page.context().close()
  return times
}

export const send = (page: Page, address: string, body: object) =>
  page.evaluate(
    async ([to, text]) => {
      const headers = { 'Content-Type': 'application/json', Authorization: `Bearer ${localStorage.TOKEN}` }
      const answer = await fetch(to!, { method: 'POST', headers, body: text })
      if (!answer.ok) throw new Error(`${to} answered ${answer.status}`)
      return (await answer.json()) as unknown
    },
    [address, JSON.stringify(body)],
  )

/** The middle of several openings; the code of the screen has been loaded before. */
export async function measureOpening(
  signedIn: Page,
  { from, to, click, awaited, search }: Opening,
): Promise<OpeningTimes> {
  const page = await signedIn.context().newPage()
  const isAtRest = watchWork(page)
  const line = await page.context().newCDPSession(page)
  let bytes = 0
  line.on('Network.loadingFinished', ({ encodedDataLength }) => (bytes += encodedDataLength))
  await line.send('Network.enable')

  const runs: OpeningTimes[] = []
  for (let run = 0; run <= RUNS; run++) {
    await page.goto(new URL(from, signedIn.url()).href)
    await page.locator(click).first().waitFor()
    await isAtRest(LONGEST_WAIT)
    await line.send('Network.emulateNetworkConditions', LINE)
    bytes = 0
    const usable = await page.evaluate(openByClick, [click, to, awaited] as const)
    await isAtRest(LONGEST_WAIT)
    await line.send('Network.emulateNetworkConditions', { ...LINE, latency: 0, downloadThroughput: -1 })
    const filtered = search === undefined ? undefined : await page.evaluate(filter, search)
    if (run > 0) runs.push({ usable, bytes, filtered })
  }
  await page.close()
  return {
    usable: middle(runs.map((run) => run.usable)),
    bytes: middle(runs.map((run) => run.bytes)),
    filtered: search === undefined ? undefined : middle(runs.map((run) => run.filtered!)),
  }
}

/** Runs in the page: from the click until what is awaited is filled, and nothing lies over it. */
async function openByClick([click, to, awaited]: readonly [string, string, string]) {
  const start = performance.now()
  document.querySelector<HTMLElement>(click)!.click()
  for (;;) {
    await new Promise(requestAnimationFrame)
    if (!location.pathname.startsWith(to)) continue
    const element = document.querySelector<HTMLElement>(awaited)
    if (!element || !(element instanceof HTMLInputElement ? element.value : element.innerText)) continue
    const { left, top } = element.getBoundingClientRect()
    if (element.contains(document.elementFromPoint(left + 4, top + 4))) return performance.now() - start
  }
}

/** Runs in the page: from a key in the search field until other rows are there. */
export async function filter(text: string) {
  const field = document.querySelector<HTMLInputElement>('.search input')!
  field.focus()
  await new Promise((resolve) => requestIdleCallback(resolve))
  const before = document.querySelector('tbody')!.textContent
  const start = performance.now()
  field.value = text
  field.dispatchEvent(new Event('input', { bubbles: true }))
  // Lists that the back end pages are searched only now.
  field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }))
  while (document.querySelector('tbody')!.textContent === before) await new Promise(requestAnimationFrame)
  return performance.now() - start
}

export const middle = (numbers: number[]) => numbers.sort((a, b) => a - b)[Math.floor(numbers.length / 2)]!

/** Runs in the page: presses a button or link, if any, and takes the time from the answer to what it is shown in. */
export async function answerToShown([click, answer, awaited]: readonly [string | null, string, string]) {
  if (click) {
    performance.clearResourceTimings()
    document.querySelector<HTMLElement>(click)!.click()
  }
  while (!document.querySelector(awaited)) await new Promise(requestAnimationFrame)
  await new Promise((resolve) => setTimeout(resolve))
  const shown = performance.now()
  const answers = performance.getEntriesByType('resource') as PerformanceResourceTiming[]
  return shown - answers.findLast(({ name }) => name.includes(answer))!.responseEnd
}

/** Runs in the page: from a key press in a field to its letter. */
export async function keyToLetter(selector: string) {
  const field = document.querySelector<HTMLInputElement>(selector)!
  await new Promise(requestAnimationFrame)
  const start = performance.now()
  field.value += 'a'
  field.dispatchEvent(new Event('input', { bubbles: true }))
  await new Promise(requestAnimationFrame)
  await new Promise((resolve) => setTimeout(resolve))
  return performance.now() - start
}
