/*
 * Checks the incentive reports at three levels: helpers with literal rows, `readReport` with
 * prepared answers to its requests, and whole pages that are operated through a test client. The
 * page tests find fields and buttons by their visible labels, then look at the stored rows, the
 * sent requests or the shown text. Failures and changed answers are set up within a test just
 * before the step they concern, so the order of the steps matters.
 */
import axios, { AxiosError } from 'axios'
import { expect, it, test } from 'vitest'
import { session } from '@/frame/session/session'
import { createBackend } from '../../../../backend/backend'
import { signIn } from '../../../../backend/testing'
import { answerRequests, openClient } from '../../../../test/client'
import { settle } from '../../../../test/person'
import { graphSeries } from './graph-series'
import IncentiveReport from './IncentiveReport.vue'
import IncentiveReportWithOutPayOut from './IncentiveReportWithOutPayOut.vue'
import MyIncentives from './MyIncentives.vue'
import { readReport } from './read-report'
import { goalRecord, toGoalRow } from './report-row'

test('shows each amount at its period, and leaves a gap for missing ones', () => {
  // The rows arrive with Q2 before Q1, so the expected names prove the sorting. Employee 2 has no
  // Q1 and needs null in its place, or the 5 would move to Q1.
  const row = (employee_id: number, appflag: string, final_incentive_amount: number) => ({
    employee_id,
    emp_full_name: `E${employee_id}`,
    year: '2026-27',
    appflag,
    final_incentive_amount,
  })
  // The year starts in April: index 0 gives monthno 4, index 8 gives 11 + 1 = 12 for December, and
  // index 9 starts again at 1 for January.
  const months = 'Apr May Jun Jul Aug Sep Oct Nov Dec Jan Feb Mar'
    .split(' ')
    .map((monthname, index) => ({ mnthid: index + 1, monthno: ((index + 3) % 12) + 1, monthname }))
  expect(graphSeries([row(1, 'Q2', 20), row(1, 'Q1', 10), row(2, 'Q2', 5)], months)).toEqual({
    names: ['2026-27 - Q1', '2026-27 - Q2'],
    series: [
      { name: 'E1', values: [10, 20] },
      { name: 'E2', values: [null, 5] },
    ],
  })
})

test.each([
  ['fixed_value', 80, 'Fixed Value'],
  ['slabs_percentage', '21 - 30.99', 'Slabs %'],
  ['other', '21 - 30.99', ''],
])('shows the threshold or slab of a policy of type %s', (type, shown, name) => {
  // Both fields are delivered in each case, so the result shows which one the type selects. The
  // fixed value '80.00' becomes the number 80, while the text of a slab stays as it is.
  const delivered = { type, threshhold_performance: '80.00', threshhold_performance_slabs: '21 - 30.99' }
  const row = toGoalRow({ ...delivered, actual_incentive_amount: 1000 }, 0)
  expect([row.threshhold_performance_and_slabs, row.Whichtype]).toEqual([shown, name])
  // In hundredths, 100000 - 15050 = 84950, which is saved as the text 849.50.
  expect(goalRecord(row, '-150.5', 'NonAppraisalBased')).toMatchObject({
    adjustment: '-150.50',
    final_incentive_amount: '849.50',
  })
})

it('ends an old adjustment only after the new one is saved, and continues after a failure', async () => {
  const backend = createBackend()
  const client = await openClient('/incentive_payout_report', { backend })
  // Reads the stored rows and not the page, so an old adjustment that is still active beside the
  // new one shows up as a second entry.
  const inForce = () =>
    backend
      .rows('incentive_report')
      .filter(({ active, type_of_reports }) => active && type_of_reports === 'NonAppraisalBasedINPayOUT')
      .map(({ adjustment }) => adjustment)
  const save = async (text: string, answer: string) => {
    // An empty text leaves the field alone, so "Save" tries again with what was entered before.
    if (text) await client.fill('Adjustment of Imran Sheikh', text)
    await client.click('Save')
    await client.see(answer)
    await client.click('ok')
  }

  await save('.', 'The adjustment of Imran Sheikh is not a number')
  await save('100', 'Saved Successfully!')
  expect(inForce()).toEqual(['100.00'])

  // The insert fails here, so the old adjustment must not have been ended yet. Otherwise nothing
  // would be in force.
  client.fail('POST', 'tapi/incentive_report_multiple_insert')
  await save('200', 'Try Again Later!')
  expect(inForce()).toEqual(['100.00'])

  // Now the insert of 200 succeeds and only the ending of 100 fails. The next save has to finish
  // that step without inserting 200 again, which the unchanged number of inserts proves.
  client.fail('GET', 'tapi/updatefalse_incentive_report_multiple')
  await save('', 'Try Again Later!')
  const inserts = () => client.sent('POST', 'tapi/incentive_report_multiple_insert').length
  const before = inserts()
  await save('', 'Saved Successfully!')
  expect([inserts(), inForce()]).toEqual([before, ['200.00']])

  // The amount changes between the failure and the next attempt. By then 250 is stored as well, so
  // both 200 and 250 have to end before 260 is the only one in force.
  client.fail('GET', 'tapi/updatefalse_incentive_report_multiple')
  await save('250', 'Try Again Later!')
  await save('260', 'Saved Successfully!')
  expect(inForce()).toEqual(['260.00'])

  // Without a response, the page cannot tell whether 300 was stored. Whatever the next save does,
  // 300 must be in force once and not twice.
  client.loseResponse('POST', 'tapi/incentive_report_multiple_insert')
  await save('300', 'Try Again Later!')
  await save('', 'Saved Successfully!')
  expect(inForce()).toEqual(['300.00'])
})

it('keeps adjustments that others have made in the meantime, and warns before replacing them', async () => {
  const backend = createBackend()
  const client = await openClient('/incentive_payout_report', { backend })
  // Records for ratings have no `kpi_id`, so this leaves the adjustments for goals.
  const inForce = () =>
    backend
      .rows('incentive_report')
      .filter((row) => row.active && row.kpi_id)
      .map((row) => row.adjustment)
  const save = async (name: string, text: string, answer: string) => {
    await client.fill(`Adjustment of ${name}`, text)
    await client.click('Save')
    await client.see(answer)
    await client.click('ok')
  }
  await save('Imran Sheikh', '100', 'Saved Successfully!')
  await client.see('100.00')
  // The copy keeps the employee, KPI and period, so it concerns the same amount as the adjustment
  // made on the page. It goes straight to the backend, and the page does not learn of it.
  const { id: _, ...own } = backend.row('incentive_report', { adjustment: '100.00' })
  const adjustElsewhere = (adjustment: string) => backend.insert('incentive_report', { ...own, adjustment })

  adjustElsewhere('200.00')
  // Saving the amount of one person must not write back the outdated 100 that the page still has
  // for the other.
  await save('Farah Khan', '10', 'Saved Successfully!')
  expect(inForce()).toEqual(['200.00', '10.00'])

  adjustElsewhere('300.00')
  // The first attempt only warns, so 300 has to be in force still. The second click on "Save",
  // without any new input, confirms the replacement.
  await save('Imran Sheikh', '400', 'Someone else has adjusted the amounts of Imran Sheikh in the meantime')
  expect(inForce()).toContain('300.00')
  await client.click('Save')
  await client.see('Saved Successfully!')
  expect(inForce()).toEqual(['400.00', '10.00'])
})

it('keeps the total count and saves adjustments, even if a response contains only one page', async () => {
  const backend = createBackend()
  // Stays off during the first load, so that the page has a complete count which it can keep.
  let isLean = false
  const handle: typeof backend.handle = async (request) => {
    const answer = await backend.handle(request)
    if (!isLean || !request.url.includes('get_usp_incentive_report')) return answer
    return { ...answer, body: JSON.stringify({ data: JSON.parse(String(answer.body)).data }) }
  }
  const client = await openClient('/welcome', { backend: { ...backend, handle }, as: 'manager' })
  await client.show('/reports', IncentiveReport, {})
  await client.see('Imran Sheikh')
  // Takes the count from the page, so the test does not rely on a certain number of rows in the
  // backend.
  const range = /Total : \d+/.exec(client.text())?.[0]
  isLean = true
  await client.fill('Adjustment of Imran Sheikh', '70')
  await client.click('Save')
  await client.see('Saved Successfully!')
  await client.click('ok')
  await client.see('70.00')
  // Without a count on the page, `range` would be undefined and the next check would compare
  // nothing useful.
  expect(range).toBeTruthy()
  expect(client.reads(range!)).toBe(true)
})

it('opens the first page with "Search", even after a search without results', async () => {
  const backend = createBackend()
  let total = 11
  const handle: typeof backend.handle = async (request) => {
    const answer = await backend.handle(request)
    // The question mark keeps out the report without pay-out, whose address starts with the same
    // words.
    if (!request.url.includes('get_usp_incentive_report?')) return answer
    // One real row serves as the pattern, and `total` decides how often it is repeated. Changing
    // `total` between searches changes the size of the next answer.
    const [row] = JSON.parse(String(answer.body)).total_data
    const page = Number(/[?&]page=(\d+)/.exec(request.url)![1])
    const rows = Array(total).fill(row)
    // With 11 rows, page 2 is the slice from 10 to 20 and has a single row.
    const data = rows.slice((page - 1) * 10, page * 10)
    return { ...answer, body: JSON.stringify({ data, total_data: rows }) }
  }
  const client = await openClient('/welcome', { backend: { ...backend, handle }, as: 'manager' })
  await client.show('/reports', IncentiveReport, {})
  await client.see('Total : 11')
  await client.click('Next page')
  total = 0
  await client.click('Search')
  await client.see('Nothing has been earned there')
  total = 1
  await client.click('Search')
  await client.see('Total : 1')
  expect(client.reads('Nothing has been earned there')).toBe(false)
  // The pages come from the first load, "Next page" and the two searches. If a search stayed on
  // page 2, the slice from 10 to 20 of a single row would be empty although the total is 1.
  const pages = client.sent('GET', 'tapi/get_usp_incentive_report').map(({ query }) => query.get('page'))
  expect(pages).toEqual(['1', '2', '1', '1'])
})

test('still reports what people have earned after they or their heads have left', async () => {
  const backend = createBackend()
  const administrator = await signIn('Administrator', 'acme', backend)
  const { id } = backend.row('employee', { name: 'Vikram' })
  // The status is checked because the names below could also appear if the change had been
  // refused.
  expect((await administrator('PUT', `/tapi/employee/${id}`, { employee: { active: false } })).status).toBe(
    200,
  )
  const client = await openClient('/welcome', { backend })
  await client.show('/reports', IncentiveReport, {})
  await client.see('Imran Sheikh')
  expect(client.reads('Vikram Nair')).toBe(true)
})

test("asks only for the user's own amounts if the employees could not be loaded", async () => {
  const client = await openClient('/welcome', { as: 'manager' })
  // Has to be set before the report opens, as the report loads the employees to find out whom to
  // ask for.
  client.fail('GET', 'tapi/employee')
  await client.show('/reports', IncentiveReport, {})
  await expect.poll(() => client.sent('GET', 'tapi/get_usp_incentive_report')).toHaveLength(1)
  const { query } = client.sent('GET', 'tapi/get_usp_incentive_report')[0]!
  // The request has to name the user explicitly. A request without employees would not show that
  // it is limited to the user's own amounts.
  expect(query.getAll('employee_id[]')).toEqual([session.text('LOGGED_EMP_ID')])
})

test('the pay-out report also covers people outside the team of the user, even after they have left', async () => {
  const backend = createBackend()
  const administrator = await signIn('Administrator', 'acme', backend)
  const { id } = backend.row('employee', { name: 'Imran' })
  // Changes both conditions at once: Imran no longer reports to anyone and is no longer active.
  // The client opens afterwards, so it starts with this state.
  await administrator('PUT', `/tapi/employee/${id}`, { employee: { reporting_to: 0, active: false } })
  const client = await openClient('/incentive_payout_report', { backend })
  await client.see('Imran Sheikh')
})

test('reports on all selected employees, even if hundreds are selected who do not report to the user', async () => {
  const backend = createBackend()
  const { department_id } = backend.row('employee', { name: 'Imran' })
  // The new people get no `reporting_to`, so they are not reportees of the user. There are 201 of
  // them, so that selecting all exceeds the 200 checked at the end.
  for (let place = 0; place < 201; place++)
    backend.insert('employee', { name: `Person ${place}`, department_id, active: true, entity_id: 1 })
  const client = await openClient('/welcome', { as: 'manager', backend })
  await client.show('/reports', IncentiveReport, {})
  await client.choose('Select Department', 'Service')
  // Choosing a department loads the matching employees. "Select All" must wait for them, or it
  // would select from the list that was there before.
  await expect.poll(() => client.sent('GET', 'tapi/employees/basic_filter')).not.toHaveLength(0)
  await settle()
  await client.choose('Select Employee', 'Select All')
  await client.click('Search')
  // Takes the latest request, because opening the page has already sent one for other employees.
  const asked = () => client.sent('GET', 'tapi/get_usp_incentive_report').at(-1)!.query
  await expect.poll(() => asked().getAll('employee_id[]').length).toBeGreaterThan(200)
})

test('takes a page from the joined rows if the employees do not fit into one address', async () => {
  const people = Array.from({ length: 700 }, (_, place) => place + 1)
  const addresses: string[] = []
  // Answers like a server that does the paging: `data` has the requested page, and `total_data`
  // has all rows of the employees in this request.
  answerRequests(async (config) => {
    addresses.push(axios.getUri(config))
    const { employee_id, page, size } = config.params as Record<string, never>
    const rows = [employee_id].flat().map((id) => ({ employee_id: id }))
    const data = { data: page ? rows.slice((page - 1) * size, page * size) : rows, total_data: rows }
    return { data, status: 200, statusText: '', headers: {}, config }
  })
  const { data, total_data } = await readReport('report', { employee_id: people, page: 20, size: 10 })
  // Page 20 with 10 rows is the slice from 190 to 200, which means the ids 191 to 200. Each group
  // is asked for its page 1, so these rows can only come from the joined `total_data`.
  expect(data.map((row) => Reflect.get(row, 'employee_id'))).toEqual(people.slice(190, 200))
  expect(total_data).toHaveLength(700)
  expect((await readReport('report', { employee_id: people })).data).toHaveLength(700)
  // Each id takes at least 16 characters with its parameter name, so 700 of them in one address
  // would exceed 11000. The limit therefore also proves that the employees were divided.
  expect(Math.max(...addresses.map(({ length }) => length))).toBeLessThan(8000)
})

test('joins the rows of all groups of employees, even if the server answers 404 for one without rows', async () => {
  answerRequests(async (config) => {
    const ids = [(config.params as { employee_id: number[] }).employee_id].flat()
    const response = { data: { data: ids }, status: 200, statusText: '', headers: {}, config }
    // Only the group with employee 1 gets the 404. It has to count as a group without rows, so
    // that 700, which is in another group, still arrives.
    if (ids.includes(1)) throw new AxiosError('', '', config, null, { ...response, status: 404 })
    return response
  })
  const people = Array.from({ length: 700 }, (_, place) => place + 1)
  expect((await readReport('report', { employee_id: people })).data).toContain(700)
})

test('lets heads who may not set incentives adjust the amounts of their reportees', async () => {
  const client = await openClient('/welcome', { as: 'manager' })
  // Replaces the rights after the sign-in and before the report opens, so the page starts without
  // any screen rights.
  session.store({ SCREEN_RIGHT_DATASET: '[]' })
  await client.show('/reports', IncentiveReport, {})
  await client.fill('Adjustment of Imran Sheikh', '70')
  await client.click('Save')
  await client.see('Saved Successfully!')
})

it('copies an adjustment only to rows that match the search', async () => {
  const client = await openClient('/welcome', { as: 'manager' })
  await client.show('/reports', IncentiveReportWithOutPayOut, {})
  // Finding this field means that the rows have loaded, so they can be counted. The empty text
  // enters no amount.
  await client.fill('Adjustment of Imran Sheikh', '')
  const rows = [...document.querySelectorAll('tbody tr')].map((row) => row.textContent)
  // Has to be counted before the search hides the other rows.
  const own = rows.filter((text) => text.includes('Imran Sheikh')).length
  await client.fill('Search', 'Imran')
  await client.missAfterwards('Farah Khan')
  await client.fill('Adjustment of Imran Sheikh', '70')
  await client.click('Copy the adjustment of Imran Sheikh to all below')
  await client.see(`Save (${own})`)
  // Makes sure that there were enough rows of other people. Otherwise the number on the button
  // would be the same if the search were ignored.
  expect(rows.length).toBeGreaterThan(own + 1)
})

// The second value lists what has to be clicked, in this order, to reach the table. The last one
// is the type under which the adjustments are saved.
test.each([
  [IncentiveReportWithOutPayOut, [], 'get_usp_incentive_reportWithOutPayOut', 'AppraisalBasedWithOUTPayOut'],
  [IncentiveReport, [], 'get_usp_incentive_report', 'AppraisalBased'],
  [IncentiveReport, ['Goal Based'], 'get_non_appraisals_incentive_report', 'NonAppraisalBased'],
  [MyIncentives, ['Table'], 'get_usp_incentive_report', 'AppraisalBased'],
  [MyIncentives, ['Goal Based', 'Table'], 'get_non_appraisals_incentive_report', 'NonAppraisalBased'],
])(
  'report %# loads the amounts of all reportees, and saves adjustments under its own type',
  async (page, ways, address, kind) => {
    const backend = createBackend()
    const isOwn = page === MyIncentives
    if (isOwn && kind === 'NonAppraisalBased') {
      const { emp_id, kpi_id } = backend.rows('non_appraisal_incentive')[0]!
      const targets = backend
        .rows('set_target')
        .filter((row) => row.emp_id === emp_id && row.kpi_id === kpi_id)
      // The current date decides which of these periods are reported.
      for (const { year } of targets) {
        // Nothing is typed in for the user's own goals, so the adjustments must exist beforehand.
        // Covering all quarters of each target year means that the test passes on any date within
        // those years.
        for (const sub_type of ['Q1', 'Q2', 'Q3', 'Q4']) {
          const earned = { emp_id, kpi_id, year, sub_type, type_of_reports: kind }
          backend.insert('incentive_report', { ...earned, adjustment: '70.00' })
        }
      }
    }
    const client = await openClient('/welcome', { backend, as: 'manager' })
    await client.show('/reports', page, {})
    for (const way of ways) await client.click(way)
    if (!isOwn) await client.fill('Adjustment of Imran Sheikh', '70')
    await client.click('Save')
    if (isOwn && kind === 'AppraisalBased') {
      // Nothing is saved before the user has seen how this changes what is paid.
      const question = await client.beside('Change these amounts?')
      await question.see(/Imran Sheikh, Q\d: 1,500\.00 instead of 8,000\.00/)
      // The first click on "Save" must only open the question. The request may follow after the
      // second click, which is inside the question.
      expect(client.sent('POST', 'tapi/incentive_report_multiple_insert')).toEqual([])
      await question.click('Save')
    }
    await client.see('Saved Successfully!')

    const { query } = client.sent('GET', `tapi/${address}`)[0]!
    expect(query.getAll('employee_id[]')).toHaveLength(8)
    // The user's own page sends a fixed text instead of a year, while the other reports send one
    // such as 2026-27.
    expect(query.get('selected_curr_finyear')).toMatch(isOwn ? 'no_selected_curr_finyear' : /^\d{4}-\d\d$/)
    // Only this report leaves the paging to the server. The others ask for all rows at once.
    expect(query.has('page')).toBe(page === IncentiveReport)
    const { body } = client.sent('POST', 'tapi/incentive_report_multiple_insert')[0]!
    // A request can save several adjustments, so one record of the right type is enough here.
    expect(body).toMatchObject({
      incentive__report: expect.arrayContaining([expect.objectContaining({ type_of_reports: kind })]),
    })
  },
)
