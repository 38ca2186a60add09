/*
 * Works out where a record stands in its approval and changes the lines of such records in bulk.
 * The tests are built in steps, first for a record type, then for a call and last for a row, so
 * that lists of requests, quotations and contracts can share them. Bulk changes choose the table
 * for each line, since a user may decide on one record and not on another.
 */
import type { Call, Handler } from '../../engine/call'
import { follow } from '../../engine/present'
import type { Records } from '../../engine/records'
import { Refusal } from '../../engine/refusal'
import { unguarded } from '../../engine/scope'
import type { Names, Row, Rows } from '../../engine/table'
import { isRecord, same } from '../../engine/values'
import { decidesOn } from '../../mechanisms/approvals/decisions'
import { outcomeOf } from '../../mechanisms/approvals/outcome'
import { latestRows } from '../../mechanisms/approvals/rounds'
import { changeRow } from '../../mechanisms/write'
import { findTable } from '../../tables'
import { stateOf } from '../../tables/states'

export const requests = findTable('material_request')

/**
 * Only an exact `false` removes a line, so a line without the `active` field still counts.
 */
export const linesOf = (records: Rows, request: unknown) =>
  records.holding('mr_items', 'mr_id', request).filter(({ active }) => active !== false)

export const isWaiting = ({ approved_status, open_seq }: Row) =>
  open_seq === true && approved_status === 'Just Created'

/** Adds the users who have to decide on a record now. */
export const deciders = (type: string): Names => ({
  open_approved_users: ({ id }, records) =>
    records
      .where('approval_process', { transaction_type: type, transaction_type_id: id, active: true })
      .filter(isWaiting)
      .map(({ user_id }) => user_id),
})

type State = 'approved' | 'pending' | 'rejected' | 'cancelled'

/** Returns a record's state by its approval rows, because its own status can be ahead of them. */
export function stateBy(records: Records, type: string, { id, status }: Row): State {
  // The order matters: a cancelled or rejected status on the record itself wins over whatever its
  // approval rows say.
  if (/cancel/i.test(String(status))) return 'cancelled'
  if (stateOf(status) === 'rejected') return 'rejected'
  // A material request without approvers waits until someone passes its stages.
  if (type === 'MR' && !latestRows(records, type, id).length)
    return stateOf(status) === 'approved' ? 'approved' : 'pending'
  // Any outcome other than these two counts as pending, so callers get one of the four states.
  const outcome = outcomeOf(records, type, id)
  return outcome === 'approved' || outcome === 'rejected' ? outcome : 'pending'
}
export const inState =
  (type: string, ...states: State[]) =>
  ({ records }: Call) =>
  (row: Row) =>
    states.includes(stateBy(records, type, row))

export const forReader =
  (type: string) =>
  ({ records, user }: Call) =>
  ({ id }: Row) =>
    latestRows(records, type, id).some((row) => isWaiting(row) && same(row.user_id, user.id))

/** Returns the table without its access rules if the user decides on the record that the row belongs to. */
const writable = (call: Call, name: string, owner: string, type: string, id: unknown) => {
  const table = findTable(name)
  // The id is that of a line, and the record it belongs to is read from the stored line, not from
  // the request.
  const whole = call.records.get(name, id)?.[owner]
  return decidesOn(call.records, type, whole, call.user.id) ? unguarded(table) : table
}

export const changeMany =
  (name: string, wrapper: string, key: string, owner: string, type: string): Handler =>
  (call) => {
    const rows = call.body[wrapper]
    // The whole list is checked before the first change, so one entry that is not a record refuses
    // the request before anything is written. An empty list passes and gives empty data.
    if (!Array.isArray(rows) || !rows.every(isRecord))
      throw new Refusal(422, `A list of records is missing in "${wrapper}".`)
    return {
      data: rows.map(({ [key]: id, ...fields }) =>
        changeRow(call, writable(call, name, owner, type, id), Number(id), fields, 'edit_screen'),
      ),
    }
  }

export const heading = (call: Call, request: Row) => {
  // Follows links from the request, for example through its lift to the customer, and gives null
  // if nothing is found.
  const at = (path: string) => follow(call.records, requests, request, path) ?? null
  return {
    lift_code: at('lift_id.lift_code'),
    mr_type: request.mr_type,
    policy_type: at('policy_type.ptype'),
    ticket_ref: at('ticket_id.ticket_code'),
    customer_name: at('lift_id.customer_id.customername'),
    branch: at('lift_id.branch_id.name'),
  }
}
