import type { Handler } from '../engine/call'
import { present } from '../engine/present'
import type { Rows } from '../engine/schema'
import { visibleRow } from '../engine/scope'
import type { Row } from '../engine/store'
import { same, toId } from '../engine/values'
import { findTable } from '../tables'
import { question } from './list'
import { storeSet } from './sets'
import { sentRows } from './write'

/**
 * The rows sent become the whole set of a record in one of its versions: the next one when that is asked for, else the
 * present one. The highest version is that of the record, and each new one is noted in the log.
 */
export function replaceVersion(name: string, owner: string, type: string): Handler {
  const table = findTable(name)
  const head = findTable(table.fields.get(owner)!.table!)
  return (call) => {
    const { records } = call
    const rows = sentRows(table, call.body)
    const asked = question(call)
    const record = visibleRow(call, head, asked.one(owner) ?? rows[0]?.[owner])
    const current = toId(record.version) ?? 1
    const version = toId(asked.one('nextVersion')) ?? current
    const stored = storeSet(call, table, rows, { [owner]: record.id, version })
    if (version > current) {
      records.update(head.name, record.id, { version })
      records.insert('creation_log', { transaction_type: type, transaction_type_id: record.id, version })
    }
    return { data: stored.map((row) => present(records, table, row)) }
  }
}

/** The set of a record in a version; one that a version lacks comes from the last version before that has it. 0 is the latest. */
export function inVersion(records: Rows, name: string, owner: string, id: unknown, version = 0): Row[] {
  const rows = records.holding(name, owner, id).filter(({ active }) => active !== false)
  const versions = rows.map((row) => toId(row.version) ?? 1).filter((one) => !version || one <= version)
  return rows.filter((row) => same(row.version ?? 1, Math.max(...versions)))
}
