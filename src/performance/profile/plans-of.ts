import { sameId, toIds, type Id } from '@/kit/values/ids'
import type { Plan } from '../plans/idp'

/** Returns the plans of an employee or the user. Assignees may be ids of users or of employees. */
export const plansOf = (plans: readonly Plan[], user: Id | null, employee: Id): Plan[] =>
  plans.filter(
    ({ assignees, employee_id }) =>
      toIds(assignees).some((id) => sameId(id, user) || sameId(id, employee)) ||
      sameId(employee_id, employee),
  )
