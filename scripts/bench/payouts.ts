/*
 * Measures the pay-out report with few and many payees: how soon its rows appear, and how quickly
 * it reacts to typing. `store` hands ids from one insert to the next, so an employee must exist
 * before the incentive, and the incentive before its pay-out. Each run leaves the report and loads
 * it again, then types into the report that is now open.
 */
import type { Measurement } from './measurement'
import { year, yearStart } from './year'

const ADJUSTMENT = 'tbody [aria-label^="Adjustment"]'

export const payOuts: Measurement = {
  title: 'The pay-out report, by its amounts',
  sizes: [100, 10_000],
  aim: 3,
  runs: 3,
  /** Adds an employee who has reached a target this year and is paid for it once. */
  store({ insert }, number) {
    const code = `I${number}`
    const emp_id = insert('employee', {
      empno: code,
      refno: code,
      name: `Payee ${number}`,
      email: `${code}@example.com`,
      department_id: 1,
      designation_id: 1,
      reporting_to: 1,
    })
    // Ties all the records below to the same employee and KPI.
    const pair = { emp_id, kpi_id: 1, dept_id: 1, effective_from: yearStart }
    const terms = { type: 'fixed_value', incentive_amount: 2500, threshhold_performance: 1, rating_id: 3 }
    const non_app_inc_id = insert('non_appraisal_incentive', { ...pair, ...terms })
    const paid = { type: 'annually', sub_type: 'Y1', date: '15-04', month: 'mar' }
    insert('non__appraisal__pay__out', { ...pair, ...paid, non_app_inc_id })
    const set_target_id = insert('set_target', { ...pair, year, frequency: 'Monthly' })
    // The target of 10 for April has rating 3, which the incentive asks for, and the actual of 10
    // just reaches it.
    insert('monthly_target', { ...pair, year, set_target_id, rating_id: 3, apr: 10 })
    insert('monthly_actual', { ...pair, year, month: 'Apr', actual: 10 })
  },
  begin: (page) => async (run) => {
    await page.goTo('/incentive_policy')
    const click = 'nav a[href="/incentive_payout_report"]'
    const answer = 'get_non_appraisals_incentive_report_INPayOUT'
    // The steps run in this order, since typing needs the loaded rows. The amount starts at 1,
    // because `changes` waits for another text and a 0 might leave the sums as they were.
    return {
      'from answer to rows': await page.timeFromAnswer({ click, answer, shows: ADJUSTMENT }),
      'from key to sums': await page.timeOf({ at: ADJUSTMENT, text: String(run + 1), changes: 'tfoot' }),
      'from key to rows': await page.timeOf({ at: '.search input', text: 'Payee 7', changes: 'main tbody' }),
    }
  },
}
