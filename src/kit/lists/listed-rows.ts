import { computed, reactive, ref, shallowRef, watch, type Ref } from 'vue'
import { listOf } from '../requests/list-of'
import { logFailure } from '../requests/log'
import { latestOnly } from '../requests/latest-only'
import { ifFound } from '../requests/rejections'
import { NotListedError } from './not-listed'

/**
 * A list from the server. It is empty until it has been loaded, and keeps its rows if loading it again fails,
 * unless the server no longer offers the list.
 */
export interface ListedRows<Row> {
  rows: Row[]
  /** The number of records on all pages; undefined until the list has been loaded. */
  readonly count?: number
  /** Whether the list is loading, or still has to be loaded for the first time. */
  readonly reading: boolean
  /** Whether the last attempt to load the list has failed. Records may then be missing from `rows`. */
  readonly failed: boolean
  /**
   * The message if `failed` means that the server does not offer the list. Trying again does not help then.
   */
  readonly unavailable?: string
  /**
   * The message if the user has to choose something before there can be rows: "Choose a department first".
   */
  readonly waitsFor?: string
  /** Whether pick lists keep the order of the rows. By default, they sort long lists by name. */
  readonly keepsOrder?: boolean
  readAgain(): Promise<void>
}

/** What tables, cards and pick lists can show: plain rows, or a list from the server. */
export type Rows<Row> = readonly Row[] | ListedRows<Row>

/** Returns the rows of a list, or undefined if it has not been loaded. For `known` of `createOnce`. */
export const readRows = <Row>({ count, rows }: ListedRows<Row>): Row[] | undefined =>
  count === undefined ? undefined : rows

/** Returns the rows of a list once it has been loaded. After a failure, this loads it again. */
export async function loadedRows<Row>(list: ListedRows<Row>): Promise<Row[]> {
  if (list.failed) await list.readAgain()
  else if (list.reading) await new Promise((end) => watch(() => list.reading, end, { once: true }))
  if (list.failed) throw new Error('A list could not be loaded')
  return list.rows
}

/** Returns plain rows as a list that has been loaded. Other lists are returned as they are. */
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

type Source = Pick<
  ListedRows<unknown>,
  'count' | 'reading' | 'failed' | 'unavailable' | 'waitsFor' | 'readAgain'
>

/**
 * Returns a list made from others: some of their rows, or more about each. It is loaded once all others are.
 */
export function derivedList<Row>(rows: () => readonly Row[], ...sources: Source[]): ListedRows<Row> {
  const made = computed(rows)
  return reactive({
    rows: made,
    count: computed(() => (sources.some(({ count }) => count === undefined) ? undefined : made.value.length)),
    reading: computed(() => sources.some(({ reading }) => reading)),
    failed: computed(() => sources.some(({ failed }) => failed)),
    unavailable: computed(() => sources.find(({ unavailable }) => unavailable)?.unavailable),
    waitsFor: computed(() => sources.find(({ waitsFor }) => waitsFor)?.waitsFor),
    async readAgain() {
      await Promise.all([...new Set(sources)].map((source) => source.readAgain()))
    },
  }) as ListedRows<Row>
}

/** Makes pick lists show the rows in this order. See `keepsOrder`. */
export const inOwnOrder = <Row>(list: ListedRows<Row>): ListedRows<Row> =>
  Object.assign(list, { keepsOrder: true })

export interface ListAnswer<Stored> {
  data: { data?: Stored[]; count?: number }
}

/** Returns the response for `show`, or one without records after a 404. See `noneIfMissing`. */
export const emptyIfMissing = async <Stored>(
  asked: Promise<ListAnswer<Stored>>,
): Promise<ListAnswer<Stored>> => (await ifFound(asked)) ?? { data: { data: [], count: 0 } }

/**
 * Returns the state of a list, and `show`, which puts a response into it. The name is used in the log. The
 * responses for a paged list contain one page of the records, and their total.
 */
export function useListedRows<Stored, Row = Stored>(
  name: string,
  toRow: (stored: Stored, index: number) => Row = (stored) => stored as unknown as Row,
  { paged = false } = {},
) {
  const rows = shallowRef([]) as Ref<Row[]>
  const count = ref<number>()
  const failed = ref(false)
  const unavailable = ref<string>()
  const latest = latestOnly()
  const reading = computed(() => latest.waiting || (count.value === undefined && !failed.value))

  /** Ignores a response if there has been a newer request. */
  async function show(asked: Promise<ListAnswer<Stored>>) {
    try {
      const answer = await latest(asked)
      if (!answer) return
      const data = listOf<Stored>(answer)
      // Some pages come without the total, so the known one is kept.
      const total = answer.data.count ?? (paged ? count.value : data.length)
      if (total === undefined) throw new Error('The response contains a page, but no total')
      rows.value = data.map(toRow)
      count.value = Number(total)
      failed.value = false
      unavailable.value = undefined
    } catch (error) {
      failed.value = true
      unavailable.value = error instanceof NotListedError ? error.message : undefined
      if (unavailable.value) {
        rows.value = []
        count.value = undefined
      }
      logFailure(name, error)
    }
  }

  return { rows, count, failed, unavailable, reading, show }
}
