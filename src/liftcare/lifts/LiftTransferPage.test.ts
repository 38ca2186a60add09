import { expect, test } from 'vitest'
import { openClient } from '../../../test/client'

async function openTransfer(code: string) {
  const client = await openClient('/welcome')
  const lift = () => client.backend.row('lift', { lift_code: code })
  const named = (table: string, field: string, name: string) =>
    client.backend.rows(table).filter((row) => row[field] === name)
  await client.goTo(`/lift_transfer/${lift().id}`)
  await client.see(`Transfer Lift - ${code}`)
  return { client, lift, named }
}

test('a dropped lift comes back under another customer, in a building that is made for it', async () => {
  const { client, lift, named } = await openTransfer('L-002')
  expect(lift().status).toBe('LSD')
  await client.choose('To Customer', 'Pink Plaza')
  await client.click('Next')
  await client.see('Required Field')
  expect(client.sent('PUT', `tapi/lift/${lift().id}`)).toEqual([])

  await client.fill('Building Name', 'Annex')
  await client.fill('Block Name', 'North')
  await client.choose('Location', 'Malviya Nagar')
  await client.choose('Route', 'Jaipur 1')
  client.fail('POST', 'tapi/assign_building_and_block')
  await client.click('Next')
  await client.see('Error while updating Lift Details.')
  expect(lift().status).toBe('LSD')
  await client.click('Next')
  await client.see('Lift Details Updated successfully')
  // Saved again, it stays in the place that has been made.
  await client.click('Lift Details')
  await client.fill('Speed', '2 m/s')
  await client.click('Next')
  await expect.poll(() => lift().speed).toBe('2 m/s')
  expect(client.sent('POST', 'tapi/assign_building_and_block')).toHaveLength(2)
  const [customer] = named('customer_dtl', 'customername', 'Pink Plaza')
  const [building] = named('building', 'buildingname', 'Annex')
  const [block] = named('building_blocks', 'block_wing', 'North')
  expect(lift()).toMatchObject({
    status: 'Approved',
    customer_id: customer!.id,
    building_id: building!.id,
    block_id: block!.id,
    branch_id: customer!.branch,
    reference_type_value: '102',
  })
})

test('a place that the other customer has already is used, and a lift in approval stays there', async () => {
  const { client, lift, named } = await openTransfer('L-003')
  await client.choose('To Customer', 'Pink Plaza')
  await client.fill('Building Name', 'plaza')
  await client.fill('Block Name', 'A')
  await client.choose('Location', 'Malviya Nagar')
  await client.choose('Route', 'Jaipur 1')
  await client.click('Save without transfer')
  await client.see('Another customer is chosen')
  await client.click('Next')
  await client.see('Lift Details Updated successfully')
  expect(lift().building_id).toBe(named('building', 'buildingname', 'Plaza')[0]!.id)
  expect(client.sent('POST', 'tapi/assign_building_and_block')).toEqual([])

  const waiting = client.backend.row('lift', { lift_code: 'L-901' })
  await client.goTo(`/lift_transfer/${waiting.id}`)
  await client.see('This lift is Just Created.')
  expect(client.offers('Next')).toBe(false)
})
