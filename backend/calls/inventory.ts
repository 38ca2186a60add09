import type { Calls } from '../engine/call'
import { bulk } from '../mechanisms/bulk'
import { change } from '../mechanisms/change'
import { list } from '../mechanisms/list'
import { replaceSet } from '../mechanisms/sets'

export const inventoryCalls: Calls = {
  'GET item_mstr_get_all': list('item', { where: { active: true } }),
  'GET item_common_item_codes': list('item'),
  'GET in_complete_item_to_unique_string_wise': list('in_complete_item', { by: 'unique_string' }),
  'GET in_complete_item_to_delete': change('in_complete_item', { by: 'unique_string', remove: true }),
  'GET ware_house_with_expand_records': list('ware_house', { by: 'active entity_id typ_of_warehouse' }),
  'POST item_mstr_multiple_insert': bulk('item'),
  'POST hsn_tax_dtl_multiple_insert': replaceSet('hsn_tax', ['hs_code_id']),
}
