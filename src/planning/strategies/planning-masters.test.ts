/*
 * Checks the two masters that group strategies, objectives and strategy groups. The first test
 * calls the `report` of their add forms and compares the events for the page that embeds the form.
 * The second takes objectives through adding, renaming and a workbook upload with a retry, and
 * ends with the stored records.
 */
import { expect, it, test } from 'vitest'
import { openClient } from '../../../test/client'
import { session } from '@/frame/session/session'
import { makeSheet } from '@/kit/values/sheets'
import type { HostEvent, StoredRecord } from '@/frame/masters/definition'
import { objective, strategyGroup } from './planning-masters'

const saved = { id: 5 } as StoredRecord

// The order of events matters. After saving, the record is reported before the dialog closes;
// after cancelling, the dialog closes first. On `/business_plan`, a strategy group sends no
// `closeDialog`.
test.each<[string, typeof objective, StoredRecord | null, boolean, string, HostEvent[]]>([
  ['a new objective', objective, saved, true, '/set_strategy', [['ObjSaved', 5], ['closeDialog']]],
  ['one whose id is not known', objective, null, true, '/set_strategy', [['closeObj'], ['closeDialog']]],
  ['a cancelled one', objective, null, false, '/set_strategy', [['closeDialog'], ['closeObj']]],
  ['a new group', strategyGroup, saved, true, '/set_strategy', [['StrgySaved', 5], ['closeDialog']]],
  ['a new group for goals', strategyGroup, saved, true, '/business_plan', [['StrgySaved', 5]]],
  ['a cancelled group for goals', strategyGroup, null, false, '/business_plan', [['closeStrgy']]],
])('an embedded form reports %s', (_, master, record, isSaved, page, events) => {
  expect(master.add!.report!(record, page, isSaved)).toEqual(events)
})

it('adds, renames and uploads objectives, with a record for each spelling', async () => {
  const client = await openClient('/objective/add')
  await client.fill('Objective', 'Grow Revenue')
  await client.click('Add')
  await client.see('Objective Already Exist')
  await client.click('OK')
  // The name is also part of the address that checks for duplicates, so its slash must not split
  // that address.
  await client.fill('Objective', 'Open / Pune')
  await client.click('Add')
  await client.at('/objective')
  const added = client.backend.rows('objectives').at(-1)!
  // The first request already has the accepted name, so the duplicate was not sent.
  expect(client.sent('POST', 'tapi/objectives')[0]!.body).toMatchObject({
    objective: { name: 'Open / Pune', active: true, entity: '1' },
  })

  await client.goTo(`/objective/edit/${added.id}`)
  await client.fill('Objective', 'Open Pune')
  await client.click('Update')
  await client.at('/objective')

  client.fail('POST', 'tapi/objectives')
  await client.click('Upload')
  // The repeated "One" is dropped, which leaves three records. The other two names differ in a
  // capital and a space, and both stay.
  const rows = ['One', 'The  two', 'One', 'the two'].map((name) => ({ name }))
  const sheet = await makeSheet([{ text: 'Name', value: 'name' }], rows)
  await client.attach('Excel workbook', new File([sheet], 'objectives.xlsx'))
  await client.see('1 of 3 were not saved')
  // In another window, the user has switched to another entity.
  session.store({ ENTITY_ID: '2' })
  await client.click('Send these again')
  await client.see('3 of 3 saved')
  await client.see(
    'These names differ only in capitals or spaces, and count as separate records: The two the two',
  )
  // These are the renamed objective and the three uploaded ones. They are sorted because the
  // retried row is stored last.
  const stored = client.backend.rows('objectives').slice(-4)
  expect(stored.map(({ name }) => name).sort()).toEqual(['One', 'Open Pune', 'The  two', 'the two'])
  // The retry keeps entity 1, with which the upload began, despite the switch to 2.
  expect(stored.map(({ entity_id }) => entity_id)).toEqual([1, 1, 1, 1])
})
