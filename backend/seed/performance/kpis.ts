/*
 * Builds a library of KPIs, gives them to employees by department, and fills in targets and
 * results for two appraisal years. Measured KPIs are read from a text table and come first,
 * because the calculated ones put the ids of measured KPIs into their formulas. After that, each
 * employee gets assignments and weightages for the whole library of the department, but targets
 * only for measured KPIs. Departments, employees, months, rating levels, units and KPI types must
 * already be in the records.
 */
import { addDays, toDay } from '../../engine/dates'
import type { Records } from '../../engine/records'
import type { Row } from '../../engine/table'
import {
  closingMonths,
  monthField,
  monthsOfYear,
  yearBefore,
  yearOf,
} from '../../mechanisms/performance/appraisal-year'
import { adder } from '../rows'

/**
 * Name, unit, department ("-" for all), calculation method, achievement formula, frequency, target per
 * period, and description.
 */
const KPIS = `
  Attendance, Percentage, -, avg, Actual-Target, Monthly, 95, Days present of the days planned
  Training hours, Number, -, sum, Actual-Target, Yearly, 24, Hours spent on courses and safety talks
  Visits done, Number, Service, sum, Actual-Target, Monthly, 40, Service visits finished as planned
  Call-backs, Number, Service, sum, Target-Actual, Monthly, 5, Faults that came back within a month
  Contracts renewed, Number, Service, sum, Actual-Target, HalfYearly, 12, Service contracts that go on for another year
  Spares billed, Rupees, Service, sum, Actual-Target, Custom, 50000, Parts that were fitted and billed
  Calls closed, Number, Service, sum, Actual-Target, Daily, 4, Calls answered and closed on the day
  Orders won, Number, Sales, sum, Actual-Target, Monthly, 8, Offers that became orders
  Order value, Rupees, Sales, sum, Actual-Target, Monthly, 400000, Worth of the orders won
  Bills sent, Number, Accounts, sum, Actual-Target, Monthly, 120, Bills that left on time
  Overdue bills, Number, Accounts, weighted_avg, Target-Actual, Quarterly, 15, Bills unpaid after their last day
  Lifts assembled, Number, Production, sum, Actual-Target, Quarterly, 9, Lifts that passed their test in the plant
`
/** A KPI whose results are not entered by hand, and whose targets for this year were raised. */
const AUTOMATED = 'Visits done'

/** KPIs that are calculated from others. */
const FORMULAS = [
  {
    name: 'Call-backs per 100 visits',
    department: 'Service',
    formula: 'Kpi_{Call-backs} / Kpi_{Visits done} * 100',
    description: 'How often somebody has to come twice',
  },
  {
    name: 'Value of an order',
    department: 'Sales',
    formula: 'Kpi_{Order value} / Kpi_{Orders won}',
    description: 'Worth of an order in the mean',
  },
]

/** Adds KPIs for all employees, with the targets and results of this and last year. */
export function seedKpis(records: Records) {
  const add = adder(records)
  const entity_id = records.entity
  // Accepts a row of this entity or a shared one without an entity, whichever comes first.
  const named = (table: string, name: string) =>
    records.where(table, { name }).find((row) => row.entity_id === entity_id || row.entity_id === null)?.id
  const skills = (type_of_process: string) => records.where('skills', { type_of_process }).map(({ id }) => id)
  const departments = records.where('department', { entity_id })
  const months = monthsOfYear(records, entity_id)
  const levels = records.where('performance_rating', { entity_id })
  const thisYear = yearOf(records.now, months)
  // The position of the current month equals the number of months that are over. In a year from
  // April, July is at position 3, so April to June have results.
  const over = months.findIndex(({ monthno }) => monthno === records.now.getMonth() + 1)
  // Reports open with the current year. Its first month has results early, so that they are never empty.
  const measuredMonths = Math.max(over, 1)
  // Relies on the name of a year beginning with its calendar year in four digits. Without months,
  // the year starts in January.
  const beginOf = (year: string) =>
    `${year.slice(0, 4)}-${String(months[0]?.monthno ?? 1).padStart(2, '0')}-01`
  // Assignments and weightages start with last year, so that they also cover its targets and
  // results.
  const since = beginOf(yearBefore(thisYear))
  const raised = toDay(addDays(records.now, -90))

  // Codes go on from the number of KPIs that exist: after three, the next is KPI-4.
  let code = records.all('tbl_kpi_additions').length
  const library = new Map<string, Row>()
  // The given fields are spread last, so they can replace the defaults. The map finds a KPI by
  // name, which therefore has to be unique in both lists.
  const addKpi = (name: string, fields: Record<string, unknown>) =>
    library.set(
      name,
      records.insert('tbl_kpi_additions', {
        kpi_code: `KPI-${++code}`,
        kpi_name: name,
        target_mode: name === AUTOMATED ? 'automated' : 'manual',
        target_updation: false,
        actual_updation: false,
        ...fields,
      }),
    )

  // Each line is cut at a comma and a space into eight parts. A description must not contain that
  // pair itself, or its rest is lost.
  const measured = KPIS.trim()
    .split('\n')
    .map((line) => line.trim().split(', '))
    .map(([name = '', unit = '', department = '', calc_method, way, frequency = '', base, description]) => {
      const ids = departments
        .filter((row) => department === '-' || row.name === department)
        .map(({ id }) => id)
      addKpi(name, {
        uom_id: named('uom', unit),
        kpi_type_id: named('kpi_type', unit === 'Rupees' ? 'Financial' : 'Process'),
        dept_list: ids,
        calc_method,
        age_variance_formula: way,
        description,
        measures: description,
      })
      // Where a low result is good, the step is negative, so that better levels ask for smaller
      // values.
      return { name, ids, frequency, base: Number(base), step: way === 'Target-Actual' ? -0.1 : 0.1 }
    })
  for (const { name, department, formula, description } of FORMULAS) {
    // Names in braces are replaced by ids: if Call-backs has id 4 and Visits done id 3, the
    // formula becomes Kpi_4 / Kpi_3 * 100. A name that is not yet in the library would leave the
    // word undefined in it.
    addKpi(name, {
      description,
      uom_id: named('uom', 'Number'),
      kpi_type_id: named('kpi_type', 'Process'),
      dept_list: departments.filter((row) => row.name === department).map(({ id }) => id),
      calc_method: 'sum',
      ...(department === 'Service'
        ? { skills_id: skills('Skills'), competencies_id: skills('Competencies') }
        : {}),
      age_variance_formula: name.startsWith('Call') ? 'Target-Actual' : 'Actual-Target',
      formula: formula.replace(/\{(.+?)\}/g, (_, other: string) => String(library.get(other)?.id)),
    })
  }

  for (const employee of records.where('employee', { entity_id })) {
    const place = { department_id: employee.department_id, employee_id: employee.id }
    // The list of departments may be a single value or an array, and wrapping and flattening
    // handles both.
    const own = [...library.values()].filter(({ dept_list }) =>
      [dept_list].flat().includes(employee.department_id),
    )
    add(
      'employee_kpis',
      own.map(({ id }) => ({
        ...place,
        kpi_id: id,
        checked: true,
        effective_from: since,
        created_date: since,
      })),
    )
    // Weightages are whole numbers that add up to 100, so the first KPI takes what rounding leaves
    // over. With eight KPIs, seven get 12 and the first 16. An employee without KPIs gets no rows,
    // so the division by zero has no effect.
    const share = Math.floor(100 / own.length)
    add(
      'set_weightages',
      own.map(({ id }, index) => ({
        ...place,
        kpi_id: id,
        weightage: index ? share : 100 - share * (own.length - 1),
        effective_from: since,
      })),
    )
    for (const kpi of measured) {
      const kpi_id = library.get(kpi.name)!.id
      if (!kpi.ids.includes(Number(employee.department_id))) continue
      // Daily targets need many rows, so only one technician has them.
      if (kpi.frequency === 'Daily' && employee.name !== 'Imran') continue
      for (const year of [yearBefore(thisYear), thisYear]) setTarget(employee, kpi_id, kpi, year)
    }
  }

  function setTarget(employee: Row, kpi_id: number, kpi: (typeof measured)[number], year: string) {
    const { frequency, base, step } = kpi
    const shared = { kpi_id, emp_id: employee.id, dept_id: employee.department_id, year }
    const custom_month = frequency === 'Custom' ? ['Jun', 'Sep', 'Dec'] : []
    const isRaised = kpi.name === AUTOMATED && year === thisYear
    // The automated KPI has two headers this year: one that ends on the day of the raise, and one
    // that begins then and points back to it. It is inserted first, since the second needs its id.
    const before = isRaised
      ? records.insert('set_target', { ...shared, frequency, effective_from: since, effective_to: raised })
      : null
    const header = records.insert('set_target', {
      ...shared,
      frequency,
      custom_month,
      effective_from: isRaised ? raised : beginOf(year),
      vr_set_target_id: before?.id ?? null,
    })
    // The third level gets the base itself, and each level next to it differs by a tenth. Visits
    // with base 40 give 32, 36, 40, 44 and 48, while Call-backs with base 5 give 6, 5.5, 5, 4.5
    // and 4.
    const level = (place: number, share = 1) =>
      Math.round(base * share * (1 + (place - 2) * step) * 100) / 100
    // Results vary between 86 and about 113 percent of the base. They depend only on ids and
    // place, not on chance, so the same ids give the same results. Employee 2, KPI 3 and place 1
    // leave remainder 5, which makes 41.07 of 40.
    const result = (place: number) =>
      Math.round(base * (0.86 + ((employee.id * 7 + kpi_id * 5 + place * 3) % 9) / 30) * 100) / 100

    if (frequency === 'Daily') {
      if (year !== thisYear) return
      // Covers the forty days up to yesterday. Each day gets one target per rating level and one
      // result in whole numbers.
      for (let back = 40; back > 0; back--) {
        const day = addDays(records.now, -back)
        const when = { freq_date: toDay(day), freq_month: day.toLocaleString('en', { month: 'short' }) }
        levels.forEach(({ id }, place) =>
          records.insert('daily_target', {
            ...shared,
            ...when,
            set_target_id: header.id,
            rating_id: id,
            calculation_frequency: frequency,
            freq_value: level(place),
          }),
        )
        records.insert('daily_actual', { ...shared, ...when, actual: Math.round(result(back)) })
      }
      // Daily KPIs have no monthly rows, so the rest is skipped.
      return
    }
    const periods = closingMonths(frequency, months, custom_month)
    // Adds one row per rating level, with a column for each month that closes a period. Without a
    // share, the full base counts.
    const addLevels = (target: Row, share?: number) =>
      levels.forEach(({ id }, place) =>
        records.insert('monthly_target', {
          ...shared,
          set_target_id: target.id,
          rating_id: id,
          calculation_frequency: frequency,
          base_target_toggle: true,
          ...Object.fromEntries(periods.map(({ month }) => [monthField(month), level(place, share)])),
        }),
      )
    // Before the raise, targets were at 80 percent, so the third level asked for 32 visits instead
    // of 40.
    if (before) addLevels(before, 0.8)
    addLevels(header)
    for (const { month } of periods) {
      // The search compares objects, not values, so the periods must hold the very months of the
      // list above.
      const place = months.indexOf(month) + 1
      // A period of this year has a result only when its closing month is measured: a quarter that
      // closes in the third month needs three. Last year is complete.
      if (year === thisYear && place > measuredMonths) continue
      records.insert('monthly_actual', { ...shared, month: month.monthname, actual: result(place) })
    }
  }
}
