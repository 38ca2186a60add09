import { sameId, toId, type Id } from '@/kit/values/ids'

/** Whom each active employee reports to, by the employee's id as text; null at the top. */
export type ReportingMap = ReadonlyMap<string, Id | null>

export interface ReportingDefaults {
  /** One or two employees. */
  appraisers: Id[]
  reviewer: Id
}

export const reportingMap = (employees: readonly { id: Id; reporting_to?: Id | null }[]): ReportingMap =>
  new Map(employees.map(({ id, reporting_to }) => [String(id), toId(reporting_to) || null]))

/** The person above somebody; nobody when the line ends there or leads to someone who is not active. */
function above(parentOf: ReportingMap, id: Id | null): Id | null {
  const parent = parentOf.get(String(id)) ?? null
  return parent !== null && parentOf.has(String(parent)) && !sameId(parent, id) ? parent : null
}

/** Who appraises and who reviews an employee that reports to `chosen`. */
export function reportingDefaults(parentOf: ReportingMap, chosen: Id): ReportingDefaults {
  const first = above(parentOf, chosen)
  if (first === null) return { appraisers: [chosen], reviewer: chosen }
  const second = above(parentOf, first)
  if (second === null) return { appraisers: [chosen], reviewer: first }
  return { appraisers: [chosen, first], reviewer: second }
}
