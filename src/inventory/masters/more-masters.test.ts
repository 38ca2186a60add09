/*
 * Drives the shelf life and attribute group screens through a test client and compares what the
 * pages show with the rows in the backend. Steps within a test build on each other: a row added
 * first is later edited or inactivated.
 */
import { expect, it } from 'vitest'
import { createBackend } from '../../../backend/backend'
import { openClient } from '../../../test/client'
import { withOtherForms } from '../../../test/other-forms'

it('adds a shelf life to several categories, only once to each', async () => {
  const client = await openClient('/shelf_life_landing')
  await client.see('Electrical')
  await client.click('Add shelf life')
  await client.choose('Item Category', 'Mechanical', 'Cabin')
  await client.fill('Shelf Life Days', '365')
  // The failure is set up before the click, so the first attempt with 365 days ends in "Not saved"
  // and the form stays open for another value.
  client.fail('POST', 'tapi/shelf_life')
  await client.click('Submit')
  await client.see('Not saved')
  await client.fill('Shelf Life Days', '400')
  await client.click('Submit')
  await client.at('/shelf_life_landing')
  // A function, because the rows are read again after the edit below.
  const stored = () =>
    client.backend.rows('shelf_life').map((row) => [row.item_category_id, row.no_of_life_days])
  // Electrical was not chosen and keeps its 730 days. A leftover row of 365 from the failed
  // attempt, or a second row for a category, would break this list. Without a comparator, sort
  // compares the pairs as text, such as "1,730" before "2,400".
  expect(stored().sort()).toEqual([
    [1, 730],
    [2, 400],
    [3, 400],
  ])

  await (await client.beside('Electrical')).click('Edit')
  // Waits for the saved value to load, so that it does not arrive after the new one is typed.
  await expect.poll(() => client.valueOf('Shelf Life Days')).toBe('730')
  await client.fill('Shelf Life Days', '90')
  await client.click('Update')
  await client.at('/shelf_life_landing')
  expect(stored()[0]).toEqual([1, 90])
})

it('shows which shelf life is in force, and which ones it has replaced', async () => {
  const backend = createBackend()
  // Category 1 already has a row of 730 days. The state depends on the highest id in a category,
  // not on the number of days, so this later row wins.
  backend.insert('shelf_life', { item_category_id: 1, no_of_life_days: 90, active: true })
  const client = await openClient('/shelf_life_landing', { backend: withOtherForms(backend) })
  expect((await client.beside('730')).reads('Replaced')).toBe(true)
  expect((await client.beside('90')).reads('In force')).toBe(true)
})

it('adds and inactivates a group of attributes for some drive types', async () => {
  const client = await openClient('/attribute_lookup_group')
  await client.click('Add attribute group')
  await client.fill('Group Name', 'Doors')
  await client.choose('Drive Types', 'Traction')
  await client.click('Add')
  await client.at('/attribute_lookup_group')
  // The drive type is chosen by its label but stored as a list of ids.
  expect(client.backend.rows('attribute_lookup_group').at(-1)).toMatchObject({
    name: 'Doors',
    drive_type: [1],
  })
  await (await client.beside('Doors')).click('Inactivate')
  await (await client.beside('Do you want to inactivate')).click('Inactivate')
  // The lookahead rejects a message in which an exclamation mark directly follows these words.
  await client.see(/Inactivated successfully(?!!)/)
})
