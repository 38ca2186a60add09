/*
 * Tests how tenants, called clients on the page, are added and edited together with their
 * companies. Each test works through the form as the platform owner and then looks at the rows in
 * the test backend. Many of them change data behind the form's back, through `$papi` or the
 * backend itself, or alter and cut off responses. They show that saving neither adds anything
 * twice nor overwrites what the form did not change or could not load.
 */
import { expect, it } from 'vitest'
import { createBackend, type Row } from '../../../backend/backend'
import { eachRow, withChangedResponse } from '../../../test/changed-response'
import { openClient } from '../../../test/client'
import { until } from '../../../test/person'

const as = 'owner' as const

type Client = Awaited<ReturnType<typeof openClient>>

/** Picks the first day of the month that the calendar shows. */
async function pickFirst(client: Client, label: string) {
  // Looks through the whole document and is called again on each check, because the days appear
  // only after the calendar has opened.
  const days = () => [...document.querySelectorAll<HTMLElement>('.v-date-picker-month__day-btn')]
  await client.click(`Choose a date: ${label}`)
  await until(() => days().length > 0, 'a calendar')
  days()
    .find((day) => day.textContent?.trim() === '1')!
    .click()
}

/**
 * Fills in a new tenant except for the sub-domain and the financial year, which the tests add
 * themselves.
 */
async function fillFirst(client: Client, name: string) {
  await client.click('Add client')
  await client.fill('Company Name', name)
  await client.fill('Person Name', 'Ines Costa')
  await client.fill('Email', 'ines@harbour.co')
  await client.choose('Products', 'Lift care')
  await client.choose('Country', 'India')
  // Choosing the country fills in the time zone. Waiting for it ensures that later steps do not
  // overtake this.
  await expect.poll(() => client.valueOf('Time Zone')).toBe('Asia/Kolkata(UTC +05:30)')
}

/**
 * Reads the stored rows directly, so the result does not depend on what the page shows.
 */
const companiesOf = ({ backend }: Client, id: unknown): Row[] =>
  backend.rows('entities').filter(({ client_id }) => client_id === id)

it('adds a tenant once despite a lost response, and rejects a sub-domain in use', async () => {
  const client = await openClient('/client', { as })
  await fillFirst(client, 'Harbour Works')
  // Matches the existing sub-domain `acme` despite the spaces and capitals. The message about it
  // comes last, after the financial year and the email address have been put right.
  await client.fill('Sub-Domain', ' ACME ')
  await client.click('Save')
  await client.see('please fill financialyear!')
  await client.click('OK')
  await pickFirst(client, 'Financial Year Start')
  await client.fill('Email', 'ines at harbour')
  await client.click('Save')
  await client.see('Enter an email address')
  await client.fill('Email', 'ines@harbour.co')
  await client.click('Save')
  await client.see('Subdomain Already exists!')
  await client.click('OK')
  expect(await client.valueOf('Sub-Domain')).toBe('')

  await client.fill('Sub-Domain', 'harbour')
  // The tenant is stored, but the page does not learn of it.
  client.cutOff('POST', 'api/clients')
  await client.click('Save')
  await client.see('This may not have been saved')
  client.reconnect()
  // The name is changed before the retry. The row that was already stored must take the new name,
  // and its company too, so the retry cannot rely on the company name to recognise the tenant.
  await client.fill('Company Name', 'Harbour Works Ltd')
  await client.click('Save')
  await client.see('Client added successfully!')
  // `toMatchObject` also compares the length of an array, so a second tenant with this sub-domain
  // would fail the test.
  const added = client.backend.rows('clients').filter(({ sub_domain }) => sub_domain === 'harbour')
  expect(added).toMatchObject([{ name: 'Harbour Works Ltd', client_type: 'Single', assets: [] }])
  expect(added).toMatchObject([{ country: 'IN', currency: 'INR', timezone: 'Asia/Kolkata(UTC +05:30)' }])
  expect(companiesOf(client, added[0]!.id)).toMatchObject([
    { name: 'Harbour Works Ltd', country: 'IN', currency: 'INR' },
  ])
})

it('gives the companies of a new group its email address until they get their own', async () => {
  const client = await openClient('/client', { as })
  await client.click('Add client')
  await client.click('Group of Companies')
  await client.fill('No of Companies', '2')
  await client.fill('Email', 'ines@harbour.co')
  await client.fill('Company Email', 'first@harbour.co')
  await client.fill('Email', 'office@harbour.co')
  expect(await client.valueOf('Company Email')).toBe('first@harbour.co')
  await client.click('Company 2')
  await expect.poll(() => client.valueOf('Company Email')).toBe('office@harbour.co')
})

it('adds a company to a group once, and keeps the changes of a colleague', async () => {
  const client = await openClient('/client', { as })
  const { $papi } = await import('@/frame/requests/http')
  // Gives the tenant an asset that the form cannot judge once the products fail to load. The last
  // check expects it to be still there.
  await $papi.put('clients/1', { client: { assets: [2] } })
  // Without the products, the form does not know whether the tenant has lift care.
  client.fail('GET', 'api/product')
  await (await client.beside('Acme Lifts')).click('Edit')
  await expect.poll(() => client.valueOf('Sub-Domain')).toBe('acme')
  await client.click('Single Company')
  // South Plant is still shown, so the click on "Single Company" has not turned the group into one
  // company.
  expect(client.reads('South Plant'), 'the choice is disabled').toBe(true)
  await client.fill('No of Companies', '1')
  await client.click('Save')
  await client.see('Not less than 2')
  expect(client.reads('South Plant')).toBe(true)
  await client.fill('No of Companies', '3')
  await client.click('Company 3')
  await client.fill('Company Name', 'West Plant')
  // Lowering the number hides the third company but must not discard what was typed for it, so
  // raising the number brings West Plant back.
  await client.fill('No of Companies', '2')
  await client.fill('No of Companies', '3')
  await client.see('West Plant')
  // Moves away from West Plant, so that the failed save has to bring it back into view.
  await client.click('North Plant')
  await client.click('Save')
  await client.see('please fill financialyears!')
  await client.click('OK')
  // The company without a financial year is shown again.
  await expect.poll(() => client.valueOf('Company Name')).toBe('West Plant')
  await pickFirst(client, 'Financial Year Start')
  const [acme] = client.backend.rows('clients')
  // A colleague changes the person and adds a company while the form is open. The form knows
  // nothing of either.
  await $papi.put(`clients/${acme!.id}`, { client: { person_name: 'Asha Rao' } })
  client.backend.insert('entities', { name: 'East Plant', client_id: acme!.id })

  // The change arrives but its response is lost. Saving again must not add West Plant a second
  // time.
  client.cutOff('PUT', `api/clients/${acme!.id}`)
  await client.click('Save')
  await client.see('This may not have been saved')
  client.reconnect()
  await client.click('Save')
  await client.see('Client updated successfully!')
  // The sub-domain was not changed, so there is no need to ask whether it is taken.
  expect(client.sent('GET', 'api/clients_domain_exist/acme/domain')).toEqual([])
  // East Plant comes before West Plant because it was inserted before the form was saved.
  expect(companiesOf(client, acme!.id).map(({ name }) => name)).toEqual([
    'North Plant',
    'South Plant',
    'East Plant',
    'West Plant',
  ])
  // The form said 3 companies, but 4 are stored: the two old ones, the colleague's and the new
  // one. The saved number has to count them all.
  expect(client.backend.rows('clients')[0]).toMatchObject({
    person_name: 'Asha Rao',
    noof_companies: 4,
    assets: [2],
  })
})

it('shows the next saved company if the number of companies is raised', async () => {
  // The tenant claims 1 company while two are stored. Raising the number to 2 must reveal South
  // Plant instead of an empty company, which would be saved as a third.
  const fewer = eachRow((tenant) => ({ ...tenant, noof_companies: 1 }))
  const backend = withChangedResponse(createBackend(), 'api/clients/1', fewer)
  const client = await openClient('/client', { as, backend })
  await (await client.beside('Acme Lifts')).click('Edit')
  await client.fill('No of Companies', '2')
  await client.click('South Plant')
  await client.click('Save')
  await client.see('Client updated successfully!')
  expect(companiesOf(client, 1).map(({ name }) => name)).toEqual(['North Plant', 'South Plant'])
})

it.each([null, undefined])(
  'keeps products and assets if the server sends the products as %s',
  async (product_ids) => {
    const known = createBackend()
    // Reads from the backend beneath the changed responses, so it returns the real products.
    const stored = () => known.row('clients', { sub_domain: 'acme' })
    const { id, product_ids: products } = stored()
    const backend = withChangedResponse(
      known,
      `api/clients/${id}`,
      eachRow((tenant) => ({ ...tenant, product_ids })),
    )
    const client = await openClient('/client', { as, backend })
    const { $papi } = await import('@/frame/requests/http')
    await $papi.put(`clients/${id}`, { client: { assets: [2] } })
    await (await client.beside('Acme Lifts')).click('Edit')
    await expect.poll(() => client.valueOf('Sub-Domain')).toBe('acme')
    await client.fill('Person Name', 'Asha Rao')
    await client.click('Save')
    await client.see('Client updated successfully!')
    // The form never saw the products, so it must not save an empty list in their place.
    expect(stored()).toMatchObject({ person_name: 'Asha Rao', product_ids: products, assets: [2] })
  },
)

it('keeps the assets of a tenant when the lift care product is inactive', async () => {
  // Starts on another page, so that the product is already inactive when the tenants' page opens.
  const client = await openClient('/show_list', { as })
  const { $papi } = await import('@/frame/requests/http')
  await $papi.put('clients/1', { client: { assets: [2] } })
  await $papi.put(`product/${client.backend.row('product', { code: 'MIROVANE_FMS' }).id}/inactivate`)
  await client.goTo('/client')
  await (await client.beside('Acme Lifts')).click('Edit')
  await expect.poll(() => client.valueOf('Sub-Domain')).toBe('acme')
  await client.fill('Person Name', 'Asha Rao')
  await client.click('Save')
  await client.see('Client updated successfully!')
  // Without the active product the form has no reason to show assets, yet saving another field
  // must leave them alone.
  expect(client.backend.row('clients', { id: 1 })).toMatchObject({ person_name: 'Asha Rao', assets: [2] })
})
