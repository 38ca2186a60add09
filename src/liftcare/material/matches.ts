import { $tenant } from '@/frame/requests/http'
import { path } from '@/kit/requests/path'
import { isNotFound } from '@/kit/requests/rejections'
import { isBlank, sameId, type Id } from '@/kit/values/ids'
import { isOn } from '@/kit/values/switches'
import type { RequestRow } from './request'

/** The spare group of an item, and whether the customer pays for it. */
interface Match {
  group_id: Id | null
  package_flag: unknown
  warranty: number
}

function questionOf(liftId: Id | null, { item_mstr_id, reason_for_requirement_id }: RequestRow) {
  const parts = [liftId, item_mstr_id, reason_for_requirement_id]
  return parts.some(isBlank) ? '' : parts.join('/')
}

/** Returns whether the customer pays for parts that are required for this reason. */
type IsBilled = (reason: Id) => boolean

/** Finds the group and the payer of a line. Ignores the response if the entries have changed since. */
async function match(liftId: () => Id | null, row: RequestRow, isBilled: IsBilled) {
  const question = questionOf(liftId(), row)
  if (row.matchedFor !== question) Object.assign(row, { warranty: null, matchedFor: '' })
  const { item_mstr_id, reason_for_requirement_id, spare_group_id, item_type_id } = row
  if (row.askedFor !== question)
    Object.assign(row, { askedFor: question, replaceable: { spare_group_id, item_type_id } })
  if (!question) {
    if (row.filled && !sameId(row.filled.item_mstr_id, item_mstr_id)) clearFilled(row)
    return
  }
  const address = path`get_spare_parts_match_details/${liftId()!}/${item_mstr_id!}/${reason_for_requirement_id!}`
  const found = await readMatch(address)
  if (questionOf(liftId(), row) !== question) return
  row.matchedFor = question
  if (!found) {
    clearFilled(row)
    row.warranty = isBilled(reason_for_requirement_id!) ? 1 : null
    return
  }
  fill(row, { spare_group_id: found.group_id, item_type_id: isOn(found.package_flag) ? 2 : 1 })
  row.warranty = Number(found.warranty)
}

/** Fills in the group and type of a match, but keeps what the user has chosen since it was first requested. */
function fill(row: RequestRow, found: RequestRow['replaceable']) {
  const { replaceable, item_mstr_id } = row
  if (row.spare_group_id === replaceable.spare_group_id) row.spare_group_id = found.spare_group_id
  if (row.item_type_id === replaceable.item_type_id) row.item_type_id = found.item_type_id
  row.replaceable = found
  row.filled = { item_mstr_id, ...found }
}

/** Clears the group and type of an earlier match, unless the user has changed them. */
function clearFilled(row: RequestRow) {
  if (row.filled && row.spare_group_id === row.filled.spare_group_id) row.spare_group_id = null
  if (row.filled && row.item_type_id === row.filled.item_type_id) row.item_type_id = null
  row.filled = null
}

/** Returns nothing if the lift has no matching spare part: the server then sends null or a 404. */
const readMatch = (address: string): Promise<Match | null> =>
  $tenant.get(address).then(
    ({ data }) => data.data,
    (error: unknown) => {
      if (!isNotFound(error)) throw error
      return null
    },
  )

/** Finds the groups and payers of all lines again. */
export const matchAll = (liftId: () => Id | null, rows: readonly RequestRow[], isBilled: IsBilled) =>
  Promise.all(rows.map((row) => match(liftId, row, isBilled)))

/** Finds the groups and payers of the lines for which they are not known yet. */
export const matchMissing = (liftId: () => Id | null, rows: readonly RequestRow[], isBilled: IsBilled) =>
  matchAll(
    liftId,
    rows.filter((row) => row.matchedFor !== questionOf(liftId(), row)),
    isBilled,
  )
