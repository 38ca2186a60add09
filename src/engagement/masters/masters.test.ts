/*
 * Tests the pages for visit types, purposes, occasions and lead sources through a client with a
 * test backend. The cases cover names that are taken, entries that must survive a dialog, and
 * lists that the page has to split itself.
 */
import { expect, test } from 'vitest'
import { createBackend } from '../../../backend/backend'
import { openClient } from '../../../test/client'

test('adds a missing visit type from the form of a purpose, which keeps its entries', async () => {
  const client = await openClient('/PurposeOfMeeting/add')
  await client.fill('Purpose', 'OFFER')
  await client.click('Add')
  await client.see('PurposeOfMeeting Already Exist')
  await client.click('OK')
  await client.fill('Purpose', 'Demo')
  const openDialog = async () => {
    await client.click('Add Visit type')
    return client.beside('Type of Visit - Add')
  }
  // The dialog is cancelled and opened again to show that it keeps its draft.
  let dialog = await openDialog()
  await dialog.fill('Name', 'Trial')
  await dialog.click('Cancel')
  dialog = await openDialog()
  expect(await dialog.valueOf('Name')).toBe('Trial')
  await dialog.click('Add')
  // The new visit type is selected in the form behind the dialog without further action by the
  // user.
  await expect.poll(() => client.valueOf('Select Visittype')).toBe('Trial')
  expect(await client.valueOf('Purpose')).toBe('Demo')
  await client.click('Add')
  await client.at('/PurposeOfMeeting')
  await client.see(/Demo Trial/)
  const type = client.backend.row('visittype', { name: 'Trial' })
  expect(client.sent('POST', 'tapi/purposeofmeeting')).toMatchObject([
    { body: { purpose_of_meeting: { name: 'Demo', visittype_id: type.id, entity: '1' } } },
  ])
})

// The last value is what the field holds after the refusal: a visit type keeps the typed name,
// while `dropsTaken` empties the field of an occasion.
test.each([
  ['visittype', 'Name', 'Visittype Already Exist', 'SERVICE'],
  ['occasion', 'Name', 'Occasion Already Exist', ''],
])('rejects the name of another %s, but accepts its own', async (page, label, taken, left) => {
  const client = await openClient(`/${page}/edit/1`)
  // Waits for the record to load, as `own` would otherwise be read as an empty text.
  await expect.poll(() => client.valueOf(label)).not.toBe('')
  const own = await client.valueOf(label)
  await client.fill(label, page === 'visittype' ? 'SERVICE' : 'Festival')
  await client.click('Update')
  await client.see(taken)
  await client.click('OK')
  expect(await client.valueOf(label)).toBe(left)
  // The record's own name must pass, because the check for edits looks at other records only.
  await client.fill(label, own)
  await client.click('Update')
  await client.at(page === 'visittype' ? '/visittype' : '/occasion/landing')
})

test('lists active and inactive occasions separately, although the server returns them together', async () => {
  const backend = createBackend()
  for (const active of [true, false])
    backend.insert('occasions', { name: active ? 'Wedding' : 'Engagement', active, entity_id: 1 })
  const client = await openClient('/occasion/landing', { backend })
  await client.see('Wedding')
  expect(client.reads('Engagement')).toBe(false)
  await client.click('Inactive')
  await client.see('Engagement')
  expect(client.reads('Wedding')).toBe(false)
})

test('asks the user to check the list after a lost response, because lead sources may share a name', async () => {
  const client = await openClient('/lead_source/add')
  await client.fill('Lead Source', 'Website')
  client.loseResponse('POST', 'tapi/leadsources')
  await client.click('Submit')
  await client.see('there is a record like this one')
  const names = client.backend.rows('leadsources').map(({ name }) => name)
  // One "Website" existed before and one was saved despite the lost response. A third would mean
  // that the form had sent it again.
  expect(names.filter((name) => name === 'Website')).toHaveLength(2)
})
