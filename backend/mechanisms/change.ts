import type { Call, Handler, Right } from '../engine/call'
import { chosen, filterRows, readKeys } from '../engine/filters'
import { present } from '../engine/present'
import { Refusal } from '../engine/refusal'
import { isOneOf } from '../engine/rules'
import { unguarded, visibleRows } from '../engine/scope'
import type { Row, Table } from '../engine/table'
import { findTable } from '../tables'
import { ownKeys, question } from './list'
import { changeRow, removeRow } from './write'

interface ChangeOptions {
  /** Query keys that select the rows, as in `readKeys`, in addition to the values in the address. */
  by?: string
  /** Values that the rows must have. */
  where?: Record<string, unknown>
  /** A further condition for the rows. */
  only?: (row: Row) => boolean
  /** The fields to change. Default: those of the body. */
  set?: Record<string, unknown> | ((call: Call) => Record<string, unknown>)
  /** Whether a row may be changed in its current state. If not, the request is rejected. */
  allowed?: (row: Row) => boolean
  /** The screen and the right that this change needs, if they are not those of the table. */
  needs?: [screen: string, right: Right]
  /** Whether the people of a row may change it as well. */
  ofPeople?: true
  /** Whether to remove the rows instead of changing them. */
  remove?: boolean
}

/** Returns a handler that changes the rows selected by the request. A missing selection is an error. */
export function change(name: string, options: ChangeOptions): Handler {
  const named = findTable(name)
  const [screen, right] = options.needs ?? [named.screen, options.remove ? 'delete_screen' : 'edit_screen']
  const table = { ...named, screen }
  const { allowed, ofPeople, remove, set } = options
  return (call) => {
    const changed = namedRows(call, table, options).map((row) => {
      if (allowed && !allowed(row)) {
        throw new Refusal(422, 'The current status of the record does not allow this.')
      }
      if (remove) {
        removeRow(call, table, row.id, right)
        return row
      }
      const fields = typeof set === 'function' ? set(call) : (set ?? call.body)
      const open = ofPeople && isOneOf(call, table, row) ? unguarded(table) : table
      return changeRow(call, open, row.id, fields, right)
    })
    return { data: changed.map((row) => present(call.records, table, row)) }
  }
}

function namedRows(call: Call, table: Table, { by = '', where = {}, only }: ChangeOptions): Row[] {
  const asked = question(call)
  const keys = { ...ownKeys(call), ...readKeys(by) }
  const named: Record<string, unknown> = {}
  for (const key of Object.keys(keys)) {
    // Without this, a value that the client has failed to read would select all rows without one.
    const values = chosen(key, asked.list(key)).filter((value) => !['null', 'undefined'].includes(value))
    if (values.length === 0) throw new Refusal(422, `"${key}" is missing.`)
    named[key] = values
  }
  const rows = filterRows(call.records, table, visibleRows(call, table), asked.only(named), keys)
  return rows.filter(
    (row) => Object.entries(where).every(([field, value]) => row[field] === value) && (!only || only(row)),
  )
}
