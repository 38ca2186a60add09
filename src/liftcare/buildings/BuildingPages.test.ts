/*
 * Plays through the building and contact pages against a simulated backend. Each test opens its
 * own client, works with visible labels, and then compares the page with two other sources: the
 * rows in the backend and the requests that were sent. Several tests change the backend or its
 * responses before opening a page, to stand for lost connections, other users and incomplete data.
 * The rows tell what was stored, while the requests also show what was deliberately left out.
 */
import { expect, test } from 'vitest'
import { $api } from '@/frame/requests/http'
import { createBackend } from '../../../backend/backend'
import { openClient } from '../../../test/client'
import { eachRow, withChangedResponse } from '../../../test/changed-response'

type Client = Awaited<ReturnType<typeof openClient>>
type Written = { building: Record<string, unknown> }

/**
 * Reads the backend directly, so an assertion on these rows does not depend on what the page
 * displays.
 */
const buildingsNamed = ({ backend }: Client, name: string) =>
  backend.rows('building').filter(({ buildingname }) => buildingname === name)
const blocksOf = ({ backend }: Client, id: unknown) =>
  backend.rows('building_blocks').filter(({ building_id }) => building_id === id)

/**
 * Row buttons carry the name of their building, for example "Edit Building Tower One", so `action`
 * and `name` together form the label.
 */
async function openBuilding(client: Client, name: string, action = 'Edit Building') {
  const row = await client.beside(name)
  await row.click(`${action} ${name}`)
}

test('adds a building with blocks only once, with the address of its customer, and a contact', async () => {
  const client = await openClient('/building/add')
  await client.choose('Customer', 'C-1001-Sunrise Towers')
  await client.see('Tower One')
  // The address arrives some time after the customer is chosen, so the value has to be polled.
  await expect.poll(() => client.valueOf('Street/Sector')).toBe('Ring Road')
  await client.fill('Building Name', 'Annex')
  await client.choose('Type of Building', 'Commercial')
  await client.fill('No of Blocks', '1')
  // One block was requested but not described, so the form must be refused before any request goes
  // out.
  await client.click('Add')
  await client.see('Required Field')
  expect(client.sent('POST', 'tapi/building')).toEqual([])

  await client.fill('Block/Wing Name', 'A')
  await client.fill('No of Floors', '4')
  await client.fill('No of Lifts', '0')
  // The backend still stores this building, but its response gets lost. The page cannot know
  // whether the attempt succeeded.
  client.cutOff('POST', 'tapi/building')
  await client.click('Add')
  await client.see('This may not have been saved')
  client.reconnect()
  // Renaming the building before the second attempt shows that the retry updates the stored
  // building instead of merely recognising an identical one.
  await client.fill('Building Name', 'Annexe')
  await client.click('Add')
  await (await client.beside('Annexe')).see('Commercial')
  // "Annexe" exists although there was a single POST, so the new name reached the building that
  // the first attempt had created.
  expect(client.sent('POST', 'tapi/building')).toHaveLength(1)
  const [annexe] = buildingsNamed(client, 'Annexe')
  expect(blocksOf(client, annexe!.id)).toMatchObject([{ block_wing: 'A' }])
  // After a successful save the form is empty again and ready for the next building.
  expect(await client.valueOf('Street/Sector')).toBe('')

  // This building is never added. It stays behind as unsaved input, which matters for the notice
  // here and for leaving the page at the end.
  await client.fill('Building Name', 'Gate House')
  await client.click('Next')
  await client.see('The building that you have filled in is not saved yet.')
  await client.fill('Name', 'Ravi')
  await client.choose('Designation', 'Owner')
  await client.fill('Contact Number', '98')
  await client.click('Add')
  await client.see('Select atleast one Building')
  await client.choose('Select Buildings', 'B-1001-Tower One')
  // An end without a beginning is refused, so "Period From" has to follow before the contact can
  // be sent.
  await client.fill('Period To', '01-02-2026')
  await client.click('Add')
  await client.see('Please enter valid date')
  await client.fill('Period From', '01-01-2026')
  client.cutOff('POST', 'tapi/customercontact')
  await client.click('Add')
  await client.see('This may not have been saved')
  client.reconnect()
  // The selection grows between the lost attempt and the retry, so the retry has to cover more
  // buildings than the first request did.
  await client.choose('Select Buildings', 'Select All')
  await client.click('Add')
  await expect
    .poll(() => client.backend.rows('customercontact').filter(({ name }) => name === 'Ravi'))
    .toHaveLength(5)
  // The first request shows how the fields are written: the day 01-01-2026 becomes a time stamp at
  // midnight.
  const contact = client.sent('POST', 'tapi/customercontact')[0]!.body
  expect(contact).toMatchObject({ customercontact: { periodfrom: '2026-01-01 00:00:00' } })
  // Nobody answered the question about the primary contact, so the field is left out instead of
  // being sent as false.
  expect(contact).not.toHaveProperty('customercontact.primary_contact')

  // "Gate House" is still unsaved, so going back needs the confirmation with "Leave".
  await client.click('Back')
  await client.click('Leave')
  await client.see('Changes made successfully')
  await client.at('/building')
})

test('shows new blocks on Enter, without saving the building', async () => {
  const client = await openClient('/building/add')
  await client.choose('Customer', 'C-1001-Sunrise Towers')
  await client.see('No of Blocks')
  // The field is operated through the DOM because the test needs the return value of
  // `dispatchEvent`.
  const label = [...document.querySelectorAll('label')].find((one) => one.textContent === 'No of Blocks')!
  const field = document.getElementById(label.htmlFor) as HTMLInputElement
  field.value = '2'
  // Setting `value` in a script fires no event, so the page learns of the new number only through
  // this one.
  field.dispatchEvent(new Event('input', { bubbles: true }))
  const enter = new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true })
  // `dispatchEvent` returns false only if a listener has called `preventDefault` on a cancelable
  // event. That is what keeps Enter from submitting the form.
  expect(field.dispatchEvent(enter)).toBe(false)
  await client.see('Block/Wing - 2')
})

test('saves changes to a building without its name and customer, and keeps those of others', async () => {
  const client = await openClient('/building')
  await openBuilding(client, 'Tower One')
  await client.see('C-1001-Sunrise Towers')
  await client.see('Tower One-B-1001')
  const [tower] = buildingsNamed(client, 'Tower One')
  const [first] = blocksOf(client, tower!.id)
  // Stands for a second user who saves while the page is open: a new pincode, and 14 floors for
  // the first block.
  await $api.put(`building_with_blocks/${tower!.id}`, {
    building: { pincode: '110099' },
    blocks_update: [{ ...first, no_of_floors: 14 }],
  })

  await client.fill('Land Mark', 'Old Fort')
  // The building has two blocks, so entering 3 adds one empty block (3 - 2 = 1). Its required
  // fields stop the first update.
  await client.fill('No of Blocks', '3')
  await client.click('Block/Wing - 3')
  await client.click('Update')
  await client.see('Required Field')
  const block = await client.beside('Block/Wing - 3')
  await block.fill('Block/Wing Name', 'C')
  await block.fill('No of Floors', '3')
  await block.fill('No of Lifts', '1')
  await client.click('Update')
  await client.see('Changes made successfully')
  // The land mark comes from this page and the pincode from the other user. Neither save may
  // overwrite the other.
  expect(buildingsNamed(client, 'Tower One')).toMatchObject([
    { landmark: 'Old Fort', pincode: '110099', customer_id: tower!.customer_id },
  ])
  // A has the other user's 14 floors, B is untouched, and C holds '3' as text because the input is
  // sent as it was typed.
  expect(
    blocksOf(client, tower!.id).map(({ block_wing, no_of_floors }) => [block_wing, no_of_floors]),
  ).toEqual([
    ['A', 14],
    ['B', 12],
    ['C', '3'],
  ])
  // The direct save above used the same route, so the last request is the one from the page.
  const { body } = client.sent('PUT', `tapi/building_with_blocks/${tower!.id}`).at(-1)!
  expect(body).toHaveProperty('building.landmark')
  expect(body).not.toHaveProperty('building.buildingname')
  expect(body).not.toHaveProperty('building.customer_id')
})

// Both cases matter because `storedIn` treats them differently: null is passed on, while a missing
// list of blocks is left out.
test.each([null, undefined])('edits and shows a building whose blocks and contacts are %s', async (none) => {
  const tell = eachRow((building) => ({ ...building, building_blocks: none, contacts: none }))
  // Two routes deliver buildings here: one for the page of a single building, the other for the
  // buildings of a chosen customer. Both have to cope with the gaps.
  const alone = withChangedResponse(createBackend(), 'get_building_view_data', tell)
  const backend = withChangedResponse(alone, 'building_and_contacts_bycustomer', tell)
  const client = await openClient('/building', { backend })
  await openBuilding(client, 'Tower One')
  await client.fill('Land Mark', 'Old Fort')
  await client.click('Update')
  await client.see('Changes made successfully')
  const [tower] = buildingsNamed(client, 'Tower One')
  const { building } = client.sent('PUT', `tapi/building_with_blocks/${tower!.id}`)[0]!.body as Written
  // `formOf` turns both cases into an empty array for the form, yet the request must carry the
  // value as it was read.
  expect(building.building_blocks).toBe(none)
  // The backend does have two blocks. Saving without having seen them must not remove them.
  expect(blocksOf(client, tower!.id)).toHaveLength(2)

  await openBuilding(client, 'Tower One', 'View Building')
  await client.see('Old Fort')
  await client.goTo('/building/add')
  await client.choose('Customer', 'C-1001-Sunrise Towers')
  await client.see('Tower Two')
})

test('shows a building even if the names of its type and area cannot be loaded', async () => {
  const client = await openClient('/building')
  // These two lists only supply names for ids, so the page has to appear whether access is refused
  // (403) or the list is not found (404).
  client.fail('GET', 'tapi/building_type_mstr', 403)
  client.fail('GET', 'tapi/area_mstr', 404)
  await openBuilding(client, 'Tower One', 'View Building')
  await client.see('Nearest Building')
})

test('edits the contacts of one building, and does not show those of others', async () => {
  const client = await openClient('/building')
  await openBuilding(client, 'Tower Two')
  await client.click('Contacts')
  await client.click('Edit Contact Caretaker of Tower Two')
  await client.fill('Contact Number', '77')
  // Answers the question about the primary contact, as the stored `primary_contact: false` shows
  // below.
  await client.click('No')
  await client.click('Update')
  await expect
    .poll(() => client.backend.rows('customercontact').find(({ contact }) => contact === '77'))
    .toMatchObject({ name: 'Caretaker of Tower Two', primary_contact: false })
  // Finding the right building on the page first gives the check for the absent contact its
  // meaning: an empty page would pass that one, too.
  expect(client.reads('Tower Two-B-1002')).toBe(true)
  expect(client.reads('Caretaker of Tower One')).toBe(false)
  await client.click('Back')
  await client.see('Changes made successfully')

  await openBuilding(client, 'Tower Two', 'View Building')
  await client.see('Residential')
  await client.click('Contacts')
  // `longDate` returns undefined for a period without an end, and the page shows a dash in its
  // place.
  await client.see(/Contact Number : 77 .* Periodto : - Primary Contact : no/)
})

test('keeps a building with lifts, and deletes one without after a confirmation', async () => {
  const backend = createBackend()
  const [customer] = backend.rows('customer_dtl')
  // A building inserted without lifts, next to "Tower One", which has some. This way one test
  // covers both outcomes.
  backend.insert('building', { customer_id: customer!.id, buildingname: 'Shed', building_code: 'B-1' })
  const client = await openClient('/building/add', { backend })
  await client.choose('Customer', 'C-1001-Sunrise Towers')
  await client.click('Delete Building Tower One')
  await client.see('Are you sure want to delete this building B-1001 ?')
  await client.click('Yes')
  // The confirmation alone does not decide: the building stays, both on the page and in the
  // backend.
  await client.see('There are still lifts in this building.')
  expect(buildingsNamed(client, 'Tower One')).toHaveLength(1)

  await client.click('Delete Building Shed')
  await client.click('Yes')
  await client.missAfterwards('Shed')
  expect(buildingsNamed(client, 'Shed')).toEqual([])
})

test('names the other buildings in which a corrected phone number is still the old one', async () => {
  const backend = createBackend()
  // The same person with the same number in two buildings. Correcting 98 to 99 in one leaves the
  // old number in the other, which the message must name.
  for (const building_id of [1, 2])
    backend.insert('customercontact', { building_id, name: 'Ravi', designation: 1, contact: '98' })
  const client = await openClient('/customer_view/1', { backend })
  await client.click('Contacts')
  await client.click('Edit Contact Ravi')
  await client.fill('Contact Number', '99')
  // The button is looked up beside "Select Buildings", a field of the contact form.
  await (await client.beside('Select Buildings')).click('Update')
  await client.see('Also a contact of Tower Two. Correct the number there, too.')
})

test('saves a contact unchanged even if its period ends before it begins', async () => {
  const backend = createBackend()
  // The period begins a year after it ends. Stored data like this must not block a contact whose
  // dates the user has not touched.
  const period = { periodfrom: '2027-01-01 00:00:00', periodto: '2026-01-01 00:00:00' }
  backend.insert('customercontact', {
    building_id: 1,
    name: 'Ravi',
    designation: 1,
    contact: '98',
    ...period,
  })
  const client = await openClient('/customer_view/1', { backend })
  await client.click('Contacts')
  await client.click('Edit Contact Ravi')
  await (await client.beside('Select Buildings')).click('Update')
  await client.see('Contact Updated Successfully')
})
