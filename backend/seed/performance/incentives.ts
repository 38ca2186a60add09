/*
 * Seeds the money side of appraisals: payroll rows, incentives tied to ratings with their pay
 * periods, incentive policies tied to one KPI, and adjustments for reports. The seeding function
 * runs from top to bottom, and later steps use the ids that earlier inserts return, so a detail or
 * policy has to be added before its periods and slabs. Months, employees, rating levels, KPIs and
 * appraisal details are read from the records and must be there before it runs. The helpers inside
 * share the same start dates, so current and former rows fit together.
 */
import { addDays, toDay } from '../../engine/dates'
import type { Records } from '../../engine/records'
import type { Row } from '../../engine/table'
import { closingMonths, monthField, monthsOfYear } from '../../mechanisms/performance/appraisal-year'
import { adder } from '../rows'

/** Annual cost of an employee by designation. All others cost `LEAST`. */
const PAY: Record<string, number> = {
  'Managing Director': 4_800_000,
  'Plant Manager': 2_400_000,
  'Service Manager': 2_100_000,
  'Sales Executive': 900_000,
  Accountant: 780_000,
  Supervisor: 720_000,
}
const LEAST = 480_000

/** Employee, KPI, type of incentive and its terms. */
const POLICIES = `
  Imran, Visits done, fixed_value, threshhold_performance 90 incentive_amount 2500
  Farah, Visits done, fixed_percentage, threshhold_performance 95 incentive_percentage 20 incentive_amount 19.00
  Gopal, Visits done, slabs_value, min_slabs 80 max_slabs 110 interval_for_slabs 10
  Manoj, Order value, slabs_percentage, min_slabs 80 max_slabs 120 interval_for_slabs 20 slabs_percentage_on max
  Neha, Orders won, fixed_value, threshhold_performance 85 incentive_amount 4000
  Neha, Order value, slabs_value, min_slabs 80 max_slabs 120 interval_for_slabs 20
`

/** Adds payrolls, and incentives for ratings and for goals. */
export function seedIncentives(records: Records) {
  const add = adder(records)
  const entity_id = records.entity
  const months = monthsOfYear(records, entity_id)
  const employees = records.where('employee', { entity_id })
  // Only the third level is used below, as the threshold, so the order of the levels matters.
  const levels = records.where('performance_rating', { entity_id })
  const since = toDay(addDays(records.now, -300))
  // Takes the first employee of that name. Every name in the policies and adjustments must exist
  // in this entity, because the code reads the id of the result without a check.
  const named = (name: string) => employees.find((employee) => employee.name === name)!

  const pay = ({ id, designation_id, email }: Row, share: number, when: object) => {
    const designation = String(records.get('designation', designation_id)?.name)
    // A supervisor with share 0.9 gets 648,000 a year and 54,000.00 a month, with an incentive of
    // 5 percent: 32,400 a year and 2,700.00 a month. Yearly amounts stay numbers, while toFixed
    // turns the monthly ones into text.
    const annual_ctc = (PAY[designation] ?? LEAST) * share
    return {
      employee_id: id,
      designation_id,
      email,
      ...when,
      annual_ctc,
      monthly_ctc: (annual_ctc / 12).toFixed(2),
      annual_salary_incentive: annual_ctc / 20,
      monthly_salary_incentive: (annual_ctc / 240).toFixed(2),
    }
  }
  add(
    'incentives',
    employees.map((employee) => pay(employee, 1, { from_date: since })),
  )
  // Some employees earned less in the year before.
  const [from_date, to_date] = [-665, -301].map((days) => toDay(addDays(records.now, days)))
  // Picks the second, sixth, tenth employee and so on. Their former row ends 301 days ago, one day
  // before the current row begins, so the two do not overlap.
  const raised = employees.filter((_, index) => index % 4 === 1)
  add(
    'incentives',
    raised.map((employee) => pay(employee, 0.9, { from_date, to_date, active: false })),
  )

  const ways = [
    { type_of_policy: 'percentage', percentage: 10, change_value: 5, base_target_toggle: true },
    { type_of_policy: 'no_of_months', no_of_months: 0.5, change_value: 2000, base_target_toggle: false },
    { type_of_policy: 'adhoc', base_amount: 5000, change_value: 1500, base_target_toggle: false },
  ]
  const rated = employees.filter(({ reporting_to }) => reporting_to)
  // The three ways take turns along the list. The returned ids are in the order of the rated
  // employees, which the loop over the first eight relies on.
  const details = add(
    'incentive_detail',
    rated.map(({ id }, index) => ({
      employee_id: id,
      effective_from: since,
      threshold_performance: levels[2]?.id,
      ...ways[index % ways.length],
    })),
  )

  /** Returns a row for each pay period, which is paid two weeks after it ends. */
  const periods = (type: 'quarterly' | 'halfyearly', owner: object, tag: string) => {
    const frequency = type === 'quarterly' ? 'Quarterly' : 'HalfYearly'
    // The sub type counts the periods, as in Q1, Q2 or H1, H2. The remainder carries December over
    // to January: month 12 gives 15-01, month 6 gives 15-07.
    return closingMonths(frequency, months, []).map(({ month }, index) => ({
      ...owner,
      type,
      sub_type: `${frequency[0]}${index + 1}`,
      effective_from: since,
      date: `15-${String((month.monthno % 12) + 1).padStart(2, '0')}`,
      month: monthField(month),
      unique_string: tag,
    }))
  }
  /** Returns the pay periods of the year before, when these employees were paid twice a year. */
  const formerPeriods = (owner: object, tag: string) =>
    periods('halfyearly', owner, `${tag}_former`).map((period) => ({
      ...period,
      effective_from: from_date,
      effective_to: to_date,
      active: false,
    }))
  for (const [index, { id }] of rated.slice(0, 8).entries()) {
    // Positions 0, 3 and 6 are paid twice a year, the others each quarter.
    const type = index % 3 ? 'quarterly' : 'halfyearly'
    const owner = { incentive_id: details[index], employee_id: id }
    add('frequency_detail', periods(type, owner, `frequency_${type}`))
    // Applies to positions 4, 5 and 7, which changed from half-yearly to quarterly pay.
    if (index > 3 && type === 'quarterly') add('frequency_detail', formerPeriods(owner, 'frequency'))
  }

  for (const line of POLICIES.trim().split('\n')) {
    const [name = '', kpi_name, type = '', terms = ''] = line.trim().split(', ')
    const words = terms.split(' ')
    // Terms are pairs of name and value, so words at even positions become keys and the word after
    // each its value. Numbers are converted, and 19.00 becomes 19. Other words such as max stay
    // text, as would a 0, because it is falsy.
    const fields = Object.fromEntries(
      words.flatMap((word, index) =>
        index % 2 ? [] : [[word, Number(words[index + 1]) || words[index + 1]]],
      ),
    ) as Record<string, unknown>
    const employee = named(name)
    const pair = { emp_id: employee.id, kpi_id: records.where('tbl_kpi_additions', { kpi_name })[0]?.id }
    const [policy] = add('non_appraisal_incentive', [
      {
        ...pair,
        ...fields,
        type,
        dept_id: employee.department_id,
        effective_from: since,
        rating_id: levels[2]?.id,
      },
    ])
    if (type.startsWith('slabs')) add('non__appraisal__slabs', slabsOf(fields, { ...pair, type }, policy!))
    // Neha's two policies get no pay periods.
    if (name !== 'Neha') {
      const owner = { ...pair, non_app_inc_id: policy }
      const tag = `Non_Appraisal_Pay_Out_${name}`
      add('non__appraisal__pay__out', periods('quarterly', owner, tag))
      // Only the slab policies of Gopal and Manoj also have periods from the year before.
      if (type.startsWith('slabs')) add('non__appraisal__pay__out', formerPeriods(owner, tag))
    }
  }

  for (const [name, adjustment] of [
    ['Imran', '1500.00'],
    ['Arjun', '-300.00'],
    ['Neha', '2000.00'],
  ] as const) {
    const { id } = named(name)
    // Each person in this list needs an appraisal, as the year and flag of the report are copied
    // from the first one found.
    const { year, app_flag } = records.where('emp_appraisal_details', { emp_id: id })[0]!
    const earned = { emp_id: id, year, appflag: app_flag, type_of_reports: 'AppraisalBased' }
    add('incentive_report', [{ ...earned, adjustment }])
  }

  /** Returns the slabs of a policy, each of which pays more than the one below. */
  function slabsOf(fields: Record<string, unknown>, shared: object, non_app_inc_id: number): Partial<Row>[] {
    const [min, max, step] = [fields.min_slabs, fields.max_slabs, fields.interval_for_slabs].map(Number) as [
      number,
      number,
      number,
    ]
    // The presence of this term, not the type of the policy, decides between a percentage and a
    // fixed amount.
    const isPercent = fields.slabs_percentage_on !== undefined
    // From 80 to 110 in steps of 10 there are three slabs: 80 to 90.99, 91 to 100.99, and 101
    // upwards, paying 1000, 2000 and 3000. The interval has to divide the range, because a
    // fraction in the length is cut off.
    return Array.from({ length: (max - min) / step }, (_, index) => {
      const to = min + step * (index + 1)
      const from_slabs = index ? to - step + 1 : min
      // The last slab has no upper end, so results above the maximum still fall into it.
      const to_slabs = to < max ? Number(`${to}.99`) : null
      const incentive_percentage = isPercent ? 500 * (index + 1) : null
      // With percentages, the amount is taken from the upper end, or from the lower end for the
      // open slab. For 80 to 120 in steps of 20, that is 500 percent of 100.99, or 504.95, and
      // then 1000 percent of 101, or 1010.
      return {
        ...shared,
        non_app_inc_id,
        from_slabs,
        to_slabs,
        incentive_percentage,
        effective_from: since,
        slabs_percentage_on: fields.slabs_percentage_on ?? 'min',
        incentive_amount: isPercent
          ? Math.round((to_slabs ?? from_slabs) * (incentive_percentage ?? 0)) / 100
          : 1000 * (index + 1),
      }
    })
  }
}
