import type { AxiosInstance } from 'axios'
import { reactive, ref, shallowRef, type Ref } from 'vue'
import { logFailure } from '@/kit/requests/log'
import { path } from '@/kit/requests/path'
import { latestOnly } from '@/kit/requests/requests'
import { $http } from './http'
import { session } from './session'

export interface NamedRecord {
  id: number
  name: string
}

interface RecordList<Row> {
  rows: Row[]
  readonly reading: boolean
  /** The last read has failed: rows that are missing may be there all the same. */
  readonly failed: boolean
  readAgain(): Promise<void>
}

/** The records behind an address: empty until they have been read, and as they were when a later read fails. */
export function useRecordList<Row = NamedRecord>(
  address: string,
  { params, client = $http }: { params?: Record<string, unknown>; client?: AxiosInstance } = {},
): RecordList<Row> {
  const rows = shallowRef([]) as Ref<Row[]>
  const failed = ref(false)
  const latest = latestOnly()

  async function readAgain() {
    try {
      const answer = await latest(client.get(address, { params }))
      if (!answer) return
      rows.value = answer.data.data ?? []
      failed.value = false
    } catch (error) {
      failed.value = true
      logFailure(address, error)
    }
  }

  readAgain()
  return reactive({
    rows,
    failed,
    readAgain,
    get reading() {
      return latest.waiting
    },
  }) as RecordList<Row>
}

/** The active records of a master in the current entity. */
export const useActiveRecords = (table: string) =>
  useRecordList(path`${table}?active=true&entity_id=${session.text('ENTITY_ID')}`)
