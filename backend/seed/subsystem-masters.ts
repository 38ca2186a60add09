/*
 * Fills the small master tables that other records point to, from constants at the top and from
 * rows written in place. Plain lists go in first, then the tables that refer to them, so the order
 * of the calls matters: tax agencies before tax rates, and item categories and rates before the
 * codes that use both. Some references use ids returned by add, while others are written as
 * numbers and hold only if the rows of the target table are numbered from 1 in the order given
 * here.
 */
import { toDay } from '../engine/dates'
import type { Records } from '../engine/records'

/** Lists that hold nothing but a name. */
const NAMES: Record<string, string> = {
  occasions: 'Wedding, Anniversary, Festival',
  visittype: 'Sales, Service, Collection',
  objectives: 'Grow revenue, Keep customers, Work safely',
  strategys: 'New markets, Better service, Lower cost',
  tax_agency: 'Central, State, Union territory',
}

/** Lists of a name and a description. */
const DESCRIBED: Record<string, Record<string, string>> = {
  campaigns: {
    'Monsoon check': 'Free check of every lift',
    'New year': 'Calendars',
    'Trade fair': 'Stand 14',
  },
  leadsources: {
    Website: 'Form on the home page',
    Referral: 'Named by a customer',
    Exhibition: 'Met at a stand',
  },
  item_type: { Single: 'One part', Package: 'Several parts', Consumable: 'Used up at work' },
  item_classification: {
    'Fast moving': 'Every week',
    'Slow moving': 'Every quarter',
    Critical: 'Always in stock',
  },
}

/**
 * The order is that of the calendar, and the rows are inserted in it. The short name is cut from
 * the first three letters, so September becomes Sep.
 */
const MONTHS = 'January February March April May June July August September October November December'.split(
  ' ',
)

/** The masters of help desk, engagement, performance, planning and items. */
export function seedSubsystemMasters(records: Records) {
  // The ids come back in the order of the rows, which is why the calls below can pick them by
  // position. Putting a new row in front of the others would shift what those names stand for.
  const add = (table: string, rows: Record<string, unknown>[]) =>
    rows.map((row) => records.insert(table, row).id)

  for (const [table, names] of Object.entries(NAMES)) {
    add(
      table,
      names.split(', ').map((name) => ({ name })),
    )
  }
  // The code comes from the position and starts again for each table: Website is 01, Referral 02,
  // Exhibition 03. The zero is a fixed prefix and not padding, so a tenth entry would get 010.
  for (const [table, rows] of Object.entries(DESCRIBED)) {
    add(
      table,
      Object.entries(rows).map(([name, description], index) => ({
        name,
        description,
        code: `0${index + 1}`,
      })),
    )
  }

  // The defaults of 0 are there for the type checker, which may not assume that an array has these
  // elements. The department ids are plain numbers and depend on how the departments were
  // numbered.
  const [computers = 0, rooms = 0] = add('service_category', [
    { name: 'Computers', description: 'Hardware and programs', department_id: 5 },
    { name: 'Rooms', description: 'Light, power and cleaning', department_id: 3 },
    { name: 'People', description: 'Leave and letters', department_id: 6 },
  ])
  // Spread into each service below, so all three have the same terms: a response in 4 hours and a
  // resolution in 2 days.
  const service = {
    sl_response: 4,
    sl_response_timespan: 'Hours',
    sl_resolution: 2,
    sl_resolution_timespan: 'Day',
  }
  add('service', [
    {
      name: 'Laptop repair',
      service_category_id: computers,
      department_ids: [5],
      person_incharge: [3],
      ...service,
    },
    {
      name: 'New account',
      service_category_id: computers,
      department_ids: [5],
      person_incharge: [3],
      ...service,
    },
    {
      name: 'Broken light',
      service_category_id: rooms,
      department_ids: [3],
      person_incharge: [6],
      ...service,
    },
  ])
  // The visit types are numbered in the order of NAMES, so Offer belongs to Sales (1), Inspection
  // to Service (2) and Payment to Collection (3). Reordering that string would silently change
  // these pairs.
  add('purposeofmeeting', [
    { name: 'Offer', visittype_id: 1 },
    { name: 'Inspection', visittype_id: 2 },
    { name: 'Payment', visittype_id: 3 },
  ])
  add('customer', [
    {
      name: 'Sunrise Towers',
      email: 'office@sunrise.co',
      mobile: '9810012001',
      type: 'Customer',
      city: 'New Delhi',
    },
    {
      name: 'Lake View Hospital',
      email: 'admin@lakeview.co',
      mobile: '9810012002',
      type: 'Customer',
      city: 'Jaipur',
    },
    {
      name: 'Satpura Steel',
      email: 'sales@satpura.co',
      mobile: '9810012003',
      type: 'Vendor',
      city: 'Nagpur',
    },
  ])

  // Neighbouring bands share an edge: a rating of 2 ends the second and begins the third.
  add('performance_rating', [
    { description: 'Below expectation', rating: '0-1' },
    { description: 'Needs improvement', rating: '1-2' },
    { description: 'Meets expectation', rating: '2-3', changeflag: 'Y' },
    { description: 'Exceeds expectation', rating: '3-4' },
    { description: 'Outstanding', rating: '4-5' },
  ])
  // The entity is set to null explicitly, so the months are not tied to one entity of the tenant.
  add(
    'months',
    MONTHS.map((name) => ({ name, shortname: name.slice(0, 3), entity_id: null })),
  )
  const now = records.now
  // Months count from 0, so the test is true from January to March, which still belong to the
  // financial year begun the previous April. In February 2024 the year is 2023, and the period
  // runs from 2023-04-01 to 2024-03-31; from April 2024 on, it starts on 2024-04-01.
  const year = now.getMonth() < 3 ? now.getFullYear() - 1 : now.getFullYear()
  add('appraisal_config', [
    {
      begin_date: toDay(new Date(year, 3, 1)),
      begin_month: 'Apr',
      end_date: toDay(new Date(year + 1, 2, 31)),
      end_month: 'Mar',
    },
  ])
  add('yeartype', [{ yeartype: 'Financial', months: 'Apr' }])

  const [electrical] = add('item_category', [
    { name: 'Electrical', code: 'EL', description: 'Wires, relays and boards', spare_group_master_id: 1 },
    { name: 'Mechanical', code: 'ME', description: 'Ropes, gears and guides', spare_group_master_id: 2 },
    { name: 'Cabin', code: 'CA', description: 'Panels and doors', spare_group_master_id: 2 },
  ])
  // Only the first id is kept, so the 18% rate has to stay at the top: the codes below use it for
  // buying and selling.
  const [full] = add('tax_rate', [
    {
      tax_name: 'GST 18%',
      tax_agency_id: 1,
      sales_flag: true,
      sales_rate: 18,
      purchase_flag: true,
      purchase_rate: 18,
    },
    {
      tax_name: 'GST 12%',
      tax_agency_id: 1,
      sales_flag: true,
      sales_rate: 12,
      purchase_flag: true,
      purchase_rate: 12,
    },
    {
      tax_name: 'Exempt',
      tax_agency_id: 2,
      sales_flag: true,
      sales_rate: 0,
      purchase_flag: true,
      purchase_rate: 0,
    },
  ])
  // The first code takes its category from the returned id; the other two rely on Mechanical being
  // 2 and Cabin being 3.
  const [code] = add('hs_code', [
    {
      name: '853650',
      description: 'Switches',
      item_category_id: electrical,
      purchase_tax_id: full,
      selling_tax_id: full,
    },
    {
      name: '731210',
      description: 'Ropes of steel',
      item_category_id: 2,
      purchase_tax_id: full,
      selling_tax_id: full,
    },
    {
      name: '843131',
      description: 'Parts of lifts',
      item_category_id: 3,
      purchase_tax_id: full,
      selling_tax_id: full,
    },
  ])
  add('hsn_tax', [{ hs_code_id: code, tax_id: full, is_included_in_po: true, to_be_added_in_cogs: false }])
  add('shelf_life', [{ item_category_id: electrical, no_of_life_days: 730 }])
  add('ware_house', [
    { name: 'Okhla', typ_of_warehouse: 'SiteMaster' },
    { name: 'Sitapura', typ_of_warehouse: 'SiteMaster' },
    { name: 'Guindy', typ_of_warehouse: 'SiteMaster' },
  ])

  // Only the id of Size is kept. The rows for expiry and shelf life below reach Storage by the
  // number 2, so a group added between the two would take them over.
  const [size] = add('attribute_lookup_group', [
    { name: 'Size', description: 'How large it is', drive_type: [] },
    { name: 'Storage', description: 'How long it keeps', drive_type: [] },
  ])
  add('attribute_lookup_type', [
    { name: 'Should Expiry be Tracked', field_type: 'Yes/No', lookup_group_id: 2 },
    { name: 'Shelf Life (in Days)', description: 'Shelf Life', field_type: 'Integer', lookup_group_id: 2 },
    ...['Length', 'Breadth', 'Height', 'Sqft'].map((name) => ({
      name,
      field_type: 'Numeric',
      lookup_group_id: size,
    })),
  ])
}
