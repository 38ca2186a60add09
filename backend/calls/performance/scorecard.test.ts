/*
 * Checks scorecards, incentives and weightages from the outside, by sending calls to a backend and
 * comparing the answers. Each test creates its own backend and signs in as administrator, so
 * changes do not carry over to other tests. Records are mostly inserted directly, while changes
 * whose handling matters go through a PUT call. Tests that depend on the current day pass their
 * own `now`, and `scoreOf` does the same for the cases that differ only in frequency, formula,
 * targets and results.
 */
import { expect, it } from 'vitest'
import { createBackend } from '../../backend'
import type { Row } from '../../engine/table'
import { signIn } from '../../testing'

it('calculates the year to date by the method of each KPI', async () => {
  const backend = createBackend()
  const call = await signIn('Administrator', 'acme', backend)
  const { body } = await call('GET', '/tapi/get_usp_appraisal_mstr_creation_mstr_finyr?entity_id=1')
  const months: { monthname: string }[] = body.data
  // The year runs from April to March, so June, September, December and March end its quarters.
  // The targets below are stored in these months.
  expect(months.map(({ monthname }) => monthname).join()).toBe(
    'Apr,May,Jun,Jul,Aug,Sep,Oct,Nov,Dec,Jan,Feb,Mar',
  )

  const imran = backend.row('employee', { name: 'Imran' })
  // A year that is over on whatever day the test runs, so that all of its targets count. In 2026,
  // this is 2023-24.
  const year = `${new Date().getFullYear() - 3}-${String(new Date().getFullYear() - 2).slice(-2)}`
  // Ends with an open parameter, to which the year is added in the call.
  const asked = `entity_id=1&props_employeeId[]=${imran.id}&rating_superior=no_rating_superior_id&active_year=`
  const kpi = backend.insert('tbl_kpi_additions', {
    kpi_name: 'Waste',
    calc_method: 'avg',
    age_variance_formula: 'Actual-Target',
  })
  const pair = { kpi_id: kpi.id, emp_id: imran.id, year }
  backend.insert('employee_kpis', { employee_id: imran.id, kpi_id: kpi.id, checked: true, entity_id: 1 })
  const { id } = backend.insert('set_target', { ...pair, frequency: 'Quarterly', entity_id: 1 })
  const base = backend.row('performance_rating', { changeflag: 'Y' })
  const targets = { jun: 10, sep: 20, dec: 30, mar: 40 }
  backend.insert('monthly_target', {
    ...pair,
    ...targets,
    set_target_id: id,
    rating_id: base.id,
    entity_id: 1,
  })
  backend.insert('monthly_actual', { ...pair, month: 'Jun', actual: 50, entity_id: 1 })
  // An empty result must count as none. If it counted as 0, the average of the results would be 25
  // instead of 50.
  backend.insert('monthly_actual', { ...pair, month: 'Sep', actual: '', entity_id: 1 })

  const score = await call('GET', `/tapi/get_YTD_targets_actuals?${asked}${year}`)
  const row = (score.body.data as { assigned_kpi: string }[]).find(
    ({ assigned_kpi }) => assigned_kpi === 'Waste',
  )
  // The targets average (10 + 20 + 30 + 40) / 4 = 25, and the only result is 50. Despite its name,
  // the variance is the achievement in percent: 50 of 25 is 200.
  expect(row).toMatchObject({ ytd_targets: 25, ytd_actuals: 50, ytd_variance: 200 })
  // Within June alone, 50 of 10 is 500 percent.
  expect(row).toMatchObject({
    expandRowDetailed: [{ jun_target: 10, jun_actual: 50, jun_ytd_variance: 500 }],
  })
})

it('treats an entered 0 as the best result if less is better, and pays accordingly', async () => {
  const backend = createBackend()
  const call = await signIn('Administrator', 'acme', backend)
  const emp_id = backend.row('employee', { name: 'Imran' }).id
  const year = '2023-24'
  const { id: kpi_id } = backend.insert('tbl_kpi_additions', {
    kpi_name: 'Complaints',
    calc_method: 'sum',
    age_variance_formula: 'Target-Actual',
  })
  const pair = { kpi_id, emp_id, year, entity_id: 1 }
  backend.insert('employee_kpis', { employee_id: emp_id, kpi_id, checked: true, entity_id: 1 })
  const { id: set_target_id } = backend.insert('set_target', { ...pair, frequency: 'Yearly' })
  const rating_id = backend.row('performance_rating', { changeflag: 'Y' }).id
  // A yearly target is stored in March, the last month of the year.
  backend.insert('monthly_target', { ...pair, mar: 4, set_target_id, rating_id })
  const { id: non_app_inc_id } = backend.insert('non_appraisal_incentive', {
    ...pair,
    rating_id,
    type: 'slabs_fixed',
    effective_from: '2020-01-01',
  })
  // Up to 100.99 percent pays 500, and from 101 percent pays 900. The null leaves the upper slab
  // without an end.
  const slabs = [
    { from_slabs: 50, to_slabs: 100.99, incentive_amount: 500 },
    { from_slabs: 101, to_slabs: null, incentive_amount: 900 },
  ]
  for (const slab of slabs) backend.insert('non__appraisal__slabs', { ...slab, non_app_inc_id })

  // Reads the scorecard and the incentive report again each time, so the same check can follow
  // each change. Returns the variance, and the percentage and amount of each incentive paid for
  // this KPI.
  const reached = async () => {
    const asked = `entity_id=1&props_employeeId[]=${emp_id}&rating_superior=no_rating_superior_id&active_year=${year}`
    const score = await call('GET', `/tapi/get_YTD_targets_actuals?${asked}`)
    const pay = await call(
      'GET',
      `/tapi/get_non_appraisals_incentive_report?entity_id=1&employee_id[]=${emp_id}`,
    )
    const ofKpi = (row: Row) => row.kpi_id === kpi_id
    const paid = (pay.body.data as Row[]).filter(ofKpi)
    return [
      (score.body.data as Row[]).find(ofKpi)?.ytd_variance,
      paid.map((row) => [row.threshold_achieveof_percent, row.actual_incentive_amount]),
    ]
  }
  // Without a result there is no achievement, and the incentive report has no row for the KPI.
  expect(await reached()).toEqual([0, []])
  const { id } = backend.insert('monthly_actual', { ...pair, month: 'Mar', actual: 0 })
  // 0 complaints against a target of 4 is shown as 100 percent but pays the upper slab. A check
  // like `if (actual)` would take this 0 for a missing result.
  expect(await reached()).toEqual([100, [[100, 900]]])
  // The body is wrapped in `monthly__actual`, with two underscores, unlike the path.
  await call('PUT', `/tapi/monthly_actual/${id}`, { monthly__actual: { actual: 4 } })
  // Meeting the target of 4 exactly is also shown as 100 percent but pays the lower slab, so only
  // the amount tells the two cases apart.
  expect(await reached()).toEqual([100, [[100, 500]]])
})

// 321 of 320 is 100.31 percent and 319 is 99.69 percent. Both round to 100, so comparing a rounded
// percentage with the threshold of 100 would pay 800 in both cases.
it.each([
  [321, 800],
  [319, 0],
])('pays a fixed incentive for %d of 320 by the difference from the target: %d', async (actual, amount) => {
  const backend = createBackend()
  const call = await signIn('Administrator', 'acme', backend)
  const emp_id = backend.row('employee', { name: 'Imran' }).id
  const kpi = { kpi_name: 'Calls', calc_method: 'sum', age_variance_formula: 'Actual/Target' }
  const { id: kpi_id } = backend.insert('tbl_kpi_additions', kpi)
  // No assignment is inserted for this pair in `employee_kpis`; the incentive is expected without
  // one.
  const pair = { kpi_id, emp_id, year: '2023-24', entity_id: 1 }
  const { id: set_target_id } = backend.insert('set_target', { ...pair, frequency: 'Yearly' })
  const rating_id = backend.row('performance_rating', { changeflag: 'Y' }).id
  backend.insert('monthly_target', { ...pair, mar: 320, set_target_id, rating_id })
  backend.insert('monthly_actual', { ...pair, month: 'Mar', actual })
  const terms = { type: 'fixed_value', threshhold_performance: 100, incentive_amount: 800 }
  backend.insert('non_appraisal_incentive', { ...pair, ...terms, rating_id, effective_from: '2020-01-01' })
  const address = `/tapi/get_non_appraisals_incentive_report?entity_id=1&employee_id[]=${emp_id}`
  const rows = (await call('GET', address)).body.data as Row[]
  // For 319, the row must be there with the amount 0. A missing row would fail the test.
  expect(rows.find((row) => row.kpi_id === kpi_id)).toMatchObject({ actual_incentive_amount: amount })
})

it('returns the targets of each entity by its own levels', async () => {
  const backend = createBackend()
  const call = await signIn('Administrator', 'acme', backend)
  const ofPlant = async (entity_id: number) => {
    // Takes an existing target without an end date, so the employee and year are ones for which
    // the entity has data.
    const header = backend.rows('set_target').find((row) => row.entity_id === entity_id && !row.effective_to)!
    const asked = `entity_id=${entity_id}&emp_id=${String(header.emp_id)}&active_year=${String(header.year)}`
    const rows = (await call('GET', `/tapi/get_load_targets_actuals?${asked}`)).body.data as Row[]
    // One target above 0 is enough. Empty ones become 0 through `Number` and do not count.
    return rows.some((row) => Object.keys(row).some((key) => key.endsWith('_target') && Number(row[key]) > 0))
  }
  // Checking both entities matters, because levels taken from just one of them would leave the
  // other without targets.
  expect([await ofPlant(1), await ofPlant(2)]).toEqual([true, true])
})

it('ignores the current month without a result, and months before the KPI was assigned', async () => {
  // Months count from 0 in `Date`, so this is 2 June 2026: April and May are over, and June has
  // just begun.
  const backend = createBackend({ now: () => new Date(2026, 5, 2, 12) })
  const call = await signIn('Administrator', 'acme', backend)
  const { id } = backend.row('employee', { name: 'Imran' })
  const kpi_id = backend.row('tbl_kpi_additions', { kpi_name: 'Visits done' }).id
  const targets = async () => {
    const asked = `entity_id=1&props_employeeId[]=${id}&rating_superior=no_rating_superior_id&active_year=2026-27`
    const { body } = await call('GET', `/tapi/get_YTD_targets_actuals?${asked}`)
    return (body.data as { kpi_id: number; ytd_targets: number }[]).find((row) => row.kpi_id === kpi_id)
      ?.ytd_targets
  }
  // April and May count with 40 each. June is left out, as it is still running and has no result.
  expect(await targets()).toBe(80)
  backend.insert('monthly_actual', { emp_id: id, kpi_id, year: '2026-27', month: 'Jun', actual: 3 })
  // The result for June brings in its target of 40 as well, although the month is not over.
  expect(await targets()).toBe(120)

  const given = backend.row('employee_kpis', { employee_id: id, kpi_id })
  // The result for April that already exists. It is needed to show that a result keeps a month in
  // the calculation.
  const april = backend
    .rows('monthly_actual')
    .find(
      (row) => row.emp_id === id && row.kpi_id === kpi_id && row.year === '2026-27' && row.month === 'Apr',
    )!
  await call('PUT', `/tapi/employee_kpis/${given.id}`, { employee_kpi: { effective_from: '2026-05-04' } })
  // April now lies before the assignment but still counts, because it has a result.
  expect(await targets()).toBe(120)
  await call('PUT', `/tapi/monthly_actual/${april.id}`, { monthly__actual: { actual: '' } })
  // With its result emptied, April drops out, which leaves 40 each for May and June.
  expect(await targets()).toBe(80)
})

it('no longer lists a KPI and its employee together once it is unassigned', async () => {
  const backend = createBackend()
  const call = await signIn('Administrator', 'acme', backend)
  const { id, employee_id, kpi_id } = backend.row('employee_kpis', { checked: true })
  // Returns how often the employee is listed for the KPI, and how many KPIs are listed for the
  // employee. The two numbers come from different calls, which must agree about the ended
  // assignment.
  const listed = async () => {
    const read = async (address: string) =>
      (await call('GET', `/tapi/${address}&entity_id=1`)).body.data as Row[]
    const holders = await read(`employee_kpi/employee_weightage?kpi_id=${kpi_id}`)
    const kpis = await read(`employee_kpi_to_set_weightage?employee_id=${employee_id}`)
    return [holders.filter((row) => row.employee_id === employee_id).length, kpis.length]
  }
  // The count has to be read before the change, since the employee may hold other KPIs that must
  // stay listed.
  const [, count] = await listed()
  await call('PUT', `/tapi/employee_kpis/${id}`, { employee_kpi: { checked: false } })
  expect(await listed()).toEqual([0, count! - 1])
})

it('counts a weightage again after it was unassigned and reassigned', async () => {
  const backend = createBackend()
  const call = await signIn('Administrator', 'acme', backend)
  const { id, employee_id, kpi_id, weightage } = backend.rows('set_weightages')[0]!
  const change = (set_weightage: object) => call('PUT', `/tapi/set_weightages/${id}`, { set_weightage })
  const { year } = backend.rows('set_target').at(-1)!
  // Reads the weightage from both the scorecard and the rating view, so that neither can treat the
  // change differently.
  const weights = async () => {
    const scored = `props_employeeId[]=${employee_id}&rating_superior=no_rating_superior_id&active_year=${year}`
    const rated = `employee_id=${employee_id}&year=${year}&apptype=Yearly&appflag=Y1`
    const answers = await Promise.all([
      call('GET', `/tapi/get_YTD_targets_actuals?entity_id=1&${scored}`),
      call('GET', `/tapi/usp_view_scorecard_Manual?entity_id=1&${rated}`),
    ])
    const [score, rating] = answers.map(({ body }) =>
      (body.data as Row[]).find((row) => row.kpi_id === kpi_id),
    )
    return [score?.kpi_weigthage, rating?.set_weightage_original]
  }
  // Because `active` is sent along with the end date, the weightage is withdrawn and not marked as
  // replaced. The end date alone would mark it.
  await change({ active: false, effective_to: '2026-01-31' })
  // The KPI is still listed, with a weightage of 0. If it had vanished, the values would be
  // undefined.
  expect(await weights()).toEqual([0, 0])
  await change({ active: true })
  expect(await weights()).toEqual([weightage, weightage])
})

/**
 * Adds a KPI with targets for 2026-27, on 10 June 2026. Returns its scorecard, calculated from these results.
 */
async function scoreOf(
  { frequency = 'Monthly', formula = 'Actual-Target' },
  target: Record<string, number>,
  results: Record<string, number>,
) {
  // 10 June lies in the middle of a month, so April and May are over while June is still running.
  const backend = createBackend({ now: () => new Date(2026, 5, 10, 12) })
  const call = await signIn('Administrator', 'acme', backend)
  const { id: emp_id } = backend.row('employee', { name: 'Imran' })
  const kpi = { kpi_name: 'Waste', calc_method: 'sum', age_variance_formula: formula }
  const { id: kpi_id } = backend.insert('tbl_kpi_additions', kpi)
  const pair = { kpi_id, emp_id, year: '2026-27', entity_id: 1 }
  backend.insert('employee_kpis', { employee_id: emp_id, kpi_id, checked: true, entity_id: 1 })
  const { id: set_target_id } = backend.insert('set_target', { ...pair, frequency })
  const level = {
    ...pair,
    set_target_id,
    rating_id: backend.row('performance_rating', { changeflag: 'Y' }).id,
  }
  if (frequency === 'Daily') {
    // The month is fixed, so daily cases must use dates in June.
    const day = (freq_date: string) => ({ freq_date, freq_month: 'Jun' })
    for (const [date, value] of Object.entries(target))
      backend.insert('daily_target', { ...level, ...day(date), freq_value: value })
    for (const [date, actual] of Object.entries(results))
      backend.insert('daily_actual', { ...pair, ...day(date), actual })
  } else {
    // Monthly targets share one row with a column for each month, such as `apr`, while each result
    // is a row of its own with a month such as `Apr`. The keys of the two arguments therefore
    // differ in case.
    backend.insert('monthly_target', { ...level, ...target })
    for (const [month, actual] of Object.entries(results))
      backend.insert('monthly_actual', { ...pair, month, actual })
  }
  const asked = `entity_id=1&props_employeeId[]=${emp_id}&rating_superior=no_rating_superior_id&active_year=2026-27`
  const { body } = await call('GET', `/tapi/get_YTD_targets_actuals?${asked}`)
  const row = (body.data as Row[]).find((one) => one.kpi_id === kpi_id)!
  return [row.ytd_targets, row.ytd_actuals, row.ytd_variance]
}

// June is running and has no result, so it never counts. In the first case April and May count,
// and 8 of 20 is 40 percent. In the second only April counts, and since less is better the ratio
// is reversed: 10 / 8 is 125 percent.
it.each([
  ['lowers the achievement', 'Actual-Target', [20, 8, 40]],
  ['does not count if less is better', 'Target-Actual', [10, 8, 125]],
])('a month without a result %s', async (_, formula, score) => {
  expect(await scoreOf({ formula }, { apr: 10, may: 10, jun: 10 }, { Apr: 8 })).toEqual(score)
})

// Today is 10 June. In the first case 7, 8 and 9 June count: 25 of 30 is 83.33 percent. In the
// second, 8 June drops out for lack of a result, and 20 / 25 is 80 percent.
it.each([
  ['the days that are over', 'Actual-Target', [30, 25, 83.33]],
  ['only days with a result if less is better', 'Target-Actual', [20, 25, 80]],
])('compares daily results with the targets of %s', async (_, formula, score) => {
  // Includes today and tomorrow, whose targets must not count, as neither has a result.
  const targets = { '2026-06-07': 10, '2026-06-08': 10, '2026-06-09': 10, '2026-06-10': 10, '2026-06-11': 10 }
  const results = { '2026-06-07': 10, '2026-06-09': 15 }
  expect(await scoreOf({ formula, frequency: 'Daily' }, targets, results)).toEqual(score)
})

it('rates daily results where less is better only by the days that have one', async () => {
  const backend = createBackend({ now: () => new Date(2026, 5, 10, 12) })
  const call = await signIn('Administrator', 'acme', backend)
  const { id: emp_id } = backend.row('employee', { name: 'Imran' })
  const kpi = { kpi_name: 'Waste', calc_method: 'sum', age_variance_formula: 'Target-Actual' }
  const { id: kpi_id } = backend.insert('tbl_kpi_additions', kpi)
  const pair = { kpi_id, emp_id, year: '2026-27', entity_id: 1 }
  backend.insert('employee_kpis', { employee_id: emp_id, kpi_id, checked: true, entity_id: 1 })
  const { id: set_target_id } = backend.insert('set_target', { ...pair, frequency: 'Daily' })
  const { id: rating_id } = backend.row('performance_rating', { changeflag: 'Y' })
  for (const freq_date of ['2026-05-04', '2026-05-05', '2026-05-06']) {
    const day = { ...pair, freq_date, freq_month: 'May' }
    backend.insert('daily_target', { ...day, set_target_id, rating_id, freq_value: 10 })
    // Only 5 May gets a result; the days before and after it have just a target.
    if (freq_date.endsWith('5')) backend.insert('daily_actual', { ...day, actual: 12 })
  }
  const asked = `entity_id=1&employee_id=${emp_id}&year=2026-27&apptype=Monthly&appflag=May`
  const { body } = await call('GET', `/tapi/usp_view_scorecard_Manual?${asked}&rating_sept_id=${rating_id}`)
  // The base is the 10 of that one day. With all three days it would be 30, and 12 would look far
  // better than it is.
  expect((body.data as Row[]).find((row) => row.kpi_id === kpi_id)).toMatchObject({
    baseTargetForRating: 10,
    actual_Achive_Value: 12,
  })
})

it('counts the result of a longer period as soon as it is entered', async () => {
  // The target and the result belong to March 2027, which is still ahead in June 2026. The result
  // counts at once, giving 5 of 10, or 50 percent.
  expect(await scoreOf({ frequency: 'Yearly' }, { mar: 10 }, { Mar: 5 })).toEqual([10, 5, 50])
})

it('shows a past year with the KPIs and weightages of that time', async () => {
  const backend = createBackend({ now: () => new Date(2026, 5, 10, 12) })
  const call = await signIn('Administrator', 'acme', backend)
  const employee_id = backend.row('employee', { name: 'Imran' }).id
  const { id: kpi_id } = backend.insert('tbl_kpi_additions', { kpi_name: 'Waste' })
  const pair = { employee_id, kpi_id, entity_id: 1 }
  const until = { effective_from: '2025-04-01', effective_to: '2026-04-30' }
  // The assignment ended on 30 April 2026, which is after the year 2025-26 but before today.
  backend.insert('employee_kpis', { ...pair, ...until, checked: false })
  backend.insert('set_weightages', { ...pair, ...until, weightage: 40, replaced: true })
  // This weightage has no assignment to go with it, so it must not bring the KPI back into the
  // current year.
  backend.insert('set_weightages', { ...pair, weightage: 70, effective_from: '2026-05-01' })
  const weightage = async (year: string) => {
    const scored = `props_employeeId[]=${employee_id}&rating_superior=no_rating_superior_id&active_year=${year}`
    const rated = `employee_id=${employee_id}&year=${year}&apptype=Quarterly&appflag=Q3`
    const answers = await Promise.all([
      call('GET', `/tapi/get_YTD_targets_actuals?entity_id=1&${scored}`),
      call('GET', `/tapi/usp_view_scorecard_Manual?entity_id=1&${rated}`),
    ])
    const [score, rating] = answers.map(({ body }) =>
      (body.data as Row[]).find((row) => row.kpi_id === kpi_id),
    )
    return [score?.kpi_weigthage, rating?.set_weightage_original]
  }
  // The whole year lies before the end date, so the replaced weightage of 40 applies and not the
  // newer 70.
  expect(await weightage('2025-26')).toEqual([40, 40])
  // The KPI is not listed at all, hence undefined and not 0.
  expect(await weightage('2026-27')).toEqual([undefined, undefined])
})

it('applies future changes of KPIs and weightages only to periods that end after them', async () => {
  // 20 September 2026, ten days before the second quarter ends, so the changes of 1 October are
  // already stored but still ahead.
  const backend = createBackend({ now: () => new Date(2026, 8, 20, 12) })
  const call = await signIn('Administrator', 'acme', backend)
  const employee_id = backend.row('employee', { name: 'Imran' }).id
  const [changed, ended] = ['Waste', 'Noise'].map(
    (kpi_name) => backend.insert('tbl_kpi_additions', { kpi_name }).id,
  )
  const since = { employee_id, entity_id: 1, effective_from: '2026-04-01' }
  const until = { ...since, effective_to: '2026-09-30' }
  const next = { ...since, effective_from: '2026-10-01' }
  backend.insert('employee_kpis', { ...since, kpi_id: changed, checked: true })
  backend.insert('employee_kpis', { ...until, kpi_id: ended, checked: false })
  backend.insert('set_weightages', { ...until, kpi_id: changed, weightage: 40, replaced: true })
  backend.insert('set_weightages', { ...next, kpi_id: changed, weightage: 70 })
  // This weightage is inactive and not replaced, because no other one follows it. It must still
  // count until its last day.
  backend.insert('set_weightages', { ...until, kpi_id: ended, weightage: 30, active: false })
  const weightages = async (flag: string) => {
    const asked = `entity_id=1&employee_id=${employee_id}&year=2026-27&apptype=Quarterly&appflag=${flag}`
    const { data } = (await call('GET', `/tapi/usp_view_scorecard_Manual?${asked}`)).body
    const rows = (data as Row[]).filter(({ kpi_id }) => kpi_id === changed || kpi_id === ended)
    return rows.map((row) => row.set_weightage_original)
  }
  // The second quarter ends on 30 September, the last day of both old weightages, so 40 and 30
  // still apply.
  expect(await weightages('Q2')).toEqual([40, 30])
  // From October the changed KPI has its new weightage, and the ended one is gone.
  expect(await weightages('Q3')).toEqual([70])

  // The KPI is assigned again before its last day.
  const again = { ...since, effective_from: '2026-09-15', kpi_id: ended, checked: true }
  // This overlaps the first assignment from 15 to 30 September. The KPI must still appear only
  // once, with its weightage of 30.
  backend.insert('employee_kpis', again)
  expect(await weightages('Q2')).toEqual([40, 30])
})

it('suggests a rating by the days that are over, even if nothing was saved since yesterday', async () => {
  let now = new Date(2026, 5, 10, 12)
  // The function reads the variable at each call, so assigning `now` later moves the clock of the
  // running backend.
  const backend = createBackend({ now: () => now })
  const call = await signIn('Administrator', 'acme', backend)
  const { id: emp_id } = backend.row('employee', { name: 'Imran' })
  const kpi = { kpi_name: 'Waste', calc_method: 'sum', age_variance_formula: 'Actual-Target' }
  const { id: kpi_id } = backend.insert('tbl_kpi_additions', kpi)
  const pair = { kpi_id, emp_id, year: '2026-27', entity_id: 1 }
  backend.insert('employee_kpis', { employee_id: emp_id, kpi_id, checked: true, entity_id: 1 })
  backend.insert('set_weightages', { employee_id: emp_id, kpi_id, weightage: 100, entity_id: 1 })
  const { id: set_target_id } = backend.insert('set_target', { ...pair, frequency: 'Daily' })
  const levels = backend.rows('performance_rating').filter(({ entity_id }) => entity_id === 1)
  for (const freq_date of ['2026-06-09', '2026-06-10']) {
    const day = { ...pair, set_target_id, freq_date, freq_month: 'Jun' }
    // Each level asks for 10 more per day than the one before: 10, 20, 30 and so on.
    for (const [place, { id }] of levels.entries())
      backend.insert('daily_target', { ...day, rating_id: id, freq_value: 10 * (place + 1) })
  }
  backend.insert('daily_actual', { ...pair, freq_date: '2026-06-09', freq_month: 'Jun', actual: 50 })
  const suggested = async () => {
    const period = 'appflag=Jun&apptype=Monthly&year=2026-27'
    const asked = `entity_id=1&personType=0&employee_id=${emp_id}&${period}`
    const { data } = (await call('GET', `/tapi/ratingAppraisalCheck?${asked}`)).body
    return (data as Row[])[0]!.suggested_rating as number
  }
  const before = await suggested()
  // Nothing is written between the two readings, so a suggestion kept from the day before would
  // show up as a difference of 0.
  now = new Date(2026, 5, 11, 12)
  // On 10 June only the day before counts, and 50 reaches the fifth level. A day later the targets
  // of both days add up to 20, 40, 60 and so on, so 50 reaches only the second, three levels
  // lower.
  expect(before - (await suggested())).toBe(3)
})
