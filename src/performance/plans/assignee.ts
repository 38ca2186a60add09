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

export const isSaved = (assignee: Assignee) => assignee instanceof Object && assignee.id === undefined

/** Returns the ids of an assignee, or undefined if they are unknown and the name fits no single user. */
export function idsOf(assignee: Assignee, users: readonly Assigned[]): Id[] | undefined {
  const { name, id, ids } = assignee instanceof Object ? assignee : { name: assignee }
  if (ids) return ids
  const found = id === undefined ? users.filter((user) => sameText(user.name, name)) : [{ id }]
  return found.length === 1 ? toIds(found[0]!.id) : undefined
}
