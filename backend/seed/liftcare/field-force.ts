/*
 * Completes the employee rows of technicians from a small text table, whose route names are
 * resolved to locations and from there to areas. It then puts one route into the group of another
 * and gives one technician an earlier posting. Branch routes, locations and employees have to
 * exist before, since the rows are looked up by route number and email and a missing employee
 * stops the run.
 */
import { addDays, toDay } from '../../engine/dates'
import type { Records } from '../../engine/records'
import { toIds } from '../../engine/values'

/** Technicians with their routes, day off and shoe size. */
const FORCE = `
  omkar, Delhi 1, Monday, 9
  ravi, Delhi 2 + Delhi 1, Tuesday, 8
  arjun, Delhi 2, Sunday, 9
  farah, Delhi 2, Monday, 6
  imran, Jaipur 1, Sunday, 8
  gopal, Jaipur 1, Wednesday, 10
`

/** Adds the details of technicians that the technical charts show. */
export function seedFieldForce(records: Records) {
  // A route number without a row becomes an empty list, which flatMap drops. "Delhi 2 + Delhi 1"
  // gives two rows in that order.
  const routesOf = (names: string) =>
    names.split(' + ').flatMap((routeno) => records.where('route_mstr', { routeno })[0] ?? [])
  for (const [index, line] of FORCE.trim().split('\n').entries()) {
    const [name = '', held = '', week_off, safety_shoe_size] = line.trim().split(', ')
    const [person] = records.where('employee', { email: `${name}@acme.co` })
    const routes = routesOf(held)
    const location = routes.flatMap(({ location_id }) => toIds(location_id))
    // Locations can share an area, hence the Set below: Saket and Hauz Khas on Delhi 1 both give
    // South Delhi, which is stored once.
    const areas = location.map((id) => records.get('location_mstr', id)?.area_id)
    records.update('employee', person!.id, {
      route_id: routes.map(({ id }) => id),
      location,
      area_id: [...new Set(areas)],
      week_off,
      safety_shoe_size,
      has_two_weeler: index % 2 === 0,
      personal_mobile: `98200${20011 + index * 7}`,
      residential_area: 'Karol Bagh',
      qualification: 'ITI',
    })
  }

  const [first, second] = routesOf('Delhi 1 + Delhi 2')
  records.update('route_mstr', first!.id, { grp_routeid: [second!.id] })

  const [farah] = records.where('employee', { email: 'farah@acme.co' })
  const [before] = routesOf('Jaipur 1')
  const location = toIds(before?.location_id)
  // The posting lies wholly in the past, from 500 to 201 days ago, while the employee row keeps
  // the current route, Delhi 2.
  records.insert('employee_record', {
    emp_id: farah!.id,
    emp_name: farah!.name,
    branch_id: before?.branch_id,
    route_id: [before?.id],
    location,
    area_id: location.map((id) => records.get('location_mstr', id)?.area_id),
    reporting_to: farah!.reporting_to,
    effective_from: toDay(addDays(records.now, -500)),
    effective_to: toDay(addDays(records.now, -201)),
  })
}
