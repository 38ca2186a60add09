import type { Call } from '../engine/call'
import { fieldOf, filterRows } from '../engine/filters'
import { present } from '../engine/present'
import { Refusal } from '../engine/refusal'
import type { Table } from '../engine/schema'
import { checkRight, visibleRow, visibleRows } from '../engine/scope'
import type { Row } from '../engine/store'
import { isRecord, toBoolean, toId } from '../engine/values'

/** Fields that the back end writes itself, whatever a body says. */
const OWN_FIELDS = new Set(['id', 'created_by', 'updated_by', 'inserted_at', 'updated_at', 'from_user'])

/** The record of a body as fields of the table: unwrapped, with stored names, without what only the back end sets. */
export function readFields(table: Table, body: unknown, stored?: Row): Record<string, unknown> {
  const fields: Record<string, unknown> = {}
  for (const [name, value] of Object.entries(unwrap(table, body))) {
    const joined = table.names && Object.hasOwn(table.names, name)
    const own = table.fields.has(name)
    const field = own ? name : (fieldOf(table, name) ?? name)
    if (OWN_FIELDS.has(field) || (joined && !own)) continue
    // Of two names for one field, the one that brings something new counts.
    if (stored && field !== name && value === stored[field]) continue
    fields[field] = value
  }
  if ('active' in fields) fields.active = toBoolean(fields.active)
  if ('entity_id' in fields) fields.entity_id = toId(fields.entity_id) ?? null
  return fields
}

function unwrap(table: Table, body: unknown): Record<string, unknown> {
  if (!isRecord(body)) throw new Refusal(422, 'A record is missing')
  for (const wrapper of table.wrappers) if (isRecord(body[wrapper])) return body[wrapper]
  const [member, ...others] = Object.keys(body).filter((name) => name !== 'from_user')
  if (member && others.length === 0 && isRecord(body[member]) && !table.fields.has(member)) {
    throw new Refusal(422, `"${member}" does not hold a record of ${table.name}`)
  }
  return body
}

/** Columns that give a list its order. */
const ORDERS = ['sno', 'display_order', 'sequence_order']

export function inOrder(table: Table, rows: Row[]): Row[] {
  const order = ORDERS.find((field) => table.fields.has(field))
  return order ? [...rows].sort((a, b) => Number(a[order] ?? 0) - Number(b[order] ?? 0)) : rows
}

/** What every table answers without a line of its own. */
export function plainCall(call: Call, table: Table, id?: string, action?: string): unknown {
  const { method, records } = call
  const show = (row: Row) => ({ data: present(records, table, row) })

  if (id === undefined) {
    if (method === 'GET') {
      const rows = inOrder(table, filterRows(table, visibleRows(call, table), call.query))
      return { data: rows.map((row) => present(records, table, row)) }
    }
    if (method === 'POST') return show(addRow(call, table, call.body))
    return undefined
  }
  if (method === 'GET' && !action) return show(visibleRow(call, table, id))
  if (method === 'DELETE' && !action) {
    checkRight(call, table, 'delete_screen', visibleRow(call, table, id))
    records.remove(table.name, id)
    return { data: null }
  }
  if (method !== 'PUT' && method !== 'PATCH') return undefined
  if (!action) return show(changeRow(call, table, id, call.body))
  if (action !== 'activate' && action !== 'inactivate') return undefined
  checkRight(call, table, 'delete_screen', visibleRow(call, table, id))
  const fields = isRecord(call.body) ? readFields(table, call.body) : {}
  return show(records.update(table.name, id, { ...fields, active: action === 'activate' }))
}

export function addRow(call: Call, table: Table, body: unknown): Row {
  const fields = readFields(table, body)
  checkRight(call, table, 'add_screen', fields as Row)
  checkEntity(call, fields)
  return call.records.insert(table.name, fields)
}

export function changeRow(call: Call, table: Table, id: unknown, body: unknown): Row {
  const row = visibleRow(call, table, id)
  checkRight(call, table, 'edit_screen', row)
  const fields = readFields(table, body, row)
  checkEntity(call, fields)
  return call.records.update(table.name, id, fields)
}

function checkEntity({ user }: Call, { entity_id }: Record<string, unknown>) {
  if (entity_id && user.entities.length && !user.entities.includes(Number(entity_id))) {
    throw new Refusal(403, 'This entity is not open to you')
  }
}
