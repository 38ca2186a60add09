/*
 * Covers two costs of quotations: working out instalments after a changed value, and opening and
 * searching the list. The first needs no browser, as it calls the schedule code directly with
 * made-up lifts. The second inserts quotations into the back end up to each size and leaves the
 * timing to `measureOpening`, which works in a page of its own within the signed-in context.
 */
import type { Browser } from 'playwright-core'
import type { Backend } from '../backend/backend'
import { openAsAdministrator } from '../e2e/acme'
import type { LiftEntry } from '../src/liftcare/schedules/lift-entry'
import { eachPeriodKeepsFirstDay } from '../src/liftcare/schedules/payments'
import { blankPeriod, noFirstHike, withAnother, withPeriods } from '../src/liftcare/schedules/periods'
import { useSchedule } from '../src/liftcare/schedules/workbench/use-schedule'
import { measureOpening, middle, type OpeningTimes } from './bench-screens'

const RUNS = 15

const rules = { firstHike: noFirstHike, keepsFirstDay: eachPeriodKeepsFirstDay }

/** A lift for three years, paid monthly. */
function liftOf(lift_id: number): LiftEntry {
  const [type, names] = [
    { id: 1, renewaltype: 'Paid' },
    { lift_code: `L${lift_id}`, policy_name: 'Full' },
  ]
  const places = { building_name: '-', block: '-', lift_make: '-', route_no: '-', sales_tcv: 0 }
  const sets = { amc_dataset: [], visit_schedule: [], payment_table_dataset: [] }
  const lift = { lift_id, ...names, ...places, ...sets, total_start_date: null, total_end_date: null }
  // One paid year is the pattern; the two nested `withAnother` calls add the second and third.
  const year = { ...blankPeriod('2027-04-01'), no_of_years: 1, renewal_type_id: type, basic_value: 12_000 }
  return withPeriods(lift, withAnother(withAnother([year])), noFirstHike)
}

/** Times from a changed basic value to the new totals and instalments, with each number of lifts. */
export const measureInstalments = (sizes: number[]): number[] =>
  sizes.map((size) => {
    const lifts = Array.from({ length: size }, (_, index) => liftOf(index + 1))
    const schedule = useSchedule(rules, { lifts })
    // The terms are set once, outside the timed part, so that the runs cover only what follows a
    // changed value.
    schedule.pay({ payment_frequency: 'Monthly', tax_mstr_id: { id: 1, taxper: 18 } })
    const runs = Array.from({ length: RUNS }, (_, run) => {
      const start = performance.now()
      const [first, ...others] = schedule.lifts
      // `with` copies the array, so the old periods stay as they were. The values run from 12,000
      // to 12,014, which gives each run after the first a real change. At least one lift is
      // needed.
      const periods = first!.amc_dataset.with(0, { ...first!.amc_dataset[0]!, basic_value: 12_000 + run })
      schedule.takePeriods([withPeriods(first!, periods, noFirstHike), ...others])
      // The results are read within the timed span, so work that is put off until reading counts
      // too. The check also stops a run that has worked out nothing.
      if (!schedule.total_value_with_tax || !schedule.consolidated.length) throw new Error('Nothing is due')
      return performance.now() - start
    })
    return middle(runs)
  })

/** Times of the list of quotations with each number of them. */
export async function measureQuotations(
  browser: Browser,
  ports: { pages: number },
  insert: Backend['insert'],
  sizes: number[],
): Promise<OpeningTimes[]> {
  const page = await openAsAdministrator(await browser.newContext(), ports.pages)
  const times: OpeningTimes[] = []
  let stored = 0
  for (const size of sizes) {
    // Inserts only what is missing, so sizes must rise. Each quotation gets a payment schedule
    // that is tied to it by the id `insert` returned.
    for (; stored < size; stored++) {
      const { id } = insert('quotation_details', {
        ...{ quotation_no: `KRV/B/2026/${stored}`, customer_id: 1, lift_ids: [1, 2], version: 1 },
        ...{ status: 'Quotation Approved', entity_id: 1 },
      })
      insert('payment_schedule', { quotation_detail_id: id, total_value_with_tax: stored, version: 1 })
    }
    const list = { click: 'nav a[href="/Quotation"]', awaited: 'tbody:not([aria-hidden]) tr', search: '99' }
    times.push(await measureOpening(page, { title: 'Quotations', from: '/lift', to: '/Quotation', ...list }))
  }
  await page.context().close()
  return times
}
