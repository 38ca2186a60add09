/*
 * Measures two planning pages that show values by month: the history of a budget and the report of
 * goals. One number stands for a single row in the history, but for a goal with a target and an
 * actual in every month in the report. The runs add nothing, so each of them reads the same
 * records again.
 */
import type { Measurement } from './measurement'
import { MONTHS, year } from './year'

export const budgetHistory: Measurement = {
  title: 'The history of a budget, by its rows',
  sizes: [360, 10_800],
  aim: 3,
  // Repeats the serial numbers 1 to 36, so each gets 10 entries at the small size and 300 at the
  // large one. The total matches the months: number 5 has 5 in each and 60 in all.
  store: ({ insert }, number) =>
    insert('history_budget_entry', {
      type: 1,
      flag: 0,
      sno: (number % 36) + 1,
      particular: `Particular ${number}`,
      total: number * 12,
      ...Object.fromEntries(MONTHS.map((month) => [month, String(number)])),
    }),
  begin: (page) => async () => {
    await page.goTo('/budget')
    const click = 'tbody tr:first-child button[title="History"]'
    const shown = { answer: 'history_budget_entry', shows: '.v-dialog tbody:not([aria-hidden]) tr' }
    return { 'from answer to rows': await page.timeFromAnswer({ click, ...shown }) }
  },
}

export const businessReport: Measurement = {
  title: 'The report of goals over twelve months',
  sizes: [50, 1000],
  aim: 3,
  store({ insert }, number) {
    const goal_id = insert('buisness_plan', {
      goal: `Goal ${number}`,
      uom_id: 1,
      kpi_type_id: [1],
      department_id: 1,
      period: 'Monthly',
    })
    for (const [index, name] of MONTHS.entries()) {
      // Turns a name such as `apr` into `Apr`.
      const month = name[0]!.toUpperCase() + name.slice(1)
      const row = { goal_id, month, year, dept_id: 1, monthly: true, value: '100' }
      insert('business_targets', row)
      // The actuals rise by one a month from 80, against a target of 100.
      insert('business_actuals', { ...row, actual_value: String(80 + index) })
    }
  },
  begin: (page) => async () => ({
    'from answer to rows': await page.timeFromAnswer({
      path: '/business_report',
      answer: 'get_business_reports',
      shows: 'tbody:not([aria-hidden]) tr',
    }),
  }),
}
