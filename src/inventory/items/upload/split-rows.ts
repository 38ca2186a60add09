import { isBlank, type Id } from '@/kit/values/ids'
import { comparable } from '@/kit/values/same-text'
import { LEVEL_IDS, type BatchItem, type LevelId } from './batch-item'

/** The fields of an existing item that new ones must not repeat. */
export interface ExistingItem extends Record<LevelId, Id | null> {
  bar_code: string | null
  brand: string | null
  colors: string | null
}

/** A separator that never occurs in brands or colours. */
const BETWEEN = '\u0000'
/** Joins the level ids of an item. Written out for speed: this runs for every existing item. */
const placeOf = (item: Record<LevelId, Id | null>) =>
  `${item.division_id} ${item.section_id} ${item.item_category_id} ${item.item_type_id} ${item.item_classification_id}`

/**
 * Returns the brand and colour by which a new item is compared with existing ones. Without a colour, only the
 * brand counts. Without a brand, neither does.
 */
function kindOf({ brand, color }: BatchItem) {
  if (isBlank(brand)) return ''
  return isBlank(color) ? comparable(brand) : comparable(brand) + BETWEEN + comparable(color)
}

const byText = <Item>(items: readonly Item[], textOf: (item: Item) => string) => {
  const texts = new Map<string, Item[]>()
  for (const item of items) {
    const text = textOf(item)
    const alike = texts.get(text)
    if (alike) alike.push(item)
    else texts.set(text, [item])
  }
  return texts
}

/**
 * Finds the new items that already exist, by bar code and by their combination of levels, brand and colour.
 * There can be very many existing items, so it goes through them once and copies none.
 */
export function alreadyThere<Item extends BatchItem>(
  items: readonly Item[],
  existing: readonly ExistingItem[],
) {
  const codes = byText(items, ({ barcode }) => comparable(barcode))
  const places = new Map(
    [...byText(items, placeOf)].map(([place, inPlace]) => [place, byText(inPlace, kindOf)]),
  )
  const sameBarCode = new Set<Item>()
  const sameCombination = new Set<Item>()
  const note = (found: Set<Item>, alike: readonly Item[] = []) => alike.forEach((item) => found.add(item))

  for (const old of existing) {
    if (!isBlank(old.bar_code)) note(sameBarCode, codes.get(comparable(old.bar_code)))
    const kinds = places.get(placeOf(old))
    if (!kinds) continue
    note(sameCombination, kinds.get(''))
    if (isBlank(old.brand)) continue
    const brand = comparable(old.brand)
    note(sameCombination, kinds.get(brand))
    if (!isBlank(old.colors)) note(sameCombination, kinds.get(brand + BETWEEN + comparable(old.colors)))
  }
  return { sameBarCode, sameCombination }
}

/** Returns the rows that repeat an earlier one. */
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
/**
 * Returns the levels, brand and colour of an item as one string. It is case-sensitive, unlike the comparison
 * with existing items.
 */
export const combinationOf = (item: BatchItem) =>
  JSON.stringify([...LEVEL_IDS.map((level) => String(item[level])), item.brand || null, item.color || null])

const SAME_ROW = 'Same item as an earlier row'
const SAME_ITEM = 'Same as another item'
export const isSameItem = (reason: string) => [SAME_ROW, SAME_ITEM].includes(reason)
/** What users can change if two items count as the same. */
export const TOLD_APART = 'Only "Brand" and "Color" tell such items apart, not "Packaging Unit".'

/** Separates the items of a workbook that can be saved from those to be corrected first, with the reasons. */
export function splitRows<Item extends BatchItem>(items: readonly Item[], existing: readonly ExistingItem[]) {
  const reasons = new Map<Item, string>()
  const left = () => items.filter((item) => !reasons.has(item))
  const refuse = (reason: string, found: Iterable<Item>) => {
    for (const item of found) if (!reasons.has(item)) reasons.set(item, reason)
  }

  refuse(
    'Division, section, category, type or classification unknown, or without a code',
    items.filter(({ only_code }) => !only_code),
  )
  refuse(
    'No bar code',
    items.filter(({ barcode }) => !barcode),
  )
  refuse(
    'Unknown type of unit',
    items.filter(({ uom_details }) => uom_details.some(({ type_id }) => !type_id)),
  )
  refuse('Same bar code as an earlier row', repeated(left(), barCodeOf))
  refuse(SAME_ROW, repeated(left(), combinationOf))
  const { sameBarCode, sameCombination } = alreadyThere(left(), existing)
  refuse('Same bar code as another item', sameBarCode)
  refuse(SAME_ITEM, sameCombination)
  return { savable: left(), refused: items.filter((item) => reasons.has(item)), reasons }
}
