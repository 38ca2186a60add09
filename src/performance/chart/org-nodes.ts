import type { Id } from '@/kit/values/ids'

export interface ChartEmployee {
  id: Id
  reporting_to: Id | null
  emp_no: string | null
  name: string
  last_name: string | null
  email?: string | null
  designation_name: string | null
  branch_name: string | null
  department_name: string | null
  subdepartment_name: string | null
  mobile_no: string | null
  profile_pic: { content_binary: string }[] | null
  effectivefrom: string | null
}

/** An employee in the chart. */
export interface OrgNode {
  id: Id
  pid: Id | null
  Employeeno: string | null
  Name: string
  Designation: string | null
  Branch: string | null
  Department: string | null
  Subdepartment: string | null
  mobile: string | null
  /** Null if there is no picture. The chart then shows the initial. */
  img: string | null
}

export const orgNodes = (employees: readonly ChartEmployee[]): OrgNode[] =>
  employees.map((employee) => ({
    id: employee.id,
    pid: employee.reporting_to,
    Employeeno: employee.emp_no,
    Name: employee.last_name === null ? employee.name : `${employee.name} ${employee.last_name}`,
    Designation: employee.designation_name,
    Branch: employee.branch_name,
    Department: employee.department_name,
    Subdepartment: employee.subdepartment_name,
    mobile: employee.mobile_no,
    img: employee.profile_pic?.[0]?.content_binary ?? null,
  }))

export interface Branch {
  node: OrgNode
  children: Branch[]
}

/**
 * Returns the nodes as trees. There can be several, because some heads may not be among the nodes. Circles of
 * employees who report to each other are broken, so that everyone appears once.
 */
export function orgTrees(nodes: readonly OrgNode[]): Branch[] {
  const branches = new Map(nodes.map((node) => [String(node.id), { node, children: [] } as Branch]))
  const headOf = ({ node }: Branch) => branches.get(String(node.pid))
  const reached = new Set<Branch>()

  function hang(root: Branch) {
    const waiting = [root]
    reached.add(root)
    for (const branch of waiting) {
      branch.children = (reportees.get(branch) ?? []).filter((child) => !reached.has(child))
      for (const child of branch.children) reached.add(child)
      waiting.push(...branch.children)
    }
    return root
  }
  const reportees = new Map<Branch, Branch[]>()
  for (const branch of branches.values()) {
    const head = headOf(branch)
    if (!head) continue
    const known = reportees.get(head)
    if (known) known.push(branch)
    else reportees.set(head, [branch])
  }

  const trees = [...branches.values()].filter((branch) => !headOf(branch)).map(hang)
  for (const branch of branches.values()) if (!reached.has(branch)) trees.push(hang(branch))
  return trees
}
