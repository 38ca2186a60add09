import { shownText } from '@/kit/values/dates'
import { isBlank, type Id } from '@/kit/values/ids'
import { sameText } from '@/kit/values/same-text'

export interface PhoneNumber {
  number?: string | null
  prefix?: string | null
}

/** A row of a chart: an employee with a route. Fields that are only displayed are left out. */
export interface ChartRow {
  area: string | null
  employee_id: Id
  designation: string | null
  official_no: PhoneNumber[] | null
  /** The routes that are grouped with this one, as a single string. */
  group_route?: string | null
  /** The location of the allotted area. */
  location_name?: string | null
  s_official_mobile?: PhoneNumber[] | null
}

export const joinNumbers = (numbers: readonly PhoneNumber[] | null | undefined): string =>
  (numbers ?? []).map(({ number }) => number || '_').join(', ')

export const joinWithPrefixes = (numbers: readonly PhoneNumber[] | null | undefined): string =>
  (numbers ?? [])
    .map(({ number, prefix }) => (number && prefix ? `${prefix} ${number}` : (number ?? '')))
    .join(', ')

/** Returns one row for each employee: the last one, in the position of the first. */
export const onePerEmployee = (rows: readonly ChartRow[]): ChartRow[] => [
  ...new Map(rows.map((row) => [String(row.employee_id), row])).values(),
]

export const countEmployees = (rows: readonly ChartRow[]): number => onePerEmployee(rows).length

/** Returns the distinct values of a field as filter options, with one option for rows without a value. */
export function distinctValues(rows: readonly object[], field: string) {
  const values = new Set(rows.map((row) => (Reflect.get(row, field) as Id | null | undefined) ?? ''))
  return [...values].map((value) => ({ id: value, name: isBlank(value) ? '-' : shownText(String(value)) }))
}

/** Whether the employee has a designation other than technician. The row is then highlighted. */
export const isHighlighted = ({ designation }: Pick<ChartRow, 'designation'>): boolean =>
  !isBlank(designation) && !sameText(designation, 'technician')
