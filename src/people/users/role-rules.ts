/** A user needs at least one role. */
export const roleRules = [
  (roles: unknown) => Boolean(roles) || 'Role is required',
  (roles: unknown[]) => roles.length > 0 || 'Please choose role',
]
