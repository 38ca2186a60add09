import { computed, type Ref } from 'vue'
import { firstQuery, type Column, type ListQuery } from './record-rows'
import { useVisitState } from './visit-state'

interface Asker {
  /** The list, where the back end pages it: it keeps the query itself. */
  paged: Readonly<Ref<{ query: ListQuery; follow(query: ListQuery): unknown } | undefined>>
  /** The query of a host that follows it. */
  given(): ListQuery | undefined
  tell(query: ListQuery): void
}

/** What is asked of a list: its search, its order and its page. */
export function useTableQuery({ paged, given, tell }: Asker) {
  const own = useVisitState('query', firstQuery)
  const asked = computed({
    get: () => paged.value?.query ?? given() ?? own.value,
    set: (next) => {
      if (paged.value) return void paged.value.follow(next)
      own.value = next
      tell(next)
    },
  })
  const ask = (change: Partial<ListQuery>) => (asked.value = { ...asked.value, page: 1, ...change })

  const orderOf = ({ value }: Pick<Column<object>, 'value'>) => {
    const { sort } = asked.value
    if (sort?.column !== value) return undefined
    return sort.descending ? 'descending' : 'ascending'
  }

  /** Upwards, downwards, then as the records came. A page that the back end has made is sorted in itself. */
  function sortBy(column: Pick<Column<object>, 'value'>) {
    const order = orderOf(column)
    const sort =
      order === 'descending' ? undefined : { column: column.value, descending: order === 'ascending' }
    ask(paged.value ? { sort, page: asked.value.page } : { sort })
  }

  return { asked, ask, orderOf, sortBy }
}
