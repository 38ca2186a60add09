import { computed, reactive, shallowRef } from 'vue'
import { isBlank, type Id } from '../values/ids'
import { useListedRows, type ListAnswer, type ListedRows } from './listed-rows'
import { firstQuery, type ListQuery } from './record-rows'
import { useVisitState } from './visit-state'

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
}

export type Chosen = Id | Id[] | null

export interface Question {
  page: number
  size: number
  /** The members of the filters and of the text searched for. */
  words: Record<string, unknown>
  /** False asks for all records, whatever is chosen: the words are those for nothing. */
  filtered: boolean
}

interface Definition<Stored, Row> {
  /** Tells the list apart from others on its page, and names it in the log. */
  name: string
  /** Sends the question: here the list says its address, its fixed members and the names of page and size. */
  ask(question: Question): Promise<ListAnswer<Stored>>
  filters: readonly ListFilter[]
  /** Lists that are searched for a text. */
  text?: Word
  /** Rows of a page at first. */
  size?: number
  toRow?(stored: Stored, index: number): Row
}

export interface FilteredList<Row> extends ListedRows<Row> {
  readonly filters: readonly ListFilter[]
  /** What is chosen in each filter; it counts from the next search on. */
  readonly chosen: Record<string, Chosen>
  readonly query: ListQuery
  /** The last read was a search, even if nothing was chosen; a workbook then holds what is shown. */
  readonly searched: boolean
  /** Filters or a text have decided which rows are shown. */
  readonly filtered: boolean
  /** The rows ticked, those of other pages included. */
  ticked: Row[]
  /** The first read of a list that shows all records at first; whoever comes back to a search finds it again. */
  start(): void
  /** Follows a change of page, size, order or text. */
  follow(next: ListQuery): Promise<void>
  /** Reads the open page with what is chosen. */
  read(): Promise<void>
  /** Reads the open page of all records; what is chosen stays, and counts again with the next search. */
  readUnfiltered(): Promise<void>
  /** Reads the first page with what is chosen. */
  search(): Promise<void>
  /** Empties the filters, and leaves it to the screen to read anew. */
  clear(): void
}

const nothing = (filters: readonly ListFilter[]): Record<string, Chosen> =>
  Object.fromEntries(filters.map(({ key, single }) => [key, single ? null : []]))

const isNothing = (value: Chosen | undefined) => (Array.isArray(value) ? value.length === 0 : isBlank(value))

/** A list that the back end filters, searches and pages. The host begins with `start` or `read`. */
export function useFilteredList<Stored, Row = Stored>({
  name,
  ask,
  filters,
  text,
  size,
  toRow,
}: Definition<Stored, Row>): FilteredList<Row> {
  const { show, ...listed } = useListedRows(name, toRow)
  const state = useVisitState(name, () => ({
    query: firstQuery(size),
    chosen: nothing(filters),
    searched: false,
  }))
  const ticked = shallowRef<Row[]>([])

  function words(filtered: boolean) {
    const { chosen, query } = state.value
    const members = filters.map(({ key, none }) => [
      key,
      filtered && !isNothing(chosen[key]) ? chosen[key] : none,
    ])
    if (text) members.push([text.key, (filtered && query.search) || text.none])
    return Object.fromEntries(members)
  }

  function readPage(filtered: boolean) {
    state.value.searched = filtered
    const { page, size } = state.value.query
    return show(ask({ page, size, words: words(filtered), filtered }))
  }
  const read = () => readPage(true)

  const isFiltered = computed(() => {
    const { searched, query, chosen } = state.value
    return searched && (query.search !== '' || !Object.values(chosen).every(isNothing))
  })

  function start() {
    const wasFiltered = isFiltered.value
    readPage(false)
    if (wasFiltered) read()
  }

  async function follow(next: ListQuery) {
    const isSorted = next.sort !== state.value.query.sort
    state.value.query = next
    // Only the rows in view are sorted: the back end keeps to its own order.
    if (!isSorted) await read()
  }

  return reactive({
    ...listed,
    filters,
    ticked,
    query: computed(() => state.value.query),
    chosen: computed(() => state.value.chosen),
    searched: computed(() => state.value.searched),
    filtered: isFiltered,
    start,
    follow,
    read,
    readUnfiltered: () => readPage(false),
    readAgain: () => readPage(state.value.searched),
    search: () => follow({ ...state.value.query, page: 1 }),
    clear: () => void (state.value.chosen = nothing(filters)),
  }) as FilteredList<Row>
}
