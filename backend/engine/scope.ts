import type { Call, Right } from './call'
import { ownEmployees, reportingLine } from './people'
import { valuesAt } from './present'
import { Refusal } from './refusal'
import { ACTIONS, ruled } from './rules'
import { COMMON } from './store'
import type { Row, Table } from './table'
import { same, toId, toIds } from './values'

/** Returns the rows of a table that the user may see. */
export function visibleRows(call: Call, table: Table): Row[] {
  return call.records.all(table.name).filter(scope(call, table))
}

/** Returns a function that checks whether the user may see a row. */
export const visibility = (call: Call, table: Table): ((row: Row) => boolean) => scope(call, table)

/** Returns a row, or throws a 404 if it does not exist or the user may not see it. */
export function visibleRow(call: Call, table: Table, id: unknown): Row {
  const row = seenRow(call, table, id)
  if (!row) throw new Refusal(404, 'This record does not exist, or you do not have permission to see it.')
  return row
}

/** Returns a row if the user may see it. Records can refer to rows that their readers may not see. */
export const seenRow = (call: Call, table: Table, id: unknown): Row | undefined => {
  const row = call.records.get(table.name, id)
  return row && scope(call, table)(row) ? row : undefined
}

/** Rejects the call unless the user may open one of these screens. */
export function checkReader(call: Call, screens: string) {
  if (!call.user.administrator && !allows(call, screens, 'landing'))
    throw new Refusal(403, 'You do not have permission to do this.')
}

/** Returns the table without its rules and screen rights, for calls that check access in a different way. */
export const unguarded = (table: Table): Table => ({ ...table, free: true })

/** Rejects a write that the user has no right to. */
export function checkRight(call: Call, table: Table, right: Right, row?: Row) {
  const { user } = call
  if (table.common && user.tenant !== COMMON) throw new Refusal(403, 'Only platform users can change this.')
  if (table.confidential && !user.administrator)
    throw new Refusal(403, 'Only administrators can change this.')
  if (!table.free && !table.earned && row && earnsBy(call, table, row)) throw new Refusal(403, BY_OTHERS)
  if (!mayWrite(call, table, right, row)) throw new Refusal(403, 'You do not have permission to do this.')
}

/** Whether a table's rule, or the rights of its screen, allow the user a write. */
export function mayWrite(call: Call, table: Table, right: Right, row?: Row): boolean {
  const { user } = call
  const { personal, screen, rule } = table
  if (table.free) return true
  // Platform users may write any tenant table without a screen. Common ones need an administrator.
  if (user.tenant === COMMON)
    return screen ? allows(call, screen, right) : !table.common || user.administrator
  if (rule) {
    const test = ruled(call, table, rule, ACTIONS[right])
    return typeof test === 'boolean' ? test : !row || test(row)
  }
  if (!screen) return mayWriteParent(call, table, right, row)
  const isOwn = () => Boolean(personal && row && reportingLine(call).has(Number(row[personal])))
  return allows(call, screen, right)
    ? // Users who cannot open the screen may only write records of their own reporting line.
      !row || !personal || allows(call, screen, 'landing') || isOwn()
    : !table.granted && isOwn()
}

const BY_OTHERS = 'Your own pay depends on this, so someone else has to change it.'

/** Whether the user's pay depends on the row, and there is a superior who could change it. */
function earnsBy(call: Call, table: Table, row: Row): boolean {
  if (!table.earner) return false
  const people = toIds(valuesAt(call.records, table, row, table.earner))
  return ownEmployees(call).some(({ id, reporting_to }) => people.includes(id) && Number(reporting_to))
}

/** Rejects changes to the `earned` fields, and the row's removal, if the user's own pay depends on them. */
export function checkEarned(call: Call, table: Table, row: Row, fields?: Record<string, unknown>) {
  const isChanged = table.earned?.some(
    (name) => !fields || (name in fields && !isUnchanged(row[name], fields[name])),
  )
  if (isChanged && earnsBy(call, table, row)) throw new Refusal(403, BY_OTHERS)
}

/** Whether a sent value equals the stored one. Forms send an empty field as null, "" or []. */
export const isUnchanged = (stored: unknown, sent: unknown) =>
  JSON.stringify([stored].flat().filter(Boolean).map(String)) ===
  JSON.stringify([sent].flat().filter(Boolean).map(String))

/**
 * Checks tables without a screen or rule: users may write a row if they may edit the record it belongs to.
 * Users who may only add records can complete their own, until someone else has decided on them.
 */
function mayWriteParent(call: Call, table: Table, right: Right, row?: Row): boolean {
  const { records, user } = call
  const { owner = '' } = table
  const name = table.fields.get(owner)?.table
  if (!name) return user.administrator
  const parent = records.schema.find(name)
  const parentRow = row && records.get(name, row[owner])
  if (!parent.screen && !parent.rule) return mayWriteParent(call, parent, right, parentRow)
  if (mayWrite(call, parent, 'edit_screen', parentRow)) return true
  const isOpen = !parentRow || (same(parentRow.created_by, user.id) && !parent.decided?.(parentRow, records))
  return isOpen && mayWrite(call, parent, 'add_screen')
}

function scope(call: Call, table: Table): (row: Row) => boolean {
  const { user } = call
  if (table.common && user.tenant !== COMMON) {
    if (table.platform) throw new Refusal(403, 'Only platform users can see this.')
    const { client } = table
    return (row) => !client || toId(row[client]) === user.client
  }
  if (table.confidential && !user.administrator) throw new Refusal(403, 'Only administrators can see this.')
  if (user.tenant === COMMON) return () => true

  const entities = new Set(user.entities)
  const listed = table.fields.has('entity')
  const { personal } = table
  const restricted =
    personal && !table.rule && !table.free && !(table.screen && allows(call, table.screen, 'landing'))
  const line = restricted ? reportingLine(call) : undefined
  const seen = table.free
    ? true
    : table.rule
      ? ruled(call, table, table.rule, 'see')
      : seenWithParent(call, table)
  return (row) => {
    const open =
      row.entity_id === null ||
      row.entity_id === undefined ||
      entities.has(Number(row.entity_id)) ||
      (listed && toIds(row.entity).some((entity) => entities.has(entity)))
    if (!open || !seen || (seen !== true && !seen(row))) return false
    return !line || !personal || line.has(Number(row[personal]))
  }
}

/** Returns the check for tables without a screen or rule: a row is visible if the record it belongs to is. */
function seenWithParent(call: Call, { owner = '', screen, fields }: Table): true | ((row: Row) => boolean) {
  const name = fields.get(owner)?.table
  if (screen || !name) return true
  const [parent, known] = [call.records.schema.find(name), new Map<unknown, boolean>()]
  const isSeen = scope(call, parent)
  return (row) => {
    const id = row[owner]
    if (!known.has(id)) {
      const parentRow = call.records.get(name, id)
      known.set(id, !parentRow || isSeen(parentRow))
    }
    return known.get(id)!
  }
}

/** Whether one of these screens gives the user the right. */
const allows = ({ user }: Call, screens: string, right: Right) =>
  screens.split(' ').some((screen) => user.may(screen, right))
