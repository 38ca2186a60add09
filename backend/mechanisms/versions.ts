import type { Call, Handler } from '../engine/call'
import { present } from '../engine/present'
import { checkRight, unguarded, visibleRow } from '../engine/scope'
import type { Row, Rows, Table } from '../engine/table'
import { same, toId } from '../engine/values'
import { findTable } from '../tables'
import { decidesOn } from './approvals/decisions'
import { storeSet } from './sets'
import { checkSettled } from './settled'
import { sentRows } from './write'

/**
 * Returns the version that a request writes: the next one if asked for, otherwise the current one. A new
 * version is saved in the record and noted in the log.
 */
export function versionOf(call: Call, head: Table, record: Row, type: string): number {
  const { records } = call
  const current = toId(record.version) ?? 1
  const version = toId(call.body.nextVersion) ?? current
  if (version > current) {
    checkSettled(call, head, { version }, record)
    records.update(head.name, record.id, { version })
    noteVersion(call, record, type, version)
  }
  return version
}

export const noteVersion = ({ records }: Call, { id }: Row, type: string, version: number) =>
  records.insert('creation_log', { transaction_type: type, transaction_type_id: id, version })

/** Returns the table without access checks for users who decide on the record that its rows belong to. */
export const openTo = ({ records, user }: Call, table: Table, type: string, id: unknown): Table =>
  decidesOn(records, type, id, user.id) ? unguarded(table) : table

/**
 * Returns a handler that replaces the rows of a record in one version. If `approvers` is set, users who
 * decide on the record may do this as well.
 */
export function replaceVersion(name: string, owner: string, type: string, approvers = false): Handler {
  const table = findTable(name)
  const head = findTable(table.fields.get(owner)!.table!)
  return (call) => {
    const { records } = call
    const rows = sentRows(table, call.body)
    const record = visibleRow(call, head, call.body[owner])
    const open = approvers ? openTo(call, table, type, record.id) : table
    checkRight(call, open, 'add_screen', { id: 0, [owner]: record.id })
    const version = versionOf(call, head, record, type)
    const stored = storeSet(call, open, rows, { [owner]: record.id, version })
    return { data: stored.map((row) => present(records, table, row)) }
  }
}

/** Returns the rows of a record in a version (0: the latest), or else in the last one before that has any. */
export function inVersion(records: Rows, name: string, owner: string, id: unknown, version = 0): Row[] {
  const rows = records.holding(name, owner, id).filter(({ active }) => active !== false)
  const versions = rows.map((row) => toId(row.version) ?? 1).filter((one) => !version || one <= version)
  return rows.filter((row) => same(row.version ?? 1, Math.max(...versions)))
}
