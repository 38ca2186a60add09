import { computed, toRaw, type Ref } from 'vue'
import { foundPlaces, lastPage, searchTexts, sortedPlaces, type Column, type ListQuery } from './record-rows'

interface Table<Row> {
  rows: readonly Row[]
  numbered?: boolean
  /** Number of all records, when the back end makes the pages. */
  total?: number
}

/** The rows that a list shows: searched, sorted and cut into pages, or one page as the back end has made it. */
export function useShownRows<Row extends object>(
  table: Table<Row>,
  columns: Ref<readonly Column<Row>[]>,
  query: Ref<ListQuery>,
) {
  const remote = computed(() => table.total !== undefined)

  // Ten thousand rows are read much faster without the proxy around each. The iterator is taken only to follow rows
  // that are added, replaced or taken away.
  const plainRows = computed(() => {
    table.rows.values()
    return [...toRaw(table.rows)]
  })
  const texts = computed(() => searchTexts(plainRows.value, columns.value, Boolean(table.numbered)))
  const sorted = computed(() => sortedPlaces(plainRows.value, columns.value, query.value.sort))
  /** Places of the rows that the search lets through. */
  const found = computed(() =>
    !remote.value && query.value.search.trim()
      ? foundPlaces(sorted.value, texts.value, query.value.search)
      : sorted.value,
  )

  const count = computed(() => table.total ?? found.value.length)
  const page = computed(() => Math.min(query.value.page, lastPage(count.value, query.value.size)))
  const lines = computed(() => {
    const { size } = query.value
    const skipped = (page.value - 1) * size
    const places = remote.value ? found.value : found.value.slice(skipped, skipped + size)
    return places.map((place) => ({ row: table.rows[place]!, number: place + 1 }))
  })

  return {
    remote,
    count,
    page,
    lines,
    found: () => found.value.map((place) => table.rows[place]!),
    /** The texts are made while the search field opens, so that the first key is as quick as the next. */
    prepareSearch: (focused: boolean) => focused && !remote.value && texts.value.length,
  }
}
