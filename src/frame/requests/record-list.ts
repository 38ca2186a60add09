import type { AxiosInstance, AxiosResponse } from 'axios'
import { computed, reactive, toValue, type MaybeRefOrGetter } from 'vue'
import { useListedRows, type ListedRows } from '@/kit/lists/listed-rows'
import { listOf } from '@/kit/requests/list-of'
import { wasRefused } from '@/kit/requests/refusals'
import { path } from '@/kit/requests/path'
import { fittingRows } from '@/kit/values/ids'
import { $tenant } from './http'
import { session } from '../session/session'

export interface NamedRecord {
  id: number
  name: string
}

interface Options<Stored, Row> {
  params?: MaybeRefOrGetter<Record<string, unknown>>
  client?: AxiosInstance
  /** The member of the answer that holds the records; empty where the answer is their list itself. */
  member?: string
  /** What the records belong to, such as `{ survey_id: 7 }`: the answer may hold those of others. */
  fitting?(): { [Field in keyof Stored]?: unknown }
  /** Said while there is no address: "Choose a department first". */
  waitsFor?: string
  /** Serves where the service answers no such list. */
  instead?(): readonly Stored[] | Promise<readonly Stored[]>
  /** What the list shows of a record. */
  toRow?(stored: Stored, index: number): Row
}

/**
 * All records behind an address; they are read at once. An address can follow from what is chosen: read again when that
 * changes. While it is empty there are no records.
 */
export function useRecordList<Row = NamedRecord, Stored = Row>(
  address: MaybeRefOrGetter<string>,
  { params, client = $tenant, member = 'data', fitting, waitsFor, instead, toRow }: Options<Stored, Row> = {},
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
    await show(question.url ? client.get(question.url, question).then(rowsOf, orInstead) : nothing)
  }
  const rowsOf = (answer: AxiosResponse) => ({
    data: { data: fittingRows(listOf<Stored>(answer, member), fitting?.() ?? {}) },
  })
  async function orInstead(error: unknown) {
    if (!instead || !wasRefused(error)) throw error
    return { data: { data: [...(await instead())] } }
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

/** The active records of a master in the current entity. */
export const useActiveRecords = <Row = NamedRecord, Stored = Row>(
  table: string,
  options?: Options<Stored, Row>,
) => useRecordList<Row, Stored>(activeRecords(table), options)

/** The same, read once. */
export const readActiveRecords = async <Row = NamedRecord>(table: string, client = $tenant) =>
  listOf<Row>(await client.get(activeRecords(table)))
