import { computed, reactive, ref, shallowRef } from 'vue'
import type { Filters } from '@/frame/filters/filter-levels'
import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import type { ListedRows } from '@/kit/lists/listed-rows'
import { listOf } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { latestOnly } from '@/kit/requests/latest-only'

interface Definition<Row> {
  all: ListedRows<Row>
  filters: Filters
  /** Address that answers what the filters leave. */
  address: string
  /** The fields in which a text is looked for. */
  searched: readonly (keyof Row)[]
  /** Called whenever all records are read again. */
  onLoad?(): void
}

export interface NarrowedList<Row> extends ListedRows<Row> {
  readonly filters: Filters
  /** The text searched for last; empty when there was none. */
  readonly text: string
  /** Not all records are shown. */
  readonly narrowed: boolean
  /** Keeps those of the rows shown that hold the text; an empty one brings back all records. */
  search(text: string): void
  /** Shows what the back end finds for the choices. */
  apply(): Promise<void>
  /** Reads all records and shows them, whatever was chosen. */
  load(): Promise<void>
}

/** All records, or what a filter has left of them, narrowed by one search after the other. */
export function useNarrowedList<Row extends object>({
  all,
  filters,
  address,
  searched,
  onLoad,
}: Definition<Row>): NarrowedList<Row> {
  const found = shallowRef<Row[] | null>(null)
  const texts = ref<string[]>([])
  const failed = ref(false)
  const latest = latestOnly()
  /** What the filter in force was asked. */
  let asked: Record<string, unknown> | null = null
  /** The next answer is another list, not the same one read again. */
  let endsSearch = false

  const lower = (value: unknown) => String(value ?? '').toLowerCase()
  const holds = (row: Row, text: string) =>
    searched.some((field) => [row[field]].flat().some((value) => lower(value).includes(text)))

  function show(rows: Row[] | null) {
    found.value = rows
    if (endsSearch) texts.value = []
    endsSearch = false
    failed.value = false
  }

  async function ask(words: Record<string, unknown>) {
    asked = words
    try {
      const params = { ...words, entity_id: session.text('ENTITY_ID') }
      const answer = await latest($tenant.get(address, { params }))
      if (answer) show(listOf<Row>(answer))
    } catch (error) {
      failed.value = true
      logFailure(address, error)
    }
  }

  async function showAll() {
    asked = null
    latest.drop()
    await all.readAgain()
    if (!all.failed && !asked) show(null)
  }

  function apply() {
    endsSearch = true
    return ask(filters.words)
  }

  function load() {
    endsSearch = true
    filters.clear()
    onLoad?.()
    return showAll()
  }

  return reactive({
    filters,
    rows: computed(() =>
      texts.value.reduce((rows, text) => rows.filter((row) => holds(row, text)), found.value ?? all.rows),
    ),
    count: computed(() => all.count),
    reading: computed(() => all.reading || latest.waiting),
    failed: computed(() => all.failed || failed.value),
    text: computed(() => texts.value.at(-1) ?? ''),
    narrowed: computed(() => Boolean(found.value || texts.value.length)),
    search: (text: string) => (text ? void texts.value.push(text.toLowerCase()) : void load()),
    apply,
    load,
    readAgain: () => (asked ? ask(asked) : showAll()),
  }) as NarrowedList<Row>
}
