/*
 * Checks how `planEmployeeImport` turns the rows of a sheet into employee records or refuses the
 * whole workbook. The tests pass small sheets through `plan`, which adds the headings, row numbers
 * and fixed lookups. A refusal gives a reason and places, while an accepted sheet gives records
 * together with lists of the values that need attention.
 */
import { describe, expect, it } from 'vitest'
import { columnName, type SheetValue } from '@/kit/values/sheets'
import { planEmployeeImport, type ImportLookups, type ImportPlan } from './employee-import'

/**
 * Contains deliberate traps: two people called Asha, "Night shift" in two departments with the
 * wrong one first, and department names with a comma or a dash.
 */
const lookups: ImportLookups = {
  entity_id: '1',
  employees: [
    { id: 1, name: 'Asha', email: 'asha@acme.co', empno: 'E001' },
    { id: 2, name: 'Asha', email: null },
    { id: 3, name: 'Meera', last_name: 'Iyer' },
  ],
  branches: [{ id: 10, name: 'Delhi' }],
  departments: [
    { id: 20, name: 'Service' },
    { id: 21, name: 'Sales, north' },
    { id: 22, name: 'Sales - south' },
  ],
  subdepartments: [
    { id: 31, name: 'Night shift', department_name: 'Sales' },
    { id: 30, name: 'Night shift', department_name: 'Service' },
    { id: 32, name: 'Counter', department_name: 'Sales, north' },
    { id: 33, name: 'Stall', department_name: 'Sales - south' },
  ],
  designations: [{ id: 40, name: 'Technician' }],
}
const HEADINGS = ['EMP ID', 'Name', 'Department', 'Designation', 'E-Mail']

/** Returns the plan for a sheet with the headings in its first row. */
function plan(lines: SheetValue[][], headings = HEADINGS) {
  const names = headings.map(columnName)
  // Numbers start at 2 because the headings occupy row 1. Cells missing at the end of a short line
  // become null.
  const rows = lines.map((line, index) => ({
    number: index + 2,
    cells: Object.fromEntries(names.map((name, column) => [name, line[column] ?? null])),
  }))
  // The fixed time and the constant 0.5 make `emp_up_id` predictable. Month 0 is January and
  // appears there as 1.
  const now = new Date(2026, 0, 5, 9, 7, 3, 4)
  return planEmployeeImport({ headings, names, rows }, lookups, now, () => 0.5)
}

describe('rejects the whole workbook because of', () => {
  const mandatory = 'Please fill the Mandatory Fields'
  // Some sheets break several rules to show which one is reported. In the first, E1 is repeated
  // and a name is missing, but the email in use wins. Likewise, a repeated number comes before a
  // repeated email, and two empty numbers count as repeated before they count as empty. Three or
  // more rows in sequence are shortened, as in "4-6", while two are written "2, 3".
  it.each<[string, SheetValue[][], string, string[]]>([
    [
      'an e-mail in use, in whatever case',
      [
        ['E1', 'Uma', '', '', 'uma@acme.co'],
        ['E1', null, '', '', ' Asha@ACME.co'],
      ],
      ' Asha@ACME.co is already exist',
      ['Row 3, E-Mail: Asha@ACME.co'],
    ],
    [
      'a number in use',
      [[' e001', 'Uma', '', '', 'uma@acme.co']],
      ' e001 is already exist',
      ['Row 2, EMP ID: e001'],
    ],
    ['an invalid e-mail', [['E1', 'Uma', '', '', 'uma']], 'E-mail must be valid', ['Row 2, E-Mail: uma']],
    [
      'a number twice',
      [
        ['E1', 'Uma', '', '', 'same@acme.co'],
        ['E2', 'Tom', '', '', 'same@acme.co'],
        ['E1', 'Eva', '', '', 'eva@acme.co'],
        ['E1', 'Ria', '', '', 'ria@acme.co'],
        ['E1', 'Sam', '', '', 'sam@acme.co'],
      ],
      ' Duplicate Employee Id found',
      ['Row 2, 4-6, EMP ID: E1'],
    ],
    [
      'an e-mail twice',
      [
        ['E1', 'Uma', '', '', 'same@acme.co'],
        ['E2', 'Tom', '', '', 'same@acme.co'],
      ],
      ' Duplicate Employee email found',
      ['Row 2, 3, E-Mail: same@acme.co'],
    ],
    [
      'two empty numbers, which are the same number',
      [
        [null, 'Uma', '', '', 'uma@acme.co'],
        [null, 'Tom', '', '', 'tom@acme.co'],
      ],
      ' Duplicate Employee Id found',
      ['Row 2, 3, EMP ID: empty'],
    ],
    [
      'empty mandatory cells',
      [
        ['E1', ' ', '', '', 'uma@acme.co'],
        [null, 'Tom', '', '', null],
      ],
      mandatory,
      ['Row 2, Name: empty', 'Row 3, EMP ID: empty', 'Row 3, E-Mail: empty'],
    ],
  ])('%s', (_, lines, refusal, places) => {
    expect(plan(lines)).toEqual({ refusal, places })
  })

  it('a missing column', () => {
    // Capitals in a heading do not matter, but "Empno" does not count as the number column, so
    // `empid` is reported as missing.
    const found = plan([['E1', 'Uma', 'uma@acme.co']], ['Empno', 'name', 'EMAIL'])
    expect(found).toEqual({ refusal: mandatory, places: ['Missing Columns: department,designation,empid'] })
  })
})

it('replaces names with ids despite other capitals or spaces, and reports those that match nothing', () => {
  const headings = [
    ...HEADINGS,
    'Branch',
    'Sub_Department',
    'Appraiser1',
    'Reporting To',
    'Gender',
    'Effective From Date',
  ]
  // Row 2 matches throughout, row 3 has an unknown branch and appraiser, and row 4 has an unknown
  // department and a date that cannot be read.
  const { records, unmatched, unplaced, doubtful } = plan(
    [
      [
        101,
        'Uma',
        'Service',
        'Technician',
        ' uma@acme.co ',
        'Delhi',
        'Night shift',
        'Asha',
        'Asha',
        'F',
        '05-02-2026',
      ],
      [
        'E2',
        'Tom',
        'service ',
        'Technician',
        'tom@acme.co',
        'Pune',
        null,
        'Asha Rao',
        null,
        null,
        new Date(2026, 1, 6),
      ],
      ['E3', 'Eva', 'Kitchen', null, 'eva@acme.co', null, null, 'Meera', 'Meera Iyer', null, 'February'],
    ],
    headings,
  ) as Extract<ImportPlan, { records: unknown }>

  // The numeric 101 becomes text. "Night shift" gets id 30 and not 31, because the row's
  // department is Service. "Asha" takes the first of two people with that name.
  expect(records[0]).toEqual({
    empno: '101',
    name: 'Uma',
    email: 'uma@acme.co',
    branch_id: 10,
    department_id: 20,
    subdepartment_id: 30,
    designation_id: 40,
    gender: 'F',
    appraisers: 1,
    appraiser1: 1,
    appraiser2: null,
    reporting_to: 1,
    entity_id: '1',
    emp_up_id: 'rep_to_2026_1_5_9_7_3_4_a',
    upload_flag: false,
    effectivefrom: '2026-02-05',
  })
  // An unknown branch stays undefined, whereas an empty cell becomes null. It does not set
  // `upload_flag`, since department and designation are both known.
  expect(records[1]).toMatchObject({
    department_id: 20,
    branch_id: undefined,
    appraiser1: null,
    gender: null,
    upload_flag: false,
    effectivefrom: '2026-02-06',
  })
  // Meera is found by her first name and by her full name.
  expect(records[2]).toMatchObject({ appraiser1: 3, reporting_to: 3, upload_flag: true, effectivefrom: null })
  // The entries are grouped by column, so row 4 can come before row 3.
  expect(unmatched).toEqual([
    'Row 3, Branch: Pune',
    'Row 4, Department: Kitchen',
    'Row 3, Appraiser1: Asha Rao',
    'Row 4, Effective From Date: February',
  ])
  // The unknown appraiser is absent from this list, although it is in `unmatched`.
  expect(unplaced).toEqual([
    'Row 3, Branch: Pune',
    'Row 4, Department: Kitchen',
    'Row 4, Effective From Date: February',
  ])
  // A name shared by two employees is still assigned, but reported, as the first match may be the
  // wrong person.
  expect(doubtful).toEqual(['Row 2, Appraiser1: Asha', 'Row 2, Reporting To: Asha'])
})

it.each<[empid: SheetValue, name: string, saved: string]>([
  ['E020', 'E020 - Uma Das', 'Uma Das'],
  ['E-20', 'E-20 – Uma Das', 'Uma Das'],
  [101, '101 - Uma Das', 'Uma Das'],
  ['E02', 'E020 - Uma Das', 'E020 - Uma Das'],
  ['E020', 'Uma E020 - Das', 'Uma E020 - Das'],
])('with the number %s, saves "%s" as "%s"', (empid, name, saved) => {
  // The number is removed only if the name starts with the whole of it, followed by a dash. E02 is
  // merely the beginning of E020, so that name stays as it is.
  expect(plan([[empid, name, '', '', 'uma@acme.co']])).toMatchObject({ records: [{ name: saved }] })
})

it('assigns no one to a sub-department of another department', () => {
  const line = (number: string, department: string | null) => [
    number,
    'Uma',
    department,
    'Technician',
    `${number}@acme.co`,
    'Counter',
  ]
  const { records, unmatched } = plan(
    [line('E1', 'Sales, north'), line('E2', 'Service'), line('E3', null)],
    [...HEADINGS, 'Sub_Department'],
  ) as { records: { subdepartment_id?: number }[]; unmatched: string[] }
  // "Counter" belongs to "Sales, north". It is refused for Service and reported, but accepted in
  // the row without a department, where nothing contradicts it.
  expect(records.map(({ subdepartment_id }) => subdepartment_id)).toEqual([32, undefined, 32])
  expect(unmatched).toEqual(['Row 3, Sub_Department: Counter'])
})

it('finds a department and its sub-department with another kind of dash', () => {
  // The sheet has a long dash where the lookup has a hyphen. The sub-department must be found too,
  // although it is tied to its department by name.
  const line = ['E1', 'Uma', 'Sales – south', 'Technician', 'uma@acme.co', 'Stall']
  expect(plan([line], [...HEADINGS, 'Sub_Department'])).toMatchObject({
    records: [{ department_id: 22, subdepartment_id: 33 }],
    unmatched: [],
  })
})

it('names the columns that are not imported, but contain values', () => {
  const headings = [...HEADINGS, 'Last Name', 'State', 'Location', 'Mobile', 'Gender']
  // Mobile is also not imported, but its cell is empty, so nothing is lost and it is not named.
  // Gender is imported and therefore not listed either.
  const line = ['E1', 'Uma', 'Service', 'Technician', 'uma@acme.co', 'Dev', 'Delhi', 'Saket', null, 'F']
  const found = plan([line], headings) as { records: object[]; leftOut: string }
  expect(found.leftOut).toBe('Columns not imported: Last Name, State, Location')
  expect(found.records[0]).not.toHaveProperty('state')
  expect(found.records[0]).not.toHaveProperty('location')
})
