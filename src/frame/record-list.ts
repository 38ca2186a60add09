import type { AxiosInstance, AxiosResponse } from 'axios'
import { reactive, toValue, type MaybeRefOrGetter } from 'vue'
import { useListedRows, type ListedRows } from '@/kit/lists/listed-rows'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { $tenant, pageClient } from './http'
import { session } from './session'

export interface NamedRecord {
  id: number
  name: string
}

interface Options<Stored, Row> {
  params?: MaybeRefOrGetter<Record<string, unknown>>
  /** By default that of the page on which the list is shown. */
  client?: AxiosInstance
  /** The member of the answer that holds the records; empty where the answer is their list itself. */
  member?: string
  /** What the list shows of a record. */
  toRow?(stored: Stored, index: number): Row
}

/**
 * All records behind an address; they are read at once. An address can follow from what is chosen: read again when that
 * changes. While it is empty there are no records.
 */
export function useRecordList<Row = NamedRecord, Stored = Row>(
  address: MaybeRefOrGetter<string>,
  { params, client = pageClient(), member = 'data', toRow }: Options<Stored, Row> = {},
): ListedRows<Row> {
  const { show, ...listed } = useListedRows(toValue(address), toRow)
  let asked = ''

  async function readAgain() {
    const question = { url: toValue(address), params: toValue(params) }
    const formerly = asked
    asked = client.getUri(question)
    if (asked !== formerly) {
      // Rows that answered another question are no choice any more.
      listed.rows.value = []
      listed.count.value = undefined
    }
    await show(question.url ? client.get(question.url, question).then(rowsOf) : nothing)
  }
  const rowsOf = (answer: AxiosResponse) => ({ data: { data: listOf<Stored>(answer, member) } })
  const nothing = Promise.resolve({ data: { data: [] } })

  readAgain()
  return reactive({ ...listed, readAgain }) as ListedRows<Row>
}

/** The active records of a master in the current entity. */
export const useActiveRecords = (table: string) =>
  useRecordList(path`${table}?active=true&entity_id=${session.text('ENTITY_ID')}`, { client: $tenant })
