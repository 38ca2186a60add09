import type { Browser, Page } from 'playwright-core'
import { openAsAdministrator } from '../e2e/acme'
import { answerToShown, middle, send } from './bench-screens'

const RUNS = 9
const MONTHS = 'Apr May Jun Jul Aug Sep Oct Nov Dec Jan Feb Mar'.split(' ')

/** Times of the business report from its answer to its rows, with each number of goals over twelve months. */
export async function measureBusinessPlan(
  browser: Browser,
  ports: { pages: number; backend: number },
  sizes: number[],
): Promise<number[]> {
  const page = await openAsAdministrator(await browser.newContext(), ports.pages)
  const times: number[] = []
  // The samples count as well; the id of the next goal tells how many there are.
  let stored = await store(page, ports.backend, 1)
  for (const size of sizes) {
    stored = await store(page, ports.backend, size - stored)
    const runs: number[] = []
    for (let run = 0; run < RUNS; run++) {
      await page.goto(new URL('/business_report', page.url()).href, { waitUntil: 'commit' })
      const report = [null, 'get_business_reports', 'tbody:not([aria-hidden]) tr'] as const
      runs.push(await page.evaluate(answerToShown, report))
    }
    times.push(middle(runs))
  }
  await page.context().close()
  return times
}

/** Stores goals with targets and results of a whole year; answers the last id. */
async function store(page: Page, backend: number, count: number): Promise<number> {
  const post = (address: string, body: object) =>
    send(page, `http://localhost:${backend}/tapi/${address}`, body) as Promise<{ data: { id: number }[] }>
  const goal = { uom_id: 1, kpi_type_id: [1], department_id: 1, period: 'Monthly', entity: 1 }
  const { data } = await post('buisness_plan_multiple_insert', {
    buisness_plan: Array.from({ length: count }, (_, index) => ({ ...goal, goal: `Goal ${index}` })),
  })
  const now = new Date()
  const begins = now.getFullYear() - (now.getMonth() < 3 ? 1 : 0)
  const year = `${begins}-${String(begins + 1).slice(-2)}`
  const business_actual = data.flatMap(({ id }) =>
    MONTHS.map((month, index) => ({
      ...{ goal_id: id, month, year, dept_id: 1, monthly: true, entity: 1 },
      ...{ value: '100', actual_value: String(80 + index) },
    })),
  )
  const business_target = business_actual.map(({ actual_value: _, ...target }) => target)
  await post('business_targets_multiple_insert', { business_target })
  await post('business_actuals_multiple_insert', { business_actual })
  return data.at(-1)!.id
}
