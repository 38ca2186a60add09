import { $api } from '@/frame/requests/http'
import { useRecordList } from '@/frame/requests/record-list'
import type { PickEntries } from '@/kit/fields/pick-entries'
import { isBlank, type Id } from '@/kit/values/ids'
import { itemName } from '../../item-name'
import { joinedCode, LEVEL_IDS, type BatchItem } from '../batch-item'
import type { Masters } from '../read-lists'

type Items = PickEntries['items']

/** A rejected item during its correction. Sections depend on its division, and categories on its section. */
export interface CorrectedItem extends BatchItem {
  sections: Items
  categories: Items
}

/** What else changes in an item when its division or section changes. */
interface Follow {
  /** The choice that is cleared. */
  clears: 'section_id' | 'item_category_id'
  /** The list that gets new options. */
  narrows: 'sections' | 'categories'
}

const FOLLOWS: Record<'division_id' | 'section_id', Follow> = {
  division_id: { clears: 'section_id', narrows: 'sections' },
  section_id: { clears: 'item_category_id', narrows: 'categories' },
}

/** The fields from which the name of an item is built. */
const NAME_PARTS = ['brand', 'color', 'packagingunit', 'item_category_id']

const text = (value: unknown) => (isBlank(value) ? null : String(value))

const partsOf = ({ brand, color: colors, packagingunit: packaging_unit }: BatchItem) => ({
  brand,
  colors,
  packaging_unit,
})

/** Whether an item has a name that was not built from its parts. */
const hasOwnName = (item: BatchItem) =>
  !isBlank(item.itemname) && !`${item.itemname}/`.startsWith(`${itemName(partsOf(item))}/`)

/** Keeps the fields of items consistent while they are corrected. */
export function useCorrectedItems({ levels, hsCodes }: Masters) {
  const codes = LEVEL_IDS.map((level) => new Map(levels[level].map(({ id, code }) => [String(id), code])))
  const descriptions = new Map(hsCodes.map(({ id, description }) => [String(id), description]))
  const categories = new Map(levels.item_category_id.map(({ id, name }) => [String(id), name]))

  /** Lists by division or section. Each is loaded only once. */
  const asked = new Map<string, Items>()
  function below(field: 'division_id' | 'section_id', id: Id | null): Items {
    if (isBlank(id)) return []
    const address =
      field === 'division_id' ? 'onchanges_division_To_Section' : 'onchanges_section_To_ItemCategory'
    const key = `${address} ${id}`
    const known = asked.get(key)
    if (known) return known
    const list = useRecordList(address, { client: $api, params: { [field]: [id], active: true } })
    asked.set(key, list)
    return list
  }

  function recode(item: CorrectedItem) {
    item.only_code = joinedCode(LEVEL_IDS.map((level, place) => codes[place]!.get(String(item[level]))))
  }

  /** The numbers of items with a name of their own, such as one that the user has typed. */
  const named = new Set<string>()

  /** Builds the name of an item again if one of its parts has changed, unless it has a name of its own. */
  function rename(item: CorrectedItem, fields: ReadonlySet<string>) {
    if (fields.has('itemname')) named[item.itemname ? 'add' : 'delete'](item.sno)
    if (named.has(item.sno) || !NAME_PARTS.some((part) => fields.has(part))) return
    item.itemname = itemName({ ...partsOf(item), category: categories.get(String(item.item_category_id)) })
  }

  return {
    /** Prepares a rejected item for correction. It may lack lists, and contain numbers instead of strings. */
    opened(stored: BatchItem): CorrectedItem {
      const sno = String(stored.sno)
      if (hasOwnName(stored)) named.add(sno)
      return {
        ...stored,
        sno,
        barcode: text(stored.barcode),
        brand: text(stored.brand),
        color: text(stored.color),
        attributelist: stored.attributelist ?? [],
        uom_details: stored.uom_details ?? [],
        uom_convertion_details: stored.uom_convertion_details ?? [],
        sections: levels.section_id,
        categories: levels.item_category_id,
      }
    },

    /** Updates what depends on the changed `fields`. Values that were entered at the same time are kept. */
    follow(item: CorrectedItem, fields: ReadonlySet<string>) {
      for (const field of ['division_id', 'section_id'] as const) {
        if (!fields.has(field)) continue
        const { clears, narrows } = FOLLOWS[field]
        if (!fields.has(clears)) item[clears] = null
        item[narrows] = below(field, item[field])
      }
      if (fields.has('hs_code_id')) item.hs_code_desc = descriptions.get(String(item.hs_code_id)) ?? null
      recode(item)
      rename(item, fields)
    },

    /**
     * Copies a field into all items below. Copying a division or a section clears the next level, even in the
     * item that it is copied from.
     */
    copyDown(items: readonly CorrectedItem[], from: CorrectedItem, field: keyof CorrectedItem) {
      const follow = field === 'division_id' || field === 'section_id' ? FOLLOWS[field] : undefined
      for (const item of items.slice(items.indexOf(from))) {
        Reflect.set(item, field, from[field])
        if (follow) {
          item[follow.narrows] = from[follow.narrows]
          item[follow.clears] = null
        }
        if (field === 'hs_code_id') item.hs_code_desc = from.hs_code_desc
        recode(item)
        rename(item, new Set([field]))
      }
    },
  }
}
