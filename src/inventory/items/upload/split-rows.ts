import { isBlank, type Id } from '@/kit/values/ids'
import { LEVEL_IDS, type BatchItem, type LevelId } from './batch-item'

/** What is there already, as far as new items may not repeat it. */
export interface ExistingItem extends Record<LevelId, Id | null> {
  bar_code: string | null
  brand: string | null
  colors: string | null
}

const folded = (value: unknown) =>
  String(value ?? '')
    .trim()
    .toLowerCase()
const keyOf = (values: readonly unknown[]) => JSON.stringify(values.map(folded))

/**
 * Finds out whether items are there already. All are looked through once, then each question costs the same however many
 * there are.
 */
export function existingItems(items: readonly ExistingItem[]) {
  const codes = new Set(items.map(({ bar_code }) => folded(bar_code)))
  const combinations = new Set<string>()
  for (const item of items) {
    const places = LEVEL_IDS.map((level) => item[level])
    if (places.some(isBlank)) continue
    combinations.add(keyOf(places))
    if (isBlank(item.brand)) continue
    combinations.add(keyOf([...places, item.brand]))
    if (!isBlank(item.colors)) combinations.add(keyOf([...places, item.brand, item.colors]))
  }
  return {
    sameBarCode: ({ barcode }: BatchItem) => codes.has(folded(barcode)),
    /** Brand and colour tell items apart only as far as the new one names them. */
    sameCombination(item: BatchItem) {
      const parts = LEVEL_IDS.map((level) => item[level]) as unknown[]
      if (!isBlank(item.brand)) parts.push(item.brand, ...(isBlank(item.color) ? [] : [item.color]))
      return combinations.has(keyOf(parts))
    },
  }
}

/** The rows that say the same as an earlier one. */
export function repeated<Row>(rows: readonly Row[], saying: (row: Row) => string): Row[] {
  const said = new Set<string>()
  return rows.filter((row) => {
    const text = saying(row)
    const isAgain = said.has(text)
    said.add(text)
    return isAgain
  })
}

export const barCodeOf = ({ barcode }: BatchItem) => barcode ?? ''
/** Letter by letter, unlike the comparison with what is there already. */
export const combinationOf = (item: BatchItem) =>
  JSON.stringify([...LEVEL_IDS.map((level) => String(item[level])), item.brand || null, item.color || null])

const isComplete = ({ only_code, barcode, uom_details }: BatchItem) =>
  only_code && barcode && uom_details.every(({ type_id }) => type_id)

/** Which items of a workbook can be stored, and which have to be corrected first. */
export function splitRows<Item extends BatchItem>(items: readonly Item[], existing: readonly ExistingItem[]) {
  const refused = new Set<Item>()
  const left = () => items.filter((item) => !refused.has(item))
  const refuse = (found: readonly Item[]) => found.forEach((item) => refused.add(item))

  refuse(items.filter((item) => !isComplete(item)))
  refuse(repeated(left(), barCodeOf))
  refuse(repeated(left(), combinationOf))
  const there = existingItems(existing)
  refuse(left().filter((item) => there.sameBarCode(item) || there.sameCombination(item)))
  return { savable: left(), refused: items.filter((item) => refused.has(item)) }
}
