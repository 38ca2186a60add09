/*
 * Drives the page for a new quotation through a test client and checks both what the user reads
 * and which requests go out. Each test opens its own client; most go on to type periods in the
 * dialog and save them, and some carry the quotation through payment and terms to submission.
 * Others break the run off to see what a second press does. Requests are counted with
 * `client.sent`, while stored records are read through `client.backend`. A request made directly
 * with `$api` plays the part of somebody else working at the same time.
 */
import { expect, test } from 'vitest'
import { typePeriods } from '../../../../test/amc-periods'
import { openClient } from '../../../../test/client'
import { $api } from '@/frame/requests/http'

type Client = Awaited<ReturnType<typeof openClient>>
type Rows = Record<string, Record<string, unknown>[]>

/**
 * The same path serves to count the requests of a bulk insert and to make one of them fail.
 */
const SET = (name: string) => `tapi/multipleInsert/${name}`

/** Opens the page for two lifts that have no quotation yet. */
const openWizard = (options = {}) => openClient('/Quotation/Create?customer_Id=1&lift_id=3,5', options)

/**
 * The date is day-month-year. One year from 1 April 2027 ends on 31 March 2028, and 12000 a year
 * is 1000 a month.
 */
const YEAR = { 'No of Years': '1', 'AMC Start Date': '01-04-2027', 'Basic Value': '12000' }

/** Goes from the first step to the last, and chooses the payment on the way. */
async function goToTerms(client: Client) {
  // The periods must be saved before this, because the first step cannot be left while a lift has
  // no dates. In the loop, the first Next saves the payments and the other two lead on to the
  // terms.
  await client.click('Next')
  await client.choose('Payment Frequency', 'Annual')
  await client.choose('Payment Term', 'In Advance')
  await client.choose('Tax %', '18')
  for (const step of ['Next', 'Next', 'Next']) await client.click(step)
  await client.see('Taxes are extra')
}

test('saves a quotation step by step and sends it for approval', async () => {
  const client = await openWizard()
  await client.see('Sunrise Towers')
  await client.click('Next')
  await client.see('Please select Amc date for all lifts. Enter it with "Edit AMC Details".')

  // Both lifts start with 12000. L-003 is lift 5 and is raised to 24000, so the rows of the two
  // lifts can be told apart below.
  const dialog = await typePeriods(client, YEAR)
  await dialog.fill('L-003, Basic Value', '24000')
  await dialog.click('Save')
  await client.see('AMC saved successfully')
  const [head] = client.sent('POST', 'tapi/quotation_details/')
  expect(head!.body).toMatchObject({
    quotation_details: { lift_ids: [3, 5], status: 'Quotation Incomplete' },
  })
  const { amc_period_bulk } = client.sent('POST', SET('AmcPeriod'))[0]!.body as Rows
  // The price is divided by the twelve months of the period: 12000 / 12 = 1000 for lift 3 and
  // 24000 / 12 = 2000 for lift 5.
  expect(amc_period_bulk!.map((row) => [row.lift_id, row.end_date, row.per_month])).toEqual([
    [3, '2028-03-31', 1000],
    [5, '2028-03-31', 2000],
  ])

  await client.click('Next')
  await client.choose('Payment Frequency', 'Half Yearly')
  await client.click('Next')
  await client.see('please Select Payment Schedule')
  await client.choose('Payment Term', 'In Advance')
  await client.choose('Tax %', '18')
  // Both lifts together cost 12000 + 24000 = 36000, and 18 % tax brings this to 42,480.
  await client.see('42,480')
  await client.fill('Credit Days', '7.5')
  await client.click('Next')
  await client.see('Credit Days: Enter a whole number.')
  // A fault in the form has to stop the step before its first request, so that no part of the
  // payment is stored.
  expect(client.sent('POST', 'tapi/payment_schedule')).toHaveLength(0)
  await client.fill('Credit Days', '7')
  await client.click('Next')
  await client.see('Payment Details saved successfully')
  const { payment_detail_bulk } = client.sent('POST', SET('PaymentDetails'))[0]!.body as Rows
  // Half-yearly payment gives two instalments per lift, six months apart. For lift 3 each is 12000
  // / 2 = 6000, or 7080 with tax; for lift 5 each is 12000, or 14160 with tax.
  expect(payment_detail_bulk!.map((row) => [row.lift_id, row.payment_date, row.total_value])).toEqual([
    [3, '2027-04-01', 7080],
    [3, '2027-10-01', 7080],
    [5, '2027-04-01', 14160],
    [5, '2027-10-01', 14160],
  ])

  await client.click('Next')
  await client.click('Next')
  await client.click('Submit')
  await client.at('/Quotation')
  expect(
    client.sent('PUT', `tapi/quotation_details/${amc_period_bulk![0]!.quotation_detail_id}`),
  ).toHaveLength(1)
  // No term was chosen or sent earlier, so the step for the terms passes without a request.
  expect(client.sent('POST', 'tapi/quotaion_terms_insert')).toHaveLength(0)
  expect(client.sent('GET', 'tapi/update_quotation_status/')).toHaveLength(1)

  // The author is also the last approver.
  expect(client.reads('is now under "Pending"')).toBe(false)
  // The page has not warned about the quotation it created itself. Opening it again for lift 3
  // does warn, because that quotation now covers the lift.
  expect(client.reads('Some Lifts have already')).toBe(false)
  await client.goTo('/Quotation/Create?customer_Id=1&lift_id=3')
  await client.see('Some Lifts have already Quotation or Contract')
})

test.each([
  ['reserves the lifts of a quotation when it is submitted', 'Approved', 200, 'Quotation Created'],
  ['reserves no lifts if one of them is under a contract', 'Live', 200, 'Approved'],
  ['submits the quotation even if its lifts cannot be reserved', 'Approved', 403, 'Approved'],
])('%s', async (_, other, answer, status) => {
  const client = await openWizard({ as: 'technician' })
  const { backend } = client
  // Only the status of lift 5 differs between the cases, while lift 3 is the one examined. If lift
  // 5 is "Live", lift 3 is not reserved either.
  backend.insert('lift', { ...backend.row('lift', { id: 5 }), status: other })
  await (await typePeriods(client, YEAR)).click('Save')
  await client.see('AMC saved successfully')
  await goToTerms(client)
  const lift = () => backend.row('lift', { id: 3 }).status
  expect(lift()).toBe('Approved')
  // The failure concerns the reservation alone. The submission still goes through, and lift 3
  // stays "Approved".
  if (answer !== 200) client.fail('GET', 'tapi/updateStatus/forLift', answer)
  await client.click('Submit')
  await client.at('/Quotation')
  await client.see('The quotation is now under "Pending".')
  expect(lift()).toBe(status)
})

test('finishes an interrupted save on the next attempt without a second quotation', async () => {
  const client = await openWizard()
  const dialog = await typePeriods(client, YEAR)
  // The quotation reaches the server but its answer does not come back. The first press still gets
  // as far as the visits, so the id was recovered without creating the quotation again.
  client.loseResponse('POST', 'tapi/quotation_details/')
  client.fail('POST', SET('VisitSchedule'))
  await dialog.click('Save')
  await client.see('The visits were not saved.')
  await dialog.click('Save')
  await client.see('AMC saved successfully')
  // The second press repeats the visits only: one request each for the quotation and its periods,
  // two for the visits.
  expect(client.sent('POST', 'tapi/quotation_details/')).toHaveLength(1)
  expect(client.sent('POST', SET('AmcPeriod'))).toHaveLength(1)
  expect(client.sent('POST', SET('VisitSchedule'))).toHaveLength(2)
})

test('warns if the lifts have received another quotation since the page was opened', async () => {
  const client = await openWizard()
  const dialog = await typePeriods(client, YEAR)
  const quotation_details = { customer_id: 1, lift_ids: [5], quotation_no: 'KRV/', created_by: 1 }
  await $api.post('quotation_details/', { quotation_details })
  // Counted after the other quotation was stored, so the only possible addition is the one from
  // this page.
  const before = client.backend.rows('quotation_details').length
  await dialog.click('Save')
  await client.see('Some of its lifts have received another quotation in the meantime.')
  expect(client.backend.rows('quotation_details')).toHaveLength(before)
  // The first press only warns and stores nothing. Pressing again confirms, and the quotation is
  // created.
  await dialog.click('Save')
  await client.see('AMC saved successfully')
  expect(client.backend.rows('quotation_details')).toHaveLength(before + 1)
})

test('recalculates the instalments if periods are changed after the payments were saved', async () => {
  const client = await openWizard()
  await (await typePeriods(client, YEAR)).click('Save')
  await goToTerms(client)
  await client.click('AMC Details')
  await (await typePeriods(client, { ...YEAR, 'Basic Value': '36000' })).click('Save')
  await client.click('Terms and Conditions')
  await client.click('Submit')
  await client.at('/Quotation')
  // The payments are sent twice, first with 12000 per lift and again on submission. The last
  // request counts: annual payment gives one instalment of 36000 for each of the two lifts.
  const last = client.sent('POST', SET('PaymentDetails')).at(-1)!.body as Rows
  expect(last.payment_detail_bulk!.map(({ basic_value }) => basic_value)).toEqual([36000, 36000])
})

test('asks before common periods that were not copied to the lifts are lost', async () => {
  const client = await openWizard()
  const dialog = await typePeriods(client, YEAR)
  // This changes the common field only; both lifts still hold 12000 until "Copy to all" is
  // pressed.
  await dialog.fill('Basic Value', '36000')
  await dialog.click('Save')
  await client.see('Save without copying?')
  await client.click('Back')
  await client.missAfterwards('Save without copying?')
  expect(client.sent('POST', SET('AmcPeriod'))).toHaveLength(0)
  await dialog.click('Copy to all')
  await dialog.click('Save')
  await client.see('AMC saved successfully')
  const { amc_period_bulk } = client.sent('POST', SET('AmcPeriod'))[0]!.body as Rows
  expect(amc_period_bulk!.map((row) => row.basic_value)).toEqual([36000, 36000])
})

test('changes nothing if the dialog for periods is closed', async () => {
  const client = await openWizard()
  const dialog = await typePeriods(client, { ...YEAR, 'No of Years': '2' })
  await dialog.fill('L-003, No of Years', '1')
  await dialog.click('Save')
  // L-003 ends after one year and the other lift after two, so saving is refused. What was typed
  // is kept in the local storage until the dialog is closed.
  await client.see('Amc end dates are different')
  expect(localStorage.getItem('LIFT_EDIT_SET')).toContain('$amc_data')
  await dialog.click('Close')
  await client.missAfterwards('Copy to all')
  expect(localStorage.getItem('LIFT_EDIT_SET')).toBeNull()
  expect(client.sent('POST', 'tapi/quotation_details/')).toHaveLength(0)
  await client.click('Next')
  await client.see('Please select Amc date for all lifts')
})

test.each([
  [403, 'Edit AMC Details'],
  [404, 'Edit AMC Details'],
  [500, 'Try again'],
])('opens without terms and a branch if the server has none for the user (%i)', async (status, shown) => {
  // Another page is opened first, so that the failures are in place before the quotation page
  // sends its requests. With 403 or 404 the page opens without the list, whereas 500 counts as a
  // real failure and offers another try.
  const client = await openClient('/Quotation')
  for (const list of ['module_with_group_with_terms', 'branch_mstr'])
    client.fail('GET', `tapi/${list}`, status)
  void client.goTo('/Quotation/Create?customer_Id=1&lift_id=3,5')
  await client.see(shown)
})
