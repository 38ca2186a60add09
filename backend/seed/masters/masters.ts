/*
 * Fills the master tables that other seeds refer to, from designations and branches to holidays.
 * Plain name lists go in first, because later rows point to them by literal id, while rows added
 * here with `add` are referred to through the ids it returns. Both kinds of reference rest on the
 * order of the rows, so new entries belong at the end of a list. Rows for the second entity carry
 * its id explicitly.
 */
import { toDay, addDays } from '../../engine/dates'
import type { Records } from '../../engine/records'
import { adder, addNames } from '../rows'

/**
 * Names by table, separated by commas. The position of a name matters: the literal ids further
 * down take it that a table counts from 1 in this order. In `designation`, Service Manager is 3,
 * Supervisor 4 and Technician 5; in `functions`, Operations is 1 and Sales 2.
 */
const NAMES: Record<string, string> = {
  region:
    'Andhra Pradesh, Delhi, Goa, Gujarat, Haryana, Karnataka, Kerala, Maharashtra, Punjab, Rajasthan, ' +
    'Tamil Nadu, Telangana, West Bengal',
  designation:
    'Managing Director, Plant Manager, Service Manager, Supervisor, Technician, Accountant, HR Executive',
  division: 'Gold, Diamond, Platinum',
  channel: 'Retail, Dealer, Online',
  kpi_type: 'Financial, Customer, Process, Learning',
  jewellery: 'Ring, Necklace, Bangle',
  segment: 'Residential, Commercial, Hospital',
  functions: 'Operations, Sales, Finance',
  competencies: 'Teamwork, Customer focus, Planning',
}

/** Adds the organisation's master data. The second entity has a few rows of its own. */
export function seedMasters(records: Records, [north, south]: number[]) {
  const add = adder(records)

  addNames(records, NAMES)
  // Added apart from the list because it needs the `sales` flag. Coming after seven names, it gets
  // the id 8 that `role_assignments` uses, so a designation added to the list would shift it.
  add('designation', [{ name: 'Sales Executive', sales: true }])
  // The ids come back in the order of the rows, and the first two are picked by position. Other
  // branches must stay below these two, since departments, holidays and the weekly day off refer
  // to them.
  const [delhi, jaipur] = add('branch', [
    {
      name: 'Delhi',
      location: 'Okhla Industrial Area',
      code: 'DEL',
      contact_no: '01140001001',
      email: 'delhi@acme.co',
      latitude: '28.6139',
      longitude: '77.2090',
    },
    {
      name: 'Jaipur',
      location: 'Sitapura',
      code: 'JAI',
      contact_no: '01412770012',
      email: 'jaipur@acme.co',
      latitude: '28.6139',
      longitude: '77.2090',
    },
    {
      name: 'Lucknow',
      location: 'Gomti Nagar',
      code: 'LKO',
      contact_no: '05224010013',
      email: 'lucknow@acme.co',
    },
    {
      name: 'Chennai',
      location: 'Guindy',
      code: 'CHE',
      contact_no: '04442010014',
      email: 'chennai@acme.co',
      entity_id: south,
    },
    {
      name: 'Kochi',
      location: 'Kakkanad',
      code: 'COK',
      contact_no: '04842970015',
      email: 'kochi@acme.co',
      entity_id: south,
    },
  ])
  // Referred to by index below: 1 is Service, 2 Production, 3 Sales and 4 Accounts. Service and
  // Sales occur once more for the second entity, whose employees are matched to a department by
  // name and entity together.
  const departments = add('department', [
    { name: 'Management', branch_id: delhi },
    { name: 'Service', branch_id: delhi },
    { name: 'Production', branch_id: jaipur },
    { name: 'Sales', branch_id: delhi, sales: true },
    { name: 'Accounts', branch_id: delhi },
    { name: 'Human Resources', branch_id: delhi },
    { name: 'Service', entity_id: south },
    { name: 'Sales', sales: true, entity_id: south },
  ])
  add('subdepartment', [
    { name: 'Field service', department_id: departments[1] },
    { name: 'Call centre', department_id: departments[1] },
    { name: 'Cabins and doors', department_id: departments[2] },
    { name: 'Receivables', department_id: departments[4] },
  ])
  // The literal ids follow the `division` list: 1 is Gold and 2 Diamond. Platinum has no
  // subdivision.
  const subdivisions = add('subdivision', [
    { name: 'Gold rings', division_id: 1 },
    { name: 'Gold chains', division_id: 1 },
    { name: 'Solitaires', division_id: 2 },
  ])
  add('category', [
    { name: 'Daily wear', subdivision_id: subdivisions[0] },
    { name: 'Wedding', subdivision_id: subdivisions[1] },
    { name: 'Gifting', subdivision_id: subdivisions[2] },
  ])
  // One for each name in the `channel` list: Retail is 1, Dealer 2 and Online 3.
  add('sub_channels', [
    { name: 'Own store', channel_id: 1 },
    { name: 'Franchise', channel_id: 2 },
    { name: 'Marketplace', channel_id: 3 },
  ])
  // These have no entity, unlike the rows that name one. Target types refer to them by index.
  const units = add('uom', [
    { name: 'Number', code: 'NOS', description: 'Pieces', entity_id: null },
    { name: 'Percentage', code: 'PCT', description: 'Share of a whole', entity_id: null },
    { name: 'Rupees', code: 'INR', description: 'Amount of money', entity_id: null },
    { name: 'Metre', code: 'MTR', description: 'Length', entity_id: null },
  ])
  // `uom_id` is a list, since a target type can allow several units: the first one takes numbers
  // and rupees, the last one only percentages.
  add('target_type', [
    { name: 'Higher is better', uom_id: [units[0], units[2]] },
    { name: 'Lower is better', uom_id: [units[0]] },
    { name: 'Share', uom_id: [units[1]] },
  ])
  add('store', [
    {
      code: 'ST01',
      name: 'Connaught Place',
      open: 'Yes',
      zone: 'North',
      cityclass: 'A',
      sqftareacarpet: '1200',
      country: 'India',
      state: 'Delhi',
      city: 'New Delhi',
    },
    {
      code: 'ST02',
      name: 'MI Road',
      open: 'Yes',
      zone: 'North',
      cityclass: 'B',
      sqftareacarpet: '900',
      country: 'India',
      state: 'Rajasthan',
      city: 'Jaipur',
    },
    {
      code: 'ST03',
      name: 'Hazratganj',
      open: 'No',
      zone: 'North',
      cityclass: 'B',
      sqftareacarpet: '750',
      country: 'India',
      state: 'Uttar Pradesh',
      city: 'Lucknow',
    },
  ])
  add('skillsgroup', [
    { name: 'Technical', type_of_process: 'Skills' },
    { name: 'Safety', type_of_process: 'Skills' },
    { name: 'Communication', type_of_process: 'Skills' },
  ])
  // `skills_group` holds a name and not an id. For skills it must match a row of `skillsgroup`,
  // for competencies a name in the `competencies` list, as Teamwork does. A renamed group has to
  // be changed in both places.
  add('skills', [
    {
      type_of_process: 'Skills',
      designation_id: 5,
      department_id: departments[1],
      skills_group: 'Technical',
      skills_name: 'Controller wiring',
    },
    {
      type_of_process: 'Skills',
      designation_id: 5,
      department_id: departments[1],
      skills_group: 'Safety',
      skills_name: 'Work in the shaft',
    },
    {
      type_of_process: 'Competencies',
      designation_id: 4,
      department_id: departments[1],
      skills_group: 'Teamwork',
      skills_name: 'Leads a crew',
    },
  ])
  // Designation and function are literal ids again: 5 with function 1 is a Technician in
  // Operations, 8 with function 2 a Sales Executive in Sales.
  add('role_assignments', [
    { designation_id: 5, department_id: departments[1], function_id: 1, role_name: 'Repairs lifts on call' },
    {
      designation_id: 4,
      department_id: departments[1],
      function_id: 1,
      role_name: 'Plans the weekly visits',
    },
    { designation_id: 8, department_id: departments[3], function_id: 2, role_name: 'Renews contracts' },
    {
      designation_id: 3,
      department_id: departments[1],
      function_id: 1,
      role_name: 'Answers for all service rounds',
    },
  ])

  // Counts from the clock of the records, so the holidays lie ahead whenever the data is seeded.
  const inDays = (days: number) => toDay(addDays(records.now, days))
  for (const [name, days] of [
    ['Founders Day', 12],
    ['Plant maintenance', 33],
    ['Harvest festival', 61],
  ] as const) {
    // Each holiday lasts one day, as both dates are the same, and is kept by the two branches of
    // the first entity that were picked out above.
    records.insert('holiday', {
      name,
      from_date: inDays(days),
      to_date: inDays(days),
      branch: [delhi, jaipur],
      entity_id: north,
    })
  }
  records.insert('weekoff', {
    branch_id: [delhi, jaipur],
    day_of_the_week: 1,
    day_shift: 'FullDay',
    entity_id: north,
  })
}
