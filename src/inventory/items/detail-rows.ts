import type { Id } from '@/kit/values/ids'

/** Kinds of rows that belong to an item and are saved in one request. */
type Kind =
  | 'item_uom'
  | 'item_uom_conversions'
  | 'item_mstr_attribute'
  | 'item_vendor_product_code'
  | 'year_mark_space'
  | 'item_mstr_bom'

/**
 * Returns an item's rows with a flag for each kind. If a kind has no rows, the server keeps the saved ones.
 */
export function detailRows(item_mstrs_id: Id | null, kinds: Partial<Record<Kind, readonly object[]>>) {
  const flags = Object.entries(kinds).map(([kind, rows]) => [`is_${kind}`, String(rows.length > 0)])
  return { item_mstrs_id, ...kinds, ...Object.fromEntries(flags) } as Record<string, unknown>
}
