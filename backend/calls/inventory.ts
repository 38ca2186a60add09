/*
 * Lists warehouses, lists and removes in_complete_item rows by their unique_string, and replaces
 * the hsn_tax rows of one hs_code_id as a set, all through shared mechanisms.
 */
import type { Calls } from '../engine/call'
import { change } from '../mechanisms/change'
import { list } from '../mechanisms/list'
import { replaceSet } from '../mechanisms/sets'

export const inventoryCalls: Calls = {
  'GET in_complete_item_to_unique_string_wise': list('in_complete_item', { by: 'unique_string' }),
  'GET in_complete_item_to_delete': change('in_complete_item', { by: 'unique_string', remove: true }),
  'GET ware_house_with_expand_records': list('ware_house', { by: 'active entity_id typ_of_warehouse' }),
  'POST hsn_tax_dtl_multiple_insert': replaceSet('hsn_tax', ['hs_code_id']),
}
