import type { Id } from '@/kit/values/ids'

/** An account as the lists of users show it. */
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
  /** How many report to this user. */
  parentUser: number
}

/** The filters in the heads of the active users: what they offer and under which key the choice is sent. */
export const userFilters = [
  { column: 'name', label: 'Name', key: 'name', value: 'id' },
  { column: 'email', label: 'Email', key: 'email', value: 'email' },
  { column: 'designation_name', label: 'Designation', key: 'des', value: 'designation_id' },
  { column: 'department_name', label: 'Department', key: 'dep', value: 'department_id' },
  { column: 'branch_name', label: 'Branch', key: 'branch', value: 'branch_id' },
] as const

export type UserFilter = (typeof userFilters)[number]['key']

/** What the reader of users expects where nothing is chosen; it could filter by role as well. */
export const NOTHING_CHOSEN: Record<UserFilter | 'role', string> = {
  name: 'no_name',
  email: 'no_email',
  des: 'no_designation_id',
  dep: 'no_department_id',
  branch: 'no_branch_id',
  role: 'no_role_id',
}

export interface Offer {
  id: Id
  name: string
}

/** The values of one column, each once; those chosen stay on offer when the rows no longer hold them. */
export function offersOf(
  { column, value }: (typeof userFilters)[number],
  rows: readonly UserRow[],
  former: readonly Offer[],
  chosen: readonly Id[],
): Offer[] {
  const offers = new Map(former.filter(({ id }) => chosen.includes(id)).map((offer) => [offer.id, offer]))
  for (const row of rows) {
    const id = row[value]
    if (id !== null && id !== '') offers.set(id, { id, name: row[column] ?? '' })
  }
  return [...offers.values()]
}
