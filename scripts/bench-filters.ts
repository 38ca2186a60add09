/*
 * Times three steps in the building-name filter on the `/lift` page: opening it, finding one entry
 * and choosing all. Lookup requests still reach the back end, and just the list of buildings in
 * the answer is replaced by one of the wanted size. For each size the page is loaded five times,
 * the steps are timed inside it, and the middle time of each step is appended in the order of
 * `sizes`.
 */
import type { Browser, Page } from 'playwright-core'
import { openAsAdministrator } from '../e2e/acme'
import { middle } from './bench-screens'

const RUNS = 5
const LOOKUPS = /to_get_all_mstr_custom_route/

/** Times of a column's filter menu with each number of entries: to open it, to find one of them, to choose all. */
export async function measureFilters(
  browser: Browser,
  ports: { pages: number },
  sizes: number[],
): Promise<Record<string, number[]>> {
  const page = await openAsAdministrator(await browser.newContext(), ports.pages)
  const times: Record<string, number[]> = {}
  for (const size of sizes) {
    await offerBuildings(page, size)
    const runs: Record<string, number>[] = []
    for (let run = 0; run < RUNS; run++) runs.push(await useFilter(page))
    for (const step of Object.keys(runs[0]!)) (times[step] ??= []).push(middle(runs.map((one) => one[step]!)))
  }
  await page.context().close()
  return times
}

/** Has the back end offer so many buildings. */
async function offerBuildings(page: Page, size: number) {
  // Takes away the handler of the size before, so that one handler at a time stands for this
  // address.
  await page.unroute(LOOKUPS)
  await page.route(LOOKUPS, async (route) => {
    if (route.request().method() !== 'POST') return route.continue()
    const response = await route.fetch()
    const json = (await response.json()) as { data: Record<string, unknown> }
    json.data.buildingname_dataset = Array.from({ length: size }, (_, id) => ({
      id,
      buildingname: `Tower ${id}.`,
    }))
    return route.fulfill({ response, json })
  })
}

const FIELD = '.v-menu form input'
const ALL = '.v-overlay header [role=checkbox]'

async function useFilter(page: Page) {
  // Listening starts before the navigation, because the lookup may be answered before `goto`
  // resolves.
  const offered = page.waitForResponse((one) => LOOKUPS.test(one.url()) && one.request().method() === 'POST')
  await page.goto(new URL('/lift', page.url()).href)
  await offered
  await page.getByRole('button', { name: 'Filter Building Name' }).click()
  await page.locator(FIELD).waitFor()
  // The steps run in this order on one menu, each from the state the last one left. The full stop
  // in `tower 150.` keeps `Tower 1500.` from matching, and the entry exists only with more than
  // 150 buildings.
  return {
    'to open': await page.evaluate(timeOf, [FIELD, '', '[role=option]'] as const),
    'from key to entry': await page.evaluate(timeOf, [
      FIELD,
      'tower 150.',
      '[role=option][aria-setsize="1"]',
    ] as const),
    'to choose all': await page.evaluate(timeOf, [ALL, '', `${ALL}[aria-checked=true]`] as const),
  }
}

/** Runs in the page: types a text into a field, or presses what is named, and waits for what follows. */
async function timeOf([target, text, awaited]: readonly [string, string, string]) {
  const element = document.querySelector<HTMLInputElement>(target)!
  element.focus()
  await new Promise((resolve) => requestIdleCallback(resolve))
  const start = performance.now()
  if (text) {
    element.value = text
    element.dispatchEvent(new Event('input', { bubbles: true }))
  } else {
    element.dispatchEvent(new MouseEvent('mousedown', { bubbles: true }))
    element.click()
  }
  while (!document.querySelector(awaited)) {
    if (performance.now() - start > 20_000) throw new Error(`Waited in vain for ${awaited}`)
    await new Promise(requestAnimationFrame)
  }
  // Frame callbacks run before their frame is painted, so the timer lets the measured time take in
  // that work too.
  await new Promise((resolve) => setTimeout(resolve))
  return performance.now() - start
}
