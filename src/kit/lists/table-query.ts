import { computed, ref, watch, type InjectionKey, type Ref } from 'vue'
import { firstQuery, type Column, type ListQuery } from './record-rows'
import { useVisitState } from './visit-state'

interface Asker {
  /** The list, if the server pages it. It then keeps the query itself. */
  paged: Readonly<Ref<{ query: ListQuery; follow(query: ListQuery): unknown } | undefined>>
  /** Returns the query, if the host keeps it. */
  given(): ListQuery | undefined
  tell(query: ListQuery): void
}

/** Scrolls the list around a search field to its first row. */
export const TO_FIRST_ROW: InjectionKey<() => void> = Symbol('to the first row')

/** Counts how often the user has applied the filters beside a list. */
const applied = ref(0)
/** Opens the first page of the lists on this page, except those that the server pages. */
export const openFirstPages = () => void applied.value++
/** Runs `open` whenever the lists on this page have to open their first page. */
export const onFirstPages = (open: () => void) => watch(applied, open)

/** Returns the search text, order and page of a list, with functions to change them. */
export function useTableQuery({ paged, given, tell }: Asker) {
  const own = useVisitState('query', firstQuery)
  const asked = computed(() => paged.value?.query ?? given() ?? own.value)
  /** Changes the query. If the server pages the list, waits until the page has loaded. */
  async function ask(change: Partial<ListQuery>) {
    const next = { ...asked.value, page: 1, ...change }
    if (paged.value) return void (await paged.value.follow(next))
    own.value = next
    tell(next)
  }

  // Reloads leave the page open, so the filters themselves lead to the first one.
  onFirstPages(() => {
    if (!paged.value && asked.value.page > 1) ask({})
  })

  const orderOf = ({ value }: Pick<Column<object>, 'value'>) => {
    const { sort } = asked.value
    if (sort?.column !== value) return undefined
    return sort.descending ? 'descending' : 'ascending'
  }

  /** Sorts ascending, descending, then as loaded. If the server pages the list, only within the page. */
  function sortBy(column: Pick<Column<object>, 'value'>) {
    const order = orderOf(column)
    const sort =
      order === 'descending' ? undefined : { column: column.value, descending: order === 'ascending' }
    ask(paged.value ? { sort, page: asked.value.page } : { sort })
  }

  return { asked, ask, orderOf, sortBy }
}
