import { computed, ref, shallowRef, type Ref } from 'vue'
import { listOf } from '../requests/list-of'
import { logFailure } from '../requests/log'
import { latestOnly } from '../requests/requests'

/** Rows that the back end lists: empty until they have been read, and as they were when a later read fails. */
export interface ListedRows<Row> {
  rows: Row[]
  /** Number of records, over all pages; unknown until an answer has come. */
  readonly count?: number
  /** The first answer, or a newer one, is still to come. */
  readonly reading: boolean
  /** The last read has failed: rows that are missing may be there all the same. */
  readonly failed: boolean
  readAgain(): Promise<void>
}

export interface ListAnswer<Stored> {
  data: { data?: Stored[]; count?: number }
}

/** The state of a list, and `show`, which puts the answer of a read into it. The log knows the list by its name. */
export function useListedRows<Stored, Row = Stored>(
  name: string,
  toRow: (stored: Stored, index: number) => Row = (stored) => stored as unknown as Row,
) {
  const rows = shallowRef([]) as Ref<Row[]>
  const count = ref<number>()
  const failed = ref(false)
  const latest = latestOnly()
  const reading = computed(() => latest.waiting || (count.value === undefined && !failed.value))

  /** An answer that a newer read has overtaken is dropped. */
  async function show(asked: Promise<ListAnswer<Stored>>) {
    try {
      const answer = await latest(asked)
      if (!answer) return
      const data = listOf<Stored>(answer)
      rows.value = data.map(toRow)
      count.value = answer.data.count ?? data.length
      failed.value = false
    } catch (error) {
      failed.value = true
      logFailure(name, error)
    }
  }

  return { rows, count, failed, reading, show }
}
