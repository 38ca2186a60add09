import type { Browser, Page } from 'playwright-core'
import { openAsAdministrator } from '../e2e/acme'
import { answerToShown, middle, send } from './bench-screens'

const RUNS = 5

type Ports = { pages: number; backend: number }

/** Times of the org chart from the answer to its people, with each number of them under one head. */
export async function measureChart(browser: Browser, ports: Ports, sizes: number[]): Promise<number[]> {
  // Other measures fill the North Plant with people.
  const page = await openAsAdministrator(await browser.newContext(), ports.pages, 'South Plant')
  const post = poster(page, ports.backend)
  const entity_id = Number(await page.evaluate(() => localStorage.ENTITY_ID))
  const work = { department_id: 1, designation_id: 1, entity_id }
  const head = await post('employee', { employee: { ...work, empno: 'H', name: 'Head' } })
  return growing(sizes, async (from, to) => {
    const employee = Array.from({ length: to - from }, (_, index) => ({
      ...work,
      reporting_to: head.id,
      empno: `R${from + index}`,
      name: `Reportee ${from + index}`,
    }))
    await post('add_employee_multiple_insert', { employee })
    return opened(page, '/idp', '/org_chart', 'tapi/employee?active=true', '.org-chart .node:nth-of-type(3)')
  })
}

/** Times of the own scorecard from the answer to its rows, with each number of KPIs; every other one is a formula. */
export async function measureScorecard(browser: Browser, ports: Ports, sizes: number[]): Promise<number[]> {
  const page = await openAsAdministrator(await browser.newContext(), ports.pages)
  const post = poster(page, ports.backend)
  const employee_id = Number(await page.evaluate(() => localStorage.LOGGED_EMP_ID))
  return growing(sizes, async (from, to) => {
    const kpis: { id: number }[] = []
    for (let number = from; number < to; number++) {
      const [one, other] = [kpis.at(-1)?.id, kpis.at(-2)?.id]
      const formula = number % 2 && other ? `(Kpi_${one} + Kpi_${other}) / 2` : null
      const kpi = { kpi_name: `Scored ${number}`, age_variance_formula: 'Actual-Target', formula }
      kpis.push(await post('tbl_kpi_additions', { tbl_kpi_addition: kpi }))
    }
    await post('employee_kpis_bulk', {
      employee_kpi: kpis.map(({ id }) => ({
        ...{ employee_id, kpi_id: id, entity: 1, checked: true, department_id: 1 },
        effective_from: '2026-04-01',
      })),
    })
    return opened(
      page,
      '/employee_kpi_updation',
      '/employee_scored',
      'get_YTD_targets_actuals',
      '.scores tbody td',
    )
  })
}

function poster(page: Page, backend: number) {
  return async (address: string, body: object) =>
    ((await send(page, `http://localhost:${backend}/tapi/${address}`, body)) as { data: { id: number } }).data
}

/** What is measured with each size; `measure` stores what is missing first. */
async function growing(sizes: number[], measure: (from: number, to: number) => Promise<number>) {
  const times: number[] = []
  for (const [index, size] of sizes.entries()) times.push(await measure(sizes[index - 1] ?? 0, size))
  return times
}

/** The middle of several openings by the menu. */
async function opened(page: Page, from: string, to: string, answer: string, awaited: string) {
  const times: number[] = []
  for (let run = 0; run < RUNS; run++) {
    await page.goto(new URL(from, page.url()).href, { waitUntil: 'networkidle' })
    times.push(await page.evaluate(answerToShown, [`nav a[href="${to}"]`, answer, awaited] as const))
  }
  return middle(times)
}
