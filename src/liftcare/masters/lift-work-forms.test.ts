/*
 * Puts the add and edit forms of the ticket, place, term and material masters through their path
 * to a test back end. The first two tests do without the page: they build form values, ask the
 * form's own question about the name, send the record through the master's client and compare the
 * stored row. The third works on a page, as it is about typing and messages. Each test opens a
 * client of its own first and looks at the rows of its back end.
 */
import { expect, it } from 'vitest'
import type { MasterDefinition, FormDefinition, StoredRecord } from '@/frame/masters/definition'
import { blankValues, keptValues, storedValues } from '@/frame/masters/form-values'
import { given } from '@/frame/masters/given'
import { recordReader } from '@/frame/masters/read-record'
import { openClient } from '../../../test/client'
import { materialMasters } from './materials/material-masters'
import { placeMasters } from '@/masters/places/place-masters'
import { termMasters } from './terms/term-masters'
import { ticketMasters } from './tickets/ticket-masters'

/**
 * The groups are merged by key, so of two masters with the same key only the last would be tested.
 */
const masters = Object.values({ ...ticketMasters, ...placeMasters, ...termMasters, ...materialMasters })

/** What is entered in the add form of each table, and the record that is saved. */
const added: [table: string, entered: Record<string, string | string[]>, record: object][] = [
  ['ticket_category_mstr', { tcatg: ' Door ' }, { tcatg: ' Door ' }],
  ['pause_category', { name: 'Power off' }, { name: 'Power off' }],
  ['schedule_visit_mstr', { visit: ' Yearly ' }, { visit: 'Yearly', ids: null }],
  [
    'ticket_subcategory_mstr',
    { tsubcatg: 'Door noise', ticket_category_id: 'Breakdown' },
    { tsubcatg: 'Door noise', ticket_category_id: 1 },
  ],
  [
    'esclation_time_mstr',
    { ticket_category_id: 'Repair', designation_id: 'Technician', accept: '00:30' },
    { ticket_category_id: 3, accept: '00:30', close: null },
  ],
  [
    'esclation_per',
    { branch_id: 'Jaipur', designation_id: 'Technician' },
    { branch_id: 2, frpercent: '', topercent: '' },
  ],
  [
    'service_mstr',
    { service: 'Oil change ', service_code: 'OC', average_time: '30', description_id: 'Rope check' },
    { service: 'Oil change', description_id: 2, fkcategory_id: null },
  ],
  [
    'area_mstr',
    { name: 'North ', branch_id: ['Jaipur', 'Delhi'], effective_from: '2024-05-10' },
    { name: 'North ', branch_id: [2, 1], effective_from: '2024-05-10', effective_to: null },
  ],
  [
    'location_mstr',
    { location: ' Adyar ', area_id: 'South Delhi', loccode: 'Tamil Nadu' },
    { location: 'Adyar', area_id: 1, loccode: 'TN', branch_id: null },
  ],
  [
    'route_mstr',
    { routeno: 'Delhi 3 ', location_id: ['Dwarka', 'Saket'] },
    { routeno: 'Delhi 3 ', location_id: [3, 1], location_name: 'Dwarka,Saket', effective_from: null },
  ],
  [
    'team',
    { team_name: ' Spare shift ', department_id: 'Production' },
    { team_name: 'Spare shift', department_id: 3 },
  ],
  ['material_mstr', { matcode: 'M-300', price: '12' }, { matcode: 'M-300', price: '12', ids: null }],
  [
    'spare_parts_master',
    { spare_parts_name: ' Door  belts ', code: 'DR3', spare_group_name: 'Doors' },
    { spare_parts_name: 'Door belts', spare_group_name: 1, description: null },
  ],
  [
    'reason_for_requirement',
    { reason: 'Worn out', scope_bill: 'Yes' },
    { reason: 'Worn out', scope_bill: 1 },
  ],
  [
    'terms_group',
    { fms_module_list_id: 'Quotation', name: ' Work ', term_ids: ['Taxes are extra'] },
    { fms_module_list_id: 2, name: 'Work', terms_and_conditions: [{ id: 6, term: 'Taxes are extra' }] },
  ],
]

/**
 * Goes through the master's own client, since not all masters use the same one. The first `data`
 * is the body of the response, the second the payload in it.
 */
const read = async ({ client }: MasterDefinition, address: string) => (await client.get(address)).data.data
const bodyOf = ({ wrapper, table }: MasterDefinition, record: object) => ({ [wrapper ?? table]: record })

it('saves what is entered in each add form, as long as the name is free', async () => {
  const client = await openClient('/show_list')
  const { backend } = client
  for (const [table, texts, record] of added) {
    const master = masters.find((one) => one.table === table)!
    const add = master.add!
    const { values, known } = await entered(master, add, texts)
    const question = add.check?.(values, known)
    // Nobody may have the name yet. After saving, the same question must find just the new row, so
    // it has to look for the name as it is stored: ' Door  belts ' is typed, 'Door belts' is saved
    // and found.
    if (question) expect(await read(master, question), table).toEqual([])
    await master.client.post(add.address ?? table, bodyOf(master, add.record(values, known)))
    // Compares only the members that are given, so the records above may be partial. The row must
    // have its `entity_id` even where a form sends the value as `entity`.
    expect(backend.rows(table).at(-1), table).toMatchObject({ ...record, active: true, entity_id: 1 })
    if (question) expect(await read(master, question), table).toHaveLength(1)
  }
  // The row does not show which values came from the form, so two bodies are looked at as they
  // were sent.
  const sent = (table: string) => client.sent('POST', `tapi/${table}`)[0]!.body
  expect(sent('material_mstr')).toMatchObject({ material_mstr: { entity_id: 1 } })
  expect(sent('reason_for_requirement')).toMatchObject({ reason_for_requirement: { active: true } })
})

/** Returns the values of a filled-in form. Options are loaded in the same way as in the form. */
async function entered(
  master: MasterDefinition,
  { fields }: FormDefinition,
  texts: Record<string, string | string[]>,
) {
  const typed = blankValues(fields)
  const known = given()
  // The order of the fields matters: the options of one may depend on earlier choices, so `from`
  // gets the values typed so far.
  for (const field of fields) {
    const text = texts[field.key]
    if (text === undefined) continue
    typed[field.key] = text
    if (field.kind !== 'pick' && field.kind !== 'picks') continue
    // Unless the field says otherwise, an entry is found by its `name` and gives its `id`. The
    // location code does say so: 'Tamil Nadu' is kept as 'TN'.
    const { from, shows = 'name', keeps = 'id' } = field.options
    const entries = typeof from === 'function' ? await read(master, from(known, typed)) : from
    // A record may need more of a choice than its id: for a route, [3, 1] also has to become
    // 'Dwarka,Saket'.
    known.entries[field.key] = entries
    // One text is treated as a list of one: 'Jaipur' gives [2], and 2 is taken out of it below.
    // For `picks` the list stays, in the order of choosing.
    const ids = [text].flat().map((text) => {
      const entry = entries.find((entry: Record<string, unknown>) => entry[shows] === text)
      expect(entry, `${text} in ${field.label}`).toBeDefined()
      return entry[keeps]
    })
    typed[field.key] = field.kind === 'picks' ? ids : ids[0]
  }
  return { values: keptValues(fields, typed), known }
}

it('changes nothing if a record is saved as it was loaded', async () => {
  const { backend } = await openClient('/show_list')
  for (const master of masters) {
    const { table } = master
    const edit = master.edit!
    // A function, because the row has to be read anew after saving.
    const record = () => filled(backend.rows(table)[0]!)
    const before = record()
    const id = String(before.id)
    const loaded = await recordReader(master, id).open()
    const known = given({ id, loaded })
    // Later members win, so what the form works out in `edit.values` replaces the plain stored
    // values.
    const values = keptValues(edit.fields, { ...storedValues(edit.fields, loaded), ...edit.values?.(loaded) })
    const question = edit.check?.(values, known)
    if (question) {
      // An unchanged name is in the table already, so the row of the record itself does not count.
      const others = (await read(master, question)).filter((row: StoredRecord) => String(row.id) !== id)
      expect(others, table).toEqual([])
    }
    await master.client.put(`${table}/${id}`, bodyOf(master, edit.record(values, known)))
    // Null, empty and missing count as equal here, and the time and user of the update may differ.
    expect(record(), table).toEqual(before)
  }
})

/** Leaves out empty fields, because a missing field means the same. */
const filled = ({ updated_at: _at, updated_by: _by, ...fields }: Record<string, unknown>) =>
  Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== null && value !== ''))

it('accepts typed times, and keeps the other values of the record', async () => {
  const client = await openClient('/esclation_time_mstr/edit/1')
  // Waits for the stored values, since they could otherwise arrive after the typing and replace
  // it.
  await expect.poll(() => client.valueOf('Ticket Category')).toBe('Breakdown')
  await expect.poll(() => client.valueOf('Accept Time')).toBe('00:15')
  await client.fill('Accept Time', '25')
  await client.click('Update')
  await client.see('Please enter valid time')
  // '25' was turned down as a time, whereas '830' becomes '08:30' as soon as it is entered.
  await client.fill('Accept Time', '830')
  expect(await client.valueOf('Accept Time')).toBe('08:30')
  await client.click('Update')
  await client.at('/esclation_time_mstr')
  expect(client.backend.rows('esclation_time_mstr')[0]).toMatchObject({
    ticket_category_id: 1,
    accept: '08:30',
    sitevisit: '01:00',
  })
})
