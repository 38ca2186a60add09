import type { Browser } from 'playwright-core'
import { openAsAdministrator } from '../e2e/acme'
import { middle, send } from './bench-screens'

const RUNS = 41
const DAY = 24 * 3600 * 1000

/** Work spread over half a year before and after today; two thirds of it are done. */
const occurrence = (number: number, users_id: string) => ({
  users_id,
  checklist_tasks_id: 1,
  frequency: 'Daily',
  occurance: 'Once',
  start_date: new Date(Date.now() + (((number * 97) % 365) - 182) * DAY).toISOString().slice(0, 10),
  start_time: '09:00:00',
  status: number % 3 ? 'completed' : 'assigned',
})

/** Times from the arrow beside the month until the next one is drawn, with each number of occurrences. */
export async function measureMonths(
  browser: Browser,
  ports: { pages: number; backend: number },
  sizes: number[],
): Promise<number[]> {
  const page = await openAsAdministrator(await browser.newContext(), ports.pages)
  const user = await page.evaluate(() => String(localStorage.USER_ID))
  const times: number[] = []
  let stored = 0
  for (const size of sizes) {
    const assigned__tasks = Array.from({ length: size - stored }, (_, index) =>
      occurrence(stored + index, user),
    )
    await send(page, `http://localhost:${ports.backend}/tapi/assigned_tasks_multiple_insert`, {
      assigned__tasks,
    })
    stored = size
    await page.goto(new URL('/show_list', page.url()).href)
    await page.getByRole('radio', { name: 'Calendar' }).click()
    await page.locator('.month .event').first().waitFor()
    const runs: number[] = []
    for (let run = 0; run < RUNS; run++) runs.push(await page.evaluate(step, run % 2 ? 'Previous' : 'Next'))
    times.push(middle(runs))
  }
  await page.context().close()
  return times
}

/** Runs in the page. */
async function step(arrow: string) {
  const start = performance.now()
  document.querySelector<HTMLElement>(`[aria-label="${arrow}"]`)!.click()
  await new Promise(requestAnimationFrame)
  await new Promise((resolve) => setTimeout(resolve))
  return performance.now() - start
}
