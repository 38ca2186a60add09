/*
 * Measures three screens that show something for every employee: the targets, the appraisal trend
 * and the technicians' chart. They share their sizes and the records of an employee, and differ
 * only in the page they start from and the link or button they click. Opening waits for table
 * rows, because none of them names anything else to wait for.
 */
import type { Measurement } from './measurement'
import { year } from './year'

/**
 * Two KPIs with a weightage of 50 each make up 100 for every employee.
 */
const KPIS = [1, 2]

/** Sizes and employees for screens where the back end calculates something for each employee. */
const everybody: Pick<Measurement, 'sizes' | 'aim' | 'store'> = {
  sizes: [100, 5000],
  aim: 3,
  /** Adds an employee with targets, results and ratings for this year. */
  store({ insert }, number) {
    const code = `T${number}`
    // The id links all records below to this employee. Routes alternate between 1, 2 and 3: number
    // 4 gets route 2.
    const employee_id = insert('employee', {
      empno: code,
      refno: code,
      name: `Trend ${number}`,
      email: `${code}@example.com`,
      department_id: 1,
      designation_id: 1,
      reporting_to: 1,
      appraiser1: 1,
      route_id: [1 + (number % 3)],
    })
    for (const kpi_id of KPIS) {
      const assigned = { employee_id, kpi_id, department_id: 1 }
      insert('employee_kpis', { ...assigned, checked: true })
      insert('set_weightages', { ...assigned, weightage: 50 })
      const pair = { emp_id: employee_id, kpi_id, year }
      // Comes before the monthly target, which refers to it by id.
      const set_target_id = insert('set_target', { ...pair, frequency: 'Monthly' })
      insert('monthly_target', { ...pair, set_target_id, rating_id: 3, apr: 10, may: 10, jun: 10 })
      insert('monthly_actual', { ...pair, month: 'apr', actual: 12 })
      insert('emp_appraisal_details', {
        ...pair,
        app_type: 'Quarterly',
        app_flag: 'Q1',
        self_rating: 3,
        self_status: 1,
        app1_rating: 4,
        app1_status: 1,
      })
    }
  },
}

export const targets: Measurement = {
  title: "Everybody's targets, by employees",
  ...everybody,
  // The click submits the form on the starting page itself, so the list appears without a change
  // of screen.
  begin: (page) => () => page.open({ from: '/set_target_ViewLanding', click: 'main form [type=submit]' }),
}

export const appraisalTrend: Measurement = {
  title: 'The appraisal trend, by employees',
  ...everybody,
  begin: (page) => () => page.open({ from: '/appraisal', click: 'nav a[href="/appraisal_trend"]' }),
}

export const technicians: Measurement = {
  title: "The technicians' chart, by employees",
  ...everybody,
  begin: (page) => () => page.open({ from: '/fms_tickets', click: 'nav a[href="/technical_chart"]' }),
}
