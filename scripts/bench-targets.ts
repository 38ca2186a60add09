/*
 * Measures the grid in which targets of many employees are edited, once for monthly and once for
 * daily targets. Both measurements store KPIs and their targets through the back end, tick them in
 * the list and open the grid from there. The timed functions run inside the page, so messages
 * between test and browser do not count. The list is loaded anew for each run, which removes the
 * grid of the run before.
 */
import type { Browser, Page } from 'playwright-core'
import { openAsAdministrator } from '../e2e/acme'
import { answerToShown, keyToLetter, middle, send } from './bench-screens'

const RUNS = 5
/**
 * Each target gets one monthly row per rating, worth ten times the rating: rating 3 has 30 in
 * every month.
 */
const LEVELS = [1, 2, 3, 4, 5]
const MONTHS = 'jan feb mar apr may jun jul aug sep oct nov dec'.split(' ')

const GRID = '.target-grid tbody td input'
const EDIT = '.record-table .bar .v-btn'

/** Times of the grid of monthly targets with each number of employee KPIs: from answer to rows, and from key press to steps. */
export async function measureTargets(
  browser: Browser,
  ports: { pages: number; backend: number },
  sizes: number[],
): Promise<{ rows: number[]; steps: number[] }> {
  const page = await openAsAdministrator(await browser.newContext(), ports.pages)
  const times = { rows: [] as number[], steps: [] as number[] }
  // Targets already in the back end. They stay there, so the sizes have to ascend: a smaller size
  // would add nothing and measure too many rows.
  let stored = 0
  for (const size of sizes) {
    // With sizes 50 and 200, the second call adds only the 150 from 50 onwards.
    await store(page, ports.backend, 'Monthly', stored, size)
    stored = size
    const rows: number[] = []
    const steps: number[] = []
    for (let run = 0; run < RUNS; run++) {
      await selectAll(page, 'Measured Monthly')
      rows.push(await page.evaluate(answerToShown, [EDIT, 'multiple_employee_target', GRID] as const))
      // Types into the grid that the line before has opened, so these two cannot change places.
      steps.push(await page.evaluate(keyToLetter, GRID))
    }
    times.rows.push(middle(rows))
    times.steps.push(middle(steps))
  }
  await page.context().close()
  return times
}

/** The time from "process" to the targets of every day of a year. */
export async function measureDays(
  browser: Browser,
  ports: { pages: number; backend: number },
  count: number,
): Promise<number> {
  const page = await openAsAdministrator(await browser.newContext(), ports.pages)
  await store(page, ports.backend, 'Daily', 0, count)
  const times: number[] = []
  for (let run = 0; run < RUNS; run++) {
    await selectAll(page, 'Measured Daily')
    await page.locator(EDIT).click()
    await pickDay(page, 'From Date', 'first')
    await pickDay(page, 'To Date', 'last')
    times.push(await page.getByRole('button', { name: 'process' }).evaluate(clickToRows, GRID))
  }
  await page.context().close()
  return middle(times)
}

/** Ten people have these KPIs, with a target for every month. */
async function store(page: Page, backend: number, frequency: string, from: number, to: number) {
  const post = (address: string, body: object) =>
    send(page, `http://localhost:${backend}/tapi/${address}`, body)
  const now = new Date()
  // Years begin in April, and getMonth counts from 0, so January to March belong to the year
  // before. In February 2027 this gives 2026, and the year reads 2026-27.
  const begins = now.getFullYear() - (now.getMonth() < 3 ? 1 : 0)
  const year = `${begins}-${String(begins + 1).slice(-2)}`
  // Each step adds one KPI for up to ten people. From 0 to 25 there are three KPIs, with 10, 10
  // and 5 people. The starting number is part of name and code, which keeps them distinct.
  for (let first = from; first < to; first += 10) {
    const kpi = {
      kpi_name: `Measured ${frequency} ${first}`,
      kpi_code: `${frequency}-${first}`,
      active: true,
    }
    // The KPI comes first because the assignments and targets below need its id.
    const { data } = (await post('tbl_kpi_additions', kpi)) as { data: { id: number } }
    const people = Array.from({ length: Math.min(10, to - first) }, (_, index) => index + 1)
    await post('employee_kpis_bulk', {
      employee_kpi: people.map((employee_id) => ({
        ...{ employee_id, kpi_id: data.id, entity: 1, checked: true, department_id: 1 },
        effective_from: `${begins}-04-01`,
      })),
    })
    // The answer pairs each new target's id with its employee, which the monthly rows need.
    const headers = (await post('set_target_multiple_insert', {
      set_target: people.map((emp_id) => ({
        ...{ emp_id, kpi_id: data.id, entity: 1, frequency, year, effective_from: `${begins}-04-01` },
      })),
    })) as { data: { id: number; emp_id: number }[] }
    // Daily targets get no monthly rows: their days are chosen on the page while measuring.
    if (frequency === 'Daily') continue
    await post('monthly_target_multiple_insert', {
      monthly_target: headers.data.flatMap(({ id, emp_id }) =>
        LEVELS.map((rating_id) => ({
          ...{ set_target_id: id, rating_id, emp_id, kpi_id: data.id, year, entity: 1 },
          calculation_frequency: frequency,
          ...Object.fromEntries(MONTHS.map((month) => [month, rating_id * 10])),
        })),
      ),
    })
  }
}

/** Ticks all targets of the KPIs with a name. */
async function selectAll(page: Page, name: string) {
  await page.goto(new URL('/set_target_ViewLanding', page.url()).href, { waitUntil: 'networkidle' })
  await page.locator('.filter-bar button[type=submit]').click()
  await page.locator('tbody:not([aria-hidden]) tr').first().waitFor()
  await page.locator('.search input').fill(name)
  await page.locator('thead input[type=checkbox]').check()
  await page.locator(EDIT).waitFor()
}

/** Picks the first or the last day that a calendar offers. */
async function pickDay(page: Page, label: string, which: 'first' | 'last') {
  await page.getByLabel(label).click()
  const calendar = page.locator('.v-menu.v-overlay--active')
  const turn = calendar.getByRole('button', { name: which === 'first' ? 'Previous month' : 'Next month' })
  // Ends only when the button is disabled, so the calendar must have a limit in this direction.
  while (await turn.isEnabled()) await turn.click()
  // The two values of `which` are also the names of the locator's methods that take the first or
  // last match.
  await calendar.locator('.v-date-picker-month__day button:enabled')[which]().click()
  // Otherwise the next call could find two open calendars.
  await calendar.waitFor({ state: 'detached' })
}

/** Runs in the page. */
async function clickToRows(button: HTMLElement | SVGElement, awaited: string) {
  const start = performance.now()
  ;(button as HTMLElement).click()
  // Looks once per frame and without a time limit. The awaited element must be absent before the
  // click, or the time means nothing.
  while (!document.querySelector(awaited)) await new Promise(requestAnimationFrame)
  // A timeout set in a frame's callback runs after it, which gives the browser a chance to draw
  // the rows first.
  await new Promise((resolve) => setTimeout(resolve))
  return performance.now() - start
}
