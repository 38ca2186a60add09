/*
 * Measures the grid in which the targets of many employee KPIs are edited together. `addTarget`
 * stores a KPI, its assignment and its target, and `tickAll` later finds them by the word
 * "Measured" in the KPI's name. Selecting them comes before the timed steps and is not part of the
 * results. One measurement grows by KPIs, while the other keeps 20 of them and covers the longest
 * range of days.
 */
import { ROWS, type BenchPage } from './bench-page'
import type { Measurement } from './measurement'
import { MONTHS, year, yearStart } from './year'

const LEVELS = [1, 2, 3, 4, 5]
const GRID = '.target-grid tbody td input'
const EDIT = '.record-table .bar .v-btn'

/** Gives one of ten employees another KPI with a target. */
function addTarget({ insert }: BenchPage, number: number, frequency: string) {
  const code = `${frequency}-${number}`
  const kpi_id = insert('tbl_kpi_additions', { kpi_name: `Measured ${code}`, kpi_code: code })
  // Numbers 0 to 9 go to employees 1 to 10, and number 10 starts again with employee 1.
  const pair = { kpi_id, emp_id: 1 + (number % 10), year }
  insert('employee_kpis', {
    employee_id: pair.emp_id,
    kpi_id,
    checked: true,
    department_id: 1,
    effective_from: yearStart,
  })
  // The new id is returned with the pair, so that monthly rows can refer to their target.
  return { ...pair, set_target_id: insert('set_target', { ...pair, frequency, effective_from: yearStart }) }
}

/** Selects all targets that were added. */
async function tickAll({ page, goTo, timeOf }: BenchPage) {
  // The order matters: the filter loads the rows, the search narrows them to the added ones, and
  // only then is the box in the head ticked. `timeOf` serves just to wait for the rows here, so
  // its result is dropped.
  await goTo('/set_target_ViewLanding')
  await timeOf({ at: '.filter-bar [type=submit]', shows: ROWS })
  await page.locator('.search input').fill('Measured')
  await page.locator('thead input[type=checkbox]').check()
}

export const monthlyTargets: Measurement = {
  title: 'The monthly targets of employee KPIs',
  sizes: [10, 100],
  aim: 3,
  store(page, number) {
    const target = addTarget(page, number, 'Monthly')
    // Stores one row for each rating, with 10 in every month for rating 1 and up to 50 for rating
    // 5.
    for (const rating_id of LEVELS) {
      const months = Object.fromEntries(MONTHS.map((month) => [month, rating_id * 10]))
      page.insert('monthly_target', { ...target, rating_id, calculation_frequency: 'Monthly', ...months })
    }
  },
  begin: (page) => async (run) => {
    await tickAll(page)
    return {
      'from answer to rows': await page.timeFromAnswer({
        click: EDIT,
        answer: 'multiple_employee_target',
        shows: GRID,
      }),
      'from key to levels': await page.timeOf({ at: GRID, text: String(run) }),
    }
  },
}

export const dailyTargets: Measurement = {
  title: 'The targets of 20 employee KPIs for every day of a year',
  sizes: [20],
  store: (page, number) => addTarget(page, number, 'Daily'),
  begin: (page) => async () => {
    await tickAll(page)
    await page.page.locator(EDIT).click()
    await pickDay(page, 'From Date', 'first')
    await pickDay(page, 'To Date', 'last')
    return {
      'from click to rows': await page.timeOf({ at: 'fieldset.bar .v-btn--variant-tonal', shows: GRID }),
    }
  },
}

/** Picks the first or the last day that the calendar allows. */
async function pickDay({ page }: BenchPage, label: string, which: 'first' | 'last') {
  await page.getByRole('button', { name: `Choose a date: ${label}` }).click()
  const calendar = page.locator('.v-menu.v-overlay--active')
  const turn = calendar.getByRole('button', { name: which === 'first' ? 'Previous month' : 'Next month' })
  // Turns the pages until the button is disabled. This relies on the calendar having a limit in
  // that direction, as the loop would not end without one.
  while (await turn.isEnabled()) await turn.click()
  await calendar.locator('.v-date-picker-month__day button:enabled')[which]().click()
  // Without this wait, the next call could still find the old calendar, as both match the same
  // selector.
  await calendar.waitFor({ state: 'detached' })
}
