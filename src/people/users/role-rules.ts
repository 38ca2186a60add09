import { required } from '@/kit/fields/required'
import { asList, type Rows } from '@/kit/lists/listed-rows'

/** A user needs at least one role. */
export const roleRules = [
  (roles: unknown) => Boolean(roles) || 'Role is required',
  required('Please choose role'),
]

/** Returns a hint for a pick list of roles if it offers only one, as in a new organisation. */
export const roleHint = (roles: Rows<unknown>) =>
  asList(roles).rows.length === 1
    ? 'For fewer rights, first add a role under "Organisation", "Roles"'
    : undefined
