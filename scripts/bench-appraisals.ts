/*
 * Measures two screens of the appraisals: the scorecard, where a changed rating must update the
 * totals, and the list of pending appraisals. Both sign in as the administrator, store their rows
 * through `storing`, repeat the measurement for each size and answer one middle time per size, in
 * the order of `sizes`. The employees come from `people`, which makes the administrator their
 * manager and appraiser, so that they belong to the signed-in user.
 */
import type { Browser, Page } from 'playwright-core'
import { openAsAdministrator } from '../e2e/acme'
import { answerToShown, middle, send } from './bench-screens'

const RUNS = 9
const PERIOD = { appflag: 'Q1', apptype: 'Quarterly', year: '2020-21' }

/** Times from a key press in a rating to the new totals, with each number of KPIs. */
export async function measureRatings(
  browser: Browser,
  ports: { pages: number; backend: number },
  sizes: number[],
): Promise<number[]> {
  const page = await openAsAdministrator(await browser.newContext(), ports.pages)
  const store = storing(page, ports.backend)
  // Stored once for the largest size; each smaller size takes the first so many of these ids.
  const kpis = await store('tbl_kpi_additions', {
    tbl_kpi_additions: numbers(Math.max(...sizes)).map((number) => ({
      ...{ kpi_name: `Rated ${number}`, kpi_code: `R-${number}`, entity: 1 },
    })),
  })
  const times: number[] = []
  for (const size of sizes) {
    // A new employee for each size, so that the KPIs assigned for earlier sizes are not on this
    // scorecard.
    const [employee_id] = await store('add_employee', { employee: people(1, `R${size}`) })
    const assigned = kpis
      .slice(0, size)
      .map((kpi_id) => ({ employee_id, kpi_id, department_id: 1, entity: 1 }))
    await store('employee_kpis', { employee_kpis: assigned.map((row) => ({ ...row, checked: true })) })
    // The weightages share out 100 evenly: with 4 KPIs each gets 25.
    await store('set_weightages', {
      set_weightages: assigned.map((row) => ({ ...row, weightage: 100 / size })),
    })
    const address = new URL('/reportees_rating_updates/scorecard', page.url())
    address.searchParams.set('itemObj', JSON.stringify({ ...PERIOD, employee_id, personType: 1 }))
    // A new tab of the same context shares the cookies and local storage of the signed-in page,
    // and can be closed after each size.
    const card = await page.context().newPage()
    await card.goto(address.href, { waitUntil: 'networkidle' })
    // The rating field is waited for after this click, because `keyToTotal` takes it for granted
    // and would fail on null.
    await card.locator('td.opener button').first().click()
    await card.getByPlaceholder('Rating', { exact: true }).waitFor()
    const runs: number[] = []
    for (let run = 0; run < RUNS; run++) runs.push(await card.evaluate(keyToTotal))
    times.push(middle(runs))
    await card.close()
  }
  await page.context().close()
  return times
}

/** Times of the pending appraisals from their answer to their rows, with each number of reportees. */
export async function measureReportees(
  browser: Browser,
  ports: { pages: number; backend: number },
  sizes: number[],
): Promise<number[]> {
  const page = await openAsAdministrator(await browser.newContext(), ports.pages)
  const store = storing(page, ports.backend)
  const cycle = { app_type: 'Quarterly', appr_period: 'Q1', app_cyc_flg: 'Current year', app_openflag: 1 }
  await store('appraisal', { appraisal: [{ ...cycle, self_start_dt: '2020-01-01', entity: 1 }] })
  const times: number[] = []
  let stored = 0
  for (const size of sizes) {
    // Adds just the difference: sizes 10 and 100 store 10 and then 90 employees. The sizes must
    // rise, since a smaller one removes nobody and its time would belong to the larger number. The
    // size in the code keeps the employee numbers of the batches apart.
    await store('add_employee', { employee: people(size - stored, `P${size}-`) })
    stored = size
    const runs: number[] = []
    for (let run = 0; run < RUNS; run++) {
      await page.goto(new URL('/appraisal', page.url()).href, { waitUntil: 'commit' })
      const list = [null, 'ratingAppraisalCheck', 'tbody:not([aria-hidden]) tr'] as const
      runs.push(await page.evaluate(answerToShown, list))
    }
    times.push(middle(runs))
  }
  await page.context().close()
  return times
}

const numbers = (count: number) => Array.from({ length: count }, (_, index) => index)

/** Reportees of the administrator. */
const people = (count: number, code: string) =>
  numbers(count).map((number) => ({
    ...{ empno: `${code}${number}`, name: `Rated ${number}`, email: `${code}${number}@example.com` },
    ...{ department_id: 1, designation_id: 1, reporting_to: 1, appraiser1: 1, entity_id: 1 },
  }))

/** Stores many rows at once and answers their ids. */
const storing = (page: Page, backend: number) => async (table: string, rows: object) => {
  // The path carries the table's name, but the key that holds the rows differs for some tables, as
  // in `add_employee` with `employee`. Callers therefore pass the whole body.
  const address = `http://localhost:${backend}/tapi/${table}_multiple_insert`
  const { data } = (await send(page, address, rows)) as { data: { id: number }[] }
  return data.map(({ id }) => id)
}

/** Runs in the page: from a key press in the open rating to the new sum of all. */
async function keyToTotal() {
  // Playwright sends the source of this function to the page, so it can use nothing from this
  // module.
  const totals = document.querySelector('.foot')!
  const field = document.querySelector<HTMLInputElement>('input[placeholder=Rating]')!
  // Waits until the page is idle, so that work left from opening or from the run before is not
  // counted.
  await new Promise((resolve) => requestIdleCallback(resolve))
  const before = totals.textContent
  const start = performance.now()
  // Alternates between 4 and 400 so that each run changes the value. With the same value again the
  // totals would keep their text and the loop below would not end.
  field.value = field.value === '4' ? '400' : '4'
  field.dispatchEvent(new Event('input', { bubbles: true }))
  while (totals.textContent === before) await new Promise(requestAnimationFrame)
  // The text is seen to change in an animation frame, before that frame is painted. A timeout lets
  // the browser go on to draw it before the clock is read.
  await new Promise((resolve) => setTimeout(resolve))
  return performance.now() - start
}
