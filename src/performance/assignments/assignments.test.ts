/*
 * Checks how KPIs are assigned, listed, ended and uploaded. All tests but the last drive a page
 * through a test client and then look at its text, the requests it sent or the backend's tables;
 * the last calls `planAssignmentUpload` directly. Cases are set up by inserting backend rows, and
 * the moment matters: a row inserted after the page has opened may be unknown to it.
 */
import { expect, it, test } from 'vitest'
import { createBackend } from '../../../backend/backend'
import { openClient } from '../../../test/client'
import { settle } from '../../../test/person'
import type { FirstSheet } from '@/kit/values/sheets'
import { planAssignmentUpload } from './assignment-upload'

it('assigns a new KPI to an employee once, even if a response is lost', async () => {
  const client = await openClient('/employee_kpi')
  await client.choose('Department', 'Service')
  await client.click('Assign KPIs')
  await client.see('Arjun Mehta')
  await client.click('Arjun Mehta')
  await client.see('Breakdowns')
  await client.click('KPI-2 - Breakdowns')
  // A date without a year is refused on saving. With the two-digit year below, it is stored as
  // 2026-01-31.
  await client.fill('Effective From', '31/1')
  await client.click('Save (1)')
  await client.see('Please enter valid date')
  await client.fill('Effective From', '31/1/26')
  // The page cannot know whether the first save was stored. Saving again must succeed and still
  // leave one row, where a blind repetition would leave two.
  client.loseResponse('POST', 'tapi/employee_kpis_bulk')
  await client.click('Save (1)')
  await client.see('This may not have been saved')
  await client.click('Save (1)')
  await client.see('Assigned Successfully')

  const arjun = client.backend.rows('employee').find(({ name }) => name === 'Arjun')
  const given = client.backend
    .rows('employee_kpis')
    .filter((row) => row.employee_id === arjun!.id && row.kpi_id === 2)
  expect(given).toHaveLength(1)
  expect(given[0]).toMatchObject({
    checked: true,
    department_id: arjun!.department_id,
    effective_from: '2026-01-31',
    effective_to: null,
  })
})

it('lets KPIs be ticked only after an employee has been selected', async () => {
  const client = await openClient('/employee_kpi')
  await client.choose('Department', 'Service')
  await client.click('Assign KPIs')
  await client.see('Kindly select an Employee to proceed')
  // This click comes too early and must tick nothing. The hint goes away only after the employee
  // has been selected.
  await client.click('KPI-2 - Breakdowns')
  await client.click('Arjun Mehta')
  await client.missAfterwards('Kindly select an Employee to proceed')
  expect(client.reads('Leave without saving?')).toBe(false)
  // One ticked KPI makes the label "Save (1)", so the plain label fits an empty selection.
  expect(client.offers('Save')).toBe(true)
})

it('does not assign a KPI again if the employee already has it in another department', async () => {
  const backend = createBackend()
  const { id: employee_id } = backend.row('employee', { name: 'Arjun' })
  // Sales is not the department chosen on the page, so a check limited to Service would overlook
  // the existing assignment.
  const { id: department_id } = backend.row('department', { name: 'Sales' })
  const client = await openClient('/employee_kpi', { backend })
  await client.choose('Department', 'Service')
  await client.click('Assign KPIs')
  await client.click('Arjun Mehta')
  // Inserted only after the employee has been selected, so that the page has to notice the
  // assignment later, at the latest on saving.
  backend.insert('employee_kpis', { employee_id, department_id, kpi_id: 2, checked: true, entity_id: 1 })
  await client.click('KPI-2 - Breakdowns')
  await client.click('Save (1)')
  await client.see('Already assigned: KPI-2 - Breakdowns')
  // The message alone is not enough: no request to assign may have been sent.
  expect(client.sent('POST', 'tapi/employee_kpis_bulk')).toEqual([])
})

it.each([
  ['KPIs', '/employee_kpi'],
  ['targets', '/set_target_ViewLanding'],
])('finds the %s of an employee who has changed the department', async (_, page) => {
  const backend = createBackend()
  const { id: employee_id } = backend.row('employee', { name: 'Arjun' })
  const { id: department_id } = backend.row('department', { name: 'Sales' })
  // The last target lends its other columns. Its id is taken out, so the copy does not reuse it.
  const { id: _id, ...target } = backend.rows('set_target').at(-1)!
  // The assignment carries Sales, while Arjun is found under Service. Filtering by Service must
  // therefore go by the employee's department, not by the one stored in the assignment.
  backend.insert('employee_kpis', { employee_id, department_id, kpi_id: 2, checked: true, entity_id: 1 })
  backend.insert('set_target', { ...target, emp_id: employee_id, kpi_id: 2 })
  const client = await openClient(page, { backend })
  await client.choose('Department', 'Service')
  await client.choose('Employee', 'Arjun Mehta')
  await client.click('Apply')
  await client.see('KPI-2 - Breakdowns')
})

it('counts the employees who have each KPI, and lists them', async () => {
  const backend = createBackend({ withProposals: false })
  const { id: department_id } = backend.row('department', { name: 'Service' })
  const { id: kpi_id } = backend.row('tbl_kpi_additions', { kpi_name: 'Attendance' })
  // The expected number is counted from the backend's own rows, so the test does not depend on how
  // many employees the sample data has.
  const people = backend
    .rows('employee_kpis')
    .filter((row) => row.kpi_id === kpi_id && row.department_id === department_id)
  const client = await openClient('/employee_kpi', { backend })
  await client.click('Employees per KPI')
  await client.choose('Department', 'Service')
  await client.click('Apply')
  await client.see(`Attendance ${people.length} View Users List`)
  // Clicks the first chip in the document. The list it opens must have as many entries as the
  // count shown beside the KPI.
  document.querySelector<HTMLElement>('.v-chip')!.click()
  await client.see(`Showing 1 to ${people.length} of ${people.length} entries`)
})

it('links to the KPI library if a department has no KPIs', async () => {
  const backend = createBackend()
  // A department inserted here has no KPIs, which gives the empty case.
  backend.insert('department', { name: 'Stores', entity_id: 1 })
  const client = await openClient('/employee_kpi', { backend })
  await client.choose('Department', 'Stores')
  await client.click('Assign KPIs')
  await client.see('No KPI belongs to this department yet')
  await client.click('KPI library')
  await client.at('/kpi_additions')
})

it('keeps a KPI with a weightage, and ends one without a weightage on the chosen date', async () => {
  const backend = createBackend()
  const { id: employee_id, department_id } = backend.row('employee', { name: 'Meera' })
  // This KPI gets neither a weightage nor a target, so it can be ended, unlike KPI-13, which has
  // both.
  const free = { employee_id, department_id, kpi_id: 2, checked: true, entity_id: 1 }
  const { id } = backend.insert('employee_kpis', free)
  const client = await openClient('/employee_kpi', { backend })
  await client.choose('Employee', 'Meera Iyer')
  await client.click('Apply')
  await (await client.beside('KPI-13 - Bills sent')).click('Delete')
  await client.see('Weightage is already assigned to the KPI and cannot be deleted')
  await client.see('Meera Iyer has a weightage and a target for KPI-13 - Bills sent.')
  await client.click('OK')

  await (await client.beside('KPI-2 - Breakdowns')).click('Delete')
  // The event has to be cancelable, because otherwise `preventDefault` would have no effect and
  // `defaultPrevented` would stay false. It bubbles so that handlers on outer elements get it too.
  const enter = new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true })
  document.querySelector('.v-dialog input')!.dispatchEvent(enter)
  expect(enter.defaultPrevented, 'Enter in the date does not press "Delete"').toBe(true)
  await client.click('Unassign')
  await client.see('Unassigned Successfully')
  // The row stays in the table and is only marked as ended. The date is today in UTC, which can
  // differ from the local day around midnight.
  expect(backend.rows('employee_kpis').find((row) => row.id === id)).toMatchObject({
    checked: false,
    effective_to: new Date().toISOString().slice(0, 10),
  })
  // `toMatchObject` also compares the length of arrays, so there must be exactly one history
  // entry. It says `checked: true` although the assignment has ended.
  expect(backend.rows('emplyoeekpi_history')).toMatchObject([{ empkpi_id: id, checked: true }])
})

it('says that a KPI with only a target does not count in ratings', async () => {
  const backend = createBackend()
  const { id: employee_id, department_id } = backend.row('employee', { name: 'Meera' })
  // Meera's target is copied to KPI 2 without adding a weightage, so the message must differ from
  // the one for a KPI that has both.
  const { id: _, ...target } = backend.row('set_target', { emp_id: employee_id })
  backend.insert('employee_kpis', { employee_id, department_id, kpi_id: 2, checked: true, entity_id: 1 })
  backend.insert('set_target', { ...target, kpi_id: 2 })
  const client = await openClient('/employee_kpi', { backend })
  await client.choose('Employee', 'Meera Iyer')
  await client.click('Apply')
  await (await client.beside('KPI-2 - Breakdowns')).click('Delete')
  await client.see(
    'Meera Iyer has a target for KPI-2 - Breakdowns. Without a weightage, the KPI does not count in ratings.',
  )
})

/**
 * The fields go to different places: `reviewer_status` to the rating, `rejected` to the failing
 * request as its status, and the others to the launched appraisal.
 */
interface Launch {
  reviewer_status?: number
  rejected?: number
  self_start_dt?: string | null
  inserted_at?: string
}

// The last value says whether "Delete" is offered. With `{}`, the ratings opened on 2020-01-01 and
// no reviewer has finished, so it is false; with a start in 2999 they have not opened, so it is
// true. The default date replaces only a missing value, so null reaches the backend as null.
it.each<[string, Launch, boolean]>([
  ['keeps a KPI while its employee is being rated', {}, false],
  ['keeps a KPI if the server does not say when its ratings open', { self_start_dt: null }, false],
  ['lets a KPI be deleted after the reviewer has finished', { reviewer_status: 1 }, true],
  ['lets a KPI be deleted before the ratings open', { self_start_dt: '2999-01-01' }, true],
  ['lets a KPI be deleted that was assigned after the rated period', { inserted_at: '2020-05-04' }, true],
  ['lets a KPI be deleted if the server does not list launched appraisals', { rejected: 403 }, true],
])('%s', async (_, { reviewer_status, rejected, self_start_dt = '2020-01-01', ...more }: Launch, free) => {
  const backend = createBackend()
  const launch = { app_type: 'Quarterly', appr_period: 'Q4', app_cyc_flg: 'Current year', app_openflag: 1 }
  backend.insert('appraisal', { ...launch, ...more, self_start_dt, entity_id: 1 })
  const { id: emp_id } = backend.row('employee', { name: 'Meera' })
  const { year } = backend.rows('set_target').at(-1)!
  const rating = { emp_id, kpi_id: 4, year, app_type: 'Quarterly', app_flag: 'Q4', entity_id: 1 }
  backend.insert('emp_appraisal_details', { ...rating, reviewer_status })
  const client = await openClient('/employee_kpi', { backend })
  if (rejected) client.fail('GET', 'tapi/launchedAppsforAppraisal', rejected)
  await client.choose('Employee', 'Meera Iyer')
  await client.click('Apply')
  const row = await client.beside('KPI-13 - Bills sent')
  // The button depends on the launched appraisals. Checking it before they have been requested and
  // the page has settled could pass or fail by chance.
  await expect.poll(() => client.sent('GET', 'tapi/launchedAppsforAppraisal')).toHaveLength(1)
  await settle()
  expect(row.offers('Delete')).toBe(free)
  // The explanation must appear in exactly those cases in which "Delete" is not offered.
  expect(client.reads('While employees are being rated')).toBe(!free)
})

it('assigns uploaded KPIs in the department of the employee', async () => {
  const client = await openClient('/employee_kpi')
  const { backend } = client
  const neha = backend.row('employee', { name: 'Neha' })
  const { id: subdepartment_id } = backend.insert('subdepartment', { name: 'North', entity_id: 1 })
  // The row keeps Neha's id and gives her a sub-department.
  backend.insert('employee', { ...neha, subdepartment_id })
  const { name } = backend.row('department', { id: neha.department_id })
  await client.click('Upload')
  // The sheet leaves SubDepartment blank and has no Effective From column. The stored
  // sub-department can therefore only come from the employee.
  const sheet = `Department,SubDepartment,Employee,Kpi\n${String(name)},,Neha Bansal,Breakdowns`
  await client.attach('Excel workbook', new File([sheet], 'kpis.csv', { type: 'text/csv' }))
  await client.see('KPIs assigned')
  expect(backend.rows('employee_kpis').at(-1)).toMatchObject({
    employee_id: neha.id,
    department_id: neha.department_id,
    subdepartment_id,
  })
})

test('accepts or rejects an uploaded sheet of assignments as a whole', () => {
  // North gets id 3 and South id 4, and all employees are placed in Sales and North. Two employees
  // share the name Ravi Kumar and differ only by number. The existing pair is employee 5 with KPI
  // 8, so it does not block KPI 7.
  const known = {
    departments: [
      { id: 1, name: 'Sales' },
      { id: 2, name: 'Service' },
    ],
    subdepartments: ['North', 'South'].map((name, index) => ({
      id: index + 3,
      name,
      department_name: 'Sales',
    })),
    employees: [
      { id: 5, name: 'Neha Bansal' },
      ...[1, 2].flatMap((id) => [
        { id, name: 'Ravi Kumar' },
        { id, name: `E${id} - Ravi Kumar` },
      ]),
    ],
    kpis: [{ id: 7, name: 'Orders won' }],
    places: [5, 1, 2].map((employee_id) => ({ employee_id, department_id: 1, subdepartment_id: 3 })),
    pairs: [{ employee_id: 5, kpi_id: 8 }],
  }
  // The small letters and the trailing space are deliberate differences from the known names and
  // must not prevent a match.
  const row = {
    department: 'sales',
    employee: 'neha bansal',
    kpi: 'Orders won ',
    effectivefrom: '05-03-2026',
  }
  const plan = (cells: Record<string, string | null>, ...more: Record<string, string | null>[]) => {
    // Numbering starts at 2, as row 1 of a sheet holds the headings.
    const rows = [cells, ...more].map((cells, index) => ({ number: index + 2, cells }))
    const sheet: FirstSheet = { headings: [], names: Object.keys(row), rows }
    return planAssignmentUpload(sheet, known, '2026-01-01')
  }
  // The date 05-03-2026 is read with the day first, as 5 March.
  const assigned = { employee_id: 5, subdepartment_id: 3, kpi_id: 7, effective_from: '2026-03-05' }
  expect(plan(row)).toMatchObject({ records: [assigned] })
  expect(plan({ ...row, department: 'Service' })).toMatchObject({
    refusal: 'Row 2, Department: neha bansal is not in Service',
  })
  // South is a known sub-department of Sales, so the lookup succeeds and only the comparison with
  // Neha's place refuses the row.
  expect(plan({ ...row, subdepartment: 'South' })).toMatchObject({
    refusal: 'Row 2, SubDepartment: neha bansal is not in South',
  })
  expect(plan({ ...row, effectivefrom: null })).toMatchObject({ records: [{ effective_from: '2026-01-01' }] })
  // The first of the two equal rows would be valid alone, but the second makes the whole sheet
  // fail.
  expect(plan(row, row)).toMatchObject({ refusal: 'Row 3, Kpi: Orders won is already assigned' })
  expect(plan({ ...row, effectivefrom: 'soon' })).toMatchObject({
    refusal: 'Row 2, Effective From: soon is not a date',
  })
  expect(plan({ ...row, employee: 'Nobody' })).toMatchObject({
    refusal: 'Row 2, Employee: Nobody is not available',
  })
  // A shared name is refused instead of picking one employee, and the message offers the numbered
  // names that would be accepted.
  expect(plan({ ...row, employee: 'Ravi Kumar' })).toMatchObject({
    refusal: 'Row 2, Employee: Ravi Kumar matches several: E1 - Ravi Kumar, E2 - Ravi Kumar',
  })
  // The second spelling has an en dash instead of a hyphen, and both must lead to employee 2.
  for (const employee of ['E2 - Ravi Kumar', 'E2 – Ravi Kumar'])
    expect(plan({ ...row, employee })).toMatchObject({ records: [{ employee_id: 2 }] })
})
