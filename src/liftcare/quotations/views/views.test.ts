/*
 * Checks the pages that show, cancel and review a stored quotation, mostly by opening them in a
 * test client and then reading the rows of the backend. Tests pick their sample quotation by a
 * property such as its status or its renewed contracts, and add or replace rows where the samples
 * lack a case. Answers of the server are altered by wrapping the backend, while the rows stay in
 * the wrapped one. The last test mounts a single table without a backend.
 */
import { expect, test } from 'vitest'
import { createBackend } from '../../../../backend/backend'
import { openClient } from '../../../../test/client'
import { mount } from '../../../../test/mount'
import { eachRow, withChangedResponse } from '../../../../test/changed-response'
import { $api } from '@/frame/requests/http'
import LiftOutstandingTable from './LiftOutstandingTable.vue'

/**
 * Returns the first sample that fits. `fits` may return any value, so a list length serves as a
 * condition. If no sample fits, the result is undefined despite the `!`, and taking fields from it
 * throws.
 */
const quotation = (
  backend: ReturnType<typeof createBackend>,
  fits: (row: Record<string, unknown>) => unknown,
) => backend.rows('quotation_details').find(fits)!

test('shows every version of a quotation', async () => {
  const backend = createBackend()
  const { id } = quotation(backend, ({ version }) => version === 3)
  const client = await openClient(`/Quotation/View/${id}`, { backend })
  await client.see('36,000')
  await client.choose('Version', 'V1')
  await client.missAfterwards('36,000')
  await client.see('30,000')
  await client.choose('Version', 'Latest (V3)')
  await client.see('36,000')
  // The page first asks for version 0, which stands for the latest. Choosing "Latest (V3)"
  // afterwards asks for 3, the real number, and not for 0 again.
  expect(client.sent('GET', 'tapi/quotation_details_edit').map(({ query }) => query.get('version'))).toEqual([
    '0',
    '1',
    '3',
  ])
})

// The second row gives no third value, so `by` falls back to its default. There the text to look
// for is already that name.
test.each([
  ['Quotation Rejected', 'Below our costs'],
  ['Quotation Resubmitted', 'Vikram Nair'],
  ['Quotation Cancelled', 'The customer moves out', 'Asha Rao'],
])('shows the author why a quotation does not continue: %s', async (status, said, by = 'Vikram Nair') => {
  const backend = createBackend()
  const { id } = backend.row('quotation_details', { status })
  const client = await openClient(`/Quotation/View/${id}`, { backend, as: 'technician' })
  await client.see(status)
  await client.see(said)
  await client.see(by)
})

test('names who has approved a quotation, even if they have left', async () => {
  const backend = createBackend()
  const { id } = quotation(backend, ({ status }) => status === 'Quotation Approved')
  // Copies an existing approval row, so that the test sets just the fields that matter to it.
  const row = backend
    .rows('approval_process')
    .find(({ transaction_type }) => transaction_type === 'Quotation')!
  const approval = { approved_status: 'Approved', approved_by: 2, approved_on: '2026-12-30 10:00:00' }
  backend.insert('approval_process', { ...row, ...approval, transaction_type_id: id })
  // Takes the place of user 2, who is now inactive. The page must still find the name for
  // `approved_by: 2`.
  backend.insert('users', { ...backend.row('users', { id: 2 }), active: false })
  const client = await openClient(`/Quotation/View/${id}`, { backend })
  await client.see('Approved by Vikram Nair, 30-12-2026 10:00')
})

test('offers a new contract on the page of a quotation whose first contract was rejected', async () => {
  const backend = createBackend()
  const { id } = quotation(backend, ({ status }) => status === 'Quotation Approved')
  // The quotation itself stays approved. Just its contract is rejected, so it is free for another
  // one.
  backend.insert('contract_details', { quotation_detail_id: id, status: 'Contract Rejected' })
  const client = await openClient(`/Quotation/View/${id}`, { backend })
  await client.click('Create Contract')
  await client.at(`/Contract/FromQuotation/${id}`)
})

test('frees the lifts of a quotation whose contract was rejected, if the customer declines', async () => {
  const backend = createBackend()
  const { id, lift_ids } = quotation(backend, ({ status }) => status === 'Quotation Approved')
  backend.insert('contract_details', { quotation_detail_id: id, lift_ids, status: 'Contract Rejected' })
  const client = await openClient(`/Quotation/View/${id}`, { backend })
  await client.click('Cancel Quotation')
  await client.see('Cancel Quotation - ')
  await client.see('Customer Details')
  await client.click('Cancel Quotation')
  // The button of the page and that of the dialog have the same label. `beside` limits the click
  // to the dialog around the reason field.
  await (await client.beside('Reason for Cancellation')).click('Cancel Quotation')
  await client.at('/Quotation')
  const lifts = backend.rows('lift').filter((lift) => (lift_ids as number[]).includes(lift.id))
  expect(new Set(lifts.map(({ status }) => status))).toEqual(new Set(['Approved']))
})

test('returns from the page of a lift to the step with the lifts', async () => {
  const client = await openClient('/Quotation/View/1?flag=true')
  await client.click('View L-')
  await client.see('View Lift')
  await client.click('Back')
  await client.see('Scope Of Work')
  // The pattern just requires that a query follows the id, not what it contains.
  expect(client.path).toMatch(/^\/Quotation\/View\/1\?/)
})

test('cancels a quotation and frees its lifts, and only does what is missing on a retry', async () => {
  const backend = createBackend()
  const { id, lift_ids } = quotation(backend, ({ status }) => status === 'Quotation Approved')
  const client = await openClient(`/Quotation/Cancel/${id}`, { backend })
  await client.click('Cancel Quotation')
  await client.fill('Reason for Cancellation', 'They moved')
  const dialog = await client.beside('Reason for Cancellation')
  // Fails the step after the quotation was stored as cancelled. The failure applies to one
  // request, so the second click gets through.
  client.fail('GET', 'tapi/updateLiftStatus/onCancellation')
  await dialog.click('Cancel Quotation')
  await client.see('but its lifts cannot be quoted again yet')
  await dialog.click('Cancel Quotation')
  await client.see('Quotation Cancelled Successfully')
  await client.at('/Quotation')
  // The retry resumes at the failed step. A second PUT here would mean that the cancellation
  // started again from the beginning.
  expect(client.sent('PUT', `tapi/quotation_details/${id}`)).toHaveLength(1)
  expect(quotation(backend, (row) => row.id === id)).toMatchObject({
    status: 'Quotation Cancelled',
    cancelled_by: 1,
    reason_for_cancellation: 'They moved',
  })
  const lifts = backend.rows('lift').filter((lift) => (lift_ids as number[]).includes(lift.id))
  expect(new Set(lifts.map(({ status }) => status))).toEqual(new Set(['Approved']))
})

test('keeps lifts in force when their renewal is cancelled, even if the server resets all lifts', async () => {
  const samples = createBackend()
  // A renewal is needed, because the live lifts are noted before the cancellation just for
  // quotations that renew or merge contracts.
  const { id, lift_ids } = quotation(samples, (row) => (row.renewal_contract_ids as number[])?.length)
  const lifts = () => samples.rows('lift').filter((lift) => (lift_ids as number[]).includes(lift.id))
  const backend = withChangedResponse(samples, 'updateLiftStatus/onCancellation', (answer) => {
    // Inserting a lift under its existing id replaces it. Both lifts are thus "Approved" when the
    // answer arrives, so the last step finds neither still live and sets both back to "Live".
    for (const lift of lifts()) samples.insert('lift', { ...lift, status: 'Approved' })
    return answer
  })
  const client = await openClient(`/Quotation/Cancel/${id}`, { backend })
  await client.click('Cancel Quotation')
  await (await client.beside('Reason for Cancellation')).click('Cancel Quotation')
  await client.at('/Quotation')
  expect(lifts().map(({ status }) => status)).toEqual(['Live', 'Live'])
})

test('cancels no lift if another one has left the quotation since the page was opened', async () => {
  const backend = createBackend()
  const { id, lift_ids } = quotation(backend, (row) => (row.renewal_contract_ids as number[])?.length)
  const client = await openClient(`/Quotation/LiftCancel/${id}`, { backend })
  await client.see('Lifts to cancel')
  await client.choose('L-405, Cancellation Reason', 'LOST')
  // Keeps the first lift, L-405, and drops the other. The lift being cancelled is therefore still
  // in the quotation, and just the list as a whole has changed.
  const quotation_lift_update = { lift_ids: (lift_ids as number[]).slice(0, 1) }
  // Sent past the page, after it has loaded, so the page still holds the old list of lifts.
  await $api.put(`quotation_lift_update/${id}`, { quotation_lift_update })
  await client.click('Save')
  await client.see('Someone else has changed this in the meantime')
  // The comparison with the stored quotation comes before the first write, so no lift may have
  // received a new status.
  expect(client.sent('PUT', 'tapi/lift_status_update')).toHaveLength(0)
})

test('removes single lifts with their new status, and cancels the quotation when none are left', async () => {
  const backend = createBackend()
  const { id, lift_ids } = quotation(backend, (row) => (row.renewal_contract_ids as number[])?.length)
  // The order matters: the first id belongs to L-405 and the second to L-406.
  const [first, second] = lift_ids as [number, number]
  const statusOf = (lift: number) => backend.row('lift', { id: lift }).status
  // Opens a new page for each lift, so the second call starts from the quotation as the first one
  // left it.
  const cancel = async (lift: string, reason: string) => {
    const client = await openClient(`/Quotation/LiftCancel/${id}`, { backend })
    await client.see('Lifts to cancel')
    await client.choose(`${lift}, Cancellation Reason`, reason)
    await client.click('Save')
    await client.at('/Quotation')
  }
  await cancel('L-405', 'LOST')
  expect([statusOf(first), statusOf(second)]).toEqual(['Cancelled', 'Live'])
  expect(quotation(backend, (row) => row.id === id)).toMatchObject({ lift_ids: [second] })
  // No lift stays this time, so the quotation gets a new status instead of an empty list of lifts.
  // The reason LSD is also the status of the lift, whereas LOST above became "Cancelled".
  await cancel('L-406', 'LSD')
  expect(statusOf(second)).toBe('LSD')
  expect(quotation(backend, (row) => row.id === id)).toMatchObject({ status: 'Quotation Cancelled' })
})

test('shows what the lifts of a merger owe, even if one owes nothing', async () => {
  const samples = createBackend()
  const { id, lift_ids } = quotation(
    samples,
    ({ merger_contract_ids }) => (merger_contract_ids as number[])?.length,
  )
  const [, ...free] = lift_ids as number[]
  // Clears the date for every lift but the first. The ids are converted because `includes` does
  // not match a number with a text.
  const backend = withChangedResponse(
    samples,
    'getLiftData/for_merge',
    eachRow((lift) => (free.includes(Number(lift.id)) ? { ...lift, outstanding_till: null } : lift)),
  )
  const client = await openClient('/Quotation', { backend })
  await client.goTo(`/Quotation/MergeReview/${id}`)
  await client.see('Harbour Heights')
  const line = document.querySelector('[aria-label="Outstanding of the lifts"] tbody tr')!
  // The cells follow each other without separators in `textContent`, so the pattern checks their
  // order and allows anything between them. The `s` flag lets the dot match line breaks too.
  expect(line.textContent).toMatch(/1.*CN-11\d\d.*L-4\d\d.*\d\d-\d\d-\d{4}.*0.*-.*3000/s)
})

test('only lets the user enter the amount that fits the payment term of a lift', () => {
  const lift = { contract_no: 'CN-1', lift_code: 'L-1', merged_date: null, outstanding: 1234567.5 }
  const terms = ['After Completion', 'In Advance', 'Monthly', null]
  // The rows differ just in their payment term, so the number of inputs can depend on nothing
  // else.
  const rows = terms.map((payment_term) => ({ ...lift, accured: null, inadvance: 0, payment_term }))
  mount(LiftOutstandingTable, () => ({ rows, editable: true }))
  const entered = [...document.querySelectorAll('tbody tr')].map(
    (line) => line.querySelectorAll('input').length,
  )
  // One input each for "After Completion" and "In Advance", none for "Monthly", and two if the
  // lift has no payment term.
  expect(entered).toEqual([1, 1, 0, 2])
  // Amounts are grouped the Indian way: the last three digits, then pairs, so 1234567.5 becomes
  // 12,34,567.5.
  expect(document.body.textContent).toContain('12,34,567.5')
})
