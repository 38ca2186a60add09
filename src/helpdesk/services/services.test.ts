/*
 * Runs the forms for services and their categories in a test client, and checks the rows that
 * reach the test backend. Some tests replace the backend's handler or make requests fail, to see
 * how the forms deal with lost or incomplete responses. Others open the form with a template in
 * the address, or upload a sheet. Fixed ids and names such as "Computers" or "Rooms" refer to
 * records that the backend has from the start.
 */
import { expect, test } from 'vitest'
import { createBackend } from '../../../backend/backend'
import { openClient } from '../../../test/client'

test('rejects a name in use, and saves a service once despite a lost response, with its limits in seconds', async () => {
  const client = await openClient('/service/add')
  await client.fill('Service', 'Laptop repair')
  // Only the name is filled in so far, and the name in use is reported nonetheless.
  await client.click('Add')
  await client.see('service Already Exist')
  await client.click('OK')
  await client.fill('Service', 'Phone repair')
  await client.choose('Service Category', 'Computers')
  await client.choose('Department', 'Service')
  await client.fill('SLA for Response', '1.5')
  await client.choose('Response Type', 'Hours')
  await client.fill('SLA for Resolution', '-2')
  await client.see('Not less than 0')
  // In floating point, 1.1 × 3600 is slightly more than 3960, so the expected whole number also
  // tests the rounding.
  await client.fill('SLA for Resolution', '1.1')
  await client.click('Add')
  await client.see('Choose minutes, hours or days')
  await client.choose('Resolution Type', 'Hours')
  // The client loses the answer to this request, so it cannot know whether the service was saved.
  client.cutOff('POST', 'tapi/service')
  await client.click('Add')
  await client.see('This may not have been saved')
  client.reconnect()
  // The name changes between the two attempts. The second one must update the service if the first
  // one was stored, and not add another.
  await client.fill('Service', 'Phone repairs')
  await client.click('Add')
  await client.at('/service')
  // The prefix matches the old and the new name, so a duplicate from the first attempt would be
  // counted.
  const added = client.backend.rows('service').filter(({ name }) => String(name).startsWith('Phone repair'))
  expect(added).toHaveLength(1)
  expect(added[0]).toMatchObject({
    name: 'Phone repairs',
    sla_response_tme: 5400,
    sla_reslove_tme: 3960,
    assign_type: false,
    user_flag: false,
    adopt_date: null,
    master_template_id: 0,
  })
})

test('requires an active department for a category, and keeps the entries while one is added', async () => {
  const client = await openClient('/servicecategory/edit/1')
  await expect.poll(() => client.valueOf('Service Category')).toBe('Computers')
  // Opens the dialog, runs the steps in order, and waits until the dialog is gone, so that the
  // next step acts on the form again.
  const addDepartment = async (...steps: (() => Promise<void>)[]) => {
    await client.click('Add Department')
    for (const step of steps) await step()
    await expect.poll(() => client.reads('Add Department')).toBe(false)
  }
  await client.fill('Service Category', 'Machines')
  await addDepartment(
    () => client.fill('Department', 'Tools'),
    async () => (await client.beside('Add Department')).click('Add'),
  )
  await client.see('Tools')
  // Cancelling a second dialog must not clear the department that the first one selected, nor the
  // changed name.
  await addDepartment(async () => (await client.beside('Add Department')).click('Cancel'))
  await client.click('Update')
  await client.at('/servicecategory')
  const tools = client.backend.row('department', { name: 'Tools' })
  expect(client.backend.rows('service_category')[0]).toMatchObject({
    name: 'Machines',
    department_id: tools.id,
  })

  // An inactive department cannot stay selected. The category that refers to it therefore opens
  // without a valid department, and the update must stop before a request is sent.
  const closed = client.backend.insert('department', { name: 'Closed', entity_id: 1, active: false })
  const orphan = { name: 'Orphan', department_id: closed.id, entity_id: 1 }
  const { id } = client.backend.insert('service_category', orphan)
  await client.goTo(`/servicecategory/edit/${id}`)
  await expect.poll(() => client.valueOf('Service Category')).toBe('Orphan')
  await client.click('Update')
  await client.see('Please Select Department')
  expect(client.sent('PUT', `tapi/service_category/${id}`)).toEqual([])
})

test('adds a sub-department from the form of a service, and selects its department too', async () => {
  const backend = createBackend()
  // The original handler is taken out first, because the replacement below calls it.
  const { handle } = backend
  backend.handle = async (request) => {
    // The request is handled before the rows are read, so the last sub-department is the one that
    // was just added.
    const answer = await handle(request)
    if (request.method !== 'POST' || !request.url.endsWith('tapi/subdepartment')) return answer
    // A real response may contain only the id of the new record.
    const { id } = backend.rows('subdepartment').at(-1)!
    return { ...answer, body: JSON.stringify({ data: { id } }) }
  }
  const client = await openClient('/service/edit/2', { backend })
  await expect.poll(() => client.valueOf('Service')).toBe('New account')
  await client.fill('Service', 'Newer account')
  await client.click('Add Sub Department')
  const dialog = await client.beside('Add Sub Department')
  await dialog.fill('Sub Department', 'Night shift')
  await dialog.choose('Department', 'Service')
  await dialog.click('Add')
  await client.see('Night shift')
  await client.click('Update')
  await client.at('/service')
  const added = client.backend.row('subdepartment', { name: 'Night shift' })
  // Department 5 was selected before. The department of the new sub-department is added to it and
  // does not replace it.
  expect(client.backend.rows('service')[1]).toMatchObject({
    name: 'Newer account',
    subdepartment_ids: [added.id],
    department_ids: [5, added.department_id],
  })
})

test('selects a new sub-department by its name and department if the response does not contain it', async () => {
  const backend = createBackend({ withProposals: false })
  // A sub-department with the same name in another department. One is inserted before the upload
  // and one after it, so neither the first nor the last match by name is the right one.
  const addElsewhere = () =>
    backend.insert('subdepartment', { name: 'Night shift', department_id: 5, entity_id: 1 })
  const { handle } = backend
  backend.handle = async (request) => {
    const answer = await handle(request)
    if (!request.url.endsWith('tapi/subdepartment_upload')) return answer
    addElsewhere()
    // The empty body leaves the form without an id, so it has to look for the new record in the
    // list.
    return { ...answer, body: '{}' }
  }
  addElsewhere()
  const client = await openClient('/service/add', { backend })
  await client.fill('Service', 'Security')
  await client.choose('Service Category', 'Computers')
  await client.click('Add Sub Department')
  const dialog = await client.beside('Add Sub Department')
  await dialog.fill('Sub Department', 'Night shift')
  await dialog.choose('Department', 'Service')
  await dialog.click('Add')
  await client.missAfterwards('Add Sub Department')

  // The form also closes if the new record cannot be found, so that no one adds it again.
  await client.click('Add Sub Department')
  await (await client.beside('Add Sub Department')).fill('Sub Department', 'Day shift')
  // The record is saved, but the list cannot be read afterwards, so the form cannot select it.
  client.fail('GET', 'tapi/subdepartment')
  await (await client.beside('Add Sub Department')).click('Add')
  await client.see('Day shift saved')
  await client.missAfterwards('Add Sub Department')

  await client.click('Add')
  await client.at('/service')
  const added = backend.row('subdepartment', { name: 'Night shift', department_id: 2 })
  // Only "Night shift" of department 2 is selected. "Day shift" was saved but never found, so it
  // is missing here.
  expect(backend.rows('service').at(-1)).toMatchObject({ subdepartment_ids: [added.id], department_ids: [2] })
})

test("fills in the form from a template, finds its category by name, and keeps the user's changes", async () => {
  const times = 'sl_response=2&sl_response_timespan=hrs&assign_type=true&masterId=7'
  // The address has both a category id and a name. The name decides, and "rooms" finds "Rooms"
  // despite the small letter.
  const template = `name=Tyre+change&service_category=1&category_name=rooms&${times}`
  const client = await openClient(`/service/add?flag=Adoption&${template}`)
  await client.see('Rooms')
  await client.fill('Service', 'Wheels')
  // Opening and cancelling this dialog must not fill in the template again, which would replace
  // "Wheels" with "Tyre change".
  await client.click('Add Service Category')
  await (await client.beside('Add Service Category')).click('Cancel')
  await client.click('Add')
  await client.see('Service saved')
  // The response limit of 2 hours is stored as 2 × 3600 = 7200 seconds.
  expect(client.backend.rows('service').at(-1)).toMatchObject({
    service_category_id: client.backend.row('service_category', { name: 'Rooms' }).id,
    name: 'Wheels',
    sla_response_tme: 7200,
    assign_type: true,
    adopt_date: expect.any(String),
  })
})

test('names the category of a template that the organisation does not have, until one is chosen', async () => {
  const client = await openClient(
    '/service/add?flag=Adoption&name=Tyre+change&category_name=Tyres&masterId=7',
  )
  // The form keeps showing the name from the template, because there is no record to select. The
  // note goes away as soon as the user chooses a category.
  await client.see('"Tyres", does not exist here yet')
  await client.choose('Service Category', 'Rooms')
  await client.missAfterwards('does not exist here yet')
})

test('uploads services one by one if the server cannot take them all at once', async () => {
  const backend = createBackend({ withProposals: false })
  const client = await openClient('/service', { backend })
  await client.click('Upload')
  const headings = 'Name,Service_category,Department,Sub_departments,Person_incharge'
  // The cell for sub-departments is left empty. The upload accepts this although the column itself
  // is required.
  const sheet = `${headings}\nLamps,Rooms,Service,,Asha Rao`
  await client.attach('Excel workbook', new File([sheet], 'services.csv', { type: 'text/csv' }))
  await client.see('1 of 1 saved')
  const service = backend.row('service', { name: 'Lamps' })
  // The sheet gives no time limits and names one department, which leads to a limit of 0 and no
  // `user_flag`.
  expect(service).toMatchObject({ assign_type: false, user_flag: false, sla_reslove_tme: 0 })
  expect(service.person_incharge).toEqual([backend.row('users', { email: 'asha@acme.co' }).id])
})

// Changes the person in charge of an existing service, and expects the message after saving to
// limit the change to new tickets.
test('says that a new person in charge does not get tickets that are already waiting', async () => {
  const client = await openClient('/service/edit/2')
  await expect.poll(() => client.valueOf('Service')).toBe('New account')
  await client.choose('Department', 'Select All')
  await client.choose('Person Incharge', 'Vikram Nair')
  await client.click('Update')
  await client.see('Service saved. The new "Person Incharge" only applies to new tickets.')
})
