import type { AxiosInstance } from 'axios'
import { useRecordList, type NamedRecord } from '@/frame/requests/record-list'
import { sameId, type Id } from '@/kit/values/ids'

/** The platform's own designations and departments. */
export function usePlaces(client: AxiosInstance, prefix = '') {
  const typed = (type: string) => useRecordList(`${prefix}admin_masters?active=true&type=${type}`, { client })
  return { designations: typed('Designation'), departments: typed('Department') }
}

export const nameIn = ({ rows }: { rows: readonly NamedRecord[] }, id: Id | null | undefined) =>
  rows.find((record) => sameId(record.id, id))?.name ?? ''
