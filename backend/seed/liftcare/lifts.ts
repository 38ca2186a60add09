/*
 * Turns a short text table into customers, buildings, blocks and lifts, and remembers the lifts of
 * each customer in a map. From that map it makes one contract per customer with lifts, covering
 * the live ones. It then completes the lifts that the ticket seed left without a customer, and
 * adds three lifts in different stages of approval. Master data, routes, policies, spare parts,
 * users and tickets have to be seeded before, because their rows are looked up here.
 */
import { addDays, startOfYearTo, toDay } from '../../engine/dates'
import type { Records } from '../../engine/records'
import { toIds } from '../../engine/values'
import { CONTRACT } from '../../mechanisms/liftcare/agreements'
import { sendToApprovers } from '../approvals'
import { adder } from '../rows'
import { seedSets } from './agreements'
import { areaOf, cityAddress } from './places'

/** Customers with city, status and buildings. "A 8 B 7" are blocks with their numbers of lifts. */
const CUSTOMERS = `
  Sunrise Towers, Delhi, Approved, Tower One: A 8 B 7, Tower Two: A 6, Club House: A 2, Parking: A 7
  Lotus Hospital, Delhi, Approved, Main Wing: East 2 West 2
  Pink Plaza, Jaipur, Approved, Plaza: A 3
  Green Acres, Delhi, Just Created, Villa: A 0
  Old Mill Lofts, Jaipur, Customer Rejected, Mill: A 0
`

/** Statuses of the first lifts. All others are live and under a contract. */
const STATUSES = ['Approved', 'LSD', 'MOD', 'Cancelled', 'Change Customer']

/** Days from today on which the contracts end: one today, one soon, one long ago. */
const ENDS = [0, 20, -400]

/** Adds customers with their buildings, lifts and contracts. */
export function seedLifts(records: Records) {
  const add = adder(records)
  // Gives the id of the first row whose field has exactly this text, or undefined if there is
  // none. The field is "name" unless another is passed, as for users, who are found by email.
  const idOf = (table: string, name: string, field = 'name') => records.where(table, { [field]: name })[0]?.id
  const [asha, vikram, imran] = ['asha', 'vikram', 'imran'].map((name) =>
    idOf('users', `${name}@acme.co`, 'email'),
  ) as [number, number, number]
  // Vikram becomes Level 1 and Asha Level 2. The rules are stored before lifts are sent to
  // approvers at the end of this function.
  for (const [level, users_id] of [[vikram], [asha]].entries()) {
    const name = { transaction_type: 'Lift', level: `Level ${level + 1}`, condition_apply: 'OR' }
    add('approval_list', [{ ...name, users_id, setting_type: 'NonMonetaryLevel' }])
  }
  const policies = records.all('policy_type_mstr')
  // A city in the customer table needs an entry here, otherwise its customer gets neither a route
  // nor a branch.
  const routes = { Delhi: 'Delhi 1', Jaipur: 'Jaipur 1' } as Record<string, string>
  const [traction] = seedLiftWork(records)
  const lift_type_id = idOf('lift_type_mstr', 'Passenger', 'lifttype')
  const lift_make_id = idOf('lift_make_mstr', 'Northstar', 'liftmake')
  // Lift ids by customer, in the order of the customer table. Customers whose blocks have 0 lifts
  // never enter it, so the positions 0, 1 and 2 are Sunrise Towers, Lotus Hospital and Pink Plaza,
  // which is how ENDS is matched to them.
  const own = new Map<number, number[]>()
  // Counts lifts across all customers, not for each one. The table gives 30 + 4 + 3 = 37 lifts, so
  // codes run from L-001 to L-037.
  let number = 0

  for (const [index, line] of CUSTOMERS.trim().split('\n').entries()) {
    // Everything after the status is a building, so names can't contain a comma followed by a
    // space. Sunrise Towers yields four entries in places.
    const [customername = '', city = '', status, ...places] = line.trim().split(', ')
    const route = records.where('route_mstr', { routeno: routes[city] })[0]
    const branch = route?.branch_id
    const [customer_id] = add('customer_dtl', [
      {
        customername,
        cust_code: `C-${1001 + index}`,
        branch,
        status,
        billingname: customername,
        streetsector: 'Ring Road',
        pincode: '110001',
        ...cityAddress(records, city),
        clienttype: records.all('client_type_mstr')[0]?.id,
        clientsubtype: records.all('client_subtype_mstr')[0]?.id,
        area: areaOf(records, branch),
        customergroup: records.all('customer_group_mstr')[index % 3]?.id,
        grade: records.all('customer_grade')[index % 3]?.id,
        created_by: imran,
        gstno: `07AABCS${1429 + index}B1Z${index}`,
        ...(status === 'Customer Rejected' ? { reason_for_rejection: 'The GST number is not theirs' } : {}),
      },
    ]) as [number]
    for (const [place, text] of places.entries()) {
      const [buildingname = '', wings = ''] = text.split(': ')
      // Building codes leave room for ten buildings per customer: the first one of Lotus Hospital,
      // at index 1, gets 1001 + 10 + 0 = B-1011. An eleventh building would repeat a code of the
      // next customer. The number of blocks is half the number of words, so "A 8 B 7" gives 4 / 2
      // = 2.
      const [building_id] = add('building', [
        {
          customer_id,
          buildingname,
          building_code: `B-${1001 + index * 10 + place}`,
          plotno: String(12 + place),
          ...cityAddress(records, city),
          streetsector: 'Ring Road',
          ownedby: customername,
          area_id: areaOf(records, branch),
          no_of_building: wings.split(' ').length / 2,
          type_of_building: idOf('building_type_mstr', 'Residential', 'btype'),
        },
      ])
      add('customercontact', [
        {
          building_id,
          name: `Caretaker of ${buildingname}`,
          primary_contact: true,
          designation: idOf('customer_designation', 'Facility Manager'),
          contact: '9810012345',
        },
      ])
      // Each match is a block name and its number of lifts: "East 2 West 2" gives East with 2 and
      // West with 2. A block with 0 is still added, but the loop below then makes no lift for it.
      for (const [, block_wing, count] of wings.matchAll(/(\w+) (\d+)/g)) {
        const [block_id] = add('building_blocks', [
          { building_id, block_wing, no_of_floors: 12, no_of_lifts: Number(count) },
        ])
        for (let lift = 0; lift < Number(count); lift++) {
          // The counter goes up inside lift_code, and the fields after it use the new value, so
          // lift_code must stay above them. The first lift is L-001 with reference 101, was handed
          // over 400 * (1 + 1) = 800 days ago and delivered 90 days before that. Its status is
          // STATUSES[0], and from the sixth lift on the fallback is "Live".
          const [id] = add('lift', [
            {
              customer_id,
              building_id,
              block_id,
              branch_id: branch,
              route_no: route?.id,
              area_id: areaOf(records, branch),
              location: toIds(route?.location_id)[0],
              drive_type_id: traction,
              lift_type_id,
              lift_make_id,
              sales_tcv: 1_800_000,
              no_of_stops: 12,
              capacity: '544',
              no_of_passengers: 8,
              lift_code: `L-${String(++number).padStart(3, '0')}`,
              reference_type: 'LO',
              reference_type_value: String(100 + number),
              material_delivery_date: toDay(addDays(records.now, -400 * (1 + (number % 5)) - 90)),
              cust_handover_date: toDay(addDays(records.now, -400 * (1 + (number % 5)))),
              maintenance_takeover_date: toDay(addDays(records.now, -400 * (1 + (number % 5)))),
              status: STATUSES[number - 1] ?? 'Live',
              created_by: imran,
            },
          ]) as [number]
          // Policies rotate with the counter. With three policies, lift 1 gets the second one,
          // lift 2 the third and lift 3 the first.
          add('scope_of_work', [{ lift_id: id, policy_id: policies[number % policies.length]?.id }])
          own.set(customer_id, [...(own.get(customer_id) ?? []), id])
        }
      }
    }
  }

  // Customers no longer need approval. This one was added before that, and waits for the second level.
  const [waiting] = records.where('customer_dtl', { status: 'Just Created' })
  // Writes the approval steps directly instead of sending the customer to approvers. Index 0 is
  // falsy, so Vikram's step is "Approved" while Asha's stays "Just Created". The rules are stored
  // as inactive, yet the steps still refer to them by id.
  for (const [index, user_id] of [vikram, asha].entries()) {
    const level = { transaction_type: 'Customer', level: `Level ${index + 1}` }
    const rule = { condition_apply: 'OR', users_id: [user_id], setting_type: 'NonMonetaryLevel' }
    const [approval_setting_id] = add('approval_list', [{ ...level, ...rule, active: false }])
    add('approval_process', [
      {
        ...level,
        transaction_type_id: waiting?.id,
        approval_setting_id,
        approval_condition: 'OR',
        user_id,
        approved_status: index ? 'Just Created' : 'Approved',
        open_seq: true,
        round: 1,
      },
    ])
  }

  for (const [index, [customer_id, ids]] of [...own].entries()) {
    // The first five lifts have other statuses and all belong to Sunrise Towers, so its contract
    // covers 25 of its 30 lifts.
    const lift_ids = ids.filter((id) => records.get('lift', id)?.status === 'Live')
    // A fourth customer with lifts would find no entry in ENDS and get a contract that ends in 100
    // days.
    const amc_end_date = toDay(addDays(records.now, ENDS[index] ?? 100))
    const amc_start_date = startOfYearTo(amc_end_date)
    const [contract_id] = add('contract_details', [
      { contract_no: `CN-${1001 + index}`, customer_id, lift_ids, status: 'Contract Approved', version: 1 },
    ]) as [number]
    seedSets(records, CONTRACT, contract_id, { lifts: lift_ids, start: amc_start_date, prices: [36_000] })
    // The contract lists its lifts, and each lift also points back to the contract and repeats its
    // dates. Both sides have to agree.
    for (const id of lift_ids) records.update('lift', id, { contract_id, amc_start_date, amc_end_date })
  }

  // Puts the lifts with open tickets next to those of the last customer.
  const [last, [neighbour]] = [...own].at(-1) as [number, [number]]
  // Takes the place and drive type of the first lift of the last customer in the map, Pink Plaza.
  // The other fields stay in beside, from which only the price and the handover dates are copied,
  // so that id and lift_code of the ticket lifts aren't overwritten.
  const { building_id: plaza, block_id: wing, drive_type_id, ...beside } = records.need('lift', neighbour)
  // Picks up JP-101 and JP-102 from the ticket seed. This runs after the contract loop, so they
  // are live lifts of the customer but get no contract here.
  for (const { id } of records.where('lift', { status: 'Live' }).filter((lift) => !lift.customer_id)) {
    const place = { customer_id: last, building_id: plaza, block_id: wing, drive_type_id }
    records.update('lift', id, { ...place, sales_tcv: beside.sales_tcv, ...handoverOf(beside) })
    add('scope_of_work', [{ lift_id: id, policy_id: policies[0]?.id }])
  }

  // One lift waits for each of the two levels, and one has been rejected.
  const [customer_id, ids] = [...own][0]!
  // The first lift of Sunrise Towers serves as the model for the place, price and dates of the new
  // lifts.
  const { building_id, block_id, branch_id, route_no, area_id, location, sales_tcv, ...neighbours } =
    records.need('lift', ids[0])
  for (const [place, decision] of [null, 'Approved', 'Rejected'].entries()) {
    const [id] = add('lift', [
      {
        customer_id,
        building_id,
        block_id,
        branch_id,
        route_no,
        area_id,
        location,
        sales_tcv,
        ...handoverOf(neighbours),
        lift_code: `L-${901 + place}`,
        status: 'Just Created',
        reference_type: 'MOD',
        reference_type_value: String(901 + place),
        year_of_installation: '2019',
      },
    ]) as [number]
    add('scope_of_work', [{ lift_id: id, policy_id: policies[0]?.id }])
    // Decisions are pairs of user and result. L-901 gets none and waits for Vikram, L-902 has his
    // approval and waits for Asha, and L-903 was rejected by him at the first level.
    sendToApprovers(records, 'Lift', id, imran, decision ? [[vikram, decision]] : [])
  }
}

/**
 * Picks the three handover dates from a lift row, so that they can be spread into another lift
 * without its remaining fields.
 */
const handoverOf = ({
  material_delivery_date,
  cust_handover_date,
  maintenance_takeover_date,
}: Record<string, unknown>) => ({ material_delivery_date, cust_handover_date, maintenance_takeover_date })

/** Adds spare parts covered by policies, and attributes of lifts by drive type. Returns the drive types. */
function seedLiftWork(records: Records): number[] {
  const add = adder(records)
  const drives = records.all('drive_type_mstr').map(({ id }) => id)
  const spares = records.all('spare_parts_master')
  // Covers every combination of policy, drive type and lift category with the first two spare
  // parts. Three of each make 3 * 3 * 3 = 27 rounds and 54 rows. The third spare part stays
  // without cover.
  for (const { id: policy_id } of records.all('policy_type_mstr'))
    for (const drive_type_id of drives)
      for (const { id: lift_category_id } of records.all('lift_category_mstr'))
        add(
          'policy_spare',
          spares
            .slice(0, 2)
            .map(({ id: spare_id, spare_group_name: spare_group_id }) => ({
              policy_id,
              drive_type_id,
              lift_category_id,
              spare_id,
              spare_group_id,
              spare_flag: 'Exist',
            })),
        )

  // The cabin group applies to all drive types. The slice gives a list with only the second one,
  // "Hydraulic", so the oil attributes are tied to that drive type alone.
  const [cabin, machine] = add('attribute_lookup_group', [
    { name: 'cabin', description: 'Inside the car', drive_type: drives },
    { name: 'hydraulics', description: 'Where oil does the lifting', drive_type: drives.slice(1, 2) },
  ])
  // Only the id of the first type is kept, because it is the one list field and needs the choices
  // added below.
  const [finish] = add('attribute_lookup_type', [
    { name: 'Cabin finish', field_type: 'List', lookup_group_id: cabin, mandatory_flag: true },
    { name: 'Cabin height (mm)', field_type: 'Numeric', lookup_group_id: cabin },
    { name: 'Remarks on the cabin', field_type: 'Text', lookup_group_id: cabin },
    { name: 'Oil grade', field_type: 'Text', lookup_group_id: machine, mandatory_flag: true },
  ])
  const finishes = ['Steel', 'Glass', 'Wood'].map((lookup_name) => ({
    lookup_name,
    attribute_lookup_type_id: finish,
  }))
  add('attribute_lookup', finishes)
  return drives
}
