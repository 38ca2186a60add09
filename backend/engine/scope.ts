import type { Call, Right } from './call'
import type { Records } from './records'
import { Refusal } from './refusal'
import type { Table } from './schema'
import { COMMON, type Row } from './store'
import { toId, toIds } from './values'

/** The rows of a table that the user may see at all. */
export function visibleRows(call: Call, table: Table): Row[] {
  return call.records.all(table.name).filter(scope(call, table))
}

/** Tells of many rows whether the user may see them. */
export const visibility = (call: Call, table: Table): ((row: Row) => boolean) => scope(call, table)

/** A single row, as if it did not exist when the user may not see it. */
export function visibleRow(call: Call, table: Table, id: unknown): Row {
  const row = call.records.need(table.name, id)
  if (!scope(call, table)(row)) throw new Refusal(404, 'There is no such record')
  return row
}

/** Refuses a write that the user's roles don't allow. */
export function checkRight(call: Call, table: Table, right: Right, row?: Row) {
  const { user } = call
  const { personal } = table
  if (table.common && user.tenant !== COMMON)
    throw new Refusal(403, 'Only the platform owner may change this')
  if (table.confidential && !user.administrator) throw new Refusal(403, 'Only administrators may change this')
  const isOwn = () => Boolean(personal && row && reportingLine(call).has(Number(row[personal])))
  const isOpen = mayWrite(call, table, right)
    ? // Whoever does not see everybody's records writes only those of the own people.
      !row || !personal || !table.screen || allows(call, table.screen, 'landing') || isOwn()
    : !table.granted && isOwn()
  if (!isOpen) throw new Refusal(403, 'Your roles do not allow this')
}

/** Rows without a screen of their own are written by those who may write the row that they belong to. */
function mayWrite(call: Call, table: Table, right: Right): boolean {
  if (table.screen) return allows(call, table.screen, right)
  const owner = table.owner && table.fields.get(table.owner)?.table
  if (!owner || table.daily) return true
  const whole = call.records.schema.find(owner)
  return mayWrite(call, whole, 'add_screen') || mayWrite(call, whole, 'edit_screen')
}

function scope(call: Call, table: Table): (row: Row) => boolean {
  const { user } = call
  if (table.common && user.tenant !== COMMON) {
    if (table.platform) throw new Refusal(403, 'Only the platform owner may see this')
    const { client } = table
    return client ? (row) => toId(row[client]) === user.client : () => true
  }
  if (table.confidential && !user.administrator) throw new Refusal(403, 'Only administrators may see this')
  if (user.tenant === COMMON) return () => true

  const entities = new Set(user.entities)
  const listed = table.fields.has('entity')
  const { personal } = table
  const restricted = personal && !(table.screen && allows(call, table.screen, 'landing'))
  const line = restricted ? reportingLine(call) : undefined
  return (row) => {
    const open =
      row.entity_id === null ||
      row.entity_id === undefined ||
      entities.has(Number(row.entity_id)) ||
      (listed && toIds(row.entity).some((entity) => entities.has(entity)))
    return open && (!line || !personal || line.has(Number(row[personal])))
  }
}

/** Whether one of the screens that write a table gives the right. */
const allows = ({ user }: Call, screens: string, right: Right) =>
  screens.split(' ').some((screen) => user.may(screen, right))

/** The signed-in employee with everyone below, by employee id. */
export function reportingLine({ records, user }: Call): ReadonlySet<number> {
  const { emp_ref_no } = user.record
  return records.kept(`employees below ${String(emp_ref_no)}`, ['employee'], () =>
    withAllBelow(
      records,
      'employee',
      'reporting_to',
      emp_ref_no ? records.holding('employee', 'refno', emp_ref_no) : [],
    ),
  )
}

/** The signed-in user with everyone below, by user id. */
export const usersBelow = ({ records, user }: Call): ReadonlySet<number> =>
  records.kept(`users below ${user.id}`, ['users'], () =>
    withAllBelow(records, 'users', 'reporting_to_id', [user]),
  )

/** Some people with everybody below them, by id. */
export function withAllBelow(records: Records, table: string, head: string, first: { id: number }[]) {
  const line = new Set(first.map(({ id }) => id))
  // A set visits what is added on the way, and nobody twice: circles end.
  for (const above of line) {
    for (const { id } of records.holding(table, head, above)) line.add(id)
  }
  return line
}
