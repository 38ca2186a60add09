import type { Chosen } from '@/kit/lists/narrowed-rows'
import { isBlank, type Id } from '@/kit/values/ids'

/** An account in the list of users. */
export interface UserRow {
  id: Id
  name: string
  email: string
  designation_id: Id | null
  designation_name: string | null
  department_id: Id | null
  department_name: string | null
  branch_id: Id | null
  branch_name: string | null
  roles_list: string
  /** How many people report to this user. */
  parentUser: number | string
}

/**
 * Filters in the column headings of the active users. Each offers the values that its column has in the
 * loaded rows.
 */
export const userFilters = [
  { column: 'name', label: 'Name', key: 'name', none: 'no_name', value: 'id' },
  { column: 'email', label: 'Email', key: 'email', none: 'no_email', value: 'email' },
  {
    column: 'designation_name',
    label: 'Designation',
    key: 'des',
    none: 'no_designation_id',
    value: 'designation_id',
  },
  {
    column: 'department_name',
    label: 'Department',
    key: 'dep',
    none: 'no_department_id',
    value: 'department_id',
  },
  { column: 'branch_name', label: 'Branch', key: 'branch', none: 'no_branch_id', value: 'branch_id' },
] as const

export interface Offer {
  id: Id
  name: string
}

/** Returns the filter options without duplicates. Chosen ones are kept even if no row contains them now. */
export const offersOf = (
  rows: readonly UserRow[],
  former: Readonly<Record<string, readonly Offer[]>>,
  chosen: Readonly<Record<string, Chosen>>,
): Record<string, Offer[]> =>
  Object.fromEntries(
    userFilters.map(({ key, column, value }) => {
      const kept = (former[key] ?? []).filter(({ id }) => [chosen[key]].flat().includes(id))
      const offers = new Map(kept.map((offer) => [offer.id, offer]))
      for (const row of rows) {
        const id = row[value]
        if (!isBlank(id)) offers.set(id, { id, name: row[column] ?? '' })
      }
      return [key, [...offers.values()]]
    }),
  )
