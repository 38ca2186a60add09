import { computed, toRaw, type Ref } from 'vue'
import { groupByFirst } from '../values/groups'
import type { ListedRows } from './listed-rows'
import { foundPlaces, lastPage, searchTexts, sortedPlaces, type Column, type ListQuery } from './record-rows'

interface Table<Row> {
  list: Readonly<Ref<ListedRows<Row>>>
  /** Whether the server makes the pages. The list then contains one of them. */
  isPaged(): boolean
  isNumbered(): boolean | undefined
}

/**
 * Returns the rows that a table shows: searched, sorted and split into pages, or one page from the server.
 */
export function useShownRows<Row extends object>(
  { list, isPaged, isNumbered }: Table<Row>,
  columns: Readonly<Ref<readonly Column<Row>[]>>,
  query: Readonly<Ref<ListQuery>>,
) {
  // Reads the rows without their reactive proxies, which is much faster for ten thousand of them. `values()`
  // is only called to notice when rows are added, replaced or removed.
  const plainRows = computed(() => {
    list.value.rows.values()
    return [...toRaw(list.value.rows)]
  })
  const texts = computed(() => searchTexts(plainRows.value, columns.value, Boolean(isNumbered())))
  const sorted = computed(() => sortedPlaces(plainRows.value, columns.value, query.value.sort))
  /** The indexes of the rows that match the search. */
  const found = computed(() =>
    !isPaged() && query.value.search.trim()
      ? foundPlaces(sorted.value, texts.value, query.value.search)
      : sorted.value,
  )

  const count = computed(() => (isPaged() ? (list.value.count ?? 0) : found.value.length))
  const page = computed(() => Math.min(query.value.page, lastPage(count.value, query.value.size)))
  const lines = computed(() => {
    const { size } = query.value
    const skipped = (page.value - 1) * size
    const places = isPaged() ? found.value : found.value.slice(skipped, skipped + size)
    return places.map((place) => ({ row: list.value.rows[place]!, number: place + 1 }))
  })

  return {
    count,
    page,
    lines,
    found: () => found.value.map((place) => list.value.rows[place]!),
    /** Prepares the search when its field gets the focus, so that the first key is as fast as the next. */
    prepareSearch: (focused: boolean) => focused && !isPaged() && texts.value.length,
  }
}

/** Returns the headings of the groups, by the number of the first row in each. */
export function groupHeads<Row>(
  lines: readonly { row: Row; number: number }[],
  headOf: (row: Row) => string,
) {
  const groups = groupByFirst(lines, ({ row }) => headOf(row))
  return new Map(groups.map(([first]) => [first!.number, headOf(first!.row)]))
}
