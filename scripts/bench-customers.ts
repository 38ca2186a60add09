import type { Browser } from 'playwright-core'
import { openAsAdministrator } from '../e2e/acme'
import { answerToShown, middle, send } from './bench-screens'

const RUNS = 9

/** Times of the customers who can get a survey, with each number of them: from answer to rows, and to tick them all. */
export async function measureCustomers(
  browser: Browser,
  ports: { pages: number; backend: number },
  sizes: number[],
): Promise<{ rows: number[]; ticks: number[] }> {
  const page = await openAsAdministrator(await browser.newContext(), ports.pages)
  const times = { rows: [] as number[], ticks: [] as number[] }
  let stored = 0
  for (const size of sizes) {
    const customer = Array.from({ length: size - stored }, (_, index) => ({
      name: `Customer ${stored + index}`,
      email: `customer${stored + index}@example.com`,
      type: 'Customer',
      entity_id: 1,
    }))
    await send(page, `http://localhost:${ports.backend}/tapi/customer_upload`, { customer })
    stored = size
    const rows: number[] = []
    const ticks: number[] = []
    for (let run = 0; run < RUNS; run++) {
      await page.goto(new URL('/customer/survey/1/Customer/Once', page.url()).href, { waitUntil: 'commit' })
      const list = [null, 'getCustomerbyType?active=true', 'tbody:not([aria-hidden]) tr'] as const
      rows.push(await page.evaluate(answerToShown, list))
      ticks.push(await page.evaluate(tickAll))
    }
    times.rows.push(middle(rows))
    times.ticks.push(middle(ticks))
  }
  await page.context().close()
  return times
}

/** Runs in the page: from the box in the head until the boxes in view are ticked. */
async function tickAll() {
  await new Promise((resolve) => requestIdleCallback(resolve))
  const start = performance.now()
  document.querySelector<HTMLInputElement>('thead input[type=checkbox]')!.click()
  while (document.querySelector('tbody input[type=checkbox]:not(:checked)'))
    await new Promise(requestAnimationFrame)
  await new Promise((resolve) => setTimeout(resolve))
  return performance.now() - start
}
