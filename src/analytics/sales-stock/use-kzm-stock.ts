import { computed, reactive, ref } from 'vue'
import { listOf } from '@/kit/requests/list-of'
import { readOnce } from '@/kit/requests/read-once'
import { latestOnly } from '@/kit/requests/latest-only'
import { useAnsweredRows } from '@/kit/lists/answered-rows'
import type { KzmRow } from './stock-columns'
import { NONE, orNone, useStockReport } from './use-stock-report'
import type { SheetRange } from './stock-workbook'

/** The filters in their order. Each narrows the options of those after it. */
export const LEVELS = [
  { key: 'branch', label: 'Branch' },
  { key: 'segment', label: 'Segment' },
  { key: 'product', label: 'Product' },
  { key: 'sub_product', label: 'Sub Product' },
] as const

export type Level = (typeof LEVELS)[number]['key']
type Option = Partial<Record<Level, string>>

const NOTHING = { branch: NONE, segment: NONE, product: NONE, sub_product: NONE, design_cls: NONE }

export function useKzmStock() {
  const { client, report, read, ask, readMonths, span } = useStockReport<KzmRow>('get_sales_stock_kzm')
  const chosen = reactive<Record<Level, string[]>>({ branch: [], segment: [], product: [], sub_product: [] })
  const options = {
    branch: useAnsweredRows<Option>('Branches'),
    segment: useAnsweredRows<Option>('Segments'),
    product: useAnsweredRows<Option>('Products'),
    sub_product: useAnsweredRows<Option>('Sub-products'),
  }
  const subCategories = useAnsweredRows<string>('Sub-categories')
  /** The sub-category of the next report. */
  const current = ref<string>()
  /** The sub-category of the report in view, or undefined if it covers all of them. */
  const subCategory = ref<string>()

  const choices = () => Object.fromEntries(LEVELS.map(({ key }) => [key, orNone([...chosen[key]])]))

  /** Loads the options of the filters after the changed one, or of all filters if none is given. */
  async function readOptions(changed?: Level) {
    const params = { ...NOTHING, ...(changed && { [changed]: orNone([...chosen[changed]]) }) }
    const answer = readOnce(() => client.get('sales_stock_dropdowns_kzm', { params }))
    const first = LEVELS.findIndex(({ key }) => key === changed) + 1
    await Promise.all([
      ...LEVELS.slice(first).map(({ key }) => options[key].ask(async () => listOf(await answer(), key))),
      subCategories.ask(async () => listOf(await answer(), 'sub_category')),
    ])
  }

  function apply() {
    subCategory.value = current.value
    return ask({ ...choices(), design_cls: orNone(current.value), ...span() })
  }
  function show(name: string) {
    current.value = name
    return apply()
  }

  const latest = latestOnly()
  /** The filters for which the current options were loaded. */
  let followed = JSON.stringify(chosen)

  /** Applies a filter after the user has changed it. */
  async function follow(level: Level) {
    if (JSON.stringify(chosen) === followed) return
    followed = JSON.stringify(chosen)
    if (!(await latest(readOptions(level).then(() => true)))) return
    current.value = subCategories.rows[0]
    await apply()
  }

  /** Loads the options and a report without filters. */
  async function load() {
    followed = JSON.stringify(chosen)
    subCategory.value = undefined
    const lists = readOptions()
      .then(readMonths)
      .then(() => true)
    if (!(await latest(lists))) return
    current.value = subCategories.rows[0]
    await ask(NOTHING)
  }

  function reset() {
    for (const { key } of LEVELS) chosen[key] = []
    return load()
  }
  void load()

  return {
    chosen,
    options,
    subCategories,
    subCategory,
    report,
    waiting: computed(() => latest.waiting || report.reading),
    readSheet: () => read<SheetRange>('get_sales_stock_kzm_xlsheet_Data', { ...choices(), design_cls: NONE }),
    apply,
    show,
    follow,
    reset,
  }
}
