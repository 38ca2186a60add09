import { shownText } from '@/kit/values/dates'
import { isBlank, type Id } from '@/kit/values/ids'
import { sameText } from '@/kit/values/same-text'

export interface PhoneNumber {
  number?: string | null
  prefix?: string | null
}

/** A technician with a route and what stands there; what is not named here is only shown. */
export interface ChartRow {
  area: string | null
  employee_id: Id
  designation: string | null
  official_no: PhoneNumber[] | null
  /** The routes that belong to this one. */
  group_route?: string | null
  /** Where the allotted area lies. */
  location_name?: string | null
  s_official_mobile?: PhoneNumber[] | null
}

export const joinNumbers = (numbers: readonly PhoneNumber[] | null | undefined): string =>
  (numbers ?? []).map(({ number }) => number || '_').join(', ')

export const joinWithPrefixes = (numbers: readonly PhoneNumber[] | null | undefined): string =>
  (numbers ?? [])
    .map(({ number, prefix }) => (number && prefix ? `${prefix} ${number}` : (number ?? '')))
    .join(', ')

/** Everybody once, in the place of the first row and with what the last one holds. */
export const onePerEmployee = (rows: readonly ChartRow[]): ChartRow[] => [
  ...new Map(rows.map((row) => [String(row.employee_id), row])).values(),
]

export const countEmployees = (rows: readonly ChartRow[]): number => onePerEmployee(rows).length

/** What the rows hold in a field, as entries of a pick list; rows that hold nothing there can be found too. */
export function distinctValues(rows: readonly object[], field: string) {
  const values = new Set(rows.map((row) => (Reflect.get(row, field) as Id | null | undefined) ?? ''))
  return [...values].map((value) => ({ id: value, name: isBlank(value) ? '-' : shownText(String(value)) }))
}

/** Whoever is no technician stands out. */
export const isHighlighted = ({ designation }: Pick<ChartRow, 'designation'>): boolean =>
  !isBlank(designation) && !sameText(designation, 'technician')
