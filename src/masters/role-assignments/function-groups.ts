import { groupByFirst } from '@/kit/values/groups'

/** A role that is assigned to a designation. */
export interface AssignedRole {
  id: number
  role_name: string
  designation_id: number
}

export interface FunctionGroup {
  function_name: string
  children: AssignedRole[]
}

/** Groups roles by function, in the order in which the functions first occur. */
export const groupByFunction = (
  roles: readonly (AssignedRole & { function_name: string; function_id?: number | null })[],
): FunctionGroup[] =>
  groupByFirst(roles, ({ function_id, function_name }) => function_id ?? function_name).map((children) => ({
    function_name: children[0]!.function_name,
    children,
  }))
