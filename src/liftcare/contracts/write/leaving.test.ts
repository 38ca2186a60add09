/*
 * Follows one user from a saved draft to an unsaved change. Leaving the saved draft asks nothing,
 * returning to the creation page offers it, and a new choice in its payment step brings up the
 * question.
 */
import { expect, test } from 'vitest'
import { typePeriods } from '../../../../test/amc-periods'
import { openClient } from '../../../../test/client'
import { $api } from '@/frame/requests/http'

const PAGE = '/Contract/Create?customer_Id=1&lift_id=3,5'
const YEAR = { 'No of Years': '1', 'AMC Start Date': '01-04-2026', 'Basic Value': '12000' }

test('leaves a saved draft without a question, and offers it when the user tries to create a second one', async () => {
  const client = await openClient(PAGE)
  await client.see('Merge Contract')
  await (await typePeriods(client, YEAR)).click('Save')
  await client.see('AMC saved successfully')
  void client.goTo('/Contract')
  await client.at('/Contract')
  const { id } = client.backend.rows('contract_details').at(-1)!
  history.back()
  await client.see('You have already begun this contract. Open your draft')
  void client.goTo('/Contract')
  await client.at('/Contract')
  // Gives the draft a quotation status from outside the page, so the next attempt runs into the
  // message about lifts already taken and still has to offer the draft.
  const params = { status: 'Quotation Created', table_name: 'contract_details', table_id: id }
  await $api.get('updateStatus/forLift', { params })
  void client.goTo(PAGE)
  await client.see('Some Lifts have already Quotation or Contract.')
  await client.click('Open your draft')
  await client.at(`/Contract/Edit/${id}`)

  await client.click('Next')
  await client.choose('Payment Frequency', 'Annual')
  // Not awaited, because the question stays unanswered and the path must remain on the edit page.
  void client.goTo('/Contract')
  await client.see('Leave without saving?')
  expect(client.path).toContain('/Contract/Edit')
})
