import { sameId, toIds, type Id } from '@/kit/values/ids'
import type { Plan } from '../plans/idp'

/** The plans that concern an employee, or the user who looks. Assignees are users or employees; nothing tells which. */
export const plansOf = (plans: readonly Plan[], user: Id | null, employee: Id): Plan[] =>
  plans.filter(
    ({ assignees, employee_id }) =>
      toIds(assignees).some((id) => sameId(id, user) || sameId(id, employee)) ||
      sameId(employee_id, employee),
  )
