/*
 * Measures how long the history of a budget takes to appear, for several numbers of entries. For
 * each size it stores the entries in the back end, then loads the budget page afresh before each
 * timing, so no run starts with the rows of an earlier one.
 */
import type { Browser } from 'playwright-core'
import { openAsAdministrator } from '../e2e/acme'
import { answerToShown, middle, send } from './bench-screens'

const OPENINGS = 9
const MONTHS = 'apr may jun jul aug sep oct nov dec jan feb mar'.split(' ')

const ROWS = '.v-dialog tbody:not([aria-hidden]) tr'

/** Times from the answer to the rows of a budget's history, with each number of rows. */
export async function measureHistory(
  browser: Browser,
  ports: { pages: number; backend: number },
  sizes: number[],
): Promise<number[]> {
  const page = await openAsAdministrator(await browser.newContext(), ports.pages)
  const times: number[] = []
  for (const [index, size] of sizes.entries()) {
    // Entries of the second size have type 2. Their serial numbers start again at 1 after 36:
    // entry 36 gets 1.
    const history_budget_entry = Array.from({ length: size }, (_, number) => ({
      ...{ type: index + 1, flag: 0, sno: (number % 36) + 1, particular: `Particular ${number}` },
      ...Object.fromEntries(MONTHS.map((month) => [month, String(number)])),
      total: number * 12,
    }))
    await send(page, `http://localhost:${ports.backend}/tapi/history_budget_entry`, { history_budget_entry })

    // The second size uses the button in row 2, so the table needs at least as many rows as there
    // are sizes.
    const button = `tbody tr:nth-child(${index + 1}) button[title="History"]`
    const runs: number[] = []
    for (let run = 0; run < OPENINGS; run++) {
      await page.goto(new URL('/budget', page.url()).href, { waitUntil: 'networkidle' })
      await page.locator(button).waitFor()
      runs.push(await page.evaluate(answerToShown, [button, 'history_budget_entry', ROWS] as const))
    }
    times.push(middle(runs))
  }
  await page.context().close()
  return times
}
