import type { TreeNode } from '@/kit/charts/tree-levels'
import type { Id } from '@/kit/values/ids'

/** The tickets of one employee for one service of a department. */
export interface TicketRow {
  department_id: Id | null
  department: string | null
  service_id: Id | null
  service: string | null
  /** The id of the employee. */
  id: Id
  employee: string | null
  count: number | string
  /** The value shown for the employee. Only completed tickets have it. */
  score?: number | string | null
}

const anyColor = () => `hsl(${Math.random() * 360}, 100%, 75%)`

/**
 * Returns a tree of departments, their services and the employees. If several departments or services have
 * the same name, only the last one is shown. What belongs to the others appears at the top level.
 */
export function ticketTree(rows: readonly TicketRow[], side: 'raised' | 'completed'): TreeNode[] {
  const departments = new Map<string, TreeNode>()
  const services = new Map<string, TreeNode>()
  const counts = new Map<string, number>()
  const employees = rows.map((row): TreeNode => {
    const department = { id: `dept_${row.department_id}`, name: row.department ?? '', color: anyColor() }
    const service = { id: `serv_${row.service_id}`, name: row.service ?? '', parent: department.id }
    const count = Number(row.count) || 0
    for (const { id } of [department, service]) counts.set(id, (counts.get(id) ?? 0) + count)
    departments.set(department.name, department)
    services.set(service.name, service)
    const employee = { id: `emp_${row.id}`, parent: service.id }
    if (side === 'raised') return { ...employee, name: row.employee ?? '', value: count }
    return { ...employee, name: `${row.employee ?? ''} (score)`, value: Number(row.score) || 0 }
  })
  /** Rounds the number of tickets, because a ticket with several people is counted in fractions. */
  const counted = (node: TreeNode) => ({ ...node, value: Math.round(counts.get(node.id) ?? 0) })
  return [...[...departments.values(), ...services.values()].map(counted), ...employees]
}
