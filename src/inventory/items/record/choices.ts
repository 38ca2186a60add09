import { computed, reactive, shallowRef } from 'vue'
import { useListedRows, type ListedRows } from '@/kit/lists/listed-rows'

type Question<Row> = () => Promise<Row[]>

/**
 * The options on a level: the whole list at first, then only those that belong to the choice on the level
 * above. Pick lists use the same `list` for both.
 */
export function useChoices<Row>(whole: ListedRows<Row>) {
  const { show, ...own } = useListedRows<Row>('Choices of a level')
  const load = () => show(question().then((data) => ({ data: { data } })))
  const narrowed = reactive({ ...own, waitsFor: '', readAgain: load }) as ListedRows<Row>
  let question: Question<Row> = () => Promise.resolve([])
  const current = shallowRef(whole)

  const list = reactive({
    rows: computed(() => current.value.rows),
    count: computed(() => current.value.count),
    reading: computed(() => current.value.reading),
    failed: computed(() => current.value.failed),
    waitsFor: computed(() => current.value.waitsFor || undefined),
    readAgain: () => current.value.readAgain(),
  }) as ListedRows<Row>

  function ask(next: Question<Row>, waitsFor = '') {
    question = next
    own.rows.value = []
    own.count.value = undefined
    Object.assign(narrowed, { waitsFor })
    current.value = narrowed
  }

  return {
    list,
    /** Offers the records that another request returns. */
    narrow(next: Question<Row>) {
      ask(next)
      return load()
    },
    /** Offers nothing until something is chosen on the level above. */
    close(waitsFor: string) {
      ask(() => Promise.resolve([]), waitsFor)
      return narrowed.readAgain()
    },
    /** Offers all records again from the next load on. */
    widen: (next: Question<Row>) => ask(next),
  }
}
