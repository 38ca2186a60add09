/*
 * Moves two technicians to the route "Jaipur 1", adds two lifts there and spreads three tickets
 * over them, with one allocation per ticket and technician. Routes, locations, ticket categories,
 * employees and users must exist before.
 */
import { addDays, toDay } from '../../engine/dates'
import type { Records } from '../../engine/records'

/** Adds open tickets on a route with two technicians, who share the first one. The others are Imran's. */
export function seedLiftTickets(records: Records) {
  const [route] = records.where('route_mstr', { routeno: 'Jaipur 1' })
  const [stop] = records.where('location_mstr', { location: 'Malviya Nagar' })
  const [breakdown, preventive, repair] = records.where('ticket_category_mstr', {})
  const place = { branch_id: route?.branch_id, area_id: stop?.area_id, location: stop?.id }

  const technicians = ['imran@acme.co', 'gopal@acme.co'].map((email) => {
    const [employee] = records.where('employee', { email })
    records.update('employee', employee!.id, {
      route_id: [route?.id],
      area_id: [stop?.area_id],
      location: [stop?.id],
    })
    // Allocations refer to the user id, not to the employee id, though both rows are found by the
    // same email.
    return records.where('users', { email })[0]!.id
  })

  // These lifts get no customer or building here. The seed of lifts finds them by the missing
  // customer_id and fills that in.
  const lifts = ['JP-101', 'JP-102'].map((lift_code) =>
    records.insert('lift', { ...place, lift_code, route_no: route?.id, status: 'Live' }),
  )
  // The index sets day, code and lift: T-101 is from today for JP-101, T-102 from yesterday for
  // JP-102, and T-103 from two days ago for JP-101 again.
  for (const [index, category] of [breakdown, preventive, repair].entries()) {
    const assigned_date = toDay(addDays(records.now, -index))
    const ticket_code = `T-${101 + index}`
    const ticket = records.insert('ticket_detail', {
      ticket_code,
      ticket_date: assigned_date,
      assigned_date,
      lift_id: lifts[index % lifts.length]?.id,
      ticket_category: category?.id,
      status: 'Assigned',
      auto_assign: false,
    })
    for (const assigned_to of index === 0 ? technicians : technicians.slice(0, 1)) {
      records.insert('fms_ticket_detail_allocation', {
        ticket_no: ticket_code,
        ticket_id: ticket.id,
        assigned_to,
        status: 'Assigned',
      })
    }
  }
}
