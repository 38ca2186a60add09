/*
 * Tests the page that moves a lift to another customer, building and block, from filling in the
 * form to the stored rows. `openTransfer` opens the page for one lift and returns functions that
 * look up rows in the backend, so an expectation after a save reads the current state. Most of the
 * checks concern the place: an existing building or block must be reused, a new one is created
 * through `assign_building_and_block`, and a failed or refused save must leave the lift as it was.
 */
import { expect, test } from 'vitest'
import { openClient } from '../../../test/client'

async function openTransfer(code: string) {
  // The address needs the id of the lift, which can only be read from the backend of an open
  // client, so the client starts on another page.
  const client = await openClient('/welcome')
  // A function rather than a value, because the tests compare the row before and after saving.
  const lift = () => client.backend.row('lift', { lift_code: code })
  const named = (table: string, field: string, name: string) =>
    client.backend.rows(table).filter((row) => row[field] === name)
  await client.goTo(`/lift_transfer/${lift().id}`)
  await client.see(`Transfer Lift - ${code}`)
  return { client, lift, named }
}

test('brings a lift back into service with another customer, in a new building', async () => {
  const { client, lift, named } = await openTransfer('L-002')
  expect(lift().status).toBe('LSD')
  await client.choose('To Customer', 'Pink Plaza')
  await client.click('Next')
  await client.see('Required Field')
  // The missing building stops the form before anything is sent.
  expect(client.sent('PUT', `tapi/lift/${lift().id}`)).toEqual([])

  // The customer already has a building called "Plaza". It must be recognised despite the lower
  // case, so no hint about creating it may appear.
  await client.fill('Building Name', 'plaza')
  expect(client.reads('so it will be created')).toBe(false)
  await client.fill('Building Name', 'Annex')
  await client.see('Not found, so it will be created')
  await client.fill('Block Name', 'North')
  await client.choose('Location', 'Malviya Nagar')
  await client.choose('Route', 'Jaipur 1')
  // Fails the creation of the building once. The lift must then keep its status LSD, since
  // otherwise it would be in service without its new place.
  client.fail('POST', 'tapi/assign_building_and_block')
  await client.click('Next')
  await client.see('Error while updating Lift Details.')
  expect(lift().status).toBe('LSD')
  await client.click('Next')
  await client.see('Lift Details Updated successfully')
  // When saved again, the lift stays in the new building.
  await client.click('Lift Details')
  await client.fill('Speed', '2 m/s')
  await client.click('Next')
  // The message of the first save may still be on the screen, so the stored value is awaited
  // instead.
  await expect.poll(() => lift().speed).toBe('2 m/s')
  await client.click('Lift Details')
  await client.fill('Block Name', 'South')
  // For a lift that is already in the chosen place, the form offers a plain "Save", which must
  // refuse a changed block.
  expect(client.offers('Save without transfer')).toBe(false)
  await client.click('Save')
  await client.see('You have chosen another place.')
  // One failed and one successful attempt. The later change of the speed must not create "Annex" a
  // second time.
  expect(client.sent('POST', 'tapi/assign_building_and_block')).toHaveLength(2)
  const [customer] = named('customer_dtl', 'customername', 'Pink Plaza')
  const [building] = named('building', 'buildingname', 'Annex')
  const [block] = named('building_blocks', 'block_wing', 'North')
  // Branch and area follow the new customer. The block is still "North", which shows that the
  // refused "South" was not stored.
  expect(lift()).toMatchObject({
    status: 'Approved',
    customer_id: customer!.id,
    building_id: building!.id,
    block_id: block!.id,
    branch_id: customer!.branch,
    area_id: customer!.area,
    reference_type_value: '102',
  })
})

test('counts the lifts of the customer again if a lift comes back to the same one', async () => {
  const { client, lift } = await openTransfer('L-002')
  await client.click('Next')
  await client.see('Lift Details Updated successfully')
  const { customer_id, no_of_lift } = lift()
  // Read after the save and including the lift itself, so the stored number must match the real
  // count exactly.
  const own = client.backend.rows('lift').filter((row) => row.customer_id === customer_id)
  expect(no_of_lift).toBe(own.length)
})

test('uses a building that the new customer already has, and transfers no lift that is waiting for approval', async () => {
  const { client, lift, named } = await openTransfer('L-003')
  await client.choose('To Customer', 'Pink Plaza')
  await client.fill('Building Name', 'plaza')
  await client.fill('Block Name', 'A')
  await client.choose('Location', 'Malviya Nagar')
  await client.choose('Route', 'Jaipur 1')
  // Saving without a transfer must not change the customer, so it is refused here and only "Next"
  // moves the lift.
  await client.click('Save without transfer')
  await client.see('You have chosen another customer')
  await client.click('Next')
  await client.see('Lift Details Updated successfully')
  expect(lift().building_id).toBe(named('building', 'buildingname', 'Plaza')[0]!.id)
  // Building "Plaza" and block "A" both exist, so nothing may be created.
  expect(client.sent('POST', 'tapi/assign_building_and_block')).toEqual([])

  const waiting = client.backend.row('lift', { lift_code: 'L-901' })
  await client.goTo(`/lift_transfer/${waiting.id}`)
  await client.see('This lift is Just Created.')
  expect(client.offers('Next')).toBe(false)
})

test('of two buildings with the same name, uses the one with the block or the one that was chosen', async () => {
  const { client, lift } = await openTransfer('L-003')
  const { backend } = client
  const { id: customer_id } = backend.row('customer_dtl', { customername: 'Pink Plaza' })
  // The customer now has two buildings called "Plaza", and the name alone no longer decides.
  const another = backend.insert('building', { customer_id, buildingname: 'Plaza', plotno: '77' })
  const blockIn = (building_id: unknown, block_wing: string) =>
    backend.insert('building_blocks', { building_id, block_wing })
  // Only the inserted building has a block "Rear", so the block settles which one is meant.
  const rear = blockIn(another.id, 'Rear')
  await client.choose('To Customer', 'Pink Plaza')
  await client.fill('Building Name', 'Plaza')
  await client.fill('Block Name', 'Rear')
  await client.choose('Location', 'Malviya Nagar')
  await client.choose('Route', 'Jaipur 1')
  // The server may answer 404 for a building without blocks.
  client.fail('GET', 'tapi/get_building_blocks', 404)
  await client.click('Next')
  await client.see('Lift Details Updated successfully')
  expect(lift()).toMatchObject({ building_id: another.id, block_id: rear.id })

  // Now both buildings have a block "A". Neither name nor block decides any more, and the user has
  // to choose by the plot number 77.
  const second = blockIn(another.id, 'A')
  await client.click('Lift Details')
  await client.fill('Block Name', 'A')
  await client.click('Next')
  await client.see('This customer has several buildings with that name.')
  await client.choose('Which Building', '77, Lifts: none')
  await client.click('Next')
  await expect.poll(() => lift().block_id).toBe(second.id)
  // Covers both saves: choosing between existing places must never create another one.
  expect(client.sent('POST', 'tapi/assign_building_and_block')).toEqual([])
})
