/*
 * Builds the geography of the service from the top down: areas belong to branches, locations to
 * areas, and routes collect locations. Each step uses the ids that the step before returned, so
 * the order can't change. Branches and departments must exist already, in the order in which they
 * are unpacked here.
 */
import type { Records } from '../../engine/records'
import { adder, idsOf } from '../rows'

/** Adds the areas, locations, routes and teams of technicians. */
export function seedLiftRoutes(records: Records) {
  const add = adder(records)
  // Follows the clock of the records, so a run in March 2030 gives 2030-01-01.
  const yearStart = `${records.now.getFullYear()}-01-01`
  const [delhi, jaipur] = idsOf(records, 'branch')
  const [, service] = idsOf(records, 'department')

  const [south, west, pinkCity] = add('area_mstr', [
    { name: 'South Delhi', branch_id: [delhi], effective_from: yearStart },
    { name: 'West Delhi', branch_id: [delhi], effective_from: yearStart },
    { name: 'Pink City', branch_id: [jaipur], effective_from: yearStart },
  ])
  const [saket, hauzKhas, dwarka, malviyaNagar] = add('location_mstr', [
    { location: 'Saket', loccode: 'DL', area_id: south },
    { location: 'Hauz Khas', loccode: 'DL', area_id: south },
    { location: 'Dwarka', loccode: 'DL', area_id: west },
    { location: 'Malviya Nagar', loccode: 'RJ', area_id: pinkCity },
  ])
  // Routes hold their locations twice, as ids and as joined text, and both must be changed
  // together. Other seeds find routes by the exact routeno.
  add('route_mstr', [
    {
      routeno: 'Delhi 1',
      branch_id: delhi,
      location_id: [saket, hauzKhas],
      location_name: 'Saket,Hauz Khas',
      effective_from: yearStart,
    },
    {
      routeno: 'Delhi 2',
      branch_id: delhi,
      location_id: [dwarka],
      location_name: 'Dwarka',
      effective_from: yearStart,
    },
    {
      routeno: 'Jaipur 1',
      branch_id: jaipur,
      location_id: [malviyaNagar],
      location_name: 'Malviya Nagar',
      effective_from: yearStart,
    },
  ])
  add('team', [
    { team_name: 'Day shift', department_id: service },
    { team_name: 'Night shift', department_id: service },
  ])
  add('menu_access_mstr', [
    { menuname: 'Tickets', menutype: 'Service' },
    { menuname: 'Receipts', menutype: 'Accounts' },
  ])
}
