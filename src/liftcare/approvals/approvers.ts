import { asFormer } from '@/frame/people/former'
import { useRecordList, type NamedRecord } from '@/frame/requests/record-list'
import { derivedList } from '@/kit/lists/listed-rows'

/** Everybody who can stand in a level, by name: colleagues of all companies, and users who have left. */
export function useAllApprovers() {
  const active = useRecordList('users?active=true')
  const former = useRecordList('users?active=false')
  const rows = (): NamedRecord[] => [...active.rows, ...former.rows.map(asFormer)]
  return derivedList(rows, active, former)
}
