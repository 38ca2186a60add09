/*
 * Compares a requested change with what is stored and throws a 403 refusal when it reaches beyond
 * the signed-in user's own rights. Role edits are reduced to the rights that differ, and account
 * edits to the fields and ids that were added or lost, so values left as they were do not count
 * against the user. Nothing is written here, so both checks have to run before the change is
 * saved.
 */
import type { Call } from '../engine/call'
import { Refusal } from '../engine/refusal'
import type { Records } from '../engine/records'
import type { Row } from '../engine/table'
import { folded, same, toIds } from '../engine/values'
import { isAdministrator, RIGHTS, rightsOfRoles, type ScreenRight } from '../session/rights'

/** Whether these rights go beyond those of the signed-in user. */
const exceeds = ({ user }: Call, screens: readonly ScreenRight[]) =>
  !user.administrator &&
  screens.some((screen) => RIGHTS.some((right) => screen[right] && !user.may(screen.screen_code, right)))

/** Rejects changes to a role that give or remove rights the user does not have. */
export function checkChanged(call: Call, before: readonly ScreenRight[], after: readonly ScreenRight[]) {
  const had = new Map(before.map((screen) => [screen.id, screen]))
  // Each right now says whether it differs, not whether it is granted. With edit_screen going from
  // true to false, the copy holds true, so removing a right needs the same permission as giving
  // it.
  const changed = after.map((screen) => ({
    ...screen,
    ...Object.fromEntries(RIGHTS.map((right) => [right, screen[right] !== had.get(screen.id)?.[right]])),
  }))
  if (exceeds(call, changed))
    throw new Refusal(403, 'You cannot give or remove rights that you do not have yourself.')
}

/** Rejects changes that give an account more access than the user has, or take over a more powerful one. */
export function checkAccount(call: Call, fields: Record<string, unknown>, row?: Row) {
  const { records, user } = call
  const after = { ...row, ...fields }
  // Comes before the exit for administrators because it binds them too: inactivating the account,
  // dropping its role or moving it to an inactive entity can all leave nobody in charge.
  if (row && isLastAdministrator(records, row) && !administers(records, after))
    throw new Refusal(403, 'There must be at least one administrator.')
  if (user.administrator) return
  // A field that was not sent never counts as changed. For a new account there is no row, so the
  // sent value is compared with undefined.
  const changed = (field: string) => field in fields && folded(fields[field]) !== folded(row?.[field])
  if (same(row?.id, user.id) && changed('emp_ref_no'))
    throw new Refusal(403, 'You cannot change your own reference number. Ask an administrator.')
  const isAbove = (role: number) =>
    isAdministrator(records, role) || exceeds(call, rightsOfRoles(records, [role]).screens)
  // With stored roles 1 and 2 and sent roles 2 and 3, `added` gives 3 and `lost` gives 1. If the
  // field was not sent, both are empty.
  const missing = (field: string, [from, to]: [unknown, unknown]) =>
    field in fields ? toIds(from).filter((id) => !toIds(to).includes(id)) : []
  const added = (field: string) => missing(field, [fields[field], row?.[field]])
  const lost = (field: string) => missing(field, [row?.[field], fields[field]])

  if (added('entity').some((id) => !user.entities.includes(id)))
    throw new Refusal(403, 'You do not have access to this entity.')
  if (added('roles').some(isAbove))
    throw new Refusal(403, 'You cannot give a role that has more rights than you have.')
  if (changed('emp_ref_no') && !isOwnRecord(records, after))
    throw new Refusal(403, 'This reference number belongs to someone with a different email.')
  const isTaken =
    ['email', 'emp_ref_no', 'active'].some(changed) || lost('roles').length > 0 || lost('entity').length > 0
  // Looks at the stored roles, not the sent ones, so removing a powerful role in the same request
  // does not get round this.
  if (row && isTaken && toIds(row.roles).some(isAbove))
    throw new Refusal(403, 'You cannot change this, because the user has more rights than you have.')
}

/** Whether an account has the same email as everyone else with its reference number. */
const isOwnRecord = (records: Records, { email, emp_ref_no }: Record<string, unknown>) =>
  !folded(emp_ref_no) ||
  [
    ...records.all('employee').filter(({ refno }) => folded(refno) === folded(emp_ref_no)),
    ...records.all('users').filter((other) => folded(other.emp_ref_no) === folded(emp_ref_no)),
  ].every((person) => folded(person.email) === folded(email))

/** Whether an account is an active administrator in at least one active entity. */
const administers = (records: Records, { active, entity, entity_id, roles }: Record<string, unknown>) =>
  active !== false &&
  toIds(entity ?? entity_id).some((id) => records.get('entities', id)?.active) &&
  isAdministrator(records, roles)

const isLastAdministrator = (records: Records, row: Row) =>
  administers(records, row) &&
  !records.all('users').some((other) => other.id !== row.id && administers(records, other))
