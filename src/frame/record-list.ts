import { reactive, shallowRef, type Ref } from 'vue'
import { logFailure } from '@/kit/log'
import { path } from '@/kit/path'
import { latestOnly } from '@/kit/requests'
import { $http } from './http'
import { session } from './session'

export interface NamedRecord {
  id: number
  name: string
}

interface RecordList<Row> {
  rows: Row[]
  readonly reading: boolean
  readAgain(): Promise<void>
}

/** The records behind an address: empty until they have been read, and as they were when a later read fails. */
export function useRecordList<Row = NamedRecord>(
  address: string,
  params?: Record<string, unknown>,
): RecordList<Row> {
  const rows = shallowRef([]) as Ref<Row[]>
  const latest = latestOnly()

  async function readAgain() {
    try {
      const answer = await latest($http.get(address, { params }))
      if (answer) rows.value = answer.data.data ?? []
    } catch (error) {
      logFailure(address, error)
    }
  }

  readAgain()
  return reactive({
    rows,
    readAgain,
    get reading() {
      return latest.waiting
    },
  }) as RecordList<Row>
}

/** The active records of a master in the current entity. */
export const useActiveRecords = (table: string) =>
  useRecordList(path`${table}?active=true&entity_id=${session.text('ENTITY_ID')}`)
