/*
 * Compares what was sold with what is in stock and works out how much to reorder. The reports take
 * their rows from `asked` together with its `ideal` function, group them by weight range and add
 * up the columns. The dropdown calls list the distinct values of a column, some of them narrowed
 * by choices already made. All calls start from the rows that `visibleRows` returns for the
 * caller, and nothing is written.
 */
import type { Call, Calls, Handler } from '../../engine/call'
import { chosen, filterRows, readKeys } from '../../engine/filters'
import { visibleRows } from '../../engine/scope'
import type { Row } from '../../engine/table'
import { findTable } from '../../tables'
import { groups } from '../tasks/task-performance'

const stock = findTable('sales_stock')
/**
 * The dropdowns and both KZM reports share these keys, so the same choices narrow them in the same
 * way.
 */
const KZM = readKeys('branch segment product sub_product design_cls=sub_category')
const HESTREL = readKeys('branch division sub_division category design design_cls')

/** Sales and stock by the weight range of the pieces. */
export const salesStockCalls: Calls = {
  'GET get_month': (call) => ({ data: [{ month: monthsOf(visibleRows(call, stock)) }] }),

  'GET sales_stock_dropdowns_kzm': (call) => {
    const rows = filterRows(call.records, stock, visibleRows(call, stock), call.query, KZM)
    // Inside this handler the name hides the module's own `options`. It gives one object per
    // value, such as { branch: "A" }, whereas `sub_category` is answered as a list of bare values.
    const options = (field: string) => distinct(rows, field).map((value) => ({ [field]: value }))
    return {
      ...Object.fromEntries(
        ['branch', 'segment', 'product', 'sub_product'].map((field) => [field, options(field)]),
      ),
      sub_category: distinct(rows, 'sub_category'),
    }
  },
  'GET get_sales_stock_kzm': (call) => {
    // `reorder_pcs` is the ideal stock less the stock at hand, so it is negative where there is
    // more than needed.
    const { rows, ideal } = asked(call, KZM)
    return {
      data: groups(rows, ({ range }) => range).map(([range, own]) => ({
        range,
        stk_pcs: sum(own, 'stk_pcs'),
        sale_pcs: sum(own, 'sale_pcs'),
        wrk_pcs: sum(own, 'wrk_pcs'),
        reorder_pcs: ideal(own, 'sale_pcs') - sum(own, 'stk_pcs'),
        idealStock: ideal(own, 'sale_pcs'),
        sale_value: sum(own, 'sale_value'),
        stock_value: sum(own, 'stock_value'),
      })),
    }
  },
  'GET get_sales_stock_kzm_xlsheet_Data': (call) => {
    // `stock_rotation` is the ideal stock, here for a single sub-category. Each one is rounded up
    // separately, so they can add up to more than the range's own figure: for 3 months and 4
    // weeks, two groups with 10 sold need 4 each, but 20 sold together need 7.
    const { rows, ideal } = asked(call, KZM)
    return {
      data: groups(rows, ({ range }) => range).map(([range, ranged]) => ({
        range,
        array: groups(ranged, (row) => row.sub_category).map(([sub_category, own]) => ({
          sub_category,
          sale_pcs: sum(own, 'sale_pcs'),
          sale_value: sum(own, 'sale_value'),
          stk_pcs: sum(own, 'stk_pcs'),
          stock_value: sum(own, 'stock_value'),
          wrk_pcs: sum(own, 'wrk_pcs'),
          stock_rotation: ideal(own, 'sale_pcs'),
          reorder_pcs: ideal(own, 'sale_pcs') - sum(own, 'stk_pcs'),
        })),
      })),
    }
  },

  'POST sales_stock_dropdowns': (call) => {
    const rows = visibleRows(call, stock)
    return {
      category: distinct(rows, 'category'),
      design: distinct(rows, 'design'),
      design_classification: distinct(rows, 'design_cls'),
    }
  },
  'GET get_sales_stock_hestrel': (call) => {
    // Pieces and weight are planned separately from their own sales. `reorder_wt` is rounded again
    // because subtracting a fractional weight can leave stray decimals.
    const { rows, ideal } = asked(call, HESTREL)
    return {
      data: groups(rows, ({ range }) => range).map(([weight_Range, own]) => ({
        weight_Range,
        sale_Pcs: sum(own, 'sale_pcs'),
        sales_Grweight: sum(own, 'sale_grwt'),
        stk_Pcs: sum(own, 'stk_pcs'),
        stk_Grwt: sum(own, 'stk_grwt'),
        idealStock: ideal(own, 'sale_pcs'),
        reorder_pcs: ideal(own, 'sale_pcs') - sum(own, 'stk_pcs'),
        stockQty: ideal(own, 'sale_grwt'),
        reorder_wt: round(ideal(own, 'sale_grwt') - sum(own, 'stk_grwt')),
      })),
    }
  },
  'GET get_category_by_subdiv': options('category', 'branch division sub_division'),
  'GET get_design_by_category': options('design', 'branch division sub_division category'),
  'GET get_design_cls_by_design': options(
    'design_cls',
    'branch division sub_division category counter=design',
  ),
}

/** Lists the values of a field in the rows that match the choices made so far. */
function options(field: string, by: string): Handler {
  // The keys are parsed once, when the table of calls is built, and then serve every request.
  const keys = readKeys(by)
  return (call) => {
    const { records, query } = call
    query.passOver('category', 'design', 'design_cls')
    return { data: distinct(filterRows(records, stock, visibleRows(call, stock), query, keys), field) }
  }
}

/** Returns the matching rows, and a function that calculates the stock needed for the weeks asked for. */
function asked(call: Call, keys: typeof KZM) {
  const { records, query } = call
  query.passOver('rotation')
  // The number of months comes from all visible rows, not the filtered ones. Otherwise a narrow
  // filter could shorten the period and inflate the weekly sales.
  const all = visibleRows(call, stock)
  const number = (key: string) => Number(chosen(key, query.list(key))[0])
  // A missing, zero or non-numeric choice falls back to the highest month number in the rows, or
  // to 4 weeks. `monthsOf` is at least 1, so its result can't cause a division by zero.
  const months = number('no_of_months') || monthsOf(all)
  const weeks = number('no_of_weeks') || 4
  return {
    rows: filterRows(records, stock, all, query, keys),
    // A month counts as 4 weeks. With 50 sold in 3 months, a week sells 50 / 12, so 4 weeks need
    // 16.67, rounded up to 17.
    ideal: (own: Row[], field: string) => Math.ceil((sum(own, field) / (months * 4)) * weeks),
  }
}

/** Returns the number of months that the sales cover. */
const monthsOf = (rows: Row[]) => Math.max(1, ...rows.map(({ month }) => Number(month) || 0))

const distinct = (rows: Row[], field: string) => [...new Set(rows.map((row) => row[field]))]
const round = (value: number) => Math.round(value * 100) / 100
/**
 * Missing or non-numeric values count as 0, and the total keeps two decimals.
 */
const sum = (rows: Row[], field: string) =>
  round(rows.reduce((total, row) => total + (Number(row[field]) || 0), 0))
