import { computed, reactive, shallowRef } from 'vue'
import { useListedRows, type ListAnswer, type ListedRows } from '@/kit/lists/listed-rows'

type Question<Row> = () => Promise<ListAnswer<Row>>

/**
 * What can be chosen on a level: a whole list at first, later what belongs to the choice above. Pick lists see one list,
 * whatever it is asked for.
 */
export function useChoices<Row>(whole: ListedRows<Row>) {
  const { show, ...own } = useListedRows<Row>('Choices of a level')
  const narrowed = reactive({ ...own, waitsFor: '', readAgain: () => show(question()) }) as ListedRows<Row>
  let question: Question<Row> = () => Promise.resolve({ data: { data: [] } })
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
    /** Offers what another question answers, once that has come. */
    narrow(next: Question<Row>) {
      ask(next)
      return show(next())
    },
    /** Offers nothing until something is chosen above. */
    close(waitsFor: string) {
      ask(() => Promise.resolve({ data: { data: [] } }), waitsFor)
      return narrowed.readAgain()
    },
    /** From the next read on, all records are offered again. */
    widen: (next: Question<Row>) => ask(next),
  }
}
