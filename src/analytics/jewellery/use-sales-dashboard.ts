/*
 * Keeps the filters and all lists of the sales dashboard for one company. Creating it starts load,
 * which waits for the customers, selects all of them and then calls applyFilter. That builds one
 * request body from the filters and starts the requests for sales, trends, trees, figures and
 * types side by side, while the options for quarters and years are read apart from the filters.
 * Changing a filter requests nothing by itself: the caller has to call applyFilter afterwards,
 * also after choosePeriod. The trees are computed from the lists, and the two sales trees also
 * need the figure averageorderper_pcs.
 */
import { computed, reactive, ref } from 'vue'
import { pageClient } from '@/frame/requests/http'
import type { TreeNode } from '@/kit/charts/tree-levels'
import { listOf } from '@/kit/requests/list-of'
import { notListed } from '@/kit/lists/not-listed'
import { useAnsweredRows } from '@/kit/lists/answered-rows'
import { brands, type Company } from './brands'
import { FIGURE_READS } from './figures'
import {
  filterBody,
  marketBody,
  noChoices,
  TIMES,
  type Choice,
  type FilterBody,
  type Period,
} from './sales-filters'
import { marketTree, salesTree, type SalesLevels } from './sales-tree'

interface UnitRow {
  month: string
  sales: number | string
  pcs: number | string
}
interface CountRow {
  month: string
  value: number | string
}
export interface OrderTrend {
  received: CountRow[]
  delivered: CountRow[]
}
type MarketRow = Parameters<typeof marketTree>[0][number]
type FigureRow = Record<string, unknown>

/** How the addresses for the levels of a sales tree end, from the top down. */
const LEVELS = ['', '1', '_ordertype', '_designtype']

/** Loads the orders and sales of one brand. */
export function useSalesDashboard(company: Company) {
  const client = pageClient()
  const filters = reactive(noChoices())

  const sales = useAnsweredRows<UnitRow>('Sales performance')
  const trend = useAnsweredRows<OrderTrend>('Order trends')
  const gold = useAnsweredRows<SalesLevels>('Sales of gold')
  const platinum = useAnsweredRows<SalesLevels>('Sales of platinum')
  const platinumMarket = useAnsweredRows<MarketRow>('Market of platinum')
  const goldMarket = useAnsweredRows<MarketRow>('Market of gold')
  // Gives each address its own list, so that one figure can be loading or have failed while the
  // others show their rows. The cast restores the exact keys, which Object.fromEntries widens to
  // string.
  const figures = Object.fromEntries(
    FIGURE_READS.map((address) => [address, useAnsweredRows<FigureRow>(address)]),
  ) as Record<(typeof FIGURE_READS)[number], ReturnType<typeof useAnsweredRows<FigureRow>>>
  const orderTypes = useAnsweredRows<{ name: string; count: number }>('order_type')
  const designTypes = useAnsweredRows<{ name: string; count: number }>('type_of_design')

  const customers = useAnsweredRows<string>('Customers')
  const quarters = useAnsweredRows<string>('Quarters')
  const years = useAnsweredRows<string>('Years')
  const salesmen = ref<string[]>([])
  /** Options collected from the responses. The first responses cover everything. */
  const found = reactive({ month: [] as string[], category: [] as string[] })
  const offers = computed(() => ({
    customer: customers,
    salesman: salesmen.value,
    category: found.category,
    month: found.month,
    quarter: quarters,
    year: years,
  }))
  // Adds names without dropping earlier ones, so a month or category stays on offer after a
  // narrower filter has returned fewer rows. If Jan is known and Jan and Feb are noted, the result
  // is Jan, Feb.
  const note = (key: keyof typeof found, names: string[]) =>
    (found[key] = [...new Set([...found[key], ...names])])

  const post = async <Row>(address: string, body: object) => listOf<Row>(await client.post(address, body))

  // Also fills the salesmen, because they come in the same answer as the customers. A clientname A
  // with the uccname 7 becomes the option "A-7".
  async function readCustomers() {
    const { data } = await client.get('getcustomernameproduction', { params: { company } })
    salesmen.value = data.salesman ?? []
    const rows = listOf<{ clientname: string; uccname: string }>({ data })
    return rows.map(({ clientname, uccname }) => `${clientname}-${uccname}`)
  }

  // Returns a function, because ask decides when to run it. The body starts from noChoices, so
  // these options do not shrink with the current filters. Quarters and years arrive in the field
  // month, too.
  const readUnits = (period: Period) => async () => {
    const rows = await post<UnitRow>('barchart_sales', filterBody(company, { ...noChoices(), period }))
    return rows.map(({ month }) => month)
  }

  async function readSales(body: FilterBody) {
    const rows = await post<UnitRow>('barchart_sales', body)
    // In a quarterly or yearly answer the same field holds quarters or years, which must not
    // become options for the month.
    if (body.period === 'Monthly')
      note(
        'month',
        rows.map(({ month }) => month),
      )
    return rows
  }

  async function readTrend(body: FilterBody) {
    const answer = await client.post('order_trend', body).catch(notListed)
    const [received, delivered] = ['received', 'delivered'].map((member) => listOf<CountRow>(answer, member))
    // Packs both series into a single row, because they belong to one chart. Whether there is a
    // row depends on the received orders alone.
    return received!.length ? [{ received: received!, delivered: delivered! }] : []
  }

  async function readLevels(metal: string, body: FilterBody) {
    // Promise.all keeps the answers in the order of LEVELS, whichever arrives first, and rejects
    // if one request fails, so no tree is built from only some of its levels. For gold, the
    // addresses end in gold, gold1, gold_ordertype and gold_designtype.
    const levels: unknown[][] = await Promise.all(
      LEVELS.map((level) => post(`salesanalysis_treemap_${metal}${level}`, body)),
    )
    const [categories] = levels as SalesLevels
    note(
      'category',
      categories.map(({ category }) => category),
    )
    // All levels together form one row, which is why treeOf looks only at the first. Without
    // categories there is no row, and the tree becomes empty.
    return categories.length ? [levels as SalesLevels] : []
  }

  function applyFilter() {
    // Built once, so that all requests below start from the same filters.
    const body = filterBody(company, filters)
    void sales.ask(() => readSales(body))
    void trend.ask(() => readTrend(body))
    void gold.ask(() => readLevels('gold', body))
    void platinum.ask(() => readLevels('platinum', body))
    void platinumMarket.ask(() => post('marketanalysis_treemap_platinum_production', marketBody(body)))
    for (const address of FIGURE_READS) void figures[address].ask(() => post(address, body))
    void orderTypes.ask(() => post('order_type', body))
    void designTypes.ask(() => post('type_of_design', body))
    void goldMarket.ask(() => post('marketanalysis_treemap_gold_production', body))
  }

  /** Sets the period, and clears the time filters that it does not offer. */
  function choosePeriod(period: Period) {
    filters.period = period
    for (const key of ['month', 'quarter', 'year'] satisfies Choice[]) {
      if (!TIMES[period].includes(key)) filters[key] = []
    }
  }

  const loading = ref(false)

  /** Loads the dashboard. If the customers cannot be loaded, it covers all of them. */
  async function load() {
    loading.value = true
    // The customers must be there before the filters are applied, because the selection is copied
    // from them. Otherwise the first body would name no customers.
    await customers.ask(readCustomers)
    loading.value = false
    // A copy keeps changes to the selection out of the list of options. Calling load again selects
    // all customers anew, but leaves the other filters as they are.
    filters.customer = [...customers.rows]
    applyFilter()
    void quarters.ask(readUnits('Quarterly'))
    void years.ask(readUnits('Yearly'))
  }
  void load()

  /**
   * Builds a sales tree. The previous one stays until both the levels and the total for the same filters are
   * loaded, or if the levels fail to load.
   */
  const treeOf = (levels: typeof gold, grams?: string) =>
    computed<TreeNode[]>((before) => {
      const { reading, failed, rows } = figures.averageorderper_pcs
      // On the first run there is no earlier tree, so the chart starts with an empty list.
      if (reading || levels.reading || levels.failed) return before ?? []
      // A failed total does not hold the tree back: it is then built with undefined as its total.
      const total = failed ? undefined : (rows[0]?.order_count as number)
      return levels.rows[0] ? salesTree(levels.rows[0], total, grams) : []
    })

  // Follows its list directly, unlike treeOf: a market tree needs no total, and no earlier tree is
  // kept while the list loads.
  const marketOf = (list: typeof goldMarket) => ({
    list,
    suffix: ' %',
    back: 'path' as const,
    nodes: computed(() => marketTree(list.rows)),
  })

  return {
    filters,
    offers,
    loading,
    figures,
    sales,
    trend,
    orderTypes,
    designTypes,
    trees: [
      {
        title: 'Sales Analysis - Gold',
        list: gold,
        suffix: '%',
        back: brands[company].back,
        nodes: treeOf(gold, brands[company].gramsInGold),
      },
      {
        title: 'Sales Analysis - Platinum',
        list: platinum,
        suffix: '%',
        back: 'path' as const,
        nodes: treeOf(platinum),
      },
      { title: 'Market Analysis - Platinum', ...marketOf(platinumMarket) },
      { title: 'Market Analysis- Gold', ...marketOf(goldMarket) },
    ],
    load,
    applyFilter,
    choosePeriod,
  }
}
