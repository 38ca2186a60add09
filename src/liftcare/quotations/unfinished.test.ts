/*
 * Drives the quotation pages through test clients against a test backend, to check that work which
 * stopped halfway can be taken up again. A failure is set with `fail` before the click that sends
 * the request. The backend of that client is then passed to the next one, so that a freshly opened
 * page has just the stored rows to go by.
 */
import { expect, test } from 'vitest'
import { createBackend } from '../../../backend/backend'
import { typePeriods } from '../../../test/amc-periods'
import { openClient } from '../../../test/client'

/**
 * Later checks on stored rows rely on these lift ids, 3 and 5.
 */
const CREATE = '/Quotation/Create?customer_Id=1&lift_id=3,5'
/**
 * The last day counts as part of the period, so one year from 01-04-2027 ends on 31-03-2028.
 */
const YEAR = { 'No of Years': '1', 'AMC Start Date': '01-04-2027', 'Basic Value': '12000' }
const ROWS = 'tapi/approval_process__multiple_insert'

test('lets users without the right to edit finish their own quotation and send it for approval', async () => {
  const first = await openClient(CREATE, { as: 'technician' })
  await (await typePeriods(first, YEAR)).click('Save')
  await first.see('AMC saved successfully')
  const { backend } = first
  const { id } = backend.rows('quotation_details').at(-1)!
  const open = (path: string) => openClient(path, { as: 'technician', backend })

  const again = await open(CREATE)
  await again.click('Open your draft')
  await again.at(`/Quotation/Edit/${id}`)

  const later = await open(`/Quotation/View/${id}`)
  await later.see('This quotation is not complete yet.')
  await later.click('Edit')
  await later.click('Next')
  await later.click('Update')
  await later.see('please Select Payment Schedule')
  await later.choose('Payment Frequency', 'Annual')
  await later.choose('Payment Term', 'In Advance')
  await later.choose('Tax %', '18')
  later.fail('POST', ROWS)
  await later.click('Update')
  await later.see('was not sent for approval')
  // Lift 3 has already moved on although the approval request failed, so the next page has just
  // the approval left to ask for.
  expect(backend.row('lift', { id: 3 }).status).toBe('Quotation Created')

  const last = await open(`/Quotation/View/${id}`)
  await last.click('Send for approval')
  await last.see('The quotation has been sent for approval.')
  await last.missAfterwards('has not been sent for approval yet')
  expect(last.sent('POST', ROWS)).toHaveLength(1)
  const waiting = await openClient(`/Quotation/Edit/${id}?approve_flag=true`, { as: 'manager', backend })
  await waiting.see('Approve')
})

test.each([
  ['periods', 'tapi/multipleInsert/AmcPeriod', 'The maintenance periods were not saved.'],
  ['visits', 'tapi/multipleInsert/VisitSchedule', 'The visits were not saved.'],
])(
  'sends a draft for approval with its visits, even if its %s were not saved at first',
  async (set, address, failure) => {
    const first = await openClient(CREATE)
    first.fail('POST', address)
    await (await typePeriods(first, YEAR)).click('Save')
    await first.see(failure)
    const { backend } = first
    const { id } = backend.rows('quotation_details').at(-1)!
    // A function, because the rows are read before and again after the draft is completed.
    const visits = () =>
      backend.rows('quotation_visit_schedule').filter((row) => row.quotation_detail_id === id)
    // Visits are missing in both cases: if the periods fail, the visits are not stored either.
    expect(visits()).toHaveLength(0)

    const later = await openClient(`/Quotation/Edit/${id}`, { backend })
    // Without stored periods, Update is refused until they are typed again. If just the visits are
    // missing, the test goes straight on to the payment.
    if (set === 'periods') {
      await later.click('Update')
      await later.see('Please select Amc date for all lifts')
      await (await typePeriods(later, YEAR)).click('Save')
      await later.see('AMC saved successfully')
    }
    await later.click('Next')
    await later.choose('Payment Frequency', 'Annual')
    await later.choose('Payment Term', 'In Advance')
    await later.choose('Tax %', '18')
    await later.click('Update')
    await later.at('/Quotation')
    expect(new Set(visits().map((row) => row.lift_id))).toEqual(new Set([3, 5]))
    expect(visits()[0]).toMatchObject({ start_date: '2027-04-01', end_date: '2028-03-31' })
  },
)

test('lets users without the right to edit correct their own quotation that was sent back', async () => {
  const client = await openClient('/Quotation/View/7', { as: 'technician' })
  await client.see('This quotation was sent back to be corrected.')
  await client.click('Edit')
  await client.click('Update')
  await client.at('/Quotation')
  expect(client.backend.row('quotation_details', { id: 7 }).status).toBe('Quotation Generated')
})

test('asks for approval again after a returned quotation was changed', async () => {
  const client = await openClient('/Quotation/Edit/7', { backend: createBackend({ withProposals: false }) })
  client.fail('POST', ROWS)
  await client.click('Update')
  await client.see('was not sent for approval')
  // The change itself was stored, so the new page finds a submitted quotation that no approver is
  // asked about.
  const later = await openClient('/Quotation/View/7', { backend: client.backend })
  await later.click('Send for approval')
  await later.missAfterwards('has not been sent for approval yet')
})

test('does not offer to send a quotation for approval again while it is waiting', async () => {
  const client = await openClient('/Quotation/View/2')
  // `offers` looks at the page at once, so the test first waits for text of the loaded page.
  // Otherwise the button could be missing just because nothing is shown yet.
  await client.see('Version History')
  expect(client.offers('Send for approval')).toBe(false)
})
