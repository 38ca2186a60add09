import { plainMarks } from '@/kit/values/alike'
import { global_getNowTime } from '@/kit/values/made-names'
import { groupByFirst } from '@/kit/values/groups'
import { isBlank, type Id } from '@/kit/values/ids'
import { NameMap, sameName } from '@/kit/values/named'
import { dayOf } from '@/kit/values/read-cells'
import { comparable } from '@/kit/values/same-text'
import { columnsLeftOut, type FirstSheet, type SheetRow, type SheetValue } from '@/kit/values/sheets'
import type { Named } from '@/frame/masters/named-records'
import { fullName } from '@/frame/people/user-name'
import { isEmail } from '../employee/email-rule'

/** Active records of the entity, with which the names in a workbook are looked up. */
export interface ImportLookups {
  entity_id: string | null
  employees: (Named & { last_name?: string | null; email?: string | null; empno?: string | null })[]
  branches: Named[]
  departments: Named[]
  subdepartments: Named[]
  designations: Named[]
}

/** The employees to import, or why the workbook is rejected and which cells are to blame. */
export type ImportPlan =
  | { refusal: string; places: string[] }
  /**
   * Cells that match nothing are left out and listed in `unmatched`. `unplaced` lists those of them in the
   * columns of `PLACES`. For cells that match several records, the first one is used, and they are listed in
   * `doubtful`. `leftOut` names the columns that are not imported.
   */
  | {
      records: ImportedEmployee[]
      unmatched: string[]
      unplaced: string[]
      doubtful: string[]
      leftOut: string
    }

export type ImportedEmployee = ReturnType<typeof importRecord>

const NEEDED_COLUMNS = ['name', 'department', 'designation', 'empid', 'email']
const NEEDED_CELLS = ['name', 'empid', 'email']
/** Columns that are imported as typed. */
const PLAIN_COLUMNS = ['skype', 'gender']
/** Columns that say where in the organisation an employee works, and since when. */
const PLACES = ['branch', 'department', 'subdepartment', 'designation', 'effectivefromdate']
const INCOMPLETE = 'Please fill the Mandatory Fields'

const text = (cell: SheetValue | undefined) => String(cell ?? '').trim()

/** Checks a workbook and returns the employees to import. The first check that fails rejects all of them. */
export function planEmployeeImport(
  sheet: FirstSheet,
  lookups: ImportLookups,
  now: Date,
  random: () => number,
): ImportPlan {
  const { names, headings, rows } = sheet
  const missing = NEEDED_COLUMNS.filter((column) => !names.includes(column))
  if (missing.length) return { refusal: INCOMPLETE, places: [`Missing Columns: ${missing.join(',')}`] }

  const place = (numbers: readonly number[], column: string, what: string) =>
    `Row ${inRuns(numbers)}, ${headings[names.indexOf(column)]}: ${what}`

  const emails = new Set(lookups.employees.map(({ email }) => email).filter(Boolean))
  const numbers = new Set(lookups.employees.map(({ empno }) => comparable(empno)).filter(Boolean))
  for (const [column, isStored] of [
    ['email', (cell: string) => emails.has(cell.toLowerCase())],
    ['empid', (cell: string) => numbers.has(comparable(cell))],
  ] as const) {
    const taken = rows.filter(({ cells }) => isStored(text(cells[column])))
    if (!taken[0]) continue
    return {
      refusal: `${taken[0].cells[column]} is already exist`,
      places: taken.map(({ number, cells }) => place([number], column, text(cells[column]))),
    }
  }

  for (const [column, refusal] of [
    ['empid', ' Duplicate Employee Id found'],
    ['email', ' Duplicate Employee email found'],
  ] as const) {
    const repeated = valuesOf(rows, column).filter(([, numbers]) => numbers.length > 1)
    if (repeated.length) {
      return { refusal, places: repeated.map(([value, numbers]) => place(numbers, column, value || 'empty')) }
    }
  }

  const empty = rows.flatMap(({ number, cells }) =>
    NEEDED_CELLS.filter((column) => !text(cells[column])).map((column) => place([number], column, 'empty')),
  )
  if (empty.length) return { refusal: INCOMPLETE, places: empty }

  const wrong = rows.filter(({ cells }) => !isEmail(text(cells.email)))
  if (wrong.length) {
    return {
      refusal: 'E-mail must be valid',
      places: wrong.map(({ number, cells }) => place([number], 'email', text(cells.email))),
    }
  }

  const find = finders(lookups)
  const placesWhere = (isMeant: (found: readonly unknown[]) => boolean, columns = Object.keys(find)) =>
    columns.flatMap((column) => {
      const all = find[column as keyof typeof find]
      const meant = rows.filter(({ cells }) => text(cells[column]) && isMeant(all(cells[column], cells)))
      return valuesOf(meant, column).map(([value, numbers]) => place(numbers, column, value))
    })
  return {
    records: rows.map(({ cells }) => importRecord(cells, find, lookups.entity_id, now, random)),
    unmatched: placesWhere((found) => !found.length),
    unplaced: placesWhere((found) => !found.length, PLACES),
    doubtful: placesWhere((found) => found.length > 1),
    leftOut: columnsLeftOut(
      sheet,
      (name) => name in find || [...NEEDED_COLUMNS, ...PLAIN_COLUMNS].includes(name),
    ),
  }
}

/** Returns the values in a column, each with the numbers of the rows that contain it. */
function valuesOf(rows: readonly SheetRow[], column: string): [string, number[]][] {
  const places = new Map<string, number[]>()
  for (const { number, cells } of rows) {
    const value = text(cells[column])
    const numbers = places.get(value)
    if (numbers) numbers.push(number)
    else places.set(value, [number])
  }
  return [...places]
}

/** Joins ascending row numbers. Three or more consecutive ones become a range: "2, 5-9". */
function inRuns(numbers: readonly number[]) {
  const runs: number[][] = []
  for (const number of numbers) {
    const run = runs.at(-1)
    if (run?.at(-1) === number - 1) run.push(number)
    else runs.push([number])
  }
  return runs.map((run) => (run.length > 2 ? `${run[0]}-${run.at(-1)}` : run.join(', '))).join(', ')
}

type Cells = SheetRow['cells']

/**
 * Returns a function that finds the ids of all records with the name in a cell, if they fit its row. If none
 * has exactly this name, case and surrounding spaces are ignored.
 */
function finder(records: readonly Named[], fits: (record: Named, cells: Cells) => boolean = () => true) {
  const namesakes = new NameMap(
    groupByFirst(records, ({ name }) => comparable(name)).map((rows) => [comparable(rows[0]!.name), rows]),
  )
  return (cell: SheetValue | undefined, cells: Cells): Id[] => {
    const fitting = (text(cell) && namesakes.get(comparable(cell))?.filter((one) => fits(one, cells))) || []
    const exact = fitting.filter(({ name }) => name === String(cell))
    return (exact.length ? exact : fitting).map(({ id }) => id)
  }
}

/** Whether a sub-department belongs to the department in a row. True if one of them names no department. */
const liesWithin = ({ department_name }: Named, { department }: Cells) =>
  !text(department) || isBlank(department_name) || sameName(department_name, department)

/** Returns a function for each column that finds what a cell refers to. */
function finders(lookups: ImportLookups) {
  const byFirstName = finder(lookups.employees)
  const byFullName = finder(lookups.employees.map((one) => ({ ...one, name: fullName(one) })))
  const employee: typeof byFirstName = (cell, cells) => {
    const found = byFirstName(cell, cells)
    return found.length ? found : byFullName(cell, cells)
  }
  return {
    branch: finder(lookups.branches),
    department: finder(lookups.departments),
    subdepartment: finder(lookups.subdepartments, liesWithin),
    designation: finder(lookups.designations),
    appraiser1: employee,
    appraiser2: employee,
    reviewer: employee,
    reportingto: employee,
    effectivefromdate: (cell: SheetValue | undefined) => [dayOf(cell) ?? []].flat(),
  }
}

/** Returns the name without the employee's own number, which exported lists put first: "E020 - Uma Das". */
function nameOf({ empid, name }: Cells) {
  const number = `${text(empid)} - `
  const isExported = plainMarks(text(name)).startsWith(plainMarks(number))
  return isExported ? text(name).slice(number.length) : text(name)
}

/** Returns the record to import. Without a department or a designation, it is marked as incomplete. */
function importRecord(
  cells: SheetRow['cells'],
  find: ReturnType<typeof finders>,
  entity_id: string | null,
  now: Date,
  random: () => number,
) {
  const first = (column: Exclude<keyof typeof find, 'effectivefromdate'>) =>
    find[column](cells[column], cells)[0]
  const department_id = first('department')
  const designation_id = first('designation')
  return {
    empno: text(cells.empid),
    name: nameOf(cells),
    branch_id: first('branch'),
    department_id,
    subdepartment_id: first('subdepartment'),
    designation_id,
    skype: cells.skype,
    gender: cells.gender,
    email: text(cells.email),
    appraisers: 1,
    appraiser1: first('appraiser1') ?? null,
    appraiser2: first('appraiser2') ?? null,
    reviewer: first('reviewer'),
    reporting_to: first('reportingto'),
    entity_id,
    emp_up_id: `${global_getNowTime('rep_to', now)}_${random().toString(20).slice(2, 12)}`,
    upload_flag: !department_id || !designation_id,
    effectivefrom: dayOf(cells.effectivefromdate),
  }
}
