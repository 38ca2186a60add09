/*
 * Times the pay-out report with many amounts: opening it, changing an adjustment until the sums
 * follow, and searching. A small local server stands between page and back end: it fetches the
 * real report and repeats its rows until there are enough. The page's report requests are rerouted
 * to that server, which reads the current size from a variable it shares with the measuring loop.
 * Every run loads the page anew.
 */
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import type { Browser } from 'playwright-core'
import { openAsAdministrator } from '../e2e/acme'
import { answerToShown, filter, middle } from './bench-screens'

const RUNS = 5
const REPORT = 'get_non_appraisals_incentive_report_INPayOUT'

/** Times of the pay-out report with each number of amounts: from answer to rows, and from key press to what follows. */
export async function measurePayOuts(
  browser: Browser,
  ports: { pages: number; backend: number },
  sizes: number[],
): Promise<{ rows: number[]; found: number[]; totals: number[] }> {
  const page = await openAsAdministrator(await browser.newContext(), ports.pages)
  let size = 0
  // Nobody earns that many amounts in the samples: those that there are come again and again.
  const answers = createServer((request, response) => {
    void (async () => {
      const headers = { Authorization: request.headers.authorization ?? '' }
      const answer = await fetch(`http://localhost:${ports.backend}${request.url}`, { headers })
      const { data } = (await answer.json()) as { data: object[] }
      // With three real rows and a size of 7, index 5 repeats row 2 and index 6 row 0, under the
      // names `Payee 5` and `Payee 6`. At least one real row is needed, or the results hold
      // nothing but names.
      const rows = Array.from({ length: size }, (_, index) => ({
        ...data[index % data.length],
        emp_full_name: `Payee ${index}`,
      }))
      response.setHeader('Access-Control-Allow-Origin', '*').setHeader('Timing-Allow-Origin', '*')
      response.end(JSON.stringify({ data: rows }))
    })()
  }).listen()
  // `listen()` without a port takes any free one, so the number has to be read back.
  const { port } = answers.address() as AddressInfo
  await page.route(`**/${REPORT}*`, (route) => {
    const { pathname, search } = new URL(route.request().url())
    return route.continue({ url: `http://localhost:${port}${pathname}${search}` })
  })

  const times = { rows: [] as number[], found: [] as number[], totals: [] as number[] }
  // Assigns the outer `size` instead of declaring a new one; the server would otherwise go on
  // answering with 0 rows.
  for (size of sizes) {
    const [rows, found, totals] = [[], [], []] as number[][] as [number[], number[], number[]]
    for (let run = 0; run < RUNS; run++) {
      await page.goto(new URL('/incentive_policy', page.url()).href, { waitUntil: 'networkidle' })
      const opening = ['nav a[href="/incentive_payout_report"]', REPORT, 'tbody [aria-label^="Adjustment"]']
      rows.push(await page.evaluate(answerToShown, opening as unknown as readonly [string, string, string]))
      await page.waitForLoadState('networkidle')
      // Comes before the search, which may take the first adjustment out of the rows. The typed
      // values 1 to 5 are never 0, which could leave the sums as they are.
      totals.push(await page.evaluate(keyToTotals, String(run + 1)))
      found.push(await page.evaluate(filter, 'Payee 7'))
      // What has been typed would be asked for.
      await page.evaluate(() => (window.onbeforeunload = null))
    }
    times.rows.push(middle(rows))
    times.found.push(middle(found))
    times.totals.push(middle(totals))
  }
  await page.context().close()
  // A server that still listens would keep the process from ending.
  answers.close()
  return times
}

/** Runs in the page: from a key in an adjustment until the sums have followed. */
async function keyToTotals(text: string) {
  const sums = document.querySelector('tfoot')!
  const field = document.querySelector<HTMLInputElement>('tbody [aria-label^="Adjustment"]')!
  await new Promise((resolve) => requestIdleCallback(resolve))
  const before = sums.textContent
  const start = performance.now()
  field.value = text
  field.dispatchEvent(new Event('input', { bubbles: true }))
  while (sums.textContent === before) await new Promise(requestAnimationFrame)
  return performance.now() - start
}
