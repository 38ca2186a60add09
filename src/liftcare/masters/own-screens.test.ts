/*
 * Plays through the reason, terms, ticket definition and price screens as a user would, then
 * compares the rows in the backend or the requests sent. Many tests make a request fail, lose its
 * response or cut the connection, and then save again from the same form. Such a second save must
 * complete the work without losing or doubling rows. The last test mounts the spare picker on its
 * own and changes its props while it is shown.
 */
import { expect, it } from 'vitest'
import { reactive } from 'vue'
import { $api } from '@/frame/requests/http'
import { dayjs } from '@/kit/values/dates'
import { createBackend } from '../../../backend/backend'
import { openClient } from '../../../test/client'
import { mount } from '../../../test/mount'
import { Person } from '../../../test/person'
import SparePicker from './materials/SparePicker.vue'

type Client = Awaited<ReturnType<typeof openClient>>

/**
 * Reads the texts of the active reasons of one type in row order. Tests sort the result where a
 * save may have created the rows in a different order.
 */
const reasonsOf = ({ backend }: Client, type: string) =>
  backend
    .rows('reason')
    .filter(({ reason_type, active }) => reason_type === type && active)
    .map(({ reason }) => reason)

it('edits the reasons of a type only once they are loaded, and restores them if saving fails', async () => {
  const client = await openClient('/reason')
  // The failure has to be set up before Edit is clicked, because opening the form sends this
  // request.
  client.fail('GET', 'tapi/get_reasons_edit_data/Demerger/1')
  await (await client.beside('Demerger')).click('Edit')
  await client.see('could not be loaded')
  // Saving replaces the reasons of the type, so Update must not be offered while the form does not
  // know them.
  expect(client.offers('Update')).toBe(false)
  await client.click('Try again')
  await expect.poll(() => client.offers('Update')).toBe(true)

  await client.fill('Reason', 'Owner died')
  // The failure hits one request only: the second Update below succeeds without any reset.
  client.fail('POST', 'tapi/create_reasons')
  await client.click('Update')
  await client.see('Server Error')
  // The backend has its old reasons back, while the form still shows the new text for another
  // attempt.
  expect(reasonsOf(client, 'Demerger').sort()).toEqual(['Owner changed', 'Separate billing'])
  await client.click('ok')
  expect(await client.valueOf('Reason')).toBe('Owner died')

  await client.click('Update')
  await client.at('/reason')
  expect(reasonsOf(client, 'Demerger').sort()).toEqual(['Owner died', 'Separate billing'])
  // Saving one type must leave the reasons of the others alone.
  expect(reasonsOf(client, 'Cancellation')).toHaveLength(3)
})

it('adds reasons to a type, and saves a set under another type', async () => {
  const client = await openClient('/reason/add')
  await client.fill('Reason', 'Flooded')
  await client.click('add')
  await client.see('Required field')
  await client.choose('Select Reason Type', 'Pause-Shutdown')
  await client.click('add')
  await client.at('/reason')
  expect(reasonsOf(client, 'Pause-Shutdown')).toEqual(['Building closed', 'Power off', 'Flooded'])

  await client.goTo('/reason/edit/Pause-Shutdown')
  await client.see('Edit Reasons')
  // The set was loaded from Pause-Shutdown but is saved as Demerger. It replaces the two reasons
  // there, and Pause-Shutdown keeps its own three, so this copies the set and does not move it.
  await client.choose('Select Reason Type', 'Demerger')
  await client.click('Update')
  await client.at('/reason')
  expect(reasonsOf(client, 'Demerger')).toEqual(['Building closed', 'Power off', 'Flooded'])
  expect(reasonsOf(client, 'Pause-Shutdown')).toHaveLength(3)
})

it('keeps saved reasons, to which cancellations refer, unless one of them is changed', async () => {
  const client = await openClient('/reason/edit/Cancellation')
  // Returns whole rows instead of texts, so the comparison below also notices if a saved reason
  // was recreated under another id.
  const offered = () =>
    client.backend.rows('reason').filter((row) => row.reason_type === 'Cancellation' && row.active)
  const before = offered()
  await client.click('Add')
  // Three reasons are saved, so the added one is in row 4. Searching inside that row avoids the
  // other fields labelled Reason.
  await new Person(document.querySelector('[aria-label="Row 4"]')!).fill('Reason', 'Flooded')
  // The backend stores the reason although the form sees an error. The second Update must
  // therefore recognise "Flooded" as saved and not add it again.
  client.loseResponse('POST', 'tapi/create_reasons')
  await client.click('Update')
  await client.see('Server Error')
  await client.click('ok')
  await client.click('Update')
  await client.at('/reason')
  expect(offered()).toEqual([...before, expect.objectContaining({ reason: 'Flooded' })])

  await client.goTo('/reason/edit/Cancellation')
  // This overwrites the text of a saved reason instead of adding one, which is what brings up the
  // warning.
  await client.fill('Reason', 'Moved')
  await client.see('Earlier cancellations will no longer show a reason.')
})

it('keeps unchanged reasons if the connection is lost after the old ones were deleted', async () => {
  const client = await openClient('/reason/edit/Demerger')
  await client.see('Edit Reasons')
  await client.fill('Reason', 'Owner died')
  // From this request on the connection stays down until reconnect, so the form cannot put the
  // deleted reasons back at once.
  client.cutOff('DELETE', 'tapi/deletereasonData/Demerger')
  await client.click('Update')
  await client.see('Server Error')
  await client.click('ok')
  // The old reasons could not be restored yet.
  await client.click('Cancel')
  // Leaving now would lose the deleted reasons, since only the form still holds them. Stay keeps
  // it open, and the next Update writes both "Owner died" and the unchanged "Separate billing".
  await client.see('not saved')
  await client.click('Stay')
  client.reconnect()
  await client.click('Update')
  await client.at('/reason')
  expect(reasonsOf(client, 'Demerger').sort()).toEqual(['Owner died', 'Separate billing'])
})

it('keeps a reason that a colleague has added in the meantime, even if the first save fails', async () => {
  const client = await openClient('/reason/edit/Demerger')
  await client.see('Edit Reasons')
  await client.fill('Reason', 'Owner died')
  // Posted after the form has loaded, so the form does not know this reason. Writing back only
  // what it had loaded would drop "Flooded".
  const colleague = { reason: 'Flooded', reason_type: 'Demerger', entity_id: 1 }
  await $api.post('create_reasons', { reason: [colleague] })
  client.cutOff('DELETE', 'tapi/deletereasonData/Demerger')
  await client.click('Update')
  await client.see('Server Error')
  await client.click('ok')
  client.reconnect()
  await client.click('Update')
  await client.at('/reason')
  expect(reasonsOf(client, 'Demerger').sort()).toEqual(['Flooded', 'Owner died', 'Separate billing'])
})

it('adds a reason only once after a lost response', async () => {
  const client = await openClient('/reason/add')
  await client.choose('Select Reason Type', 'Demerger')
  await client.fill('Reason', 'Flooded')
  client.loseResponse('POST', 'tapi/create_reasons')
  await client.click('add')
  await client.see('Server Error')
  await client.click('ok')
  await client.click('add')
  await client.at('/reason')
  // The first add did reach the backend, so a plain repeat would leave two rows.
  expect(reasonsOf(client, 'Demerger').filter((reason) => reason === 'Flooded')).toHaveLength(1)
})

it('saves the terms of a screen as one list, which can be empty', async () => {
  const client = await openClient('/terms_and_conditions')
  const terms = () =>
    client.backend.rows('terms_and_conditions').filter(({ module }) => module === 'Contract')
  // The ids are noted first to prove that the remaining terms keep their rows: of three terms, the
  // first and third are left with their old ids.
  const ids = terms().map(({ id }) => id)
  await (await client.beside('Contract')).click('Edit')
  await client.see('Edit Terms')
  await expect.poll(() => client.offers('Remove')).toBe(true)
  await client.click('Remove')
  // Inside the form, Edit is the button that saves.
  await client.click('Edit')
  await client.see('Change existing contracts, too?')
  await client.click('Yes')
  await client.at('/terms_and_conditions')
  expect(terms().map(({ id }) => id)).toEqual([ids[0], ids[2]])

  // Empties the list past the form, so that the form opens without a term and has to send an empty
  // list instead of refusing to save.
  await $api.put('terms_and_conditions/Contract?active=true', { terms_and_conditions: [] })
  await client.goTo('/terms_and_conditions/edit/Contract')
  await client.see('No term yet')
  await client.click('Edit')
  await client.at('/terms_and_conditions')
  // The first half of the test has already sent a request to this address, so only the last one
  // counts.
  expect(client.sent('PUT', 'tapi/terms_and_conditions/Contract').at(-1)?.body).toMatchObject({
    terms_and_conditions: [],
  })
})

it('keeps the visits of a policy type if new ones cannot be saved', async () => {
  const client = await openClient('/TicketDefinition')
  const days = () =>
    client.backend
      .rows('ticket_definition')
      .filter(({ policy_id }) => policy_id === 1)
      .map(({ amc_date_add }) => amc_date_add)
  await (await client.beside('Comprehensive')).click('Edit')
  await expect.poll(() => client.offers('Update')).toBe(true)
  // An empty number of days is saved as 0: the days stay 10 and 30 while saving fails and become 0
  // and 30 after the second Update.
  await client.fill('AMC Start Date Plus Dates', '')
  client.fail('POST', 'tapi/mutliple_insert_ticket_definition')
  await client.click('Update')
  await client.see('Not saved')
  expect(days()).toEqual([10, 30])

  await client.click('Update')
  await client.at('/TicketDefinition')
  expect(days()).toEqual([0, 30])
})

it('defines the visits of a policy type that has none yet', async () => {
  const client = await openClient('/TicketDefinition/add')
  await client.see('Add Ticket Definition')
  // Save is offered only later, after the choices below.
  expect(client.offers('Save')).toBe(false)
  await client.choose('Policy', 'Warranty')
  await client.choose('Ticket Category', 'Repair')
  await client.choose('Frequency', 'Monthly', 'Quarterly')
  // The notice disappears once Yes is chosen. The row saved below then has mandatory_flag true,
  // the two chosen frequencies as ids 1 and 3, and 0 for the days that were never filled in.
  await client.see('left out of quotations')
  await client.click('Yes')
  await client.missAfterwards('left out of quotations')
  await client.click('Save')
  await client.at('/TicketDefinition')
  await client.see('Warranty')
  expect(client.backend.rows('ticket_definition').at(-1)).toMatchObject({
    policy_id: 3,
    visit_type_id: 3,
    frequency_ids: [1, 3],
    mandatory_flag: true,
    amc_date_add: 0,
  })
})

it('sends only the prices that are not saved yet', async () => {
  const client = await openClient('/price_mstr')
  await client.see('Price Master')
  await (await client.beside('Cabin lamp 12 W')).click('Edit')
  await expect.poll(() => client.offers('Update')).toBe(true)
  await client.fill('Selling Price', '260')
  await client.click('Add')
  await client.click('Update')
  await client.see('Branch is required')
  // The line added by the click on Add comes second. It gets its own Person because both lines
  // have a Branch and a Selling Price.
  const added = new Person([...document.querySelectorAll('.row-list .line')][1]!)
  await added.choose('Branch', 'Delhi')
  await added.fill('Selling Price', '300')

  // Only the change to the existing price fails; the new price for Delhi is saved in the same
  // attempt. The next Update must send the change alone, hence a single POST.
  client.fail('PUT', 'tapi/price_mstr/3')
  await client.click('Update')
  await client.see('Not saved: the price for Jaipur.')
  await client.click('Update')
  await client.at('/price_mstr')
  expect(client.sent('POST', 'tapi/price_mstr')).toHaveLength(1)
  const prices = client.backend.rows('price_mstr').filter(({ item_mstr_id }) => item_mstr_id === 2)
  expect(prices.map(({ selling_price }) => selling_price)).toEqual([260, 300])
})

it('saves the very first price, even if the server answers 404 because there is none', async () => {
  const client = await openClient('/price_mstr/add')
  // A 404 for the list of prices has to count as an empty list, otherwise the first price could
  // never be entered.
  client.fail('GET', 'tapi/price_mstr_data', 404)
  await client.choose('Item name', 'Cabin lamp 12 W')
  await client.choose('Branch', 'Delhi')
  await client.fill('Selling Price', '300')
  await client.click('Save')
  await client.at('/price_mstr')
  expect(client.sent('POST', 'tapi/price_mstr')).toHaveLength(1)
})

it('copies the values of a new price for the next branch', async () => {
  const client = await openClient('/price_mstr/add')
  await client.choose('Item name', 'Cabin lamp 12 W')
  // Queries the page on every call, so place -1 means the new line as soon as Add has created it.
  const lineOf = (place: number) => new Person([...document.querySelectorAll('.row-list .line')].at(place)!)
  await client.see('Selling Price')
  await lineOf(-1).choose('Branch', 'Delhi')
  await lineOf(-1).fill('Selling Price', '300')
  await lineOf(-1).click('Add')
  // The price is carried over, but the branch starts empty because the copy is meant for another
  // one.
  expect(await lineOf(-1).valueOf('Selling Price')).toBe('300')
  expect(await lineOf(-1).valueOf('Branch')).toBe('')
})

it('checks a price against the saved ones if it was entered while they were loading', async () => {
  const backend = createBackend()
  const { effective_from } = backend.row('price_mstr', { item_mstr_id: 2 })
  let load = () => {}
  // The promise runs its callback at once, so `load` already holds the function that ends the
  // waiting before any request arrives.
  const loading = new Promise<void>((end) => (load = end))
  const handle: typeof backend.handle = async (request) => {
    // Only the list of saved prices is held back; other requests go straight to the same backend.
    if (request.url.includes('price_mstr_data')) await loading
    return backend.handle(request)
  }
  const client = await openClient('/price_mstr/add', { backend: { ...backend, handle } })
  await client.choose('Item name', 'Cabin lamp 12 W')
  await client.choose('Branch', 'Jaipur')
  await client.fill('Selling Price', '300')
  await client.fill('Effective From', dayjs(effective_from as string).format('DD-MM-YYYY'))
  // Save is clicked while the saved prices are still on their way. The form has to wait for them,
  // find the price for Jaipur with the same start date, and send nothing.
  await client.click('Save')
  load()
  await client.see('This branch already has a price from this day')
  expect(client.sent('POST', 'tapi/price_mstr')).toEqual([])
})

it('keeps what a colleague has changed in a price in the meantime', async () => {
  const client = await openClient('/price_mstr/edit/2')
  await expect.poll(() => client.offers('Update')).toBe(true)
  const price = () => client.backend.row('price_mstr', { id: 3 })
  // Changes the price behind the open form, with just the given fields.
  const elsewhere = (price_mstr: object) => $api.put('price_mstr/3', { price_mstr })
  await elsewhere({ purchase_price: 170 })
  await client.fill('Selling Price', '260')
  await client.click('Update')
  await client.at('/price_mstr')
  // The two changes touch different fields, so both must survive: the form may not send back the
  // purchase price it loaded earlier.
  expect(price()).toMatchObject({ purchase_price: 170, selling_price: 260 })

  await client.goTo('/price_mstr/edit/2')
  await expect.poll(() => client.offers('Update')).toBe(true)
  // Now both sides change the same field. The first Update only warns and leaves 270 in place; the
  // second one confirms the overwrite with 280.
  await elsewhere({ selling_price: 270 })
  await client.fill('Selling Price', '280')
  await client.click('Update')
  await client.see('Someone else has changed this price in the meantime.')
  expect(price().selling_price).toBe(270)
  await client.click('Update')
  await client.at('/price_mstr')
  expect(price().selling_price).toBe(280)
})

it('offers the spares of a group that the lift does not have yet', async () => {
  await openClient('/show_list')
  // The object is reactive and read inside the function given to mount, so later assignments reach
  // the mounted picker as new props.
  const state = reactive({
    spareName: 'Doors',
    groupId: 1,
    spare_group_item: { spare_set: [{ spare_id: 1 }] },
  })
  const picked: unknown[] = []
  const picker = mount(SparePicker, () => ({
    ...state,
    onSelectedSpare: (spares: unknown) => picked.push(spares),
  }))
  await picker.see('Doors Spare Parts')
  await picker.see('Door sensors')
  // Spare 1 is already in spare_set and is therefore not offered.
  expect(picker.reads('Door rollers')).toBe(false)
  await picker.click('Add')
  await picker.click('Door sensors')
  await picker.click('Add')
  // The first Add, with nothing ticked, reports an empty list; the second reports the ticked
  // spare.
  expect(picked).toEqual([[], [{ id: 2, spare_parts_name: 'Door sensors', checkbox: true }]])

  state.groupId = 2
  await picker.see('Cabin lamps')
  expect(picker.reads('Door sensors')).toBe(false)
  state.spare_group_item.spare_set = [{ spare_id: 3 }]
  state.groupId = 0
  await picker.see('No Spares Found')
  expect(picker.offers('Add')).toBe(false)
})
