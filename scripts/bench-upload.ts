import type { BatchItem } from '../src/inventory/items/upload/batch-item'
import { splitRows, type ExistingItem } from '../src/inventory/items/upload/split-rows'
import { middle } from './bench-screens'

const RUNS = 9

/** Times to sort an upload of each size into what can be stored and what is refused, against ten times as many items. */
export const measureSorting = (sizes: number[]): number[] =>
  sizes.map((size) => {
    const existing = numbers(size * 10).map(existingItem)
    // Every tenth is there already.
    const items = numbers(size).map((number) =>
      uploadedItem(number, number % 10 ? size * 10 + number : number),
    )
    const times = Array.from({ length: RUNS }, () => {
      const start = performance.now()
      const { refused } = splitRows(items, existing)
      if (refused.length !== size / 10) throw new Error('Items are sorted wrongly')
      return performance.now() - start
    })
    return middle(times)
  })

const numbers = (size: number) => Array.from({ length: size }, (_, number) => number)

/** Few categories hold most of the items: these share their place. */
const place = (number: number) => ({
  ...{ division_id: 1, section_id: number % 5, item_category_id: number % 10, item_type_id: 1 },
  item_classification_id: 1,
})

const existingItem = (number: number): ExistingItem => ({
  ...place(number),
  ...{ bar_code: `B${number}`, brand: `Brand ${number % 50}`, colors: `P-${number}` },
})

const uploadedItem = (sno: number, number: number): BatchItem => ({
  ...place(number),
  ...{ sno: String(sno), only_code: 'CODE', barcode: `b${number}`, brand: `Brand ${number % 50}` },
  ...{ color: `P-${number}`, packagingunit: null, itemname: null, imagelink: null, hs_code_id: null },
  ...{ hs_code_desc: null, attributelist: [], uom_details: [], uom_convertion_details: [] },
})
