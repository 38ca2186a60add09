import { $api } from '@/frame/requests/http'
import { useRecordList } from '@/frame/requests/record-list'
import type { PickEntries } from '@/kit/fields/pick-entries'
import { isBlank, type Id } from '@/kit/values/ids'
import { joinedCode, LEVEL_IDS, type BatchItem } from '../batch-item'
import type { Masters } from '../read-lists'

type Items = PickEntries['items']

/** A refused item under correction. Its sections follow from its division, its categories from its section. */
export interface CorrectedItem extends BatchItem {
  sections: Items
  categories: Items
}

/** What becomes of an item when one of its choices changes. */
interface Follow {
  /** The choice that no longer holds. */
  clears: 'section_id' | 'item_category_id'
  /** What there is to choose from instead. */
  narrows: 'sections' | 'categories'
}

const FOLLOWS: Record<'division_id' | 'section_id', Follow> = {
  division_id: { clears: 'section_id', narrows: 'sections' },
  section_id: { clears: 'item_category_id', narrows: 'categories' },
}

const text = (value: unknown) => (isBlank(value) ? null : String(value))

/** Keeps what belongs together in the items of a batch, while they are corrected. */
export function useCorrectedItems({ levels, hsCodes }: Masters) {
  const codes = LEVEL_IDS.map((level) => new Map(levels[level].map(({ id, code }) => [String(id), code])))
  const descriptions = new Map(hsCodes.map(({ id, description }) => [String(id), description]))

  /** Each division and section is asked once. */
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

  return {
    /** An item as it came from the store, where numbers may have become texts and lists may be missing. */
    opened: (stored: BatchItem): CorrectedItem => ({
      ...stored,
      sno: String(stored.sno),
      barcode: text(stored.barcode),
      brand: text(stored.brand),
      color: text(stored.color),
      attributelist: stored.attributelist ?? [],
      uom_details: stored.uom_details ?? [],
      uom_convertion_details: stored.uom_convertion_details ?? [],
      sections: levels.section_id,
      categories: levels.item_category_id,
    }),

    /** Something was entered into these fields; what was entered with it stays. */
    follow(item: CorrectedItem, fields: ReadonlySet<string>) {
      for (const field of ['division_id', 'section_id'] as const) {
        if (!fields.has(field)) continue
        const { clears, narrows } = FOLLOWS[field]
        if (!fields.has(clears)) item[clears] = null
        item[narrows] = below(field, item[field])
      }
      if (fields.has('hs_code_id')) item.hs_code_desc = descriptions.get(String(item.hs_code_id)) ?? null
      recode(item)
    },

    /** Copies what an item has in one field, and what belongs to it, into the items below. */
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
      }
    },
  }
}
