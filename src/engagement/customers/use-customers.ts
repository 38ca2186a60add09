import { computed, reactive, ref } from 'vue'
import { $tenant } from '@/frame/http'
import { useRecordList } from '@/frame/record-list'
import { session } from '@/frame/session'
import { useListedRows } from '@/kit/lists/listed-rows'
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

const nothing = () =>
  Object.fromEntries(NAMES.map((name) => [name, null])) as Record<FilterName, string | null>

/** The active and the inactive customers of a kind, and what narrows the active ones. */
export function useCustomers(type: string) {
  const list = (active: boolean) =>
    useRecordList<ListedCustomer>(
      path`getCustomerbyType?active=${active}&entity_id=${session.text('ENTITY_ID')}`,
      { params: { type } },
    )
  const lists = { active: list(true), inactive: list(false) }

  const chosen = ref(nothing())
  const found = reactive(useListedRows<ListedCustomer>('Customers found'))
  const isFiltered = ref(false)

  function filter() {
    isFiltered.value = true
    const params = Object.fromEntries(NAMES.map((name) => [name, chosen.value[name] || `no_${name}`]))
    return found.show($tenant.get('customer_multi_filter', { params }))
  }

  function clear() {
    chosen.value = nothing()
    isFiltered.value = false
  }

  /** The answer names neither a kind nor an entity: only customers of this list count. */
  const active = computed(() => {
    if (!isFiltered.value || found.count === undefined) return lists.active.rows
    const ids = new Set(found.rows.map(({ id }) => String(id)))
    return lists.active.rows.filter(({ id }) => ids.has(String(id)))
  })

  /** What the active customers hold in a column. */
  const offers = computed(
    () =>
      Object.fromEntries(
        NAMES.map((name) => [
          name,
          [...new Set(lists.active.rows.flatMap((row) => row[name] || []))].toSorted(),
        ]),
      ) as Record<FilterName, string[]>,
  )

  return reactive({
    lists,
    rows: computed(() => ({ active: active.value, inactive: lists.inactive.rows })),
    chosen,
    offers,
    isFiltered,
    isReading: computed(() => lists.active.reading || (isFiltered.value && found.reading)),
    hasFailed: computed(() => lists.active.failed || (isFiltered.value && found.failed)),
    filter,
    clear,
    async readAgain() {
      await Promise.all([
        lists.active.readAgain(),
        lists.inactive.readAgain(),
        isFiltered.value && found.failed && filter(),
      ])
    },
  })
}
