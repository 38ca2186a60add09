import { computed, reactive, ref, shallowRef, type Ref } from 'vue'
import { listOf } from '../requests/list-of'
import { logFailure } from '../requests/log'
import { latestOnly } from '../requests/latest-only'

/** Rows that the back end lists: empty until they have been read, and as they were when a later read fails. */
export interface ListedRows<Row> {
  rows: Row[]
  /** Number of records, over all pages; unknown until an answer has come. */
  readonly count?: number
  /** The first answer, or a newer one, is still to come. */
  readonly reading: boolean
  /** The last read has failed: rows that are missing may be there all the same. */
  readonly failed: boolean
  /** Said while something has to be chosen before there can be rows: "Choose a department first". */
  readonly waitsFor?: string
  readAgain(): Promise<void>
}

/** What tables, cards and pick lists show: rows as they are, or a list that is read. */
export type Rows<Row> = readonly Row[] | ListedRows<Row>

/** The rows of a list that has been read: before that nobody knows them, for `known` of `createOnce`. */
export const readRows = <Row>({ count, rows }: ListedRows<Row>): Row[] | undefined =>
  count === undefined ? undefined : rows

/** Rows that did not have to be read are a list all the same. */
export const asList = <Row>(rows: Rows<Row>): ListedRows<Row> =>
  'readAgain' in rows
    ? rows
    : {
        rows: rows as Row[],
        count: rows.length,
        reading: false,
        failed: false,
        readAgain: () => Promise.resolve(),
      }

type Source = Pick<ListedRows<unknown>, 'count' | 'reading' | 'failed' | 'waitsFor' | 'readAgain'>

/** A list made out of others: some of their rows, or more about each. It is read once all of them are. */
export function derivedList<Row>(rows: () => readonly Row[], ...sources: Source[]): ListedRows<Row> {
  const made = computed(rows)
  return reactive({
    rows: made,
    count: computed(() => (sources.some(({ count }) => count === undefined) ? undefined : made.value.length)),
    reading: computed(() => sources.some(({ reading }) => reading)),
    failed: computed(() => sources.some(({ failed }) => failed)),
    waitsFor: computed(() => sources.find(({ waitsFor }) => waitsFor)?.waitsFor),
    async readAgain() {
      await Promise.all([...new Set(sources)].map((source) => source.readAgain()))
    },
  }) as ListedRows<Row>
}

export interface ListAnswer<Stored> {
  data: { data?: Stored[]; count?: number }
}

/**
 * The state of a list, and `show`, which puts the answer of a read into it. The log knows the list by its name. The
 * answers of a paged list hold one page of the records, and their total.
 */
export function useListedRows<Stored, Row = Stored>(
  name: string,
  toRow: (stored: Stored, index: number) => Row = (stored) => stored as unknown as Row,
  { paged = false } = {},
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
      // Some pages come without the total, which then is the one known before.
      const total = answer.data.count ?? (paged ? count.value : data.length)
      if (total === undefined) throw new Error('The answer holds a page, but not the total')
      rows.value = data.map(toRow)
      count.value = total
      failed.value = false
    } catch (error) {
      failed.value = true
      logFailure(name, error)
    }
  }

  return { rows, count, failed, reading, show }
}
