/*
 * Drives the contract pages through simulated windows and checks which requests they send and
 * which rows the backend then holds. A client opens an address, clicks and types like a user, and
 * records its requests for `sent`. Several clients can share one `backend`, which is how a test
 * plays two users or a page that is opened again later. Calls made directly through `$api` change
 * stored rows behind an open page, so their place in a test matters: the page must have loaded its
 * data before they run. The save path also exercises `unlessCovered`, whose refusals and warnings
 * appear here as the texts the user sees.
 */
import { expect, test } from 'vitest'
import { createBackend } from '../../../../backend/backend'
import { typePeriods } from '../../../../test/amc-periods'
import { openClient } from '../../../../test/client'
import { Person } from '../../../../test/person'
import { withChangedResponse } from '../../../../test/changed-response'
import { $api } from '@/frame/requests/http'

/**
 * Derived from `openClient`, so that the helpers below follow its return type without an import of
 * their own.
 */
type Client = Awaited<ReturnType<typeof openClient>>
/**
 * A bulk request body: named lists of rows. The values are `unknown`, which is why the tests wrap
 * amounts in `Number` before adding them.
 */
type Rows = Record<string, Record<string, unknown>[]>

/**
 * Recorded paths carry the prefix `tapi/`, whereas the calls through `$api` in these tests leave
 * it out.
 */
const SET = (name: string) => `tapi/multipleInsert/${name}`
/**
 * With a trailing slash this is the request that creates a contract; with an id after the slash it
 * is the one that changes it.
 */
const HEAD = 'tapi/contract_details'
/**
 * This is a GET although it changes data: it sets the status of the lifts and ties them to a
 * record. Counting these requests shows when lifts get reserved.
 */
const RESERVE = 'tapi/updateStatus/forLift'

/**
 * One year from 1 April 2026 ends on 31 March 2027. With 18 % tax the price of 12000 becomes
 * 14160. Several expectations below depend on these values.
 */
const YEAR = { 'No of Years': '1', 'AMC Start Date': '01-04-2026', 'Basic Value': '12000' }

/**
 * Reads the rows anew at each call, so call it after the action whose result matters. The tests
 * take the contract created last with `.at(-1)`.
 */
const contracts = ({ backend }: Client) => backend.rows('contract_details')
/**
 * Throws instead of returning undefined, so that a change to the sample data fails here and not in
 * some later expectation. The three fields in the return type are asserted, not checked: use
 * `lift_ids` only with tables that have it.
 */
const some = <Row extends Record<string, unknown>>(rows: Row[], fits: (row: Row) => unknown) => {
  const row = rows.find(fits)
  if (!row) throw new Error('There is no such sample')
  return row as Row & { id: number; customer_id: number; lift_ids: number[] }
}

/**
 * Expects the payment fields to be on screen. A contract without these two choices is refused on
 * submission with "Choose the payment frequency and the tax."
 */
async function agreeOnPayment(client: Client) {
  await client.choose('Payment Frequency', 'Annual')
  await client.choose('Tax %', '18')
}

/** Creates an unfinished contract for lift 3 in another window, and returns its id. */
async function draftElsewhere(): Promise<number> {
  // There is no backend parameter, so the tests open a client before they call this. The status
  // "Contract Incomplete" does not count as cover in `readCovered`; a test that needs a competing
  // contract has to raise the status itself.
  const contract_details = { customer_id: 1, lift_ids: [3], status: 'Contract Incomplete' }
  const { id } = (await $api.post('contract_details', { contract_details })).data.data
  // Saving the period also makes lift 3 point to this draft, even if another draft held it before.
  // The end date in 2099 keeps the draft from looking expired and is easy to tell from the dates
  // typed in the tests.
  await $api.post('multipleInsert/ContractAmcPeriod', {
    amc_period_bulk: [{ contract_detail_id: id, lift_id: 3 }],
    contract_detail_id: id,
    lift_details: [{ id: 3, contract_id: id, amc_end_date: '2099-03-31 00:00:00' }],
  })
  return id
}

test('saves a contract step by step, and puts it into force if its author is the last approver', async () => {
  const client = await openClient('/Contract/Create?customer_Id=1&lift_id=3,5')
  await client.see('Merge Contract')
  // The answer to the creating request gets lost. The save must still succeed with a single POST,
  // because a blind repeat could leave two contracts for the same lifts.
  client.loseResponse('POST', `${HEAD}/`)
  await (await typePeriods(client, YEAR)).click('Save')
  await client.see('AMC saved successfully')
  expect(client.sent('POST', `${HEAD}/`)).toHaveLength(1)
  // Merging is offered before the contract exists and must disappear once it has been saved.
  expect(client.offers('Merge Contract')).toBe(false)
  const periods = client.sent('POST', SET('ContractAmcPeriod'))[0]!.body as Rows
  // The period was typed once but applies to both lifts. A year that starts on 01-04-2026 ends the
  // day before its anniversary.
  expect(periods.lift_details!.map((row) => [row.id, row.amc_end_date])).toEqual([
    [3, '2027-03-31 00:00:00'],
    [5, '2027-03-31 00:00:00'],
  ])
  expect(client.sent('POST', SET('visitFrequency'))).toHaveLength(1)
  expect(client.sent('POST', SET('AmcDateSplit'))).toHaveLength(1)

  await client.click('Next')
  await agreeOnPayment(client)
  await client.click('Next')
  await client.see('Payment Details saved successfully')
  await client.click('Next')
  await client.click('Next')
  // Every step but the last has been saved by now, and still no lift may be reserved. That happens
  // on submission, as the count after "Submit" shows.
  expect(client.sent('GET', RESERVE)).toHaveLength(0)
  await client.click('Submit')
  await client.at('/Contract')
  expect(client.sent('GET', RESERVE)).toHaveLength(1)
  // The amount is owed per lift and includes the tax: 12000 × 1.18 = 14160 for lift 3 and again
  // for lift 5, neither split nor added up.
  const { lift_outstanding_bulk: owed } = client.sent('POST', SET('liftOutstanding_edit'))[0]!.body as Rows
  expect(owed!.map((row) => [row.lift_id, row.new_outstanding])).toEqual([
    [3, '14160'],
    [5, '14160'],
  ])
  expect(contracts(client).at(-1)).toMatchObject({ status: 'Contract Approved', lift_ids: [3, 5] })

  // The second window shares the backend, so it finds the lifts taken and refuses the same address
  // that worked at the start.
  const again = await openClient('/Contract/Create?customer_Id=1&lift_id=3,5', { backend: client.backend })
  await again.see('Some Lifts have already Quotation or Contract.')
})

test('offers to save the outstanding amounts again if the server failed when the contract came into force', async () => {
  const backend = createBackend()
  const { id } = backend.row('contract_details', { status: 'Contract Resubmitted' })
  const client = await openClient(`/Contract/Edit/${id}`, { backend })
  // The failure is set after the page has opened and before "Update", so it hits the last part of
  // the submission. The user still reaches the list, where the message and the button for a retry
  // appear.
  client.fail('POST', SET('liftOutstanding_edit'))
  await client.click('Update')
  await client.at('/Contract')
  await client.see('The outstanding amounts of the lifts were not updated.')
  // A function rather than a value, because the rows are read once before the retry and then
  // repeatedly by the poll.
  const owed = () => backend.rows('lift_outstanding').filter(({ contract_id }) => contract_id === id)
  // Shows that the failure really kept the amounts out. Without this check the poll below could
  // pass before the retry had done anything.
  expect(owed()).toEqual([])
  await client.click('Try again')
  await expect.poll(owed).not.toEqual([])
})

test('does not create a second contract for the same lifts or quotation from an outdated page', async () => {
  const start = await openClient('/')
  const { backend } = start
  // The optional chaining lets both null and an empty list pass, so the sample is an approved
  // quotation that merges no contracts.
  const quotation = some(
    backend.rows('quotation_details'),
    (row) => row.status === 'Quotation Approved' && !(row.merger_contract_ids as number[])?.length,
  )
  const ofQuotation = await openClient(`/Contract/FromQuotation/${quotation.id}`, { backend })
  // Waits until the page has loaded the quotation. If the status changed earlier, the page would
  // not be outdated and the test would check something else.
  await ofQuotation.see('Maintenance')
  const quotation_details = { status: 'Contract Created' }
  await $api.put(`quotation_details/${quotation.id}`, { quotation_details })
  await ofQuotation.click('Next')
  await ofQuotation.see('This quotation already has a contract.')
  expect(ofQuotation.sent('POST', `${HEAD}/`)).toHaveLength(0)

  const ofLifts = await openClient('/Contract/Create?customer_Id=1&lift_id=3', { backend })
  // The periods are typed first and the lifts are reserved afterwards, so the conflict arises
  // while the dialog is open and has to be found on "Save".
  const dialog = await typePeriods(ofLifts, YEAR)
  const contract_details = { customer_id: 1, lift_ids: [3], status: 'Contract Incomplete' }
  const { id: table_id } = (await $api.post('contract_details', { contract_details })).data.data
  const params = { status: 'Quotation Created', table_name: 'contract_details', table_id }
  // Reserves lift 3 for the other contract, as a submission from another window would.
  await $api.get('updateStatus/forLift', { params })
  await dialog.click('Save')
  await ofLifts.see('Some Lifts have already Quotation or Contract.')
  // Another press cannot help here, so the user is offered to load the page again.
  expect(ofLifts.offers('Load again')).toBe(true)
  expect(ofLifts.sent('POST', `${HEAD}/`)).toHaveLength(0)
})

test('does not continue a draft once another contract covers its lifts', async () => {
  const client = await openClient('/Contract/Create?customer_Id=1&lift_id=3')
  await (await typePeriods(client, YEAR)).click('Save')
  await client.see('AMC saved successfully')
  const { backend } = client
  const draft = contracts(client).at(-1)!.id
  const contract_details = { status: 'Contract Generated' }
  // "Contract Generated" is one of the states in `IN_APPROVAL`, so `readCovered` counts this
  // contract whatever its end date. As "Contract Incomplete" it would have been ignored.
  await $api.put(`contract_details/${await draftElsewhere()}`, { contract_details })

  await client.click('Next')
  await agreeOnPayment(client)
  await client.click('Next')
  // Both contracts are with customer 1, so `isTransferred` is false and `unlessCovered` throws a
  // `FinalError`. Pressing again does not get past it, unlike the warning for a transferred lift.
  await client.see('Already under another contract: ')
  // The edit page must refuse as well, since a draft can be picked up there after its first window
  // was closed.
  const later = await openClient(`/Contract/Edit/${draft}`, { backend })
  await later.click('Next')
  await agreeOnPayment(later)
  await later.click('Update')
  await later.see('Already under another contract: ')
  expect(backend.row('contract_details', { id: draft }).status).toBe('Contract Incomplete')
})

test('warns once that a transferred lift is still under the contract of its previous customer', async () => {
  const backend = createBackend()
  // The customer has to differ from 1, the customer in the address below. With the same one,
  // `readCovered` would report a conflict that stops the save instead of a warning.
  const { id, contract_no } = some(
    backend.rows('contract_details'),
    (row) => row.status === 'Contract Approved' && row.customer_id !== 1,
  )
  // The lift keeps its id but now names the contract of the other customer. Its end date must lie
  // in the future: an approved contract whose lift ended before today is expired and does not
  // cover anything.
  backend.insert('lift', { ...backend.row('lift', { id: 3 }), contract_id: id, amc_end_date: '2099-03-31' })
  const client = await openClient('/Contract/Create?customer_Id=1&lift_id=3', { backend })
  const dialog = await typePeriods(client, YEAR)
  await dialog.click('Save')
  await client.see(`(${String(contract_no)}). Press again to continue.`)
  // The check runs before the contract is created, so the warning leaves no half-saved contract
  // behind.
  expect(client.sent('POST', `${HEAD}/`)).toHaveLength(0)
  // The same dialog is pressed again because the step remembers in `isWarned` that it has warned.
  // On this second run it returns and the save goes on.
  await dialog.click('Save')
  await client.see('AMC saved successfully')
})

test('requires the agreement of a government customer before the contract is submitted', async () => {
  const first = await openClient('/')
  const { backend } = first
  // The sample customer is found by its code, and the lift by that customer and the status
  // "Approved".
  const { id: customer } = some(backend.rows('customer_dtl'), ({ cust_code }) => cust_code === 'C-1301')
  const { id: lift } = some(
    backend.rows('lift'),
    ({ customer_id, status }) => customer_id === customer && status === 'Approved',
  )
  const client = await openClient(`/Contract/Create?customer_Id=${customer}&lift_id=${lift}`, { backend })
  await (await typePeriods(client, YEAR)).click('Save')
  await client.see('AMC saved successfully')
  const hint = 'Please fill customer agreement name and work order number'
  await client.click('Next')
  // The payment page is left with its fields empty. This shows the hint but does not block the
  // way: the next clicks still reach the last page, and it is "Submit" that refuses.
  await client.click('Next')
  await client.see(hint)
  await client.click('Next')
  await client.click('Next')
  await client.click('Submit')
  await client.see('Nothing was submitted.')
  // The refusal comes before the first request, so no payment schedule is stored without the
  // agreement.
  expect(client.sent('POST', 'tapi/contract_payment_schedule')).toHaveLength(0)

  await client.click('Payment Details')
  await client.fill('Customer Agreement Name', 'AG-7')
  await client.fill('Work Order No', 'WO-9')
  await client.click('Terms and Conditions')
  await client.click('Submit')
  // With the agreement filled in, the next gap is reported: payment frequency and tax are still
  // open.
  await client.see('Choose the payment frequency and the tax.')
  await client.click('Payment Details')
  await agreeOnPayment(client)
  await client.click('Terms and Conditions')
  await client.click('Submit')
  await client.at('/Contract')
  expect(client.sent('POST', 'tapi/contract_payment_schedule')[0]!.body).toMatchObject({
    contract_payment_schedule: { cust_agreement_no: 'AG-7', work_order_no: 'WO-9' },
  })
})

test('creates a contract that ends on the same day as another one', async () => {
  const client = await openClient('/Contract/Merge/1/3')
  await client.see('AMC Details')
  const { lift_code, status } = client.backend.row('lift', { id: 3 })
  await (await client.beside(lift_code as string)).see(status as string)
  // No number of years is typed, because the end date comes from the other contract.
  const entries = { 'AMC Start Date': '01-04-2026', 'Basic Value': '9000' }
  // The buttons have other labels on this page than on the create page, so `typePeriods` has to be
  // told which ones to press.
  const texts = { edit: 'Edit AMC', common: 'Add AMC Period', copy: 'Copy To all' }
  const dialog = await typePeriods(client, entries, texts)
  await dialog.click('Save')
  await client.click('Payment Details')
  await client.choose('Payment Frequency', 'Monthly')
  await client.choose('Tax %', '18')
  // Saving the dialog sends nothing here, unlike on the create page. The contract is created, and
  // its lifts reserved, by the "Save" of the page itself.
  expect(client.sent('POST', `${HEAD}/`)).toHaveLength(0)
  await client.click('Save')
  await client.at('/Contract')
  expect(client.sent('POST', `${HEAD}/`)).toHaveLength(1)
  expect(client.sent('GET', RESERVE)).toHaveLength(1)
})

test('says at once that a contract has ended and no other can end with it', async () => {
  const backend = createBackend()
  const { id, contract_no } = some(
    backend.rows('contract_details'),
    (row) => row.status === 'Contract Approved' && row.customer_id === 1,
  )
  const payment = backend.row('contract_payment_schedule', { contract_detail_id: id })
  // The payment row gets an end date that is stored as 2026-03-31 and shown as 31-03-2026. The
  // message must appear on opening the page, before the user has typed anything.
  backend.insert('contract_payment_schedule', { ...payment, payment_end_date: '2026-03-31' })
  const client = await openClient('/Contract/Merge/1/3', { backend })
  await client.see(`${String(contract_no)} ended on 31-03-2026.`)
})

test('keeps the terms of a contract if there are none to choose from', async () => {
  const samples = createBackend()
  const { id, terms_and_condition_ids } = samples.row('contract_details', { status: 'Contract Resubmitted' })
  // Replaces one answer and leaves the rest of the sample backend as it is. With no terms to show,
  // the page cannot tick the stored ones.
  const backend = withChangedResponse(samples, 'module_with_group_with_terms', () => ({ data: null }))
  const client = await openClient(`/Contract/Edit/${id}`, { backend })
  await client.click('Update')
  await client.at('/Contract')
  // The stored ids must be sent back unchanged. Sending what the page shows as ticked would wipe
  // the terms of the contract.
  const changed = { contract_details: { terms_and_condition_ids, changed: false } }
  expect(client.sent('PUT', `${HEAD}/${id}`)[0]!.body).toMatchObject(changed)
})

test('puts a contract into force after two approvals', async () => {
  const start = await openClient('/')
  const { backend } = start
  const { id, contract_no } = some(contracts(start), ({ status }) => status === 'Contract Generated')
  // Both approvers use the same address; what differs is the user. The manager decides first, and
  // the default user of `openClient` gives the last approval.
  const address = `/Contract/Edit/${id}?flag=true&approve_flag=true`
  const first = await openClient(address, { as: 'manager', backend })
  await first.click('Approve')
  await first.see(`${contract_no} Approved Successfully`)
  await first.at('/Contract')
  // The outstanding amounts are written with the first approval, although the contract is not yet
  // in force. A later rejection therefore has to remove them again.
  expect(first.sent('POST', SET('liftOutstanding_edit'))).toHaveLength(1)
  const second = await openClient(address, { backend })
  await second.click('Approve')
  await second.at('/Contract')
  expect(some(contracts(second), (row) => row.id === id).status).toBe('Contract Approved')
})

test('makes the lifts live if contracts need no approval', async () => {
  const { backend } = await openClient('/')
  // Switches off each approval entry for contracts. One that stayed active would leave the
  // contract waiting at "Contract Generated".
  for (const { id, transaction_type } of backend.rows('approval_list'))
    if (transaction_type === 'Contract')
      await $api.put(`approval_list/${id}`, { approval_list: { active: false } })
  const { id } = backend.row('contract_details', { status: 'Contract Incomplete' })
  // In other tests a technician's submission ends at "Contract Generated". Here it must go
  // straight to "Contract Approved" and set the lifts to "Live".
  const client = await openClient(`/Contract/Edit/${id}`, { as: 'technician', backend })
  await client.click('Update')
  await client.at('/Contract')
  const { status, lift_ids } = backend.row('contract_details', { id })
  expect(status).toBe('Contract Approved')
  for (const lift of lift_ids as number[]) expect(backend.row('lift', { id: lift }).status).toBe('Live')
})

test('removes the outstanding amounts when the second approver rejects, and makes decided pages read-only', async () => {
  const { backend } = await openClient('/')
  const { id, lift_ids } = some(
    backend.rows('contract_details'),
    ({ status }) => status === 'Contract Generated',
  )
  // Selects by lift and not by contract, so amounts left behind under any contract of these lifts
  // would show up too.
  const owed = () =>
    backend.rows('lift_outstanding').filter(({ lift_id }) => lift_ids.includes(Number(lift_id)))
  const address = `/Contract/Edit/${id}?approve_flag=true`
  const first = await openClient(address, { as: 'manager', backend })
  await first.click('Approve')
  await first.at('/Contract')
  // Proves that the first approval stored amounts; otherwise the empty list at the end would say
  // nothing about the rejection.
  expect(owed()).not.toEqual([])
  await first.goTo(address)
  // Waits for the loaded page. On a page that is still empty, the check for absent buttons would
  // pass at once.
  await first.see('Maintenance')
  expect(first.offers('Update') || first.offers('Approve')).toBe(false)

  const second = await openClient(address, { backend })
  await second.click('Reject')
  await second.fill('Please enter reason for Rejection', 'Too cheap')
  // The page and the dialog both have a button "Reject", so the second click is limited to the
  // dialog.
  await new Person(document.querySelector('[role="dialog"]')!).click('Reject')
  await second.at('/Contract')
  expect(owed()).toEqual([])
})

test('lets approvers decide on a contract even if the outstanding amounts of its lifts cannot be updated', async () => {
  const backend = createBackend()
  const { id } = backend.row('contract_details', { status: 'Contract Generated' })
  const address = `/Contract/Edit/${id}?approve_flag=true`
  const failure = 'The outstanding amounts of the lifts were not updated.'
  const first = await openClient(address, { as: 'manager', backend })
  // A refusal with 403 concerns the amounts and not the decision: the approval still completes,
  // and the list page shows the message. The failure is set for one client, so the second
  // approver's window needs its own.
  first.fail('PUT', 'tapi/update_outstanding', 403)
  await first.click('Approve')
  await first.at('/Contract')
  await first.see(failure)

  const second = await openClient(address, { backend })
  second.fail('PUT', 'tapi/update_outstanding', 403)
  await second.click('Reject')
  // No reason is entered this time, and the rejection goes through all the same.
  await new Person(document.querySelector('[role="dialog"]')!).click('Reject')
  await second.at('/Contract')
  await second.see(failure)
  expect(backend.row('contract_details', { id }).status).toBe('Contract Rejected')
})

test('saves a contract that was sent back and asks for approval again, unless someone else has changed it', async () => {
  const start = await openClient('/')
  const { backend } = start
  const { id } = some(contracts(start), ({ status }) => status === 'Contract Resubmitted')
  const slow = await openClient(`/Contract/Edit/${id}`, { backend })
  // The page must have loaded before the direct change, otherwise it would start from the new
  // state and find no conflict.
  await slow.see('Update')
  await $api.put(`contract_details/${id}`, { contract_details: { terms_and_condition_ids: [] } })
  await slow.click('Update')
  await slow.see('Someone else has changed this in the meantime')

  const client = await openClient(`/Contract/Edit/${id}`, { backend })
  const dialog = await typePeriods(client, YEAR)
  await dialog.click('Save')
  await client.see('AMC saved successfully')
  // The author is also the last approver, so the contract would already be in force.
  expect(client.sent('POST', 'tapi/approval_process__multiple_insert')).toHaveLength(0)
  // The sum is 51,600. The typed period gives 12,000, and 39,600 comes from what the dialog leaves
  // alone: the next test types 24,000 and expects the same 39,600 on top.
  const paid = client.sent('POST', SET('ContractPaymentDetails'))[0]!.body as Rows
  expect(paid.payment_detail_bulk!.reduce((sum, row) => sum + Number(row.basic_value), 0)).toBe(
    12_000 + 39_600,
  )
  await client.click('Next')
  await client.choose('Payment Frequency', 'Monthly')
  const terms = (terms_and_condition_ids: unknown) =>
    $api.put(`contract_details/${id}`, { contract_details: { terms_and_condition_ids } })
  // Has to be read before `terms([1])` overwrites it, because the test restores it afterwards.
  const { terms_and_condition_ids: own } = some(contracts(client), (row) => row.id === id)
  await terms([1])
  await client.click('Update')
  await client.see('Someone else has changed this in the meantime')
  // Once the old terms are back, the same window can save without loading again. The check
  // therefore compares contents and does not stop at the mere fact that something was written in
  // between.
  await terms(own)
  await client.click('Update')
  await client.at('/Contract')
  expect(client.sent('POST', 'tapi/approval_process__multiple_insert')).toHaveLength(1)
  // The dialog has saved the period already, so neither the refused nor the successful "Update"
  // may send it again.
  expect(client.sent('POST', SET('ContractAmcPeriod'))).toHaveLength(1)
  expect(backend.row('contract_details', { id }).status).toBe('Contract Approved')
  expect(backend.rows('contract_payment_schedule').at(-1)!.payment_frequency).toBe('Monthly')
})

test('saves the instalments with every new price, because the approvers may decide in the inbox', async () => {
  const backend = createBackend()
  const { id } = backend.row('contract_details', { status: 'Contract Resubmitted' })
  const client = await openClient(`/Contract/Edit/${id}`, { as: 'technician', backend })
  // `place` counts from 0, so one set of instalments is expected after the price of 12000 and two
  // after 24000.
  for (const [place, price] of ['12000', '24000'].entries()) {
    await (await typePeriods(client, { ...YEAR, 'Basic Value': price })).click('Save')
    await expect.poll(() => client.sent('POST', SET('ContractPaymentDetails'))).toHaveLength(place + 1)
    // Waits until the dialog is gone, so that the next round does not type into the old one.
    await client.missAfterwards('For all lifts')
  }
  // Index 1 is the set for the second price: 24,000 + 39,600 = 63,600. Instalments kept from the
  // first price would give 51,600.
  const { payment_detail_bulk: paid } = client.sent('POST', SET('ContractPaymentDetails'))[1]!.body as Rows
  expect(paid!.reduce((sum, row) => sum + Number(row.basic_value), 0)).toBe(24_000 + 39_600)
})

test('plans the visits of a new policy when the user returns from the page of a lift', async () => {
  const backend = createBackend()
  const { id, lift_ids } = backend.row('contract_details', { status: 'Contract Resubmitted' })
  const [lift] = lift_ids as number[]
  const { id: policy_id } = backend.row('policy_type_mstr', { ptype: 'Labour only' })
  const { id: quarterly } = backend.row('schedule_visit_mstr', { visit: 'Quarterly' })
  const scopes = backend.rows('scope_of_work').filter(({ lift_id }) => lift_id === lift)
  // Changes the policy of the lift while the contract still holds the visits planned for the old
  // one. The page then has to plan them again without any input.
  for (const scope of scopes) backend.insert('scope_of_work', { ...scope, policy_id })
  const client = await openClient(`/Contract/Edit/${id}?flag=true`, { backend })
  await client.click('Update')
  await client.at('/Contract')
  const of = (set: string, rows: string) =>
    (client.sent('POST', SET(set))[0]!.body as Rows)[rows]!.filter(({ lift_id }) => lift_id === lift)
  // Matching against a list of one also checks the length, so an extra schedule row for the lift
  // would fail.
  expect(of('ContractVisitSchedule', 'visit_schedule_bulk')).toMatchObject([{ frequency_id: quarterly }])
  const planned = of('visitFrequency', 'visit_frequency_bulk')
  // Several days are planned, all with the same frequency. The set reduces them to the distinct
  // values, so a day left over from the old plan would appear as a second entry.
  expect([...new Set(planned.map(({ frequency }) => frequency))]).toEqual([quarterly])
})

test('lets authors change the price of a contract that was sent back, and then submit it', async () => {
  const backend = createBackend()
  const { id } = backend.row('contract_details', { status: 'Contract Resubmitted' })
  const client = await openClient(`/Contract/Edit/${id}`, { as: 'technician', backend })
  await (await typePeriods(client, YEAR)).click('Save')
  await client.see('AMC saved successfully')
  // The dialog has just changed the stored contract. The window must recognise this as its own
  // change and not report that someone else made it.
  await client.click('Update')
  await client.see('The contract is now under "Pending".')
  await client.at('/Contract')
  expect(client.sent('POST', 'tapi/approval_process__multiple_insert')).toHaveLength(1)
  expect(backend.row('contract_details', { id }).status).toBe('Contract Generated')
})

test('does not mistake a different order of the rows for a change', async () => {
  const start = await openClient('/')
  const { backend } = start
  const { id } = some(contracts(start), ({ status }) => status === 'Contract Resubmitted')
  // Counts how often the contract is read, both to alternate the order and to prove at the end
  // that there was a second read.
  let reads = 0
  const restless = withChangedResponse(backend, 'contract_details_edit', (answer) => {
    reads++
    const lists = ['amc_period', 'visit_schedule', 'payment_details']
    const turned = lists.map((name) => [name, (answer[name] as unknown[]).toReversed()])
    // Odd reads get the stored order and even ones the reversed lists: the page loads one order
    // and meets the other when it checks for changes. `toReversed` copies, so the lists of the
    // answer itself stay as they are.
    return reads % 2 ? answer : { ...answer, ...Object.fromEntries(turned) }
  })
  const client = await openClient(`/Contract/Edit/${id}`, { backend: restless })
  await client.see('Update')
  await client.click('Update')
  await client.at('/Contract')
  // With a single read there would have been nothing to compare, and the test would pass without
  // testing the order.
  expect(reads).toBeGreaterThan(1)
})

test('lets authors finish and correct their contracts, but not change submitted ones', async () => {
  const start = await openClient('/', { as: 'technician' })
  const { backend } = start
  const [submitted, begun, returned] = ['Generated', 'Incomplete', 'Resubmitted'].map(
    (state) => some(contracts(start), ({ status }) => status === `Contract ${state}`).id,
  )
  for (const own of [begun, returned]) {
    // Starts on the view page, so the way from there to editing is covered too. Both contracts end
    // up waiting for approval, because a technician does not have the last word.
    const client = await openClient(`/Contract/View/${own}`, { as: 'technician', backend })
    await client.click('Edit')
    await client.click('Update')
    await client.at('/Contract')
    expect(some(contracts(client), ({ id }) => id === own).status).toBe('Contract Generated')
  }
  const other = await openClient(`/Contract/Edit/${submitted}`, { as: 'technician', backend })
  await other.see('Maintenance')
  expect(other.offers('Update')).toBe(false)
})

test('completes a contract on the edit page after its first save was interrupted', async () => {
  const { backend } = await openClient('/')
  const contract_details = { customer_id: 1, lift_ids: [3], status: 'Contract Incomplete' }
  // Stores just the head of the contract, with no periods, which is the state after a save that
  // broke off following its first request.
  const { id } = (await $api.post('contract_details', { contract_details })).data.data
  const client = await openClient(`/Contract/Edit/${id}`, { backend })
  await client.click('Update')
  // Without an end date for each lift the contract cannot be submitted, so "Update" names the gap
  // instead of leaving the page.
  await client.see('Please select Amc date for all lifts')
  await (await typePeriods(client, YEAR)).click('Save')
  await client.see('AMC saved successfully')
  expect(client.sent('POST', SET('visitFrequency'))).toHaveLength(1)
  await client.click('Next')
  await agreeOnPayment(client)
  await client.click('Update')
  await client.at('/Contract')
})

test('reserves the lifts of a contract only when it is submitted, whichever draft was saved last', async () => {
  const first = await openClient('/Contract/Create?customer_Id=1&lift_id=3', { as: 'technician' })
  const { backend } = first
  await (await typePeriods(first, YEAR)).click('Save')
  await first.see('AMC saved successfully')
  // Looks the lift up at each call, since its status and contract change several times in this
  // test.
  const lift = () => backend.row('lift', { id: 3 })
  expect(lift().status).toBe('Approved')
  const { id } = contracts(first).at(-1)!
  const other = await draftElsewhere()
  // The draft saved last takes over the lift. The first draft must still win it back when it is
  // submitted.
  expect(lift().contract_id).toBe(other)

  const client = await openClient(`/Contract/Edit/${id}`, { as: 'technician', backend })
  await client.click('Next')
  await agreeOnPayment(client)
  await client.click('Update')
  await client.at('/Contract')
  expect(lift()).toMatchObject({ status: 'Quotation Created', contract_id: id })
  // The end date must be that of the submitted contract and not the 2099-03-31 of the other draft.
  // The comparison looks for the day within the stored text, so a time after it does no harm.
  expect(String(lift().amc_end_date)).toContain('2027-03-31')
})

test.each([
  ['asks before it submits a contract whose lifts now have a quotation', 'Quotation Generated'],
  ['submits an old contract whose first save has reserved its lifts', ''],
])('%s', async (_, quoted) => {
  const { backend } = await openClient('/')
  const id = await draftElsewhere()
  const params = { status: 'Quotation Created', table_name: 'contract_details', table_id: id }
  // The lift is now reserved for this very contract. That alone must not count as a conflict,
  // which is what the case with an empty `quoted` checks.
  await $api.get('updateStatus/forLift', { params })
  if (quoted) backend.insert('quotation_details', { customer_id: 1, lift_ids: [3], status: quoted })
  const client = await openClient(`/Contract/Edit/${id}`, { backend })
  await (await typePeriods(client, YEAR)).click('Save')
  await client.see('AMC saved successfully')
  await client.click('Next')
  await agreeOnPayment(client)
  await client.click('Update')
  if (quoted) {
    // The first press warns and leaves the contract incomplete; the second one submits it. In the
    // case without a quotation a single press has to be enough.
    await client.see('Already in another quotation or contract: L-001. Press again to continue.')
    expect(backend.row('contract_details', { id }).status).toBe('Contract Incomplete')
    await client.click('Update')
  }
  await client.at('/Contract')
})

test.each(['ContractVisitSchedule', 'visitFrequency'])(
  'saves the visits of a contract later if %s failed and the page was closed',
  async (failed) => {
    const client = await openClient('/Contract/Create?customer_Id=1&lift_id=3')
    // The two cases break the save at different requests for the visits, so the later window finds
    // different parts already stored.
    client.fail('POST', SET(failed))
    await (await typePeriods(client, YEAR)).click('Save')
    await client.see('Try again')
    const { backend } = client
    const { id } = contracts(client).at(-1)!
    // A new window knows nothing of the failed attempt. It has to see from the stored data that
    // visits are lacking, and save them on submission.
    const later = await openClient(`/Contract/Edit/${id}`, { backend })
    await later.click('Next')
    await agreeOnPayment(later)
    await later.click('Update')
    await later.at('/Contract')
    const days = backend.rows('visit_frequency').filter(({ contract_id }) => contract_id === id)
    // Exactly four days for one lift and one year: a save that repeated days already stored would
    // give more.
    expect(days).toHaveLength(4)
    expect(backend.rows('contract_visit_schedule').at(-1)).toMatchObject({ contract_detail_id: id })
  },
)

// The last column is the form in which the instalments are absent. Both null and undefined occur,
// so the page must cope with either.
test.each([
  ['Quotation Incomplete', 'PaymentDetails', null],
  ['Contract Incomplete', 'ContractPaymentDetails', undefined],
  ['Contract Resubmitted', 'ContractPaymentDetails', null],
])('calculates missing instalments for a record with the status "%s"', async (status, set, none) => {
  const samples = createBackend()
  // The first word of the status gives the names: "Quotation Incomplete" leads to the page
  // `Quotation`, the table `quotation_details` and the answer `quotation_details_edit`.
  const [page] = status.split(' ')
  const table = `${page!.toLowerCase()}_details`
  const { id } = samples.row(table, { status })
  const withoutInstalments = withChangedResponse(samples, `${table}_edit`, (answer) => ({
    ...answer,
    payment_details: none,
    consolidate_payment: none,
  }))
  // Wraps the backend a second time, so both changed answers apply together. A group without terms
  // is put in front of the real ones, which must not break the page either.
  const backend = withChangedResponse(withoutInstalments, 'module_with_group_with_terms', ({ data }) => {
    const { terms_group } = data as { terms_group: object[] }
    return { data: { terms_group: [{ name: 'None', terms_and_conditions: none }, ...terms_group] } }
  })
  const client = await openClient(`/${page}/Edit/${id}`, { backend })
  await client.click('Update')
  await client.at(`/${page}`)
  const { payment_detail_bulk } = client.sent('POST', SET(set))[0]!.body as Rows
  expect(payment_detail_bulk!.length).toBeGreaterThan(0)
})

test.each([
  ['Quotation Resubmitted', 'Quotation/Edit', 'Update', 'PaymentDetails'],
  ['Contract Incomplete', 'Contract/Edit', 'Update', 'ContractPaymentDetails'],
  ['Quotation Approved', 'Contract/FromQuotation', 'Next', 'ContractPaymentDetails'],
])('calculates instalments again if "%s" was left with a new price', async (status, page, button, set) => {
  const samples = createBackend()
  const table = `${status.split(' ')[0]!.toLowerCase()}_details`
  const { id } = samples.row(table, { status })
  // Set when the page reads the record, because the number of periods is not known before. It is
  // still 0 until then, so compare with it after the page has loaded.
  let price = 0
  const backend = withChangedResponse(samples, `${table}_edit`, (answer) => {
    // The monthly price is changed along with the total to keep the two consistent: 100,000 over
    // 12 months gives 8333.33. The stored instalments still belong to the old price.
    const amc_period = (answer.amc_period as Record<string, number>[]).map((period) => ({
      ...period,
      basic_value: 100_000,
      per_month: (100_000 / period.total_month!).toFixed(2),
    }))
    price = amc_period.length * 100_000
    return { ...answer, amc_period }
  })
  const client = await openClient(`/${page}/${id}`, { backend })
  await client.click(button)
  // On the page for a quotation the instalments are saved by the second "Next", after the payment
  // schedule has appeared.
  if (button === 'Next') {
    await client.see('Payment Schedule')
    await client.click('Next')
  }
  await expect.poll(() => client.sent('POST', SET(set))).toHaveLength(1)
  const { payment_detail_bulk: paid } = client.sent('POST', SET(set))[0]!.body as Rows
  // Rounded because instalments with two decimals may miss the total slightly: twelve times
  // 8333.33 is 99,999.96.
  expect(Math.round(paid!.reduce((sum, row) => sum + Number(row.basic_value), 0))).toBe(price)
})

test('does not change a contract that was decided on or submitted from another window', async () => {
  const start = await openClient('/')
  const { backend } = start
  for (const [state, reason] of [
    ['Contract Rejected', 'This contract was rejected.'],
    ['Contract Approved', 'This contract is in force'],
  ] as const) {
    const { id } = some(contracts(start), ({ status }) => status === state)
    const decided = await openClient(`/Contract/Edit/${id}`, { backend })
    // The reason has to be on screen first. Checking for absent buttons on a page that is still
    // loading would prove nothing.
    await decided.see(reason)
    expect(decided.offers('Update') || decided.offers('Edit AMC Details')).toBe(false)
  }

  const open = await openClient('/Contract/Create?customer_Id=1&lift_id=3', { backend })
  await (await typePeriods(open, YEAR)).click('Save')
  await open.see('AMC saved successfully')
  const contract_details = { status: 'Contract Generated' }
  // Submits the draft behind the open page, which still believes that it is editing an unfinished
  // contract.
  await $api.put(`contract_details/${contracts(open).at(-1)!.id}`, { contract_details })
  await open.click('Next')
  await agreeOnPayment(open)
  await open.click('Next')
  await open.see('This has already been submitted.')
  // The payment step must look at the stored status before it sends anything, so the submitted
  // contract keeps its payment data.
  expect(open.sent('POST', 'tapi/contract_payment_schedule')).toHaveLength(0)
})
