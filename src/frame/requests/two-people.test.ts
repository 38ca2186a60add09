/*
 * Changes one field in an open form and another directly through the API, then saves the form and
 * expects both changes to remain.
 */
import { expect, test } from 'vitest'
import { openClient } from '../../../test/client'
import { $tenant } from './http'

test.each([
  ['employee/3', '/employee_mstr/edit/3', 'Last Name', 'last_name', 'residential_area'],
  ['customer/1', '/customer/edit/1', 'Name', 'name', 'address_2'],
  ['surveys/1', '/survey/edit/1', 'Name', 'name', 'description'],
  ['service/1', '/service/edit/1', 'Service', 'name', 'sl_resolution'],
])('keeps the changes that two people make to %s', async (address, page, label, mine, theirs) => {
  const client = await openClient(page)
  const read = async () => (await $tenant.get(address)).data.data
  const former = (await read())[mine]
  // The form must have loaded before it is filled, or the loaded value could replace the new one.
  await expect.poll(() => client.valueOf(label)).toBe(former)
  await client.fill(label, 'Mine')
  // Turns "surveys/1" into "survey", the key around the fields in the request.
  const wrapper = address.replace(/s?\/.*/, '')
  await $tenant.put(address, { [wrapper]: { [theirs]: '7' } })
  await client.click(client.offers('Save') ? 'Save' : 'Update')
  await client.at(page.replace(/(_mstr)?\/edit.*/, ''))
  expect(await read()).toMatchObject({ [mine]: 'Mine', [theirs]: '7' })
})
