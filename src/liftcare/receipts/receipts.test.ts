/*
 * Drives the receipt pages the way a user does, by label and visible text, against a backend with
 * sample rows. Clients opened on the same backend share its rows, which is how a test plays a
 * second user, a later visit or a fresh start after a lost connection. Failures are set up just
 * before the step that should meet them. Tests then check three things: the message shown, the
 * requests that one client has sent, and the rows that were stored. Many find the receipt just
 * booked as the last row, so the order of inserts matters.
 */
import { expect, test } from 'vitest'
import { createBackend } from '../../../backend/backend'
import { approvalRequest, signIn } from '../../../backend/testing'
import { openClient } from '../../../test/client'
import { eachRow, withChangedResponse } from '../../../test/changed-response'
import { withoutEmptyLists } from '../../../test/other-forms'
import { readLeft } from './form/completion'
import { contractsOf } from './form/payer'
import { readExcessUsers } from './list/excess-users'

type Client = Awaited<ReturnType<typeof openClient>>
/**
 * The rows of a request or an answer, grouped under the name of their set.
 */
type Rows = Record<string, Record<string, unknown>[]>

/**
 * Expects an open receipt form and fills in what a cheque needs. The instrument number is the same
 * each time, so two receipts paid this way with the same amount count as the same cheque. An empty
 * amount leaves that field blank.
 */
async function pay(client: Client, amount: string) {
  await client.choose('Mode of Receipt', 'Cheque')
  await client.fill('Instrument No', '881204')
  await client.fill('Instrument Date', '20-12-2026')
  await client.fill('Amount', amount)
  await client.choose(
    'Payment Received',
    client.backend.rows('payment_received')[0]!.payment_received as string,
  )
  await client.choose(
    'Bank Name',
    client.backend.row('global_mstr', { transaction_type: 'Bank' }).name as string,
  )
}
/**
 * Needs only the backend, so a test can look up a contract before it has opened the page under
 * test.
 */
const contract = (client: Pick<Client, 'backend'>, contract_no: string) =>
  client.backend.row('contract_details', { contract_no })

// The samples already contain a waiting receipt for CN-1201. The form warns about it at once but
// can still be filled in, and only a complete form gets as far as the refusal.
test('allows only one receipt of a contract to wait for approval', async () => {
  const start = await openClient('/')
  const { id } = contract(start, 'CN-1201')
  const { backend } = start
  // The first client only supplies the backend and the contract id that this address needs.
  const client = await openClient(`/receipt/add?cont_id=${id}&contract_no=CN-1201`, { backend })
  await client.see('Bill Allocation')
  await client.see('Another receipt for this contract is waiting for approval.')
  await client.click('Save')
  await client.see('Please select Required fields')
  await pay(client, '15000')
  await client.click('Save')
  await client.see('Receipts already pending for this Contract')
  // The check has to come before the first request that saves, or a second receipt would exist
  // despite the message.
  expect(client.sent('POST', 'tapi/receipt')).toHaveLength(0)
})

// The server normally answers with the customer's own contracts, so a foreign one is added to its
// answer to make it selectable.
test('offers the contracts of the chosen customer, and says so if one belongs to another', async () => {
  const samples = createBackend()
  const own = samples.row('contract_details', { contract_no: 'CN-1201' })
  const other = samples.rows('contract_details').find(({ customer_id }) => customer_id !== own.customer_id)!
  const nameOf = (row: typeof own) =>
    samples.row('customer_dtl', { id: row.customer_id }).customername as string
  // Keeps the rest of the answer and appends one contract to its rows.
  const backend = withChangedResponse(samples, 'get_approved_contract', ({ data, ...answer }) => ({
    ...answer,
    data: [...(data as object[]), other],
  }))
  const client = await openClient('/receipt/add', { backend })
  await client.choose('Customer Name', nameOf(own))
  await client.choose('Contract No', 'CN-1201')
  await client.see('Bill Allocation')
  const [request] = client.sent('GET', 'tapi/get_approved_contract')
  // The form must have asked for this customer alone; the foreign contract comes from the changed
  // answer and not from a wider question.
  expect(request!.query.getAll('customername_id[]')).toEqual([String(own.customer_id)])
  await client.choose('Contract No', other.contract_no as string)
  await client.see(`${other.contract_no} belongs to another customer: ${nameOf(other)}.`)
})

// Both lists lead to the same form, so "Cancel" has to remember where the user came from instead
// of going to a fixed page.
test.each(['/Contract', '/receipt'])('"Cancel" leads back to %s', async (list) => {
  const client = await openClient(list)
  await client.click('Book Receipt')
  await client.see('Receipt Entry')
  await client.click('Cancel')
  await client.at(list)
})

// No contract is chosen here. The bills can only appear if the form has filled in CN-1002 by
// itself.
test('fills in the only contract of a customer', async () => {
  const client = await openClient('/receipt/add')
  const { customer_id } = contract(client, 'CN-1002')
  const { customername } = client.backend.row('customer_dtl', { id: customer_id })
  await client.choose('Customer Name', customername as string)
  await client.see('Bill Allocation')
})

// An empty amount and an amount of 0 are different: the first is refused as missing, while the
// second is accepted because 500 of earlier excess can pay the bills.
test('pays bills with an earlier overpayment alone', async () => {
  const { backend } = await openClient('/')
  const { id } = contract({ backend }, 'CN-1002')
  const earlier = { contract_id: id, status: 'Approved', amt: 500, total_excess: 500, instno: '881204' }
  // The earlier receipt must be stored before the form opens, since the form loads the excess
  // together with the bills.
  backend.insert('receipt', earlier)
  const client = await openClient(`/receipt/add?cont_id=${id}`, { backend })
  await client.see('Bill Allocation')
  await pay(client, '')
  await client.click('Save')
  await client.see('Amount is required')
  await client.fill('Amount', '0')
  await client.see('Only earlier excess pays these bills')
  await client.click('Save')
  await client.at('/receipt')
  const { id: booked, ...receipt } = backend.rows('receipt').at(-1)!
  // The 500 is noted as used, and nothing is left for later receipts: 0 + 500 - 500 = 0.
  expect(receipt).toMatchObject({ amt: '0', previous_excess: 500, total_excess: 0, status: 'Approved' })
  const allocated = backend.rows('receipt_bill_allocation').filter((row) => row.receipt_id === booked)
  expect(allocated.reduce((sum, row) => sum + Number(row.allocated_amount), 0)).toBe(500)
})

// The refused receipt has the same number and amount as the first new one, which must still go
// through without a question. The second new one then meets a receipt that is not refused, so the
// form asks.
test('asks once before a cheque is booked again, unless the bank has refused it', async () => {
  const { backend } = await openClient('/')
  const { id: contract_id } = contract({ backend }, 'CN-1002')
  const booked = { contract_id, amt: 15000, instno: '881204' }
  const first = backend.insert('receipt', { ...booked, status: 'Realization Rejected', rc_no: 'RC-901' })
  const book = async (instrument: string) => {
    const client = await openClient(`/receipt/add?cont_id=${contract_id}`, { backend })
    await client.see('Bill Allocation')
    await pay(client, '15000')
    await client.fill('Instrument No', instrument)
    await client.click('Save')
    return client
  }
  await (await book('881204')).at('/receipt')
  const { rc_no } = backend.rows('receipt').at(-1)!
  // The number is written with letters and spaces but still has to match 881204, so the comparison
  // cannot be one of plain text.
  const client = await book('CHQ 881 204')
  await client.see(`${rc_no} has the same instrument number and amount.`)
  expect(client.sent('POST', 'tapi/receipt')).toHaveLength(0)
  // The message has to name the receipt booked a moment ago, not the refused one that has the same
  // number.
  expect(rc_no).not.toBe(first.rc_no)
  // The question is asked once; pressing "Save" again confirms it.
  await client.click('Save')
  await client.at('/receipt')
})

// The four sample contracts play one role each. The cancelled one that owes 500 is found, the
// cancelled one that owes 0 is not, and the last one is in neither changed answer, so it only
// turns up when its number is typed.
test("finds a customer's cancelled contracts that still owe something, and contracts of other branches", async () => {
  const samples = createBackend()
  const [own, cancelled, paid, elsewhere] = samples.rows('contract_details')
  // Replaces the rows of an answer and keeps its other fields. The outstanding amount is given
  // once as text and once as a number, and both have to be understood.
  const only = (rows: object[]) => (answer: object) => ({ ...answer, data: rows })
  const backend = withChangedResponse(
    withChangedResponse(samples, 'get_approved_contract', only([own!])),
    'get_cancelled_contract',
    only([
      { ...cancelled, outstanding: '500' },
      { ...paid, outstanding: 0 },
    ]),
  )
  // The search is called directly below, without its form. Opening a page first connects it to
  // this backend.
  await openClient('/profile', { backend })
  const search = contractsOf(own!.customer_id as number)
  const numbers = async (text: string) => (await search(text, 1)).map(({ contractno }) => contractno)
  expect(await numbers('')).toEqual([own!.contract_no, cancelled!.contract_no])
  expect(await numbers(elsewhere!.contract_no as string)).toEqual([elsewhere!.contract_no])
})

// Covers two ways of not knowing who was asked: no information at all, and an answer that only
// concerns another receipt. The second must not be mistaken for proof that nobody was asked about
// this one.
test.each([
  ['does not say who was asked', createBackend({ withProposals: false })],
  [
    'only sends who was asked about other receipts',
    withChangedResponse(createBackend(), 'approval_process?', () => ({
      data: [{ id: 1, transaction_type: 'Receipt', transaction_type_id: 99_999 }],
    })),
  ],
])('asks before a receipt is sent for approval if the server %s', async (_, backend) => {
  // Books the receipt by a bare request and stops there, so it stays "Just Created", with no bills
  // allocated and no approvers asked.
  const send = await signIn('Administrator', 'acme', backend)
  const contract_id = contract({ backend }, 'CN-1002').id
  const receipt = { contract_id, amt: 15000, status: 'Just Created' }
  const { id } = (await send('POST', '/tapi/receipt', { receipt })).body.data as { id: number }
  const client = await openClient(`/receipt/view/${id}`, { backend })
  await client.click('Send for approval')
  await client.see('If its approvers have already been asked, they will be asked again.')
  await client.click('Yes')
  // Nothing was allocated to the bills, so the page needs that data again before it can send the
  // receipt.
  await allocateAgain(client)
  // The click does not wait for the requests that follow it, so the status is polled.
  await expect.poll(() => backend.row('receipt', { id }).status).toBe('Approved')
})

// RC-504 is already pending, so sending it again would discard approvals. That is said in the
// question, but is no reason for a warning on the page.
test('offers to send a pending receipt for approval without a warning, unless a list names its approvers', async () => {
  const backend = createBackend({ withProposals: false })
  const { id } = backend.row('receipt', { rc_no: 'RC-504' })
  const client = await openClient(`/receipt/view/${id}`, { backend, as: 'technician' })
  await client.click('Send for approval')
  expect(document.querySelector('.v-alert')).toBeNull()
  await client.see('Any approvals so far will be lost.')
  await client.click('Yes')
  // Once the receipt has been sent, the offer must disappear, or it could be sent twice.
  await client.missAfterwards('Send for approval')

  // Now a list names an approver for the same receipt. That shows it has been sent, so `readLeft`
  // must find nothing left to do.
  const listed = { id, rc_no: 'RC-504', open_approved_users: [1] }
  const named = withChangedResponse(backend, 'get_receipt_landing_data_to_be_approved', () => ({
    data: [listed],
  }))
  await openClient('/profile', { backend: named, as: 'technician' })
  expect(await readLeft(id)).toBeNull()
})

// Each "Save" gets one step further. The first saves the receipt but fails on the bills, the
// second saves the bills but loses the answer, the third finds them saved and loses the answer for
// the lifts, and the fourth finds that everything is stored. No step may be repeated just because
// its answer was lost.
test('books an interrupted receipt once, and allocates it on the next attempt', async () => {
  const start = await openClient('/')
  const { id } = contract(start, 'CN-1002')
  const client = await openClient(`/receipt/add?cont_id=${id}&contract_no=CN-1002`, {
    backend: start.backend,
  })
  await client.see('Bill Allocation')
  await pay(client, '15000')
  // A lost response means that the server has saved the data while the page only sees an error. A
  // failed request saves nothing.
  client.loseResponse('POST', 'tapi/receipt')
  client.fail('POST', 'tapi/insert_bill_allocation_add')
  await client.click('Save')
  await client.see('The receipt is saved, but is not allocated to the bills yet.')
  const shares = 'tapi/multi_insert_lift_allocation_receipt'
  client.loseResponse('POST', 'tapi/insert_bill_allocation_add')
  await client.click('Save')
  await client.see('not allocated to the bills yet')
  client.loseResponse('POST', shares)
  await client.click('Save')
  await client.see('its lifts do not show it yet')
  await client.click('Save')
  await client.at('/receipt')
  // Two requests for the bills: the one that failed and the one whose answer was lost. A third
  // would allocate the amount twice.
  expect(client.sent('POST', 'tapi/insert_bill_allocation_add')).toHaveLength(2)
  expect(client.sent('POST', shares)).toHaveLength(1)
  expect(client.sent('POST', 'tapi/receipt')).toHaveLength(1)
  const { receipt_lift_allocation: lifts } = client.sent('POST', shares)[0]!.body as Rows
  // The shares of the lifts have to add up to the amount of the receipt exactly, with nothing lost
  // between bills and lifts.
  expect(lifts!.reduce((sum, row) => sum + Number(row.receipt_allocation_amount), 0)).toBe(15000)
  expect(client.backend.rows('receipt').at(-1)).toMatchObject({ status: 'Approved', amt: '15000' })
})

// Entering a deduction at a bill also fills "Client Deduction", which then shows its own hint. The
// general hint only appears when that total is set back to 0, so the two never say the same thing
// side by side.
test('copies deductions to the field for their total, and says that they stay due', async () => {
  const start = await openClient('/')
  const { id } = contract(start, 'CN-1002')
  const client = await openClient(`/receipt/add?cont_id=${id}&contract_no=CN-1002`, {
    backend: start.backend,
  })
  await client.see('Bill Allocation')
  const hint = 'Deductions stay due'
  expect(client.reads(hint)).toBe(false)
  // The label starts with text that depends on the bill, so the field is found by the end of its
  // label. `fill` then needs the label in full.
  const field = document.querySelector('input[aria-label$="Deductions"]')!
  await client.fill(field.getAttribute('aria-label')!, '50')
  // "Client Deduction" follows, and has a hint of its own.
  await client.see('Stays due unless')
  expect(client.reads(hint)).toBe(false)
  await client.fill('Client Deduction', '0')
  await client.see(hint)
  // With an amount this large the deductions no longer stay due, so the hint has to go.
  await client.fill('Amount', '9999999')
  expect(client.reads(hint)).toBe(false)
})

// Sorting may only change what is shown. If the allocation followed the rows on the screen, the
// newest bill would be paid first.
test('sorts the bills of a receipt, but allocates the amount in their own order', async () => {
  const { backend } = await openClient('/')
  const { id } = contract({ backend }, 'CN-1002')
  const client = await openClient(`/receipt/add?cont_id=${id}&contract_no=CN-1002`, { backend })
  await client.see('Bill Allocation')
  const numbers = () =>
    [...document.querySelectorAll('[aria-label="Bills"] [data-column="sno"]')].map((cell) =>
      cell.textContent!.trim(),
    )
  const given = numbers()
  // The first click sorts upwards, which may look just like the given order. Only the second one
  // reverses the rows and makes the difference visible.
  await client.click('Bill Date')
  await client.click('Bill Date')
  expect(numbers()).toEqual(given.toReversed())
  await pay(client, '15000')
  await client.click('Save')
  await client.at('/receipt')
  const { receipt_lift_allocation: lifts } = client.sent(
    'POST',
    'tapi/multi_insert_lift_allocation_receipt',
  )[0]!.body as Rows
  // The days are compared in the order in which they were sent. `toSorted` returns a copy, so
  // `days` itself stays as it was.
  const days = lifts!.map(({ payment_date }) => String(payment_date))
  expect(days).toEqual(days.toSorted())
})

// The first lift of CN-1002 is already paid. Whether the server sends what a lift still owes or
// its full value of 10620, the new amount has to start at the second lift.
test.each([
  ['still due', (lift: object) => lift],
  ['due in all', (lift: object) => ({ ...lift, total_value: 10620 })],
])('pays the lifts after those that are already paid, if the server sends what is %s', async (_, sent) => {
  const samples = createBackend()
  const { id } = contract({ backend: samples }, 'CN-1002')
  const backend = withChangedResponse(samples, 'get_receipt_allocation_data', (answer) => ({
    ...answer,
    billing_set: (answer as Rows).billing_set!.map((bill) => ({
      ...bill,
      lift_set: (bill.lift_set as object[]).map(sent),
    })),
  }))
  const client = await openClient(`/receipt/add?cont_id=${id}`, { backend })
  await client.see('Bill Allocation')
  await pay(client, '15000')
  await client.click('Save')
  await client.at('/receipt')
  // The last two rows belong to the receipt just booked. Of the 15000, the second lift takes its
  // full 10620, and the remaining 4380 goes to the third.
  const [first, next] = backend
    .rows('receipt_lift_allocation')
    .slice(-2)
    .map((row) => [row.lift_id, row.receipt_allocation_amount])
  const [, second, third] = contract({ backend }, 'CN-1002').lift_ids as number[]
  expect([first, next]).toEqual([
    [second, '10620.00'],
    [third, '4380.00'],
  ])
})

/** Enters the data for the bills of a receipt again, and sends the receipt for approval. */
async function allocateAgain(client: Client, isForFund = true) {
  // The page behind the dialog has a "Send for approval" button too, so the clicks are limited to
  // the dialog.
  const dialog = await client.beside('Enter them again.')
  if (isForFund) await dialog.click('CSR Fund')
  await dialog.click('Send for approval')
}

// Each row names the last request that got through, then how many requests for bills and for lifts
// the receipt page still has to send. After `receipt` both are missing, after the bills only the
// lifts are, and after the lifts neither is.
test.each([
  ['receipt', 1, 1],
  ['insert_bill_allocation_add', 0, 1],
  ['multi_insert_lift_allocation_receipt', 0, 0],
])('completes a booking from the receipt if the connection was lost after %s', async (last, bills, lifts) => {
  const start = await openClient('/')
  const { backend } = start
  const { id } = contract(start, 'CN-1002')
  const client = await openClient(`/receipt/add?cont_id=${id}`, { backend })
  await client.see('Bill Allocation')
  await pay(client, '15000')
  // Unlike a single lost answer, this ends the connection, so the form cannot finish the booking
  // by itself.
  client.cutOff('POST', `tapi/${last}`)
  await client.click('Save')
  await client.see(/The receipt (is|was)/)
  // A new client knows nothing of the interrupted form. It has to work out from the stored rows
  // what is still missing.
  const later = await openClient(`/receipt/view/${backend.rows('receipt').at(-1)!.id}`, { backend })
  await later.click('Send for approval')
  // Only bills that were not stored have to be entered again; otherwise the dialog would not
  // appear, and waiting for it would fail.
  if (bills) await allocateAgain(later)
  await later.missAfterwards('has not been sent for approval yet')
  // The receipt page allocates through `insert_bill_allocation`, while the entry form uses an
  // address ending in `_add`.
  expect(later.sent('POST', 'tapi/insert_bill_allocation')).toHaveLength(bills)
  // The fund is only chosen in the dialog, so the flag also shows whether the dialog was used.
  expect(backend.rows('receipt').at(-1)!.csr_flag).toBe(bills === 1)
  expect(later.sent('POST', 'tapi/multipleInsert/liftAllocationReceipt')).toHaveLength(lifts)
  const booked = backend.rows('receipt').at(-1)!
  expect(booked).toMatchObject({ status: 'Approved', excess: 0 })
  const shares = backend.rows('receipt_lift_allocation').filter((row) => row.receipt_id === booked.id)
  // 15000 covers one lift with 10620 and part of the next with 4380. Exactly two rows mean that no
  // share is missing and none was saved twice.
  expect(shares).toHaveLength(2)
})

// Any text that is not empty counts as true in JavaScript, even "false" and "0". If the page used
// these flags as they arrive, it would take RC-504 for a deposit or for a payment into the fund,
// and skip or change its allocation.
test('allocates a receipt to its bills and their lifts with the last approval', async () => {
  // The server may send flags as text.
  const backend = withChangedResponse(
    createBackend(),
    'get_receiptBill_approval_set',
    ({ data, ...answer }) => ({
      ...answer,
      data: { ...(data as object), deposit_flag: 'false', csr_flag: '0' },
    }),
  )
  const client = await openClient('/receipt', { backend })
  const { id } = client.backend.row('receipt', { rc_no: 'RC-504' })
  await client.click('To be Approved')
  await client.click('Approve Receipt No : RC-504')
  await client.see('Bill Allocation')
  await client.click('Approve')
  await client.see(`Receipt no - ${id} Approved Successfully`)
  // Each request goes out once: first the receipt is allocated to its bills, then the bills'
  // shares to their lifts.
  expect(client.sent('POST', 'tapi/insert_bill_allocation')).toHaveLength(1)
  expect(client.sent('POST', 'tapi/multipleInsert/liftAllocationReceipt')).toHaveLength(1)
  // The flag is stored as a real boolean, although it was loaded as the text "0".
  expect(client.backend.row('receipt', { id })).toMatchObject({ status: 'Approved', csr_flag: false })
})

// Usually RC-503 needs the manager and then the administrator. Here the last level has ended and
// nobody was asked for it, so the manager's approval is the final one, and the page has to split
// the amount among the lifts.
test('splits a receipt among its lifts with the last approval, even if a level has ended before it was booked', async () => {
  const backend = createBackend({ withProposals: false })
  const { id } = backend.row('receipt', { rc_no: 'RC-503' })
  const last = backend.rows('approval_list').findLast((row) => row.transaction_type === 'Receipt')!
  // The copy keeps the id of its level, so the approvals that refer to that level still match it
  // below.
  backend.insert('approval_list', { ...last, effective_to: '2020-01-01' })
  // Moves the requests for the ended level to transaction 0, so that none of them belongs to this
  // receipt any more.
  for (const row of backend.rows('approval_process'))
    if (row.transaction_type_id === id && row.approval_setting_id === last.id)
      backend.insert('approval_process', { ...row, transaction_type_id: 0 })
  const client = await openClient(`/receipt/edit/${id}`, { backend, as: 'manager' })
  await client.see('Bill Allocation')
  await client.click('Approve')
  await client.at('/receipt')
  // The shares are only sent with the last approval. One request shows that the ended level was
  // not waited for.
  expect(client.sent('POST', 'tapi/multipleInsert/liftAllocationReceipt')).toHaveLength(1)
  expect(backend.row('receipt', { id }).status).toBe('Approved')
})

// Both approvers open the same receipt, one after the other. The second deduction has to replace
// the first: 75 must remain, not 50 and 75 side by side.
test('lets the next approver correct the deductions that the first one has entered', async () => {
  const { backend } = await openClient('/')
  const { id } = backend.row('receipt', { rc_no: 'RC-503' })
  const approve = async (as: 'manager' | 'admin', deduction: string) => {
    const client = await openClient(`/receipt/edit/${id}`, { backend, as })
    await client.see('Bill Allocation')
    const field = document.querySelector('input[aria-label$="Deductions"]')!
    await client.fill(field.getAttribute('aria-label')!, deduction)
    await client.click('Approve')
    await client.at('/receipt')
    const deductions = backend.rows('receipt_deductions').filter(({ receipt_id }) => receipt_id === id)
    // Rows with a deduction of 0 are dropped, since only real deductions count here.
    return deductions.map((row) => Number(row.deduction_amount)).filter(Boolean)
  }
  expect(await approve('manager', '50')).toEqual([50])
  expect(await approve('admin', '75')).toEqual([75])
  expect(backend.row('receipt', { id }).status).toBe('Approved')
})

// The receipt was booked by someone who left the allocation to the approver, so it was saved
// without the 500 that an earlier receipt left over. The page has to add that excess when it
// loads.
test('uses the excess of earlier receipts when an approver allocates what someone else has booked', async () => {
  const { backend } = await openClient('/')
  const { id, contract_id, amt } = backend.row('receipt', { rc_no: 'RC-504' })
  backend.insert('receipt', { contract_id, status: 'Approved', amt: 500, total_excess: 500 })
  const client = await openClient('/', { backend })
  // With this request refused, `withEarlierExcess` has to fall back to the open bills of the
  // contract to learn the excess.
  client.fail('GET', `tapi/get_receipt/byContract/${id}/${contract_id}`, 403)
  await client.goTo(`/receipt/edit/${id}`)
  await client.see('Bill Allocation')
  await client.click('Approve')
  await client.at('/receipt')
  const allocated = backend.rows('receipt_bill_allocation').filter(({ receipt_id }) => receipt_id === id)
  const sum = allocated.reduce((all, row) => all + Number(row.allocated_amount), 0)
  // The bills get the amount of the receipt plus the 500, and because they can take all of it, no
  // excess remains.
  expect(sum).toBe(Number(amt) + 500)
  expect(backend.row('receipt', { id })).toMatchObject({ previous_excess: 500, total_excess: 0 })
})

// The connection is lost either right after the decision is stored or right after the lifts are.
// In both cases everyone has approved, but the receipt does not say so yet.
test.each([
  ['PUT', 'approval_process_multiple_update'],
  ['POST', 'multipleInsert/liftAllocationReceipt'],
])(
  'completes the last approval from the receipt if the connection was lost after %s %s',
  async (method, last) => {
    const client = await openClient('/')
    const { backend } = client
    const { id } = backend.row('receipt', { rc_no: 'RC-504' })
    await client.goTo(`/receipt/edit/${id}`)
    await client.see('Bill Allocation')
    // Set only after the page has loaded, so that loading is not affected.
    client.cutOff(method, `tapi/${last}`)
    await client.click('Approve')
    await client.see(/The receipt (is|was)/)
    const later = await openClient(`/receipt/view/${id}`, { backend })
    // "Complete" carries out the steps that are left without asking for another approval.
    await later.click('Complete')
    await later.missAfterwards('Everyone has approved')
    expect(backend.row('receipt', { id }).status).toBe('Approved')
    // In the first case the shares did not exist before "Complete", so this proves they were made
    // up for. In the second they were already stored and must still be there.
    expect(backend.rows('receipt_lift_allocation').some((row) => row.receipt_id === id)).toBe(true)
  },
)

// The decision reaches the server, but the receipt keeps its old status. The first page can only
// say that it does not know; the later one finds the stored decision and finishes it.
test('completes a rejection from the receipt if the connection was lost', async () => {
  const client = await openClient('/')
  const { backend } = client
  const { id } = backend.row('receipt', { rc_no: 'RC-504' })
  await client.goTo(`/receipt/edit/${id}`)
  client.cutOff('PUT', 'tapi/approval_process_multiple_update')
  await rejectReceipt(client)
  await client.see('may not have been saved')
  const later = await openClient(`/receipt/view/${id}`, { backend })
  await later.see('This receipt was rejected, but does not show it yet.')
  await later.click('Complete')
  await later.see('The receipt has been rejected.')
  expect(backend.row('receipt', { id }).status).toBe('Rejected')
  // Completing a rejection must not take the path of an approval and pay any lifts.
  expect(later.sent('POST', 'tapi/multipleInsert/liftAllocationReceipt')).toHaveLength(0)
})

// A part payment of 20000 leaves 40000 of the 60000 due. After that, a page with the old amount
// and a page with the right one must both refuse a receipt of 60000, each for its own reason.
test('pays a deposit in parts, but not from an outdated page', async () => {
  const { backend } = await openClient('/')
  const { id, contract_id } = backend.rows('deposits').find((row) => row.deposit_type_flag)!
  const page = `/receipt/add?cont_id=${contract_id}&deposit_flag=1&deposit_id=${id}&deposit_amount=60000`
  const client = await openClient(page, { backend })
  await client.see('Deposit of contract')
  await pay(client, '20000')
  await client.click('Save')
  await client.at('/receipt')
  const pending = () => backend.row('deposits', { id }).pending_amount
  expect(pending()).toBe(40000)

  // The address still carries the state from before the first payment, like a page left open or a
  // saved link.
  const old = await openClient(page, { backend })
  await old.see('Deposit of contract')
  await pay(old, '60000')
  await old.click('Save')
  await old.see('Another receipt for this deposit has been booked in the meantime')
  expect(old.sent('POST', 'tapi/receipt')).toHaveLength(0)
  expect(pending()).toBe(40000)

  // This address knows about the 40000, so nothing has changed in the meantime; the amount itself
  // is too high.
  const next = await openClient(`${page}&deposit_pending_amount=40000`, { backend })
  await next.see('Deposit of contract')
  await pay(next, '60000')
  await next.click('Save')
  await next.see('Only 40,000.00 of this deposit is still due')
  expect(next.sent('POST', 'tapi/receipt')).toHaveLength(0)
})

// Neither deposit comes with its contract in this list, so the pages have to find the contract in
// another way. Without it, the receipt could not be booked for the right contract.
test('corrects a deposit and books a receipt for another, even if their list does not name the contracts', async () => {
  const backend = createBackend({ withProposals: false })
  const deposit = (reference_no: string) => backend.row('deposits', { reference_no })
  const client = await openClient('/Contract', { backend })
  await client.click('Deposits')
  await client.click('Edit D-101')
  await client.fill('Tender Fee', '600')
  await client.click('Save')
  await client.at('/Contract')
  expect(deposit('D-101').tender_fee).toBe('600')

  await client.click('Deposits')
  await client.click('Receipt Entry D-102')
  await client.see('Deposit of contract')
  await pay(client, '20000')
  await client.click('Save')
  await client.at('/receipt')
  expect(backend.rows('receipt').at(-1)).toMatchObject({ contract_id: deposit('D-102').contract_id })
  // The 20000 is taken off the 60000 of this deposit, which shows that the right one was updated.
  expect(deposit('D-102').pending_amount).toBe(40000)
})

/**
 * "Reject" stands on the page and again in the dialog that asks for the reason, so the second
 * click is limited to the dialog.
 */
async function rejectReceipt(client: Client) {
  await client.click('Reject')
  await client.fill('Please enter reason for Rejection', 'Bounced')
  await (await client.beside('Please enter reason')).click('Reject')
}
/**
 * The inbox names the receipt on each button. This helper rejects the last one stored, so a test
 * has to book its receipt just before.
 */
async function rejectInInbox(client: Client) {
  await client.click(`Reject ${client.backend.rows('receipt').at(-1)!.rc_no}`)
  await client.click('Yes')
}

// The addresses are fixed before anything is booked, so the first row relies on the new receipt
// getting the id 6. More sample receipts would break it.
test.each([
  ['on its page', '/receipt/edit/6', rejectReceipt],
  ['in the inbox', '/approval_inbox', rejectInInbox],
])('makes a deposit due again when its receipt is rejected %s', async (_, page, reject) => {
  const { backend } = await openClient('/')
  const { id, contract_id } = backend.rows('deposits').find((row) => row.deposit_type_flag)!
  const booked = await bookElsewhere(backend, 'Manager', { contract_id, amt: 60000, deposit_flag: 1 })
  // Booking has tied the deposit to this receipt. Rejecting has to undo that, or the deposit would
  // count as paid with nothing received.
  expect(backend.row('deposits', { id }).receipt_id).toBe(booked)
  const client = await openClient(page, { backend })
  await reject(client)
  await client.see('Rejected Successfully')
  expect(backend.row('deposits', { id }).pending_amount).toBe(60000)

  // The deposit must also be payable again from the list, with the full amount, after which 0 is
  // due.
  const office = await openClient('/Contract', { backend })
  await office.click('Deposits')
  await office.click('Receipt Entry D-102')
  await office.see('Deposit of contract')
  await pay(office, '60000')
  await office.click('Save')
  await office.at('/receipt')
  expect(backend.row('deposits', { id }).pending_amount).toBe(0)
})

// What is still due can only be put right if the deposit is known. If the rejection were sent
// first, the deposit might stay paid for good, so the page loads the deposit before it saves
// anything.
test('does not reject the receipt of a deposit if the deposit cannot be loaded', async () => {
  const { backend } = await openClient('/')
  const { contract_id } = backend.rows('deposits').find((row) => row.deposit_type_flag)!
  await bookElsewhere(backend, 'Manager', { contract_id, amt: 60000, deposit_flag: 1 })
  const client = await openClient('/approval_inbox', { backend })
  client.fail('GET', 'tapi/get_deposits_landing_data')
  await rejectInInbox(client)
  await client.see('Not saved.')
  expect(client.sent('PUT', 'tapi/approval_process_multiple_update')).toHaveLength(0)
})

// Some servers may correct the deposit on their own. The page has to look at the deposit again
// after the rejection, since adding the amount once more would be wrong.
test('leaves a deposit alone if the server makes it due again when its receipt is rejected', async () => {
  const { backend } = await openClient('/')
  const { id, contract_id } = backend.rows('deposits').find((row) => row.deposit_type_flag)!
  const booked = await bookElsewhere(backend, 'Manager', { contract_id, amt: 60000, deposit_flag: 1 })
  const isRejected = () => backend.row('receipt', { id: booked }).status === 'Rejected'
  // The status is read each time the list is loaded, so the amount becomes 60000 only after the
  // rejection. Before that, the spread of `false` adds nothing.
  const listed = eachRow((row) => ({ ...row, ...(isRejected() && { pending_amount: 60000 }) }))
  const client = await openClient('/approval_inbox', {
    backend: withChangedResponse(backend, 'get_deposits_landing_data', listed),
  })
  await rejectInInbox(client)
  await client.see('Rejected Successfully')
  expect(client.sent('PUT', `tapi/update_deposit_data/${id}`)).toEqual([])
})

/** Books a receipt as another user, from another device. */
async function bookElsewhere(backend: Client['backend'], role: string, receipt: object, bill?: object) {
  // Sends what the form would send, in the same order, since the bills and the approval request
  // need the id from the first answer. In these tests a Manager's receipt still waits for
  // approval, while an Administrator's counts as approved at once.
  const send = await signIn(role, 'acme', backend)
  const sent = { receipt: { ...receipt, status: 'Just Created' } }
  const { id } = (await send('POST', '/tapi/receipt', sent)).body.data as { id: number }
  // Without a bill this stays undefined, and the receipt is booked without any allocation.
  const bill_allocation = bill && [{ bill_details: { ...bill, receipt_id: id } }]
  if (bill) await send('POST', '/tapi/insert_bill_allocation_add', { bill_allocation })
  const request = approvalRequest(backend, 'Receipt', id, role)
  await send('POST', '/tapi/approval_process__multiple_insert', request)
  // The status only follows the approvals when it is asked to, so this comes last.
  await send('GET', `/tapi/update_receipt_status?id=${id}`)
  return id
}

// Two parts are booked, and the earlier one is rejected. The second has to remain paid: 60000 -
// 20000 - 10000 = 30000 is due, and the rejection adds 20000 again, which makes 50000.
test('makes an earlier part of a deposit due again when it is rejected', async () => {
  const { backend } = await openClient('/')
  const { id, contract_id } = backend.rows('deposits').find((row) => row.deposit_type_flag)!
  async function book(amt: number, pending_amount: number) {
    const receipt = await bookElsewhere(backend, 'Manager', { contract_id, amt, deposit_flag: 1 })
    // Sets what is still due by hand, because each part has to start from the amount that the one
    // before it has left.
    backend.insert('deposits', { ...backend.row('deposits', { id }), pending_amount })
    return receipt
  }
  const first = await book(20000, 40000)
  await book(10000, 30000)
  const client = await openClient(`/receipt/edit/${first}`, { backend })
  await rejectReceipt(client)
  await client.see('Rejected Successfully')
  expect(backend.row('deposits', { id }).pending_amount).toBe(50000)
})

// Follows one cheque through a refusal, a repeated refusal and a late payment. The deposit is due
// in full after the first two and paid after the third, and each time an interrupted update can be
// finished by pressing the same button again.
test('makes a deposit due again if the bank refuses its cheque, until the bank pays after all', async () => {
  const { backend } = await openClient('/')
  const { id, contract_id } = backend.rows('deposits').find((row) => row.deposit_type_flag)!
  await bookElsewhere(backend, 'Administrator', { contract_id, amt: 60000, deposit_flag: 1 })
  const open = `Book Realization ${backend.rows('receipt').at(-1)!.rc_no}`
  const pending = () => backend.row('deposits', { id }).pending_amount
  const client = await openClient('/receipt', { backend })
  await client.click(open)
  await (await client.beside('Realized Date')).click('Reject')
  const dialog = await client.beside('Please enter reason')
  // The status is saved but the deposit is not. The dialog stays open with a message, so the
  // second "Reject" only has to make up for the deposit.
  client.fail('PUT', `tapi/update_deposit_data/${id}`)
  await dialog.click('Reject')
  await client.see('its deposit still shows the old amount')
  await dialog.click('Reject')
  await client.see('Rejected Successfully')
  expect(pending()).toBe(60000)

  // Refusing the same cheque again must not add its amount a second time, which would make 120000
  // due.
  const later = await openClient('/receipt', { backend })
  await later.click(open)
  await (await later.beside('Realized Date')).click('Reject')
  await (await later.beside('Please enter reason')).click('Reject')
  await later.see('Rejected Successfully')
  expect(pending()).toBe(60000)
  // The refusal has set neither a date nor an amount, so the receipt still offers "Book
  // Realization".
  await later.click(open)
  await later.fill('Realized Date', '23-12-2026')
  await later.fill('Realized Amount', '60000')
  // The way back has the same gap between receipt and deposit, and "Save" has to close it in the
  // same way.
  later.fail('PUT', `tapi/update_deposit_data/${id}`)
  await later.click('Save')
  await later.see('its deposit still shows the old amount')
  await later.click('Save')
  await later.see('Realized Successfully')
  expect(pending()).toBe(0)
})

// The approver lowers the amount from 60000 to 45000.50, so 14999.50 of the deposit becomes due
// again. The first attempt fails at the deposit, and the second must apply the difference once.
test('corrects what is still due on a deposit when an approver corrects its receipt', async () => {
  const { backend } = await openClient('/')
  const { id, contract_id } = backend.rows('deposits').find((row) => row.deposit_type_flag)!
  const day = '2026-12-20'
  // Contains a date and an instrument number, without which the form would not let the approver go
  // on.
  const receipt = { contract_id, amt: 60000, deposit_flag: 1, instno: '4', instdt: day, rcptdt: day }
  const booked = await bookElsewhere(backend, 'Manager', receipt)
  const client = await openClient(`/receipt/edit/${booked}`, { backend })
  await pay(client, '45000.50')
  client.fail('PUT', `tapi/update_deposit_data/${id}`)
  await client.click('Approve')
  await client.see('its deposit still shows the old amount')
  await client.click('Approve')
  await client.at('/receipt')
  expect(backend.row('deposits', { id }).pending_amount).toBe(14999.5)
})

// An approver may have no right to see the deposit. The page says what it cannot know, but that
// must not block the decision.
test('lets an approver decide on the receipt of a deposit that is not listed for them', async () => {
  const { backend } = await openClient('/')
  const { contract_id } = backend.rows('deposits').find((row) => row.deposit_type_flag)!
  const day = '2026-12-20'
  const receipt = { contract_id, amt: 60000, deposit_flag: 1, instno: '4', instdt: day, rcptdt: day }
  const booked = await bookElsewhere(backend, 'Manager', receipt)
  const client = await openClient('/', { backend })
  client.fail('GET', 'tapi/get_logged_user_branch_dtls/1', 404)
  // The page loads the deposit again before it saves anything.
  for (const status of [403, 404]) client.fail('GET', 'tapi/get_deposits_landing_data', status)
  await client.goTo(`/receipt/edit/${booked}`)
  await client.see('What is still due on its deposit is not known here')
  // These fields were left out when the receipt was booked, and the form requires them before it
  // can be approved.
  for (const [field, choice] of [
    ['Mode of Receipt', 'Cheque'],
    ['Payment Received', 'Customer'],
    ['Bank Name', 'Hill Bank'],
  ])
    await client.choose(field!, choice!)
  await client.click('Approve')
  await client.at('/receipt')
  expect(backend.row('receipt', { id: booked }).status).toBe('Approved')
})

// The form shows bills that are outdated by the time it is saved, because another user has paid
// 100 of the first one. The first "Save" stops and shows the new state, and the second books on
// that basis.
test('does not pay again what others have paid in the meantime, and keeps a rejected receipt unchanged', async () => {
  const { backend } = await openClient('/')
  const { id } = contract({ backend }, 'CN-1002')
  const client = await openClient(`/receipt/add?cont_id=${id}`, { backend })
  await client.see('Bill Allocation')
  await pay(client, '15000')
  // Takes the first bill of the contract, which is also the first that the open form would pay.
  const [due] = backend.rows('contract_consolidate_payment').filter((row) => row.contract_detail_id === id)
  const bill = { contract_details_id: id, payment_date: due!.payment_date, allocated_amount: 100 }
  await bookElsewhere(backend, 'Administrator', { contract_id: id, amt: 100 }, bill)
  await client.click('Save')
  await client.see('Its bills have changed in the meantime')
  expect(client.sent('POST', 'tapi/receipt')).toHaveLength(0)
  await client.click('Save')
  await client.at('/receipt')

  // A rejected receipt can be opened but no longer changed. The contract number is awaited first,
  // since a page that is still loading would not contain "Save" either.
  const rejected = backend.row('receipt', { status: 'Rejected' })
  await client.goTo(`/receipt/edit/${rejected.id}`)
  const { contract_no } = backend.row('contract_details', { id: rejected.contract_id })
  await client.see(contract_no as string)
  expect(client.text()).not.toContain('Save')
})

// Here the other payment comes between saving the receipt and allocating it, so the receipt cannot
// simply be held back. The form must not go on with its old allocation, and the receipt page has
// to make a new one.
test('pays a bill only once if two receipts are booked at the same moment', async () => {
  const { backend } = await openClient('/')
  const { id } = contract({ backend }, 'CN-1002')
  backend.insert('receipt', { contract_id: id, status: 'Approved', amt: 500, total_excess: 500 })
  const client = await openClient(`/receipt/add?cont_id=${id}`, { backend })
  await client.see('Bill Allocation')
  await pay(client, '15000')
  await client.click('CSR Fund')
  // Stops the booking after the receipt is stored with its 500 of earlier excess, but before any
  // bill is paid.
  client.fail('POST', 'tapi/insert_bill_allocation_add')
  await client.click('Save')
  await client.see('not allocated to the bills yet')
  const own = backend.rows('receipt').at(-1)!.id
  const [due] = backend.rows('contract_consolidate_payment').filter((row) => row.contract_detail_id === id)
  const bill = { contract_details_id: id, payment_date: due!.payment_date, allocated_amount: 100 }
  await bookElsewhere(backend, 'Administrator', { contract_id: id, amt: 100 }, bill)
  await client.click('Save')
  await client.see('was booked at the same time')
  // This one request is the one that failed. After the other booking, the form must not send its
  // old shares again.
  expect(client.sent('POST', 'tapi/insert_bill_allocation_add')).toHaveLength(1)

  const later = await openClient(`/receipt/view/${own}`, { backend })
  // Without this answer the excess saved with the receipt has to be used, because the contract's
  // current excess already takes this receipt into account.
  later.fail('GET', `tapi/get_receipt/byContract/${own}/${id}`)
  await later.click('Send for approval')
  // The fund was chosen when the receipt was booked and saved with it. A click here would switch
  // it off again.
  await allocateAgain(later, false)
  await later.missAfterwards('has not been sent for approval yet')
  const paid = backend.rows('receipt_bill_allocation').filter((row) => row.payment_date === due!.payment_date)
  const sum = paid.reduce((all, row) => all + Number(row.allocated_amount), 0)
  // The first bill has now been paid by two receipts, which together may not exceed its total.
  expect(sum).toBeLessThanOrEqual(Number(due!.total_amount))
  expect(backend.row('receipt', { id: own })).toMatchObject({
    status: 'Approved',
    csr_flag: true,
    total_excess: 0,
  })
  const allocations = backend.rows('receipt_bill_allocation').filter(({ receipt_id }) => receipt_id === own)
  // 15000 from the receipt and the 500 of earlier excess all go to bills, so nothing is left for
  // the fund.
  expect(allocations.reduce((all, row) => all + Number(row.allocated_amount), 0)).toBe(15500)
})

// The booked amount is 300000. A zero too few brings up the hint, which is only advice and goes
// away once the amounts agree.
test('lets the user note once what the bank has paid', async () => {
  const client = await openClient('/receipt', { as: 'technician' })
  await client.click('Book Realization')
  await client.fill('Realized Date', '23-12-2026')
  await client.fill('Realized Amount', '30000')
  await client.see('Differs from the amount booked')
  await client.fill('Realized Amount', '300000')
  expect(client.reads('Differs from the amount booked')).toBe(false)
  // The form loads the receipt again before it saves. An answer of 404 from the list must not keep
  // the user from saving.
  client.fail('GET', 'tapi/get_receipt_landing_data_approved', 404)
  await client.click('Save')
  await client.see('Realized Successfully')
  await client.missAfterwards('Receipt RC-501')
  // With a date and an amount noted, the row no longer offers the button, so the payment cannot be
  // noted twice.
  expect(client.offers('Book Realization')).toBe(false)
})

// The refusal arrives while the dialog is open, so the row it was opened from is outdated. The
// first "Save" has to notice this and leave the status alone, and the second confirms the payment.
test('asks again before a cheque that the bank has refused in the meantime is noted as paid', async () => {
  const client = await openClient('/receipt')
  await client.click('Book Realization')
  await client.fill('Realized Date', '23-12-2026')
  await client.fill('Realized Amount', '300000')
  const { id } = client.backend.row('receipt', { rc_no: 'RC-501' })
  const elsewhere = await signIn('Manager', 'acme', client.backend)
  await elsewhere('PUT', `/tapi/receipt/${id}`, { receipt: { status: 'Realization Rejected' } })
  await client.click('Save')
  await client.see('refused by the bank')
  expect(client.backend.row('receipt', { id }).status).toBe('Realization Rejected')
  await client.click('Save')
  await client.see('Realized Successfully')
})

// RC-601 is a later receipt of the same contract, so it may have used the 500 left over from
// RC-501. Rejecting only warns about this, and a second click goes ahead.
test('names the receipts that may have used the excess of a cheque before it is marked as refused', async () => {
  const backend = createBackend()
  // The id is taken out of the copy, so that RC-601 gets an id of its own, while RC-501 is stored
  // again under its old one.
  const { id, ...first } = backend.row('receipt', { rc_no: 'RC-501' })
  backend.insert('receipt', { id, ...first, excess: 500 })
  // With a date and an amount, RC-601 offers no "Book Realization", which leaves RC-501 as the one
  // that the click below opens.
  backend.insert('receipt', { ...first, rc_no: 'RC-601', realdt: '2026-12-20', realamt: '100' })
  // The server may answer 404 because no receipt of this contract is pending.
  const client = await openClient('/receipt', { backend: withoutEmptyLists(backend, 404) })
  // An excess that went to the fund cannot have paid later bills, so no receipt is named. The row
  // is then put back without the flag for the rest of the test.
  backend.insert('receipt', { id, ...first, excess: 500, csr_flag: true })
  expect(await readExcessUsers({ id })).toEqual([])
  backend.insert('receipt', { id, ...first, excess: 500 })
  await client.click('Book Realization')
  await (await client.beside('Realized Date')).click('Reject')
  await client.fill('Please enter reason for Rejection', 'Bounced')
  const dialog = await client.beside('Please enter reason')
  await dialog.click('Reject')
  await client.see(
    'Later receipts may have used the excess of this one: RC-601. Press "Reject" again to reject RC-501.',
  )
  // The warning has to come before anything is saved.
  expect(backend.row('receipt', { rc_no: 'RC-501' }).status).toBe(first.status)
  await dialog.click('Reject')
  await client.see('Rejected Successfully')
})

// The list hands the number to the page along with the navigation. A page opened directly by its
// address has no such number and must leave out the label instead of showing it empty.
test('shows the number of a receipt from the list if the server does not send it again', async () => {
  const backend = createBackend({ withProposals: false })
  const client = await openClient('/receipt', { backend })
  await client.click('View Receipt RC-501')
  await client.see('Receipt No RC-501 Contract No')

  await client.goTo(`/receipt/view/${backend.row('receipt', { rc_no: 'RC-502' }).id}`)
  // Waits until the receipt is shown, since a page that is still loading would pass the next check
  // as well.
  await client.see('Total Allocation')
  expect(client.text()).not.toContain('Receipt No')
})

// Walks through booking, viewing, correcting and approving with the backend's additional answers
// switched off, so a page that depends on one of them fails here.
test('books, shows and approves receipts using only calls that the real server promises', async () => {
  const backend = createBackend({ withProposals: false })
  const { id } = contract({ backend }, 'CN-1002')
  const client = await openClient(`/receipt/add?cont_id=${id}`, { backend })
  await client.see('Bill Allocation')
  await pay(client, '15000')
  await client.click('Save')
  await client.at('/receipt')
  const booked = backend.rows('receipt').at(-1)!
  expect(booked).toMatchObject({ status: 'Approved', amt: '15000' })

  await client.goTo(`/receipt/view/${booked.id}`)
  await client.see('Total Allocation')
  // The receipt is already approved, but the bank has not paid it yet, so it can still be
  // corrected.
  await client.goTo(`/receipt/edit/${booked.id}`)
  await client.fill('Instrument No', '881205')
  await client.click('Save')
  await client.see(`Receipt no - ${booked.id} Updated Successfully`)
  // RC-504 is still pending, so the same address offers "Approve" here instead of "Save".
  await client.goTo(`/receipt/edit/${backend.row('receipt', { rc_no: 'RC-504' }).id}`)
  await client.click('Approve')
  await client.at('/receipt')
  expect(backend.row('receipt', { rc_no: 'RC-504' }).status).toBe('Approved')
})
