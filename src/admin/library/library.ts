import { pageClient } from '@/frame/requests/http'
import { useRecordList, type NamedRecord } from '@/frame/requests/record-list'
import { derivedList, type ListedRows } from '@/kit/lists/listed-rows'
import { path } from '@/kit/requests/path'
import type { Id } from '@/kit/values/ids'
import { viewer } from './viewer'

export type Library = ReturnType<typeof useLibrary>

/** A picture by its name, and the file that shows it. */
export interface StoredPicture extends NamedRecord {
  file: string
}

/** The lists by which templates are tagged and found, as the page of the library reads them for whoever looks at it. */
export function useLibrary() {
  const who = viewer()
  const client = pageClient()
  const active = (table: string) => useRecordList(`api/${table}?active=true`, { client })
  return {
    who,
    client,
    images: useRecordList<StoredPicture>('api/image', { client }),
    roles: active('kpiroles'),
    industries: who.isOwner
      ? active('industry')
      : useRecordList(`api/${path`industry_all/${who.domain}/domain`}?active=true`, { client }),
    categories: active('tbl_tkt_service'),
    processes: active('process'),
  }
}

/** What a filter offers: everything, or one of the records by its name. */
export const withAll = (list: ListedRows<NamedRecord>) =>
  derivedList(
    () => [{ id: 0, name: 'All' }, ...list.rows.filter(({ name }) => name !== 'All').toSorted(byName)],
    list,
  )

const byName = (one: NamedRecord, other: NamedRecord) => (one.name ?? '').localeCompare(other.name ?? '')

/** Names for industries that are not on the list: tenants know those of their own only. */
export const otherIndustries = (ids: readonly Id[]) => ids.map((id) => ({ id, name: 'Other industries' }))
