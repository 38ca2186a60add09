/*
 * Tests how the status of contracts and lifts follows from contract end dates, and what the lift
 * page shows. The status tests call the functions directly with made-up contracts. The page tests
 * take the id of lift L-006 from a simulated backend, open its address in a client and look for
 * texts. Some of them change the response of `getLiftViewData` first, to cover lists that are
 * absent or carry extra data.
 */
import { expect, test } from 'vitest'
import { createBackend } from '../../../../backend/backend'
import { openClient } from '../../../../test/client'
import { eachRow, withChangedResponse } from '../../../../test/changed-response'
import { contractStatus, currentStatus } from './lift-view'

// The dates sit on the boundaries. A contract still counts on its end date, and a time late on the
// day before does not extend it. An end 89 days ahead (29 May) gives DFR, 90 days ahead (30 May)
// gives Live. An unapproved contract keeps its own status, although its date has passed.
test.each([
  ['Contract Approved', '2026-03-01', 'ANR'],
  ['Contract Approved', '2026-02-28T23:00:00', 'Expiry'],
  ['Contract Approved', '2026-05-29', 'DFR'],
  ['Contract Approved', '2026-05-30', 'Live'],
  ['Created', '2026-02-28', 'Created'],
])('shows a contract "%s" with the end date %s on 1 March as %s', (status, payment_end_date, shown) => {
  const contract = { contract_no: 'CN-1', payment_start_date: null, payment_end_date, status }
  expect(contractStatus(contract, '2026-03-01')).toBe(shown)
})

test('shows the status of a live lift by its latest approved contract', () => {
  const contract = (payment_end_date: string, status = 'Contract Approved') => ({
    contract_no: 'CN-1',
    payment_start_date: null,
    payment_end_date,
    status,
  })
  // If the draft counted, its end in 2999 would make the lift Live. Only approved contracts supply
  // dates, so 2020-03-31 is the latest.
  const [old, older, draft] = [
    contract('2020-03-31'),
    contract('2019-03-31'),
    contract('2999-03-31', 'Created'),
  ]
  expect(currentStatus({ status: 'Live' }, [old, older, draft])).toBe('Expiry')
  expect(currentStatus({ status: 'Live' }, [old, contract('2999-03-31')])).toBe('Live')
  // The end date only matters for a live lift, so an expired contract leaves a cancelled one as it
  // is.
  expect(currentStatus({ status: 'Cancelled' }, [old])).toBe('Cancelled')
})

test('shows a lift with its place, and leads back to the quotation that opened it', async () => {
  const client = await openClient('/lift')
  const lift = client.backend.row('lift', { lift_code: 'L-006' })
  // The query carries the way back: `name` and `id` become /building/1, while `cancel_flag` and
  // `user_approval_flag` return as `router_cancel_flag` and `approve_flag`.
  await client.goTo(
    `/lift_view/${lift.id}?flag=true&name=/building/&id=1&cancel_flag=true&user_approval_flag=true`,
  )
  await client.see('View Lift - L-006')
  await client.see('CN-1001')
  await client.see('ANR')
  await client.click('Lift Details')
  await client.see('Sunrise Towers')
  // Takes the expected name from the backend's own table, so that the test does not repeat it. It
  // throws if no row has the id.
  const nameIn = (table: string, id: unknown, field: string) =>
    String(client.backend.rows(table).find((one) => one.id === id)![field])
  await client.see(nameIn('route_mstr', lift.route_no, 'routeno'))
  await client.see(nameIn('lift_type_mstr', lift.lift_type_id, 'lifttype'))
  await client.click('Back')
  await expect
    .poll(() => client.path)
    .toContain('/building/1?name=/Lift&flag=true&router_cancel_flag=true&approve_flag=true')
})

test('finds the branch, make and type of a lift by their ids if the server does not send the names', async () => {
  const backend = createBackend({ withProposals: false })
  const { id } = backend.row('lift', { lift_code: 'L-006' })
  const client = await openClient(`/lift_view/${id}`, { backend })
  await client.see(/Branch Delhi .* Lift Make Northstar Lift Type Passenger/)
  await client.see(/Policy Type \w/)
  // The location is among the entries of `moreOf`, which are only shown on demand.
  await client.click('More')
  await client.see(/Location Saket/)
})

// Both values have to end up as empty lists, which `readLiftView` ensures with `??`.
test.each([null, undefined])('shows a lift whose spares and answers are %s', async (none) => {
  const tell = eachRow((lift) => ({ ...lift, spare_set: none, job_history_set: none }))
  const backend = withChangedResponse(createBackend(), 'getLiftViewData', tell)
  const { id } = backend.row('lift', { lift_code: 'L-006' })
  const client = await openClient(`/lift_view/${id}?flag=true`, { backend })
  await client.see('Doors -')
  await client.click('Lift Details')
  await client.see('Lift Age')
})

test('names who has approved a lift, if the server sends it', async () => {
  // The approver named in the row and the user who decided, given by id, are different people, so
  // both names must appear.
  const row = {
    name: 'Asha Rao',
    level: 'Level 1',
    approved_status: 'Approved',
    approved_on: null,
    approved_by: 2,
  }
  const tell = eachRow((lift) => ({ ...lift, approval_list: [row] }))
  const backend = withChangedResponse(createBackend(), 'getLiftViewData', tell)
  const { id } = backend.row('lift', { lift_code: 'L-006' })
  const client = await openClient(`/lift_view/${id}?flag=true`, { backend })
  await client.see(/Approved by .*Asha Rao .*Vikram Nair/)
})

test('lists each approver of a level once, also when the rows are sorted', async () => {
  const client = await openClient('/lift')
  const { id } = client.backend.row('lift', { lift_code: 'L-006' })
  const step = { transaction_type: 'Lift', transaction_type_id: id, approved_status: 'Just Created' }
  // Two approvers share each level, so a level cannot identify a row.
  for (const [user_id, level] of [
    [2, 'Level 1'],
    [4, 'Level 1'],
    [3, 'Level 2'],
    [1, 'Level 2'],
  ])
    client.backend.insert('approval_process', { ...step, user_id, level, active: true })
  await client.goTo(`/lift_view/${id}?flag=true`)
  await client.see('Imran Sheikh')
  await client.click('Name')
  // Sorting must neither repeat nor drop a row: four approvers give four level texts.
  expect(client.text().match(/Level \d/g)).toHaveLength(4)
})
