import type { Id } from '@/kit/values/ids'

/** What belongs to an item and is stored in one request. */
type Kind =
  | 'item_uom'
  | 'item_uom_conversions'
  | 'item_mstr_attribute'
  | 'item_vendor_product_code'
  | 'year_mark_space'
  | 'item_mstr_bom'

/** The rows of an item, each kind with a flag; a kind without rows stays as it is stored. */
export function detailRows(item_mstrs_id: Id | null, kinds: Partial<Record<Kind, readonly object[]>>) {
  const flags = Object.entries(kinds).map(([kind, rows]) => [`is_${kind}`, String(rows.length > 0)])
  return { item_mstrs_id, ...kinds, ...Object.fromEntries(flags) } as Record<string, unknown>
}
