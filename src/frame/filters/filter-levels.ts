import { computed, reactive, ref, type ComputedRef, type Ref } from 'vue'
import type { ListedRows } from '@/kit/lists/listed-rows'
import { useVisitState } from '@/kit/lists/visit-state'
import { isLongWhole } from '@/kit/requests/batches'
import type { Id } from '@/kit/values/ids'
import { useRecordList } from '../requests/record-list'

/**
 * The choices as requests need them: a list of ids, a single id, or the level's `none`. If all entries of a
 * long list are selected, this is `none`, too.
 */
export type Words = Record<string, Id[] | Id>

/** One pick list of a filter bar. Its choice can narrow down the lists after it. */
export interface FilterLevel {
  /** Identifies the level, and usually names the request parameter. */
  key: string
  label: string
  /** The value to send while nothing is chosen, such as "no_department_id". */
  none: string
  /** Where the options are loaded from. Empty while the user has to choose something else first. */
  address: string | ((words: Words) => string)
  /** Shown while there is no address, such as "Choose a department first". */
  waitsFor?: string
  /** The parameters of the request for the options, made from the current choices. */
  params?: (words: Words) => Record<string, unknown>
  /** The field that names an option, "name" by default. */
  title?: string
  /** The options to offer while there is no address. By default, there are none. */
  known?: ListedRows<{ id: Id }>
  /** Converts records whose id is in a different field. */
  toRow?: (record: never) => { id: Id }
  /** Whether only one option can be chosen. */
  single?: boolean
  /** Whether the options and the choice stay as they are when another choice changes. */
  stays?: (words: Words) => boolean
}

export interface Filters {
  readonly levels: readonly FilterLevel[]
  readonly choices: Record<string, Id[]>
  readonly lists: Record<string, ListedRows<{ id: Id }>>
  /** The choices as requests need them. */
  readonly words: Words
  choose(key: string, ids: readonly Id[]): void
  /** Clears one choice and reloads its options. */
  readAgain(key: string): void
  /** Clears all choices. */
  clear(): void
}

/**
 * Filters that depend on each other, such as departments, sub-departments, employees and KPIs. If a new
 * choice changes the request for another list, that list is reloaded and its choice is cleared.
 */
export function useFilterLevels(
  levels: readonly FilterLevel[],
  {
    /** Whether the choices are restored when the user returns to the page. */
    kept = false,
  } = {},
): Filters {
  const state = <State>(name: string, first: () => State) =>
    kept ? useVisitState(name, first) : (ref(first()) as Ref<State>)
  const choices = state<Record<string, Id[]>>('filters', () =>
    Object.fromEntries(levels.map(({ key }) => [key, []])),
  )
  /** The keys of the long lists that are selected as a whole. Requests ask for everything instead. */
  const wholes = state('whole filters', () => new Set<string>())
  const wordsWith = (isNamed: (key: string) => boolean) =>
    computed<Words>(() =>
      Object.fromEntries(
        levels.map(({ key, none, single }) => {
          const ids = choices.value[key]!
          return [key, ids.length && isNamed(key) ? (single ? ids[0]! : ids) : none]
        }),
      ),
    )
  const words = wordsWith((key) => !wholes.value.has(key))
  const allIds = wordsWith(() => true)

  const entries = levels.map((level) => {
    // A list that waits for a choice cannot be loaded without its ids.
    const known = level.waitsFor ? allIds : words
    const address = computed(() =>
      typeof level.address === 'string' ? level.address : level.address(known.value),
    )
    const params = computed(() => level.params?.(known.value) ?? {})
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

  /** Goes from first to last, because clearing one choice can change the request for the next list. */
  function readBelow() {
    for (const entry of entries) {
      if (entry.question.value === entry.asked || entry.level.stays?.(words.value)) continue
      choices.value[entry.level.key] = []
      entry.asked = entry.question.value
      void entry.list.readAgain()
    }
  }

  function choose(key: string, ids: readonly Id[]) {
    const { list } = entries.find(({ level }) => level.key === key)!
    choices.value[key] = [...ids]
    if (isLongWhole(ids, list.rows)) wholes.value.add(key)
    else wholes.value.delete(key)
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

/** Returns the loaded options, or the known ones instead, without duplicates. */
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
