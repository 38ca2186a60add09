/*
 * Drives the master screens through a test client against an in-memory backend, and checks three
 * things: what the user sees, which requests went out, and which rows are stored. Failures are
 * armed on the client before the action that should meet them. Most cases walk through the screens
 * of one master; the table of events calls `report` on the definitions directly.
 */
import { describe, expect, it } from 'vitest'
import { session } from '@/frame/session/session'
import { makeSheet } from '@/kit/values/sheets'
import { createBackend } from '../../../backend/backend'
import { signIn } from '../../../backend/testing'
import { openClient } from '../../../test/client'
import { category } from './category'
import { channel } from './channel'
import { department } from './department'
import { region } from './region'
import { subchannel } from './subchannel'
import type { HostEvent, MasterDefinition, StoredRecord } from '@/frame/masters/definition'

it('adds a region, changes its name, and moves it to the inactive list and back', async () => {
  const client = await openClient('/region')
  await client.click('Add region')
  // Spaces alone count as an empty name, so the required message appears.
  await client.fill('Region', '  ')
  await client.click('Add')
  await client.see('Region is required')
  // The slash and the closing space are deliberate. The lookup must carry them encoded and in
  // lower case, as `north%2Feast%20` within one path segment, while the POST keeps the name
  // exactly as typed.
  await client.fill('Region', 'North/East ')
  await client.click('Add')
  await client.at('/region')
  expect(client.sent('GET', 'tapi/validate_region/north%2Feast%20/1')).toHaveLength(1)
  expect(client.sent('POST', 'tapi/region')).toMatchObject([{ body: { region: { name: 'North/East ' } } }])

  await client.fill('Search', 'north/')
  await (await client.beside('North/East')).click('Edit')
  // The form fills in once its record has loaded, so the value is polled rather than read at once.
  await expect.poll(() => client.valueOf('Region')).toBe('North/East ')
  await client.fill('Region', 'North-East')
  await client.click('Update')
  await client.at('/region')

  await client.fill('Search', 'north-')
  await (await client.beside('North-East')).click('Inactivate')
  await (await client.beside('Do you want to inactivate')).click('Inactivate')
  await client.see('inActivated successfully')
  await client.click('Inactive')
  await (await client.beside('North-East')).click('Activate')
  await (await client.beside('Do you want to activate')).click('Activate')
  // With the region active again, the inactive list is empty; its message shows that the row has
  // left the list.
  await client.see('No inactive region yet')
  expect(client.backend.rows('region').at(-1)).toMatchObject({ name: 'North-East', active: true })
})

it('keeps null in fields that were not changed', async () => {
  const backend = createBackend()
  // `zone` and `ero` start as null. A text field shows null as empty, so sending what is on screen
  // would turn the untouched `ero` into an empty string; the PUT must still hold null.
  const { id } = backend.insert('store', { code: 'S1', name: 'Mall', zone: null, ero: null, entity_id: 1 })
  const client = await openClient(`/store/edit/${id}`, { backend })
  await expect.poll(() => client.valueOf('Name')).toBe('Mall')
  await client.fill('Zone', 'North')
  await client.click('Update')
  await client.at('/store')
  expect(client.sent('PUT', `tapi/store/${id}`)).toMatchObject([
    { body: { store: { name: 'Mall', zone: 'North', ero: null } } },
  ])
})

it('keeps the changes of someone else, and asks before it replaces them', async () => {
  const backend = createBackend()
  const { id } = backend.insert('store', { code: 'S1', name: 'Mall', zone: 'North', entity_id: 1 })
  // A function, so that each expectation reads the row as it is at that moment.
  const stored = () => backend.rows('store').find((store) => store.id === id)
  const client = await openClient(`/store/edit/${id}`, { backend })
  await expect.poll(() => client.valueOf('Name')).toBe('Mall')
  const colleague = await signIn('Administrator', 'acme', backend)
  // The colleague saves after the form has loaded. `code` changes on their side only and must
  // survive, whereas `zone` is changed on both sides: North became West there and becomes South
  // here.
  await colleague('PUT', `/tapi/store/${id}`, { store: { code: 'S2', zone: 'West' } })
  await client.fill('Zone', 'South')
  await client.click('Update')
  await client.see('Someone else has changed "Zone" in the meantime.')
  // The first Update only warns; West is still stored.
  expect(stored()).toMatchObject({ code: 'S2', zone: 'West' })
  // The second Update counts as consent: South replaces West, and the colleague's `S2` stays.
  await client.click('Update')
  await client.at('/store')
  expect(stored()).toMatchObject({ code: 'S2', zone: 'South', name: 'Mall' })
})

it('returns to the list if the address of the form ended with a slash', async () => {
  // The address differs from the route `/region/add` by a capital letter and the closing slash,
  // and saving must still lead to the list.
  const client = await openClient('/region/Add/')
  await client.fill('Region', 'Sikkim')
  await client.click('Add')
  await client.at('/region')
})

it('rejects a name that is taken; a designation cannot even be saved with its own name', async () => {
  const client = await openClient('/department_mstr/add')
  await client.fill('Department', 'SALES')
  await client.click('Add')
  await client.see('Department Already Exist')
  await client.click('OK')
  // Closing the message empties the field, and without a name the form no longer offers Add.
  expect(await client.valueOf('Department')).toBe('')
  expect(client.offers('Add')).toBe(false)

  // An unchanged department passes, because its edit form looks up changed names only.
  await client.goTo('/department_mstr/edit/1')
  await expect.poll(() => client.valueOf('Department')).not.toBe('')
  await client.click('Update')
  await client.at('/department')

  await client.goTo('/designation_mstr/edit/1')
  await expect.poll(() => client.valueOf('Designation')).not.toBe('')
  await client.click('UPDATE')
  await client.see('Designation Already Exist')
  expect(client.sent('PUT', 'tapi/designation/1')).toEqual([])
})

it('names the missing fields and sends nothing', async () => {
  const client = await openClient('/branch_mstr/add')
  await client.fill('Branch Name', 'Nagpur')
  await client.click('Add')
  await client.see('Code is required')
  await client.see('Address is required')
  // The name was filled in, but its lookup must wait until the other required fields are complete.
  expect(client.sent('GET', 'tapi/validate_branch/nagpur/1')).toEqual([])
})

it('keeps the entries if saving fails, and does not save a record that was not loaded', async () => {
  const client = await openClient('/uom')
  await client.click('Add unit')
  // The failure hits one request only: the second Add goes through without any reset, and must
  // leave exactly one row.
  client.fail('POST', 'tapi/uom')
  await client.fill('Uom', 'Crates')
  await client.click('Add')
  await client.see('Not saved')
  expect(await client.valueOf('Uom')).toBe('Crates')
  await client.click('Add')
  await client.at('/uom')
  expect(client.backend.rows('uom').filter(({ name }) => name === 'Crates')).toHaveLength(1)

  client.fail('GET', 'tapi/uom/1')
  await client.goTo('/uom/edit/1')
  await client.see('could not be loaded')
  // Without the loaded record there is nothing to compare or update, so the button stays away
  // until Try again succeeds.
  expect(client.offers('Update')).toBe(false)
  await client.click('Try again')
  await client.fill('UOM', 'Pairs')
  expect(client.offers('Update')).toBe(true)
})

it('saves a record once after a lost response, and rejects a name that cannot be looked up', async () => {
  const client = await openClient('/region/add')
  // A path segment of two dots means the parent folder in a URL, so this name would change the
  // address of the lookup instead of being looked up.
  await client.fill('Region', '..')
  await client.click('Add')
  await client.see('".." cannot be used here')

  // Here the response is lost, not the request: the server may hold Konkan although the page
  // cannot know it. The next Add, under a changed name, must end in one row called Konkan coast,
  // not in two.
  client.cutOff('POST', 'tapi/region')
  await client.fill('Region', 'Konkan')
  await client.click('Add')
  await client.see('This may not have been saved')
  client.reconnect()
  await client.fill('Region', 'Konkan coast')
  await client.click('Add')
  await client.at('/region')
  await client.see('Region Konkan coast saved')
  expect(client.reads('Not saved')).toBe(false)
  const added = client.backend.rows('region').filter(({ name }) => String(name).startsWith('Konkan'))
  expect(added).toMatchObject([{ name: 'Konkan coast' }])
})

// Each row gives the page, the address of its list, and a record that appears once the list loads.
it.each([
  ['/region', 'tapi/region', 'Andhra Pradesh'],
  ['/price_mstr', 'tapi/price_mstr_data', 'Cabin lamp 12 W'],
  ['/TicketDefinition', 'tapi/get_ticket_definition', 'Comprehensive'],
])('does not show the list at %s as empty if it could not be loaded', async (page, address, record) => {
  // Starting on another page leaves time to arm the failure before the list is first requested.
  const client = await openClient('/show_list')
  client.fail('GET', address)
  await client.goTo(page)
  await client.see('The list could not be loaded')
  await client.click('Try again')
  await client.see(record)
})

it('adds a missing channel from the form of a sub-channel', async () => {
  const client = await openClient('/Subchannel')
  await client.click('Add sub-channel')
  await client.fill('Subchannel', 'Hill towns')
  await client.click('Add Channel')
  const dialog = await client.beside('Add channel')
  await dialog.fill('Channel', 'Resellers')
  await dialog.click('Add')
  // One request came with the form; a further one shows that the channels were read again after
  // the new one was saved.
  await expect.poll(() => client.sent('GET', 'tapi/channel').length).toBeGreaterThan(1)
  await client.missAfterwards('Add channel')
  await client.see('Resellers')
  await client.click('Add')
  await client.at('/Subchannel')
  const added = client.backend.rows('channel').at(-1)!
  // No option was chosen by hand, so the id proves that the form selected the new channel itself.
  expect(client.backend.rows('sub_channels').at(-1)).toMatchObject({ channel_id: added.id })
})

describe('the events of an embedded form', () => {
  const saved = { id: 5, channel_id: 2 } as StoredRecord
  // Columns: description, master, stored record or null for a cancelled form, page that embeds the
  // form, and expected events in order. A category and a channel send two events after saving, and
  // a sub-channel without `channel_id` is reported as merely closed.
  it.each<[string, MasterDefinition, StoredRecord | null, string, HostEvent[]]>([
    ['a new region', region, saved, '/employee/add', [['savedReg', 5]]],
    ['a cancelled region', region, null, '/employee/add', [['closeregion']]],
    ['a new category', category, saved, '/employee/add', [['saveCat', 5], ['closecat']]],
    ['a new channel', channel, saved, '/employee/add', [['savedChannel', 5], ['closechannel']]],
    ['a new sub-channel', subchannel, saved, '/employee/add', [['saveSubchannel', { id: 5, ch_id: 2 }]]],
    ['a sub-channel without its channel', subchannel, { id: 5 }, '/employee/add', [['closesub']]],
    ['a new department', department, saved, '/service/add', [['DeptSaved', 5]]],
    ['a new department for a ticket', department, saved, '/ticket/add', [['closeDept']]],
  ])('for %s', (_, master, record, page, events) => {
    expect(master.add!.report!(record, page, record !== null)).toEqual(events)
  })
})

it('uploads a workbook, names the rows that were not saved, and retries only these', async () => {
  const client = await openClient('/department')
  const rows = ['Stores', 'Dispatch', 'Tooling'].map((name) => ({ name, branch: 'Delhi' }))
  // The headings take row 1 of the sheet, so Stores is row 2, Moon base row 5 and the second
  // Stores row 6. Rows 5 and 6 are held back, for an unknown branch and a repeated name, which
  // leaves three to send.
  const file = await workbook([
    ...rows,
    { name: 'Moon base', branch: 'Moon' },
    { name: 'Stores', branch: 'Pune' },
  ])

  // Only the first request fails, and it holds Stores from row 2; hence 2 of 3 are saved.
  client.fail('POST', 'tapi/department_upload')
  await client.click('Upload')
  await client.see('Upload Departments')
  await client.attach('Excel workbook', file)
  await client.see('2 of 3 saved')
  await client.see('Department uploaded successfully')
  await client.see('Branch not available Row 5: Moon base')
  await client.see('because an earlier row has the same name: Row 6: Stores')
  await client.see('1 of 3 were not saved Row 2: Stores')

  await client.click('Send these again')
  await client.see('3 of 3 saved')
  const names = client.backend.rows('department').map(({ name }) => name)
  // Stores arrives last because of the retry, so the names are sorted before comparing.
  expect(names.slice(-3).sort()).toEqual(['Dispatch', 'Stores', 'Tooling'])

  await client.attach('Excel workbook', file)
  await client.see('Department already exist')
  // The count covers the whole test, including the retry and the second upload of the same file.
  expect(client.sent('POST', 'tapi/department_upload')).toHaveLength(4)
})

it('offers only the actions that the rights allow', async () => {
  const client = await openClient('/show_list')
  // Region grants editing but not deleting, and KPI types grant no more than the list itself.
  const rights = [
    { screen_code: 'SCN_REGION', landing: true, edit_screen: true },
    { screen_code: 'SCN_KPI_TYPE', landing: true },
  ]
  session.store({ SCREEN_RIGHT_DATASET: JSON.stringify(rights) })
  await client.goTo('/region')
  await client.see('Andhra Pradesh')
  // Filtering keeps the order of the names, so the results can be compared as plain arrays.
  const offered = (add: string) => ['Edit', 'Inactivate', add, 'Upload'].filter((name) => client.offers(name))
  expect(offered('Add region')).toEqual(['Edit'])

  // Users who can see the KPI types may also edit them.
  await client.goTo('/kpi_type')
  await client.see('Financial')
  // Edit and Inactivate appear without a right of their own, because the screen entry for KPI
  // types lists both rights as `unasked`; Add and Upload still need theirs.
  expect(offered('Add KPI type')).toEqual(['Edit', 'Inactivate'])
  await client.click('Edit')
  await client.see('Edit Kpi Type')
})

/** Returns a workbook as the client writes it. */
async function workbook(rows: { name: string; branch: string }[]) {
  // The texts must match the headings in the department's `upload.columns`, and the values name
  // the properties of the rows.
  const columns = [
    { text: 'Name', value: 'name' },
    { text: 'Branch', value: 'branch' },
  ]
  return new File([await makeSheet(columns, rows)], 'departments.xlsx')
}
