import type { AxiosInstance, AxiosResponse } from 'axios'
import { computed, reactive, toValue, type MaybeRefOrGetter } from 'vue'
import { useListedRows, type ListedRows } from '@/kit/lists/listed-rows'
import { listOf, noneIfMissing } from '@/kit/requests/list-of'
import { wasRejected } from '@/kit/requests/rejections'
import { path } from '@/kit/requests/path'
import { matchingRows } from '@/kit/values/ids'
import { $tenant } from './http'
import { session } from '../session/session'

export interface NamedRecord {
  id: number
  name: string
}

export interface RecordListOptions<Stored, Row = Stored> {
  params?: MaybeRefOrGetter<Record<string, unknown>>
  client?: AxiosInstance
  /** The property of the response that contains the records. Empty if the response itself is the list. */
  member?: string
  /** Values that the records must have, such as `{ survey_id: 7 }`. The response may contain others. */
  fitting?(): { [Field in keyof Stored]?: unknown }
  /** Shown while there is no address, such as "Choose a department first". */
  waitsFor?: string
  /** Returns the records to use if the server rejects the request. By default, a 404 means that there are none. */
  instead?(error: unknown): readonly Stored[] | Promise<readonly Stored[]>
  /** Converts a record to a row of the list. */
  toRow?(stored: Stored, index: number): Row
}

/**
 * Loads all records from an address, in a single request. If the address depends on a choice, call
 * `readAgain` when that changes. While the address is empty, there are no records.
 */
export function useRecordList<Row = NamedRecord, Stored = Row>(
  address: MaybeRefOrGetter<string>,
  {
    params,
    client = $tenant,
    member = 'data',
    fitting,
    waitsFor,
    instead,
    toRow,
  }: RecordListOptions<Stored, Row> = {},
): ListedRows<Row> {
  const { show, ...listed } = useListedRows(toValue(address), toRow)
  let asked = ''

  async function readAgain() {
    const question = { url: toValue(address), params: toValue(params) }
    const previous = asked
    asked = client.getUri(question)
    if (asked !== previous) {
      // The previous rows do not fit the new request, so they can no longer be chosen.
      listed.rows.value = []
      listed.count.value = undefined
    }
    await show(question.url ? client.get(question.url, question).then(rowsOf, orInstead) : nothing)
  }
  const rowsOf = (answer: AxiosResponse) => ({
    data: { data: matchingRows(listOf<Stored>(answer, member), fitting?.() ?? {}) },
  })
  async function orInstead(error: unknown) {
    const rows = async () => {
      if (!instead || !wasRejected(error)) throw error
      return [...(await instead(error))]
    }
    return { data: { data: await noneIfMissing(rows()) } }
  }
  const nothing = Promise.resolve({ data: { data: [] } })

  readAgain()
  return reactive({
    ...listed,
    waitsFor: computed(() => (toValue(address) ? undefined : waitsFor)),
    readAgain,
  }) as ListedRows<Row>
}

const activeRecords = (table: string) => path`${table}?active=true&entity_id=${session.text('ENTITY_ID')}`

/** Loads the active records of a table in the current entity, as a list that can be reloaded. */
export const useActiveRecords = <Row = NamedRecord, Stored = Row>(
  table: string,
  options?: RecordListOptions<Stored, Row>,
) => useRecordList<Row, Stored>(activeRecords(table), options)

/** Returns the active records of a table in the current entity. */
export const readActiveRecords = async <Row = NamedRecord>(table: string, client = $tenant) =>
  listOf<Row>(await client.get(activeRecords(table)))
