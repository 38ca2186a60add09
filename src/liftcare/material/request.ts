import { $tenant } from '@/frame/requests/http'
import { useLookups, type Lookup } from '@/frame/requests/lookups'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import { answerOr } from '@/kit/requests/shared-record'
import { isBlank, sameId, type Id } from '@/kit/values/ids'
import { wholePart } from '../schedules/figures'
import type { Typed } from '../schedules/lift-entry'

export const REQUEST_TYPES = ['Replacement', 'Repairs'] as const
export type RequestType = (typeof REQUEST_TYPES)[number]
export const ITEM_TYPES = [
  { id: 1, name: 'Single Item' },
  { id: 2, name: 'Package' },
]

/** The question if someone approves without ticking an item. */
export const NOTHING_TICKED = [
  'Approve without any item?',
  'No item is ticked, so none of them will go any further.',
  { color: 'orange' },
] as const

/** The question if someone continues although no item was approved. */
export const NOTHING_APPROVED = [
  'Continue without any item?',
  'No item was approved, so there is nothing to pay for.',
  { color: 'orange' },
] as const

export interface RequestRow {
  item_mstr_id: Id | null
  quantity: Typed
  reason_for_requirement_id: Id | null
  spare_group_id: Id | null
  item_type_id: number | null
  /** 1 if the customer pays for the item; null if that is unknown, or if nothing says so. */
  warranty: number | null
  /** The lift, item and reason for which `warranty` was determined. */
  matchedFor: string
  /** The lift, item and reason for which a match was last requested. */
  askedFor: string
  /** The group and type that a match may replace. If the row has others, the user has chosen them since. */
  replaceable: Pick<RequestRow, 'spare_group_id' | 'item_type_id'>
  /** The group and type that a match has filled in, and the item they are for. */
  filled: Pick<RequestRow, 'item_mstr_id' | 'spare_group_id' | 'item_type_id'> | null
}

export const blankRow = (): RequestRow => ({
  item_mstr_id: null,
  quantity: '',
  reason_for_requirement_id: null,
  spare_group_id: null,
  item_type_id: null,
  warranty: null,
  matchedFor: '',
  askedFor: '',
  replaceable: { spare_group_id: null, item_type_id: null },
  filled: null,
})

/** The options of the form. */
const requestLookups: Record<string, Lookup> = {
  policy_type_dataset: { table: 'policy_type_mstr', columns: ['id', 'ptype'] },
  item_name_dataset: { table: 'item', columns: ['id', 'name'] },
  spare_group_dataset: { table: 'spare_group_master', columns: ['id', 'group_name'] },
  lift_code_dataset: { table: 'lift', columns: ['id', 'lift_code'] },
  reason_for_requirement_dataset: {
    table: 'reason_for_requirement',
    columns: ['id', 'reason', 'scope_bill'],
  },
}

/**
 * Provides the options of the form, and the names of records that are only known by id. Pages that show lines
 * use `readNeeded`, so that no one decides on items without a name. `offered` selects the items to choose
 * from.
 */
export function useRequestLists(
  names: readonly string[] = Object.keys(requestLookups),
  offered?: Lookup['offered'],
) {
  const lookupOf = (name: string) =>
    name === 'item_name_dataset' ? { ...requestLookups[name]!, offered } : requestLookups[name]!
  const { lists, read } = useLookups(Object.fromEntries(names.map((name) => [name, lookupOf(name)])))
  return {
    lists,
    read,
    async readNeeded() {
      await read()
      if (Object.values(lists).some(({ failed }) => failed)) throw new Error('The names could not be read')
    },
    /** Adds the items of saved lines that the list lacks because they have been inactivated. */
    async readFormerItems(ids: readonly Id[]) {
      const items = lists.item_name_dataset!
      const isListed = (id: Id) => items.rows.some((one) => sameId(Reflect.get(one, 'id'), id))
      const missing = [...new Set(ids)].filter((id) => !isBlank(id) && !isListed(id))
      const readItem = async (id: Id) => ({
        id,
        name: (await $tenant.get(path`item/${id}`)).data.data.name ?? '',
      })
      const found = await Promise.all(
        missing.map((id) => answerOr<object>({ id, name: '' }, () => readItem(id))),
      )
      items.rows = [...items.rows, ...found]
    },
    nameOf(list: string, id: Id | null | undefined) {
      const entry = lists[list]!.rows.find((one) => sameId(Reflect.get(one, 'id'), id))
      return entry ? String(Reflect.get(entry, requestLookups[list]!.columns[1]!)) : ''
    },
  }
}

/** Returns a line as it is saved. Its number shows whether it is billed. */
export const requestLine = (row: RequestRow, requestId: Id) => ({
  active: true,
  mr_id: requestId,
  spare_group_id: row.spare_group_id,
  item_type_id: row.item_type_id,
  item_mstr_id: row.item_mstr_id,
  quantity: wholePart(row.quantity),
  reason_for_requirement_id: row.reason_for_requirement_id,
  scope_bill_flag: row.warranty,
  mr_no: `${requestId}-${row.warranty === 1 ? 1 : 2}`,
})

/** A saved line of a request. Its fields contain ids. */
export interface StoredLine {
  mr_items_id: Id
  mr_type: string
  policy_type: Id | null
  item_type: number
  item_requested: Id
  quantity: number
  reason_for_requirement: Id | null
  spare_group: Id | null
  /** The decision of the technical approvers, if the server sends it. */
  technical_approval_flag?: unknown
}

export const readRequestStatus = async (requestId: Id) =>
  (await $tenant.get<{ data: { status: string } }>(path`get_mr_details_status/${requestId}`)).data.data.status

export const readLines = async (requestId: Id, address = 'get_mr_approval_data') =>
  listOf<StoredLine>(await $tenant.get(path`${address}/${requestId}`))
