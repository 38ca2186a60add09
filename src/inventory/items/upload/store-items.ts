import { $api } from '@/frame/http'
import { wasRefused } from '@/kit/requests/create-once'
import { listOf } from '@/kit/requests/list-of'
import { TellingError } from '@/kit/requests/save-failure'
import { sameId, type Id } from '@/kit/values/ids'
import { universalFilter, type ItemFilter } from '../universal-filter'
import type { ItemBody } from './batch-bodies'

const STATES = ['Open', 'Approved', 'Hold', 'Reject', 'Reopen']

interface ListedItem {
  id: Id
  bar_code: string | null
  created_by: Id | null
  authorization_status_arr?: unknown[] | null
}

/** Items in whatever state of approval. */
export async function readStored(chosen: ItemFilter) {
  const question = { ...universalFilter({ ...chosen, approved_status: STATES }), is_off_set: 'false' }
  return listOf<ListedItem>(await $api.post('items_mstr_by_universal_filters', question))
}

/**
 * Stores many items, each of them once: when an answer was lost, those that are there after all are found by their bar
 * codes. None of these was in use before, or the item would not have been let through.
 */
export function itemStorer() {
  /** By the numbers of the items in their workbook. */
  const ids = new Map<string, Id>()
  /** What was sent, and has perhaps been stored. */
  let unclear: readonly ItemBody[] = []

  async function look() {
    const found = await readStored({ bar_code: unclear.map(({ bar_code }) => bar_code!) })
    const byCode = new Map(found.map((item) => [item.bar_code, item]))
    for (const { seq_no, bar_code, created_by } of unclear) {
      const item = byCode.get(bar_code)
      if (item && sameId(item.created_by, created_by)) ids.set(seq_no, item.id)
    }
    unclear = []
  }

  async function store(all: readonly ItemBody[]) {
    if (unclear.length) await look()
    const item = all.filter(({ seq_no }) => !ids.has(seq_no))
    if (item.length === 0) return
    unclear = item
    try {
      const stored = listOf<{ id: Id; seq_no: Id }>(await $api.post('item_mstr_multiple_insert', { item }))
      for (const { id, seq_no } of stored) ids.set(String(seq_no), id)
      unclear = []
    } catch (error) {
      if (wasRefused(error)) unclear = []
      throw error
    }
    if (ids.size === 0) throw new TellingError('The server has stored none of them.')
  }

  return {
    ids,
    store,
    get hasBegun() {
      return ids.size > 0 || unclear.length > 0
    },
  }
}
