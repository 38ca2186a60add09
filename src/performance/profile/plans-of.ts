import { sameId, toIds, type Id } from '@/kit/values/ids'
import type { Plan } from '../plans/idp'

/**
 * Whether a plan is assigned to an employee, who may have a user account. Assignees are employees if the plan
 * names departments, otherwise users.
 */
export function isAssigned({ assignees, department_list }: Plan, user: Id | null, employee: Id): boolean {
  const person = toIds(department_list).length ? employee : user
  return person !== null && toIds(assignees).some((id) => sameId(id, person))
}

/** Returns the plans that an employee has or has made. */
export const plansOf = (plans: readonly Plan[], user: Id | null, employee: Id): Plan[] =>
  plans.filter((plan) => isAssigned(plan, user, employee) || sameId(plan.employee_id, employee))
