import { computed, reactive, shallowRef } from 'vue'
import { fieldOf } from '../fields/pick-entries'
import { isLongWhole } from '../requests/batches'
import { listOf } from '../requests/list-of'
import { asList, useListedRows, type ListAnswer, type ListedRows, type Rows } from './listed-rows'
import { amountOf, narrowedRows, type Chosen } from './narrowed-rows'
import { firstQuery, lastPage, type ListQuery } from './record-rows'
import { useVisitState } from './visit-state'
import { plainMarks } from '../values/alike'
import { comparable } from '../values/same-text'

/** A parameter of the request that filters or searches the list. */
interface Word {
  /** The name of the parameter. */
  key: string
  /** Its value if nothing is chosen. */
  none: string
}

export interface ListFilter extends Word {
  label: string
  /** The column whose header contains the filter. Other filters have their own place on the screen. */
  column?: string
  /** Whether only one value can be chosen. */
  single?: boolean
  /** Whether the filter is a period with a first and a last day. */
  period?: boolean
  /** The labels of the two days of a period; "From" and "To" by default. */
  ends?: readonly [first: string, last: string]
  /** The fields with the title and the value of an entry; `name` and `id` by default. */
  itemTitle?: string
  itemValue?: string
  /** Whether entries can share a value, such as the blocks of a building. They are chosen together. */
  shared?: boolean
  /** Adds "Select All". Entries are then found by how they begin or, if none does, by any part of their text. */
  selectsAll?: boolean
  /** Finds entries by any part of their text, even with `selectsAll`. */
  findsInside?: boolean
  /** Whether the server does not know the filter: it then hides loaded rows by the value in its column. */
  narrows?: boolean
}

export interface Question {
  page: number
  size: number
  /** The parameters for the filters and the search text. */
  words: Record<string, unknown>
  /** False to ask for all records. `words` then says that nothing is chosen. */
  filtered: boolean
  /** Whether to ask for all matching records instead of one page. */
  whole: boolean
}

interface Definition<Stored, Row> {
  /** Identifies the list on its page and in the log. */
  name: string
  /**
   * Sends the request. Here the list adds its address, its fixed parameters and the names of page and size.
   */
  ask(question: Question): Promise<ListAnswer<Stored>>
  filters: readonly ListFilter[]
  /** The parameter for the search text, if the list can be searched. */
  text?: Word
  /**
   * Returns the text of a row. With this function, rows without the text being typed are hidden immediately.
   */
  textOf?(row: Row): string
  /** False if a response contains all matching records. The table then makes the pages. */
  paged?: boolean
  /** The number of rows per page at first. */
  size?: number
  toRow?(stored: Stored, index: number): Row
  /** Numbers the remaining rows again if a filter has hidden others. */
  numbered?(row: Row, index: number): Row
}

/** A list that the server sends one page at a time. */
export interface PagedList<Row> extends ListedRows<Row> {
  /** False if the list contains all matching records. The table then makes the pages. */
  readonly paged: boolean
  /** The page and the page size of the rows in view, and the text in the search field. */
  readonly query: ListQuery
  /** The search text by which the rows in view were found. */
  readonly text: string
  /** Sets the text in the search field. It is sent with the next search or page. */
  type(text: string): void
  /** Applies a new page, page size, order or search text. */
  follow(next: ListQuery): Promise<void>
}

export interface FilteredList<Row> extends PagedList<Row> {
  readonly filters: readonly ListFilter[]
  /** The values chosen in each filter. They apply from the next page or search on. */
  readonly chosen: Record<string, Chosen>
  /** Chooses values in a filter. `entries` are those that it offers. */
  choose(filter: ListFilter, value: Chosen, entries: Rows<unknown>): void
  /** The number of values chosen in each filter; after a failed search, of those that apply to the rows. */
  readonly badges: Record<string, number>
  /** Whether the last request was sent with the filters and the search text, even if they were empty. */
  readonly searched: boolean
  /** Whether filters or a search text limit the rows shown. */
  readonly filtered: boolean
  /** The text that the user is typing, if rows without it are hidden. The server has not searched for it yet. */
  readonly typed: string
  /** The selected rows, including those on other pages. */
  ticked: Row[]
  /**
   * Loads the list for the first time. It shows all records, or the search to which the user has come back.
   */
  start(): void
  /** Loads the current page with the chosen filters. */
  read(): Promise<void>
  /**
   * Loads the current page without filters. The chosen values stay, and apply again from the next page or
   * search on.
   */
  readUnfiltered(): Promise<void>
  /** Loads the first page with the chosen filters, and with a new search text if there is one. */
  search(text?: string): Promise<void>
  /** Applies the filters that the server does not know to the loaded rows. */
  narrow(): void
  /** All loaded rows, including hidden ones. */
  readonly unnarrowed: Row[]
  /** Clears the filters. The screen then has to reload the list. */
  clear(): void
  /** Clears the filters and loads the first page. */
  reset(): Promise<void>
  /**
   * Waits for a page that is still loading. The click on "Export" may have closed a filter, and so applied it.
   */
  loaded(): Promise<void>
  /** Returns all records with the filters of the rows in view, for an export. Throws if some are missing. */
  readWhole(): Promise<Row[]>
}

export const pagedOf = <Row>(list: ListedRows<Row>): PagedList<Row> | undefined =>
  'paged' in list && list.paged ? (list as PagedList<Row>) : undefined

/** Returns the list if it has its own filters. */
export const filteredOf = <Row>(list: ListedRows<Row>): FilteredList<Row> | undefined =>
  'badges' in list ? (list as FilteredList<Row>) : undefined

const nothing = (filters: readonly ListFilter[]): Record<string, Chosen> =>
  Object.fromEntries(
    filters.map(({ key, single, period }) => {
      if (period) return [key, { from: null, to: null }]
      return [key, single ? null : []]
    }),
  )

/**
 * Returns a list that the server filters, searches and pages. The host calls `start` or `read` to load it.
 */
export function useFilteredList<Stored, Row = Stored>({
  name,
  ask,
  filters,
  text,
  textOf,
  paged = true,
  size,
  toRow = (stored) => stored as unknown as Row,
  numbered = (row) => row,
}: Definition<Stored, Row>): FilteredList<Row> {
  const { show, ...listed } = useListedRows(name, toRow, { paged })
  const state = useVisitState(name, () => ({
    query: firstQuery(size),
    chosen: nothing(filters),
    /**
     * The filters in which all entries of a long list are chosen. The request then asks for everything, because
     * its address has no room for all ids.
     */
    wholes: {} as Record<string, boolean | undefined>,
    searched: false,
  }))
  const ticked = shallowRef<Row[]>([])

  const narrowing = filters.filter(({ narrows }) => narrows)
  const asked = filters.filter(({ narrows }) => !narrows)
  /** The values that apply to the rows in view, for the filters that the server does not know. */
  const narrowed = shallowRef<Record<string, Chosen>>({})
  const narrow = () => void (narrowed.value = { ...state.value.chosen })
  let newest: typeof state.value | undefined
  /** The request that has loaded the rows in view. */
  const shown = shallowRef<typeof state.value>()

  /** The text in the search field, until the rows for it have been loaded. Empty without `textOf`. */
  const typed = computed(() => {
    const { search } = state.value.query
    return textOf && search !== shown.value?.query.search ? plainMarks(comparable(search)) : ''
  })
  /** Hides rows that do not match the text being typed, or a filter that the server does not know. */
  function inView(records: Row[]): Row[] {
    const left = narrowing.length ? narrowedRows(records, narrowing, narrowed.value) : records
    const fitting = left.length < records.length ? left.map(numbered) : left
    return typed.value
      ? fitting.filter((row) => plainMarks(comparable(textOf!(row))).includes(typed.value))
      : fitting
  }
  const rows = computed(() => inView(listed.rows.value))
  /** The page that could not be loaded. "Try again" loads it. */
  let missed: Pick<ListQuery, 'page' | 'size'> | undefined

  function questionOf({ query, chosen, wholes, searched }: typeof state.value, whole = false): Question {
    const members: [string, unknown][] = asked.map(({ key, none }) => [
      key,
      searched && amountOf(chosen[key]) && !wholes[key] ? chosen[key] : none,
    ])
    if (text) members.push([text.key, (searched && query.search) || text.none])
    const { page, size } = query
    return { page, size, words: Object.fromEntries(members), filtered: searched, whole }
  }

  /** Loads a page. If it no longer exists, loads the last one instead, or the first if there is no total. */
  async function askPage(now: typeof state.value): Promise<ListAnswer<Stored>> {
    let answer = await ask(questionOf(now))
    let total = answer.data.count
    const isEmpty = () => listOf(answer).length === 0
    const last = lastPage(Number(total ?? 0), now.query.size)
    if (paged && isEmpty() && last < now.query.page && now === newest) {
      now.query.page = state.value.query.page = last
      answer = await ask(questionOf(now))
      // After a 404, the total is 0, although there may be records on other pages.
      total = answer.data.count ?? (total || undefined)
    }
    // An empty list may come without a total.
    if (isEmpty() && now.query.page === 1) total ??= 0
    return { data: { ...answer.data, count: total } }
  }

  /** Resolves when the newest page has been loaded or has failed. */
  let loading = Promise.resolve()
  const readPage = (searched: boolean) => (loading = readNewest(searched))

  async function readNewest(searched: boolean) {
    state.value.searched = searched
    const { query, chosen, wholes } = state.value
    const now = { query: { ...query }, chosen: { ...chosen }, wholes: { ...wholes }, searched }
    newest = now
    await show(askPage(now))
    if (now !== newest) return
    if (!listed.failed.value) {
      shown.value = now
      narrowed.value = searched ? now.chosen : {}
    } else if (shown.value) {
      // Restores the page and the page size of the rows that are still in view.
      missed = now.query
      const { page, size } = shown.value.query
      Object.assign(state.value.query, { page, size })
    }
  }

  function readAgain() {
    if (listed.failed.value && missed) {
      const { page, size } = missed
      Object.assign(state.value.query, { page, size })
    }
    return readPage(state.value.searched)
  }

  const isNarrowed = ({ query, chosen, searched }: typeof state.value) =>
    searched && (query.search !== '' || Object.values(chosen).some(amountOf))

  function start() {
    const wasFiltered = isNarrowed(state.value)
    readPage(false)
    if (wasFiltered) readPage(true)
  }

  async function follow(next: ListQuery) {
    const isSorted = next.sort !== state.value.query.sort
    state.value.query = { ...next }
    // Only the rows in view are sorted: the server has its own order.
    if (!isSorted) await readPage(true)
  }

  function choose({ key, itemValue = 'id' }: ListFilter, value: Chosen, entries: Rows<unknown>) {
    state.value.chosen[key] = value
    // Entries can share a value.
    const values = new Set(asList(entries).rows.map((entry) => fieldOf(entry, itemValue)))
    state.value.wholes[key] = Array.isArray(value) && isLongWhole(value, [...values])
  }

  const search = (typed = state.value.query.search) =>
    follow({ ...state.value.query, search: typed, page: 1 })
  const clear = () => void Object.assign(state.value, { chosen: nothing(filters), wholes: {} })
  async function reset() {
    clear()
    // The server does not know any of these filters, so there is nothing to load.
    if (!paged && asked.length === 0) narrow()
    else await search()
  }

  async function readWhole() {
    await loading
    const answer = await ask(questionOf(shown.value ?? state.value, true))
    const records = listOf<Stored>(answer)
    if (records.length < (answer.data.count ?? listed.count.value ?? Infinity))
      throw new Error('Some of the records are missing')
    return inView(records.map(toRow))
  }

  return reactive({
    ...listed,
    rows,
    unnarrowed: listed.rows,
    filters,
    paged,
    ticked,
    query: computed(() => state.value.query),
    chosen: computed(() => state.value.chosen),
    choose,
    badges: computed(() => {
      const { chosen } = (listed.failed.value && shown.value) || state.value
      return Object.fromEntries(filters.map(({ key }) => [key, amountOf(chosen[key])]))
    }),
    text: computed(() => (shown.value?.searched ? shown.value.query.search : '')),
    searched: computed(() => state.value.searched),
    typed: computed(() => typed.value && state.value.query.search),
    filtered: computed(
      () => Boolean(shown.value && isNarrowed(shown.value)) || rows.value.length < listed.rows.value.length,
    ),
    start,
    type: (typed: string) => void (state.value.query.search = typed),
    follow,
    read: () => readPage(true),
    readUnfiltered: () => readPage(false),
    readAgain,
    search,
    narrow,
    clear,
    reset,
    loaded: () => loading,
    readWhole,
  }) as FilteredList<Row>
}
