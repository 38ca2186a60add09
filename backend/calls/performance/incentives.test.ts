/*
 * Signs in under different roles and checks who may see, correct and change incentives, and that
 * money already earned survives later edits. Each test builds its own backend, looks up ids by
 * name or field, and sends requests through the signed-in call. The pay tests share one course:
 * read the reports, change the terms behind them, then read again and compare. The first reading
 * must therefore come before any edit. Where a clock is passed in, it decides which periods are
 * already over.
 */
import { expect, test } from 'vitest'
import { createBackend } from '../../backend'
import type { Row } from '../../engine/table'
import { signIn } from '../../testing'

// The order of names matters: the first must appear in the trend report, and the last is the
// person whose incentive the test tries to correct. For Technician both are Imran, so the attempt
// concerns the user's own pay and must give 403.
test.each([
  ['Manager', 'Vikram Meera Imran Arjun Farah Gopal Ravi Sanjay', 200],
  ['User', 'Meera Sanjay', 200],
  ['Technician', 'Imran', 403],
])(
  'shows a %s the incentives of %s only, and lets them correct those of people below them',
  async (role, names, status) => {
    const backend = createBackend()
    const call = await signIn(role, 'acme', backend)
    const idOf = (name: string) => backend.row('employee', { name }).id
    const line = names.split(' ').map(idOf)

    // Asks for every employee by id, so any narrowing of the report rows has to come from the
    // backend and not from the request.
    const everybody = backend.rows('employee').map(({ id }) => `employee_id[]=${id}`)
    const asked = ['entity_id=1', ...everybody].join('&')
    const seen = await Promise.all(
      [
        'incentives?active=true&entity_id=1',
        'incentive_detail/basic_filter?active=true&entity_id=1',
        'frequency_detail/basic_filter?active=true&entity_id=1',
        `get_usp_incentive_report?${asked}`,
        `get_non_appraisals_incentive_report?${asked}`,
        'get_emp_appraisaltrend?entity_id=1',
      ].map(async (address) => {
        const rows = (await call('GET', `/tapi/${address}`)).body.data as Row[]
        // Only an explicit null drops a row. Where the field is absent it is undefined, and the
        // row stays. The person's id is then read from whichever field the answer carries.
        return rows
          .filter(({ final_incentive_amount }) => final_incentive_amount !== null)
          .map(({ employee_id, emp_id, id }) => employee_id ?? emp_id ?? id)
      }),
    )
    // Sorting ignores order but keeps duplicates, so each person must appear exactly once.
    expect(seen[0]!.toSorted()).toEqual(line.toSorted())
    expect(seen.at(-1)).toContain(line[0])
    // Covers all six answers. Number is needed because includes compares strictly, and an id sent
    // as text would never match.
    expect(seen.flat().filter((id) => !line.includes(Number(id)))).toEqual([])

    const adjust = async (name: string) => {
      const adjustment = { emp_id: idOf(name), adjustment: '100.00', entity: 1 }
      const address = '/tapi/incentive_report_multiple_insert'
      return (await call('POST', address, { incentive__report: [adjustment] })).status
    }
    // Kavita is in none of the name lists, so correcting that person must be refused for all three
    // roles.
    expect([await adjust(names.split(' ').at(-1)!), await adjust('Kavita')]).toEqual([status, 403])
  },
)

test('pays ratings and goals by the terms that were in force when their period closed', async () => {
  // Months count from zero here, so 7 is August and the clock stands at noon on 20 August 2026.
  const backend = createBackend({ now: () => new Date(2026, 7, 20, 12) })
  const call = await signIn('Administrator', 'acme', backend)
  const imran = backend.row('employee', { name: 'Imran' }).id
  const earned = async (report: string) => {
    const answer = await call('GET', `/tapi/${report}?entity_id=1&employee_id[]=${imran}`)
    // Leaves out the second quarter of 2026-27, which is still running on that day and may rightly
    // follow the new terms.
    const rows = (answer.body.data as Row[]).filter(
      (row) => row.appflag !== 'Q2' || row.app_year !== '2026-27',
    )
    return rows.map((row) => [row.year ?? row.app_year, row.appflag, row.actual_incentive_amount])
  }
  const reports = ['get_usp_incentive_report', 'get_non_appraisals_incentive_report']
  const before = await Promise.all(reports.map(earned))
  // Both reports must hold at least one positive amount. Otherwise the final comparison could pass
  // on empty or zero rows.
  expect(before.every((rows) => rows.some(([, , amount]) => Number(amount) > 0))).toBe(true)

  const today = '2026-08-20'
  // Finds the terms now in force, which the requests below replace. The tables name the employee
  // in different fields, hence the fallback to emp_id.
  const [terms, policy, pay] = ['incentive_detail', 'non_appraisal_incentive', 'incentives'].map((table) =>
    backend.rows(table).find((row) => (row.employee_id ?? row.emp_id) === imran && row.active)!,
  )
  const from = { effective_from: today, entity: 1 }
  await call('PUT', `/tapi/incentives/${pay!.id}`, { incentive: { to_date: today } })
  // An amount of 1 is chosen to stand out: if the new terms reached a closed period, its figure
  // would no longer equal the earlier reading.
  await call('POST', '/tapi/incentive_detail_multiple_insert', {
    incentive_detail: [
      {
        ...from,
        employee_id: imran,
        type_of_policy: 'adhoc',
        base_amount: 1,
        threshold_performance: terms!.threshold_performance,
      },
    ],
  })
  await call('POST', '/tapi/non_appraisal_incentive_multiple_insert', {
    non__appraisal__incentive: [
      { ...from, emp_id: imran, kpi_id: policy!.kpi_id, type: 'fixed_value', incentive_amount: 1 },
    ],
  })
  expect(await Promise.all(reports.map(earned))).toEqual(before)
})

test('pays a fully rated period as it was, even if weightages and reviewers change later', async () => {
  const backend = createBackend()
  const call = await signIn('Administrator', 'acme', backend)
  const employee_id = backend.row('employee', { name: 'Vikram' }).id
  const paid = async () => {
    const address = `/tapi/get_usp_incentive_report?entity_id=1&employee_id[]=${employee_id}`
    const rows = (await call('GET', address)).body.data as Row[]
    return rows.map((row) => [row.appflag, row.final_appraisal_rating, row.actual_incentive_amount])
  }
  const before = await paid()
  // Demands exactly two rows, both with a positive amount, so the later equality compares real
  // payments.
  expect(before.map(([, , amount]) => Number(amount) > 0)).toEqual([true, true])

  const weights = backend.rows('set_weightages').filter((row) => row.employee_id === employee_id)
  // Picks a kpi for which this employee has no weightage yet, so the requests below add a new one
  // beside the changed one.
  const kpi_id = backend
    .rows('tbl_kpi_additions')
    .find(({ id }) => !weights.some((row) => row.kpi_id === id))!.id
  const own = { employee_id, kpi_id, department_id: 2, entity: 1, effective_from: '2026-04-01' }
  // The awaits inside the array run one after another, so the kpi is assigned before its weightage
  // is sent.
  const answers = [
    await call('PUT', `/tapi/set_weightages/${weights[0]!.id}`, { set_weightage: { weightage: 1 } }),
    await call('POST', '/tapi/employee_kpis_bulk', { employee_kpis: [{ ...own, checked: true }] }),
    await call('POST', '/tapi/set_weightages', { set_weightage: { ...own, weightage: 15 } }),
    await call('PUT', `/tapi/employee/${employee_id}`, { employee: { reviewer: null } }),
  ]
  // Had one of the edits been refused, unchanged pay would prove nothing.
  expect(answers.map(({ status }) => status)).toEqual([200, 200, 200, 200])
  expect(await paid()).toEqual(before)
})

test('keeps what was earned when an employee gets a first reviewer or the payroll is inactivated', async () => {
  // Both rated quarters are over.
  const backend = createBackend({ now: () => new Date(2026, 8, 20, 12) })
  const call = await signIn('Administrator', 'acme', backend)
  const { id } = backend.row('employee', { name: 'Asha' })
  const paid = async () => {
    const address = `/tapi/get_usp_incentive_report?entity_id=1&employee_id[]=${id}`
    const rows = (await call('GET', address)).body.data as Row[]
    return rows.map((row) => [row.appflag, row.final_appraisal_rating, row.actual_incentive_amount])
  }
  // Makes the incentive depend on the salary.
  const { threshold_performance } = backend.rows('incentive_detail')[0]!
  // Starting in 2020, the row covers both rated quarters. It has to be inserted before the first
  // reading, which serves as the reference.
  backend.insert('incentive_detail', {
    employee_id: id,
    entity_id: 1,
    threshold_performance,
    effective_from: '2020-01-01',
    type_of_policy: 'percentage',
    percentage: 10,
  })
  const before = await paid()
  expect(before.map(([, , amount]) => Number(amount) > 0)).toEqual([true, true])

  const reviewer = backend.row('employee', { name: 'Kavita' }).id
  const pay = backend.rows('incentives').find((row) => row.employee_id === id && row.active)!
  await call('PUT', `/tapi/employee/${id}`, { employee: { reviewer } })
  await call('PUT', `/tapi/incentives/${pay.id}/inactivate`, {})
  // The answer to the request is not checked, so the stored row shows that the reviewer was really
  // set.
  expect(backend.row('employee', { id }).reviewer).toBe(reviewer)
  expect(await paid()).toEqual(before)
})

test('keeps the pay day of what was earned before the pay-out dates ended', async () => {
  const backend = createBackend({ now: () => new Date(2026, 7, 20, 12) })
  const call = await signIn('Administrator', 'acme', backend)
  // Uses imran, which is declared further down. That works because the function is first called
  // after that line has run.
  const own = (table: string) =>
    backend.rows(table).find((row) => row.active && [row.employee_id, row.emp_id].includes(imran))!.id
  const imran = backend.row('employee', { name: 'Imran' }).id
  const paid = async (report: string) => {
    const answer = await call('GET', `/tapi/${report}?entity_id=1&employee_id[]=${imran}`)
    return (answer.body.data as Row[]).map((row) => [row.year ?? row.app_year, row.appflag, row.to_paid_on])
  }
  const reports = ['get_usp_incentive_report', 'get_non_appraisals_incentive_report_INPayOUT']
  // Keeps earlier years and the first quarter of 2026-27, the rows whose pay day must outlast the
  // stop.
  const before = (await Promise.all(reports.map(paid))).map((rows) =>
    rows.filter(([year, period]) => year !== '2026-27' || period === 'Q1'),
  )
  for (const rows of before) expect(rows).toContainEqual(['2026-27', 'Q1', '2026-07-15'])

  // Both ids are read before the requests, since the search finds active rows only and the
  // requests inactivate them.
  const [detail, policy] = [own('incentive_detail'), own('non_appraisal_incentive')]
  const until = 'entity_id=1&effective_to=2026-08-20'
  for (const address of [
    `incentive_detail/bulk_inactivation?entity_id=1&incentive_ids[]=${detail}`,
    `frequency_detail/update?${until}&incentive_ids[]=${detail}`,
    `non_appraisals_based_bulk_inactivation_all_stop?entity_id=1&incentive_ids[]=${policy}`,
    `non_appraisals_pay_out_detail_update?${until}&non_app_inc_id[]=${policy}`,
  ])
    await call('GET', `/tapi/${address}`)
  // This reading is not filtered, so it also shows that the later periods of 2026-27 are gone from
  // both reports.
  expect(await Promise.all(reports.map(paid))).toEqual(before)
})

test('keeps what was already paid when the frequency changes, and pays no month twice', async () => {
  const backend = createBackend({ now: () => new Date(2026, 7, 20, 12) })
  const call = await signIn('Administrator', 'acme', backend)
  const { id } = backend.row('employee', { name: 'Imran' })
  const rowsOf = async (report: string) => {
    const answer = await call('GET', `/tapi/${report}?entity_id=1&employee_id[]=${id}`)
    return (answer.body.data as Row[]).filter((row) => (row.year ?? row.app_year) === '2026-27')
  }
  const reports = ['get_usp_incentive_report', 'get_non_appraisals_incentive_report_INPayOUT']
  // Adds up the performance counted in the rows, which makes totals comparable even when the
  // periods are cut differently.
  const results = (rows: Row[]) => rows.reduce((sum, row) => sum + Number(row.actual_performance), 0)
  const before = results(await rowsOf(reports[1]!))

  const next = { type: 'yearly', sub_type: 'Y1', unique_string: 'next', effective_from: '2026-08-20' }
  // Each entry holds the table, its column for the incentive, the query parameter for that id, the
  // path that ends rows, and the suffix of the path that adds them.
  for (const [table, owner, ids, end, add] of [
    ['frequency_detail', 'incentive_id', 'incentive_ids', 'frequency_detail/update', 'bulkrecord_insert'],
    [
      'non__appraisal__pay__out',
      'non_app_inc_id',
      'non_app_inc_id',
      'non_appraisals_pay_out_detail_update',
      'multiple_insert',
    ],
  ] as const) {
    const own = (row: Row) => row.active && [row.employee_id, row.emp_id].includes(id)
    // Copies the latest active row without its id, so that the new row differs only in the fields
    // overridden below.
    const { id: _, ...last } = backend.rows(table).findLast(own)!
    // The old row ends on 19 August and the next begins on the 20th, leaving neither a gap nor an
    // overlap.
    await call('GET', `/tapi/${end}?entity_id=1&effective_to=2026-08-19&${ids}[]=${last[owner]}`)
    await call('POST', `/tapi/${table}_${add}`, { [table]: [{ ...last, ...next, entity: 1 }] })
  }
  const [rated, goals] = await Promise.all(reports.map(rowsOf))
  expect(rated!.map((row) => [row.appflag, row.to_paid_on])).toEqual([['Q1', '2026-07-15']])
  expect(goals!.map((row) => [row.sub_type, row.to_paid_on])).toEqual([
    ['Q1', '2026-07-15'],
    ['Y1', '2027-04-15'],
  ])
  // The quarter and the year together must count what the quarters counted before. If the yearly
  // row took in the months of Q1 again, the sum would be higher.
  expect(results(goals!)).toBe(before)
})

test('ends a policy on the day before its replacement begins', async () => {
  const backend = createBackend({ now: () => new Date(2026, 8, 20, 12) })
  const call = await signIn('Administrator', 'acme', backend)
  const { id, emp_id, kpi_id } = backend.row('non_appraisal_incentive', { type: 'fixed_value' })
  // This first ends the policy today, 20 September. The insert below then has to move that end to
  // 30 September, the day before 1 October.
  await call('GET', `/tapi/non_appraisals_based_bulk_inactivation?incentive_ids[]=${id}&entity_id=1`)
  const next = { emp_id, kpi_id, type: 'fixed_value', incentive_amount: 1, entity: 1 }
  const address = '/tapi/non_appraisal_incentive_multiple_insert'
  await call('POST', address, { non__appraisal__incentive: [{ ...next, effective_from: '2026-10-01' }] })
  const own = backend
    .rows('non_appraisal_incentive')
    .filter((row) => row.emp_id === emp_id && row.kpi_id === kpi_id)
  // The missing end date of the new policy is turned into null, so undefined and null compare
  // alike.
  expect(own.map(({ active, effective_to }) => [active, effective_to ?? null])).toEqual([
    [false, '2026-09-30'],
    [true, null],
  ])
})

test('does not let users change their own pay indirectly', async () => {
  const backend = createBackend()
  const call = await signIn('Manager', 'acme', backend)
  const [own, other] = ['Vikram', 'Imran'].map((name) => backend.row('employee', { name }).id)
  const policy = backend.insert('non_appraisal_incentive', { emp_id: own, type: 'slabs_value', entity_id: 1 })
  // The slab names Imran as its employee but belongs to a policy of Vikram, the signed-in manager.
  // Checking the named employee alone would let it through.
  const slab = { emp_id: other, non_app_inc_id: policy.id, from_slabs: 0, incentive_amount: 9, entity: 1 }
  const answers = [
    await call('POST', '/tapi/non__appraisal__slabs_multiple_insert', { non__appraisal__slabs: [slab] }),
    await call('PUT', `/tapi/employee/${own}`, { employee: { reporting_to: null } }),
    await call('PUT', `/tapi/employee/${own}`, { employee: { refno: 'X' } }),
    await call('PUT', `/tapi/employee/${own}`, { employee: { blood_group: 'A+' } }),
  ]
  // In order: the mismatched slab is invalid, the two edits of reporting_to and refno are
  // forbidden, and a harmless personal field can still be changed.
  expect(answers.map(({ status }) => status)).toEqual([422, 403, 403, 200])
})
