/*
 * Checks how accounts and leads are converted and how their forms behave. The first test calls the
 * conversions directly. The others open a page of the client, act on it by the labels that a user
 * sees, and then check the messages, the requests sent or the stored rows.
 */
import { expect, test } from 'vitest'
import { createBackend } from '../../../backend/backend'
import { openClient } from '../../../test/client'
import { accountBody, toAccount } from './account'
import { leadBody, toLead } from './lead'

test('sends untouched fields as they were loaded, in a fixed order', () => {
  // The empty string must come back as '' and not as null, because only null and missing values
  // are replaced.
  const shipping = {
    s_country: 'IN',
    s_state: 'RJ',
    s_city: null,
    s_street1: null,
    s_street2: '',
    s_zipcode: null,
  }
  const account = {
    account_name: 'Aurum',
    user_id: 4,
    no_of_emp: 12,
    remarks: null,
    attachment: null,
    ...shipping,
  }
  expect(accountBody(toAccount(account))).toMatchObject(account)
  // The record holds `industry` as a list, but `Lead` holds one value: [3] is read as 3 and sent
  // as [3] again.
  const lead = {
    name: 'Rita',
    industry: [3],
    no_of_emp: 7,
    lead_remark: 'Calls back',
    person: null,
    state: 'RJ',
  }
  expect(leadBody(toLead(lead))).toMatchObject(lead)

  // Keeps the key order of the body, not that of `members`, so the comparisons below fail if two
  // fields change places.
  const order = (body: object, ...members: string[]) =>
    Object.keys(body).filter((name) => members.includes(name))
  // The two addresses alternate by field: `b_country`, `s_country`, then `b_state`.
  const ofAccount = ['website', 'industry', 'remarks', 'b_country', 's_country', 'b_state', 'attachment']
  expect(order(accountBody(toAccount(account)), ...ofAccount)).toEqual(ofAccount)
  const ofLead = ['person', 'new_lead_name', 'fees', 'industry', 'lead_remark', 'country', 'attachment']
  expect(order(leadBody(toLead(lead)), ...ofLead)).toEqual(ofLead)
})

test('rejects the name of another account, and asks for a new state and city after a change of country', async () => {
  const client = await openClient('/crm/edit/1')
  // Polls until the stored city is shown, so that typing starts on a loaded form.
  await expect.poll(() => client.valueOf('City')).toBe('New Delhi')
  await client.fill('Account name', 'GREEN valley clinics')
  await client.click('Update')
  await client.see('Name Already Exist')
  await client.click('OK')
  await client.fill('Account name', 'Harbour Hotels')
  await client.choose('Country', 'Japan')
  await client.click('Update')
  await client.see('Field is required')
  // Covers both clicks on Update: neither the name that is taken nor the emptied fields may lead
  // to a request.
  expect(client.sent('PUT', 'tapi/crm_account/1')).toEqual([])
})

test('requires a company for a lead, and saves it once despite a lost response', async () => {
  const backend = createBackend()
  const client = await openClient('/lead_add', { backend })
  // There already is a lead of this name, but it is someone else.
  await client.fill('Contact name', 'Tara Nair')
  await client.click('Add')
  await client.see('Choose a company or enter a new one')
  await client.fill('New company', 'Nair Mills')
  await client.choose('Rating', 'Warm')
  expect(client.reads('Choose a company')).toBe(false)
  // Has to come before the click, which sends the request.
  client.loseResponse('POST', 'api/client_leads')
  await client.click('Add')
  await client.at('/lead_landing')
  await client.see('Nair Mills')
  // Arrays must also match in length, so a second POST of the lead would fail here.
  expect(client.sent('POST', 'api/client_leads')).toMatchObject([
    {
      body: {
        clienlead: { name: 'Tara Nair', new_lead_name: 'Nair Mills', lead_rating: 'Warm', entity: '1' },
      },
    },
  ])
  expect(backend.rows('client_leads').map(({ new_lead_name }) => new_lead_name)).toEqual([
    'Skyline Offices',
    'Mathew and Sons',
    'Nair Mills',
  ])
})

test('saves an individual as a lead without a company', async () => {
  const client = await openClient('/lead_add')
  await client.fill('Contact name', 'Ravi Menon')
  // Stands in for the company that the form asks for in the test above.
  await client.click('Individual')
  await client.click('Add')
  await client.at('/lead_landing')
  await client.see('Ravi Menon')
})
