import { computed, reactive, ref, shallowRef } from 'vue'
import type { Filters } from '@/frame/filters/filter-levels'
import { $tenant } from '@/frame/requests/http'
import { session } from '@/frame/session/session'
import type { ListedRows } from '@/kit/lists/listed-rows'
import { rowsOrNone } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { latestOnly } from '@/kit/requests/latest-only'

interface Definition<Row> {
  all: ListedRows<Row>
  filters: Filters
  /** The address that returns the records matching the filters. */
  address: string
  /** The fields that are searched. */
  searched: readonly (keyof Row)[]
  /** Called when the filters are cleared and all records are loaded again. */
  onLoad?(): void
}

export interface NarrowedList<Row> extends ListedRows<Row> {
  readonly filters: Filters
  /** The last search text, or an empty string if there was no search. */
  readonly text: string
  /** Whether a filter or a search has narrowed the list. */
  readonly narrowed: boolean
  /** Searches the rows that the filters leave. An empty text brings back all records. */
  search(text: string): void
  /** Loads the records that match the filters. */
  apply(): Promise<void>
  /** Clears the filters and the search, and loads all records. */
  load(): Promise<void>
}

/** Holds all records or the result of the filters, narrowed by a search. */
export function useNarrowedList<Row extends object>({
  all,
  filters,
  address,
  searched,
  onLoad,
}: Definition<Row>): NarrowedList<Row> {
  const found = shallowRef<Row[] | null>(null)
  const text = ref('')
  const failed = ref(false)
  const latest = latestOnly()
  /** The parameters of the current filter. */
  let asked: Record<string, unknown> | null = null
  /** Whether the next response shows a different list, which ends the search. */
  let endsSearch = false

  const lower = (value: unknown) => String(value ?? '').toLowerCase()
  const holds = (row: Row, text: string) =>
    searched.some((field) => [row[field]].flat().some((value) => lower(value).includes(text)))

  function show(rows: Row[] | null) {
    found.value = rows
    if (endsSearch) text.value = ''
    endsSearch = false
    failed.value = false
  }

  async function ask(words: Record<string, unknown>) {
    asked = words
    try {
      const params = { ...words, entity_id: session.text('ENTITY_ID') }
      const rows = await latest(rowsOrNone<Row>($tenant.get(address, { params })))
      if (rows) show(rows)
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
    rows: computed(() => {
      const rows = found.value ?? all.rows
      return text.value ? rows.filter((row) => holds(row, text.value)) : rows
    }),
    count: computed(() => all.count),
    reading: computed(() => all.reading || latest.waiting),
    failed: computed(() => all.failed || failed.value),
    text,
    narrowed: computed(() => Boolean(found.value || text.value)),
    search: (typed: string) => (typed ? void (text.value = typed.toLowerCase()) : void load()),
    apply,
    load,
    readAgain: () => (asked ? ask(asked) : showAll()),
  }) as NarrowedList<Row>
}
