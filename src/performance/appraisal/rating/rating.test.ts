/*
 * Checks the rating rules on plain rows, then plays whole rating sessions in a client that talks
 * to a backend created for the test. `launched` opens Q4 for the signed-in user, employee 1, and
 * `prepare` adds a reportee with two KPIs. Failures are registered on the client before the action
 * that meets them, and the outcome is read from the page, the sent requests or the active rows of
 * the backend. Expected rows are compared by `toMatchObject`, which also compares the length of
 * arrays, so a rating stored twice fails the test.
 */
import { expect, test } from 'vitest'
import { createBackend, type Backend } from '../../../../backend/backend'
import type { Row } from '../../../../backend/engine/table'
import { openClient } from '../../../../test/client'
import { ratedRows, refusalOf, weighted, withoutDrafts, type RatedRow } from './rated-rows'

/** Creates a backend in which the last quarter of the current year is launched. */
function launched() {
  const backend = createBackend()
  const cycle = { app_type: 'Quarterly', appr_period: 'Q4', app_cyc_flg: 'Current year', app_openflag: 1 }
  // The start date is long past, so the ratings are open on whatever day the tests run.
  backend.insert('appraisal', { ...cycle, self_start_dt: '2020-01-01', entity_id: 1 })
  // The year comes from the existing targets instead of being fixed, because the ratings have to
  // belong to a year that has targets.
  const year = String(backend.rows('set_target').at(-1)!.year)
  /** Returns the active ratings of the signed-in user. */
  const own = () =>
    backend
      .rows('emp_appraisal_details')
      .filter((row) => row.emp_id === 1 && row.year === year && row.app_flag === 'Q4' && row.active)
  return { backend, period: { year, apptype: 'Quarterly', appflag: 'Q4' }, own }
}

/** Adds an employee with two KPIs and the given raters. The signed-in user is employee 1. */
function prepare(raters: object, self: object | null = { self_rating: 3, self_status: 1 }) {
  // The weightages 60 and 40 add up to 100, without which `refusalOf` would reject each attempt to
  // save. With `self` set to null, no rating is stored at all.
  const { backend, period } = launched()
  const place = { department_id: 1, entity_id: 1 }
  const { id: employee_id } = backend.insert('employee', { name: 'Uma', ...place, ...raters })
  for (const [kpi_name, weightage] of [
    ['Visits on time', 60],
    ['Breakdowns', 40],
  ]) {
    const { id: kpi_id } = backend.insert('tbl_kpi_additions', { kpi_name, entity_id: 1 })
    backend.insert('employee_kpis', { ...place, employee_id, kpi_id, checked: true })
    backend.insert('set_weightages', { ...place, employee_id, kpi_id, weightage })
  }
  // Only the first KPI has a self-rating, as if the second had been assigned later.
  const [first] = backend.rows('set_weightages').filter((row) => row.employee_id === employee_id)
  const { year, apptype: app_type, appflag: app_flag } = period
  const rated = { emp_id: employee_id, kpi_id: first!.kpi_id, year, app_type, app_flag }
  if (self) backend.insert('emp_appraisal_details', { ...rated, ...place, ...self })
  // `personType` is the number of the rater in `raters`: 1 for Appraiser 1 and 3 for the reviewer.
  // The whole selection travels as JSON in the address, so a test can open the page directly.
  const asked = (personType: number) =>
    `/reportees_rating_updates/scorecard?itemObj=${encodeURIComponent(JSON.stringify({ ...period, employee_id, personType }))}`
  // Deactivated rows are left out, so the result holds just the ratings that still count.
  const stored = () =>
    backend.rows('emp_appraisal_details').filter((row) => row.emp_id === employee_id && row.active)
  return { backend, asked, stored }
}

// 3 × 15.5 % is 0.465, exactly between two results, and has to become 0.47 for numbers and strings
// alike. A blank rating counts as 0.
test('rounds weighted scores half up', async () => {
  expect([weighted(3, 15.5), weighted('3', '15.5'), weighted(4, 60), weighted('', 40)]).toEqual([
    '0.47',
    '0.47',
    '2.40',
    '0.00',
  ])
})

test('treats a saved zero as a missing rating, but accepts an entered zero', () => {
  // The row has no `self_weightage`, so `ratedRows` fills in the 100. The check of the total then
  // passes, and only the rating decides about the refusal.
  const read = (self_rating: unknown) =>
    ratedRows([{ kpi_name: 'Visits', set_weightage_original: '100', self_rating } as unknown as RatedRow], [])
  const refused = (rows: RatedRow[]) => refusalOf(rows, 'self', true, 5) !== ''
  expect([0, '0.00', '', null, '3.00'].map((rating) => refused(read(rating)))).toEqual([
    true,
    true,
    true,
    true,
    false,
  ])
  // The entered zero is set after `ratedRows` has run, as in a form. Passing '0' through
  // `ratedRows` would turn it into the number 0, which means that there is no rating.
  const [row] = read('0.00')
  expect(refused([{ ...row!, self_rating: '0' }])).toBe(false)
})

// The status decides what a zero means. The employee has saved, with status 0, so "0.00" is kept.
// Appraiser 1 has no status, so their 0 is replaced by the original 16.
test('keeps a weightage of 0 that a rater has saved', () => {
  const row = { set_weightage_original: 16, self_weightage: '0.00', self_status: 0, app1_weightage: 0 }
  const [read] = ratedRows([row as unknown as RatedRow], [])
  expect(read).toMatchObject({ self_weightage: '0.00', app1_weightage: 16 })
})

// A rating is a draft while its status is not 1. The string '1' of Appraiser 2 counts as
// submitted, because the status is compared as a number.
test('hides ratings that others have not submitted', () => {
  const row = { self_rating: 4, self_status: 0, app1_rating: 1, app1_remarks: 'too weak', app1_status: 0 }
  const rows = [{ ...row, app2_rating: 3, app2_status: '1' }] as unknown as RatedRow[]
  expect(withoutDrafts(rows, ['self'])).toMatchObject([
    { self_rating: 4, app1_rating: null, app1_remarks: null, app2_rating: 3 },
  ])
  // Without a role of one's own, even the self-rating 4 is somebody else's draft.
  expect(withoutDrafts(rows, [])).toMatchObject([{ self_rating: null }])
})

test('refuses missing ratings, and names the highest rating if one is above it', () => {
  const row = { kpi_name: 'Visits', set_weightage_original: '100', self_rating: '6' } as unknown as RatedRow
  // The bound 0 stands for an unknown range. The rating 6 is refused in both cases, but there is
  // no highest rating to name in the second.
  expect([5, 0].map((bound) => refusalOf(ratedRows([row], []), 'self', true, bound))).toEqual([
    'Self Rating should not be more than Levels. The highest rating is 5.',
    'Self Rating should not be more than Levels',
  ])
  // Two rows of 50 keep the total at 100. The rating 6 is too high here as well, but the missing
  // one is reported, because that check comes first.
  const rated = { ...row, set_weightage_original: '50' }
  const unrated = { ...rated, self_rating: null }
  const refusal = refusalOf(ratedRows([rated, unrated], []), 'self', true, 5)
  expect(refusal).toBe('Please Enter The Rating ')
})

test('saves every rating of a reportee once, even if a response is lost', async () => {
  const { backend, asked, stored } = prepare({ appraiser1: 1, reviewer: 2 })
  const client = await openClient(asked(1), { backend })
  await client.see('Total Weightage : 100.00 %')
  // Breakdowns has no stored row yet, so its rating is created by a POST. The backend stores it,
  // but the page does not learn of this.
  client.loseResponse('POST', 'tapi/emp_appraisal_details')
  await client.click('Save')
  await client.see('Not all ratings were saved')
  // Visits on time is the KPI that is open at first, so the fields of Breakdowns have to be opened
  // before they can be filled.
  await (await client.beside('Breakdowns')).click('Details')
  await client.fill('Appraiser 1 Rating: Breakdowns', '4')
  // 4 × 40 % is 1.60. Visits on time has no rating yet and adds nothing.
  await client.see('Weighted Average Score : 1.60')
  await client.click('Save')
  await client.see('Saved Successfully. Please Submit The Appraisal')
  // A retry that created the rating again would leave three rows. The second row also has to
  // contain the 4 that was entered after the lost response.
  expect(stored()).toMatchObject([{ app1_status: 0 }, { app1_rating: '4', app1_status: 0 }])
})

// The address contains the employee, the period and the role. Going back has to restore all of it,
// or the page would not know whose ratings to show.
test('"Back" leads from the scorecard of a reportee to their ratings', async () => {
  const { backend, asked } = prepare({ appraiser1: 1, reviewer: 2 })
  const client = await openClient('/home', { backend })
  await client.goTo(asked(1))
  await client.click('Open the scorecard')
  await client.click('Go back')
  await client.at(asked(1))
})

test("rates by the tenant's base level if the department has none and the server answers 404", async () => {
  const { backend, asked } = prepare({ appraiser1: 1, reviewer: 2 })
  // The client starts on another page, so that the failure is in place before the ratings ask for
  // the level.
  const client = await openClient('/home', { backend })
  client.fail('GET', 'tapi/get_dept_base_rating/1/1', 404)
  await client.goTo(asked(1))
  await client.see('Total Weightage : 100.00 %')
  const [scorecard] = client.sent('GET', 'tapi/usp_view_scorecard_Manual')
  // The level marked with `changeflag` "Y" is the tenant's base level, which has to be sent with
  // the request for the scorecard.
  const { id } = backend.row('performance_rating', { changeflag: 'Y' })
  expect(scorecard!.query.get('rating_sept_id')).toBe(String(id))
})

test("never shows the targets of a different level if the department's level cannot be loaded", async () => {
  const { backend, asked } = prepare({ appraiser1: 1, reviewer: 2 })
  const level = 'tapi/get_dept_base_rating/1/1'
  const scorecards = () => client.sent('GET', 'tapi/usp_view_scorecard_Manual')
  const client = await openClient('/home', { backend })
  // Without a status of 404 this is a failure, not the answer that the department has no level.
  // The page must then stop and not fall back to the base level.
  client.fail('GET', level)
  await client.goTo(asked(1))
  await client.see('Try again')
  // Seeing "Try again" is not enough: a scorecard requested without the level could already have
  // brought the wrong targets.
  expect(scorecards()).toEqual([])
  await client.click('Try again')
  await client.see('Total Weightage : 100.00 %')
  expect(scorecards()[0]!.query.has('rating_sept_id')).toBe(true)

  // Self-ratings are shown even without the level. The scorecard beside them loads it, too.
  client.fail('GET', level)
  // One request uses up one failure, as the successful retry above shows, so the two requests for
  // the level need two of them.
  client.fail('GET', level)
  await client.goTo('/profile')
  await client.click('View Appraisal')
  await client.click('Q4')
  await client.see('Total Weightage : 100.00 %')
  // The first request was sent after the retry above. The second comes from the profile and has to
  // do without the level.
  expect(scorecards()[1]!.query.has('rating_sept_id')).toBe(false)
})

test('lets an appraiser complete a submission that has failed in part', async () => {
  const { backend, asked, stored } = prepare({ appraiser1: 1, reviewer: 2 })
  let client = await openClient(asked(1), { backend })
  await rate(client, ['Visits on time', 'Breakdowns'], 'Appraiser 1')
  // The first KPI already has a row, which is updated, so only the new row for Breakdowns fails.
  // That leaves one rating submitted and the other missing.
  client.fail('POST', 'tapi/emp_appraisal_details')
  await client.click('Submit')
  await client.see('Not all ratings were saved')

  // A new client on the same backend acts like a reload: what was typed is gone, and only the
  // stored rows remain.
  client = await openClient(asked(1), { backend })
  await rate(client, ['Breakdowns'], 'Appraiser 1')
  await client.click('Save')
  await client.see('Saved Successfully. Please Submit The Appraisal')
  // Saving must not turn the submitted rating back into a draft, so the first status stays 1 while
  // the second becomes 0.
  expect(stored()).toMatchObject([{ app1_status: 1 }, { app1_status: 0 }])
  await client.click('Ok')
  await client.click('Submit')
  await client.see('Great you have Scored!!')
  expect(stored()).toMatchObject([{ app1_status: 1 }, { app1_status: 1 }])
})

test('saves the ratings of a reportee once if they have rated another KPI in the meantime', async () => {
  const { backend, asked, stored } = prepare({ appraiser1: 1, reviewer: 2 })
  const client = await openClient(asked(1), { backend })
  await client.see('Total Weightage : 100.00 %')
  // Copies the submitted self-rating to the second KPI behind the back of the open page. The page
  // still believes that this KPI has no row.
  const { id: _, ...rated } = stored()[0]!
  const { kpi_id } = backend.rows('set_weightages').at(-1)!
  backend.insert('emp_appraisal_details', { ...rated, kpi_id })
  await client.click('Save')
  await client.see('Saved Successfully. Please Submit The Appraisal')
  // Two rows show that the appraiser's rating went into the employee's new row. A separate row
  // would make three, and an overwritten one would lose `self_status` 1.
  expect(stored()).toMatchObject(Array(2).fill({ self_status: 1, app1_status: 0 }))
})

// In the first case, employee 2 is the appraiser, not the signed-in user. In the second, employee
// 1 has both roles, and `ratedBy` then leaves only that of the reviewer.
test.each([
  ['someone else', { appraiser1: 2, reviewer: 3 }, 'Only Appraiser 1 can rate Uma here.'],
  ['the reviewer', { appraiser1: 1, reviewer: 1 }, 'You rate Uma as reviewer.'],
])("shows the first appraiser's ratings to %s, but read-only", async (_, raters, text) => {
  const { backend, asked } = prepare(raters)
  const client = await openClient(asked(1), { backend })
  await client.see(text)
  expect([client.offers('Save'), client.offers('Submit')]).toEqual([false, false])
})

// Appraiser 1 comes after the employee, and a saved rating with status 0 does not end the
// employee's turn any more than a missing one does.
test.each([
  ['nothing', null],
  ['something', { self_rating: 3, self_status: 0 }],
])('rejects raters who open the ratings by address before their turn, with %s saved', async (_, self) => {
  const { backend, asked } = prepare({ appraiser1: 1, reviewer: 2 }, self)
  const client = await openClient(asked(1), { backend })
  await client.see('Wait for the Employee Rating')
  expect([client.offers('Save'), client.offers('Submit')]).toEqual([false, false])
})

test('loads the ratings of an employee whose record does not contain its id', async () => {
  const { backend, asked } = prepare({ appraiser1: 1, reviewer: 2 })
  // Passes each request on to the backend and removes the first numeric `id` from the answer for a
  // single employee. Other answers stay unchanged.
  const handle: Backend['handle'] = async (request) => {
    const answer = await backend.handle(request)
    const isEmployee = /employee\/\d+$/.test(request.url)
    return isEmployee ? { ...answer, body: String(answer.body).replace(/"id":\d+,/, '') } : answer
  }
  const client = await openClient(asked(1), { backend: { ...backend, handle } })
  await client.see('Total Weightage : 100.00 %')
})

test('updates the suggested ratings before it loads them', async () => {
  const client = await openClient('/appraisal', { backend: launched().backend })
  // The request for the ratings may follow after the client has opened, so the test waits for it.
  // The update must have been sent by then, which the next line checks without waiting.
  await expect.poll(() => client.sent('GET', 'tapi/ratingAppraisalCheck')).toHaveLength(1)
  expect(client.sent('GET', 'tapi/on_load_to_suggested_rating_tables')).toHaveLength(1)
})

test('restores the selected role and period when the user returns from the ratings', async () => {
  const { backend, stored } = prepare({ appraiser1: 1, reviewer: 1 })
  const [first] = stored()
  // Finds the KPI without a self-rating. Once it has a copy of the first rating, the employee is
  // finished and the reviewer's turn begins.
  const { kpi_id } = backend
    .rows('set_weightages')
    .findLast(({ employee_id }) => employee_id === first!.emp_id)!
  backend.insert('emp_appraisal_details', { ...first, id: undefined, kpi_id })
  // A second period is needed, as otherwise Q4 would be selected without any choice to restore.
  const other = { app_type: 'Quarterly', appr_period: 'Q1', app_cyc_flg: 'Last year', app_openflag: 1 }
  backend.insert('appraisal', { ...other, self_start_dt: '2020-01-01', entity_id: 1 })
  const client = await openClient('/reportees_rating_updates', { backend })
  await client.click('Q1 ')
  await client.choose('Select Appraisal Type', 'Reviewer')
  await client.click('Q4 ')
  await client.fill('Search', 'Uma')
  await client.click('Score Now Uma')
  await client.see('Total Weightage : 100.00 %')
  await client.click('Back')
  await client.see('Uma')
  const asked = client.sent('GET', 'tapi/ratingAppraisalCheck').at(-1)!.query
  // The last request for the list was sent after the return. It has to ask for the reviewer,
  // number 3, and for Q4, both of which were chosen before.
  expect([asked.get('personType'), asked.get('appflag')]).toEqual(['3', 'Q4'])
})

test('begins with the period that opened last', async () => {
  const backend = createBackend()
  const cycle = { app_type: 'Quarterly', app_cyc_flg: 'Current year', app_openflag: 1, entity_id: 1 }
  // The order of the rows is mixed on purpose. Q3 has the latest start date that has passed, while
  // Q2 comes after it in the list and Q4 opens only in 2999.
  for (const [appr_period, self_start_dt] of [
    ['Q1', '2020-07-01'],
    ['Q3', '2021-01-01'],
    ['Q2', '2020-10-01'],
    ['Q4', '2999-01-01'],
  ])
    backend.insert('appraisal', { ...cycle, appr_period, self_start_dt })
  const client = await openClient('/reportees_rating_updates', { backend })
  await client.see('Q3 ')
  expect(document.querySelector('[role="tab"][aria-selected="true"]')?.textContent).toMatch(/^\s*Q3 /)
  const asked = client.sent('GET', 'tapi/ratingAppraisalCheck').map(({ query }) => query.get('appflag'))
  // A single request shows that no other period was loaded first and then replaced.
  expect(asked).toEqual(['Q3'])
})

test('offers the periods on a phone until one is selected', async () => {
  const { backend, period } = launched()
  const client = await openClient('/profile', { backend, width: 400 })
  await client.click('View Appraisal')
  await client.click(`Q4 ${period.year}`)
  await client.see(`Selected Period: Q4 ${period.year}`)
  // The selected period now appears only in the text above. Its button is gone until the user
  // returns to the list of periods.
  expect(client.offers(`Q4 ${period.year}`)).toBe(false)
  await client.click('Reviews in Process')
  expect(client.offers(`Q4 ${period.year}`)).toBe(true)
})

test('lists no one for a role without reportees, even if the server then answers 404', async () => {
  const client = await openClient('/reportees_rating_updates', {
    backend: prepare({ appraiser1: 1 }).backend,
  })
  await client.see('Uma')
  await client.choose('Select Appraisal Type', 'Reviewer')
  // Registered only after the role has changed, so that the list of Appraiser 1 still loads. Uma
  // has no reviewer, so the 404 means an empty list here, not an error.
  client.fail('GET', 'tapi/ratingAppraisalCheck', 404)
  await client.click('Search')
  await client.see('You have no one to rate in this role')
})

test('keeps self-ratings on the page until all of them are saved', async () => {
  const { backend, period, own } = launched()
  const client = await openClient('/profile', { backend })
  await client.click('View Appraisal')
  await client.click(`Q4 ${period.year}`)
  await client.see('Total Weightage : 100.00 %')
  // The previous ratings are deactivated before new ones are created. A refusal with 422 at this
  // first step means that nothing has changed.
  client.fail('GET', 'tapi/updatefalse_emp_appraisal_details', 422)
  await client.click('Save')
  await client.see('The ratings were not saved.')
  // After a lost response it is unknown whether the previous ratings were deactivated, so the
  // message says that they "may" no longer count.
  client.loseResponse('GET', 'tapi/updatefalse_emp_appraisal_details')
  await client.click('Save')
  await client.see('Not all ratings were saved, and the previous ones may no longer count.')
  // Here the deactivation succeeds and only a new rating fails, so the message can be definite.
  client.fail('POST', 'tapi/emp_appraisal_details')
  await client.click('Save')
  await client.see('Not all ratings were saved, and the previous ones no longer count.')
  // The ratings are still unsaved, so leaving has to be confirmed. "Stay" must keep them for the
  // last attempt.
  await client.click('View Profile')
  await client.click('Stay')
  await client.click('Save')
  await client.see('Saved Successfully. Please Submit The Appraisal')
  const kpis = own().map(({ kpi_id }) => kpi_id)
  // With a single KPI the next check would prove little. Each KPI may have one active rating only,
  // despite four attempts to save.
  expect(kpis.length).toBeGreaterThan(1)
  expect(new Set(kpis).size).toBe(kpis.length)
})

type Client = Awaited<ReturnType<typeof openClient>>

/** Returns the names of the KPIs for which the signed-in user is rated. */
const ownKpis = (backend: Backend) =>
  backend
    .rows('set_weightages')
    .filter(({ employee_id, active }) => employee_id === 1 && active)
    .map(({ kpi_id }) => String(backend.row('tbl_kpi_additions', { id: kpi_id }).kpi_name))

/** Rates KPIs. The first one without a rating is already open, and typing opens no other. */
async function rate(client: Client, [first, ...others]: readonly string[], rater = 'Self') {
  await client.fill(`${rater} Rating: ${first}`, '4')
  for (const name of others) {
    await (await client.beside(name)).click('Details')
    await client.fill(`${rater} Rating: ${name}`, '4')
  }
}

/** Rates the KPIs of the signed-in user, as if they had a different page open. */
function rateElsewhere({ backend, period }: ReturnType<typeof launched>, ratings: object) {
  // The rows go straight into the backend, so a page that is already open keeps showing the state
  // from before.
  const { year, apptype: app_type, appflag: app_flag } = period
  const rated = { emp_id: 1, year, app_type, app_flag, entity_id: 1, ...ratings }
  for (const { kpi_id } of backend
    .rows('set_weightages')
    .filter((row) => row.employee_id === 1 && row.active))
    backend.insert('emp_appraisal_details', { ...rated, kpi_id })
}

// In the first case the employee has already submitted elsewhere, so the old page is refused. In
// the second only an appraiser has begun, so the save succeeds but must leave the appraiser's
// rating alone.
test.each([
  [
    { self_rating: '4', self_status: 1, app1_rating: '5', app1_status: 0 },
    'You have already submitted them.',
  ],
  [{ app1_rating: '5', app1_status: 0 }, 'Saved Successfully. Please Submit The Appraisal'],
])('a self-rating from an old page keeps %s', async (ratings, message) => {
  const setup = launched()
  const client = await openClient('/profile', setup)
  await client.click('View Appraisal')
  await client.click(`Q4 ${setup.period.year}`)
  await client.see('Total Weightage : 100.00 %')
  rateElsewhere(setup, ratings)
  const { length } = setup.own()
  await client.click('Save')
  await client.see(message)
  // The number of rows was taken before saving. Replaced rows would lack the appraiser's 5, and
  // additional ones would change the length.
  expect(setup.own()).toMatchObject(Array(length).fill(ratings))
})

test('completes a self-rating that has failed in part after someone else has begun', async () => {
  const setup = launched()
  const client = await openClient('/profile', setup)
  await client.click('View Appraisal')
  await client.click(`Q4 ${setup.period.year}`)
  await client.see('Total Weightage : 100.00 %')
  await rate(client, ownKpis(setup.backend))
  rateElsewhere(setup, { app1_rating: '5', app1_status: 0 })
  // Each KPI now has a row with the appraiser's rating, so the self-ratings are written into these
  // rows by PUT. Nothing is deactivated, which is why the message says that the previous ones
  // still count.
  client.fail('PUT', `tapi/emp_appraisal_details/${setup.own()[0]!.id}`)
  await client.click('Submit')
  await client.see('Not all ratings were saved, and the previous ones still count.')
  await client.click('Submit')
  await client.see('Appraisal Saved Successfully.')
  const complete = { self_rating: '4', self_status: 1, app1_rating: '5' }
  expect(setup.own()).toMatchObject(setup.own().map(() => complete))
})

test('completes a self-rating if someone else begins after a part of it was saved', async () => {
  const setup = launched()
  const client = await openClient('/profile', setup)
  await client.click('View Appraisal')
  await client.click(`Q4 ${setup.period.year}`)
  await client.see('Total Weightage : 100.00 %')
  const names = ownKpis(setup.backend)
  await rate(client, names)
  // No one else has begun yet, so the ratings are created by POST. One of them fails, which leaves
  // one KPI without a row.
  client.fail('POST', 'tapi/emp_appraisal_details')
  await client.click('Submit')
  await client.see('Not all ratings were saved, and the previous ones no longer count.')
  const [{ id: _, ...rated }] = setup.own() as [Row]
  const kpis = setup.backend.rows('set_weightages').filter((row) => row.employee_id === 1 && row.active)
  const missing = kpis.find(({ kpi_id }) => !setup.own().some((row) => row.kpi_id === kpi_id))!
  // The appraiser's row for the missing KPI has no self-rating. The retry has to fill it in there
  // instead of creating a second row for the same KPI.
  const byAppraiser = { self_rating: null, self_status: null, app1_rating: '5', app1_status: 0 }
  setup.backend.insert('emp_appraisal_details', { ...rated, ...byAppraiser, kpi_id: missing.kpi_id })
  await client.click('Submit')
  await client.see('Appraisal Saved Successfully.')
  expect(setup.own().map(({ self_status }) => self_status)).toEqual(names.map(() => 1))
})

test('asks before the profile of another employee replaces unsaved ratings', async () => {
  const { backend, period } = launched()
  const client = await openClient('/profile', { backend })
  await client.click('View Appraisal')
  await client.click(`Q4 ${period.year}`)
  await rate(client, ['Attendance'])
  // A different query for the same profile keeps the ratings open.
  await client.goTo('/profile?flag=1')
  await client.see('Total Weightage : 100.00 %')
  // Not awaited yet, because the navigation waits for the answer to the question. Awaiting it here
  // would block the test before it can click "Stay".
  const leaving = client.goTo('/profile?logged_emp_id_reportees=4')
  await client.click('Stay')
  await leaving
  await client.see('Total Weightage : 100.00 %')
  const next = client.goTo('/profile?logged_emp_id_reportees=4')
  await client.click('Leave')
  await next
  await client.see('Imran Sheikh')
  expect(client.reads('Total Weightage')).toBe(false)
})

test('lets an employee complete a submission that has failed in part, after a reload', async () => {
  const { backend, period, own } = launched()
  // Each call opens a new client on the same backend, so the second one knows only what was
  // stored.
  const open = async () => {
    const client = await openClient('/profile', { backend })
    await client.click('View Appraisal')
    await client.click(`Q4 ${period.year}`)
    await client.see('Total Weightage : 100.00 %')
    return client
  }
  let client = await open()
  const names = ownKpis(backend)
  await rate(client, names)
  client.fail('POST', 'tapi/emp_appraisal_details')
  await client.click('Submit')
  await client.see('Not all ratings were saved')
  // One POST has failed, so exactly one KPI has no active rating.
  expect(own()).toHaveLength(names.length - 1)

  client = await open()
  expect(client.reads('Great you have Scored!!')).toBe(false)
  // The first POST was the one that failed, so the first KPI is the one that still needs a rating.
  await rate(client, names.slice(0, 1))
  // The last rating is stored although its response is lost. The submission has to recognise this
  // and report success.
  client.loseResponse('POST', 'tapi/emp_appraisal_details')
  await client.click('Submit')
  await client.see('Appraisal Saved Successfully.')
  await client.see('Great you have Scored!!')
  // One status for each KPI, all of them 1, shows that the ratings from before the reload were
  // kept and none was stored twice.
  expect(own().map(({ self_status }) => self_status)).toEqual(names.map(() => 1))
})
