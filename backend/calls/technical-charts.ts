/*
 * Builds three charts of field staff, with one row for each pair of a person and a route they
 * hold. fieldForce checks the user's right, works out the facts of the routes, joins them to the
 * visible employees and sorts by area; chart then picks the fields that each address returns. The
 * facts about routes and people share no field name, so joining them overwrites nothing, and new
 * fields must keep it that way.
 */
import type { Call, Calls } from '../engine/call'
import type { Records } from '../engine/records'
import { Refusal } from '../engine/refusal'
import { visibleRows } from '../engine/scope'
import type { Row } from '../engine/store'
import { toIds, words } from '../engine/values'
import { findTable } from '../tables'

const employees = findTable('employee')

const fullName = ({ name, last_name }: Row) => [name, last_name].filter(Boolean).join(' ')

/** Where a route leads, and how many lifts and customers stand there. */
function routeFacts(records: Records, route: Row) {
  // Ids without a record vanish here, so the first place is the first one found, and its area
  // becomes that of the route.
  const places = toIds(route.location_id).flatMap((id) => records.get('location_mstr', id) ?? [])
  const area = records.get('area_mstr', places[0]?.area_id)?.name ?? null
  const lifts = records.holding('lift', 'route_no', route.id).filter(({ active }) => active !== false)
  const inState = (status: string) => lifts.filter((lift) => lift.status === status).length
  // A customer with three lifts on the route counts once.
  const customers = [...new Set(lifts.map(({ customer_id }) => customer_id))].flatMap(
    (id) => records.get('customer_dtl', id) ?? [],
  )
  const ofType = (name: string) =>
    customers.filter(({ clienttype }) => records.get('client_type_mstr', clienttype)?.clitype === name).length
  // Some values go out under two names because the charts ask for different ones. Missing openings
  // count as 0, so 5, null and '7' add up to 12.
  return {
    ...{ area, location_name: area, route: route.routeno, routeno: route.routeno },
    branch: records.get('branch', route.branch_id)?.name ?? null,
    alloted_area: places.map(({ location }) => location).join(', '),
    group_route: toIds(route.grp_routeid)
      .flatMap((id) => records.get('route_mstr', id)?.routeno ?? [])
      .join(', '),
    ...{ total_lift: lifts.length, total_cus: customers.length, total_live: inState('Live') },
    no_of_opening: lifts.reduce((sum, { no_of_opening }) => sum + Number(no_of_opening || 0), 0),
    ...{ total_lsd: inState('LSD'), mod: inState('MOD'), cancelled: inState('Cancelled') },
    ...{ private: ofType('Private'), gov: ofType('Government') },
  }
}

function personFacts(records: Records, person: Row) {
  // Without a head, m_routeno and s_name become null and s_official_mobile an empty list.
  const head = records.get('employee', person.reporting_to)
  return {
    ...{ employee_id: person.empno, employee_name: fullName(person), refno: person.refno },
    designation: records.get('designation', person.designation_id)?.name ?? null,
    ...{ official_no: person.mobile ?? [], personal_no: person.personal_mobile ?? null },
    ...{ alloted_date: person.effectivefrom ?? null, doj: person.doj ?? null },
    two_wheeler: person.has_two_weeler ? 'Yes' : 'No',
    residential_area: person.residential_area ?? null,
    ...{ qualification: person.qualification ?? null, week_off: person.week_off ?? null },
    safety_shoe_size: person.safety_shoe_size ?? null,
    ...{ m_routeno: head?.refno ?? null, s_name: head ? fullName(head) : null },
    s_official_mobile: head?.mobile ?? [],
  }
}

type ChartRow = ReturnType<typeof routeFacts> & ReturnType<typeof personFacts>

/** Everybody who holds routes, once for each of them; people stand in the area of their last one. */
function fieldForce(call: Call): ChartRow[] {
  const { records, user } = call
  if (!user.may('SCN_FMS_TICKETS', 'landing')) throw new Refusal(403, 'Your roles do not allow this')
  // Worked out once for each route, however many people hold it.
  const routes = new Map(records.all('route_mstr').map((route) => [route.id, routeFacts(records, route)]))
  return visibleRows(call, employees)
    .filter(({ active }) => active !== false)
    .flatMap((person) => {
      const held = toIds(person.route_id).flatMap((id) => routes.get(id) ?? [])
      // People without a known route are left out. A missing area becomes an empty text, which
      // sorts first.
      return held.length ? [{ person, held, area: String(held.at(-1)?.area ?? '') }] : []
    })
    .sort((one, other) => order.compare(one.area, other.area))
    .flatMap(({ person, held }) => {
      // Sorting came before this split, so a person's rows stay together even when the routes lie
      // in different areas.
      const facts = personFacts(records, person)
      return held.map((route) => ({ ...route, ...facts }))
    })
}

/**
 * The fixed locale keeps the order independent of the server's settings.
 */
const order = new Intl.Collator('en')

const chart = (members: string, toRow = (row: ChartRow): ChartRow => row) => {
  const names = words(members)
  return (call: Call) => ({
    data: fieldForce(call).map((found) => {
      // This runs before the fields are picked, so the commercial chart can put the refno in
      // routeno while route keeps the number. A name unknown to the row gives undefined, not an
      // error.
      const row = toRow(found)
      return Object.fromEntries(names.map((name) => [name, Reflect.get(row, name)]))
    }),
  })
}

const SHARED = `area branch routeno alloted_area official_no employee_id employee_name two_wheeler designation doj
  personal_no residential_area qualification total_lift total_cus total_live total_lsd mod cancelled week_off`

/** Who looks after which lifts. */
export const technicalChartCalls: Calls = {
  'GET get_technical_chart': chart(`${SHARED} group_route alloted_date no_of_opening safety_shoe_size`),
  'GET get_technical_chart_all': chart(`${SHARED} alloted_date safety_shoe_size`),
  'GET get_technical_chart_commercial': chart(
    `${SHARED} route location_name m_routeno s_name s_official_mobile no_of_opening private gov`,
    // Customers know people by their own codes.
    (row) => ({ ...row, routeno: row.refno }),
  ),
}
