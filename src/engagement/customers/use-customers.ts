/*
 * Supplies the customer page with its two lists, its filters and the options for them. The full
 * list of active customers is the base: the server's filter result only narrows it by id, and the
 * options come from its rows. Entries in `chosen` therefore change nothing on screen until
 * `filter` runs, and `clear` brings back the full list without a request.
 */
import { computed, reactive, ref } from 'vue'
import { $tenant } from '@/frame/requests/http'
import { useRecordList } from '@/frame/requests/record-list'
import { session } from '@/frame/session/session'
import { useActivityLists } from '@/kit/lists/activity-lists'
import { derivedList, emptyIfMissing, useListedRows } from '@/kit/lists/listed-rows'
import { path } from '@/kit/requests/path'
import type { ListedCustomer } from './customer'

export const FILTERS = {
  name: 'Name',
  email: 'Email',
  city: 'City',
  state: 'State',
  mobile: 'Mobile',
} as const
type FilterName = keyof typeof FILTERS
const NAMES = Object.keys(FILTERS) as FilterName[]

/**
 * Returns a new object each time, so that clearing the filters never reuses one the user has
 * edited.
 */
const nothing = () =>
  Object.fromEntries(NAMES.map((name) => [name, null])) as Record<FilterName, string | null>

/** Loads the active and the inactive customers of a kind, and filters the active ones. */
export function useCustomers(type: () => string) {
  const list = (active: boolean) =>
    useRecordList<ListedCustomer>(
      path`getCustomerbyType?active=${active}&entity_id=${session.text('ENTITY_ID')}`,
      { params: () => ({ type: type() }) },
    )
  const all = list(true)

  const chosen = ref(nothing())
  const found = reactive(useListedRows<ListedCustomer>('Customers found'))
  const isFiltered = ref(false)

  // An empty filter is sent as `no_` and its name. With only the city "Pune" chosen, the request
  // has `city=Pune`, `name=no_name`, `email=no_email` and so on.
  function filter() {
    isFiltered.value = true
    const params = Object.fromEntries(NAMES.map((name) => [name, chosen.value[name] || `no_${name}`]))
    return found.show(emptyIfMissing($tenant.get('customer_multi_filter', { params })))
  }

  function clear() {
    chosen.value = nothing()
    isFiltered.value = false
  }

  /** The filter also finds customers of other kinds and entities, so only those on this list count. */
  const active = computed(() => {
    // Until the first result has arrived, the full list stays visible instead of an empty one.
    if (!isFiltered.value || found.count === undefined) return all.rows
    // Ids are compared as text, so 5 and "5" match.
    const ids = new Set(found.rows.map(({ id }) => String(id)))
    return all.rows.filter(({ id }) => ids.has(String(id)))
  })
  const search = reactive({
    count: 0,
    reading: computed(() => isFiltered.value && found.reading),
    failed: computed(() => isFiltered.value && found.failed),
    // Repeats the filter request only if it failed while a filter is on.
    readAgain: async () => void (search.failed && (await filter())),
  })
  const { lists, tab, tabs, readBoth } = useActivityLists((isActive) =>
    isActive ? derivedList(() => active.value, all, search) : list(false),
  )

  /** The options of each filter: the values that active customers have in this column. */
  const offers = computed(
    () =>
      Object.fromEntries(
        NAMES.map((name) => [name, [...new Set(all.rows.flatMap((row) => row[name] || []))].toSorted()]),
      ) as Record<FilterName, string[]>,
  )

  return reactive({ all, lists, tab, tabs, chosen, offers, isFiltered, filter, clear, readBoth })
}
