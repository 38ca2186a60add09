/*
 * Tests customers from the request bodies up to whole journeys through the pages. The first test
 * calls the body functions directly. The others open a client on a page, act as a user would, and
 * then check the screen, the rows in the backend or the requests that were sent. Several break a
 * request on purpose to show that a retry neither duplicates nor loses a record.
 */
import { expect, test } from 'vitest'
import { createBackend } from '../../../backend/backend'
import { signIn } from '../../../backend/testing'
import { openClient } from '../../../test/client'
import { changedCustomerBody, newCustomerBody, toBilling, toCustomer } from './customer'

// `toCustomer` turns missing fields into null, so `email` and `employee_id` are expected as null
// although the input lacks them.
test('sends sales fields only for tenants that use them, and null for empty fields', () => {
  const customer = toCustomer({ name: 'Aurum', ucc_name: 'AU', division_id: 2, state: 'DL' })
  const origin = { type: 'Vendor', entity: '3', user: '7' }
  const general = newCustomerBody(customer, { ...origin, withSales: false })
  expect(general).toMatchObject({ name: 'Aurum', email: null, state: 'DL', entity_id: '3', type: 'Vendor' })
  expect(general).not.toHaveProperty('ucc_name')
  // With sales data the entity is sent as `entity`, without it as `entity_id`. Each body must
  // contain just one of the two keys.
  const sales = newCustomerBody(customer, { ...origin, withSales: true })
  expect(sales).toMatchObject({ entity: '3', ucc_name: 'AU', division_id: 2, employee_id: null })
  expect(sales).not.toHaveProperty('entity_id')

  // The billing entry has only a city, so `toBilling` sets the other six fields to null, and the
  // body returns them under their `billing_` names.
  const changed = changedCustomerBody(customer, toBilling([{ billing_city: 'Pune' }]), '7')
  expect(changed.billing_details).toEqual([
    expect.objectContaining({ billing_city: 'Pune', billing_country: null, billing_pincode: null }),
  ])
  for (const member of ['type', 'entity', 'entity_id']) expect(changed).not.toHaveProperty(member)
})

// The older customer has the name that is typed first, so a lookup by name alone could mistake it
// for the record of the lost request. `customerAdder` prevents this with the list of customers
// known before.
test('saves a customer once despite a lost response, and does not overwrite an older one of the same name', async () => {
  const backend = createBackend()
  const older = backend.insert('customer', { name: 'Hill Top Hotel', type: 'Customer', entity_id: 1 })
  const client = await openClient('/customer/add/Customer', { backend })
  await client.fill('Name', 'Hill Top Hotel')
  client.cutOff('POST', 'tapi/customer')
  await client.click('Add')
  await client.see('This may not have been saved')
  client.reconnect()
  // The name changes before the retry, so the second attempt must end in one record with the new
  // name, not in one record for each name.
  await client.fill('Name', 'Hill Top Hotel Pune')
  await client.click('Add')
  await client.at('/customer')
  await client.see('Hill Top Hotel Pune')
  // The prefix matches both the first and the corrected name. A record left over from the first
  // attempt would therefore appear as a third row.
  const customers = backend.rows('customer').filter(({ name }) => String(name).startsWith('Hill Top'))
  expect(customers).toEqual([older, expect.objectContaining({ name: 'Hill Top Hotel Pune' })])
})

test('keeps a customer selected for a survey while the email address is corrected', async () => {
  const client = await openClient('/customer/survey/1/Customer/Once')
  await client.see('Sunrise Towers')
  await client.click('Select all')
  await client.see('Send to 2')
  await client.click('Edit Sunrise Towers')
  await client.at('/customer/edit/1')
  // Waits until the stored address is in the form. Filling the field earlier could let the loaded
  // record replace the typed text.
  await expect.poll(() => client.valueOf('Email')).toBe('office@sunrise.co')
  // An address without an @ is refused, so the page stays open and the same form can be corrected.
  await client.fill('Email', 'sunrise.co')
  await client.click('Save')
  await client.see('Check the email address')
  await client.click('ok')
  await client.fill('Email', 'hello@sunrise.co')
  await client.click('Save')
  await client.at('/customer/survey/1/Customer/Once')
  await client.see('hello@sunrise.co')
  // The selection still counts two customers after the visit to the edit page, and the list shows
  // the new address.
  await client.see('Send to 2')
})

test('lists and adds vendors', async () => {
  const client = await openClient('/customer')
  await client.click('Vendors')
  await client.click('Add vendor')
  await client.at('/customer/add/Vendor')
  await client.fill('Name', 'Cable Works')
  await client.click('Add')
  await client.see('Cable Works added')
  // `customersPath` puts any kind other than "Customer" into the query, so the user returns to the
  // list of vendors.
  await client.at('/customer?kind=Vendor')
  await client.see('Showing 1 to 2 of 2 entries')
})

// Three customers take three courses: one gets the survey at once, one after a retry, and one
// never, for lack of an email address. The retry must not save a recipient again.
test('sends a survey to the selected customers, and lets the user retry for those who did not get it', async () => {
  const backend = createBackend()
  const admin = await signIn('Administrator', 'acme', backend)
  const customer = { name: 'No Address', type: 'Customer', entity_id: 1, active: true }
  await admin('POST', '/tapi/customer', { customer })
  const client = await openClient('/customer/survey/1/Customer/Once', { backend })
  await client.see('No Address')
  await client.click('Select all')
  const entity = 'North%20Plant'
  // The path follows the order in `trigger`: email, customer, survey, entity and entity name. The
  // `path` tag encodes the values, hence `%40` and `%20`.
  client.fail('GET', `tapi/survey_trigger/office%40sunrise.co/1/1/1/${entity}`)
  // The recipient is saved although its response is lost. `findLost` then finds it in the survey's
  // list, so the customer still counts as asked.
  client.loseResponse('POST', 'tapi/survey_campaigns')
  await client.click('Send to 3')
  await client.click('Send')
  await client.see('1 customer got the survey.')
  await client.see('Sunrise Towers (office@sunrise.co)')
  await client.see('No Address (no email)')
  await client.click('Stay here')
  // Only the two missed customers are still selected. The one already saved as a recipient skips
  // `writeDown` and just gets the email, which leaves the one without an address as missed.
  await client.click('Send to 2')
  await client.click('Send')
  await client.see('1 customer did not get it')

  // Two recipients in two rounds mean one request each. A third entry would show that the retry
  // had saved someone twice.
  const asked = client.sent('POST', 'tapi/survey_campaigns')
  expect(asked.map(({ body }) => (body as { survey_campaign: object }).survey_campaign)).toEqual([
    expect.objectContaining({ email: 'office@sunrise.co', customer_id: 1, assignment_type: 'Once' }),
    expect.objectContaining({ email: 'admin@lakeview.co', customer_id: 2, subdomain: 'acme' }),
  ])
  // Each round of sending publishes the survey once, so two rounds give two requests.
  expect(client.sent('PUT', 'tapi/surveys/1')).toHaveLength(2)
})

// On the second visit `findWaiting` finds the recipient from the first one, so `writeDown` has
// nothing to save and only the email is sent again.
test('only emails a customer again who has a survey, but has not answered it', async () => {
  const client = await openClient('/customer/survey/1/Customer/Once')
  for (const visit of ['first', 'second']) {
    await client.see('Sunrise Towers')
    await client.click('Select Sunrise Towers')
    await client.click('Send to 1')
    await client.click('Send')
    await client.see('1 customer got the survey.')
    await client.click('Go to surveys')
    await client.at('/survey')
    if (visit === 'first') await client.goTo('/customer/survey/1/Customer/Once')
  }
  // Two visits give one saved recipient, but two emails.
  expect(client.sent('POST', 'tapi/survey_campaigns')).toHaveLength(1)
  const { id } = client.backend.row('customer', { name: 'Sunrise Towers' })
  const email = `tapi/survey_trigger/office%40sunrise.co/${id}/1/1/North%20Plant`
  expect(client.sent('GET', email)).toHaveLength(2)
})

test('leaves out customers who have already answered a survey', async () => {
  const backend = createBackend()
  const { id: customer_id, email } = backend.row('customer', { name: 'Sunrise Towers' })
  // A recipient with a `count` of 1 is treated as having answered.
  backend.insert('survey_campaigns', { survey_id: 1, customer_id, email, type: 'Customer', count: 1 })
  const client = await openClient('/customer/survey/1/Customer/Once', { backend })
  await client.see('Sunrise Towers')
  await client.click('Select Sunrise Towers')
  await client.click('Send to 1')
  const dialog = await client.beside('Already answered: 1')
  // Nobody is left to send to, so the dialog does not offer the button.
  expect(dialog.offers('Send')).toBe(false)
  await dialog.click('Cancel')
  await client.click('Select Lake View')
  // The button counts everyone selected, including the customer who has answered. The dialog then
  // reduces the two to one.
  await client.click('Send to 2')
  await client.see('1 customer will get')
  await client.click('Send')
  await client.see('1 customer got the survey.')
  // A customer left out for having answered is not reported as missed.
  expect(client.reads('did not get it')).toBe(false)
  expect(client.sent('POST', 'tapi/survey_campaigns')).toHaveLength(1)
})

// The upload has the same name and email but no customer id, so `findWaiting` can take it for the
// customer's own record. If the server then refuses the email, `mail` saves the customer as a
// recipient and sends it again.
test('adds a customer to a survey that went to the same person without the list of customers', async () => {
  const backend = createBackend()
  const { id, name, email } = backend.row('customer', { name: 'Sunrise Towers' })
  const admin = await signIn('Administrator', 'acme', backend)
  const survey_customer_upload = { name, email, survey_id: 1 }
  await admin('POST', '/tapi/survey_customer_uploads', { survey_customer_upload })
  const client = await openClient('/customer/survey/1/Customer/Once', { backend })
  await client.see('Sunrise Towers')
  await client.click('Select Sunrise Towers')
  await client.click('Send to 1')
  await client.click('Send')
  await client.see('1 customer got the survey.')
  // The newest recipient must carry the customer's id, which the upload lacks.
  expect(backend.rows('survey_campaigns').at(-1)).toMatchObject({ customer_id: id })
})

test('lets the user choose an address even if the server does not list countries', async () => {
  const backend = createBackend({ withProposals: false })
  const client = await openClient('/customer/add/Customer', { backend })
  await client.fill('Name', 'Hill Top Hotel')
  for (const [field, place] of [
    ['Country', 'India'],
    ['State', 'Maharashtra'],
    ['City', 'Pune'],
  ] as const)
    await client.choose(field, place)
  await client.click('Add')
  await client.at('/customer')
  // The user picks "India" by name, but the record stores its code.
  expect(backend.row('customer', { name: 'Hill Top Hotel' })).toMatchObject({ country: 'IN' })
})
