/** A role as an employee's own lists show it. */
export interface AssignedRole {
  id: number
  role_name: string
  designation_id: number
}

export interface FunctionGroup {
  function_name: string
  children: AssignedRole[]
}

/** One group for each function, in the order in which the functions first occur. */
export function groupByFunction(
  roles: readonly (AssignedRole & { function_name: string })[],
): FunctionGroup[] {
  const groups = new Map<string, AssignedRole[]>()
  for (const { function_name, ...role } of roles) {
    groups.set(function_name, [...(groups.get(function_name) ?? []), role])
  }
  return [...groups].map(([function_name, children]) => ({ function_name, children }))
}
