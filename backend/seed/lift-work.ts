/*
 * Seeds the data that other records of a lift company refer to: areas and routes, tickets and
 * escalation, policies, reasons, terms, spare parts and prices. Branches, departments,
 * designations, ticket categories, visits and descriptions must already be stored for the current
 * entity, because their ids are read by position. Within the function, parents are inserted before
 * children, so that returned ids can serve as links.
 */
import type { Records } from '../engine/records'
import type { Row } from '../engine/store'

/** Places, spares, prices, terms and reasons of the lift company. */
export function seedLiftWork(records: Records) {
  // Returns the new ids in the order of the rows, which the destructured names below rely on.
  const add = (table: string, rows: Record<string, unknown>[]) =>
    rows.map((row) => records.insert(table, row).id)
  // Reads ids of the current entity alone. A table with too few rows gives undefined for the names
  // at the end, not an error.
  const ids = (table: string) => records.where(table, { entity_id: records.entity }).map((row: Row) => row.id)
  const year = records.now.getFullYear()
  const yearStart = `${year}-01-01`

  const [delhi, jaipur] = ids('branch')
  const [, service] = ids('department')
  const [, , serviceManager, supervisor] = ids('designation')

  // An area holds a list of branches, whereas a route below holds a single branch id.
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
  // location_name repeats the names of location_id in the same order, joined by a comma without a
  // space, so both must change together.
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

  const [breakdown, preventive, repair] = ids('ticket_category_mstr')
  // Skips the second visit schedule; quarterly is the third.
  const [monthly, , quarterly] = ids('schedule_visit_mstr')
  add('ticket_subcategory_mstr', [
    { tsubcatg: 'Door stuck', ticket_category_id: breakdown },
    { tsubcatg: 'Rope change', ticket_category_id: repair },
  ])
  add('esclation_time_mstr', [
    {
      ticket_category_id: breakdown,
      designation_id: supervisor,
      accept: '00:15',
      sitevisit: '01:00',
      close: '04:00',
    },
  ])
  // The ranges meet at 75: the supervisor covers 50 to 75, the service manager 75 to 100.
  add('esclation_per', [
    { branch_id: delhi, designation_id: supervisor, frpercent: '50', topercent: '75' },
    { branch_id: delhi, designation_id: serviceManager, frpercent: '75', topercent: '100' },
  ])
  const [oiling, ropes] = ids('description_mstr')
  add('service_mstr', [
    { service: 'Monthly service', service_code: 'MS1', description_id: oiling, average_time: '45 minutes' },
    { service: 'Rope check', service_code: 'RC1', description_id: ropes, average_time: '90 minutes' },
  ])

  const [full, labour] = add('policy_type_mstr', [
    { ptype: 'Comprehensive', alias: 'COMP' },
    { ptype: 'Labour only', alias: 'LAB' },
    { ptype: 'Warranty', alias: 'WAR' },
  ])
  // The comprehensive policy gets two visit types, labour only gets one, and warranty gets none.
  add('ticket_definition', [
    {
      policy_id: full,
      visit_type_id: preventive,
      frequency_ids: [monthly],
      mandatory_flag: true,
      amc_date_add: 10,
    },
    {
      policy_id: full,
      visit_type_id: repair,
      frequency_ids: [quarterly],
      mandatory_flag: false,
      amc_date_add: 30,
    },
    {
      policy_id: labour,
      visit_type_id: preventive,
      frequency_ids: [quarterly],
      mandatory_flag: true,
      amc_date_add: 0,
    },
  ])
  // Keys are stored unchanged as reason_type, and seedContracts looks up Cancellation and Demerger
  // by these spellings. Texts are split at comma and space, so a reason can't contain that pair
  // itself.
  const reasons = {
    Cancellation: 'Customer moved out, Price too high, Lift replaced',
    Demerger: 'Owner changed, Separate billing',
    'Pause-Yet_to_Repair': 'Spare ordered, Quotation sent',
    'Pause-Shutdown': 'Building closed, Power off',
  }
  for (const [reason_type, texts] of Object.entries(reasons)) {
    add(
      'reason',
      texts.split(', ').map((reason) => ({ reason, reason_type })),
    )
  }
  // The place in this list gives the module id: Contract is 1 and Quotation is 2.
  for (const [place, module] of ['Contract', 'Quotation'].entries()) {
    const texts = [`Payment within 30 days`, `Work on weekdays from 9 to 18`, `Taxes are extra`]
    const termIds = add(
      'terms_and_conditions',
      texts.map((term) => ({ term, module })),
    )
    // termIds follows the order of texts, so the same index pairs an id with its words. The first
    // two terms go to General and the third to Taxes.
    const grouped = termIds.map((id, index) => ({ id, term: texts[index] }))
    add('terms_group', [
      { fms_module_list_id: place + 1, name: 'General', terms_and_conditions: grouped.slice(0, 2) },
      { fms_module_list_id: place + 1, name: 'Taxes', terms_and_conditions: grouped.slice(2) },
    ])
  }

  const [doors, cabin] = add('spare_group_master', [
    { group_name: 'Doors', code: 'DR', description: 'Landing and car doors' },
    { group_name: 'Cabin', code: 'CB', description: 'Inside the car' },
  ])
  // spare_group_name takes the group's id despite its name. seedItems finds these sections by
  // spare_parts_name, so a renamed section leaves its category without links.
  const [rollers, , lamps] = add('spare_parts_master', [
    { spare_parts_name: 'Door rollers', spare_group_name: doors, code: 'DR1' },
    { spare_parts_name: 'Door sensors', spare_group_name: doors, code: 'DR2' },
    { spare_parts_name: 'Cabin lamps', spare_group_name: cabin, code: 'CB1' },
  ])
  add('material_mstr', [
    {
      matcode: 'M-100',
      policy: 'Comprehensive',
      drive: 'Traction',
      category: 'Doors',
      uom: 'NOS',
      price: '450',
    },
    {
      matcode: 'M-200',
      policy: 'Labour only',
      drive: 'Hydraulic',
      category: 'Cabin',
      uom: 'NOS',
      price: '300',
    },
  ])
  add('reason_for_requirement', [
    { reason: 'Worn out', scope_bill: 0 },
    { reason: 'Damaged by the customer', scope_bill: 1 },
  ])
  const [roller, lamp] = add('item', [
    {
      name: 'Door roller 40 mm',
      item_code: 'DR1-40',
      spare_group_master_id: doors,
      spare_parts_master_id: rollers,
    },
    {
      name: 'Cabin lamp 12 W',
      item_code: 'CB1-12',
      spare_group_master_id: cabin,
      spare_parts_master_id: lamps,
    },
  ])
  // The roller has two prices that don't overlap: last year's ends on 31 December, and the current
  // one starts the next day and has no end date.
  add('price_mstr', [
    {
      item_mstr_id: roller,
      branch_id: delhi,
      purchase_price: 280,
      selling_price: 420,
      discount_rate: 20,
      discount_per: 5,
      effective_from: `${year - 1}-01-01`,
      effective_to: `${year - 1}-12-31`,
    },
    {
      item_mstr_id: roller,
      branch_id: delhi,
      purchase_price: 300,
      selling_price: 450,
      discount_rate: 0,
      discount_per: 0,
      effective_from: yearStart,
    },
    {
      item_mstr_id: lamp,
      branch_id: jaipur,
      purchase_price: 150,
      selling_price: 240,
      discount_rate: 12,
      discount_per: 5,
      effective_from: yearStart,
    },
  ])
}
