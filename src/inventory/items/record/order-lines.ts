import type { LocationQuery } from 'vue-router'
import { $api } from '@/frame/requests/http'
import { global_push_toast } from '@/kit/messages/toast'
import type { Step } from '@/kit/requests/chain'
import { listOf } from '@/kit/requests/list-of'
import { logFailure } from '@/kit/requests/log'
import { readOnce } from '@/kit/requests/read-once'
import { matchingRows, sameId, type Id } from '@/kit/values/ids'

/** A line of an uploaded purchase order whose item did not exist yet. */
interface OrderLine {
  po_qty: unknown
  due_date: unknown
  rate: unknown
  similar_unique_string: string
  excel_id?: Id | null
  /** Set once the line has its item. */
  item_mstr_id?: Id | null
}

const read = async (params: object) => listOf<OrderLine>(await $api.get('po_excel_upload', { params }))

/**
 * Returns a function that creates the step for entering the new item in a purchase order. There is no step
 * unless the form was opened for an order. If the lines of the order cannot be loaded, the user is asked to
 * enter the item there.
 */
export function orderLines({ flag, excel_id }: LocationQuery) {
  if (flag !== 'uploads') return () => []
  const readLines = readOnce(async () => matchingRows(await read({ excel_id }), { excel_id }))
  readLines().catch((error: unknown) => logFailure('Lines of a purchase order', error))

  return (item: () => { id: Id; name: string | null }): Step[] => [
    {
      failure: 'The item is saved, but is not in the purchase order yet.',
      isStored: async () =>
        (await read({ active: true })).some(({ item_mstr_id }) => sameId(item_mstr_id, item().id)),
      async run() {
        const lines = await readLines().catch((error: unknown) => {
          logFailure('Lines of a purchase order', error)
          const told =
            'The lines of the purchase order could not be loaded. Enter the new item there yourself.'
          global_push_toast('warning', told)
          return []
        })
        const { id: item_mstr_id, name } = item()
        const rows = lines.map(({ po_qty, due_date, rate, similar_unique_string }) => ({
          item_mstr_id,
          name,
          po_qty,
          due_date,
          rate,
          unique_string: similar_unique_string,
        }))
        if (rows.length)
          await $api.post('all_po_excel_upload_multiple_insert', { po_excel_correct_items: rows })
      },
    },
  ]
}
