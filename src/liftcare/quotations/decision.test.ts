/*
 * Checks what a decision on a quotation or contract does to the record itself and to the status of
 * its lifts. The tests prepare rows in a sample backend, open a client as the manager, and decide
 * either through `approvalOf` or by clicks on the page. They then compare the stored rows with the
 * expected ones and look at the requests that the client sent. `decided` bundles this sequence for
 * the quotation tests that need no clicks.
 */
import { expect, test } from 'vitest'
import { createBackend, type Row } from '../../../backend/backend'
import { approvalRequest, signIn } from '../../../backend/testing'
import { eachRow, withChangedResponse } from '../../../test/changed-response'
import { openClient } from '../../../test/client'
import { approvalOf } from '@/approvals/decide'

/** Sends a sample quotation for approval again, and lets its first approver decide. */
async function decided(
  isWanted: (quotation: Row) => unknown,
  action: 'reject' | 'resubmit',
  isLive = (_place: number) => false,
) {
  const backend = createBackend()
  // Takes the last matching quotation. Without a match the destructuring throws, so a change in
  // the sample data shows up here and not as a wrong status later.
  const { id, lift_ids } = backend.rows('quotation_details').filter(isWanted).at(-1)!
  const asha = await signIn('Administrator', 'acme', backend)
  // `place` is the position in `lift_ids`, not the id of the lift. By default no lift is set to
  // "Live".
  for (const lift of (lift_ids as number[]).filter((_, place) => isLive(place)))
    await asha('PUT', `/tapi/lift/${lift}`, { lift: { status: 'Live' } })
  const imran = await signIn('Technician', 'acme', backend)
  const request = approvalRequest(backend, 'Quotation', id, 'Technician')
  await imran('POST', '/tapi/approval_process__multiple_insert', request)

  const client = await openClient('/Quotation', { as: 'manager', backend })
  await approvalOf('Quotation', id).decide(action, 'Too cheap')
  // Read after the decision. The set below merges equal statuses, so a single entry proves that
  // all lifts of the quotation have the same one.
  const lifts = backend.rows('lift').filter((lift) => (lift_ids as number[]).includes(lift.id))
  return {
    quotation: backend.row('quotation_details', { id }),
    statuses: new Set(lifts.map(({ status }) => status)),
    freed: client.sent('GET', 'tapi/updateStatus/forLift'),
  }
}

test('frees the lifts of a rejected quotation, except those under a contract', async () => {
  const isNew = ({ status }: Row) => status === 'Quotation Generated'
  const { quotation, statuses } = await decided(isNew, 'reject')
  expect(quotation).toMatchObject({ rejected_by: 2, reason_for_rejection: 'Too cheap' })
  expect([quotation.status, ...statuses]).toEqual(['Quotation Rejected', 'Approved'])

  // Returns the ids themselves, so a quotation with null here is skipped.
  const isMerger = (row: Row) => row.merger_contract_ids
  const merger = await decided(isMerger, 'reject')
  expect([merger.quotation.status, ...merger.statuses]).toEqual(['Quotation Rejected', 'Live'])
  expect(merger.freed).toEqual([])
})

test.each([
  ['some of its lifts', (place: number) => place === 0, ['Live', 'Approved']],
  ['all of its lifts', () => true, ['Live']],
])('keeps %s in force when an alternative quotation is rejected', async (_, isLive, expected) => {
  // With a single lift, "some" and "all" would be the same case.
  const hasLifts = ({ status, lift_ids }: Row) =>
    status === 'Quotation Generated' && (lift_ids as number[]).length > 1
  const { statuses, freed } = await decided(hasLifts, 'reject', isLive)
  // A set keeps the order of insertion, here that of the lift rows. If the first of two lifts was
  // made "Live", the result is "Live", then "Approved".
  expect([...statuses]).toEqual(expected)
  // This call would set all lifts, even if the approver could not set them back.
  expect(freed).toEqual([])
})

test('does not let approvers revive or reject a quotation that was cancelled while they were asked', async () => {
  const backend = createBackend()
  // Picks a quotation whose approval row is open for user 2, the id that the other tests expect
  // for the manager.
  const [{ transaction_type_id }] = backend
    .rows('approval_process')
    .filter((row) => row.transaction_type === 'Quotation' && row.user_id === 2 && row.open_seq) as [Row]
  const id = Number(transaction_type_id)
  const asha = await signIn('Administrator', 'acme', backend)
  const quotation_details = { status: 'Quotation Cancelled' }
  // The quotation is cancelled by another user before the manager's client opens, while the
  // approval row is left as it was.
  await asha('PUT', `/tapi/quotation_details/${id}`, { quotation_details })

  const client = await openClient(`/Quotation/Edit/${id}?approve_flag=true`, { as: 'manager', backend })
  // Waits for the content of the page first; on a page that is still loading, the missing button
  // would prove nothing.
  await client.see('Maintenance')
  expect(client.offers('Approve')).toBe(false)
  await client.goTo('/approval_inbox')
  await client.click(`Reject ${String(backend.row('quotation_details', { id }).quotation_no)}`)
  await client.click('Yes')
  // The inbox still accepts the rejection and reports success, but the quotation stays cancelled
  // and its lifts are not touched.
  await client.see('Rejected Successfully')
  expect(backend.row('quotation_details', { id }).status).toBe('Quotation Cancelled')
  expect(client.sent('GET', 'tapi/updateStatus/forLift')).toEqual([])
})

test('keeps the lifts of a quotation that is sent back, and notes who sent it back', async () => {
  const { quotation, statuses } = await decided(
    ({ status }: Row) => status === 'Quotation Generated',
    'resubmit',
  )
  expect(quotation).toMatchObject({ resubmited_by: 2, status: 'Quotation Resubmitted' })
  expect([...statuses]).toEqual(['Quotation Created'])
})

test.each([
  ['renews', 'renewal_contract_ids', 'Live'],
  ['merges', 'merger_contract_ids', 'Quotation Created'],
])(
  'sets the lifts of a rejected contract that %s others to the right status',
  async (_, contracts, status) => {
    const backend = createBackend()
    const contract = backend.row('contract_details', { status: 'Contract Generated' })
    const { id, lift_ids } = contract
    const quotation = backend.row('quotation_details', { status: 'Contract Created' })
    backend.insert('contract_details', { ...contract, quotation_detail_id: quotation.id })
    // Both columns are cleared before the computed key sets one of them, so the two cases differ
    // in just that column whatever the sample quotation contains.
    const none = { renewal_contract_ids: null, merger_contract_ids: null }
    backend.insert('quotation_details', { ...quotation, ...none, [contracts]: [1] })
    // The lifts start as "Live". The renewal case thus shows that they keep this status, and the
    // merger case that they lose it.
    for (const lift of lift_ids as number[])
      backend.insert('lift', { ...backend.row('lift', { id: lift }), status: 'Live' })
    await openClient('/Contract', { as: 'manager', backend })
    await approvalOf('Contract', id).decide('reject', 'Too cheap')
    expect(backend.row('contract_details', { id }).status).toBe('Contract Rejected')
    for (const lift of lift_ids as number[]) expect(backend.row('lift', { id: lift }).status).toBe(status)
  },
)

test('frees the lifts of a rejected contract even if its quotation can only be opened again later', async () => {
  const samples = createBackend()
  const { id } = samples.row('contract_details', { status: 'Contract Generated' })
  // The changed response links the contract to quotation 1, so the test knows which address has to
  // fail.
  const backend = withChangedResponse(
    samples,
    'contract_details_edit',
    eachRow((contract) => ({ ...contract, quotation_detail_id: 1 })),
  )
  const client = await openClient('/Contract', { as: 'manager', backend })
  client.fail('PUT', 'tapi/quotation_details/1')
  await approvalOf('Contract', id).decide('reject', 'Too cheap')
  // The lifts are freed although the update of the quotation failed.
  const [freed] = client.sent('GET', 'tapi/updateStatus/forLift')
  expect(freed!.query.get('status')).toBe('Quotation Created')
  await client.see('The contract is rejected, but its quotation is still closed.')
  await client.click('Try again')
  // Two requests are expected in total: the one that failed and the repeated one. Polling gives
  // the second time to be sent after the click.
  await expect.poll(() => client.sent('PUT', 'tapi/quotation_details/1')).toHaveLength(2)
})

test('"Approve" leads back to the inbox even after a look at a lift', async () => {
  const client = await openClient('/approval_inbox', { as: 'manager' })
  const { quotation_no } = client.backend.row('quotation_details', { id: 2 })
  await client.click(`Approve ${quotation_no}`)
  await client.click('Scope Of Work')
  await client.click('View L-')
  await client.see('View Lift')
  await client.click('Back')
  // Waits until the client is back on the quotation, whose address now also carries `name=/Lift`.
  // "Approve" must still lead to the inbox from there.
  await expect.poll(() => client.path).toContain('/Quotation/Edit/2?name=/Lift')
  await client.click('Approve')
  await client.at('/approval_inbox')
})
