import type { Call, Right } from '../engine/call'
import { fieldOf } from '../engine/filters'
import { ownEmployees } from '../engine/people'
import { present } from '../engine/present'
import { Refusal } from '../engine/refusal'
import { isBody } from '../engine/request'
import { checkEarned, checkRight, mayWrite, visibleRow } from '../engine/scope'
import type { Row, Table } from '../engine/table'
import { isRecord, same, toBoolean, toId } from '../engine/values'
import { checkOutcome, goesWithDecision } from './approvals/decisions'
import { checkAccount } from './grants'
import { checkRemoval, checkSettled } from './settled'

/** Fields that only the back end writes, whatever the body says. */
const OWN_FIELDS = new Set([
  'id',
  'password',
  'created_by',
  'updated_by',
  'inserted_at',
  'updated_at',
  'from_user',
])

/** Fields that are stored as booleans. Some pages send them as text. */
const BOOLEANS = ['active', 'mail_config', 'esclation_config']

/** Fields that every record has. A new record with only these counts as empty. */
const GENERAL = new Set(['active', 'entity_id'])

/** Returns the fields in a body under their stored names, without those that only the back end sets. */
export function readFields(table: Table, body: unknown, stored?: Row): Record<string, unknown> {
  const fields: Record<string, unknown> = {}
  for (const [name, value] of Object.entries(unwrap(table, body))) {
    const joined = table.names && Object.hasOwn(table.names, name)
    const field = table.fields.has(name) ? name : (fieldOf(table, name) ?? name)
    if (OWN_FIELDS.has(field) || (joined && !table.fields.has(field))) continue
    // If a field is sent under two names, the one with a new value counts.
    if (stored && field !== name && same(stored[field], value)) continue
    fields[field] = table.fields.get(field)?.table ? asIds(value) : value
  }
  for (const name of BOOLEANS) if (name in fields) fields[name] = toBoolean(fields[name])
  if ('entity_id' in fields) fields.entity_id = toId(fields.entity_id) ?? null
  return fields
}

/** Converts ids to numbers. Those from the session or a text field are sent as text. */
const asIds = (value: unknown): unknown =>
  Array.isArray(value) ? value.map(asIds) : typeof value === 'string' ? (toId(value) ?? value) : value

/** Returns the record in the body of a request. Fields that a handler passes on have no wrapper. */
function unwrap(table: Table, body: unknown): Record<string, unknown> {
  if (!isRecord(body)) throw new Refusal(422, 'A record is missing.')
  for (const wrapper of table.wrappers) if (isRecord(body[wrapper])) return body[wrapper]
  if (isBody(body) && Object.keys(body).some((name) => name !== 'from_user'))
    throw new Refusal(422, `The body must hold its record in "${table.wrappers.join('" or "')}".`)
  return body
}

/** Reports fields that the table does not have. They are saved too, but screens should not rely on them. */
function noteUnknownFields({ unknownFields }: Call, table: Table, body: unknown) {
  if (table.sent.has('*')) return
  for (const name of Object.keys(unwrap(table, body))) if (!table.sent.has(name)) unknownFields.add(name)
}

export function addRow(call: Call, table: Table, body: unknown): Row {
  const fields = readFields(table, body)
  noteUnknownFields(call, table, body)
  if (table.sender && fields[table.sender]) fields[table.sender] = senderOf(call, table)
  checkRight(call, table, 'add_screen', fields as Row)
  checkSettled(call, table, fields)
  checkFilled(call, table, fields)
  checkFields(call, table, fields)
  const records = table.shared ? call.records.forEntity(undefined) : call.records
  return records.insert(table.name, fields)
}

/** Rejects a new record that is empty, lacks a required field or refers to a record that does not exist. */
function checkFilled({ records }: Call, table: Table, fields: Record<string, unknown>) {
  const { blank, earner, name, needed, owner, personal, sender } = table
  const isTold = (field: string) => !['', 'null', 'undefined'].includes(String(fields[field]).trim())
  const told = Object.keys(fields).filter(
    (field) => table.fields.has(field) && field !== sender && !GENERAL.has(field),
  )
  if (!blank && !told.some(isTold)) throw new Refusal(422, `A new record of ${name} cannot be empty.`)
  const missing = blank ? undefined : needed.find((field) => !isTold(field))
  if (missing) throw new Refusal(422, `"${missing}" is missing.`)
  for (const field of [owner, personal, earner]) {
    const target = field && table.fields.get(field)?.table
    if (target && !records.get(target, fields[field]))
      throw new Refusal(422, `"${field}" does not refer to an existing record.`)
  }
}

/** Returns the id of the signed-in user, or of their employee record if the field holds employees. */
const senderOf = (call: Call, { sender = '', fields }: Table) =>
  fields.get(sender)?.table === 'employee' ? ownEmployees(call)[0]?.id : call.user.id

export function changeRow(
  call: Call,
  table: Table,
  id: unknown,
  body: unknown,
  right: Right = 'edit_screen',
): Row {
  const row = visibleRow(call, table, id)
  const fields = readFields(table, body, row)
  noteUnknownFields(call, table, body)
  // Accepts work that is already handed over: the client may repeat the request if the response was lost.
  if (table.held && Object.entries(fields).every(([name, value]) => isAlready(row[name], value))) return row
  if (!goesWithDecision(call.records, table.name, row.id, call.user.id, fields)) {
    const mayInactivate = isOnlySwitched(table, fields) && mayWrite(call, table, 'delete_screen', row)
    checkRight(call, table, mayInactivate ? 'delete_screen' : right, row)
    if (isSwitched(table, fields, row)) checkRight(call, table, 'delete_screen', row)
    checkSettled(call, table, fields, row)
  }
  // Without the right to do so, users must not move a record to someone else or to another owner.
  const isMoved = [table.personal, table.owner, table.earner].some(
    (name) => name && name in fields && !same(row[name], fields[name]),
  )
  if (isMoved) checkRight(call, table, right, { ...row, ...fields })
  checkHolder(call, table, fields, row)
  checkEarned(call, table, row, fields)
  checkOutcome(call.records, table.name, row, call.user.id, fields)
  checkFields(call, table, fields, row)
  return call.records.update(table.name, id, fields)
}

/**
 * Whether a change activates or inactivates a record, which also needs the right to delete. Tables with a
 * rule, an owner or `switches` are exempt.
 */
const isSwitched = (
  { screen, rule, owner, switches }: Table,
  { active }: Record<string, unknown>,
  row: Row,
) => Boolean(screen) && !rule && !owner && !switches && active !== undefined && !same(row.active, active)

/** Whether a change only activates or inactivates a record. The right to delete is then enough. */
const isOnlySwitched = ({ screen, owner }: Table, fields: Record<string, unknown>) =>
  Boolean(screen) && !owner && Object.keys(fields).join() === 'active'

function checkHolder({ user }: Call, { held }: Table, fields: Record<string, unknown>, row: Row) {
  if (!held || same(row[held.by], user.id) || held.unless?.(fields)) return
  if (held.fields.some((field) => field in fields && !same(row[field], fields[field])))
    throw new Refusal(403, 'Only the person it belongs to can change this.')
}

export function removeRow(call: Call, table: Table, id: unknown, right: Right = 'delete_screen') {
  const row = visibleRow(call, table, id)
  checkRight(call, table, right, row)
  checkEarned(call, table, row)
  checkRemoval(call, table, row)
  checkFields(call, table, {}, row)
  call.records.remove(table.name, id)
}

const isAlready = (stored: unknown, sent: unknown) =>
  typeof sent === 'object' && sent !== null
    ? JSON.stringify(stored) === JSON.stringify(sent)
    : same(stored, sent)

function checkFields(call: Call, table: Table, fields: Record<string, unknown>, row?: Row) {
  const { user, records } = call
  const { entity_id } = fields
  if (entity_id && user.entities.length && !user.entities.includes(Number(entity_id))) {
    throw new Refusal(403, 'You do not have access to this entity.')
  }
  if (table.name === 'users') checkAccount(call, fields, row)
  const fault = table.fault?.(fields, records, row)
  if (fault) throw new Refusal(422, fault)
}

/** Saves all records of a request. A PUT only changes records, a POST can also add some. */
export function storeAll(call: Call, table: Table) {
  const store = (fields: Record<string, unknown>) =>
    call.method === 'PUT' ? changeRow(call, table, fields.id, fields) : storeOne(call, table, fields)
  return { data: sentRows(table, call.body).map((fields) => present(call.records, table, store(fields))) }
}

export function storeOne(call: Call, table: Table, fields: Record<string, unknown>): Row {
  const id = toId(fields.id)
  return id ? changeRow(call, table, id, fields) : addRow(call, table, fields)
}

/** Returns the list of records in a body, which has to be under one of the table's keys. */
export function sentRows(table: Table, body: unknown): Record<string, unknown>[] {
  const rows = isRecord(body) ? table.wrappers.map((wrapper) => body[wrapper]).find(Array.isArray) : body
  if (!Array.isArray(rows) || !rows.every(isRecord))
    throw new Refusal(422, `A list of records of ${table.name} is missing.`)
  return rows
}
