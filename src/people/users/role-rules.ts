import { required } from '@/kit/fields/required'
/** A user needs at least one role. */
export const roleRules = [
  required('Role is required'),
  (roles: unknown[]) => roles.length > 0 || 'Please choose role',
]
