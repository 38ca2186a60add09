import { expect, it } from 'vitest'
import { openClient } from '../../../test/client'

/** Every form that adds a record: what is typed and chosen, the button, and the record that is stored. */
const added: {
  page: string
  list?: string
  table: string
  typed?: Record<string, string>
  chosen?: Record<string, string[]>
  save: string
  record: Record<string, unknown>
}[] = [
  {
    page: '/ticket_category_mstr/add',
    table: 'ticket_category_mstr',
    typed: { 'Ticket Category': ' Door ' },
    save: 'add',
    record: { tcatg: ' Door ' },
  },
  {
    page: '/pause_category_add',
    list: '/pause_category',
    table: 'pause_category',
    typed: { Name: 'Power off' },
    save: 'add',
    record: { name: 'Power off' },
  },
  {
    page: '/schedule_visit_mstr/add',
    table: 'schedule_visit_mstr',
    typed: { Visit: ' Yearly ' },
    save: 'add',
    record: { visit: 'Yearly', ids: null },
  },
  {
    page: '/ticket_subcategory_mstr/add',
    table: 'ticket_subcategory_mstr',
    typed: { 'Ticket SubCategory': 'Door noise' },
    chosen: { 'Ticket Category': ['Breakdown'] },
    save: 'Add',
    record: { tsubcatg: 'Door noise', ticket_category_id: 1 },
  },
  {
    page: '/esclation_time_mstr/add',
    table: 'esclation_time_mstr',
    typed: { 'Accept Time': '00:30', 'Site Visit Time': '02:00', 'Close Time': '08:00' },
    chosen: { 'Ticket Category': ['Repair'], Designation: ['Technician'] },
    save: 'Add',
    record: { ticket_category_id: 3, accept: '00:30', sitevisit: '02:00', close: '08:00' },
  },
  {
    page: '/esclation_per/add',
    table: 'esclation_per',
    chosen: { Branch: ['Jaipur'], Designation: ['Technician'] },
    save: 'add',
    record: { branch_id: 2, frpercent: '', topercent: '' },
  },
  {
    page: '/lift_service/add',
    table: 'service_mstr',
    typed: { Service: 'Oil change ', 'Service Code': 'OC', 'Average Time': '30' },
    chosen: { Description: ['Rope check'] },
    save: 'add',
    record: { service: 'Oil change', description_id: 2, fkcategory_id: null },
  },
  {
    page: '/area_mstr/add',
    table: 'area_mstr',
    typed: { 'Area Name': 'North ', 'Effective From': '10-05-2024', 'Effective To': '10-05-2024' },
    chosen: { Branch: ['Jaipur', 'Delhi'] },
    save: 'Save',
    record: {
      name: 'North ',
      branch_id: [2, 1],
      effective_from: '2024-05-10',
      effective_to: '2024-05-10',
    },
  },
  {
    page: '/location_mstr/add',
    table: 'location_mstr',
    typed: { Location: ' Adyar ' },
    chosen: { Area: ['South Delhi'], State: ['Tamil Nadu'] },
    save: 'add',
    record: { location: 'Adyar', area_id: 1, loccode: 'TN', branch_id: null },
  },
  {
    page: '/route_mstr/add',
    table: 'route_mstr',
    typed: { 'Route Name': 'Delhi 3 ' },
    chosen: { Location: ['Dwarka', 'Saket'] },
    save: 'Save',
    record: { routeno: 'Delhi 3 ', location_id: [3, 1], location_name: 'Dwarka,Saket', effective_from: null },
  },
  {
    page: '/team/add',
    table: 'team',
    typed: { 'Team Name': ' Spare shift ' },
    chosen: { Department: ['Production'] },
    save: 'Save',
    record: { team_name: 'Spare shift', department_id: 3 },
  },
  {
    page: '/material_mstr/add',
    table: 'material_mstr',
    typed: { 'Material Code': 'M-300', Price: '12' },
    save: 'Add',
    record: { matcode: 'M-300', price: '12', ids: null },
  },
  {
    page: '/terms_group/add',
    table: 'terms_group',
    typed: { 'Terms Group': ' Work ' },
    chosen: { 'Select Module': ['Quotation'], Terms: ['Taxes are extra'] },
    save: 'Add',
    record: {
      fms_module_list_id: 2,
      name: 'Work',
      terms_and_conditions: [{ id: 6, term: 'Taxes are extra' }],
    },
  },
]

it('stores what is typed and chosen on each add page, and goes back to its list', async () => {
  const client = await openClient('/show_list')
  for (const {
    page,
    list = page.replace('/add', ''),
    table,
    typed = {},
    chosen = {},
    save,
    record,
  } of added) {
    await client.goTo(page)
    for (const [label, options] of Object.entries(chosen)) await client.choose(label, ...options)
    for (const [label, text] of Object.entries(typed)) await client.fill(label, text)
    await client.click(save)
    await client.at(list)
    expect(client.backend.rows(table).at(-1), page).toMatchObject({ ...record, active: true, entity_id: 1 })
  }
}, 60_000)

it('changes nothing of a record that is saved as it was read', async () => {
  const client = await openClient('/show_list')
  const pages: [page: string, table?: string, list?: string][] = [
    ['/ticket_category_mstr/edit/1'],
    ['/ticket_subcategory_mstr/edit/1'],
    ['/pause_category_edit/1', 'pause_category', '/pause_category'],
    ['/schedule_visit_mstr/edit/1'],
    ['/visit_schedule_mstr/edit/1'],
    ['/esclation_time_mstr/edit/1'],
    ['/esclation_per/edit/1'],
    ['/lift_service/edit/1', 'service_mstr'],
    ['/description_mstr/edit/1'],
    ['/area_mstr/edit/1'],
    ['/location_mstr/edit/1'],
    ['/route_mstr/edit/1'],
    ['/team/edit/1'],
    ['/city_mstr/edit/1'],
    ['/menu_access_mstr/edit/1'],
    ['/material_mstr/edit/1'],
    ['/policy_type_mstr/edit/1'],
    ['/spare_group_master/edit/1'],
    ['/spare_parts_master/edit/1'],
    ['/reason_for_requirement/edit/1'],
    ['/terms_group/edit/1'],
  ]
  for (const [page, name, list = page.replace('/edit/1', '')] of pages) {
    const table = name ?? list.slice(1)
    const record = () => filled(client.backend.rows(table)[0]!)
    const before = record()
    await client.goTo(page)
    const save = () => ['Update', 'update', 'Save'].find((text) => client.offers(text))
    await expect.poll(save, { message: page }).toBeTruthy()
    await client.click(save()!)
    await client.at(list)
    expect(record(), page).toEqual(before)
  }
}, 60_000)

/** What a record says; an empty field and one that was never written say the same. */
const filled = ({ updated_at: _at, updated_by: _by, ...fields }: Record<string, unknown>) =>
  Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== null && value !== ''))
