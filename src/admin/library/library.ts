import { pageClient } from '@/frame/requests/http'
import { useRecordList, type NamedRecord } from '@/frame/requests/record-list'
import { derivedList, inOwnOrder, type ListedRows } from '@/kit/lists/listed-rows'
import { path } from '@/kit/requests/path'
import type { Id } from '@/kit/values/ids'
import { viewer } from './viewer'

export type Library = ReturnType<typeof useLibrary>

/** A picture in the image library. */
export interface StoredPicture extends NamedRecord {
  file: string
}

/** Loads the lists that templates are tagged with and filtered by. Tenants get only their own industries. */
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

/** Returns the options of a filter: "All", then the records sorted by name. */
export const withAll = (list: ListedRows<NamedRecord>) =>
  inOwnOrder(
    derivedList(
      () => [{ id: 0, name: 'All' }, ...list.rows.filter(({ name }) => name !== 'All').toSorted(byName)],
      list,
    ),
  )

const byName = (one: NamedRecord, other: NamedRecord) => (one.name ?? '').localeCompare(other.name ?? '')

/** Returns fallback names for industries. Tenants load only their own, but a template can have others. */
export const otherIndustries = (ids: readonly Id[]) => ids.map((id) => ({ id, name: 'Other industries' }))
