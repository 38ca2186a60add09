/*
 * Turns the method, id and action of a call into reads and writes of one table, and shapes the
 * rows for the answer. Without an id, a call lists or adds; with one, it reads, changes or removes
 * that record. Combinations that are not handled return undefined instead of throwing. Reads go
 * through the visibility helpers, and writes through the shared write functions.
 */
import type { Call, Handler } from '../engine/call'
import { filterRows, inOrder, readKeys } from '../engine/filters'
import { present, presenter } from '../engine/present'
import { Refusal } from '../engine/refusal'
import { visibleRow, visibleRows } from '../engine/scope'
import type { Row, Table } from '../engine/table'
import { findTable } from '../tables'
import { addRow, changeRow, readFields, removeRow, storeAll } from './write'

/** Returns a handler that adds a record and also returns its id next to `data`. */
export const addWithId =
  (name: string): Handler =>
  (call) => {
    const { id } = addRow(call, findTable(name), call.body)
    return { id, data: present(call.records, findTable(name), call.records.need(name, id)) }
  }

/** Handles the plain calls of a table: list, read, add, change, remove, activate and inactivate. */
export function plainCall(call: Call, table: Table, id?: string, action?: string): unknown {
  const { method, records } = call
  const show = (row: Row) => ({ data: present(records, table, row) })

  if (id === undefined) {
    if (method === 'GET') {
      const keys = readKeys(table.by)
      const rows = inOrder(table, filterRows(records, table, visibleRows(call, table), call.query, keys))
      return { data: rows.map(presenter(records, table)) }
    }
    if (method !== 'POST') return undefined
    // One wrapper field holding an array is enough to store the body as many records; otherwise
    // the body itself is the one record.
    const many = table.wrappers.some((wrapper) => Array.isArray(call.body[wrapper]))
    return many ? storeAll(call, table) : show(addRow(call, table, call.body))
  }
  if (method === 'GET' && !action) return show(visibleRow(call, table, id))
  if (method === 'DELETE' && !action) {
    removeRow(call, table, id)
    return { data: null }
  }
  if (method !== 'PUT') return undefined
  if (!action) return show(changeRow(call, table, id, call.body))
  if (action !== 'activate' && action !== 'inactivate') return undefined
  // The action decides the new state, so a sent `active` is ignored: "inactivate" stores false
  // even if the body says true. If other fields remain, the call is refused before anything is
  // written.
  const { active: _, ...others } = readFields(table, call.body)
  if (Object.keys(others).length)
    throw new Refusal(403, 'A record can only be activated or inactivated here.')
  const fields = { active: action === 'activate' }
  return show(changeRow(call, table, id, fields, table.switches ? 'edit_screen' : 'delete_screen'))
}
