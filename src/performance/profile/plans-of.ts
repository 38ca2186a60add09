import { sameId, toIds, type Id } from '@/kit/values/ids'
import type { Plan } from '../plans/idp'

/**
 * Returns the plans of an employee. Assignees are employees if the plan names departments, otherwise users.
 */
export const plansOf = (plans: readonly Plan[], user: Id | null, employee: Id): Plan[] =>
  plans.filter(({ assignees, department_list, employee_id }) => {
    const person = toIds(department_list).length ? employee : user
    return (
      (person !== null && toIds(assignees).some((id) => sameId(id, person))) || sameId(employee_id, employee)
    )
  })
