import { expect, it } from 'vitest'
import { createBackend } from '../../backend'
import { signIn } from '../../testing'

it('adds up what somebody has reached in the year, by the way of each KPI', async () => {
  const backend = createBackend()
  const call = await signIn('Administrator', 'acme', backend)
  const { body } = await call('GET', '/tapi/get_usp_appraisal_mstr_creation_mstr_finyr?entity_id=1')
  const months: { monthname: string }[] = body.data
  expect(months.map(({ monthname }) => monthname).join()).toBe(
    'Apr,May,Jun,Jul,Aug,Sep,Oct,Nov,Dec,Jan,Feb,Mar',
  )

  const imran = backend.row('employee', { name: 'Imran' })
  const year = `${new Date().getFullYear() - 3}-${String(new Date().getFullYear() - 2).slice(-2)}`
  const asked = `entity_id=1&props_employeeId[]=${imran.id}&rating_superior=no_rating_superior_id&active_year=`
  const kpi = backend.insert('tbl_kpi_additions', {
    kpi_name: 'Waste',
    calc_method: 'avg',
    age_variance_formula: 'Target-Actual',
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
  backend.insert('monthly_actual', { ...pair, month: 'Sep', actual: '', entity_id: 1 })

  const score = await call('GET', `/tapi/get_YTD_targets_actuals?${asked}${year}`)
  const row = (score.body.data as { assigned_kpi: string }[]).find(
    ({ assigned_kpi }) => assigned_kpi === 'Waste',
  )
  expect(row).toMatchObject({ ytd_targets: 25, ytd_actuals: 50, ytd_variance: 50 })
  expect(row).toMatchObject({ expandRowDetailed: [{ jun_target: 10, jun_actual: 50, jun_ytd_variance: 20 }] })
})

it('asks for nothing without a result in the present month, nor before the KPI was given', async () => {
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
  expect(await targets()).toBe(80)
  backend.insert('monthly_actual', { emp_id: id, kpi_id, year: '2026-27', month: 'Jun', actual: 3 })
  expect(await targets()).toBe(120)

  const given = backend.row('employee_kpis', { employee_id: id, kpi_id })
  const april = backend
    .rows('monthly_actual')
    .find(
      (row) => row.emp_id === id && row.kpi_id === kpi_id && row.year === '2026-27' && row.month === 'Apr',
    )!
  await call('PUT', `/tapi/employee_kpis/${given.id}`, { employee_kpi: { effective_from: '2026-05-04' } })
  expect(await targets()).toBe(120)
  await call('PUT', `/tapi/monthly_actual/${april.id}`, { monthly__actual: { actual: '' } })
  expect(await targets()).toBe(80)
})
