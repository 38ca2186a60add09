/*
 * Measures the list of contracts and the page of a single large contract. Rows go straight into
 * the back end through the `insert` that the caller hands over, not through requests, so the ports
 * name just the pages. The list is filled up from size to size and needs rising sizes; the single
 * contract is built anew for each size by `storeContract`, whose id leads to its page.
 */
import type { Browser } from 'playwright-core'
import type { Backend } from '../backend/backend'
import { openAsAdministrator } from '../e2e/acme'
import { addMonths } from '../src/liftcare/schedules/days'
import { answerToShown, measureOpening, middle, type OpeningTimes } from './bench-screens'

const RUNS = 3
const YEARS = 3

type Insert = Backend['insert']
/**
 * Of the contracts stored here, CN-B99 is the first with 99 in its number, so the search has one
 * of them to find from a size of 100 on.
 */
const LIST = { click: 'nav a[href="/Contract"]', awaited: 'tbody:not([aria-hidden]) tr', search: '99' }

/** Times of the list of contracts with each number of them. */
export async function measureContracts(
  browser: Browser,
  ports: { pages: number },
  insert: Insert,
  sizes: number[],
): Promise<OpeningTimes[]> {
  const page = await openAsAdministrator(await browser.newContext(), ports.pages)
  const times: OpeningTimes[] = []
  let stored = 0
  for (const size of sizes) {
    // `stored` lives outside the loop over the sizes, so each size adds just the contracts still
    // missing and no number is given twice.
    for (; stored < size; stored++)
      insert('contract_details', {
        ...{ contract_no: `CN-B${stored}`, customer_id: 1, lift_ids: [1, 2], version: 1 },
        ...{ status: 'Contract Approved', entity_id: 1 },
      })
    times.push(await measureOpening(page, { title: 'Contracts', from: '/lift', to: '/Contract', ...LIST }))
  }
  await page.context().close()
  return times
}

/** A contract of so many lifts over three years, paid monthly. */
function storeContract(insert: Insert, size: number): number {
  // The lifts come first, then the contract that lists their ids, then its terms, because each
  // later row refers to the id of an earlier one. With 10 lifts this makes 30 yearly periods and
  // 360 payments.
  const lift_ids = Array.from({ length: size }, (_, place) =>
    Number(insert('lift', { lift_code: `B-${size}-${place}`, customer_id: 1 }).id),
  )
  const head = { customer_id: 1, lift_ids, version: 1, status: 'Contract Incomplete', entity_id: 1 }
  const id = Number(insert('contract_details', { ...head, contract_no: `CN-B-${size}` }).id)
  const owner = { contract_detail_id: id, version: 1 }
  // The total must agree with the rows below: 10 lifts over 3 years at 12,000 a year are 360,000.
  const terms = insert('contract_payment_schedule', {
    ...{ ...owner, payment_frequency: 'Monthly', year_type: 'moving', basic_value: size * YEARS * 12_000 },
  })
  const start = '2026-04-01'
  // One month of one lift, with 18% tax: 1000 + 180 = 1180. Twelve of these basic values make the
  // 12,000 of a yearly period.
  const amounts = { basic_value: 1000, tax_amount: 180, total_value: 1180 }
  for (const lift_id of lift_ids) {
    for (let year = 0; year < YEARS; year++) {
      // Years 0, 1 and 2 start 0, 12 and 24 months after `start`, and a period ends on the date on
      // which the next begins.
      const first = addMonths(start, 12 * year)
      insert('contract_amc_period', {
        ...{ ...owner, lift_id, renewal_type_id: 1, total_month: 12, basic_value: 12_000, per_month: 1000 },
        ...{ amc_start_date: first, start_date: first, end_date: addMonths(first, 12) },
      })
    }
    for (let month = 0; month < 12 * YEARS; month++)
      insert('contract_payment_details', {
        ...{ contract_payment_schedule_id: terms.id, lift_id, payment_date: addMonths(start, month) },
        ...amounts,
      })
  }
  return id
}

/** Times from the answer to the lifts of a contract with each number of them. */
export async function measureContract(
  browser: Browser,
  ports: { pages: number },
  insert: Insert,
  sizes: number[],
): Promise<number[]> {
  const page = await openAsAdministrator(await browser.newContext(), ports.pages)
  const times: number[] = []
  for (const size of sizes) {
    // The contract is stored once, while the address is built; the runs below open the same one
    // again.
    const address = new URL(`/Contract/Edit/${storeContract(insert, size)}`, page.url()).href
    const runs: number[] = []
    for (let run = 0; run < RUNS; run++) {
      await page.goto(address, { waitUntil: 'commit' })
      runs.push(
        await page.evaluate(answerToShown, [null, 'contract_details_edit', '.span-table .record'] as const),
      )
    }
    times.push(middle(runs))
  }
  await page.context().close()
  return times
}
