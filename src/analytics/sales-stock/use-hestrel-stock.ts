/*
 * Keeps the filters of a sales and stock report, loads their options and requests the report.
 * Opening and resetting both go through `load`, which reads the months, then the report, then the
 * option lists. After that, `choose` works down the chain from sub-division to design class, while
 * `chooseDivision` only filters sub-divisions that are already loaded. Filters reach the server
 * through `words`, which sends 'no' for an empty one.
 */
import { computed, reactive } from 'vue'
import type { NamedRecord } from '@/frame/requests/record-list'
import { session } from '@/frame/session/session'
import { listOf } from '@/kit/requests/list-of'
import { readOnce } from '@/kit/requests/read-once'
import { latestOnly } from '@/kit/requests/latest-only'
import { useAnsweredRows } from '@/kit/lists/answered-rows'
import { derivedList } from '@/kit/lists/listed-rows'
import type { HestrelRow } from './stock-columns'
import { orNone, useStockReport } from './use-stock-report'

/**
 * A function, so that a reset gets a fresh set of nulls to copy into the same reactive object.
 */
const noChoices = () => ({
  branch: null as string | null,
  division: null as string | null,
  sub_division: null as string | null,
  category: null as string | null,
  design: null as string | null,
  design_cls: null as string | null,
})

/** Filters that narrow the options of the next one. `asked` is the parameter that the server expects. */
const STEPS = {
  sub_division: { next: 'category', address: 'get_category_by_subdiv', asked: 'sub_division' },
  category: { next: 'design', address: 'get_design_by_category', asked: 'category' },
  design: { next: 'design_cls', address: 'get_design_cls_by_design', asked: 'counter' },
} as const

/**
 * The order matters: `choose` clears everything from the next filter on. After a new category,
 * `next` is 'design' at index 1, so `design` and `design_cls` are cleared.
 */
const ORDER = ['category', 'design', 'design_cls'] as const

export function useHestrelStock() {
  const { client, report, read, ask, readMonths, span } =
    useStockReport<HestrelRow>('get_sales_stock_hestrel')
  const chosen = reactive(noChoices())
  const branches = useAnsweredRows<NamedRecord>('Branches')
  const divisions = useAnsweredRows<NamedRecord>('Divisions')
  const allSubDivisions = useAnsweredRows<NamedRecord & { division_id: number }>('Sub-divisions')
  const narrowed = {
    category: useAnsweredRows<string>('Categories'),
    design: useAnsweredRows<string>('Designs'),
    design_cls: useAnsweredRows<string>('Design classes'),
  }

  // Without a chosen division the list is empty. Ids are compared as numbers, so '3' matches 3.
  const subDivisions = derivedList(() => {
    const division = divisions.rows.find(({ name }) => name === chosen.division)
    return allSubDivisions.rows.filter(
      ({ division_id }) => division && Number(division_id) === Number(division.id),
    )
  }, allSubDivisions)

  const words = () => Object.fromEntries(Object.entries(chosen).map(([key, value]) => [key, orNone(value)]))
  const apply = () => ask({ ...words(), ...span() })

  function readLists() {
    const params = { active: true, entity_id: session.text('ENTITY_ID') }
    // The three lists below share this answer, and each takes its own member from it.
    const answer = readOnce(() => client.post('sales_stock_dropdowns'))
    const members = { category: 'category', design: 'design', design_cls: 'design_classification' }
    for (const key of ORDER) void narrowed[key].ask(async () => listOf(await answer(), members[key]))
    void branches.ask(() => read('branch', params))
    void divisions.ask(() => read('division', params))
    void allSubDivisions.ask(() => read('subdivision', params))
  }

  const latest = latestOnly()

  async function load() {
    // The months come first because `span` reads them when `apply` builds its request; before that
    // they are 'no'.
    await latest(readMonths())
    await apply()
    readLists()
  }
  void load()

  function reset() {
    Object.assign(chosen, noChoices())
    return load()
  }

  function chooseDivision(name: string | null) {
    // Set before the check below, because `subDivisions` is derived from it.
    chosen.division = name
    // The sub-division belongs to another division.
    if (!subDivisions.rows.some((one) => one.name === chosen.sub_division)) chosen.sub_division = null
  }

  /** Sets a filter, clears those after it and loads the options of the next one. */
  function choose(key: keyof typeof STEPS, value: string | null) {
    // Stored before `words` is called, so the request carries the new value, and 'no' for the
    // filters cleared below.
    chosen[key] = value
    const { next, address, asked } = STEPS[key]
    for (const later of ORDER.slice(ORDER.indexOf(next))) chosen[later] = null
    // Emptied before the request, so options of the former choice are not offered while the new
    // ones load.
    narrowed[next].rows = []
    // For a design, the value is sent twice, as `design` and as `counter`. For the other steps,
    // both names are the same.
    const params = { ...words(), [asked]: orNone(value) }
    return latest(narrowed[next].ask(() => read(address, params)))
  }

  return {
    chosen,
    branches,
    divisions,
    subDivisions,
    narrowed,
    report,
    waiting: computed(() => latest.waiting || report.reading),
    apply,
    reset,
    choose,
    chooseDivision,
  }
}
