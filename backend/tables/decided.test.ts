/*
 * Checks over HTTP-style calls who may change records that are approved, assigned or tied to
 * rights. A technician and a manager send requests to one back end, and the tests then compare the
 * status codes and the stored rows. Here 403 answers a user who lacks the right, and 422 a value
 * that is refused. Rows that one test inserts stay there for the tests after it.
 */
import { expect, test } from 'vitest'
import { createBackend, type Row } from '../backend'
import { signIn } from '../testing'

const backend = createBackend()
/**
 * Both sessions get the same `backend`, so rows read or inserted directly are the ones that the
 * requests work on.
 */
const [technician, manager] = [
  await signIn('Technician', 'acme', backend),
  await signIn('Manager', 'acme', backend),
]
/**
 * Takes the first match. The `!` checks nothing at run time, so if no row has the status, reading
 * `.id` below throws while the file loads, before any test runs.
 */
const withStatus = (table: string, status: string) =>
  backend.rows(table).find((row) => row.status === status)!

/** An approved contract and receipt, which a technician's right to add is not enough to change. */
const contract_id = withStatus('contract_details', 'Contract Approved').id
const receipt_id = withStatus('receipt', 'Approved').id
/**
 * The list is empty on purpose for this case: the call has to be rejected because of its contract,
 * even with no period to save.
 */
const periods = { contract_detail_id: contract_id, amc_period_bulk: [] }
/**
 * The payment details request names only this schedule, so the approved contract has to be found
 * through it.
 */
const terms = backend.row('contract_payment_schedule', { contract_detail_id: contract_id })
// The cases name the approved record at different depths: at the top of the body, in the rows of a
// list, inside `bill_details`, or indirectly through the payment schedule.
test.each([
  [
    'multipleInsert/ContractPaymentDetails',
    {
      payment_schedule_id: terms.id,
      payment_detail_bulk: [{ contract_payment_schedule_id: terms.id, total_value: 1 }],
    },
  ],
  [
    'bulkInsertContractConsolidate',
    { contract_detail_id: contract_id, consolidate_payment_bulk: [{ total_amount: 1 }] },
  ],
  [
    'multipleInsert/liftOutstanding',
    { lift_outstanding_bulk: [{ contract_id, lift_id: 1, new_outstanding: 0 }] },
  ],
  [
    'insert_bill_allocation_add',
    { bill_allocation: [{ bill_details: { receipt_id, allocated_amount: 1 } }] },
  ],
  ['multipleInsert/ContractAmcPeriod?nextVersion=9', periods],
])('rejects %s for an approved record', async (address, body) => {
  expect((await technician('POST', `/tapi/${address}`, body)).status).toBe(403)
})

/** The requests claim a status that counts as approved, which the back end replaces. */
test.each([
  ['contract_details', { lift_ids: [1] }, 'Contract Generated'],
  ['quotation_details', { lift_ids: [1] }, 'Quotation Generated'],
  ['lift', {}, 'Just Created'],
  ['material_request', {}, 'Just Created'],
  ['receipt', { contract_id, amt: 1 }, 'Just Created'],
  ['deposits', { contract_id }, 'Deposit Created'],
])('does not save a new %s as approved', async (table, fields, status) => {
  // `status` comes after the spread, so each case claims 'In force' whatever its own fields are.
  const sent = { ...fields, customer_id: 1, status: 'In force' }
  expect((await technician('POST', `/tapi/${table}`, { [table]: sent })).status).toBe(200)
  // Relies on the new row being the last one in its table. Together with the 200 above, this shows
  // that the claimed status is replaced and not refused.
  expect(backend.rows(table).at(-1)!.status).toBe(status)
})

test('does not let users approve or reject a record that they can only edit', async () => {
  const { id } = backend.insert('receipt', { status: 'Just Created', contract_id, entity_id: 1 })
  for (const status of ['Approved', 'Realization Accepted', 'Rejected'])
    expect((await manager('PUT', `/tapi/receipt/${id}`, { receipt: { status } })).status).toBe(422)
  // The same user can still change the amount, which shows that the 422 above is about the status
  // and not about the record.
  expect((await manager('PUT', `/tapi/receipt/${id}`, { receipt: { amt: 5 } })).status).toBe(200)
  // Recording that the bank rejected the payment is not an approval decision.
  const unpaid = { receipt: { status: 'Realization Rejected' } }
  expect((await technician('PUT', `/tapi/receipt/${receipt_id}`, unpaid)).status).toBe(200)

  const lift = backend.insert('lift', { status: 'Just Created', entity_id: 1 })
  for (const status of ['Approved', 'Live', 'Lift Rejected'])
    expect((await manager('PUT', `/tapi/lift/${lift.id}`, { lift: { status } })).status).toBe(422)
  expect((await manager('PUT', `/tapi/lift/${lift.id}`, { lift: { capacity: 5 } })).status).toBe(200)
})

test('lets technicians close their own tickets only', async () => {
  // The assignee is stored in an allocation row, not on the ticket, so both rows are needed before
  // ownership can be tested.
  const ticket = (assigned_to: number): Row => {
    const row = backend.insert('ticket_detail', { status: 'Assigned', entity_id: 1, lift_id: 1 })
    backend.insert('fms_ticket_detail_allocation', { ticket_id: row.id, assigned_to, entity_id: 1 })
    return row
  }
  // 4 has to be the number under which the signed-in technician gets tickets, and 10 that of
  // someone else.
  const [own, other] = [ticket(4), ticket(10)]
  // Also sends `lift_id: 2`, which closing a ticket must not save: the stored rows below still
  // have lift 1.
  const close = ({ id }: Row) =>
    technician('PUT', `/tapi/close_tkt/${id}`, { close_tkt_dtl: { status: 'Awaiting response', lift_id: 2 } })
  expect([(await close(own)).status, (await close(other)).status]).toEqual([200, 403])
  // Keeps the order of the table, so the own ticket, inserted first, comes first in the expected
  // list.
  const stored = backend.rows('ticket_detail').filter(({ id }) => id === own.id || id === other.id)
  expect(stored.map(({ status, lift_id }) => [status, lift_id])).toEqual([
    ['Awaiting response', 1],
    ['Assigned', 1],
  ])
})

test('does not let users give more rights than they have themselves', async () => {
  // Asks for landing and delete on every screen, so the request goes beyond the rights of one
  // role.
  const screens = backend.rows('screen_rights').map(({ id }) => ({ id, landing: true, delete_screen: true }))
  const role = (name: string) => backend.row('roles', { name }).id
  // Covers different ways to gain rights: a stronger role, more entities, another user's email,
  // and extra fields sent to an `activate` address. The last case empties the rights of the Admin
  // role.
  const tries = [
    ['PUT', 'users/2', { user: { roles: [role('Admin')] } }],
    ['PUT', 'users/2', { user: { entity: [1, 2] } }],
    ['PUT', 'users/1', { user: { email: 'mine@acme.co' } }],
    ['PUT', 'users/2/activate', { user: { roles: [role('Admin')] } }],
    ['PUT', 'employee/2/activate', { employee: { reporting_to: 0 } }],
    ['PUT', `modules_role_right/${role('Manager')}`, { modules: [], screens }],
    ['PUT', `modules_role_right/${role('Admin')}`, { modules: [], screens: [] }],
  ] as const
  // The address is part of the compared value so that a failure shows which case it was.
  for (const [method, address, body] of tries)
    expect([address, (await manager(method, `/tapi/${address}`, body)).status]).toEqual([address, 403])
  // 'admin ' differs from the existing 'Admin' only in case and a trailing space, and still counts
  // as the same name.
  expect((await manager('POST', '/tapi/roles', { roles: { name: 'admin ' } })).status).toBe(422)
  // Giving the plain User role works, so the manager is not simply barred from editing users.
  expect((await manager('PUT', '/tapi/users/4', { user: { roles: [role('User')] } })).status).toBe(200)
})
