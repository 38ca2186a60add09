import { asFormer } from '@/frame/people/former'
import { useRecordList, type NamedRecord } from '@/frame/requests/record-list'
import { derivedList } from '@/kit/lists/listed-rows'

/** Returns the former users, who can still be approvers of a level. */
export const useFormerUsers = () =>
  useRecordList<NamedRecord>('users?active=false', { toRow: (user) => asFormer(user) })

/** Returns all users who can be approvers of a level, including those of other companies and former ones. */
export function useAllApprovers(former = useFormerUsers()) {
  const active = useRecordList('users?active=true')
  return derivedList(() => [...active.rows, ...former.rows], active, former)
}
