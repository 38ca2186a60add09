/*
 * Builds one customer with everything its lifts hang on: two buildings, each with a block and a
 * contact person. The ids of each building and block are kept in `places`, and the returned `next`
 * closes over them, so a caller can add as many lifts as it needs, each with its own status. The
 * master tables and the route should be filled first, since a missing row only leaves the
 * reference undefined.
 */
import { addDays, toDay } from '../../engine/dates'
import type { Records } from '../../engine/records'
import { adder, idsOf } from '../rows'
import { areaOf, cityAddress } from './places'

/**
 * What differs between the sample customers. Ranges that start at `from` must not overlap, or two
 * customers would share lift codes: with 100, the lifts are L-101, L-102 and so on.
 */
interface Owner {
  customername: string
  cust_code: string
  clienttype: string
  street: string
  /** The number before that of the first lift. */
  from: number
}

/** Adds a customer with two towers. `next` adds another lift to one of them. */
export function seedTowers(records: Records, created_by: number, owner: Owner) {
  const add = adder(records)
  const { customername, cust_code, from } = owner
  const clienttype = records.where('client_type_mstr', { clitype: owner.clienttype })[0]?.id
  const route = records.where('route_mstr', { routeno: 'Delhi 2' })[0]
  const branch = route?.branch_id
  // Keeps only the digits, so "C-101" becomes "101". Building codes, contact numbers and the tax
  // number are derived from it, so two customers need codes with different digits.
  const number = cust_code.replace(/\D/g, '')
  const address = { streetsector: owner.street, pincode: '110075', ...cityAddress(records, 'Delhi') }
  const area = areaOf(records, branch)
  const first = (table: string) => idsOf(records, table)[0]
  const handover = toDay(addDays(records.now, -500))
  const [customer_id] = add('customer_dtl', [
    {
      customername,
      cust_code,
      branch,
      status: 'Approved',
      created_by,
      clienttype,
      clientsubtype: first('client_subtype_mstr'),
      customergroup: first('customer_group_mstr'),
      grade: first('customer_grade'),
      area,
      billingname: customername,
      plotno: '7',
      landmark: 'Opposite the park',
      ...address,
      gstno: `07AABCH${number}B1Z5`,
    },
  ]) as [number]
  // The order decides the details: index 0 gets plot 7 and wing A, index 1 plot 8 and wing B. For
  // the digits "101" the building codes are B-1001 and B-1011.
  const places = ['North Tower', 'South Tower'].map((buildingname, index) => {
    const building_code = `B-${number.slice(0, 2)}${index}1`
    const [building_id] = add('building', [
      {
        customer_id,
        buildingname,
        building_code,
        plotno: String(7 + index),
        area_id: area,
        type_of_building: first('building_type_mstr'),
        no_of_building: 1,
        ...address,
      },
    ]) as [number]
    const block = { building_id, block_wing: 'AB'[index], no_of_floors: 18, no_of_lifts: 20 }
    const [block_id] = add('building_blocks', [block])
    // A customer named "Green Park" gets addresses at greenpark.example.
    const domain = customername.toLowerCase().replace(/ /g, '')
    add('customercontact', [
      {
        building_id,
        name: `Secretary of ${buildingname}`,
        primary_contact: true,
        contact: `981001${number}${index}`.slice(0, 10),
        email: `office${index + 1}@${domain}.example`,
      },
    ])
    return { building_id, block_id }
  })
  const policy_id = records.where('policy_type_mstr', { ptype: 'Comprehensive' })[0]?.id
  let count = 0
  const next = (status: string): number => {
    // The counter goes up before it is used, here and for the tower below. The first lift
    // therefore has the number `from` + 1 and stands in the South Tower, the second in the North
    // Tower, and so on in turn.
    const reference_type_value = String(from + ++count)
    const [id] = add('lift', [
      {
        customer_id,
        ...places[count % 2],
        branch_id: branch,
        route_no: route?.id,
        status,
        created_by,
        lift_code: `L-${reference_type_value}`,
        reference_type: 'LO',
        reference_type_value,
        lift_make_id: first('lift_make_mstr'),
        area_id: area,
        sales_tcv: 1_800_000,
        no_of_stops: 18,
        material_delivery_date: toDay(addDays(records.now, -590)),
        cust_handover_date: handover,
        maintenance_takeover_date: handover,
        drive_type_id: first('drive_type_mstr'),
        location: [route?.location_id].flat()[0],
        lift_type_id: first('lift_type_mstr'),
        lift_category_id: idsOf(records, 'lift_category_mstr')[1],
      },
    ]) as [number]
    // Each lift gets its scope of work at once, with the comprehensive policy, so callers of
    // `next` have nothing to add.
    add('scope_of_work', [{ lift_id: id, policy_id }])
    return id
  }
  return { customer_id, next }
}
