import { expect, test } from 'vitest'
import { createBackend } from '../../backend/backend'
import { signIn } from '../../backend/testing'
import { openClient } from '../../test/client'

test('raises, edits, assigns, closes and accepts a ticket without the optional calls of the server', async () => {
  const backend = createBackend({ withProposals: false })
  const admin = await signIn('Administrator', 'acme', backend)
  const vikram = backend.row('users', { email: 'vikram@acme.co' }).id
  const { id: service } = backend.row('service', { name: 'Laptop repair' })
  const departments = backend.rows('department').map(({ id }) => id)
  await admin('PUT', `/tapi/service/${service}`, {
    service: { department_ids: departments, person_incharge: [vikram] },
  })
  const ticket = () => backend.rows('tickets').at(-1)!

  const raiser = await openClient('/ticket/add', { backend })
  await raiser.choose('Service Category', 'Computers')
  await raiser.choose('Service', 'Laptop repair')
  await raiser.fill('Description', 'A key is missing')
  await raiser.attach('Attachments', new File(['A'], 'keys.txt'))
  await raiser.click('Save')
  await raiser.at('/ticket')
  const { id, tkt_id } = ticket()

  await raiser.click(`Edit ${tkt_id}`)
  await raiser.see('They stay as they are')
  await raiser.fill('Description', 'Two keys are missing')
  await raiser.click('Save')
  await raiser.at('/ticket')
  expect(ticket()).toMatchObject({
    description: 'Two keys are missing',
    file_details: [{ file_name: 'keys.txt' }],
    service_dept: departments,
    person_incharge: [vikram],
  })

  const worker = await openClient('/ticket', { as: 'manager', backend })
  await worker.click(`View ${tkt_id}`)
  await worker.click('Assign')
  await worker.choose('Department', 'Select All')
  await worker.choose('User', 'Vikram Nair')
  await worker.click('Submit')
  await worker.see('Ticket Assigned Successfully')
  await worker.click('Closed')
  await worker.fill('Comments', 'Two new keys')
  await worker.click('Submit')
  await worker.see('Ticket Closed Successfully')
  expect(ticket()).toMatchObject({ ticket_status: 'Awaiting response', closed_by: vikram })

  const judge = await openClient(`/ticket/view/${id}`, { backend })
  await judge.click('Confirm')
  await judge.see('Ticket Closed Successfully')
  expect(ticket()).toMatchObject({ ticket_status: 'Closed', cust_status: 'Confirm' })
})
