/*
 * Runs the partner page as the platform owner against a test backend. The tests follow the path
 * from the form through the checks to the request, and then compare what was sent or stored. They
 * cover editing, approving and adding, including a save whose response is lost.
 */
import { expect, it } from 'vitest'
import { openClient } from '../../../test/client'

const as = 'owner' as const

it('edits a partner without sending the industries, and checks the email address only if it has changed', async () => {
  const client = await openClient('/partner', { as })
  const partner = client.backend.row('partners', { name: 'Om Prakash' })
  await (await client.beside('Om Prakash')).click('Edit')
  await expect.poll(() => client.valueOf('Email')).toBe('om@liftwise.co')
  await client.fill('Contact', '9811111111')
  await client.click('Save')
  await client.see('Partner updated successfully!')
  // The address is the one the partner was opened with, so saving must not ask whether it is
  // taken.
  expect(client.sent('GET', 'api/validate_common_users/om%40liftwise.co')).toEqual([])
  const [sent] = client.sent('PUT', `api/partners/${partner.id}`)
  // `toEqual` compares the whole body, so the test also fails if `industry` or `company_name` is
  // sent.
  expect(sent!.body).toEqual({
    partner: {
      name: 'Om Prakash',
      email: 'om@liftwise.co',
      country: 'IN',
      currency: 'INR',
      timezone: 'Asia/Kolkata(UTC +05:30)',
      contact: '9811111111',
      created_by: '1',
    },
  })

  await (await client.beside('Om Prakash')).click('Edit')
  await expect.poll(() => client.valueOf('Email')).toBe('om@liftwise.co')
  // This address is already in use. After the message is closed, the field is expected to be
  // empty.
  await client.fill('Email', 'owner@mirovane.co')
  await client.click('Save')
  await client.see('E-Mail ID exists!')
  await client.click('OK')
  expect(await client.valueOf('Email')).toBe('')
})

it('approves a partner once, and notifies them by email', async () => {
  const client = await openClient('/partner', { as })
  // A partner who is already approved has no button for it.
  expect((await client.beside('Nadia Rao')).offers('Approve')).toBe(false)
  await (await client.beside('Om Prakash')).click('Approve')
  await (await client.beside('The partner will be notified by email')).click('Approve')
  await client.see('Partner Approved successfully')
  // The button disappears only after the list has been updated, hence the polling.
  await expect.poll(async () => (await client.beside('Om Prakash')).offers('Approve')).toBe(false)
  expect(client.backend.rows('mails', 'admin')).toMatchObject([
    { kind: 'partner_approved', to: ['om@liftwise.co'] },
  ])
})

it('adds a partner once despite a lost response, and rejects an email address in use', async () => {
  const client = await openClient('/partner', { as })
  await client.click('Add partner')
  await client.fill('Name', 'Ines Costa')
  // The leading space and the capitals must not hide that this is the address of Om Prakash.
  await client.fill('Email', ' OM@liftwise.co')
  await client.click('Save')
  await client.see('E-Mail ID exists!')
  await client.click('OK')
  await client.fill('Email', 'ines@harbour.co')
  // The partner is stored although the response never arrives. The second save has to find that
  // record by name, email address and company name, and update it instead of adding another.
  client.cutOff('POST', 'api/partners')
  await client.click('Save')
  await client.see('This may not have been saved')
  client.reconnect()
  await client.click('Save')
  await client.see('Partner added successfully!')
  expect(client.backend.rows('partners').filter(({ name }) => name === 'Ines Costa')).toHaveLength(1)
  expect((await client.beside('Ines Costa')).offers('Approve')).toBe(true)
})
