/*
 * Adds lifts through the form as a user would and checks the rows that reach the backend.
 * `fillLift` completes the first step from the customer on, and `liftsWith` finds the stored lift
 * by its reference. The tests follow a lift through its steps, with lost responses, refused lists
 * and numbers already taken. Where a request has to fail from the start, the client first opens
 * another page.
 */
import { expect, test } from 'vitest'
import { $api } from '@/frame/requests/http'
import { createBackend } from '../../../backend/backend'
import { openClient } from '../../../test/client'
import { withOtherForms } from '../../../test/other-forms'

type Client = Awaited<ReturnType<typeof openClient>>

/**
 * Compares with the stored reference, not the typed one: an LO number entered as 0777 has to be
 * looked up as 777.
 */
const liftsWith = ({ backend }: Client, reference: string) =>
  backend.rows('lift').filter((lift) => lift.reference_type_value === reference)

async function fillLift(client: Client, reference = '0777') {
  await client.choose('Customer', 'Pink Plaza')
  await client.choose('Building', 'Plaza')
  await fillRest(client, reference)
}

/**
 * Fills in what follows the building. It is separate from `fillLift` for pages that already know
 * the customer and the building. The reference type is chosen before its value, and the type is LO
 * unless a test changes it afterwards.
 */
async function fillRest(client: Client, reference: string) {
  await client.choose('Block', 'A')
  await client.choose('Location', 'Malviya Nagar')
  await client.choose('Route', 'Jaipur 1')
  await client.choose('Reference Type', 'LO')
  await client.fill('Ref. Type Value', reference)
  await client.choose('Lift Category', 'Geared')
  await client.choose('Drive Type', 'Traction')
  await client.choose('Highway Landing Type', 'Opposite')
  // Grouping commas are dropped on saving: 18,00,000 is stored as 1800000.
  await client.fill('Sales TCV', '18,00,000')
  await client.fill('Material Delivery Date', '01-03-2020')
  await client.fill('Customer Handover Date', '15-06-2020')
  await client.fill('Maintenance Takeover Date', '16-06-2020')
}

test('saves a new lift with its spares and attributes, and sends it for approval', async () => {
  const client = await openClient('/lift_add', { as: 'manager' })
  await client.see('Add Lift')
  // Tries the empty form first, to show that required fields stop it before a lift is created.
  await client.click('Next')
  await client.see('Required Field')
  await fillLift(client)
  await client.click('Next')
  await client.see('Lift Created successfully')
  await expect.poll(() => client.sent('GET', 'tapi/update_lift_status/')).toHaveLength(1)
  const [lift] = liftsWith(client, '777')
  expect(lift).toMatchObject({ status: 'Just Created', sales_tcv: '1800000', reference_type: 'LO' })

  // The lift already exists, but has no policy yet. Leaving now has to raise a question, and
  // "Stay" returns to the same step.
  await client.see('Without it, the lift gets no regular visits.')
  await client.click('Cancel')
  const question = await client.beside('Stay')
  await question.click('Stay')

  await client.choose('Policy Type', String(client.backend.rows('policy_type_mstr')[0]!.ptype))
  await client.missAfterwards('Without it, the lift gets no regular visits.')
  await client.click('Remove Door rollers')
  await client.missAfterwards('Door rollers')
  // A corrected category brings no removed spares back.
  await client.click('Lift Details')
  await client.choose('Lift Category', 'Gearless')
  await client.click('Scope Of Work')
  // Counts the requests since the client was opened. Waiting for the third one makes sure that the
  // spares have been requested again for the new category.
  await expect.poll(() => client.sent('GET', 'tapi/getSpare/byPolicy')).toHaveLength(3)
  await client.see('Door sensors')
  // Checked only after "Door sensors" is visible. While the list is still empty, the removed spare
  // would be missing anyway.
  expect(client.reads('Door rollers')).toBe(false)
  await client.click('Next')
  await client.click('Finish')
  await client.see('Please select Required Fields')
  await client.click('ok')
  await client.choose('Cabin finish', 'Glass')
  // The first "Finish" is saved but its response is lost, so the second one repeats the request.
  // The last line of the test proves that the answer is still stored only once.
  client.loseResponse('POST', 'tapi/mutliple_insert_lift_job_history')
  await client.click('Finish')
  await client.see('This may not have been saved')
  await client.click('Finish')
  await client.see('Job history details created')
  await client.at('/lift')
  const own = (table: string) => client.backend.rows(table).filter(({ lift_id }) => lift_id === lift!.id)
  expect(own('lift_spare_parts')).toMatchObject([{ spare_flag: 'Exist' }])
  expect(own('lift_job_history').filter(({ value_des }) => value_des)).toHaveLength(1)
})

// Without approval levels, a lift is approved by its creator at once. An unloaded list of levels
// must not be mistaken for an empty one, or lifts could skip their approval.
test('approves a lift immediately if there are no levels, but only after they have been loaded', async () => {
  const client = await openClient('/welcome')
  for (const { id } of client.backend.rows('approval_list'))
    await $api.put(`approval_list/${String(id)}/inactivate`, {})
  client.fail('GET', 'tapi/get_approval_list_asclevel')
  await client.goTo('/lift_add')
  await client.see('could not be loaded')
  await fillLift(client)
  // The form is complete here, so only the missing levels can be the reason that "Next" is not
  // offered.
  expect(client.offers('Next')).toBe(false)
  await client.click('Try again')
  await expect.poll(() => client.offers('Next')).toBe(true)
  await client.click('Next')
  await client.see('Lift Created successfully')
  expect(liftsWith(client, '777')).toMatchObject([{ status: 'Approved', approved_by: 1, created_by: 1 }])
  // No approval steps may be sent for a lift that starts as approved.
  expect(client.sent('POST', 'tapi/approval_process__multiple_insert')).toEqual([])
})

test.each([
  ['customers', '/lift_customer', 'Add lift Sunrise Towers'],
  ['buildings', '/building', 'Add Lift Tower One'],
])('returns to the list of %s that opened the page', async (_, list, button) => {
  const client = await openClient(list)
  await client.click(button)
  await client.see('Scope Of Work')
  await client.click('Cancel')
  await client.at(list)
})

test('names the customer of a new lift even if the list lacks them', async () => {
  const samples = createBackend()
  const { id } = samples.row('customer_dtl', { customername: 'Green Acres' })
  const client = await openClient(`/lift_add?customer=${id}`, { backend: samples })
  await client.see('Green Acres')
})

test('tells customers with the same name apart by their numbers', async () => {
  const backend = createBackend()
  const plaza = backend.row('customer_dtl', { customername: 'Pink Plaza' })
  // The twin differs from the first customer only in its id and its code. The code has to appear
  // in the label, because the name alone would match both.
  const { id: _, ...twin } = plaza
  backend.insert('customer_dtl', { ...twin, cust_code: 'C-77' })
  const client = await openClient('/lift_add', { backend, as: 'manager' })
  await client.choose('Customer', `Pink Plaza (${plaza.cust_code})`)
  await client.choose('Building', 'Plaza')
})

test('adds a lift with the spares of its policy if the user may not see spare groups and attributes', async () => {
  const client = await openClient('/welcome')
  // Refuses the groups and attributes before the page is opened. The spares of the policy come
  // from a different request, so they still have to be shown and saved.
  for (const table of ['attribute_lookup_group', 'get_attribute_lookup_and_type', 'spare_group_master'])
    client.fail('GET', `tapi/${table}`, 403)
  await client.goTo('/lift_add')
  await fillLift(client)
  await client.click('Next')
  await client.see('Lift Created successfully')
  await client.choose('Policy Type', String(client.backend.rows('policy_type_mstr')[0]!.ptype))
  await client.see('Door rollers')
  await client.click('Next')
  await client.click('Finish')
  await client.at('/lift')
  const [lift] = liftsWith(client, '777')
  const spares = client.backend.rows('lift_spare_parts').filter(({ lift_id }) => lift_id === lift!.id)
  expect(spares).not.toEqual([])
})

test('adds a lift whose policy covers no spares, even if the server answers 404 for them', async () => {
  const client = await openClient('/lift_add')
  await fillLift(client)
  await client.click('Next')
  await client.see('Lift Created successfully')
  // Set only after the lift has been created, so that just the spares of the policy are affected.
  // The 404 has to count as an empty list and not block the step.
  client.fail('GET', 'tapi/getSpare/byPolicy', 404)
  await client.choose('Policy Type', String(client.backend.rows('policy_type_mstr')[0]!.ptype))
  await client.click('Next')
  await client.see('Scope of work details updated successfully')
})

test('creates only one lift after a lost response and a correction, under a free number', async () => {
  const client = await openClient('/lift_add')
  await fillLift(client, '0101')
  await client.fill('Distance', '4')
  // The number is reported while the form is being filled in, before "Next" is clicked.
  await client.see('This number is in use')
  await client.click('ok')
  await client.fill('Ref. Type Value', '778')
  client.cutOff('POST', 'tapi/lift')
  await client.click('Next')
  await client.see('This may not have been saved')
  client.reconnect()
  // The first request has already created lift 778 with 1800000. The retry has to find that lift
  // and change it to 1900000, instead of adding a second one or keeping the old amount.
  await client.fill('Sales TCV', '1900000')
  await client.click('Next')
  await client.see('Lift Created successfully')
  expect(liftsWith(client, '778')).toMatchObject([{ sales_tcv: '1900000' }])

  await client.choose('Policy Type', String(client.backend.rows('policy_type_mstr')[0]!.ptype))
  await client.click('Lift Details')
  // Changes the first step without saving it there. "Next" on the scope of work has to save this
  // change too, and must keep the corrected amount.
  await client.fill('Speed', '2 m/s')
  await client.click('Scope Of Work')
  await client.see('Door rollers')
  await client.click('Next')
  await client.see('Scope of work details updated successfully')
  expect(liftsWith(client, '778')).toMatchObject([{ speed: '2 m/s', sales_tcv: '1900000' }])
})

test('keeps the zeros of a proposed TPN number, and proposes the next free one if it is taken', async () => {
  const client = await openClient('/lift_add', { backend: withOtherForms(createBackend()) })
  // Takes 001 before the form proposes it. The zeros belong to a TPN number here, so the next one
  // is 002 and not 2.
  client.backend.insert('lift', { reference_type: 'TPN', reference_type_value: '001' })
  await fillLift(client)
  await client.choose('Reference Type', 'TPN')
  await expect.poll(() => client.valueOf('Ref. Type Value')).toBe('001')
  await client.click('Next')
  await client.see('The next free number is 002.')
  await client.click('ok')
  // Confirming the message only puts the new number into the form. The lift is saved by this
  // second click.
  await client.click('Next')
  await client.see('Lift Created successfully')
  expect(liftsWith(client, '002')).toHaveLength(1)
})

test('completes a lift added from the list of buildings with the data of its customer', async () => {
  const client = await openClient('/building')
  await client.click('Add Lift Plaza')
  await client.see('Add Lift')
  // Waits for the building that the list has passed on, since the block is chosen next.
  await expect.poll(() => client.valueOf('Building')).toBe('Plaza')
  await fillRest(client, '779')
  await client.click('Next')
  await client.see('Lift Created successfully')
  const [lift] = liftsWith(client, '779')
  // Neither value is entered in this test, so the form has to add them itself.
  expect(lift!.branch_id).toBeTruthy()
  expect(lift!.no_of_lift).toBeGreaterThan(0)
})
