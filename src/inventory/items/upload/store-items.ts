import { $api } from '@/frame/requests/http'
import { wasRejected } from '@/kit/requests/rejections'
import { listOf } from '@/kit/requests/list-of'
import { sendEach } from '@/kit/requests/send-all'
import { ExplainedError } from '@/kit/requests/save-failure'
import { sameId, type Id } from '@/kit/values/ids'
import { NOT_REJECTED, readStored } from '../stored-items'
import type { ItemBody } from './batch-bodies'

/**
 * Saves many items, each only once. After a lost response, it finds the saved ones by their bar codes. Apart
 * from rejected items, no older item can have these.
 */
export function itemStorer() {
  /** Ids of the saved items by their numbers in the workbook. */
  const ids = new Map<string, Id>()
  /** Items that were sent and may have been saved. */
  let mayBeSaved: readonly ItemBody[] = []

  async function look() {
    // The response does not contain the bar codes, so there is one request for each.
    await sendEach(mayBeSaved, async ({ seq_no, bar_code, created_by }) => {
      const found = await readStored({ bar_code: [bar_code!], approved_status: NOT_REJECTED })
      const item = found.find((one) => sameId(one.created_by, created_by))
      if (item) ids.set(seq_no, item.id)
    })
    mayBeSaved = []
  }

  async function store(all: readonly ItemBody[]) {
    if (mayBeSaved.length) await look()
    const item = all.filter(({ seq_no }) => !ids.has(seq_no))
    if (item.length === 0) return
    mayBeSaved = item
    try {
      const stored = listOf<{ id: Id; seq_no: Id }>(await $api.post('item_mstr_multiple_insert', { item }))
      for (const { id, seq_no } of stored) ids.set(String(seq_no), id)
      mayBeSaved = []
    } catch (error) {
      if (wasRejected(error)) mayBeSaved = []
      throw error
    }
    if (ids.size === 0) throw new ExplainedError('The server did not save any of them.')
  }

  return {
    ids,
    store,
    get hasBegun() {
      return ids.size > 0 || mayBeSaved.length > 0
    },
  }
}
