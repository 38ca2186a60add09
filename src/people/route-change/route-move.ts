import { sameId, toId, toIds, type Id } from '@/kit/values/ids'
import { distinct, routeParts, type RouteRow } from '../route-parts'

/** The employee to be moved, as the server sends them. */
export interface Technician {
  emp_id: Id
  emp_no: string
  name: string
  designation: string | null
  branch: string | null
  route_name: string | null
  branch_id: Id | null
  route_id_no: Id[] | null
  area_id: Id[] | null
  location: Id[] | null
  reporting_to: Id | null
  appraisers: number | null
  appraiser1: Id | null
  appraiser2: Id | null
  reviewer: Id | null
  effectivefrom: string | null
}

/** An employee's new branch, routes and reporting line. */
export interface RouteMove {
  branch: Id | null
  routes: Id[]
  reporting_to: Id | null
  reviewer: Id | null
  effectivefrom: string | null
}

export const emptyMove = (): RouteMove => ({
  branch: null,
  routes: [],
  reporting_to: null,
  reviewer: null,
  effectivefrom: null,
})

/** Returns the employee's current branch, routes and reporting line, with which the form starts. */
export const currentMove = (technician: Technician): RouteMove => ({
  branch: toId(technician.branch_id),
  routes: distinct(technician.route_id_no),
  reporting_to: toId(technician.reporting_to),
  reviewer: toId(technician.reviewer),
  effectivefrom: null,
})

export const currentAppraisers = ({ appraiser1, appraiser2 }: Technician) => [
  toId(appraiser1),
  toId(appraiser2),
]

/** Returns the number of appraisers. An upload saves the second one, but 1 as their number. */
export const appraiserCount = (technician: Technician | null) =>
  Number(technician?.appraiser2) ? 2 : Number(technician?.appraisers) || 1

/** Returns the record of the assignment that ends with the move. */
export const endedAssignment = (
  technician: Technician,
  effective_to: string | null,
  session: { entity: string; user: number | null },
) => ({
  active: true,
  entity_id: session.entity,
  emp_id: technician.emp_id,
  emp_name: technician.name,
  branch_id: technician.branch_id,
  area_id: technician.area_id,
  location: technician.location,
  route_id: technician.route_id_no,
  reporting_to: technician.reporting_to,
  effective_from: technician.effectivefrom,
  effective_to,
  created_by: session.user,
})

const isAmong = (ids: readonly Id[]) => (id: Id) => ids.some((one) => sameId(one, id))

/**
 * Returns the areas and locations of the chosen routes. Some of the employee's own routes, such as inactive
 * ones, are not listed, so their areas are unknown. If such a route stays chosen, the employee keeps all
 * current areas and locations that do not belong to one of their listed routes.
 */
function placesOf(routes: readonly RouteRow[], chosen: readonly Id[], present: Technician) {
  const parts = routeParts(routes, chosen)
  const own = toIds(present.route_id_no)
  const isListed = isAmong(routes.map(({ id }) => id))
  if (!chosen.some((id) => isAmong(own)(id) && !isListed(id))) return parts

  const listed = routeParts(routes, own)
  const unexplained = (field: 'area_id' | 'location') =>
    toIds(present[field]).filter((id) => !isAmong(listed[field])(id))
  return {
    ...parts,
    area_id: distinct([...parts.area_id, ...unexplained('area_id')]),
    location: distinct([...parts.location, ...unexplained('location')]),
  }
}

/** Returns the employee's fields after the move. */
export const movedEmployee = (
  present: Technician,
  move: RouteMove,
  routes: readonly RouteRow[],
  appraisers: readonly (Id | null)[],
  updated_by: number | null,
) => ({
  active: true,
  branch_id: move.branch,
  ...placesOf(routes, move.routes, present),
  reporting_to: move.reporting_to,
  appraisers: appraisers.length,
  appraiser1: appraisers[0] ?? null,
  appraiser2: appraisers[1] ?? null,
  reviewer: move.reviewer,
  effectivefrom: move.effectivefrom,
  updated_by,
})
