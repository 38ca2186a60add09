/*
 * Measures pages about employees, their KPIs and their ratings. Where one list or chart grows,
 * `store` adds its records step by step. The ratings need a complete employee for each size
 * instead, so `begin` creates one. Most runs first go to a different page, so that the timed step
 * has to read the data again.
 */
import type { BenchPage } from './bench-page'
import type { Measurement } from './measurement'
import { numbers } from './numbers'
import { year, yearStart } from './year'

/** The id of the administrator's employee record. The employees added here report to it. */
const ADMINISTRATOR = 1

/**
 * The code tells the employees apart, so callers put a letter of their own before the number. The
 * administrator, who is signed in, is both superior and appraiser, which makes these employees the
 * reportees of the user whose pages are measured.
 */
const reportee = (code: string) => ({
  empno: code,
  refno: code,
  name: 'Reportee',
  last_name: code,
  email: `${code}@example.com`,
  department_id: 1,
  designation_id: 1,
  reporting_to: ADMINISTRATOR,
  appraiser1: ADMINISTRATOR,
})

/** Assigns a KPI to an employee. */
function assign({ insert }: BenchPage, employee_id: number, kpi_id: number) {
  // Only these three fields are returned, so that a caller can spread them into another record
  // about the same employee and KPI, as the ratings do with the weightage.
  const row = { employee_id, kpi_id, department_id: 1 }
  insert('employee_kpis', { ...row, checked: true, effective_from: yearStart })
  return row
}

/** Opens the first quarter of this year for ratings. */
const openQuarter = ({ insert }: BenchPage) =>
  insert('appraisal', {
    app_type: 'Quarterly',
    appr_period: 'Q1',
    app_cyc_flg: 'Current year',
    app_openflag: 1,
    self_start_dt: '2020-01-01',
  })

export const scorecard: Measurement = {
  title: 'A scorecard by its KPIs, half of them formulas',
  sizes: [20, 200],
  most: { 'from answer to rows': 300 },
  // Each even number adds two KPIs, one for itself and one for the odd number after it, which is
  // skipped. The numbers 0 to 19 thus give 20 KPIs.
  store(page, number) {
    if (number % 2) return
    const add = (half: string, formula: string | null) => {
      const code = `S${number}${half}`
      const names = { kpi_name: `Scored ${code}`, kpi_code: code, age_variance_formula: 'Actual-Target' }
      const id = page.insert('tbl_kpi_additions', { ...names, formula })
      assign(page, ADMINISTRATOR, id)
      return id
    }
    // If the first pair gets the ids 50 and 51, formula 51 uses 50 twice, as there is no earlier
    // formula. In the next pair, formula 53 uses 52 and 51. With 200 KPIs, the last formula
    // therefore depends on a chain of 100. Inserting another KPI between the two halves or the
    // pairs would break these references.
    const typed = add('a', null)
    // Each formula refers to the one before it. Ids are consecutive.
    add('b', `(Kpi_${typed} + Kpi_${number ? typed - 1 : typed}) / 2`)
  },
  begin: (page) => async () => {
    await page.goTo('/employee_kpi_updation')
    const shown = { answer: 'get_YTD_targets_actuals', shows: '.scores tbody td' }
    return {
      'from answer to rows': await page.timeFromAnswer({ click: 'nav a[href="/employee_scored"]', ...shown }),
    }
  },
}

export const orgChart: Measurement = {
  title: 'The org chart, by reportees',
  sizes: [20, 2000],
  aim: 3,
  store: ({ insert }, number) => insert('employee', reportee(`C${number}`)),
  begin: (page) => async () => {
    await page.goTo('/idp')
    // Waits for a third node, so that the first box alone does not count as the chart.
    const shown = { answer: 'tapi/employee?active=true', shows: '.org-chart .node:nth-of-type(3)' }
    return {
      'from answer to people': await page.timeFromAnswer({ click: 'nav a[href="/org_chart"]', ...shown }),
    }
  },
}

export const employeeKpis: Measurement = {
  title: 'The KPIs of employees',
  sizes: [100, 10_000],
  aim: 3,
  // Spreads the assignments over employees 1 to 10 and KPIs 1 to 12. The pairs repeat after 60
  // records, so beyond that only the number of assignments grows.
  store: (page, number) => assign(page, 1 + (number % 10), 1 + (number % 12)),
  begin: (page) => async () => {
    await page.goTo('/employee_kpi')
    const shown = { answer: 'checked=true', shows: 'tbody:not([aria-hidden]) tr' }
    return {
      'from answer to rows': await page.timeFromAnswer({ click: '.filter-bar [type=submit]', ...shown }),
      'from key to rows': await page.timeOf({ at: '.search input', text: 'KPI-2', changes: 'main tbody' }),
    }
  },
}

export const ratings: Measurement = {
  title: 'The ratings of a scorecard, by its KPIs',
  sizes: [15, 150],
  aim: 3,
  runs: 9,
  // The weightages add up to 100 for either size: about 6.67 for each of 15 KPIs, and 0.67 for
  // each of 150. Adding KPIs to the same employee would break that sum.
  async begin(page, size) {
    openQuarter(page)
    const employee_id = page.insert('employee', reportee(`R${size}`))
    for (const number of numbers(size)) {
      // The size is part of the code, because the KPIs of the smaller size are still stored.
      const code = `R${size}-${number}`
      const kpi = page.insert('tbl_kpi_additions', { kpi_name: `Rated ${code}`, kpi_code: code })
      page.insert('set_weightages', { ...assign(page, employee_id, kpi), weightage: 100 / size })
      page.insert('emp_appraisal_details', {
        emp_id: employee_id,
        kpi_id: kpi,
        year,
        app_type: 'Quarterly',
        app_flag: 'Q1',
        self_rating: 3,
        self_status: 1,
      })
    }
    const period = { appflag: 'Q1', apptype: 'Quarterly', year, employee_id, personType: 1 }
    await page.goTo(
      `/reportees_rating_updates/scorecard?itemObj=${encodeURIComponent(JSON.stringify(period))}`,
    )
    // Opened once before the runs, so that the time covers only the typing.
    await page.page.locator('td.opener button').first().click()
    const field = 'input[placeholder=Rating]'
    // Even runs type 400 and odd ones 4. The same rating twice in a row would leave the totals
    // unchanged, and the wait for another text would fail.
    return async (run) => ({
      'from key to totals': await page.timeOf({ at: field, text: run % 2 ? '4' : '400', changes: '.foot' }),
    })
  },
}

export const appraisals: Measurement = {
  title: 'Pending appraisals, by reportees',
  sizes: [100, 3000],
  aim: 3,
  store: ({ insert }, number) => insert('employee', reportee(`P${number}`)),
  begin(page) {
    openQuarter(page)
    const shown = { answer: 'ratingAppraisalCheck', shows: 'tbody:not([aria-hidden]) tr' }
    return async () => ({
      'from answer to rows': await page.timeFromAnswer({ path: '/appraisal', ...shown }),
    })
  },
}
