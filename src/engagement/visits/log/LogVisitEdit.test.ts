/*
 * Edits logged visits through the page and checks the outcome on both sides: the report request
 * carries the visit's id, and an email without a valid form survives a save as long as it is left
 * alone.
 */
import { expect, test } from 'vitest'
import { $tenant } from '@/frame/requests/http'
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

test('keeps an old email that is no address, but rejects a new one', async () => {
  const client = await openClient('/logvisit')
  // Looks the row up again on each call, so the checks after a save compare the current record.
  const visit = () => client.backend.row('clientvisits', { contact_person: 'Nikhil Sen' })
  const { id } = visit()
  // Bypasses the form, so that the page loads an email it has not checked itself.
  await $tenant.put(`clientvisits/${id}`, { clientvisits: { email: 'none' } })
  await client.goTo(`/logvisit/edit/${id}`)
  await client.fill('Location', 'Pune')
  await client.click('Save')
  // Reaching the list shows that the save went through, so the row is read only after this.
  await client.at('/logvisit')
  expect(visit()).toMatchObject({ email: 'none', location: 'Pune' })

  await client.goTo(`/logvisit/edit/${id}`)
  await client.fill('Email', 'das@')
  await client.click('Save')
  await client.see('Enter an email address')
  expect(visit().email).toBe('none')
})
