import { computed, reactive, ref, type ComputedRef } from 'vue'
import type { ListedRows } from '@/kit/lists/listed-rows'
import type { Id } from '@/kit/values/ids'
import { useRecordList } from '../requests/record-list'

/** What is asked for: the ids, one id where only one can be chosen, or the word that stands for "all". */
export type Words = Record<string, Id[] | Id>

/** One of several choices, of which each narrows those below it. */
export interface FilterLevel {
  /** The parameter that holds the choice. */
  key: string
  label: string
  /** The word that is sent while nothing is chosen: "no_department_id". */
  none: string
  /** Where its entries come from; without an address there is nothing to choose yet. */
  address: string | ((words: Words) => string)
  /** Said while there is no address: "Choose a department first". */
  waitsFor?: string
  /** What goes with their read, made of the choices above. */
  params?: (words: Words) => Record<string, unknown>
  /** The field that names an entry, "name" unless said. */
  title?: string
  /** What is offered while there is no address; nothing unless said. */
  known?: ListedRows<{ id: Id }>
  /** Makes an entry of a record that has its id elsewhere. */
  toRow?: (record: never) => { id: Id }
  /** Only one entry can be chosen. */
  single?: boolean
  /** While this holds, the entries and what is chosen of them stay as they are, whatever is chosen above. */
  stays?: (words: Words) => boolean
}

export interface Filters {
  readonly levels: readonly FilterLevel[]
  readonly choices: Record<string, Id[]>
  readonly lists: Record<string, ListedRows<{ id: Id }>>
  /** The choices as they are asked for. */
  readonly words: Words
  choose(key: string, ids: readonly Id[]): void
  /** Reads the entries of one choice anew and empties it. */
  readAgain(key: string): void
  /** Chooses nothing anywhere. */
  clear(): void
}

/**
 * Choices that depend on each other: departments, their sub-departments, the employees in both, their KPIs. A choice
 * empties those below it whose entries follow from it, and reads these again.
 */
export function useFilterLevels(levels: readonly FilterLevel[]): Filters {
  const choices = ref<Record<string, Id[]>>(Object.fromEntries(levels.map(({ key }) => [key, []])))
  const words = computed<Words>(() =>
    Object.fromEntries(
      levels.map(({ key, none, single }) => {
        const ids = choices.value[key]!
        return [key, ids.length ? (single ? ids[0]! : ids) : none]
      }),
    ),
  )

  const entries = levels.map((level) => {
    const address = computed(() =>
      typeof level.address === 'string' ? level.address : level.address(words.value),
    )
    const params = computed(() => level.params?.(words.value) ?? {})
    const question: ComputedRef<string> = computed(() => JSON.stringify([address.value, params.value]))
    const list = useRecordList<{ id: Id }, never>(address, {
      params,
      toRow: level.toRow,
      waitsFor: level.waitsFor,
    })
    return {
      level,
      question,
      list: offer(list, () => (address.value ? undefined : level.known)),
      asked: question.value,
    }
  })

  /** From above to below: a choice that is emptied here can empty the next one. */
  function readBelow() {
    for (const entry of entries) {
      if (entry.question.value === entry.asked || entry.level.stays?.(words.value)) continue
      choices.value[entry.level.key] = []
      entry.asked = entry.question.value
      void entry.list.readAgain()
    }
  }

  function choose(key: string, ids: readonly Id[]) {
    choices.value[key] = [...ids]
    readBelow()
  }

  function readAgain(key: string) {
    choices.value[key] = []
    const entry = entries.find(({ level }) => level.key === key)!
    entry.asked = entry.question.value
    void entry.list.readAgain()
  }

  function clear() {
    for (const { key } of levels) choices.value[key] = []
    readBelow()
  }

  return reactive({
    levels,
    choices,
    lists: Object.fromEntries(entries.map(({ level, list }) => [level.key, list])),
    words,
    choose,
    readAgain,
    clear,
  }) as Filters
}

/** The entries of a list, or those that are known without it, each once. */
function offer(list: ListedRows<{ id: Id }>, known: () => ListedRows<{ id: Id }> | undefined) {
  const source = computed(() => known() ?? list)
  const rows = computed(() => [...new Map(source.value.rows.map((row) => [String(row.id), row])).values()])
  return reactive({
    rows,
    count: computed(() => source.value.count),
    reading: computed(() => source.value.reading),
    failed: computed(() => source.value.failed),
    waitsFor: computed(() => source.value.waitsFor),
    readAgain: () => source.value.readAgain(),
  }) as ListedRows<{ id: Id }>
}
