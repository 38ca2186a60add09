import { computed, reactive, shallowRef } from 'vue'
import { listOf } from '../requests/list-of'
import { useListedRows, type ListAnswer, type ListedRows } from './listed-rows'
import { amountOf, narrowedRows, type Chosen } from './narrowed-rows'
import { firstQuery, type ListQuery } from './record-rows'
import { useVisitState } from './visit-state'
import { comparable } from '../values/same-text'

/** How the back end is told what to look for in one member of the request. */
interface Word {
  /** Name of the member. */
  key: string
  /** What it holds while nothing is chosen. */
  none: string
}

export interface ListFilter extends Word {
  label: string
  /** The column in whose head it stands; other filters have a place of their own on the screen. */
  column?: string
  /** Takes one value instead of several. */
  single?: boolean
  /** Takes a first and a last day. */
  period?: boolean
  /** What these are called, when not "From" and "To". */
  ends?: readonly [first: string, last: string]
  /** The fields of its entries that are shown and chosen: "name" and "id" when not given. */
  itemTitle?: string
  itemValue?: string
  /** Several entries can have the same value, such as the blocks of a building; they are chosen together. */
  shared?: boolean
  /** "Select All" stands above its entries, which are found by how they begin. */
  selectsAll?: boolean
  /** Its entries are found by what stands anywhere in them all the same. */
  findsInside?: boolean
  /** The back end does not know it: it leaves out rows of the page at hand by what their column holds. */
  narrows?: boolean
}

export interface Question {
  page: number
  size: number
  /** The members of the filters and of the text searched for. */
  words: Record<string, unknown>
  /** False asks for all records, whatever is chosen: the words are those for nothing. */
  filtered: boolean
  /** Asks for all records that match, not for a page of them. */
  whole: boolean
}

interface Definition<Stored, Row> {
  /** Tells the list apart from others on its page, and names it in the log. */
  name: string
  /** Sends the question: here the list says its address, its fixed members and the names of page and size. */
  ask(question: Question): Promise<ListAnswer<Stored>>
  filters: readonly ListFilter[]
  /** Lists that are searched for a text. */
  text?: Word
  /** What can be read of a row: where it is given, rows without the text being typed go out of sight at once. */
  textOf?(row: Row): string
  /** False when an answer holds all records that match; the table then makes the pages. */
  paged?: boolean
  /** Rows of a page at first. */
  size?: number
  toRow?(stored: Stored, index: number): Row
  /** Numbers the rows that are left when a filter has left out others. */
  numbered?(row: Row, index: number): Row
}

/** A list of which the back end gives one page at a time. */
export interface PagedList<Row> extends ListedRows<Row> {
  /** False when it holds all records after all; the table then makes the pages. */
  readonly paged: boolean
  /** Page and size of the rows in view, and what stands in the search field. */
  readonly query: ListQuery
  /** The text by which the rows in view were found. */
  readonly text: string
  /** Takes what is being typed into the search field; it goes out with the next search or page. */
  type(text: string): void
  /** Follows a change of page, size, order or text. */
  follow(next: ListQuery): Promise<void>
}

export interface FilteredList<Row> extends PagedList<Row> {
  readonly filters: readonly ListFilter[]
  /** What is chosen in each filter; it counts from the next search on. */
  readonly chosen: Record<string, Chosen>
  /** How many values each filter says it has: those chosen, after a failed search those of the rows in view. */
  readonly badges: Record<string, number>
  /** The last read was a search, even if nothing was chosen; a workbook then holds what is shown. */
  readonly searched: boolean
  /** Filters or a text have decided which rows are shown. */
  readonly filtered: boolean
  /** The rows ticked, those of other pages included. */
  ticked: Row[]
  /** The first read of a list that shows all records at first; whoever comes back to a search finds it again. */
  start(): void
  /** Reads the open page with what is chosen. */
  read(): Promise<void>
  /** Reads the open page of all records; what is chosen stays, and counts again with the next search. */
  readUnfiltered(): Promise<void>
  /** Reads the first page with what is chosen, and with another text if there is one. */
  search(text?: string): Promise<void>
  /** Has what is chosen count for the rows at hand, where the back end does not know the filter. */
  narrow(): void
  /** The rows at hand, also those that are left out. */
  readonly unnarrowed: Row[]
  /** Empties the filters, and leaves it to the screen to read anew. */
  clear(): void
  /** Empties the filters and reads the first page. */
  reset(): Promise<void>
  /** All records that were found like those in view, for a workbook. Fewer than the total are a failed read. */
  readWhole(): Promise<Row[]>
}

export const pagedOf = <Row>(list: ListedRows<Row>): PagedList<Row> | undefined =>
  'paged' in list && list.paged ? (list as PagedList<Row>) : undefined

/** The list, when it has filters of its own. */
export const filteredOf = <Row>(list: ListedRows<Row>): FilteredList<Row> | undefined =>
  'badges' in list ? (list as FilteredList<Row>) : undefined

const nothing = (filters: readonly ListFilter[]): Record<string, Chosen> =>
  Object.fromEntries(
    filters.map(({ key, single, period }) => {
      if (period) return [key, { from: null, to: null }]
      return [key, single ? null : []]
    }),
  )

/** A list that the back end filters, searches and pages. The host begins with `start` or `read`. */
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
    searched: false,
  }))
  const ticked = shallowRef<Row[]>([])

  const narrowing = filters.filter(({ narrows }) => narrows)
  const asked = filters.filter(({ narrows }) => !narrows)
  /** What is chosen in the filters that the back end does not know, as it counts for the rows in view. */
  const narrowed = shallowRef<Record<string, Chosen>>({})
  const narrow = () => void (narrowed.value = { ...state.value.chosen })
  let newest: typeof state.value | undefined
  /** What was asked for the rows in view. */
  const shown = shallowRef<typeof state.value>()

  /** The text that is being typed, and by which the back end has not been asked yet. */
  const typed = computed(() => {
    const { search } = state.value.query
    return textOf && search !== shown.value?.query.search ? comparable(search) : ''
  })
  /** Leaves out what the back end could not: what narrows the rows at hand, and what is being typed. */
  function inView(records: Row[]): Row[] {
    const left = narrowing.length ? narrowedRows(records, narrowing, narrowed.value) : records
    const fitting = left.length < records.length ? left.map(numbered) : left
    return typed.value ? fitting.filter((row) => comparable(textOf!(row)).includes(typed.value)) : fitting
  }
  const rows = computed(() => inView(listed.rows.value))
  /** The page that could not be read; "Try again" means that one. */
  let missed: Pick<ListQuery, 'page' | 'size'> | undefined

  function questionOf({ query, chosen, searched }: typeof state.value, whole = false): Question {
    const members: [string, unknown][] = asked.map(({ key, none }) => [
      key,
      searched && amountOf(chosen[key]) ? chosen[key] : none,
    ])
    if (text) members.push([text.key, (searched && query.search) || text.none])
    const { page, size } = query
    return { page, size, words: Object.fromEntries(members), filtered: searched, whole }
  }

  async function readPage(searched: boolean) {
    state.value.searched = searched
    const now = { query: { ...state.value.query }, chosen: { ...state.value.chosen }, searched }
    newest = now
    await show(ask(questionOf(now)))
    if (now !== newest) return
    if (!listed.failed.value) {
      shown.value = now
      narrowed.value = searched ? now.chosen : {}
    } else if (shown.value) {
      // Page and range go on telling which rows are in view.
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
    // Only the rows in view are sorted: the back end keeps to its own order.
    if (!isSorted) await readPage(true)
  }

  const search = (typed = state.value.query.search) =>
    follow({ ...state.value.query, search: typed, page: 1 })
  const clear = () => void (state.value.chosen = nothing(filters))
  async function reset() {
    clear()
    // The back end has never heard of what was chosen.
    if (!paged && asked.length === 0) narrow()
    else await search()
  }

  async function readWhole() {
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
    badges: computed(() => {
      const { chosen } = (listed.failed.value && shown.value) || state.value
      return Object.fromEntries(filters.map(({ key }) => [key, amountOf(chosen[key])]))
    }),
    text: computed(() => (shown.value?.searched ? shown.value.query.search : '')),
    searched: computed(() => state.value.searched),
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
    readWhole,
  }) as FilteredList<Row>
}
