import { required } from '@/kit/fields/required'

/** A user needs at least one role. */
export const roleRules = [
  (roles: unknown) => Boolean(roles) || 'Role is required',
  required('Please choose role'),
]
