/*
 * Measures three screens for which the back end computes over many employees. It inserts employees
 * with targets, results and ratings until a size is reached, then opens every screen in `openings`
 * and keeps the time until it is usable. The titles in `openings` become the keys of the answer,
 * and each list follows the order of `sizes`.
 */
import type { Browser } from 'playwright-core'
import type { Backend } from '../backend/backend'
import { openAsAdministrator } from '../e2e/acme'
import { measureOpening, type OpeningTimes } from './bench-screens'

const KPIS = [1, 2]
const ROWS = 'main tbody:not([aria-hidden]) tr'

/**
 * `from` is the page to start on, `click` what opens the rows and `awaited` the rows themselves.
 * The targets start and end on the same page, because there the form's button brings the rows and
 * not a link.
 */
const openings = {
  'appraisal trend': {
    ...{ from: '/appraisal', to: '/appraisal_trend' },
    ...{ click: 'nav a[href="/appraisal_trend"]', awaited: ROWS },
  },
  targets: {
    ...{ from: '/set_target_ViewLanding', to: '/set_target_ViewLanding' },
    ...{ click: 'main form [type=submit]', awaited: ROWS },
  },
  "technicians' chart": {
    ...{ from: '/fms_tickets', to: '/technical_chart' },
    ...{ click: 'nav a[href="/technical_chart"]', awaited: ROWS },
  },
}

/** Times of what the back end works out for everybody, from the click to the rows, with each number of employees. */
export async function measureEverybody(
  browser: Browser,
  ports: { pages: number },
  insert: Backend['insert'],
  sizes: number[],
): Promise<Record<string, number[]>> {
  const page = await openAsAdministrator(await browser.newContext(), ports.pages)
  const times: Record<string, OpeningTimes[]> = {}
  let stored = 0
  for (const size of sizes) {
    // Nobody is removed again, so the sizes must rise: after 100 employees, a size of 50 would
    // still be measured with 100.
    for (; stored < size; stored++) addEmployee(insert, stored)
    for (const [title, opening] of Object.entries(openings)) {
      ;(times[title] ??= []).push(await measureOpening(page, { title, ...opening }))
    }
  }
  await page.context().close()
  return Object.fromEntries(
    Object.entries(times).map(([title, all]) => [title, all.map(({ usable }) => usable)]),
  )
}

/** Somebody with targets, results and ratings of this year. */
function addEmployee(insert: Backend['insert'], number: number) {
  // The year runs from April to March, and `getMonth` counts from 0: March 2026 belongs to
  // 2025-26, April 2026 to 2026-27. The rows thus fall into the current year whenever this runs.
  const now = new Date()
  const begins = now.getFullYear() - (now.getMonth() < 3 ? 1 : 0)
  const year = `${begins}-${String(begins + 1).slice(-2)}`
  const place = { entity_id: 1, department_id: 1 }
  // The routes go round 1 to 3: number 4 gets route 2.
  const { id } = insert('employee', {
    ...{ ...place, empno: `T${number}`, name: `Trend ${number}`, email: `trend${number}@example.com` },
    ...{ designation_id: 1, reporting_to: 1, appraiser1: 1, route_id: [1 + (number % 3)] },
  })
  for (const kpi_id of KPIS) {
    // The tables name the employee differently: `employee_id` for assignments and weightages,
    // `emp_id` for targets, results and appraisals.
    const [employee, pair] = [
      { ...place, employee_id: id, kpi_id },
      { entity_id: 1, emp_id: id, kpi_id, year },
    ]
    insert('employee_kpis', { ...employee, checked: true })
    // 50 for each of the two KPIs adds up to 100; another entry in `KPIS` would need other
    // weightages.
    insert('set_weightages', { ...employee, weightage: 50 })
    // Comes before the monthly targets, which refer to its id.
    const target = insert('set_target', { ...pair, frequency: 'Monthly' })
    insert('monthly_target', { ...pair, set_target_id: target.id, rating_id: 3, apr: 10, may: 10, jun: 10 })
    insert('monthly_actual', { ...pair, month: 'apr', actual: 12 })
    insert('emp_appraisal_details', {
      ...{ ...pair, app_type: 'Quarterly', app_flag: 'Q1' },
      ...{ self_rating: 3, self_status: 1, app1_rating: 4, app1_status: 1 },
    })
  }
}
