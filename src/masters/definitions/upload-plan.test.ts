/*
 * Checks how planUpload turns a sheet into records to save, a refusal, or lists of rows left out.
 * The tests use the upload definitions of real masters, so a change to those columns can fail here
 * too. The local helper builds the parsed sheet from plain rows, and what is already on record is
 * passed in as lists, so no server takes part.
 */
import { describe, expect, it } from 'vitest'
import { columnName, type SheetValue } from '@/kit/values/sheets'
import { branch } from './branch'
import { department } from './department'
import { subdepartment } from './subdepartment'
import { targetType } from './target-type'
import type { Upload } from '@/frame/masters/definition'
import { planUpload } from '@/frame/masters/upload-plan'
import { service } from '@/helpdesk/services/service-master'

/**
 * The space after "Sales " is deliberate test data: the name must still match " sales" in a sheet.
 * The one parent, Delhi with id 7, stands in for whatever parent table a definition names, be it a
 * branch, a department or a unit.
 */
const known = {
  names: ['Sales ', 'Accounts'],
  parents: [{ id: 7, name: 'Delhi' }],
  named: { service_category: [{ id: 1, name: 'Rooms' }], department: [{ id: 2, name: 'Stores' }] },
}

/** Returns the plan for a sheet whose first row holds the headings. */
function plan([headings, ...lines]: SheetValue[][], upload: Upload = department.upload!, lists = known) {
  // Headings are normalised before cells are keyed by them, which is why "N.A.M.E" and "Name "
  // both serve as the name column.
  const names = headings!.map((heading) => columnName(String(heading)))
  // Rows are numbered as in the sheet: the headings are row 1, so the first line, at index 0, is
  // row 2. Lines shorter than the headings get null in the cells they lack.
  const rows = lines.map((line, index) => ({
    number: index + 2,
    cells: Object.fromEntries(names.map((name, column) => [name, line[column] ?? null])),
  }))
  return planUpload({ headings: headings!.map(String), names, rows }, upload, lists)
}

describe('a workbook is rejected', () => {
  it.each<[string, SheetValue[][], string, string[]]>([
    [
      'without a mandatory column',
      [['Names']],
      'Please fill the Mandatory Fields',
      ['Missing Columns: name'],
    ],
    [
      'with a name that an active record already has, in capitals or not',
      [
        ['N.A.M.E', 'Branch'],
        ['Stores', 'Delhi'],
        [' sales', 'Delhi'],
        ['sales', 'Pune'],
      ],
      department.upload!.taken,
      ['Row 3: sales', 'Row 4: sales'],
    ],
    [
      'with an empty mandatory cell',
      [
        ['Name', 'Branch'],
        ['Stores', 'Delhi'],
        [null, 'Delhi'],
        [null, 'Pune'],
      ],
      'Please fill the Mandatory Fields',
      ['Please fill:name (row 3, 4)'],
    ],
  ])('%s', (_, sheet, refusal, details) => {
    // A refusal applies to the whole workbook, so valid rows such as Stores yield no record
    // either.
    expect(plan(sheet)).toMatchObject({ refusal, details, records: [], orphans: [] })
  })
})

// Names within one sheet are compared by exact spelling, unlike the comparison with active
// records, which ignores capitals. "Stores" and "stores" therefore both become records, while the
// second "Stores" in row 4 counts as repeated.
it('creates one record for each spelling of a name, and leaves out rows with an unknown parent', () => {
  const { refusal, records, orphans, repeated } = plan([
    ['Name ', 'Branch', 'Remark'],
    ['Stores', 'Delhi', 'first'],
    ['stores', 'Delhi'],
    ['Stores', 'Delhi', 'again'],
    [101, 'Delhi'],
    ['Dispatch', 'delhi'],
  ])
  expect(refusal).toBeUndefined()
  expect(records.map(({ fields }) => fields)).toEqual([
    { name: 'Stores', branch_id: 7 },
    { name: 'stores', branch_id: 7 },
    { name: '101', branch_id: 7 },
  ])
  // Parents are matched with capitals: "delhi" isn't "Delhi", so row 6 becomes an orphan.
  expect(orphans).toMatchObject([{ row: 6, name: 'Dispatch' }])
  expect(repeated).toEqual([{ row: 4, name: 'Stores' }])
})

// Months count from 0 in the Date constructor, so this is 6 February in local time. Converting
// through UTC would give 5 February in zones ahead of it.
it('sends a date as the day that the sheet shows', () => {
  const { records } = plan(
    [
      ['Name', 'Location'],
      ['Pune', new Date(2026, 1, 6)],
    ],
    branch.upload,
  )
  expect(records).toMatchObject([{ fields: { name: 'Pune', location: '2026-02-06' } }])
})

it('reads the name from its own column, and accepts a target type without its unit', () => {
  const teams = plan(
    [
      ['Department', 'Sub Department'],
      ['Delhi', 'Night shift'],
    ],
    subdepartment.upload,
  )
  // The name must come from the second column here, not from the first or from any heading that
  // merely contains a similar word.
  expect(teams.records).toMatchObject([{ fields: { name: 'Night shift', department_id: 7 } }])

  const targets = plan(
    [
      ['Name', 'Uom'],
      ['Turnover', 'Delhi'],
      ['Visits', 'Days'],
    ],
    targetType.upload,
  )
  // "Delhi" is found as parent 7; "Days" is unknown, yet its row is kept with [null].
  expect(targets.records).toMatchObject([{ fields: { uom_id: [7] } }, { fields: { uom_id: [null] } }])
})

// Two sub-departments are called Night, and two users are Ravi once spaces and capitals are
// ignored. The first clash is settled by the row's department, the second can't be.
it('leaves out rows with ambiguous names, and looks for sub-departments within the department', () => {
  const asha = { id: 3, name: 'Asha' }
  const night = { name: 'Night', department_name: 'Sales' }
  const named = {
    ...known.named,
    users: [asha, { id: 4, name: 'Ravi' }, { id: 5, name: ' ravi' }],
    subdepartment: [
      { id: 6, ...night },
      { id: 7, ...night, department_name: 'Stores' },
    ],
  }
  const { records, orphans } = plan(
    [
      ['Name', 'Service_category', 'Department', 'Sub_departments', 'Person_incharge'],
      ['Lamps', 'Rooms', 'Stores', 'Night', 'Asha'],
      ['Doors', 'Rooms', 'Stores', 'Night', 'Asha, Ravi'],
    ],
    service.upload!,
    { ...known, named },
  )
  // Night under Stores has id 7; id 6 belongs to Sales.
  expect(records).toMatchObject([{ fields: { subdepartment_ids: [7], person_incharge: [3] } }])
  expect(orphans).toMatchObject([{ row: 3, unknown: ['Person_incharge: Ravi matches several'] }])
})

// The added column has a heading that differs from its field, which shows that the record's key
// comes from the definition.
it('saves a column in its field, whatever its heading', () => {
  const columns = [...branch.upload!.columns, { heading: 'Valid until', field: 'valid_until' }]
  const sheet = [
    ['Name', 'Location', 'Valid until'],
    ['Goa', 'Panaji', '2026-12-31'],
  ]
  expect(plan(sheet, { ...branch.upload!, columns }).records).toMatchObject([
    { fields: { name: 'Goa', location: 'Panaji', valid_until: '2026-12-31' } },
  ])
})

// Without the users column in the definition, Person_incharge in the sheet is ignored. The empty
// sub-department cell becomes an empty list instead of a refusal.
it('needs the column of an optional field, but no value in it', () => {
  const upload = {
    ...service.upload!,
    columns: service.upload!.columns.filter(({ named }) => named?.table !== 'users'),
  }
  const { records } = plan(
    [
      ['Name', 'Service_category', 'Department', 'Sub_departments', 'Person_incharge'],
      ['Lamps', 'Rooms', 'Stores', null, 'Asha'],
    ],
    upload,
  )
  expect(records).toMatchObject([
    { fields: { service_category_id: 1, department_ids: [2], subdepartment_ids: [] } },
  ])
})
