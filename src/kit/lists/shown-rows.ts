import { computed, toRaw, type Ref } from 'vue'
import { groupByFirst } from '../values/groups'
import type { ListedRows } from './listed-rows'
import { foundPlaces, lastPage, searchTexts, sortedPlaces, type Column, type ListQuery } from './record-rows'

interface Table<Row> {
  list: Readonly<Ref<ListedRows<Row>>>
  /** The back end makes the pages, and the list holds one of them. */
  isPaged(): boolean
  isNumbered(): boolean | undefined
}

/** The rows that a table shows: searched, sorted and cut into pages, or one page as the back end has made it. */
export function useShownRows<Row extends object>(
  { list, isPaged, isNumbered }: Table<Row>,
  columns: Readonly<Ref<readonly Column<Row>[]>>,
  query: Readonly<Ref<ListQuery>>,
) {
  // Ten thousand rows are read much faster without the proxy around each. The iterator is taken only to follow rows
  // that are added, replaced or taken away.
  const plainRows = computed(() => {
    list.value.rows.values()
    return [...toRaw(list.value.rows)]
  })
  const texts = computed(() => searchTexts(plainRows.value, columns.value, Boolean(isNumbered())))
  const sorted = computed(() => sortedPlaces(plainRows.value, columns.value, query.value.sort))
  /** Places of the rows that the search lets through. */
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
    /** The texts are made while the search field opens, so that the first key is as quick as the next. */
    prepareSearch: (focused: boolean) => focused && !isPaged() && texts.value.length,
  }
}

/** The texts above the first rows of the groups, by the numbers of these rows. */
export function groupHeads<Row>(
  lines: readonly { row: Row; number: number }[],
  headOf: (row: Row) => string,
) {
  const groups = groupByFirst(lines, ({ row }) => headOf(row))
  return new Map(groups.map(([first]) => [first!.number, headOf(first!.row)]))
}
