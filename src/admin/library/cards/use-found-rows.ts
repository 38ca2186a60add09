import { computed } from 'vue'
import { derivedList, type ListedRows } from '@/kit/lists/listed-rows'
import { foundPlaces, searchTexts, type Column } from '@/kit/lists/record-rows'
import { useVisitState } from '@/kit/lists/visit-state'

/** Filters a list by a search text. The text of the rows is collected once, not at every keystroke. */
export function useFoundRows<Row extends object>(
  list: () => ListedRows<Row>,
  columns: readonly Column<Row>[],
) {
  const search = useVisitState('search', () => '')
  const texts = computed(() => searchTexts(list().rows, columns, false))
  const places = computed(() => list().rows.map((_, place) => place))
  const found = derivedList(
    () =>
      search.value.trim()
        ? foundPlaces(places.value, texts.value, search.value).map((place) => list().rows[place]!)
        : list().rows,
    list(),
  )
  /** Collects the text when the user enters the search field, so that the first keystroke is not slow. */
  const prepare = () => void texts.value
  return { search, found, prepare }
}
