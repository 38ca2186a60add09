/*
 * Measures calculations of the client without a page: a tree of sales, the payments of a quotation
 * and the sorting of an upload. Each `begin` prepares its data outside the measured time and
 * returns the function for a run. What is timed also returns whether its result is as expected, so
 * the result is really used.
 */
import { salesTree, type SalesLevels } from '../../src/analytics/jewellery/sales-tree'
import type { BatchItem } from '../../src/inventory/items/upload/batch-item'
import { splitRows, type ExistingItem } from '../../src/inventory/items/upload/split-rows'
import { treeLevels } from '../../src/kit/charts/tree-levels'
import type { LiftEntry } from '../../src/liftcare/schedules/lift-entry'
import { eachPeriodKeepsFirstDay } from '../../src/liftcare/schedules/payments'
import { blankPeriod, noFirstHike, withAnother, withPeriods } from '../../src/liftcare/schedules/periods'
import { useSchedule } from '../../src/liftcare/schedules/workbench/use-schedule'
import type { Measurement } from './measurement'
import { numbers } from './numbers'
import { timed } from './timed'

export const salesOverview: Measurement = {
  title: 'A tree of sales, by its rows',
  sizes: [1000, 10_000],
  runs: 15,
  most: { 'from rows to tree': 50 },
  begin(_, size) {
    const levels = sales(size)
    // The top of the tree must have as many nodes as the first level has rows, which is ten.
    const isWhole = () => treeLevels(salesTree(levels, size)).below().length === levels[0].length
    return () => ({ 'from rows to tree': timed(isWhole) })
  },
}

/** Returns this many rows over four levels. Most of them are designs. */
function sales(size: number): SalesLevels {
  // Each remainder divides the next, so every row has one line of parents. With 1000 rows, design
  // 350 belongs to kind 150, client 50 and category 0. This needs a size that is a multiple of
  // 100.
  const rows = numbers(size).map((index) => ({
    category: `Category ${index % 10}`,
    clientname: `Client ${index % (size / 10)}`,
    order_type: `Kind ${index % (size / 5)}`,
    designtype: `Design ${index}`,
    count: 1,
    grams: index,
    sales: index,
  }))
  // For a size of 1000 the levels have 10, 100, 200 and 690 rows, together 1000 again.
  return [
    rows.slice(0, 10),
    rows.slice(0, size / 10),
    rows.slice(0, size / 5),
    rows.slice(0, size * 0.7 - 10),
  ]
}

export const instalments: Measurement = {
  title: 'A quotation over three years, by its lifts',
  sizes: [30, 300],
  aim: 10,
  runs: 15,
  begin(_, size) {
    const rules = { firstHike: noFirstHike, keepsFirstDay: eachPeriodKeepsFirstDay }
    // The schedule is built and given its payment terms once per size. Runs then change the same
    // schedule one after another.
    const schedule = useSchedule(rules, { lifts: numbers(size).map((number) => liftOf(number + 1)) })
    schedule.pay({ payment_frequency: 'Monthly', tax_mstr_id: { id: 1, taxper: 18 } })
    return (run) => ({
      'from price to payments': timed(() => {
        const [first, ...others] = schedule.lifts
        // The price differs from run to run, for example 12,003 in run 3, so there is something
        // new to calculate. `with` copies the array and leaves the former periods as they were.
        const periods = first!.amc_dataset.with(0, { ...first!.amc_dataset[0]!, basic_value: 12_000 + run })
        // Only the first lift is replaced; the others are handed back as the same objects.
        schedule.takePeriods([withPeriods(first!, periods, noFirstHike), ...others])
        // Reading both results here keeps the work of producing them within the measured time.
        return Boolean(schedule.total_value_with_tax && schedule.consolidated.length)
      }),
    })
  },
}

/** Returns a lift with three periods of a year each. */
function liftOf(lift_id: number): LiftEntry {
  const [type, names] = [
    { id: 1, renewaltype: 'Paid' },
    { lift_code: `L${lift_id}`, policy_name: 'Full' },
  ]
  const places = { building_name: '-', block: '-', lift_make: '-', route_no: '-', sales_tcv: 0 }
  const sets = { amc_dataset: [], visit_schedule: [], payment_table_dataset: [] }
  const lift = { lift_id, ...names, ...places, ...sets, total_start_date: null, total_end_date: null }
  const year = { ...blankPeriod('2027-04-01'), no_of_years: 1, renewal_type_id: type, basic_value: 12_000 }
  // Starts from a single year, and each `withAnother` appends one more period.
  return withPeriods(lift, withAnother(withAnother([year])), noFirstHike)
}

export const itemUpload: Measurement = {
  title: 'Sorting an upload of items against ten times as many',
  sizes: [500, 5000],
  aim: 15,
  runs: 9,
  begin(_, size) {
    // With a size of 500 these are the numbers 0 to 4999. Uploaded item 10 repeats number 10,
    // while item 11 becomes 5011, which is new.
    const existing = numbers(size * 10).map(existingItem)
    // One in ten items already exists.
    const items = numbers(size).map((number) =>
      uploadedItem(number, number % 10 ? size * 10 + number : number),
    )
    // Exactly the repeated items must be refused: 50 of 500. Sizes have to be multiples of ten.
    const isSorted = () => splitRows(items, existing).refused.length === size / 10
    return () => ({ 'from rows to refusals': timed(isSorted) })
  },
}

/** Puts the items into a few categories, so that many of them share a place. */
const place = (number: number) => ({
  division_id: 1,
  section_id: number % 5,
  item_category_id: number % 10,
  item_type_id: 1,
  item_classification_id: 1,
})

const existingItem = (number: number): ExistingItem => ({
  ...place(number),
  bar_code: `B${number}`,
  brand: `Brand ${number % 50}`,
  colors: `P-${number}`,
})

/**
 * A repeated item has the same place, brand and colour as the existing one, but its bar code
 * starts with a small b instead of a capital.
 */
const uploadedItem = (sno: number, number: number): BatchItem => ({
  ...place(number),
  sno: String(sno),
  only_code: 'CODE',
  barcode: `b${number}`,
  brand: `Brand ${number % 50}`,
  color: `P-${number}`,
  packagingunit: null,
  itemname: null,
  imagelink: null,
  hs_code_id: null,
  hs_code_desc: null,
  attributelist: [],
  uom_details: [],
  uom_convertion_details: [],
})
