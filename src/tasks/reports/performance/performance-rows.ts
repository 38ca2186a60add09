import type { Share } from '@/kit/charts/share'
import { isBlank, type Id } from '@/kit/values/ids'

type Percentage = number | string | null

/** An employee with the compliance of their tasks. */
export interface EmployeeRow {
  dept_id: Id | null
  department_name: string | null
  assignedto: string
  assignedId: Id
  compliance_percentage: Percentage
}

export interface MonthRow {
  mnth: string
  compliance_percentage: Percentage
}

export interface TaskRow {
  task_name: string
  compliance_percentage: Percentage
}

const shareOf = (percentage: Percentage) => (isBlank(percentage) ? null : Number(percentage))

/** Returns the departments of the employees, without duplicates. */
export function departmentsOf(rows: readonly EmployeeRow[]): { id: Id; name: string }[] {
  const names = new Map<string, { id: Id; name: string }>()
  for (const { dept_id, department_name } of rows) {
    if (!isBlank(dept_id)) names.set(String(dept_id), { id: dept_id, name: department_name ?? '' })
  }
  return [...names.values()]
}

/** Returns the value of each month. The server repeats a month for each employee, with the same value. */
export const monthsOf = (rows: readonly MonthRow[]): Share[] =>
  [...new Map(rows.map((row) => [row.mnth, row.compliance_percentage]))].map(([name, percentage]) => ({
    name,
    value: shareOf(percentage),
  }))

export const tasksOf = (rows: readonly TaskRow[]): Share[] =>
  rows.map((row) => ({ name: row.task_name, value: shareOf(row.compliance_percentage) }))

/** Returns the text and colour of an employee's chip. If nothing was due yet, it has no colour. */
export function complianceChip(percentage: Percentage) {
  const share = shareOf(percentage)
  if (share === null) return { text: '-', color: undefined }
  const color = share < 50 ? 'error' : share < 80 ? 'warning' : 'success'
  return { text: `${share}%`, color }
}
