/*
 * Builds charts that join each visible, active employee with each route the employee holds.
 * `chart` settles the columns when the module loads and returns the handler. For each request the
 * handler first works out the facts of the routes, then finds and sorts the employees, and finally
 * writes one row per pair. A column is filled by its reader if the chart's reader table has one,
 * and otherwise from the field of the same name in `routeFacts`, so a new column needs one of the
 * two.
 */
import type { Call, Calls } from '../../engine/call'
import { fullName } from '../../engine/people'
import { blankRow } from '../../engine/present'
import type { Records } from '../../engine/records'
import { Refusal } from '../../engine/refusal'
import { visibleRows } from '../../engine/scope'
import type { Row } from '../../engine/table'
import { toIds, words } from '../../engine/values'
import { findTable } from '../../tables'

const employees = findTable('employee')

/** Returns a route with its area and locations, and with the numbers of its lifts and customers. */
function routeFacts(records: Records, route: Row): Row {
  const places = toIds(route.location_id).flatMap((id) => records.get('location_mstr', id) ?? [])
  // Only the first known location decides the area, even if the route covers several. Without
  // locations it is null.
  const area = records.get('area_mstr', places[0]?.area_id)?.name ?? null
  // Only an explicit false excludes a lift; one with no value in `active` counts.
  const lifts = records.holding('lift', 'route_no', route.id).filter(({ active }) => active !== false)
  // Lifts with another status count only in `total_lift`, so the numbers per status need not add
  // up to it.
  const inState = (status: string) => lifts.filter((lift) => lift.status === status).length
  // A customer with three lifts on the route counts once, and ids without a customer row are
  // dropped.
  const customers = [...new Set(lifts.map(({ customer_id }) => customer_id))].flatMap(
    (id) => records.get('customer_dtl', id) ?? [],
  )
  const ofType = (name: string) =>
    customers.filter(({ clienttype }) => records.get('client_type_mstr', clienttype)?.clitype === name).length
  return {
    id: route.id,
    area,
    location_name: area,
    route: route.routeno,
    routeno: route.routeno,
    branch: records.get('branch', route.branch_id)?.name ?? null,
    alloted_area: places.map(({ location }) => location).join(', '),
    group_route: toIds(route.grp_routeid)
      .flatMap((id) => records.get('route_mstr', id)?.routeno ?? [])
      .join(', '),
    total_lift: lifts.length,
    total_cus: customers.length,
    total_live: inState('Live'),
    no_of_opening: lifts.reduce((sum, { no_of_opening }) => sum + Number(no_of_opening || 0), 0),
    total_lsd: inState('LSD'),
    mod: inState('MOD'),
    cancelled: inState('Cancelled'),
    private: ofType('Private'),
    gov: ofType('Government'),
  }
}

/**
 * Reads one column from the employee's row. It does not get the route, so its value repeats on
 * each of the person's rows.
 */
type Reader = (person: Row, records: Records) => unknown

/** Fields about the employee. All other fields come from the route. */
const ofPerson: Record<string, Reader> = {
  employee_id: ({ empno }) => empno,
  employee_name: fullName,
  designation: ({ designation_id }, records) => records.get('designation', designation_id)?.name,
  official_no: ({ mobile }) => mobile ?? [],
  personal_no: ({ personal_mobile }) => personal_mobile,
  alloted_date: ({ effectivefrom }) => effectivefrom,
  doj: ({ doj }) => doj,
  two_wheeler: ({ has_two_weeler }) => (has_two_weeler ? 'Yes' : 'No'),
  residential_area: ({ residential_area }) => residential_area,
  qualification: ({ qualification }) => qualification,
  week_off: ({ week_off }) => week_off,
  safety_shoe_size: ({ safety_shoe_size }) => safety_shoe_size,
}

/**
 * Applies a reader to the row that `reporting_to` points to. Without such a row the value is
 * undefined, which `rowOf` turns into null.
 */
const ofSupervisor =
  (read: (head: Row) => unknown): Reader =>
  ({ reporting_to }, records) => {
    const head = records.get('employee', reporting_to)
    return head && read(head)
  }

/** Fields about the employee in the commercial chart, with reference numbers and the supervisor. */
const ofContact: Record<string, Reader> = {
  ...ofPerson,
  // Replaces the route's own number in this column with the employee's `refno`. The commercial
  // chart shows the route's number under `route`.
  routeno: ({ refno }) => refno,
  m_routeno: ofSupervisor(({ refno }) => refno),
  s_name: ofSupervisor(fullName),
  s_official_mobile: ofSupervisor(({ mobile }) => mobile),
}

const order = new Intl.Collator('en')

/** Returns the call for a chart with one row per employee and route, sorted by the area of the last route. */
const chart = (members: string, memberReaders = ofPerson) => {
  const readers = words(members).map((name) => [name, memberReaders[name]] as const)
  const blank = blankRow(words(members))
  return (call: Call) => {
    const { records, user } = call
    if (!user.may('SCN_FMS_TICKETS', 'landing'))
      throw new Refusal(403, 'You do not have permission to do this.')
    // Worked out once per request, because several employees may hold the same route.
    const routes = new Map<number, Row>(
      records.all('route_mstr').map((route) => [route.id, routeFacts(records, route)]),
    )
    const rowOf = (person: Row, route: Row) => {
      // Copied for each row, since writing into `blank` itself would make the rows share their
      // values.
      const row = { ...blank }
      for (const [name, read] of readers) row[name] = (read ? read(person, records) : route[name]) ?? null
      return row
    }
    const people = visibleRows(call, employees).flatMap((person) => {
      // Inactive employees hold no routes here, and unknown route ids are dropped. Anyone left
      // without a route does not appear.
      const held = person.active === false ? [] : toIds(person.route_id).flatMap((id) => routes.get(id) ?? [])
      return held.length ? [{ person, held, area: String(held.at(-1)!.area ?? '') }] : []
    })
    // Whole people are sorted, not rows: someone with routes in areas C and then A is placed under
    // A with both rows together. A missing area counts as empty text and comes first.
    people.sort((one, other) => order.compare(one.area, other.area))
    return { data: people.flatMap(({ person, held }) => held.map((route) => rowOf(person, route))) }
  }
}

const SHARED = `area branch routeno alloted_area official_no employee_id employee_name two_wheeler designation doj
  personal_no residential_area qualification total_lift total_cus total_live total_lsd mod cancelled week_off`

/** Charts of which employees look after which lifts. */
export const technicalChartCalls: Calls = {
  'GET get_technical_chart': chart(`${SHARED} group_route alloted_date no_of_opening safety_shoe_size`),
  'GET get_technical_chart_all': chart(`${SHARED} alloted_date safety_shoe_size`),
  'GET get_technical_chart_commercial': chart(
    `${SHARED} route location_name m_routeno s_name s_official_mobile no_of_opening private gov`,
    ofContact,
  ),
}
