/*
 * Checks the KPI library, the KPI page and the upload. Tests of the screens open a client at a
 * path, act through visible labels, and then compare what was shown, sent or stored. Those that
 * need special rows or a server with fewer calls create the backend first and hand it to the
 * client. The rules for sheets are tested by calling planKpiUpload directly, with a small set of
 * known records.
 */
import { expect, it, test } from 'vitest'
import { createBackend } from '../../../backend/backend'
import { openClient } from '../../../test/client'
import type { FirstSheet } from '@/kit/values/sheets'
import { planKpiUpload } from './kpi-upload'

it('adds a KPI, rejects names that are taken, and edits the KPI in the library', async () => {
  const client = await openClient('/kpi_additions')
  await client.see('Visits done')
  await client.click('ADD')
  // Differs from the existing "Visits done" only in case and outer spaces, which must not make it
  // a new name.
  await client.fill('KPI name', ' visits DONE ')
  await client.choose('KPI type', 'Process')
  await client.choose('Unit of measure', 'Number')
  await client.choose('Departments', 'Service')
  await client.choose('Calculation method', 'Sum')
  await client.choose('Target mode', 'Manual')
  await client.click('Add')
  await client.see('Kpi Name Already exists!')
  await client.click('OK')
  // The refusal has to come before anything is posted.
  expect(client.sent('POST', 'tapi/tbl_kpi_additions')).toHaveLength(0)

  await client.fill('KPI name', 'Doors oiled')
  // The first attempt fails and the next click succeeds without filling in anything again, so the
  // dialog has to keep its entries.
  client.fail('POST', 'tapi/tbl_kpi_additions')
  await client.click('Add')
  await client.see('Not saved')
  await client.click('Add')
  await client.see('KPI Added Successfully!')
  await client.fill('Search', 'Doors')
  await client.see('Doors oiled')
  const [stored, ...others] = client.backend
    .rows('tbl_kpi_additions')
    .filter(({ kpi_name }) => kpi_name === 'Doors oiled')
  // The failed attempt must not have left a second row.
  expect(others).toEqual([])
  expect(stored).toMatchObject({ target_mode: 'manual', calc_method: 'sum' })
  // The dialog's form starts with a formula, but kpiBody removes the fields that only the page
  // shows. The stored row still has one, so the backend must have supplied it.
  expect(client.sent('POST', 'tapi/tbl_kpi_additions').at(-1)).not.toHaveProperty(
    'body.tbl_kpi_addition.age_variance_formula',
  )
  expect(stored).toMatchObject({ age_variance_formula: 'Target-Actual' })

  // An existing KPI cannot take the name of another one either.
  await client.click('Edit Doors oiled')
  await client.fill('KPI name', 'Visits done')
  await client.click('Update')
  await client.see('Kpi Name Already exists!')
  await client.click('OK')
  // This is the KPI's own name in another case. It is accepted, so the check has to leave out the
  // KPI being edited.
  await client.fill('KPI name', 'DOORS oiled')
  await client.click('Update')
  await client.see('KPI Updated Successfully!')
})

it('adds missing KPI types and units in the dialog for a new KPI, which keeps its entries', async () => {
  const client = await openClient('/kpi_additions', { as: 'hotelier' })
  await client.click('ADD')
  await client.fill('KPI name', 'Rooms cleaned')
  await client.click('Add KPI type')
  await client.fill('Kpi Type', 'Housekeeping')
  // The dialog for the KPI has an "Add" button as well, so the click is limited to the part beside
  // this title.
  await (await client.beside('Add Kpi Type')).click('Add')
  await client.see('Housekeeping saved')
  await client.click('Add Unit')
  await client.fill('Uom', 'Rooms')
  await (await client.beside('Add Uom')).click('Add')
  await client.see('Rooms saved')
  // Type and unit were never chosen by hand: saving a new one must also select it.
  const entries = ['KPI name', 'KPI type', 'Unit of measure'].map((field) => client.valueOf(field))
  expect(await Promise.all(entries)).toEqual(['Rooms cleaned', 'Housekeeping', 'Rooms'])
})

it('edits a KPI on its page if the server supports only the calls it has promised', async () => {
  const backend = createBackend({ withProposals: false })
  // The library's dialog has saved how actuals are entered, but not the switch of the page.
  const kpi = backend.insert('tbl_kpi_additions', {
    ...backend.row('tbl_kpi_additions', { kpi_name: 'Visits done' }),
    target_mode: 'automated',
    actual_updation: null,
  })
  // The empty switch is the point here. shownKpi turns it on because the mode is "automated", and
  // kpiBody turns it back into "automated". Without the first step, saving a new name would change
  // the mode to "manual".
  const client = await openClient(`/tbl_kpi_additions/edit/${kpi.id}`, { backend })
  await client.see('Edit KPI')
  // Waits for the saved name, so that the new one is not typed before the record has loaded.
  await expect.poll(() => client.valueOf('KPI name')).toBe('Visits done')
  await client.fill('KPI name', 'Visits made')
  await client.click('Update')
  await client.at('/kpi_additions')
  const shown = ['description', 'measures', 'dept_list', 'calc_method', 'age_variance_formula', 'target_mode']
  expect(backend.row('tbl_kpi_additions', { id: kpi.id })).toMatchObject({
    ...Object.fromEntries(shown.map((field) => [field, kpi[field]])),
    kpi_name: 'Visits made',
  })
})

it('says how many people keep a KPI that is inactivated, and counts each of them once', async () => {
  const backend = createBackend()
  const assigned = { kpi_id: backend.row('tbl_kpi_additions', { kpi_name: 'Visits done' }).id, checked: true }
  const holders = backend.rows('employee_kpis').filter((row) => row.kpi_id === assigned.kpi_id && row.checked)
  const { employee_id } = holders[0]!
  // Gives someone who already has the KPI a second assignment, in another row.
  backend.insert('employee_kpis', { ...assigned, employee_id, department_id: 3, entity_id: 1 })
  const client = await openClient('/kpi_additions', { backend })
  await client.click('Inactivate Visits done')
  // The holders were read before that insertion, but the number of people is still the same.
  // Counting rows instead would give at least one more.
  const people = new Set(holders.map((row) => row.employee_id)).size
  await client.see(`People with this KPI: ${people}.`)
})

/**
 * Numbers start at 2 because row 1 of a sheet holds the headings. Only the mandatory columns are
 * named, since planKpiUpload does not ask for the others.
 */
const sheetOf = (rows: Record<string, string | null>[]): FirstSheet => ({
  headings: [],
  names: ['kpiname', 'kpitype', 'uom', 'department', 'calculationmethodology'],
  rows: rows.map((cells, index) => ({ number: index + 2, cells })),
})
const known = {
  departments: [
    { id: 1, name: 'Sales' },
    { id: 2, name: 'Service' },
  ],
  subdepartments: [],
  units: [{ id: 3, name: 'Number' }],
  types: [{ id: 4, name: 'Process' }],
  names: ['Old'],
}

test('accepts an uploaded sheet as a whole, or rejects it with the row and column of the error', () => {
  // The cells differ from the known names in case and spaces on purpose: " number" must find unit
  // 3, and "Sales, SERVICE" departments 1 and 2. There is no target mode, so "manual" is expected.
  const row = {
    kpiname: 'New',
    kpitype: 'process',
    uom: ' number',
    department: 'Sales, SERVICE',
    calculationmethodology: 'sum',
  }
  expect(planKpiUpload(sheetOf([row]), known)).toMatchObject({
    records: [{ kpi_name: 'New', uom_id: 3, dept_list: [1, 2], target_mode: 'manual' }],
  })
  // Each case spoils one thing. In the first, both rows are valid alone, and the second is refused
  // for repeating the name.
  const refusals = [
    [[row, { ...row, kpiname: 'new ' }], 'Row 3, Kpi Name'],
    [[{ ...row, kpiname: 'OLD' }], 'Row 2, Kpi Name'],
    [[{ ...row, department: 'Sales,Moon' }], 'Row 2, Department: Moon'],
    [[{ ...row, uom: null }], 'Row 2, Uom'],
    [[{ ...row, kpitype: null }], 'Row 2, Kpi Type'],
    [[{ ...row, calculationmethodology: null }], 'Row 2, Calculation Methodology'],
  ] as const
  for (const [rows, refusal] of refusals)
    expect(planKpiUpload(sheetOf([...rows]), known)).toMatchObject({
      refusal: expect.stringContaining(refusal),
    })
  // Row 2 is valid but does not lead to records. Row 3 has two errors, of which only the empty
  // unit is listed.
  const wrong = [row, { ...row, kpiname: 'OLD', uom: null }, { ...row, kpiname: 'Other', uom: 'Moon' }]
  expect(planKpiUpload(sheetOf(wrong), known)).toMatchObject({
    details: ['Row 3, Uom: is empty', 'Row 4, Uom: Moon is not available'],
  })

  const way = (achievement: string) => planKpiUpload(sheetOf([{ ...row, achievement }]), known)
  expect(way('(Actual / Target) * 100')).toMatchObject({
    records: [{ age_variance_formula: 'Actual-Target' }],
  })
  // Close to the title accepted above, but not the same text, so it is refused rather than left
  // for the server to choose.
  expect(way('Actual/Target')).toMatchObject({ refusal: expect.stringContaining('Achievement %') })
})

it('saves uploaded KPIs one by one if the server cannot take them together', async () => {
  const backend = createBackend({ withProposals: false })
  const client = await openClient('/kpi_additions', { backend })
  await client.click('Upload')
  const sheet = [
    'Kpi Name,Kpi Type,Uom,Department,Calculation Methodology,Achievement %',
    'Doors oiled,Process,Number,Service,Sum,',
    'Lamps changed,Process,Number,Service,Sum,(Actual / Target) * 100',
  ].join('\n')
  // Hits the request for the first KPI. The second must be saved all the same, and the message has
  // to name both results.
  client.fail('POST', 'tapi/tbl_kpi_additions')
  await client.attach('Excel workbook', new File([sheet], 'kpis.csv', { type: 'text/csv' }))
  await client.see('Saved: Lamps changed.')
  await client.see('Not saved: Doors oiled.')
  const units = backend.row('uom', { name: 'Number' })
  expect(backend.row('tbl_kpi_additions', { kpi_name: 'Lamps changed' })).toMatchObject({
    uom_id: units.id,
    age_variance_formula: 'Actual-Target',
  })
})

it('finds a KPI from the template library by each of its industries', async () => {
  const backend = createBackend()
  // Leaves out the id, so that the copy does not carry that of the original.
  const { id: _, ...kpi } = backend.row('tbl_kpi_additions', { kpi_name: 'Visits done' })
  const industry_id_mutiple = backend.rows('industry').map(({ id }) => id)
  backend.insert('tbl_kpi_additions', {
    ...kpi,
    kpi_name: 'Adopted',
    kpi_industry: null,
    industry_id_mutiple,
  })
  // The copy has no kpi_industry, so the filter can find it only through its list of industries.
  const client = await openClient('/kpi_additions', { backend })
  await client.choose('Industry', 'Lifts and escalators')
  // Waits until the filter has removed the other KPI. Without this, "Adopted" could be seen in the
  // unfiltered list, which would prove nothing.
  await client.missAfterwards('Visits done')
  await client.see('Adopted')
})
