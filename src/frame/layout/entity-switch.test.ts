import { expect, test, vi } from 'vitest'
import { openClient } from '../../../test/client'
import { session } from '../session/session'

test('another entity changes the session and loads the page anew', async () => {
  const client = await openClient('/show_list')
  const reload = vi.spyOn(location, 'reload').mockImplementation(() => {})
  await client.click('Entity: North Plant')
  await client.click('South Plant')
  await client.click('Continue')
  await expect.poll(() => reload).toHaveBeenCalledOnce()
  expect(session.text('entity_name')).toBe('South Plant')
  reload.mockRestore()
})

test.each([
  ['/region/edit/1', '/region'],
  ['/customer/edit/1', '/customer'],
  ['/subchannel/edit/1', '/Subchannel'],
  ['/hs_code_landing/add_edit?id=1&typ_of_status=Edit', '/hs_code_landing'],
])('another entity does not open %s, which belongs to the former one, but %s', async (page, list) => {
  const client = await openClient(page)
  const reload = vi.spyOn(location, 'reload').mockImplementation(() => {})
  await client.click('Entity: North Plant')
  await client.click('South Plant')
  await client.click('Continue')
  await expect.poll(() => reload).toHaveBeenCalledOnce()
  expect(client.path).toBe(list)
  reload.mockRestore()
})

test('a switch that fails changes nothing', async () => {
  const client = await openClient('/region')
  await client.see('Andhra Pradesh')
  const before = { ...localStorage }
  client.fail('GET', 'tapi/get_email_by_entity')
  await client.click('Entity: North Plant')
  await client.click('South Plant')
  await client.click('Continue')
  await client.see('Nothing has changed')
  expect({ ...localStorage }).toEqual(before)
})

test('another entity chosen in a second window leaves the way back, with all that was typed', async () => {
  const client = await openClient('/region/add')
  await client.fill('Region', 'Coast')
  session.store({ ENTITY_ID: '2', entity_name: 'South Plant' })
  window.dispatchEvent(new StorageEvent('storage', { key: 'ENTITY_ID' }))
  await client.see('This page is out of date')
  await client.click('Back to North Plant')
  await client.missAfterwards('This page is out of date')
  expect(session.text('entity_name')).toBe('North Plant')
  expect(await client.valueOf('Region')).toBe('Coast')
})
