import { $api } from '@/frame/requests/http'
import { global_push_toast } from '@/kit/messages/toast'
import { logFailure } from '@/kit/requests/log'
import { reasonOf } from '@/kit/requests/save-failure'
import type { Id } from '@/kit/values/ids'

/**
 * Replaces all rows of one kind for an item. New ones are added only after the old ones are deleted, or the
 * item would have both. Shows the result, and returns whether it succeeded.
 */
export async function replaceRows(
  table: 'item_uom' | 'item_uom_conversions' | 'item_mstr_attribute',
  item: Id,
  rows: readonly object[],
  saved: string,
): Promise<boolean> {
  const params = { table_name: table, id_column_name: 'item_mstr_id', mstr_id_arr: [item] }
  try {
    await $api.get('update_delete_tenant_all_masters', { params: { ...params, is_delete_update: 'Delete' } })
    if (rows.length) await $api.post(`${table}_multiple_insert`, { [table]: rows })
  } catch (error) {
    logFailure(saved, error)
    global_push_toast('error', `Not saved. ${reasonOf(error)}`)
    return false
  }
  global_push_toast('success', saved)
  return true
}
