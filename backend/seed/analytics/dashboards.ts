/*
 * Produces sample figures for the dashboards: sales and stock by branch, sub-division, design and
 * weight range, and a run of orders for two brands. All numbers come from loop positions instead
 * of chance, so the same input and clock give the same rows. Orders are built once and stored
 * twice, in collections with the field names of the analytics service and in production with those
 * of the dashboard.
 */
import { addDays, toDay } from '../../engine/dates'
import type { Records } from '../../engine/records'
import { adder } from '../rows'

/**
 * The order matters, because the position sets the weight of a piece: 1.5 * 2 ** r gives 1.5, 3,
 * 6, 12 and 24 grams, each inside its range. A sixth range would start with zero pieces sold.
 */
const RANGES = ['0-2 g', '2-5 g', '5-10 g', '10-20 g', '20-50 g']
const SEGMENTS = ['Bridal', 'Daily wear']
const PRODUCTS = [
  { product: 'Rings', sub_product: 'Bands', category: 'Wedding rings' },
  { product: 'Rings', sub_product: 'Solitaires', category: 'Engagement rings' },
  { product: 'Chains', sub_product: 'Rope chains', category: 'Long chains' },
]
const DESIGNS = [
  { sub_category: 'Plain', design: 'Classic', design_cls: 'A' },
  { sub_category: 'Studded', design: 'Floral', design_cls: 'B' },
]

/** Adds six months of sales and the current stock, for each branch, sub-division and weight range. */
export function seedSalesStock(records: Records, branches: string[]) {
  const add = adder(records)
  // Only sub-divisions of the current entity count. If it has none, no sales rows are made.
  const subdivisions = records.where('subdivision', { entity_id: records.entity })
  const rows = branches.flatMap((branch, b) =>
    subdivisions.flatMap((subdivision, s) =>
      DESIGNS.flatMap((design, d) =>
        RANGES.map((range, r) => {
          // Lighter pieces sell more. With the other positions at 0, the first range sells 30
          // pieces and the last 6. Thirty pieces of 1.5 grams weigh 45 grams and are worth 279000.
          const sale_pcs = 6 * (5 - r) + 4 * b + 3 * s + 2 * d
          // The remainder keeps the stock between 2 and 7 pieces, so no row is without stock.
          const stk_pcs = 2 + ((r * 2 + b + s + d) % 6)
          const grams = 1.5 * 2 ** r
          return {
            branch,
            range,
            month: 6,
            ...design,
            ...PRODUCTS[s % PRODUCTS.length],
            segment: SEGMENTS[(b + s) % SEGMENTS.length],
            division: records.get('division', subdivision.division_id)?.name,
            sub_division: subdivision.name,
            sale_pcs,
            sale_grwt: sale_pcs * grams,
            sale_value: sale_pcs * grams * 6200,
            stk_pcs,
            stk_grwt: stk_pcs * grams,
            stock_value: stk_pcs * grams * 5900,
            wrk_pcs: (r + d) % 3,
          }
        }),
      ),
    ),
  )
  add('sales_stock', rows)
}

const BRANDS = [
  { company: 'Morvet', collectionName: 'pellix_morvet_morvet_production_new' },
  { company: 'Dunvale', collectionName: 'pellix_dunvale_dunvale_cpo_new' },
]
const CUSTOMERS = ['Aurum House', 'The Bridal Room', 'Solite Exports', 'Kiran Jewels', 'Meridian']
/**
 * Orders pick a category with i % 4 and a kind with i % 3, so those numbers must change along with
 * the lengths of these two lists.
 */
const CATEGORIES = ['Rings', 'Chains', 'Earrings', 'Bangles']
const KINDS = ['Stock', 'Customer order', 'Repair']
const STYLES = ['Plain', 'Floral', 'Geometric', 'Studded', 'Filigree']
const SALESMEN = ['Tarun Mittal', 'Usha Dev', 'Farah Khan']

/** Adds the orders of two brands, both as the analytics service keeps them and as the dashboard does. */
export function seedOrders(records: Records) {
  const add = adder(records)
  const { now } = records
  // The brand's position shifts pieces and weights, so the two brands do not show the same
  // figures.
  for (const [b, { company, collectionName }] of BRANDS.entries()) {
    const orders = Array.from({ length: 60 }, (_, i) => {
      // Orders lie six days apart, from yesterday back to 355 days ago. Delivery is 12 days after
      // this day, which is in the future only for the first two orders, and these have no delivery
      // date because i % 7 is below 2.
      const day = addDays(now, -(i * 6 + 1))
      const client = CUSTOMERS[i % CUSTOMERS.length]!
      return {
        ucc_name: client.slice(0, 3).toUpperCase(),
        customername: client,
        // The analytics service has these two dates swapped.
        ir_date: toDay(day),
        order_dt: toDay(addDays(day, 2)),
        deliv: i % 7 < 2 ? null : toDay(addDays(day, 12)),
        o: KINDS[i % 3],
        name: STYLES[(i >> 1) % STYLES.length],
        category: CATEGORIES[i % 4],
        pcs: 1 + ((i + b) % 5),
        wt: 4.25 * (1 + ((i * 7 + b) % 9)),
        tarwt: i % 2 ? 0.5 : 0,
        jn: `${company[0]}${1000 + i}`,
        design_no: `D${200 + (i % 25)}`,
        bara: null,
        gala: null,
        mnth: null,
        finyr: null,
        company,
        division: (i >> 2) % 3 ? 'Gold' : 'Platinum',
        branch: 'Mumbai',
        segment: 'Retail',
        salesman: SALESMEN[i % SALESMEN.length],
      }
    })
    add(
      'collections',
      orders.map((row) => ({ collectionName, row })),
    )
    // Renames three fields and swaps the two dates back. The second order has ir_date 7 days ago
    // and order_dt 5 days ago in collections; here order_dt is 7 days ago and ir_date 5.
    add(
      'production',
      orders.map(({ ucc_name, customername, salesman, ir_date, order_dt, ...order }) => ({
        ...order,
        uccname: ucc_name,
        client_name_as_per_sales: customername,
        emloyee_name: salesman,
        order_dt: ir_date,
        ir_date: order_dt,
      })),
    )
  }
}
