import { sameId, toId, type Id } from '@/kit/values/ids'

/** Maps the id of each active employee, as a string, to the id of their head. Null if there is none. */
export type ReportingMap = ReadonlyMap<string, Id | null>

export interface ReportingDefaults {
  /** One or two employees. */
  appraisers: Id[]
  reviewer: Id
}

export const reportingMap = (employees: readonly { id: Id; reporting_to?: Id | null }[]): ReportingMap =>
  new Map(employees.map(({ id, reporting_to }) => [String(id), toId(reporting_to) || null]))

/** Shown if a new head reports to the employee, directly or through others. */
export const CIRCULAR = 'Employees cannot report to themselves, not even through others. Choose another head.'

/** Whether an employee would report to themselves through a new head. */
export function wouldLoop(parentOf: ReportingMap, employee: Id, head: Id): boolean {
  const passed = new Set<string>()
  for (let id: Id | null = head; id && !passed.has(String(id)); id = parentOf.get(String(id)) ?? null) {
    if (sameId(id, employee)) return true
    passed.add(String(id))
  }
  return false
}

/** Returns the id of an employee's head, or null if there is none or the head is not active. */
function above(parentOf: ReportingMap, id: Id | null): Id | null {
  const parent = parentOf.get(String(id)) ?? null
  return parent !== null && parentOf.has(String(parent)) && !sameId(parent, id) ? parent : null
}

/** Returns the appraisers and the reviewer to propose for an employee who reports to `chosen`. */
export function reportingDefaults(parentOf: ReportingMap, chosen: Id): ReportingDefaults {
  const first = above(parentOf, chosen)
  if (first === null) return { appraisers: [chosen], reviewer: chosen }
  const second = above(parentOf, first)
  if (second === null) return { appraisers: [chosen], reviewer: first }
  return { appraisers: [chosen, first], reviewer: second }
}
