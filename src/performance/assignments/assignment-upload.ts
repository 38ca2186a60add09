/*
 * Turns an uploaded sheet into new assignments or a refusal. The columns are checked first; then
 * each row has its names looked up and is compared with the employee's place, the date and the
 * pairs already taken. Rows are read in sheet order, because an accepted row adds its pair to the
 * set that later rows are checked against. A single faulty row refuses the whole sheet.
 */
import type { SheetPlan } from '@/kit/dialogs/SheetUpload.vue'
import { sameId, type Id } from '@/kit/values/ids'
import { columnName, type FirstSheet, type SheetRow } from '@/kit/values/sheets'
import { dayOf, textOf } from '@/kit/values/read-cells'
import { inDepartments, namedRecords, type Named } from '@/frame/masters/named-records'
import { rowFaults } from '../row-faults'
import { newAssignment, type Place } from './assignment'

/**
 * Only three of these are required: a sheet may lack SubDepartment and Effective From.
 */
export const ASSIGNMENT_HEADINGS = ['Department', 'SubDepartment', 'Employee', 'Kpi', 'Effective From']

export interface AssignmentLookups {
  departments: Named[]
  subdepartments: Named[]
  /** Each employee twice: by full name, and by number and name. */
  employees: Named[]
  kpis: Named[]
  /** The department of each employee. */
  places: Place[]
  /** The existing assignments. */
  pairs: { employee_id: Id; kpi_id: Id }[]
}

/** Returns the assignments in a sheet, which start today by default, or the first error of each row. */
export function planAssignmentUpload(
  { names, rows }: FirstSheet,
  known: AssignmentLookups,
  today: string,
): SheetPlan<object> {
  const missing = ['Department', 'Employee', 'Kpi'].filter((heading) => !names.includes(columnName(heading)))
  if (missing.length) return { refusal: `Missing columns: ${missing.join(', ')}` }

  const find = {
    Department: namedRecords(known.departments),
    SubDepartment: namedRecords(known.subdepartments),
    Employee: namedRecords(known.employees),
    Kpi: namedRecords(known.kpis),
  }
  // Ids become strings here and in the pairs, so 5 and "5" count as the same employee.
  const places = new Map(known.places.map((place) => [String(place.employee_id), place]))
  const pairOf = (employee: unknown, kpi: unknown) => `${employee} ${kpi}`
  const assigned = new Set(known.pairs.map(({ employee_id, kpi_id }) => pairOf(employee_id, kpi_id)))

  /** Returns the assignment in a row, or its first error. */
  function read({ number, cells }: SheetRow): object | string {
    const refuse = (heading: string, why: string) => `Row ${number}, ${heading}: ${why}`
    const ids: Partial<Record<string, Id>> = {}
    // The order of `find` decides which error a row reports: an unknown department hides an
    // unknown KPI.
    for (const [heading, lookUp] of Object.entries(find)) {
      const name = textOf(cells[columnName(heading)])
      if (!name && heading !== 'SubDepartment') return refuse(heading, 'is empty')
      if (!name) continue
      // The search for a sub-department is narrowed by the department named in the same row.
      const fits = heading === 'SubDepartment' ? inDepartments(textOf(cells.department)) : undefined
      const { id, fault } = lookUp(name, fits)
      if (fault !== undefined) return refuse(heading, fault)
      ids[heading] = id
    }
    const place = places.get(String(ids.Employee))
    const elsewhere = (heading: string) =>
      refuse(heading, `${textOf(cells.employee)} is not in ${textOf(cells[columnName(heading)])}`)
    if (!place || !sameId(place.department_id, ids.Department)) return elsewhere('Department')
    // A blank sub-department passes, and the assignment then takes the one from the employee's
    // place.
    if (ids.SubDepartment && !sameId(place.subdepartment_id, ids.SubDepartment))
      return elsewhere('SubDepartment')

    const from = cells[columnName('Effective From')] ?? null
    // A missing column and an empty cell both mean today, but text that is not a date is refused.
    const day = from === null ? today : dayOf(from)
    if (!day) return refuse('Effective From', `${textOf(from)} is not a date`)

    const pair = pairOf(ids.Employee, ids.Kpi)
    if (assigned.has(pair)) return refuse('Kpi', `${textOf(cells.kpi)} is already assigned`)
    // Added at once, so the same employee and KPI in row 3 are refused after row 2.
    assigned.add(pair)
    return newAssignment(place, ids.Kpi!, day)
  }
  const planned = rows.map(read)
  const faults = planned.filter((row) => typeof row === 'string')
  return faults.length ? rowFaults(faults) : { records: planned as object[] }
}
