import { toIds, type Id } from '@/kit/values/ids'
import { sameText } from '@/kit/values/same-text'
import type { Plan } from './idp'

/** A user, or all assignees of a saved plan. */
export interface Assigned {
  name: string
  /** The id of the user. Saved assignees have none. */
  id?: Id
  /** The ids of saved assignees, unless these are employees. */
  ids?: Id[]
}

/** The field "Assigned To", which also accepts any other text. */
export type Assignee = Assigned | string | null

export const savedAssignees = ({ assigned_to_name, assignees, department_list }: Plan): Assignee =>
  assigned_to_name
    ? { name: assigned_to_name, ids: department_list?.length ? undefined : toIds(assignees) }
    : null

/** Returns the id of the only user with this name. */
function userNamed(name: string | null, users: readonly Assigned[]): Id[] | undefined {
  const found = users.filter((user) => name && sameText(user.name, name))
  return found.length === 1 ? toIds(found[0]!.id) : undefined
}

/** Returns the id of the user who was picked from the list or typed. Saved assignees have none. */
export function pickedIn(assignee: Assignee, users: readonly Assigned[]): Id[] | undefined {
  if (!(assignee instanceof Object)) return userNamed(assignee, users)
  return assignee.id === undefined ? undefined : [assignee.id]
}

/** Returns the assignees of a new plan, or undefined if their name does not fit exactly one user. */
export function assigneesOf(assignee: Assignee, users: readonly Assigned[]): Id[] | undefined {
  const picked = pickedIn(assignee, users)
  return picked || !(assignee instanceof Object) ? picked : (assignee.ids ?? userNamed(assignee.name, users))
}
