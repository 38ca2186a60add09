import type { AxiosInstance } from 'axios'
import { useRecordList, type NamedRecord } from '@/frame/requests/record-list'
import type { ListedRows } from '@/kit/lists/listed-rows'
import { sameId, type Id } from '@/kit/values/ids'

/** Loads the designations and departments of the library. */
export function usePlaces(client: AxiosInstance, prefix = '') {
  const typed = (type: string) => useRecordList(`${prefix}admin_masters?active=true&type=${type}`, { client })
  return { designations: typed('Designation'), departments: typed('Department') }
}

export const nameIn = ({ rows }: { rows: readonly NamedRecord[] }, id: Id | null | undefined) =>
  rows.find((record) => sameId(record.id, id))?.name ?? ''

/** Returns the name of a template's designation. A template without one is for all designations. */
export const designationIn = (designations: ListedRows<NamedRecord>, id: Id | null | undefined) => {
  if (!id) return 'All designations'
  return nameIn(designations, id) || (designations.count === undefined ? '' : 'Inactive designation')
}
