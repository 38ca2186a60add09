/*
 * Answers requests about jewellery orders: one call pages through a collection's sample orders,
 * two empty and fill the `production` table, and the rest report on that table. Reports built with
 * `answer` get their rows and period from `asked`, which applies visibility and the request's
 * filters, and then reduce the rows to the figures shown. `treeCalls` adds the same set of reports
 * for each metal. The table of calls is built while the module loads, before the constants further
 * down exist, so those constants may be read only inside handlers.
 */
import type { Call, Calls, Handler } from '../../engine/call'
import { addDays, toDay } from '../../engine/dates'
import { chosen } from '../../engine/filters'
import { checkReader, checkRight, visibleRows } from '../../engine/scope'
import type { Row } from '../../engine/table'
import { isRecord, same, toId } from '../../engine/values'
import { question } from '../../mechanisms/list'
import { findTable } from '../../tables'
import { groups } from '../tasks/task-performance'

const production = findTable('production')

/** How often a collection repeats its sample orders, each time `DAYS_BETWEEN` days earlier. */
const ROUNDS = 200
const DAYS_BETWEEN = 3

type Period = 'Monthly' | 'Quarterly' | 'Yearly'

/** Orders and deliveries of jewellery, for the jewellery dashboard. */
export const productionCalls: Calls = {
  'GET get_collection/data': (call) => {
    const { query, records } = call
    checkReader(call, 'SCN_JEWELLERY_DASHBOARD')
    query.passOver('pq_datatype', 'add_field_obj', 'sub_domain')
    const stored = records.where('collections', { collectionName: query.one('collectionName') })
    const size = toId(query.one('pq_rpp')) ?? 5000
    // Pages count from 1, so page 3 with 5000 orders a page starts at order 10000.
    const first = ((toId(query.one('pq_curpage')) ?? 1) - 1) * size
    const totalItems = stored.length * ROUNDS
    // The last page is cut short and a page past the end is empty. With nothing stored the length
    // is 0, so the modulo by `stored.length` never runs.
    const tableData = Array.from({ length: Math.max(0, Math.min(size, totalItems - first)) }, (_, index) => {
      // The position wraps around the stored orders. With 10 stored, position 25 is stored order 5
      // in round 2, dated 6 days earlier.
      const { row } = stored[(first + index) % stored.length]!
      return earlier(row as Row, Math.floor((first + index) / stored.length) * DAYS_BETWEEN)
    })
    return { totalPages: totalItems / size, totalItems, tableData }
  },
  'POST production_table_truncate': (call) => {
    checkRight(call, production, 'edit_screen')
    for (const { id } of call.records.all('production')) call.records.remove('production', id)
    return { data: [] }
  },
  'POST insert_production': (call) => {
    checkRight(call, production, 'edit_screen')
    const rows = Array.isArray(call.body.dataset) ? call.body.dataset.filter(isRecord) : []
    for (const row of rows) {
      // Names that aren't columns of the table are dropped. A sent `id` is dropped too, so it
      // never reaches `insert`.
      const fields = Object.entries(row).filter(([name]) => production.fields.has(name) && name !== 'id')
      call.records.insert('production', Object.fromEntries(fields))
    }
    return { data: rows.length }
  },

  'GET getcustomernameproduction': (call) => {
    const company = call.query.one('company')
    const rows = visibleRows(call, production).filter((row) => same(row.company, company))
    return {
      data: groups(rows, customerOf).map(([, [row]]) => ({
        clientname: row!.client_name_as_per_sales,
        uccname: row!.uccname,
      })),
      salesman: [...new Set(rows.map(({ emloyee_name }) => emloyee_name).filter(Boolean))],
    }
  },
  'POST barchart_sales': answer((rows, period) =>
    units(rows, period).map(([month, own]) => ({ month, sales: grams(own), pcs: pieces(own) })),
  ),
  'POST order_trend': (call) => {
    const { rows, period } = asked(call)
    // Delivered orders are counted in the period of their order date, not of their delivery. A
    // period without delivered orders is absent from `delivered`, so the two lists can differ in
    // length.
    const counts = (own: Row[]) => units(own, period).map(([month, { length: value }]) => ({ month, value }))
    return { received: counts(rows), delivered: counts(rows.filter(isDelivered)) }
  },
  'POST averageorderper_pcs': answer((rows) => [
    {
      order_count: rows.length,
      totalpcs: pieces(rows),
      avgperpcs: rows.length ? round(grams(rows) / pieces(rows)) : null,
    },
  ]),
  'POST lastordereddate': answer((rows) => [
    {
      lastdate:
        rows
          .map(({ order_dt }) => String(order_dt))
          .toSorted()
          .at(-1) ?? null,
    },
  ]),
  'POST pending_count': answer((rows) => {
    const open = rows.filter((row) => !isDelivered(row))
    return [{ count: open.length, pcs: pieces(open) }]
  }),
  'POST totalsales': answer((rows) => [{ totalsales: grams(rows), pcs: pieces(rows) }]),
  'POST order_type': answer((rows) => counted(rows, 'o')),
  'POST type_of_design': answer((rows) => counted(rows, 'name')),

  ...treeCalls('gold', 'Gold'),
  ...treeCalls('platinum', 'Platinum'),
}

/** Returns the calls for a metal's treemaps: orders by category, customer, order type and design type. */
function treeCalls(metal: string, division: string): Calls {
  // `members` maps a name in the answer to the column it is read from. `values` gets the rows of
  // one group and all matching rows of the metal, so a share is a share of that metal alone.
  const tree = (members: Record<string, string>, values: (own: Row[], all: Row[]) => object) =>
    answer((rows) => {
      const all = rows.filter((row) => row.division === division)
      const fields = Object.entries(members)
      // A JSON key keeps combinations apart that plain joining could merge, such as "a,b" with "c"
      // and "a" with "b,c". Rows in a group agree on these columns, so the first row can supply
      // the labels.
      return groups(all, (row) => JSON.stringify(fields.map(([, field]) => row[field]))).map(([, own]) => ({
        ...Object.fromEntries(fields.map(([name, field]) => [name, own[0]![field]])),
        ...values(own, all),
      }))
    })
  // The share is a percentage: a group weighing 30 out of 120 gets 25.
  const sales = (own: Row[], all: Row[]) => ({
    grams: grams(own),
    sales: round((100 * grams(own)) / grams(all)),
  })
  const count = ({ length }: Row[]) => ({ count: length })
  const category = { category: 'category' }
  const client = { ...category, clientname: 'client_name_as_per_sales' }
  const address = `POST salesanalysis_treemap_${metal}`
  return {
    [address]: tree(category, sales),
    [`${address}1`]: tree(client, sales),
    [`${address}_ordertype`]: tree({ ...client, order_type: 'o' }, count),
    [`${address}_designtype`]: tree({ ...client, order_type: 'o', designtype: 'name' }, count),
    [`POST marketanalysis_treemap_${metal}_production`]: tree(category, (own, all) => ({
      sales: round((100 * pieces(own)) / pieces(all)),
    })),
  }
}

/**
 * This has to stay a function declaration, since `productionCalls` already calls it higher up
 * while the module loads. The filters are read anew for each request.
 */
function answer(rowsOf: (rows: Row[], period: Period) => object[]): Handler {
  return (call) => {
    const { rows, period } = asked(call)
    return { data: rowsOf(rows, period) }
  }
}

/** Returns the orders that match the request's filters, and the unit of time to group them by. */
function asked(call: Call) {
  const query = question(call)
  // A filter without chosen values adds no test. Within one filter any chosen value will do, but a
  // row must pass all filters: two categories and one year give the orders of either category in
  // that year.
  const tests = Object.entries(FILTERS).flatMap(([key, read]) => {
    const wanted = new Set(chosen(key, query.list(key)))
    return wanted.size ? [(row: Row) => wanted.has(read(row))] : []
  })
  return {
    rows: visibleRows(call, production).filter((row) => tests.every((passes) => passes(row))),
    period: (query.one('period') ?? 'Monthly') as Period,
  }
}

/**
 * `FILTERS` reads this constant at load, so it must be declared first. The customer list groups by
 * the same text that the customer filter compares.
 */
const customerOf = (row: Row) => `${String(row.client_name_as_per_sales)}-${String(row.uccname)}`

const FILTERS: Record<string, (row: Row) => string> = {
  company: ({ company }) => String(company),
  customer: customerOf,
  salesman: ({ emloyee_name }) => String(emloyee_name),
  category: ({ category }) => String(category),
  month: (row) => unitOf(row, 'Monthly'),
  quarter: (row) => unitOf(row, 'Quarterly'),
  year: (row) => unitOf(row, 'Yearly'),
}

const MONTHS = 'Jan Feb Mar Apr May Jun Jul Aug Sep Oct Nov Dec'.split(' ')

/** Returns the month, quarter or financial year (from April) of an order: "Apr-24", "Q1-24", "2024-25". */
function unitOf({ order_dt }: Row, period: Period): string {
  // For "2025-01-20" the month is Jan-25. The quarter is (1 + 8) % 12 = 9, and 9 / 3 + 1 gives Q4
  // of the year 2024-25, so "Q4-24": the number after the quarter is the year in which the
  // financial year began.
  const [year = 0, month = 1] = String(order_dt).split('-').map(Number)
  if (period === 'Monthly') return `${MONTHS[month - 1]}-${String(year).slice(-2)}`
  const whole = yearOf(year, month)
  return period === 'Yearly' ? whole : `Q${Math.floor(((month + 8) % 12) / 3) + 1}-${whole.slice(2, 4)}`
}

function yearOf(year: number, month: number) {
  // January to March belong to the financial year that began the April before, so March 2024 gives
  // "2023-24".
  const first = month < 4 ? year - 1 : year
  return `${first}-${String(first + 1).slice(-2)}`
}

/**
 * Sorting comes before grouping so that periods can appear in order of time. Their labels wouldn't
 * sort that way: "Apr-24" comes before "Jan-24" as text.
 */
const units = (rows: Row[], period: Period) =>
  groups(
    rows.toSorted((a, b) => String(a.order_dt).localeCompare(String(b.order_dt))),
    (row) => unitOf(row, period),
  )

const isDelivered = ({ deliv }: Row) => Boolean(deliv)
const round = (value: number) => Math.round(value * 100) / 100
/**
 * A missing or non-numeric value counts as 0 instead of turning the whole total into NaN.
 */
const sum = (rows: Row[], field: string) =>
  round(rows.reduce((total, row) => total + (Number(row[field]) || 0), 0))
const grams = (rows: Row[]) => sum(rows, 'wt')
const pieces = (rows: Row[]) => sum(rows, 'pcs')
const counted = (rows: Row[], field: string) =>
  groups(rows, (row) => row[field]).map(([name, { length: count }]) => ({ name, count }))

/** Returns a copy of an order, dated some days earlier. */
function earlier(row: Row, days: number) {
  // The added time makes `Date` read the day as local midnight. A bare date would be read as
  // midnight UTC, which is still the day before in zones west of it. An empty date stays null.
  const moved = (day: unknown) => (day ? toDay(addDays(new Date(`${String(day)}T00:00:00`), -days)) : null)
  const ir_date = moved(row.ir_date)
  // The month and financial year must follow the moved date: 2024-04-02 moved back 3 days is
  // 2024-03-30, so they become Mar and 2023-24.
  const [year = 0, month = 1] = String(ir_date).split('-').map(Number)
  return {
    ...row,
    jn: `${String(row.jn)}-${days}`,
    ir_date,
    order_dt: moved(row.order_dt),
    deliv: moved(row.deliv),
    mnth: MONTHS[month - 1],
    finyr: yearOf(year, month),
  }
}
