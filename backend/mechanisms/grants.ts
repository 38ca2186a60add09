import type { Call } from '../engine/call'
import { Refusal } from '../engine/refusal'
import type { Row } from '../engine/table'
import { folded, same, toIds } from '../engine/values'
import { isAdministrator, RIGHTS, rightsOfRoles, type ScreenRight } from '../session/rights'

/** Whether these rights go beyond those of the signed-in user. */
const exceeds = ({ user }: Call, screens: readonly ScreenRight[]) =>
  !user.administrator &&
  screens.some((screen) => RIGHTS.some((right) => screen[right] && !user.may(screen.screen_code, right)))

/** Nobody raises a role above the own rights. */
export function checkRaised(call: Call, before: readonly ScreenRight[], after: readonly ScreenRight[]) {
  const had = new Map(before.map((screen) => [screen.id, screen]))
  const raised = after.map((screen) => ({
    ...screen,
    ...Object.fromEntries(RIGHTS.map((right) => [right, screen[right] && !had.get(screen.id)?.[right]])),
  }))
  if (exceeds(call, raised)) throw new Refusal(403, 'You cannot give rights that you do not have')
}

/** Nobody opens more to an account than is open to himself, nor takes over the account of somebody who may do more. */
export function checkAccount(call: Call, fields: Record<string, unknown>, row?: Row) {
  const { records, user } = call
  if (user.administrator) return
  const isAbove = (role: number) =>
    isAdministrator(records, role) || exceeds(call, rightsOfRoles(records, [role]).screens)
  const added = (field: string) => toIds(fields[field]).filter((id) => !toIds(row?.[field]).includes(id))

  if (added('entity').some((id) => !user.entities.includes(id)))
    throw new Refusal(403, 'This entity is not open to you')
  if (added('roles').some(isAbove)) throw new Refusal(403, 'This role may do more than you')
  const isTaken =
    ('email' in fields && folded(fields.email) !== folded(row?.email)) ||
    ('roles' in fields && toIds(row?.roles).some((id) => !toIds(fields.roles).includes(id))) ||
    ('active' in fields && !same(row?.active, fields.active))
  if (row && isTaken && toIds(row.roles).some(isAbove))
    throw new Refusal(403, 'This user may do more than you')
}
