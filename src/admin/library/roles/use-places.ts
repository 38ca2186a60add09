import type { AxiosInstance } from 'axios'
import { useRecordList, type NamedRecord } from '@/frame/requests/record-list'
import type { ListedRows } from '@/kit/lists/listed-rows'
import { sameId, type Id } from '@/kit/values/ids'

/** The platform's own designations and departments. */
export function usePlaces(client: AxiosInstance, prefix = '') {
  const typed = (type: string) => useRecordList(`${prefix}admin_masters?active=true&type=${type}`, { client })
  return { designations: typed('Designation'), departments: typed('Department') }
}

export const nameIn = ({ rows }: { rows: readonly NamedRecord[] }, id: Id | null | undefined) =>
  rows.find((record) => sameId(record.id, id))?.name ?? ''

/** For whom a template is; only one without a designation is for all. */
export const designationIn = (designations: ListedRows<NamedRecord>, id: Id | null | undefined) => {
  if (!id) return 'All designations'
  return nameIn(designations, id) || (designations.count === undefined ? '' : 'Inactive designation')
}
