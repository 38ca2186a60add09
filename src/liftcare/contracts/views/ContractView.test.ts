/*
 * Drives the contract page through cancellations, approvals and interrupted requests, then checks
 * the stored rows, the visible text and the requests sent. Apart from the first test, which calls
 * `liftsToCancel` directly, each test creates its own backend, picks or inserts a contract in the
 * state it needs, and opens the page as a certain user. Some open several clients on one backend,
 * to continue as another user or after the page was closed. Faults must be arranged before the
 * click or navigation that triggers the request.
 */
import { expect, test } from 'vitest'
import { approvalOpener } from '@/approvals/ask-approvers'
import { approvalOf } from '@/approvals/decide'
import { readApprovalLevels } from '@/approvals/levels'
import { createBackend } from '../../../../backend/backend'
import { openClient } from '../../../../test/client'
import { liftsToCancel } from './cancellation'
import { readWaiting, writeContract } from './request'

type Backend = ReturnType<typeof createBackend>
/**
 * Columns are `unknown` except the two that the tests calculate with or pass on.
 */
type Contract = Record<string, unknown> & { id: number; lift_ids: number[] }

/**
 * Searches the rows anew on each call, so tests also use it after the page has acted to check the
 * stored status. If no row fits, the result is undefined despite the `!`, and the test stops where
 * it reads a field.
 */
const contractOf = (backend: Backend, fits: (row: Contract) => unknown) =>
  (backend.rows('contract_details') as unknown as Contract[]).find(fits)!
/**
 * The status alone is not enough: a contract whose cancellation is still being decided also has
 * the status "Contract Approved". Both flags must therefore be unset for a contract with no open
 * request.
 */
const running = (count: number) => (row: Contract) =>
  row.status === 'Contract Approved' &&
  row.lift_ids.length === count &&
  !row.cancel_flag &&
  !row.demerger_flag

test('keeps the numbers of the lifts in a cancellation, even if others have left', () => {
  const lift = (id: number, outstanding: number | null) => ({ id, lift_code: `L-${id}`, outstanding })
  const lifts = liftsToCancel({
    answer: { lift_dataset: [lift(1, 10), lift(2, 20), lift(3, null)] },
    record: { demerged_ids: [2] },
  } as Parameters<typeof liftsToCancel>[0])
  // Lift 2 has left, yet lift 3 keeps number 3 instead of moving up to 2, so the numbers must be
  // given before the leavers are removed. An amount of null is shown as "-".
  expect(lifts.map(({ sno, id, outstanding }) => [sno, id, outstanding])).toEqual([
    [1, 1, 10],
    [3, 3, '-'],
  ])
})

test('cancels a contract immediately for the last approver, and continues after failed requests', async () => {
  const backend = createBackend()
  const { id, lift_ids } = contractOf(backend, running(2))
  const client = await openClient(`/Contract/View/${id}?router_cancel_flag=1`, { backend })
  await client.click('Cancel Contract')
  const dialog = await client.beside('Reason for Cancellation')
  await client.choose('Reason for Cancellation', 'Price too high')
  const AMOUNTS = 'tapi/multipleInsert/Cancellation_details'
  // The amounts are stored, but the page does not get the answer and reports them as not saved.
  // The next attempt has to notice that they exist.
  client.loseResponse('POST', AMOUNTS)
  await dialog.click('Cancel Contract')
  await client.see('The amounts of the lifts were not saved.')
  const { lift_code } = backend.row('lift', { id: lift_ids[0] })
  // This amount is typed after the first ones were stored, so it must have no effect. The check at
  // the end expects the only request for amounts to carry "0" for this lift.
  await dialog.fill(`${lift_code}, Accured`, '500')
  // The second attempt gets past the amounts and stops at the payments, so that the third has to
  // continue from there.
  client.fail('GET', 'tapi/delete_pending/payments')
  await dialog.click('Cancel Contract')
  await client.see('but its payments are still expected')
  await client.see('The amounts of the lifts stay as you first sent them.')
  await dialog.click('Cancel Contract')
  await client.see('Status Updated Successfully')
  expect(contractOf(backend, (row) => row.id === id)).toMatchObject({ status: 'Contract Cancelled' })
  const lifts = backend.rows('lift').filter((lift) => lift_ids.includes(lift.id))
  expect(lifts.map(({ status }) => status)).toEqual(['Cancelled', 'Cancelled'])
  // Three clicks on "Cancel Contract" lead to one approval request and one request for the
  // amounts, because a new attempt leaves out the steps that have already succeeded.
  expect(client.sent('POST', 'tapi/approval_process__multiple_insert')).toHaveLength(1)
  expect(client.sent('POST', AMOUNTS).map(({ body }) => body)).toMatchObject([
    { cancellation_details_bulk: [{ accured: '0', inadvance: '0' }, { lift_id: lift_ids[1] }] },
  ])
})

test('saves the amounts of a cancellation on the next attempt if the server failed to save them', async () => {
  const backend = createBackend()
  const { id, lift_ids } = contractOf(backend, running(2))
  // A row from an earlier cancellation of the same lift. It must not be mistaken for the amounts
  // of this one, or the retry would leave out the amounts that are still to be saved.
  backend.insert('cancellation_details', {
    contract_id: id,
    lift_id: lift_ids[0],
    cancellation_date: '2020-01-01',
  })
  const client = await openClient(`/Contract/View/${id}?router_cancel_flag=1`, { backend })
  await client.click('Cancel Contract')
  const dialog = await client.beside('Reason for Cancellation')
  await client.choose('Reason for Cancellation', 'Price too high')
  // Here nothing is stored, unlike with a lost response, so the second click must send the amounts
  // again.
  client.fail('POST', 'tapi/multipleInsert/Cancellation_details')
  await dialog.click('Cancel Contract')
  await client.see('The amounts of the lifts were not saved.')
  await dialog.click('Cancel Contract')
  await client.see('Status Updated Successfully')
  const saved = backend.rows('cancellation_details').filter(({ contract_id }) => contract_id === id)
  // The first row is the one inserted above. After it there must be exactly one new row per lift,
  // in the order of the contract: a missing or a doubled row fails the test.
  expect(saved.slice(1).map(({ lift_id }) => lift_id)).toEqual(lift_ids)
})

test('cancels no lifts that have left the contract, are under a newer one or belong to another customer', async () => {
  const backend = createBackend()
  const { id: newer, ...contract } = contractOf(backend, running(2))
  // A renewed contract, which no longer counts as a claim on its lifts: the lift that still points
  // to it is cancelled below.
  const { id: former } = backend.insert('contract_details', { ...contract, status: 'Contract Renewed' })
  const { id: _, ...live } = backend.row('lift', { id: contract.lift_ids[0] })
  // Four lifts of the contract's own customer, which differ only in the contract they point to:
  // none, a running one, a renewed one, and none again. A fifth, of another customer, follows.
  const lift_ids = [null, newer, former, null].map(
    (contract_id) => backend.insert('lift', { ...live, contract_id }).id,
  )
  const { id: customer_id } = backend.row('customer_dtl', { customername: 'Pink Plaza' })
  lift_ids.push(backend.insert('lift', { ...live, customer_id, contract_id: null }).id)
  // Only the first lift is listed as having left. The fourth has no contract either, but is not
  // listed, and is therefore cancelled while the first stays live.
  const [gone] = lift_ids
  const { id } = backend.insert('contract_details', { ...contract, lift_ids, demerged_ids: [gone] })
  const client = await openClient(`/Contract/View/${id}?router_cancel_flag=1`, { backend })
  await client.click('Cancel Contract')
  await client.choose('Reason for Cancellation', 'Price too high')
  await (await client.beside('Reason for Cancellation')).click('Cancel Contract')
  await client.see('Status Updated Successfully')
  const statusOf = (lift: unknown) => backend.row('lift', { id: lift }).status
  expect(lift_ids.map(statusOf)).toEqual(['Live', 'Live', 'Cancelled', 'Cancelled', 'Live'])
})

test('also cancels a transferred lift, but only if it is still live under the contract', async () => {
  const backend = createBackend()
  const contract = contractOf(backend, running(2))
  const { id: customer_id } = backend.row('customer_dtl', { customername: 'Pink Plaza' })
  const { id: _, ...live } = backend.row('lift', { id: contract.lift_ids[0] })
  // Three lifts that now belong to another customer. The first is otherwise an unchanged copy, the
  // second has another status, and the third no longer points to a contract. Only the first may be
  // cancelled.
  const transferred = [{}, { status: 'Quotation Created' }, { contract_id: null }].map(
    (change) => backend.insert('lift', { ...live, customer_id, ...change }).id,
  )
  const lift_ids = [...contract.lift_ids, ...transferred]
  // The copy keeps its id, unlike those in the test above, because the page is opened under the id
  // of the original contract.
  backend.insert('contract_details', { ...contract, lift_ids })
  const client = await openClient(`/Contract/View/${contract.id}?router_cancel_flag=1`, { backend })
  await client.click('Cancel Contract')
  await client.choose('Reason for Cancellation', 'Price too high')
  await (await client.beside('Reason for Cancellation')).click('Cancel Contract')
  await client.see('Status Updated Successfully')
  const statuses = lift_ids.map((id) => backend.row('lift', { id }).status)
  expect(statuses).toEqual(['Cancelled', 'Cancelled', 'Cancelled', 'Quotation Created', 'Live'])
})

test('also cancels lifts that the contract took over from another customer', async () => {
  const backend = createBackend()
  const { id: earlier, ...contract } = contractOf(backend, running(2))
  const { id: _, ...quotation } = backend.rows('quotation_details')[0]!
  // The quotation names the earlier contract as one whose customer changes. This is the link by
  // which the page can tell that the new contract took over lifts from someone else.
  const { id: quotation_detail_id } = backend.insert('quotation_details', {
    ...quotation,
    change_customer_contract_ids: [earlier],
  })
  const { id: customer_id } = backend.row('customer_dtl', { customername: 'Pink Plaza' })
  const { id: __, ...live } = backend.row('lift', { id: contract.lift_ids[0] })
  // In the tests above, a lift of another customer without a contract stays live. Here the same
  // kind of lift must be cancelled, and the difference is the quotation to which the contract
  // refers.
  const lift = backend.insert('lift', { ...live, customer_id, contract_id: null })
  const merged = { ...contract, lift_ids: [lift.id], quotation_detail_id }
  const { id } = backend.insert('contract_details', merged)
  const client = await openClient(`/Contract/View/${id}?router_cancel_flag=1`, { backend })
  await client.click('Cancel Contract')
  await client.choose('Reason for Cancellation', 'Price too high')
  await (await client.beside('Reason for Cancellation')).click('Cancel Contract')
  await client.see('Status Updated Successfully')
  expect(backend.row('lift', { id: lift.id }).status).toBe('Cancelled')
})

test('completes an interrupted cancellation after its page was closed', async () => {
  const backend = createBackend()
  const { id, lift_ids } = contractOf(backend, (row) => row.cancel_flag && row.status === 'Contract Approved')
  const manager = await openClient(`/Contract/View/${id}?approve_flag=true`, { backend, as: 'manager' })
  await manager.click('Approve')
  await manager.see('Status Updated Successfully')
  // Another approver still has to decide after the manager, so the contract is not cancelled yet
  // and there is nothing to complete.
  expect(manager.offers('Complete cancellation')).toBe(false)

  const last = await openClient(`/Contract/View/${id}?approve_flag=true`, { backend })
  // The last approval goes through, but the change of the contract's status fails. The contract
  // thus stays in force although everyone has approved its cancellation.
  last.fail('PUT', `tapi/contract_details/${id}`)
  await last.click('Approve')
  await last.see('but the contract is still in force')

  const later = await openClient(`/Contract/View/${id}?router_cancel_flag=1`, { backend })
  await later.click('Cancel Contract')
  const dialog = await later.beside('Reason for Cancellation')
  await later.choose('Reason for Cancellation', 'Price too high')
  // This attempt gets one step further: the contract is cancelled, but its lifts are not.
  later.fail('GET', 'tapi/updateStatus/forLift')
  await dialog.click('Cancel Contract')
  await later.see('but its lifts are not')

  // Opened without a query, as from a list. The page has to recognise from the stored data alone
  // that the lifts of a cancelled contract still need to be cancelled.
  const again = await openClient(`/Contract/View/${id}`, { backend })
  await again.click('Complete cancellation')
  await again.see('Status Updated Successfully')
  const lifts = backend.rows('lift').filter((lift) => lift_ids.includes(lift.id))
  expect(lifts.map(({ status }) => status)).toEqual(['Cancelled', 'Cancelled'])
})

test('does not complete an old cancellation if its lifts may be under another contract now', async () => {
  const backend = createBackend()
  const { id: _id, ...other } = contractOf(backend, running(2))
  const { id } = backend.insert('contract_details', { ...other, status: 'Contract Cancelled' })
  // Removes `contract_no` from the lifts in the answer for the contract, so that the page cannot
  // see there which contract they are under. Other answers pass through unchanged.
  const handle: typeof backend.handle = async (request) => {
    const answer = await backend.handle(request)
    if (!request.url.includes('contract_details_edit')) return answer
    const body = JSON.parse(String(answer.body))
    for (const lift of body.lift_dataset) delete lift.contract_no
    return { ...answer, body: JSON.stringify(body) }
  }
  // Starts on another page so that the failure can be arranged before the contract page sends its
  // first requests.
  const client = await openClient('/welcome', { backend: { ...backend, handle } })
  client.fail('GET', 'tapi/getLiftData/for_merge')
  await client.goTo(`/Contract/View/${id}`)
  // Waits until the page has asked about the lifts. Without this, the button could be missing
  // merely because the page had not got that far.
  await expect.poll(() => client.sent('GET', 'tapi/getLiftData/for_merge')).toHaveLength(1)
  await client.missAfterwards('Complete cancellation')
})

test('leaves a contract in force when its cancellation is rejected', async () => {
  const backend = createBackend()
  const { id, lift_ids } = contractOf(backend, (row) => row.cancel_flag && row.status === 'Contract Approved')
  // An earlier request for the same contract was rejected, too.
  for (const accured of ['1111', '2222'])
    backend.insert('cancellation_details', { contract_id: id, lift_id: lift_ids[0], accured, entity_id: 1 })
  const client = await openClient(`/Contract/View/${id}?approve_flag=true`, { backend, as: 'manager' })
  await client.see('Customer moved out')
  // Both inserted rows are for the same lift. The one added last, 2222, belongs to the current
  // request, and the older 1111 must not appear.
  await client.see('2,222')
  expect(client.text()).not.toContain('1,111')
  await client.click('Reject')
  await (await client.beside('The contract continues as before.')).click('Reject')
  await client.see('Status Updated Successfully')
  expect(contractOf(backend, (row) => row.id === id).status).toBe('Contract Approved')
  // A rejection is recorded with the approval only. The contract itself is not written, which is
  // why it keeps its status.
  expect(client.sent('PUT', `tapi/contract_details/${id}`)).toEqual([])

  const author = await openClient(`/Contract/View/${id}`, { backend, as: 'technician' })
  await author.see('Cancellation Rejected')
  await author.see('Vikram Nair')
})

test('shows approvers what each lift owes if the server cannot list the amounts of a cancellation', async () => {
  const backend = createBackend({ withProposals: false })
  const { id } = backend.row('contract_details', { contract_no: 'CN-1213' })
  const client = await openClient(`/Contract/View/${id}?approve_flag=true`, { backend, as: 'manager' })
  await client.see('The accrued and in-advance amounts cannot be shown here.')
  // The code of the first lift directly follows the heading "Outstanding", so the pattern also
  // proves that there are no columns for the accrued and in-advance amounts.
  await client.see(/Lift Code Outstanding L-553 [\d,.]+ L-554 [\d,.]+/)
})

// The rejected contract is recognised by the reason given for it, the resubmitted one by its
// status.
test.each([
  ['Contract Rejected', 'Below our costs'],
  ['Contract Resubmitted', 'Contract Resubmitted'],
])('shows who gave a contract the status "%s"', async (status, said) => {
  const backend = createBackend()
  const { id } = backend.row('contract_details', { status })
  const client = await openClient(`/Contract/View/${id}`, { backend, as: 'technician' })
  await client.see(said)
  await client.see('Vikram Nair')
})

test('rejects a decision if the request was replaced after the page was opened', async () => {
  const backend = createBackend()
  const { id, lift_ids } = contractOf(backend, (row) => row.cancel_flag && row.status === 'Contract Approved')
  const client = await openClient(`/Contract/View/${id}?approve_flag=true`, { backend, as: 'manager' })
  await client.see('Customer moved out')
  // Rejects the request behind the back of the open page, which still shows the cancellation. The
  // next two calls put a demerge in its place and ask the approvers again.
  await approvalOf('Contract', id).decide('reject')
  await writeContract({ id }, { new_demerged_ids: [lift_ids[0]] })
  await approvalOpener('Contract', await readApprovalLevels('Contract'), { keepsStatus: true })(id)
  await client.click('Approve')
  await client.see('What was requested for this contract has changed in the meantime.')
  // The one request counted here is the rejection sent directly above. The click on "Approve" must
  // not add a second, or it would approve a demerge that the manager has never seen.
  expect(client.sent('PUT', 'tapi/approval_process_multiple_update')).toHaveLength(1)
})

test('does not offer a cancellation while approvers decide on a demerge', async () => {
  const backend = createBackend()
  const { id } = contractOf(backend, (row) => row.demerger_flag)
  // The approval helpers below take no backend or user, so a client has to be open before they are
  // called.
  await openClient('/profile', { backend, as: 'manager' })
  await approvalOpener('Contract', await readApprovalLevels('Contract'), { keepsStatus: true })(id)
  const waiting = 'Lifts of this contract are waiting to be demerged.'
  // An empty `doubt` means that the state of the approval is known for certain, so the page can
  // refuse the cancellation instead of just warning about it.
  expect(await readWaiting(id)).toMatchObject({ reason: expect.stringContaining(waiting), doubt: '' })
  const client = await openClient(`/Contract/View/${id}?router_cancel_flag=true`, { backend })
  await client.see(waiting)
  expect(client.offers('Cancel Contract')).toBe(false)
})

test('lets a contract be cancelled if it still names lifts from an earlier demerge', async () => {
  const backend = createBackend({ withProposals: false })
  const { id } = contractOf(backend, (row) => row.demerger_flag)
  const client = await openClient(`/Contract/View/${id}?router_cancel_flag=true`, { backend })
  await client.click('Cancel Contract')
  // The traces of a demerge stay on the contract after the decision, so they do not prove that one
  // is still waiting. The page therefore warns, but lets the user go on.
  await client.see('may still be waiting to be demerged')
  await client.choose('Reason for Cancellation', 'Price too high')
  await (await client.beside('Reason for Cancellation')).click('Cancel Contract')
  await client.see('Status Updated Successfully')
  // The cancellation also clears the traces of the demerge, so that the ended contract no longer
  // names lifts that are to leave.
  expect(contractOf(backend, (row) => row.id === id)).toMatchObject({
    status: 'Contract Cancelled',
    new_demerged_ids: [],
    demerger_flag: false,
  })
})

test('sends a submitted contract for approval if that was interrupted', async () => {
  const backend = createBackend()
  const { id } = contractOf(backend, (row) => row.status === 'Contract Incomplete')
  const ROWS = 'tapi/approval_process__multiple_insert'
  const author = await openClient(`/Contract/View/${id}`, { backend, as: 'technician' })
  await author.see('This contract is not complete yet.')
  await author.click('Edit')
  // The contract is saved before the approvers are asked, so this failure leaves it submitted with
  // nobody asked to decide.
  author.fail('POST', ROWS)
  await author.click('Update')
  await author.see('The contract is submitted, but was not sent for approval.')

  const later = await openClient(`/Contract/View/${id}`, { backend, as: 'technician' })
  // This time the rows are stored and only the answer is lost, so the page reports a failure that
  // did not happen.
  later.loseResponse('POST', ROWS)
  await later.click('Send for approval')
  await later.see('but was not sent for approval')
  await later.click('Send for approval')
  await later.see('Status Updated Successfully')
  // The second click must find the stored rows instead of sending them again, or the approvers
  // would be asked twice.
  expect(later.sent('POST', ROWS)).toHaveLength(1)
})

test('shows the agreed tax rate, even if the tax has been changed since', async () => {
  const backend = createBackend()
  const { id } = contractOf(backend, running(1))
  // The copy keeps the id of the 18 % tax but has the rate 28, as if the tax had been raised after
  // the contract was made.
  backend.insert('tax_mstr', { ...backend.row('tax_mstr', { taxper: 18 }), taxper: 28 })
  const client = await openClient(`/Contract/View/${id}`, { backend })
  await client.click('Payment Schedule')
  // The space after 18 makes sure that the number ends there.
  await client.see(/Tax % 18 /)
})
