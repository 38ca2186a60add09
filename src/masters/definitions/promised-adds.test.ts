/*
 * Checks adding a record against a backend created without proposals, where a new record travels
 * through the upload address instead. Both tests lose the response to that upload and then press
 * Add again, to prove that a repeated attempt never creates a second record.
 */
import { expect, test } from 'vitest'
import { createBackend } from '../../../backend/backend'
import { openClient } from '../../../test/client'

// The last two columns are the choices made in the form and the fields they must turn into. A
// target type sends its unit as a list: Rupees becomes `[3]`, and no choice becomes `[null]`.
test.each([
  ['subdepartment', 'sub-department', 'Sub Department', { Department: 'Service' }, { department_id: 2 }],
  ['subdivision', 'sub-division', 'Subdivision', { Division: 'Gold' }, { division_id: 1 }],
  ['target_type', 'target type', 'Target Type', { Uom: 'Rupees' }, { uom_id: [3] }],
  ['target_type', 'target type', 'Target Type', {}, { uom_id: [null] }],
])(
  'saves a new %s once, through its upload, if the server cannot add a single one',
  async (table, one, label, choices, fields) => {
    const client = await openClient(`/${table}`, { backend: createBackend({ withProposals: false }) })
    await client.click(`Add ${one}`)
    await client.fill(label, 'Racks')
    for (const [list, option] of Object.entries(choices)) await client.choose(list, option)
    client.cutOff('POST', `tapi/${table}_upload`)
    await client.click('Add')
    await client.see('This may not have been saved')
    client.reconnect()
    await client.click('Add')
    await client.see('Racks saved')
    await client.beside('Racks')
    // One body in total: the second Add found the record and did not upload it again.
    expect(client.sent('POST', `tapi/${table}_upload`).map(({ body }) => body)).toEqual([
      { [table]: [{ name: 'Racks', ...fields, entity: '1' }] },
    ])
  },
)

test('says that the first attempt was saved if it cannot be corrected, and adds no second record', async () => {
  const client = await openClient('/subdivision', { backend: createBackend({ withProposals: false }) })
  await client.click('Add sub-division')
  await client.fill('Subdivision', 'Racks')
  await client.choose('Division', 'Gold')
  client.cutOff('POST', 'tapi/subdivision_upload')
  await client.click('Add')
  await client.see('This may not have been saved')
  client.reconnect()
  await client.fill('Subdivision', 'Shelves')
  await client.click('Add')
  await client.see('The first attempt was saved, and cannot be changed here')
  await client.click('Add')
  // Each further Add tries to correct the stored record 4 from Racks to Shelves, which makes two
  // PUTs but still a single upload.
  await expect.poll(() => client.sent('PUT', 'tapi/subdivision/4')).toHaveLength(2)
  expect(client.sent('POST', 'tapi/subdivision_upload')).toHaveLength(1)
})
