import { asFormer } from '@/frame/people/former'
import { useRecordList, type NamedRecord } from '@/frame/requests/record-list'
import { derivedList } from '@/kit/lists/listed-rows'

/** Users who have left, and can still stand in a level. */
export const useFormerUsers = () =>
  useRecordList<NamedRecord>('users?active=false', { toRow: (user) => asFormer(user) })

/** Everybody who can stand in a level, by name: colleagues of all companies, and those who have left. */
export function useAllApprovers(former = useFormerUsers()) {
  const active = useRecordList('users?active=true')
  return derivedList(() => [...active.rows, ...former.rows], active, former)
}
