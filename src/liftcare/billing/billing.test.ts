/*
 * Runs the billing pages and the approval inbox against a test backend, and checks both what the
 * user sees and what the backend has stored. Raising a bill takes several writes in order: the
 * bill itself, the flag on its dates, then the request for approval. A rejection has to release
 * the dates again. Many tests break this chain at one point, by a failed request, a lost response
 * or a cut connection, and then check that a later attempt completes it without writing anything
 * twice. A second client on the same backend plays another user or a later visit.
 */
import { expect, test } from 'vitest'
import { openClient } from '../../../test/client'
import { eachRow, withChangedResponse, without } from '../../../test/changed-response'
import { withoutEmptyLists } from '../../../test/other-forms'
import { createBackend } from '../../../backend/backend'
import { approvalRequest, signIn } from '../../../backend/testing'
import { sheetColumns } from '@/kit/lists/sheet-columns'
import { shownDate } from '@/kit/values/dates'
import { dues } from './bill-lists'

type Body = Record<string, Record<string, unknown>>

/**
 * The first test needs at least two unbilled dates for this contract in the backend's data.
 */
const CONTRACT = 'CN-1001'

test('raises a bill for two dates only once, even if requests fail', async () => {
  const client = await openClient('/billing')
  const { backend } = client
  await client.see(CONTRACT)
  const flags = () => backend.rows('contract_consolidate_payment').filter(({ bill_flag }) => bill_flag).length
  const [bills, billed] = [backend.rows('billing_details').length, flags()]

  await client.click(`Select ${CONTRACT}`)
  // Both dates have the same label, so the second box is found by its position.
  const boxes = [...document.querySelectorAll<HTMLInputElement>(`[aria-label="Select ${CONTRACT}"]`)]
  boxes[1]!.click()
  await client.click('Raise Bill (2)')
  // Two dates with 25 lifts each give 50 lines.
  await client.see('of 50')
  await client.choose('HSN', '998718')
  // The bill is stored although its response is lost, and then its dates cannot be flagged. The
  // second click has to go on with this bill instead of raising another.
  client.loseResponse('POST', 'tapi/billing_details')
  client.fail('PUT', 'tapi/contract_consolidate_payment_bill_flag')
  const dialog = await client.beside('Vendor No')
  await dialog.click('Raise Bill')
  await client.see('its dates can still be billed again')
  await dialog.click('Raise Bill')
  await client.see('Bill Raised Successfully')
  expect(backend.rows('billing_details')).toHaveLength(bills + 1)
  expect(flags()).toBe(billed + 2)
  expect(client.sent('GET', 'tapi/update_billing_status/')).toHaveLength(1)
})

test('shows a date to bill as a day, but sends it back as it came', async () => {
  const withTime = eachRow((due) => ({ ...due, schedule_bill_date: `${due.schedule_bill_date}T00:00:00` }))
  const backend = withChangedResponse(createBackend(), 'billing_detail?', withTime)
  const client = await openClient('/billing', { backend })
  await client.click(`Raise Bill ${CONTRACT}`)
  await client.see('Vendor No')
  // The day goes back with its time, exactly as the list received it, while the table shows it
  // without.
  const day = client.sent('GET', 'tapi/billing_view')[0]!.query.get('payment_date[]')
  expect(day).toMatch(/^\d{4}-\d\d-\d\dT00:00:00$/)

  expect(client.reads(`${shownDate(day)} 25`)).toBe(true)
  // The sheet columns have a `value` function of their own, which has to give the same day as the
  // table.
  const column = sheetColumns(dues(() => {}).columns).find(({ text }) => text === 'Schedule Bill Date')
  expect((column!.value as (row: object) => unknown)({ schedule_bill_date: day })).toBe(shownDate(day))
})

test('applies "Select all rows" only to the lifts that a search has found', async () => {
  const client = await openClient('/billing')
  await client.click(`Raise Bill ${CONTRACT}`)
  await client.see('25 of 25 in the bill')
  const dialog = await client.beside('Vendor No')
  await dialog.fill('Search', 'L-006')
  // All 25 lifts start in the bill. The search leaves one row, so the click removes that one and
  // 24 remain. If it applied to the hidden rows too, none would remain.
  await dialog.click('Select all rows')
  await client.see('24 of 25 in the bill')
})

test('does not raise a bill on Enter in a field, because more fields follow', async () => {
  const client = await openClient('/billing')
  await client.click(`Raise Bill ${CONTRACT}`)
  await client.fill('Vendor No', '1207')
  const field = [...document.querySelectorAll('input')].find(({ value }) => value === '1207')
  // The event must be cancelable, because otherwise `defaultPrevented` would stay false whatever
  // the page does. It bubbles so that a handler on a surrounding element receives it too.
  const enter = new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true })
  field!.dispatchEvent(enter)
  expect(enter.defaultPrevented).toBe(true)
})

test('raises and approves a bill using only calls that the real server promises', async () => {
  const backend = createBackend({ withProposals: false })
  const office = await openClient('/billing?tab=pending', { backend })
  await office.see('Maple Residency')
  await office.click('Create Bill')
  await office.click(`Raise Bill ${CONTRACT}`)
  await office.choose('HSN', '998718')
  await (await office.beside('Vendor No')).click('Raise Bill')
  await office.see('Bill Raised Successfully')
  const { id, billing_no } = backend.rows('billing_details').at(-1)!
  await office.click('Pending')
  await office.see(String(billing_no))

  // The approver is another user on the same backend, so the bill can be reviewed here only if the
  // office's requests have stored it completely.
  const approver = await openClient('/billing?tab=raised_bill', { backend, as: 'manager' })
  await approver.click(`Review ${billing_no}`)
  await (await approver.beside('Vendor No')).click('Approve')
  await approver.see('Bill Approved Successfully')
  expect(backend.row('billing_details', { id }).status).toBe('approved')
})

test('saves the corrections of an approver first, and does not approve the bill if that fails', async () => {
  const client = await openClient('/billing?tab=raised_bill', { as: 'manager' })
  await client.click('Review')
  await client.click('IGST')
  await client.fill('Narration', 'April')
  const id = client.backend.row('billing_details', { status: 'created' }).id
  // The corrections are sent before the decision. If they fail, no decision may follow, or the
  // bill would be approved with the old tax.
  client.fail('PUT', `tapi/billing_details/${id}`)
  await client.click('Approve')
  await client.see('The bill was not approved.')
  expect(client.sent('PUT', 'tapi/approval_process_multiple_update')).toHaveLength(0)
  // `whileUndecided` looks up the current state of a bill in this list. A 404 from it must not
  // stop the second attempt.
  client.fail('GET', 'tapi/billing_detailsAll', 404)
  await client.click('Approve')
  await client.see('Bill Approved Successfully')
  // The last request is the one from the second attempt. An empty vendor number is sent as null.
  const { billing_details } = client.sent('PUT', `tapi/billing_details/${id}`).at(-1)!.body as Body
  expect(billing_details).toMatchObject({ tax_flag: 1, narration: 'April', vendor_no: null })
  expect(client.backend.row('billing_details', { id }).status).toBe('approved')
})

test('lets an approver decide on a bill even if its payment term cannot be loaded', async () => {
  const client = await openClient('/billing?tab=raised_bill', { as: 'manager' })
  // The request is set to fail before the review opens, so the review has to manage without the
  // payment term from the start.
  client.fail('GET', 'tapi/payment_term_mstr', 403)
  await client.click('Review')
  await (await client.beside('Vendor No')).click('Approve')
  await client.see('Bill Approved Successfully')
})

test('asks for the tax if it could not be loaded, and keeps other missing values as they are', async () => {
  const backend = createBackend()
  const { id, hsn } = backend.row('billing_details', { status: 'created' })
  const untold = without(['tax_flag', 'hsn', 'narration', 'vendor_no'])
  const client = await openClient('/billing?tab=raised_bill', {
    as: 'manager',
    backend: withChangedResponse(backend, 'billing_detailsAll', untold),
  })
  await client.click('Review')
  // The tax is not named here, because the user has to choose it before approving. The other
  // fields may stay missing.
  await client.see('Could not be loaded: HSN, Vendor No, Narration.')
  await client.click('Approve')
  await client.see('Choose the tax')
  await client.click('IGST')
  await client.click('Approve')
  await client.see('Bill Approved Successfully')
  // Makes sure that there is an HSN to lose. If it were empty in the data, the next check would
  // pass even if saving had erased it.
  expect(hsn).toBeTruthy()
  expect(backend.row('billing_details', { id })).toMatchObject({ status: 'approved', tax_flag: 1, hsn })
})

test('rejects a bill, lists it as rejected and lets its dates be billed again', async () => {
  const client = await openClient('/billing?tab=raised_bill', { as: 'manager' })
  const billed = () =>
    client.backend.rows('contract_consolidate_payment').filter(({ bill_flag }) => bill_flag).length
  const before = billed()
  await client.click('Review')
  await client.see('Vendor No')
  await client.click('Reject')
  // The review and the question both have a "Reject" button. Only the one beside this sentence
  // confirms the rejection.
  const question = await client.beside('will not be sent to its customer.')
  await question.click('Reject')
  await client.see('Bill Rejected')
  // A rejected bill is also made inactive, which is how it is found here.
  const [bill] = client.backend.rows('billing_details').filter(({ active }) => active === false)
  expect(bill).toMatchObject({ status: 'rejected' })
  // The bill covered one date, so one flag fewer is set.
  expect(billed()).toBe(before - 1)
  const office = await openClient('/billing?tab=rejected', { backend: client.backend })
  await office.see(String(bill!.billing_no))
})

// The last number is how many dates are released: one normally, none if the server refuses. The
// rejection itself has to succeed in both cases.
test.each([
  ['lets the dates of a bill be billed again', false, 1],
  ['rejects a bill even if the server does not release its dates', true, 0],
])('%s after a rejection in the inbox', async (_, isRefused, released) => {
  const client = await openClient('/approval_inbox', { as: 'manager' })
  const billed = () =>
    client.backend.rows('contract_consolidate_payment').filter(({ bill_flag }) => bill_flag).length
  const before = billed()
  await client.click('Reject B-1003')
  if (isRefused) client.fail('PUT', 'tapi/contract_consolidate_payment_bill_flag')
  await client.click('Yes')
  await client.see('Rejected Successfully')
  expect(billed()).toBe(before - released)
})

test('does not reject a bill if the connection fails before its dates are known', async () => {
  const client = await openClient('/approval_inbox', { as: 'manager' })
  const { id } = client.backend.row('billing_details', { billing_no: 'B-1003' })
  await client.click('Reject B-1003')
  // The dates are read before the decision is sent. If the decision went first, a failure here
  // could leave the bill rejected and its dates still flagged.
  client.loseResponse('GET', `tapi/billing_raised/${id}`)
  await client.click('Yes')
  await client.see('The server cannot be reached')
  expect(client.sent('PUT', 'tapi/approval_process_multiple_update')).toHaveLength(0)
})

test('does not bill again what someone else has billed in the meantime', async () => {
  const client = await openClient('/billing')
  const { backend } = client
  await client.click('Raise Bill CN-1001')
  await client.choose('HSN', '998718')

  // The colleague calls the backend directly while the dialog already holds its lines. The new
  // bill covers the same payments, but its date is not flagged, so the flags alone do not reveal
  // the clash.
  const colleague = await signIn('Administrator', 'acme', backend)
  const [due] = backend.rows('contract_consolidate_payment').filter((row) => !row.bill_flag)
  const { contract_detail_id: contract_id, payment_date } = due!
  const question = `id=${contract_id}&payment_date[]=${payment_date}`
  const { body } = await colleague('GET', `/tapi/billing_view?${question}`)
  const { data, contract_lift_details } = body as Record<string, Record<string, unknown>[]>
  const { start_period: period_from, end_period: period_to } = data![0]!
  const ids = contract_lift_details!.map(({ contract_pmt_detail_id }) => contract_pmt_detail_id)
  const billing_details = { contract_id, period_from, period_to, contract_payment_detail_id: ids }
  await colleague('POST', '/tapi/billing_details', { billing_details })

  await (await client.beside('Vendor No')).click('Raise Bill')
  await client.see('already covers this')
  expect(client.sent('POST', 'tapi/billing_details')).toHaveLength(0)
})

test('does not bill a date whose contract has been replaced in the meantime', async () => {
  // The server may answer 404 because nothing is left to bill.
  const client = await openClient('/billing', { backend: withoutEmptyLists(createBackend(), 404) })
  await client.click('Raise Bill CN-1001')
  await client.choose('HSN', '998718')
  const contract = client.backend.row('contract_details', { contract_no: 'CN-1001' })
  const replaced = { status: 'Merged with O/S', merged_date: '2020-01-01' }
  // The row keeps its id, so it takes the place of the stored contract while the dialog still
  // holds the old payments.
  client.backend.insert('contract_details', { ...contract, ...replaced })
  await (await client.beside('Vendor No')).click('Raise Bill')
  await client.see('The payments of this contract have changed in the meantime')
  expect(client.sent('POST', 'tapi/billing_details')).toHaveLength(0)
})

test('keeps dates as billed if another bill for them is still valid', async () => {
  const client = await openClient('/approval_inbox', { as: 'manager' })
  // Without its id, the copy becomes a second bill for the same payments. It is approved, so
  // releasing the dates would let them be billed twice.
  const { id: _, ...bill } = client.backend.row('billing_details', { billing_no: 'B-1003' })
  const valid = { ...bill, billing_no: 'B-1999', status: 'approved', branch_id: 2 }
  client.backend.insert('billing_details', valid)
  await client.click('Reject B-1003')
  await client.click('Yes')
  await client.see('Rejected Successfully')
  expect(client.sent('PUT', 'tapi/contract_consolidate_payment_bill_flag')).toHaveLength(0)
})

test('sends a bill for approval from the list if that was interrupted', async () => {
  const client = await openClient('/billing')
  const { backend } = client
  await client.click('Raise Bill CN-1001')
  await client.choose('HSN', '998718')
  // The connection ends after the bill is stored but before approval is requested, so no approver
  // has been asked yet.
  client.cutOff('PUT', 'tapi/contract_consolidate_payment_bill_flag')
  await (await client.beside('Vendor No')).click('Raise Bill')
  await client.see('its dates can still be billed again')
  // The server may answer 404 because no one has been asked yet.
  const later = await openClient('/billing?tab=raised_bill', { backend: withoutEmptyLists(backend, 404) })
  const { billing_no } = backend.rows('billing_details').at(-1)!
  await later.click(`Review ${billing_no}`)
  await later.click('Send for approval')
  // The button has to disappear after sending. Opening the bill again shows whom it is waiting
  // for, so the request must have been stored.
  await later.missAfterwards('Send for approval')
  await later.click(`Review ${billing_no}`)
  await later.see('Waiting for Vikram Nair.')
})

test('completes the rejection of a bill if the connection was lost, and lets its dates be billed again', async () => {
  const client = await openClient('/billing?tab=raised_bill', { as: 'manager' })
  const { backend } = client
  const billed = () => backend.rows('contract_consolidate_payment').filter((row) => row.bill_flag).length
  const before = billed()
  await client.click('Review')
  await client.see('Vendor No')
  await client.click('Reject')
  // The backend stores this decision, but the page cannot know that, so it says only that it may
  // not have been saved.
  client.cutOff('PUT', 'tapi/approval_process_multiple_update')
  await (await client.beside('will not be sent to its customer.')).click('Reject')
  await client.see('may not have been saved')
  const later = await openClient('/billing?tab=raised_bill', { backend })
  await later.click('Review')
  // A later visit finds the stored decision on a bill that still looks undecided, and offers to
  // finish the rest.
  await later.see('This bill was rejected, but does not show it yet.')
  await later.click('Complete')
  await later.see('Bill Rejected')
  expect(backend.rows('billing_details').filter(({ active }) => active === false)).toHaveLength(1)
  expect(billed()).toBe(before - 1)
})

test('completes a bill after which nothing of its contract is left to bill', async () => {
  const backend = createBackend()
  const { id } = backend.row('contract_details', { contract_no: CONTRACT })
  const dates = backend.rows('contract_consolidate_payment').filter((row) => row.contract_detail_id === id)
  const [last, ...others] = dates.filter(({ bill_flag }) => !bill_flag)
  // Flags every open date of the contract but one, so that the next bill uses up the last.
  // Requests for what is left to bill may then get a 404 instead of an empty list.
  for (const row of others) backend.insert('contract_consolidate_payment', { ...row, bill_flag: true })
  const client = await openClient('/billing', { backend: withoutEmptyLists(backend, 404) })
  await client.click(`Raise Bill ${CONTRACT}`)
  await client.choose('HSN', '998718')
  client.fail('POST', 'tapi/approval_process__multiple_insert')
  await (await client.beside('Vendor No')).click('Raise Bill')
  await client.see('was not sent for approval')
  // The date is flagged before approval is requested, so the failed request leaves it flagged.
  expect(backend.row('contract_consolidate_payment', { id: last!.id }).bill_flag).toBe(true)
  const later = await openClient('/billing?tab=raised_bill', { backend: withoutEmptyLists(backend, 404) })
  await later.click(`Review ${backend.rows('billing_details').at(-1)!.billing_no}`)
  await later.click('Send for approval')
  await later.missAfterwards('Send for approval')
  expect(later.sent('POST', 'tapi/approval_process__multiple_insert')).toHaveLength(1)
})

test('does not let anyone raise an interrupted bill again, and completes it later', async () => {
  const client = await openClient('/billing')
  const { backend } = client
  const [due] = backend.rows('contract_consolidate_payment').filter((row) => !row.bill_flag)
  await client.click('Raise Bill CN-1001')
  await client.choose('HSN', '998718')
  // The bill is stored, but its dates are not flagged and remain in the list. Another user must
  // therefore be stopped by the bill itself.
  client.cutOff('POST', 'tapi/billing_details')
  await (await client.beside('Vendor No')).click('Raise Bill')
  await client.see('The bill was not raised')
  // Its dates are still offered, to other users as well.
  const other = await openClient('/billing', { backend })
  await other.click('Raise Bill CN-1001')
  await other.choose('HSN', '998718')
  await (await other.beside('Vendor No')).click('Raise Bill')
  await other.see('already covers this')
  expect(other.sent('POST', 'tapi/billing_details')).toHaveLength(0)

  // The user closes the page and opens it again later.
  const later = await openClient('/billing?tab=raised_bill', { backend })
  const raised = backend.rows('billing_details').at(-1)!
  await later.click(`Review ${raised.billing_no}`)
  await later.click('Send for approval')
  await later.missAfterwards('Send for approval')
  // Sending for approval from the review also sets the flag that the interrupted attempt never
  // reached.
  expect(backend.row('contract_consolidate_payment', { id: due!.id }).bill_flag).toBe(true)
  expect(later.sent('POST', 'tapi/approval_process__multiple_insert')).toHaveLength(1)
})

test('does not send a bill for approval again if someone else has done so', async () => {
  const client = await openClient('/billing')
  const { backend } = client
  await client.click('Raise Bill CN-1001')
  await client.choose('HSN', '998718')
  client.cutOff('POST', 'tapi/billing_details')
  await (await client.beside('Vendor No')).click('Raise Bill')
  await client.see('The bill was not raised')
  const later = await openClient('/billing?tab=raised_bill', { backend })
  const { id, billing_no } = backend.rows('billing_details').at(-1)!
  await later.click(`Review ${billing_no}`)
  // The review shows the bill as unsent before the colleague sends it, so what it has loaded is
  // then outdated. The click has to check the backend again, or approval would be requested twice.
  await later.see('has not been sent for approval yet')
  const colleague = await signIn('Administrator', 'acme', backend)
  const request = approvalRequest(backend, 'Billing', id, 'Administrator')
  await colleague('POST', '/tapi/approval_process__multiple_insert', request)
  await later.click('Send for approval')
  await later.missAfterwards('Send for approval')
  expect(later.sent('POST', 'tapi/approval_process__multiple_insert')).toHaveLength(0)
})
