import { computed } from 'vue'
import { derivedList, type ListedRows } from '@/kit/lists/listed-rows'
import { foundPlaces, searchTexts, type Column } from '@/kit/lists/record-rows'
import { useVisitState } from '@/kit/lists/visit-state'

/** The rows of a list whose cards hold the text searched for; each row is read out once, and not with every key. */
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
  /** Reads the rows out as the search field is entered, so that the first key is as quick as the next. */
  const prepare = () => void texts.value
  return { search, found, prepare }
}
