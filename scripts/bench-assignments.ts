/*
 * Measures the table of employee KPIs in two ways on each opening: how long the rows take after
 * the answer, and how long the search takes to find some of them. The table grows from size to
 * size, so the sizes must rise.
 */
import type { Browser } from 'playwright-core'
import { openAsAdministrator } from '../e2e/acme'
import { answerToShown, filter, middle, send } from './bench-screens'

const RUNS = 5

/** Times of the table of employee KPIs, with each number of them: from answer to rows, and from key press to the rows found. */
export async function measureAssignments(
  browser: Browser,
  ports: { pages: number; backend: number },
  sizes: number[],
): Promise<{ rows: number[]; found: number[] }> {
  const page = await openAsAdministrator(await browser.newContext(), ports.pages)
  const times = { rows: [] as number[], found: [] as number[] }
  let stored = 0
  for (const size of sizes) {
    // Stores just the rows that are missing for this size. They go round 10 employees and 12 KPIs:
    // index 25 is employee 6 with KPI 2, and from index 60 on the pairs repeat.
    const employee_kpi = Array.from({ length: size - stored }, (_, index) => ({
      department_id: 1,
      employee_id: 1 + (index % 10),
      kpi_id: 1 + (index % 12),
      checked: true,
      effective_from: '2026-04-01',
      entity: 1,
    }))
    await send(page, `http://localhost:${ports.backend}/tapi/employee_kpis_bulk`, { employee_kpi })
    stored = size
    const rows: number[] = []
    const found: number[] = []
    for (let run = 0; run < RUNS; run++) {
      // Each run loads the page anew, so neither the rows nor the search text of the run before
      // remain.
      await page.goto(new URL('/employee_kpi', page.url()).href, { waitUntil: 'networkidle' })
      rows.push(await page.evaluate(answerToShown, [APPLY, 'checked=true', ROWS] as const))
      await page.waitForLoadState('networkidle')
      found.push(await page.evaluate(filter, 'KPI-2'))
    }
    times.rows.push(middle(rows))
    times.found.push(middle(found))
  }
  await page.context().close()
  return times
}

const APPLY = '.filter-bar button[type=submit]'
const ROWS = 'tbody:not([aria-hidden]) tr'
