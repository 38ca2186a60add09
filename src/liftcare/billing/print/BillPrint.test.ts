/*
 * Checks the printed bill through the whole client: each test prepares a backend, changes rows or
 * answers in it, opens the print and looks for texts on the page. Round Off stands on every
 * printed bill, so waiting for it makes sure that the print is there before a test checks that
 * something is missing. Requests that are made to fail show that the bill still prints without the
 * details they supply.
 */
import { beforeAll, expect, test, vi } from 'vitest'
import { createBackend } from '../../../../backend/backend'
import { eachRow, withChangedResponse, without } from '../../../../test/changed-response'
import { openClient } from '../../../../test/client'
import { shownDate } from '@/kit/values/dates'

// The test environment cannot draw.
beforeAll(() => {
  // Drawing the QR code only sets fillStyle and calls fillRect, so a pen needs no other method.
  const pen = { fillRect: () => {} } as unknown as CanvasRenderingContext2D
  vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValue(pen as never)
  vi.spyOn(HTMLCanvasElement.prototype, 'toDataURL').mockReturnValue('data:,')
})

test('prints a bill without its salutation and HSN code if the server has none', async () => {
  const backend = withChangedResponse(createBackend(), 'billing_detailsPDF', (answer) => ({
    ...answer,
    lift_data_less: null,
  }))
  const client = await openClient('/billing', { backend })
  for (const status of [403, 404]) client.fail('GET', 'tapi/salutation_data_global', status)
  await client.goTo(`/billingPDF/${backend.row('billing_details', { status: 'approved' }).id}`)
  await client.see('Round Off')
  // Facts with an empty text are dropped together with their label, so the label itself must be
  // gone.
  expect(client.text()).not.toContain('HSN Code')
})

test('prints the issuer, the billing name, the contract, its period and the chosen building', async () => {
  const created = createBackend()
  const bill = created.row('billing_details', { status: 'approved' })
  // Fixes the due date: 15 January plus 30 credit days is 14 February, printed as 14-Feb-27.
  created.insert('billing_details', { ...bill, bill_date: '2027-01-15' })
  const building = created.row('building', { customer_id: bill.customer_id })
  created.insert('building', { ...building, streetsector: 'Canal Road' })
  const contract = created.row('contract_details', { contract_no: bill.contract_no })
  const issuer = created.row('entities', { name: 'South Plant' })
  created.insert('contract_details', { ...contract, entity_id: issuer.id })
  const billed = { billingname: 'Maple Facilities LLP', addressto: 'Accounts' }
  // Without a building in the print data, the street has to come from the building that is loaded
  // once it is chosen.
  const backend = withChangedResponse(
    withChangedResponse(created, 'billing_detailsPDF', without(['building'])),
    `customer_dtl/${bill.customer_id}`,
    eachRow((customer) => ({ ...customer, ...billed })),
  )
  const client = await openClient('/billing?tab=to_be_approved', { backend })
  await client.click(`Print ${bill.billing_no}`)
  await client.choose('Salutation', 'Mr')
  await client.choose('Building', String(building.buildingname))
  await client.click('Confirm')
  await client.see('Round Off')
  const period = [bill.period_from, bill.period_to].map(shownDate).join(' to ')
  // The contract has 30 credit days.
  for (const text of ['South Plant', 'Canal Road', billed.billingname, bill.contract_no, period, '14-Feb-27'])
    expect(client.text()).toContain(text)
  await client.goTo('/billing')
  await client.goTo(`/billingPDF/${bill.id}`)
  // No building is chosen when the print is opened by its address, so the customer's own first
  // address line appears in place of the building name.
  await client.see('Accounts')

  // Without the contract there are no credit days and no issuer, so the due date is empty and its
  // label is dropped too.
  client.fail('GET', `tapi/customer_dtl/${bill.customer_id}`)
  client.fail('GET', 'tapi/contract_details_edit')
  await client.goTo('/billing')
  await client.goTo(`/billingPDF/${bill.id}`)
  await client.see('Round Off')
  expect(client.reads('Due Date')).toBe(false)
  expect(client.reads('South Plant')).toBe(false)
})

test('prints a bill with its number from the list of bills, or without a number', async () => {
  const backend = createBackend()
  const { id, billing_no } = backend.row('billing_details', { status: 'approved' })
  // Removes the number from the print data only, so the number seen below must come from the list
  // of bills.
  const handle: typeof backend.handle = async (request) => {
    const answer = await backend.handle(request)
    if (!request.url.includes('billing_detailsPDF')) return answer
    const body = JSON.parse(String(answer.body))
    delete body.data[0].billing_no
    return { ...answer, body: JSON.stringify(body) }
  }
  const client = await openClient(`/billingPDF/${id}`, { backend: { ...backend, handle } })
  await client.see(String(billing_no))
  await client.click('Back')
  // Now neither source has the number, and the bill must print without it and without an error
  // message.
  client.fail('GET', 'tapi/billing_detailsAll')
  await client.goTo(`/billingPDF/${id}`)
  await client.see('Round Off')
  expect(client.reads('could not be loaded')).toBe(false)
})
