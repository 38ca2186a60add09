import { expect, test } from 'vitest'
import { createBackend } from '../../../../backend/backend'
import { openClient } from '../../../../test/client'

const period = { year: '2020-21', apptype: 'Quarterly', appflag: 'Q1' }

/** Somebody with two KPIs, rated by the one who is signed in. */
function prepare(raters: object) {
  const backend = createBackend()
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
  // The other KPI has come after the self-rating.
  const [first] = backend.rows('set_weightages').filter((row) => row.employee_id === employee_id)
  const { year, apptype: app_type, appflag: app_flag } = period
  const rated = { emp_id: employee_id, kpi_id: first!.kpi_id, year, app_type, app_flag }
  backend.insert('emp_appraisal_details', { ...rated, ...place, self_rating: 3, self_status: 1 })
  const asked = (personType: number) =>
    `/reportees_rating_updates/scorecard?itemObj=${encodeURIComponent(JSON.stringify({ ...period, employee_id, personType }))}`
  const stored = () =>
    backend.rows('emp_appraisal_details').filter((row) => row.emp_id === employee_id && row.active)
  return { backend, asked, stored }
}

test('stores every rating of a reportee once, although an answer was lost', async () => {
  const { backend, asked, stored } = prepare({ appraiser1: 1, reviewer: 2 })
  const client = await openClient(asked(1), { backend })
  await client.see('Total Weightage : 100.00 %')
  client.loseAnswer('POST', 'tapi/emp_appraisal_details')
  await client.click('Save')
  await client.see('Not all ratings were saved')
  await (await client.beside('Breakdowns')).click('Details')
  await client.fill('Appraiser 1 Rating: Breakdowns', '4')
  await client.see('Weighted Average Score : 1.60')
  await client.click('Save')
  await client.see('Saved Successfully. Please Submit The Appraisal')
  expect(stored()).toMatchObject([{ app1_status: 0 }, { app1_rating: '4', app1_status: 0 }])
})

test.each([
  ['somebody else', { appraiser1: 2, reviewer: 3 }, 'Only Appraiser 1 can rate Uma here.'],
  ['the reviewer', { appraiser1: 1, reviewer: 1 }, 'You rate Uma as reviewer.'],
])('shows the ratings of the first appraiser to %s without a way to change them', async (_, raters, text) => {
  const { backend, asked } = prepare(raters)
  const client = await openClient(asked(1), { backend })
  await client.see(text)
  expect([client.offers('Save'), client.offers('Submit')]).toEqual([false, false])
})

test('keeps the own ratings on the page until all of them are stored', async () => {
  const backend = createBackend()
  const cycle = { app_type: 'Quarterly', appr_period: 'Q4', app_cyc_flg: 'Current year', app_openflag: 1 }
  backend.insert('appraisal', { ...cycle, self_start_dt: '2020-01-01', entity_id: 1 })
  const client = await openClient('/profile', { backend })
  await client.click('View Appraisal')
  await client.click(`Q4 ${String(backend.rows('set_target').at(-1)!.year)}`)
  await client.see('Total Weightage : 100.00 %')
  client.fail('POST', 'tapi/emp_appraisal_details')
  await client.click('Save')
  await client.see('Not all ratings were saved, and the earlier ones no longer count.')
  await client.click('View Profile')
  await client.click('Stay')
  await client.click('Save')
  await client.see('Saved Successfully. Please Submit The Appraisal')
  const own = backend.rows('emp_appraisal_details').filter((row) => row.emp_id === 1 && row.app_flag === 'Q4')
  const kpis = own.filter(({ active }) => active).map(({ kpi_id }) => kpi_id)
  expect(kpis.length).toBeGreaterThan(1)
  expect(new Set(kpis).size).toBe(kpis.length)
})
