/*
 * Times how fast a receipt spreads a typed amount over a contract's open bills. Each size gets a
 * contract of its own with 40 lifts, so bills do not pile up from one size to the next. The
 * receipt page is loaded once per contract, and five amounts are then typed into the same field,
 * each timed until the text of the table changes.
 */
import type { Browser } from 'playwright-core'
import type { Backend } from '../backend/backend'
import { openAsAdministrator } from '../e2e/acme'
import { addDays } from '../src/liftcare/schedules/days'
import { middle } from './bench-screens'

const RUNS = 5
const LIFTS = 40
const FIELD = 'main input[inputmode=decimal]'

/** A contract with so many open bills over its lifts. */
function storeBills(insert: Backend['insert'], size: number): number {
  const lift_ids = Array.from({ length: LIFTS }, (_, place) =>
    Number(insert('lift', { lift_code: `R-${size}-${place}`, customer_id: 1 }).id),
  )
  const contract = { customer_id: 1, lift_ids, version: 1, status: 'Contract Approved', entity_id: 1 }
  const id = Number(insert('contract_details', { ...contract, contract_no: `CN-R-${size}` }).id)
  const owner = { contract_detail_id: id, version: 1 }
  const terms = insert('contract_payment_schedule', { ...owner, payment_frequency: 'Monthly' })
  // Each bill has one total and 40 lines, joined by the payment date. A line is 100 plus 18 tax,
  // so the total is 40 × 118 = 4720, and 100 bills bring 4000 lines.
  for (let place = 0; place < size; place++) {
    const payment_date = addDays('2024-01-01', place)
    insert('contract_consolidate_payment', { ...owner, payment_date, total_amount: LIFTS * 118 })
    for (const lift_id of lift_ids)
      insert('contract_payment_details', {
        ...{ contract_payment_schedule_id: terms.id, lift_id, payment_date },
        ...{ basic_value: 100, tax_amount: 18, total_value: 118 },
      })
  }
  return id
}

/** Times from a key press in the amount of a receipt to what it pays of the first bill, with each number of open bills. */
export async function measureReceipts(
  browser: Browser,
  ports: { pages: number },
  insert: Backend['insert'],
  sizes: number[],
): Promise<number[]> {
  const page = await openAsAdministrator(await browser.newContext(), ports.pages)
  const times: number[] = []
  for (const size of sizes) {
    await page.goto(new URL(`/receipt/add?cont_id=${storeBills(insert, size)}`, page.url()).href)
    // The field and the table are looked up without waiting, so the page must have come this far
    // first.
    await page.getByText('Total Allocation').waitFor()
    const runs: number[] = []
    for (let run = 1; run <= RUNS; run++) runs.push(await page.evaluate(keyToShare, [FIELD, run] as const))
    times.push(middle(runs))
  }
  await page.context().close()
  return times
}

/** Runs in the page. */
async function keyToShare([selector, amount]: readonly [string, number]) {
  const field = document.querySelector<HTMLInputElement>(selector)!
  // The table is held from here on, so the screen has to update this very element for the change
  // to be seen.
  const table = document.querySelector('main table')!
  await new Promise((resolve) => requestIdleCallback(resolve))
  const before = table.textContent
  const start = performance.now()
  // Runs 1 to 5 type 1001 to 1005. All stay below the 4720 of one bill, and each differs from the
  // last, since an equal amount would leave the text unchanged and the loop waiting.
  field.value = String(1000 + amount)
  field.dispatchEvent(new Event('input', { bubbles: true }))
  while (table.textContent === before) await new Promise(requestAnimationFrame)
  return performance.now() - start
}
