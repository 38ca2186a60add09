import { useActiveRecords } from '@/frame/requests/record-list'
import { isBlank, sameId } from '@/kit/values/ids'
import type { CaseTaskRow } from './case-rows'

/** Returns a function that says who completed a task, or returns "" if that is unknown. */
export function useClosers() {
  const users = useActiveRecords('users')
  return ({ isStored, users_id }: Pick<CaseTaskRow, 'isStored' | 'users_id'>): string => {
    if (!isStored || isBlank(users_id)) return ''
    const closer = users.rows.find(({ id }) => sameId(id, users_id))
    return closer ? `Completed by ${closer.name}` : ''
  }
}
