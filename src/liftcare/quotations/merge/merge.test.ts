/*
 * Drives the merge and renewal pages as a user would, against a backend with sample rows, and
 * compares the texts shown, the requests sent and the rows stored. The helpers walk through the
 * steps in order, because a later step stays closed until the earlier ones are complete. Some
 * tests make requests fail or change responses to reach rarer cases. The warnings, the check for
 * missing amounts and the totals are also tested directly, without a page.
 */
import { expect, test } from 'vitest'
import { createBackend } from '../../../../backend/backend'
import { openClient } from '../../../../test/client'
import { Person } from '../../../../test/person'
import { withChangedResponse, without } from '../../../../test/changed-response'
import type { LiftEntry } from '../../schedules/lift-entry'
import { isOpen, startWarnings, type ContractLift } from './contract-lifts'
import type { LiftLine } from './lift-columns'
import { merger } from './variants'

type Client = Awaited<ReturnType<typeof openClient>>
type Rows = Record<string, Record<string, unknown>[]>

const HEAD = 'tapi/quotation_details/'
const SET = (name: string) => `tapi/multipleInsert/${name}`

/** Opens a page for the lifts of some sample contracts. Most have two lifts at 3,000 a month. */
function openFor(page: string, ...numbers: string[]) {
  // Each call gets its own backend, so rows stored by one test do not reach another.
  const backend = createBackend()
  const contracts = backend
    .rows('contract_details')
    .filter(({ contract_no }) => numbers.includes(String(contract_no)))
  // Contracts of one customer give a single id here. Several ids make the page ask whom the
  // quotation is for.
  const customers = new Set(contracts.map(({ customer_id }) => customer_id))
  const lifts = contracts.flatMap(({ lift_ids }) => lift_ids as number[])
  const address = `/Quotation/${page}?lift_ids=${lifts.join()}&customer_ids=${[...customers].join()}`
  return openClient(address, { backend }).then((client) => ({ client, contracts, lifts }))
}
const openMerger = () => openFor('Merge', 'CN-1104', 'CN-1105')
const LIFTS = ['L-407', 'L-408', 'L-409', 'L-410']

/**
 * Waits until the dialog is gone, so that the next action does not meet the old one. An empty
 * amount is allowed and is stored as '0'.
 */
async function adjust(client: Client, lift: string, amount: string) {
  await client.click(`Adjust ${lift}`)
  await client.fill('Amount', amount)
  await client.click('Save')
  await client.missAfterwards('Carried over from the contract')
}

/**
 * The price is for the whole term, not for a month: 39,600 for one year is 3,300 per month, and
 * 108,000 for two years is 4,500.
 */
async function plan(client: Client, price: string, years = '1') {
  await client.click('Edit AMC Details')
  await client.see('For all lifts')
  // Searches only inside the dialog, so fields and buttons of the page behind it are not matched.
  const dialog = new Person(document.querySelector('[role="dialog"]')!)
  await dialog.choose('Renewal Type', 'Paid')
  await dialog.fill('No of Years', years)
  await dialog.fill('Basic Value', price)
  await dialog.click('Copy to all')
  await dialog.click('Save')
  await client.missAfterwards('For all lifts')
}

async function pay(client: Client) {
  await client.choose('Payment Frequency', 'Half Yearly')
  await client.choose('Payment Term', 'In Advance')
  await client.choose('Tax %', '18')
}

/** Goes from the step with the start date to the last step. */
async function goOn(client: Client, price: string) {
  await client.click('Next')
  await plan(client, price)
  await client.click('Next')
  await pay(client)
  // The first click leads to the visits and the second leaves them as planned. The terms must then
  // be seen before going on, because the overview stays closed until they are loaded.
  await client.click('Next')
  await client.click('Next')
  await client.see('Taxes are extra')
  await client.click('Next')
  await client.see('Overview')
}

// With a start on 25-12-2026, L-1 and L-4 are still under contract until 24-01-2027 and share one
// line, although only one date has a time. L-2 ends the day before, so it has neither gap nor
// overlap. L-3 ends on 10-12 and is uncovered from 11-12. The cancelled lift and the one without
// an end date are left out.
test('names the lifts that a renewal leaves under two contracts or none', () => {
  const lift = (lift_code: string, amc_end_date: string | null, lift_status = 'Live') =>
    ({ lift_code, amc_end_date, lift_status }) as ContractLift
  const lifts = [
    lift('L-1', '2027-01-24 00:00:00'),
    lift('L-2', '2026-12-24'),
    lift('L-3', '2026-12-10'),
    lift('L-4', '2027-01-24'),
    lift('L-5', '2027-01-24', 'Cancelled'),
    lift('L-6', null),
  ]
  expect(startWarnings(lifts, '2026-12-25')).toEqual([
    'Under two contracts until 24-01-2027: L-1, L-4',
    'Without a contract from 11-12-2026: L-3',
  ])
})

test('merges the lifts of two contracts, with the amounts that they bring in', async () => {
  const { client, contracts, lifts } = await openMerger()
  await client.see('L-410')
  // Four lifts at 3,000 a month come to 1,44,000 in twelve months.
  expect(client.text()).toContain('1,44,000')
  await client.click('Next')
  await client.see('Please Select Start Date')

  await client.fill('Start Date', '01-04-2027')
  await client.see('L-410')
  // Choosing a day reads the lifts again as of that day. The last request is checked, since the
  // page already sent one when it opened.
  expect(client.sent('GET', 'tapi/getLiftData/for_merge').at(-1)!.query.get('today_date')).toBe('2027-04-01')
  await client.click('Next')
  await client.see('Please Enter Adjustment values for all Lift')
  // Only L-407 brings in money, but the others must be saved too, because a blank amount counts as
  // missing while a zero does not.
  for (const lift of LIFTS) await adjust(client, lift, lift === 'L-407' ? '1500' : '')

  // The first click opens the periods, and the second is refused because no lift has an end date
  // yet.
  await client.click('Next')
  await client.click('Next')
  await client.see('Please select Amc date for all lifts')
  await plan(client, '39600')
  await client.click('Next')
  await client.click('Next')
  await client.see('please Select Payment Schedule')
  await pay(client)
  await client.click('Next')
  await client.click('Next')
  await client.see('Taxes are extra')
  await client.click('Next')
  // Nothing may be sent before the submission, even with all steps filled in.
  expect(client.sent('POST', HEAD)).toHaveLength(0)
  await client.click('Submit')
  await client.at('/Quotation')

  const { quotation_details } = client.sent('POST', HEAD)[0]!.body as Record<string, Rows>
  expect(quotation_details).toMatchObject({
    customer_id: contracts[0]!.customer_id,
    lift_ids: lifts,
    merger_contract_ids: contracts.map(({ id }) => id),
    status: 'Quotation Generated',
    quotation_no: expect.stringMatching(/^KRV-C-1101-\d+-\d\d$/),
  })
  expect(quotation_details!.terms_and_condition_ids!.length).toBeGreaterThan(1)
  // The amount for L-407 arrives as an advance with '0' accrued, and the empty entry for the next
  // lift becomes '0' in both fields.
  expect(quotation_details!.lift_adjustments!.slice(0, 2)).toEqual([
    { lift_id: lifts[0], accured: '0', inadvance: '1500', merged_date: '2027-04-01' },
    { lift_id: lifts[1], accured: '0', inadvance: '0', merged_date: '2027-04-01' },
  ])
  // 39,600 over twelve months is 3,300, which is 10 percent above the previous 3,000. A year from
  // 1 April ends on 31 March.
  const { amc_period_bulk } = client.sent('POST', SET('AmcPeriod'))[0]!.body as Rows
  expect(amc_period_bulk![0]).toMatchObject({
    amc_start_date: '2027-04-01',
    end_date: '2028-03-31',
    per_month: 3300,
    hike: 10,
    previous_per_month: '3000.00',
  })
  expect(client.sent('POST', 'tapi/approval_process__multiple_insert')).toHaveLength(1)
})

test('continues an interrupted submission with the entries corrected since', async () => {
  const { client, contracts } = await openFor('Renew', 'CN-1103')
  await client.see('L-405')
  await client.fill('Start Date', '19-01-2027')
  await client.see('L-405')
  await goOn(client, '45000')
  // The lost response does not stop the chain: the message seen below is that of the visits, which
  // are written after the quotation and its periods.
  client.loseResponse('POST', HEAD)
  client.fail('POST', SET('VisitSchedule'))
  await client.click('Submit')
  await client.see('The visits were not saved.')

  await client.click('Terms and Conditions')
  // This click leaves no term selected, as the empty list in the stored quotation confirms.
  await client.click('Select')
  await client.click('AMC Details')
  await plan(client, '108000', '2')
  await client.click('Overview')
  await client.click('Submit')
  await client.at('/Quotation')

  // The second submission does not create another quotation, yet the stored one has the corrected
  // terms.
  expect(client.sent('POST', HEAD)).toHaveLength(1)
  const stored = client.backend.rows('quotation_details').at(-1)!
  expect(stored).toMatchObject({ renewal_contract_ids: [contracts[0]!.id], terms_and_condition_ids: [] })
  expect(stored.quotation_no).toContain(`-${stored.id}-`)
  // The first attempt saved 45,000 for one year, or 3,750 per month. Only periods at 4,500 may
  // remain, so the old ones have to be replaced.
  const periods = client.backend.rows('amc_period').filter((row) => row.quotation_detail_id === stored.id)
  // The hike compares the price per month with that under the old contract, 3,000.
  expect(periods.map(({ per_month, hike }) => [per_month, hike])).toEqual([
    [4500, 50],
    [4500, 50],
  ])
})

test('plans the visits of a renewal whose page was closed before they were saved', async () => {
  const { client, lifts } = await openFor('Renew', 'CN-1103')
  await client.see('L-405')
  await client.fill('Start Date', '19-01-2027')
  await client.see('L-405')
  await goOn(client, '45000')
  // Periods are written before visits, so this leaves a stored quotation that has periods but no
  // visits.
  client.fail('POST', SET('VisitSchedule'))
  await client.click('Submit')
  await client.see('The visits were not saved.')

  const { backend } = client
  const { id } = backend.rows('quotation_details').at(-1)!
  // A new client on the same backend knows only what was stored, as after closing the page.
  const later = await openClient(`/Quotation/Edit/${id}`, { backend })
  await later.click('Next')
  // The payment comes after the visits in the chain, so it was never saved and has to be entered
  // again.
  await pay(later)
  await later.click('Update')
  await later.at('/Quotation')
  const visits = backend
    .rows('quotation_visit_schedule')
    .filter(({ quotation_detail_id }) => quotation_detail_id === id)
  // Compares only which lifts have visits, not how many each has.
  expect(new Set(visits.map(({ lift_id }) => lift_id))).toEqual(new Set(lifts))
})

test('warns about an open quotation for the same lifts', async () => {
  const { client } = await openFor('Merge', 'CN-1101', 'CN-1102')
  await client.see('Some of these lifts already have a quotation.')
})

test.each([
  ['Merge', ['CN-1104', 'CN-1105']],
  ['Renew', ['CN-1103']],
])('stops "%s" if a lift of a contract is missing, and adds it on request', async (page, numbers) => {
  const { client, lifts } = await openFor(page, ...numbers)
  // The last lift is left out of the address below, so its contract is only partly selected.
  const missing = client.backend.row('lift', { id: lifts.at(-1) })
  const address = (ids: number[]) =>
    `/Quotation/${page}?lift_ids=${ids.join()}&customer_ids=${missing.customer_id}`
  await client.goTo('/Quotation')
  await client.goTo(address(lifts.slice(0, -1)))
  await client.fill('Start Date', '01-04-2027')
  await client.click('Next')
  // Shown although a start date is chosen, because missing lifts are checked first.
  await client.see(`Not selected: ${missing.lift_code} of ${numbers.at(-1)}`)
  await client.click('Add them')
  await client.missAfterwards('Not selected')
  await client.see(String(missing.lift_code))
  await client.at(address(lifts))
  // The page is prepared again with the longer list of lifts, and the day entered before is
  // carried over.
  expect(await client.valueOf('Start Date')).toBe('01-04-2027')
  await client.click('Next')
  // Only a merger asks for amounts, so a renewal goes straight to the periods.
  await client.see(page === 'Merge' ? 'Please Enter Adjustment values for all Lift' : 'Edit AMC Details')
})

test('finds the lifts of a contract through their own data and its demerges, if the contract does not name them', async () => {
  const samples = createBackend()
  const { id, lift_ids, customer_id } = samples.row('contract_details', { contract_no: 'CN-1002' })
  // Only the first lift is selected. Of the other three, one belongs to another contract by now
  // and one is demerged, so just `missing` should be named.
  const [chosen, missing, moved, demerged] = lift_ids as number[]
  samples.insert('demerger_details', { contract_id: id, lift_id: demerged, active: true })
  // Without `demerged_ids` in this response, the demerged lift can be recognised only by the row
  // inserted above.
  const unplaced = withChangedResponse(samples, 'contract_details_edit', ({ data, ...answer }) => ({
    ...without(['contract_no'], 'lift_dataset')(answer),
    data: { ...(data as object), demerged_ids: undefined },
  }))
  // Wraps the backend that is already changed, so both changes apply together.
  const backend = withChangedResponse(unplaced, 'getLiftData/for_merge', ({ data }) => ({
    data: (data as { id: number }[]).map((lift) => (lift.id === moved ? { ...lift, contract_id: 1 } : lift)),
  }))
  const address = `/Quotation/Renew?lift_ids=${chosen}&customer_ids=${customer_id}`
  const client = await openClient(address, { backend })
  await client.see('Start Date')
  await client.click('Next')
  const { lift_code } = samples.row('lift', { id: missing })
  await client.see(`Not selected: ${lift_code} of CN-1002`)
})

test('asks before lifts that change their customer leave others behind', async () => {
  const samples = createBackend()
  const { id: changing } = samples.row('lift', { lift_code: 'L-409' })
  const backend = withChangedResponse(samples, 'getLiftData/for_merge', ({ data }) => ({
    data: (data as { id: number }[]).map((lift) =>
      lift.id === changing ? { ...lift, lift_status: 'Change Customer' } : lift,
    ),
  }))
  // L-410 is left out although it shares CN-1105 with L-409.
  const lifts = LIFTS.slice(0, 3).map((lift_code) => samples.row('lift', { lift_code }).id)
  const client = await openClient(`/Quotation/Merge?lift_ids=${lifts.join()}`, { backend })
  // Since L-409 changes its customer, the lift left behind causes a warning and a question on
  // submission, but does not block the steps.
  await client.see('Not in this quotation: L-410 of CN-1105.')
  await client.fill('Start Date', '01-04-2027')
  await client.see('L-409')
  // L-409 is skipped, because a lift that changes its customer needs no amount.
  for (const lift of LIFTS.slice(0, 2)) await adjust(client, lift, '0')
  await goOn(client, '39600')
  await client.click('Submit')
  await client.see('Submit anyway?')
  await client.click('Cancel')
  await client.missAfterwards('Submit anyway?')
  expect(client.sent('POST', HEAD)).toHaveLength(0)
  await client.click('Submit')
  await client.click('Yes')
  await client.at('/Quotation')
  // Both contracts are linked, even though one of them is only partly covered.
  expect(samples.rows('quotation_details').at(-1)!.merger_contract_ids).toHaveLength(2)
})

test('asks before the start date is reset, then starts again', async () => {
  const { client } = await openMerger()
  await client.see('L-410')
  // Entered before the day is chosen. It has to survive the reading that follows, since the loop
  // below leaves out L-407 and the later steps would otherwise stay closed.
  await adjust(client, 'L-407', '1500')
  await client.fill('Start Date', '01-04-2027')
  await client.see('L-410')
  for (const lift of LIFTS.slice(1)) await adjust(client, lift, '0')
  await goOn(client, '39600')
  await client.click('Lift Details')
  await client.click('Reset')
  await client.see('Reset the start date?')
  await client.click('Yes')
  await client.missAfterwards('Reset the start date?')
  // Without a start day the check of the periods fails, which closes all later steps as well.
  expect(client.offers('Overview')).toBe(false)
  // Makes the reading for the new day fail, so a day is chosen while its lifts are not loaded.
  client.fail('GET', 'tapi/getLiftData/for_merge')
  await client.fill('Start Date', '01-05-2027')
  await client.see('This could not be loaded')
  await client.click('Next')
  await client.see('The lifts have not been loaded yet.')
  await client.click('Try again')
  await client.see('L-410')
  await client.click('Next')
  // The reset discarded the amounts, so they are asked for again.
  await client.see('Please Enter Adjustment values for all Lift')
})

test('asks who the quotation is for if the lifts belong to several customers', async () => {
  // These two contracts belong to different customers. Choosing one customer keeps the lifts of
  // both, as L-407 and L-031 show.
  const { client } = await openFor('Merge', 'CN-1104', 'CN-1002')
  await client.choose('Customer', 'Harbour Heights')
  await client.click('Choose')
  await client.see('L-407')
  await client.see('L-031')
})

// The last value tells whether an amount is still missing. A live lift paid after completion needs
// `accured`, where '0' is enough but an advance is not. The DFR lift is still open with only
// `accured` filled in. Expired lifts and those that change their customer need nothing.
test.each([
  ['Live', 'After Completion', { accured: null, inadvance: '5' }, true],
  ['Live', 'After Completion', { accured: '0', inadvance: null }, false],
  ['DFR', null, { accured: '5', inadvance: null }, true],
  ['-', 'In Advance', {}, true],
  ['Expiry', 'In Advance', {}, false],
  ['Change Customer', 'After Completion', {}, false],
])(
  'checks whether the amount of a lift is missing (status "%s", paid "%s")',
  (lift_status, payment_term, brought, open) => {
    const entry = { lift_id: 7, ...brought } as LiftEntry
    expect(isOpen({ id: 7, lift_status, payment_term } as ContractLift, [entry])).toBe(open)
  },
)

test('ignores missing values in totals', () => {
  const line = (basic_value: number | string | null) => ({ basic_value }) as LiftLine
  // The sum 1,500.6 is rounded once, to 1,501. Rounding each value first would give 1,500.
  expect(merger.summary([line(1500.4), line(0.2), line(null)]).basic_value).toBe('1,501')
  // No value is above zero, so the total is a dash instead of 0.
  expect(merger.summary([line('-'), line(0)]).basic_value).toBe('-')
})
