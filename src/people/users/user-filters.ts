import { useActiveRecords, useRecordList } from '@/frame/requests/record-list'
import { session } from '@/frame/session/session'
import { derivedList, type ListedRows } from '@/kit/lists/listed-rows'
import { isBlank, type Id } from '@/kit/values/ids'

/** An account in the list of users. */
export interface UserRow {
  id: Id
  name: string
  email: string
  designation_name: string | null
  department_name: string | null
  branch_name: string | null
  roles_list: string
  /** How many people report to this user. */
  parentUser: number | string
}

/** Filters in the column headings of the active users. */
export const userFilters = [
  { column: 'name', label: 'Name', key: 'name', none: 'no_name' },
  { column: 'email', label: 'Email', key: 'email', none: 'no_email' },
  { column: 'designation_name', label: 'Designation', key: 'des', none: 'no_designation_id' },
  { column: 'department_name', label: 'Department', key: 'dep', none: 'no_department_id' },
  { column: 'branch_name', label: 'Branch', key: 'branch', none: 'no_branch_id' },
] as const

interface Offer {
  id: Id
  name: string
}

/** Returns a function for the options of a filter. They are loaded when it is first called for the filter. */
export function useUserOffers(): (filter: string) => ListedRows<Offer> {
  const lists = new Map<string, ListedRows<Offer>>()
  const once = (name: string, create: () => ListedRows<Offer>) => {
    const list = lists.get(name) ?? create()
    lists.set(name, list)
    return list
  }
  const params = { active: true, entity_id: session.text('ENTITY_ID') }
  const users = () => once('name', () => useRecordList<UserRow>('users', { params }))
  const emails = (list: ListedRows<Offer>) =>
    derivedList(
      () =>
        (list.rows as UserRow[])
          .filter(({ email }) => !isBlank(email))
          .map(({ email }) => ({ id: email, name: email })),
      list,
    )
  const tables: Record<string, string> = { des: 'designation', dep: 'department', branch: 'branch' }

  return (filter) => {
    if (filter === 'name') return users()
    if (filter === 'email') return once('email', () => emails(users()))
    return once(filter, () => useActiveRecords<Offer>(tables[filter]!))
  }
}
