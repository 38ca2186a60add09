import { $tenant } from '@/frame/http'
import type { Lookup } from '@/frame/lookups'
import { listOf } from '@/kit/requests/list-of'
import { path } from '@/kit/requests/path'
import type { Id } from '@/kit/values/ids'
import { wholePart } from '../schedules/figures'
import type { Typed } from '../schedules/lift-entry'

/** A request for material, and how it is entered. */

export const REQUEST_TYPES = ['Replacement', 'Repairs'] as const
export type RequestType = (typeof REQUEST_TYPES)[number]
export const ITEM_TYPES = [
  { id: 1, name: 'Single Item' },
  { id: 2, name: 'Package' },
]

export interface RequestRow {
  item_mstr_id: Id | null
  quantity: Typed
  reason_for_requirement_id: Id | null
  spare_group_id: Id | null
  item_type_id: number | null
  /** 1 when the customer pays for it; unknown without a match. */
  warranty: number | null
}

export const blankRow = (): RequestRow => ({
  ...{ item_mstr_id: null, quantity: '', reason_for_requirement_id: null },
  ...{ spare_group_id: null, item_type_id: null, warranty: null },
})

/** What the form chooses from. */
export const requestLookups: Record<string, Lookup> = {
  policy_type_dataset: { table: 'policy_type_mstr', columns: ['id', 'ptype'] },
  item_name_dataset: { table: 'item', columns: ['id', 'name'] },
  spare_group_dataset: { table: 'spare_group_master', columns: ['id', 'group_name'] },
  lift_code_dataset: { table: 'lift', columns: ['id', 'lift_code'] },
  reason_for_requirement_dataset: {
    table: 'reason_for_requirement',
    columns: ['id', 'reason', 'scope_bill'],
  },
}

/** The lines of a request as they are stored; those that are billed have a number of their own. */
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

/** A line of a stored request; its members hold ids. */
export interface StoredLine {
  mr_items_id: Id
  mr_type: string
  policy_type: Id | null
  item_type: number
  item_requested: Id
  quantity: number
  reason_for_requirement: Id | null
  spare_group: Id | null
}

export const readLines = async (requestId: Id, address = 'get_mr_approval_data') =>
  listOf<StoredLine>(await $tenant.get(path`${address}/${requestId}`))

interface Match {
  group_id: Id | null
  package_flag: unknown
  warranty: number
}

/** To which spare group an item belongs, and who pays for it on this lift for this reason. */
export async function matchOf(liftId: Id, { item_mstr_id, reason_for_requirement_id }: RequestRow) {
  const answer = await $tenant.get(
    path`get_spare_parts_match_details/${liftId}/${item_mstr_id ?? 0}/${reason_for_requirement_id ?? 0}`,
  )
  const { group_id, package_flag, warranty } = answer.data.data as Match
  return { spare_group_id: group_id, item_type_id: package_flag ? 2 : 1, warranty: Number(warranty) }
}
