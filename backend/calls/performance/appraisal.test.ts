/*
 * Checks the appraisal calls from the outside: who may give, read and set up ratings, which level
 * a result suggests, and which year a launched cycle rates. Requests go through the clients that
 * `signIn` returns for a role. Where a test also seeds or inspects rows, it creates a backend and
 * hands it to `signIn`, so that requests and direct access work on the same records.
 */
import { expect, it, test } from 'vitest'
import { createBackend } from '../../backend'
import { signIn } from '../../testing'

const period = { year: '2020-21', app_type: 'Quarterly', app_flag: 'Q1' }

it('accepts each rating only from the person who gives it', async () => {
  const backend = createBackend()
  const idOf = (name: string) => backend.row('employee', { name }).id
  const imran = await signIn('Technician', 'acme', backend)
  const vikram = await signIn('Manager', 'acme', backend)
  const meera = await signIn('User', 'acme', backend)
  // The fields come last, so a case can add ratings to the shared period or override part of it.
  const rating = (name: string, fields: object) => ({
    emp_appraisal_details: { emp_id: idOf(name), kpi_id: 2, ...period, ...fields },
  })
  const address = '/tapi/emp_appraisal_details'

  const own = await imran('POST', address, rating('Imran', { self_rating: 4, self_status: 1 }))
  expect(own.status).toBe(200)
  const { id } = own.body.data as { id: number }
  // Each request breaks one rule, and `Promise.all` keeps their order, so the statuses below can
  // be matched by position. None of them may leave a trace in the record.
  const refusals = await Promise.all([
    imran('PUT', `${address}/${id}`, rating('Imran', { app1_rating: 5 })),
    meera('PUT', `${address}/${id}`, rating('Imran', { self_rating: 1 })),
    vikram('PUT', `${address}/${id}`, rating('Imran', { app1_rating: 3, reviewer_rating: 3 })),
    // Vikram rates Meera too, but this record is not hers.
    vikram('PUT', `${address}/${id}`, rating('Meera', { app1_rating: 3 })),
    vikram('PUT', `${address}/${id}/inactivate`, {}),
    vikram('DELETE', `${address}/${id}`),
  ])
  // The three 403s are an employee giving the appraiser's rating, a colleague changing somebody
  // else's self rating, and an appraiser adding the reviewer's rating to his own. Naming another
  // employee than the record's is a 422, and ratings can be neither inactivated nor deleted, hence
  // the 404s.
  expect(refusals.map(({ status }) => status)).toEqual([403, 403, 403, 422, 404, 404])

  const key = `year=${period.year}&apptype=Quarterly&appflag=Q1&entity_id=1&employee_id=${idOf('Imran')}`
  // Reading is restricted too: a colleague who does not rate Imran may not see his scorecard.
  expect((await meera('GET', `/tapi/usp_view_scorecard_Manual?${key}`)).status).toBe(403)

  const first = await vikram('PUT', `${address}/${id}`, rating('Imran', { app1_rating: 3, app1_status: 0 }))
  expect(first.status).toBe(200)
  const stored = backend.rows('emp_appraisal_details').filter((row) => row.year === period.year)
  // A single row must remain, so the update changed the record and did not add another. The self
  // rating is still 4, not the 1 that was refused, and `app1_rating` is 3, not 5.
  expect(stored).toMatchObject([{ id, self_rating: 4, app1_rating: 3, active: true }])
})

test('lets only those who set up the appraisal cycle change the year and open ratings', async () => {
  const imran = await signIn('Technician')
  const writes = await Promise.all([
    imran('POST', '/tapi/appraisal_config', { appraisalconfig: { begin_date: '2020-01-01', entity: 1 } }),
    imran('POST', '/tapi/yeartype', { year_type: { yeartype: 'Calender', months: 'Jan', entity: 1 } }),
    imran('POST', '/tapi/appraisal_multiple_insert', { appraisal: [{ app_type: 'Monthly', entity: 1 }] }),
  ])
  expect(writes.map(({ status }) => status)).toEqual([403, 403, 403])
})

// The second column holds the targets of the levels in order, the third maps results to the
// expected level. If more is better, 44 has reached 40 but not 50, which gives level 4, and 5
// stays at level 1 although it misses even the lowest target. If less is better, 16 is within 20
// but not within 10, which is level 4 again.
test.each([
  ['more', [10, 20, 30, 40, 50], { 5: 1, 30: 3, 44: 4, 60: 5 }],
  ['less', [50, 40, 30, 20, 10], { 60: 1, 30: 3, 16: 4, 5: 5 }],
])('if %s is better, suggests the level that a result has reached', async (_, values, expected) => {
  const backend = createBackend()
  const call = await signIn('Administrator', 'acme', backend)
  const { id: emp_id } = backend.row('employee', { name: 'Imran' })
  const suggested = async (actual: string) => {
    // Each result gets a KPI of its own, because results of the same KPI would be summed. The KPI
    // states no direction; the two cases differ only in the order of their targets.
    const kpi = backend.insert('tbl_kpi_additions', { kpi_name: `Waste ${actual}`, calc_method: 'sum' })
    const pair = { emp_id, kpi_id: kpi.id, year: period.year, entity_id: 1 }
    backend.insert('employee_kpis', { employee_id: emp_id, kpi_id: kpi.id, checked: true, entity_id: 1 })
    const { id: set_target_id } = backend.insert('set_target', { ...pair, frequency: 'Quarterly' })
    const levels = backend.rows('performance_rating').filter(({ entity_id }) => entity_id === 1)
    // Gives the first level the first target, the second level the second, and so on. Targets and
    // result are both set for June, which lies in the Q1 that is asked for.
    levels.forEach(({ id: rating_id }, place) =>
      backend.insert('monthly_target', { ...pair, set_target_id, rating_id, jun: values[place] }),
    )
    backend.insert('monthly_actual', { ...pair, month: 'Jun', actual })
    const key = `year=${period.year}&apptype=Quarterly&appflag=Q1&entity_id=1&employee_id=${emp_id}`
    const { data } = (await call('GET', `/tapi/usp_view_scorecard_Manual?${key}`)).body
    return (data as { kpi_id: number; suggested_Rating: number }[]).find(({ kpi_id }) => kpi_id === kpi.id)
      ?.suggested_Rating
  }
  for (const [actual, level] of Object.entries(expected)) expect(await suggested(actual)).toBe(level)
})

test('rates the year in which a cycle was launched, even after that year has ended', async () => {
  // Months count from 0, so this is 20 March 2026. The backend calls the function each time, which
  // lets the test move the clock later without a new backend.
  let now = new Date(2026, 2, 20, 12)
  const backend = createBackend({ now: () => now })
  const call = await signIn('Administrator', 'acme', backend)
  const cycle = { app_type: 'Quarterly', app_openflag: 1, self_start_dt: '2026-03-20', entity: 1 }
  const launch = [
    { ...cycle, appr_period: 'Q3', app_cyc_flg: 'Current year' },
    { ...cycle, appr_period: 'Q4', app_cyc_flg: 'Last year' },
  ]
  await call('POST', '/tapi/appraisal_multiple_insert', { appraisal: launch })
  // On 2 April the next year has begun. If the year were derived from today instead of from the
  // launch, both names below would be a year too late.
  now = new Date(2026, 3, 2, 12)
  const employee_id = backend.row('employee', { name: 'Imran' }).id
  const { body } = await call('GET', `/tapi/launchedAppsforAppraisal?entity_id=1&employee_id=${employee_id}`)
  const named = (body.data as { year_reviews: string }[]).map(({ year_reviews }) => year_reviews)
  expect(named).toEqual(['Q3 2025-26', 'Q4 2024-25'])

  const asked = `entity_id=1&personType=0&employee_id=${employee_id}&appflag=Q3&apptype=Quarterly&year=2025-26`
  const gate = await call('GET', `/tapi/scoreNowcheckingratingAppraisal?${asked}`)
  // Only the Q3 cycle fits the period asked for. It is open by now because its start, 20 March,
  // has passed.
  expect(gate.body.launchapp).toHaveLength(1)
})
