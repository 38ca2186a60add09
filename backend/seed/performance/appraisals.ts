/*
 * Fills in appraisals, so that reports and rating screens have something to show. `quarters` works
 * out the current quarter and the two before it, `rate` writes one row for each weighted KPI of an
 * employee, and `rateEverybody` repeats that over an entity. Weightages and KPIs must exist first,
 * since an employee without them gets no rows. The second entity has them seeded here, the first
 * must bring its own.
 */
import { type Rater, ratersOf, settle } from '../../mechanisms/performance/rated-kpis'
import { addDays, toDay } from '../../engine/dates'
import type { Records } from '../../engine/records'
import type { Row } from '../../engine/table'
import { type Month, monthsOfYear, yearBefore, yearOf } from '../../mechanisms/performance/appraisal-year'
import { adder } from '../rows'
import { seedKpis } from './kpis'
import { seedAppraisalYear } from './performance'

/** Employees of the second entity, both appraisers, the reviewer, and who has rated this quarter. */
const STAGES = `
  Anand, Asha, -, Asha, self
  Bhavna, Anand, -, Asha, self app1
  Deepak, Bhavna, Anand, Asha, self app1 app2
  Elango, Asha, Bhavna, Anand, self
  Geetha, Anand, Asha, Bhavna, self app1
  Hari, Geetha, Anand, Asha, self app1 app2 reviewer
  Jaya, Asha, Bhavna, Anand,
`

/**
 * Four remarks for each rater, where null means that the rater left none. `rate` picks by
 * remainder of 4, so a longer list would not be used in full.
 */
const REMARKS: Record<Rater, (string | null)[]> = {
  self: ['Reached in spite of two absences', 'More than planned', null, 'The second half went better'],
  app1: ['Agreed', null, 'Steady work', 'Could ask for help earlier'],
  app2: [null, 'As the team sees it too', 'Agreed', null],
  reviewer: ['Well done', null, null, 'Agreed in the talk'],
}

/**
 * Its keys are column names, because `rate` spreads it straight into the row. `app_flag` runs from
 * Q1 to Q4.
 */
interface Quarter {
  year: string
  app_flag: string
}

/**
 * Adds two rated quarters. In the second entity, the current quarter is being rated too. In the first one, no
 * cycle is launched, so that its KPIs and weightages can still be changed.
 */
export function seedAppraisals(acme: Records, second: number | undefined) {
  const south = acme.forEntity(second)
  seedAppraisalYear(south)
  seedKpis(south)

  const months = monthsOfYear(acme, acme.entity)
  const recent = quarters(acme.now, months)
  const [current, ...over] = recent
  for (const line of STAGES.trim().split('\n')) {
    // The space after a comma is optional because trimming removes it at the end of a line. The
    // last employee thus still has five parts, with empty stages.
    const [name = '', appraiser1, appraiser2, reviewer, stages = ''] = line.trim().split(/, ?/)
    const idOf = (person?: string) => acme.where('employee', { name: person })[0]?.id ?? null
    // The appraisers are stored before `rateEverybody` reads the employees again and asks for
    // their raters. A dash matches no employee and becomes null.
    const employee = acme.update('employee', idOf(name), {
      appraisers: appraiser2 === '-' ? 1 : 2,
      appraiser1: idOf(appraiser1),
      appraiser2: idOf(appraiser2),
      reviewer: idOf(reviewer),
    })
    rate(south, employee, current!, stages.split(' ') as Rater[])
  }
  // Reports open with the current year. Its first quarter is rated early, so that they are never empty.
  rateEverybody(acme, current!.app_flag === 'Q1' ? recent.slice(0, 2) : over)
  rateEverybody(south, over)
  launch(south, current!, months)
}

/** Returns this quarter and the two before it. */
function quarters(now: Date, months: readonly Month[]): Quarter[] {
  const year = yearOf(now, months)
  // In a year that starts in April, November has index 7, so `place` is 2 and the result is Q3, Q2
  // and Q1. In May `place` is 0, and going back crosses into the year before: Q1, then Q4 and Q3
  // of that year. Adding 4 keeps the remainder from turning negative.
  const place = Math.floor(months.findIndex(({ monthno }) => monthno === now.getMonth() + 1) / 3)
  return [0, 1, 2].map((back) => ({
    year: back > place ? yearBefore(year) : year,
    app_flag: `Q${((place - back + 4) % 4) + 1}`,
  }))
}

function launch(records: Records, { app_flag }: Quarter, months: readonly Month[]) {
  const opened = toDay(addDays(records.now, -10))
  // Index of the quarter's last month: Q3 gives 8, so the cycle covers the months at 6 to 8. The
  // start month is looked up separately, as ten days ago can fall in the previous quarter.
  const last = Number(app_flag.slice(1)) * 3 - 1
  adder(records)('appraisal', [
    {
      appryr: 'Financial',
      app_type: 'Quarterly',
      appr_period: app_flag,
      from_month: months[last - 2]!.monthname,
      to_month: months[last]!.monthname,
      appr_strt_mnth: months.find(({ monthno }) => monthno === Number(opened.slice(5, 7)))!.monthname,
      appr_start_dt: `${opened.slice(8)}-${opened.slice(5, 7)}`,
      self_start_dt: opened,
      app_cyc_flg: 'Current year',
      app_openflag: 1,
    },
  ])
}

function rateEverybody(records: Records, rated: readonly Quarter[]) {
  for (const employee of records.where('employee', { entity_id: records.entity })) {
    for (const quarter of rated) rate(records, employee, quarter, ratersOf(records, employee))
  }
}

function rate(records: Records, employee: Row, quarter: Quarter, raters: readonly Rater[]) {
  // Empty stages split into one empty string, which ends here: nobody has rated this employee yet.
  if (!raters[0]) return
  for (const { kpi_id, weightage } of records.where('set_weightages', { employee_id: employee.id })) {
    const kpi = records.get('tbl_kpi_additions', kpi_id)
    // Spreads the ratings without chance, so each seeding with the same ids gives the same
    // figures. Employee 2, KPI 1 and Q3 make 6 + 7 + 51 = 64. The first rater gives 2.5 + 4 / 2 =
    // 4.5, the second 2.5 with no remark if it is `app1`. Ratings stay between 2.5 and 4.5.
    const step = employee.id * 3 + Number(kpi_id) * 7 + quarter.app_flag.charCodeAt(1)
    const row = records.insert('emp_appraisal_details', {
      ...quarter,
      app_type: 'Quarterly',
      emp_id: employee.id,
      kpi_id,
      dept_id: employee.department_id,
      uom_id: kpi?.uom_id ?? null,
      kpitype_id: kpi?.kpi_type_id ?? null,
      set_weightage: weightage,
      ...Object.fromEntries(
        raters.flatMap((rater, place) => [
          [`${rater}_rating`, 2.5 + ((step + place) % 5) / 2],
          [`${rater}_remarks`, REMARKS[rater][(step + place) % 4]],
          [`${rater}_status`, 1],
          [`${rater}_weightage`, weightage],
        ]),
      ),
    })
    // Runs on the stored row, once the ratings of all its raters are in. Raters who are not listed
    // have no columns set.
    settle(records, row)
  }
}
