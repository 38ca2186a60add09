/*
 * Checks the filters of the building list through the whole client: what the page shows, and which
 * requests it sends for it.
 */
import { expect, test } from 'vitest'
import { openClient } from '../../../test/client'

const LIST = 'tapi/building_details'

test('filters buildings by their blocks, and removes the filter with "Reset"', async () => {
  const client = await openClient('/building')
  await client.see('Tower One')
  await client.click('Filter Building Blocks')
  await client.choose('Building Blocks', 'East')
  const menu = await client.beside('Building Blocks Search')
  await menu.click('Search')
  await client.missAfterwards('Tower One')
  await client.see('Main Wing')
  // The latest request for the list is the one that the search has caused.
  const { query } = client.sent('GET', LIST).at(-1)!
  expect(query.getAll('block_wing_id[]')).toHaveLength(1)
  // A filter in which nothing was chosen is still sent, with this marker as its value.
  expect(query.get('customercontact_id')).toBe('~~nodata~~')
  await client.click('Reset')
  await client.see('Tower One')
})

test('shows the list if its filter options cannot be loaded, and loads them again when a filter is opened', async () => {
  const client = await openClient('/lift')
  await client.see('L-001')
  // The failure is set up after the lift list has appeared, so it affects what the building page
  // asks for.
  client.fail('POST', 'tapi/to_get_all_mstr_custom_route')
  await client.goTo('/building')
  await client.see('Tower One')
  await client.click('Filter Building Name')
  await client.choose('Building Name', 'Parking')
  expect(client.sent('POST', 'tapi/to_get_all_mstr_custom_route')).toHaveLength(3)
})
