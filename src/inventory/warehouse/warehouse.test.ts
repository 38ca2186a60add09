/*
 * Runs the warehouse pages through a test client, from the tree to the form and back, and then
 * looks at the rows the test backend holds. Several tests change a row or make a request fail
 * while a form is open, because saving reads the list of places again and must cope with what it
 * finds then. The order of these steps matters: done before the form opens, the same change would
 * test something else.
 */
import { expect, it } from 'vitest'
import { $api } from '@/frame/requests/http'
import { openClient } from '../../../test/client'

/**
 * Takes the name that follows "Level" and its digit in the text of a heading cell. A cell without
 * that text gives undefined, so it would show up in the comparison.
 */
const names = () =>
  [...document.querySelectorAll('tbody th .name')].map((cell) =>
    cell.textContent?.match(/Level \d(.*)/)?.[1]?.trim(),
  )

it('shows places below their sites, and adds one below another', async () => {
  const client = await openClient('/warehouse_mstr')
  await client.see('Bonded store')
  // Sites start open and storage locations closed: Hall A is listed, but not Spare parts inside
  // it.
  expect(names()).toEqual(['Okhla', 'Hall A', 'Bonded store', 'Sitapura', 'Guindy'])
  expect((await client.beside('Sitapura')).offers('What is below Sitapura')).toBe(false)

  await client.click('What is below Hall A')
  await client.click('What is below Spare parts')
  // Places can be added below damaged stock, but it cannot be edited.
  expect([client.offers('Add Storage Section Returns'), client.offers('Edit Stock Point Returns')]).toEqual([
    true,
    false,
  ])
  await client.click('Add Bin Group Small parts')
  await client.fill('Bin Group', ' rack 1')
  // `write` returns the message for a taken name before it sends anything, so the form stays open
  // for another name.
  await client.click('Add')
  await client.see('Bin Group Already Exist')
  await client.click('OK')
  // The next name replaces the refused one.
  await expect
    .poll(() => document.activeElement)
    .toMatchObject({ value: ' rack 1', selectionStart: 0, selectionEnd: 7 })
  await client.fill('Bin Group', 'Rack 3')
  await client.click('Add')
  await client.at('/warehouse_mstr')
  await client.see('Rack 3')
  const [hall, parts, section] = ['Hall A', 'Spare parts', 'Small parts'].map((name) =>
    client.backend.row('ware_house', { name }),
  )
  // The parent's id appears twice, as `parent_id` and as the id of its level. `bin_group_id` stays
  // null because a row holds the ids of the levels above it, not its own.
  expect(client.backend.rows('ware_house').at(-1)).toMatchObject({
    name: 'Rack 3',
    typ_of_warehouse: 'BinGroupMaster',
    parent_id: section!.id,
    bin_group_id: null,
    storage_section_id: section!.id,
    stock_point_id: parts!.id,
    storage_location_id: hall!.id,
    business_center_id: 1,
    is_duty_free_paid: 'Duty Paid',
    entity_id: null,
  })
})

it('adds the first site if the server finds no places', async () => {
  const client = await openClient('/warehouse_mstr')
  await client.click('Add Site')
  await client.fill('Site', 'Okhla 2')
  // Set once the form is open, so it hits the list that `write` reads. The 404 counts as an empty
  // list, and a site passes the check for a missing parent because its `parent_id` is null.
  client.fail('GET', 'tapi/ware_house_with_expand_records', 404)
  await client.click('Add')
  await client.at('/warehouse_mstr')
  await client.see('Okhla 2')
})

it('applies the duty of a storage location to everything in it', async () => {
  const client = await openClient('/warehouse_mstr')
  await client.click('Edit Storage Location Hall A')
  await expect.poll(() => client.valueOf('Storage Location')).toBe('Hall A')
  await client.choose('Duty', 'Duty Free')
  await client.click('Update')
  await client.at('/warehouse_mstr')
  // Searches the whole table, not just Hall A, so a sample place elsewhere with 'Duty Paid' would
  // make this fail.
  const paid = client.backend.rows('ware_house').filter((row) => row.is_duty_free_paid === 'Duty Paid')
  expect(paid).toEqual([])
})

it('gives a new place the current duty of its storage location', async () => {
  const client = await openClient('/warehouse_mstr')
  await client.click('Add Stock Point Hall A')
  await client.fill('Stock Point', 'Ropes')
  const hall = client.backend.row('ware_house', { name: 'Hall A' })
  // The address of the open form still carries the old duty. `write` spreads the values of the
  // freshly read parent over those of the form, so the new one is stored.
  await $api.put(`ware_house/${hall.id}`, { ware_house: { is_duty_free_paid: 'Duty Free' } })
  await client.click('Add')
  await client.at('/warehouse_mstr')
  expect(client.backend.row('ware_house', { name: 'Ropes' })).toMatchObject({
    business_center_id: 1,
    is_duty_free_paid: 'Duty Free',
  })
})

it('keeps what someone else has changed in the meantime', async () => {
  const client = await openClient('/warehouse_mstr/bin_mstr/add_edit?bin_mstr_id=11&typ_of_status=Edit')
  await expect.poll(() => client.valueOf('Bin')).toBe('Rack 1-1')
  // One of these fields is also edited in the form and the other is not. After the warning, a
  // second "Update" stores the user's 60 over the 70 but keeps the foreign remark.
  await $api.put('ware_house/11', { ware_house: { remarks: 'Locked', capacity: 70 } })
  await client.fill('Capacity', '60')
  await client.click('Update')
  await client.see('Someone else has changed other entries in the meantime.')
  await client.click('Update')
  await client.at('/warehouse_mstr')
  const bin = client.backend.rows('ware_house').find(({ id }) => id === 11)
  expect(bin).toMatchObject({ capacity: 60, remarks: 'Locked', name: 'Rack 1-1' })
})

it('saves a bin with its own fields only once, and edits it', async () => {
  const client = await openClient('/warehouse_mstr')
  await client.fill('Search', 'rack 2')
  await client.click('Add Bin Rack 2')
  await client.fill('Bin', 'Shelf')
  await client.fill('Capacity', '1-5')
  await client.see('Enter a number')
  expect(client.offers('Add')).toBe(false)
  await client.fill('Capacity', '15')
  // The name counts as tried after this attempt, so "Add" is not refused as a duplicate, and
  // `find` can recognise the place by its name and parent.
  client.cutOff('POST', 'tapi/ware_house')
  await client.click('Add')
  await client.see('cannot be reached')
  client.reconnect()
  await client.click('Yes')
  await client.click('Add')
  await client.at('/warehouse_mstr')
  // A function, so that the rows are read anew after the edit.
  const stored = () => client.backend.rows('ware_house').filter(({ name }) => name === 'Shelf')
  // `toMatchObject` also compares the length of arrays, so a second "Shelf" would fail here.
  expect(stored()).toMatchObject([
    { capacity: 15, allow_reservation: true, default_bin: false, uom_id: null },
  ])

  await client.click('Edit Bin Shelf')
  await expect.poll(() => client.valueOf('Capacity')).toBe('15')
  await client.choose('Uom', 'Number')
  await client.click('Update')
  await client.at('/warehouse_mstr')
  expect(stored()).toMatchObject([{ capacity: 15, allow_reservation: true, uom_id: expect.any(Number) }])
})

it('inactivates a site, and activates it again', async () => {
  const client = await openClient('/warehouse_mstr', { as: 'manager' })
  await client.click('Inactivate Okhla')
  await client.see('All storage places below it will no longer be shown here either.')
  await (await client.beside('Do you want to inactivate')).click('Inactivate')
  await client.see('Inactivated successfully!')
  await client.click('ok')
  // The user inactivates just the site, yet Hall A goes too: `buildTree` starts from places
  // without a parent and cannot reach what is below a missing one.
  await client.missAfterwards('Hall A')
  await client.click('Inactive sites')
  await client.click('Activate Okhla')
  await (await client.beside('Do you want to activate')).click('Activate')
  await client.see('Activated successfully!')
  await client.click('ok')
  await client.click('Active')
  await client.see('Hall A')
})
