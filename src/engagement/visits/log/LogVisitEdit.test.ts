import { expect, test } from 'vitest'
import { createBackend } from '../../../../backend/backend'
import { openClient } from '../../../../test/client'

test('updates the report data when a logged visit is edited', async () => {
  const backend = createBackend()
  const { id } = backend.row('clientvisits', { contact_person: 'Nikhil Sen' })
  const client = await openClient(`/logvisit/edit/${id}`, { backend })
  await client.fill('Company', 'Sunrise Homes')
  await client.click('Save')
  await client.at('/logvisit')
  expect(client.sent('GET', 'tapi/visits_report_vitalscope_getby_visitId')[0]!.query.get('visit_id')).toBe(
    String(id),
  )
})
