/*
 * Signs four users in to one backend and checks which requests it lets them make. The code at the
 * top looks up seeded records and inserts further ones straight into the store, and the table of
 * cases builds its addresses and bodies from their ids. A single parametrised test sends the cases
 * in order and judges them by status alone. The tests after it go on with the same store and
 * sessions, so those that take away a role's or a user's rights give them back at the end.
 */
import { expect, test } from 'vitest'
import { createBackend } from './backend'
import { schema } from './tables'
import { isAnswered } from './tables/plain-calls'
import { approvalRequest, signIn } from './testing'

/**
 * Without a file or a keeper, the seeded data lives in memory and is gone after the run. Proposed
 * calls are answered too, because `withProposals` defaults to true.
 */
const backend = createBackend()
const users = {
  admin: await signIn('Administrator', 'acme', backend),
  manager: await signIn('Manager', 'acme', backend),
  office: await signIn('User', 'acme', backend),
  technician: await signIn('Technician', 'acme', backend),
}
type Who = keyof typeof users

/**
 * `backend.row` throws if nothing matches, so a changed seed stops the file while it loads instead
 * of putting "undefined" into an address.
 */
const idOf = (table: string, name: string) => backend.row(table, { name }).id
const targetOf = (emp_id: number) => ({
  set_target: { emp_id, kpi_id: 1, year: '2099-00', frequency: 'Yearly' },
})
/**
 * Goes straight into the store because the manager may not post a target for employee 2, as a case
 * below shows. The case that changes an existing target needs one to work on.
 */
const own = backend.insert('set_target', { ...targetOf(2).set_target, entity_id: 1 })

const kpiOf = (employee_id: number) => backend.row('employee_kpis', { employee_id }).id

/** A role that can see everyone's pay. The manager does not have it. */
const payroll = backend.insert('roles', { name: 'Payroll' }).id
/**
 * Rights refer to a screen by its id, so the code is looked up first. The role can then edit this
 * screen, which makes it one that the manager must not copy from or empty.
 */
const { id: screen } = backend.row('screen_rights', { screen_code: 'SCN_PAYROLL' })
backend.insert('modules_role_right', {
  role_id: payroll,
  modules: [],
  screens: [{ id: screen, landing: true, edit_screen: true }],
})

/** Adds an approval that the manager gave years ago, and returns the id of the record. */
const decided = (transaction_type: string, transaction_type_id: number) => {
  // User 2 is the manager, who is both the person asked and the one who approved.
  const by = { user_id: 2, approved_by: 2, updated_at: '2020-01-01 09:00:00', approved_status: 'Approved' }
  backend.insert('approval_process', {
    transaction_type,
    transaction_type_id,
    open_seq: true,
    round: 1,
    ...by,
  })
  // Hands back the id that came in, not that of the new approval row, so that a record can be
  // looked up and marked as decided in one expression.
  return transaction_type_id
}
const bill = decided('Billing', backend.row('billing_details', { status: 'approved' }).id)
/**
 * User 4 is the technician. The cases rely on this: the technician may send the new customer for
 * approval and change the started case, while others are refused.
 */
const byImran = { created_by: 4, entity_id: 1 }
const customer = backend.insert('customer_dtl', {
  customername: 'Mill',
  status: 'Just Created',
  ...byImran,
}).id
/**
 * The office user is refused changes to this case and the technician is allowed them, so the two
 * differ in their part in the case and not in the record.
 */
const started = backend.insert('case_instance', { status: 'Just Added', ...byImran }).id
// Gives customers a single approval level with user 1 as the approver, before a case sends the new
// customer for approval.
backend.insert('approval_list', {
  transaction_type: 'Customer',
  level: 'Level 1',
  users_id: [1],
  condition_apply: 'OR',
})
/**
 * The body is built for the technician whoever sends it. The manager's and the technician's
 * attempts for the same customer therefore differ only in the session.
 */
const asks = (type: string, id: number) => approvalRequest(backend, type, id, 'Technician')

/**
 * Fields are compared with `===`, so `undefined` finds a contract that has no cancel flag at all.
 * One with `false` or `null` would not match.
 */
const contract = backend.row('contract_details', { status: 'Contract Approved', cancel_flag: undefined }).id
const receipt = backend.row('receipt', { status: 'Approved' }).id
const payments = (contract_detail_id: number) => ({
  contract_detail_id,
  consolidate_payment_bulk: [{ contract_detail_id, payment_date: '2030-01-01', total_amount: 1 }],
})
/**
 * The list of periods is empty, so a refusal cannot be due to a faulty period.
 */
const periodsOf = (contract_detail_id: number) => ({ contract_detail_id, amc_period_bulk: [] })
const renewedBy = (new_contract_id: number) => ({
  contract_params: [{ id: contract, status: 'Contract Renewed', new_contract_id }],
})
const request = backend.row('material_request', { status: 'Approved' }).id
/**
 * The receipt is named inside the allocation. The case for `insert_bill_allocation` names it at
 * the top level as well, so both places are tried.
 */
const allocationOf = (receipt_id: number) => ({
  bill_allocation: [{ bill_details: { receipt_id, allocated_amount: 1 } }],
})

/** What users try to do, and whether they may. Each case works on the data left by those before it. */
const cases: [who: Who, call: string, body: unknown, allowed: boolean][] = [
  // Users cannot raise their own rights or pay, or lock others out.
  ['manager', 'PUT users/2', { user: { emp_ref_no: 'R-E001' } }, false],
  ['manager', 'PUT users/2', { user: { emp_ref_no: 'R-E013' } }, false],
  ['manager', 'PUT users/2', { user: { name: 'Vikram Nair', emp_ref_no: 'R-E002' } }, true],
  ['manager', 'PUT users/2', { user: { emp_ref_no: '' } }, false],
  ['manager', 'PUT employee/1', { employee: { refno: 'R-E002' } }, false],
  ['manager', `POST modules_role_right/copy_master?role_id=${payroll}`, {}, false],
  ['manager', `PUT modules_role_right/${payroll}`, { modules: [], screens: [] }, false],
  ['manager', 'PUT users/1', { user: { entity: [] } }, false],
  ['manager', 'PUT users/3', { user: { entity: [] } }, true],
  ['admin', 'PUT users/3', { user: { entity: [1] } }, true],
  ['manager', 'PUT employee/2', { employee: { appraiser1: 2 } }, false],
  [
    'manager',
    'PUT employee/2',
    { employee: { appraiser1: '1', increment_details: [], street1: 'Mill Road' } },
    true,
  ],
  ['manager', 'PUT employee/3', { employee: { appraiser1: 5 } }, true],
  ['manager', 'POST set_target', targetOf(2), false],
  ['manager', 'POST set_target', targetOf(3), true],
  ['manager', `PUT employee_kpis/${kpiOf(2)}`, { employee_kpi: { checked: false } }, false],
  ['manager', `PUT employee_kpis/${kpiOf(3)}`, { employee_kpi: { checked: false } }, true],
  ['admin', 'POST set_target', targetOf(1), true],
  ['manager', `PUT set_target/${own.id}`, { set_target: { effective_to: '2099-01-01' } }, false],
  ['admin', 'PUT users/1', { user: { roles: [idOf('roles', 'User')] } }, false],
  ['admin', 'PUT users/1', { user: { entity: [] } }, false],
  ['admin', 'PUT users/1', { user: { entity: [99] } }, false],
  ['admin', 'PUT users/1/false/false/inactivate', {}, false],

  // Only its creator can send a new record for approval, and no one can send it again after the decision.
  ['manager', 'POST approval_process__multiple_insert', asks('Customer', customer), false],
  ['technician', 'POST approval_process__multiple_insert', asks('Customer', customer), true],
  ['manager', 'POST approval_process__multiple_insert', asks('Billing', bill), false],
  [
    'manager',
    'POST approval_process_bulk_all',
    { transaction_type: 'Billing', item_mstrs_id: [bill], approved_status: 'Reopen' },
    false,
  ],

  // A record that has been decided on stays as it is, except for later steps.
  ['admin', `PUT contract_details/${contract}`, { contract_details: { customer_id: 2 } }, false],
  [
    'admin',
    `PUT contract_details/${contract}`,
    { contract_details: { status: 'Contract Generated' } },
    false,
  ],
  ['admin', `PUT contract_details/${contract}`, { contract_details: { cancel_flag: true } }, true],
  ['admin', 'POST bulkInsertContractConsolidate', payments(contract), false],
  ['manager', 'POST multipleInsert/ContractAmcPeriod', { ...periodsOf(contract), nextVersion: 9 }, false],
  ['manager', `PUT contract_details/${contract}`, { contract_details: { cancel_flag: null } }, true],
  ['manager', 'POST approval_process__multiple_insert', asks('Contract', contract), false],
  ['manager', 'PUT updateContract/multiple', renewedBy(contract + 1), false],
  ['manager', `PUT material_request/${request}`, { material_request: { status: 'Rejected' } }, false],
  ['admin', 'POST insert_bill_allocation_add', allocationOf(receipt), false],
  ['admin', 'POST insert_bill_allocation', { ...allocationOf(receipt), receipt_id: receipt }, false],
  ['admin', `PUT receipt/${receipt}`, { receipt: { instno: '77' } }, true],
  ['admin', 'PUT customer_dtl/1', { customer_dtl: { landmark: 'Mill' } }, true],
  ['admin', 'PUT lift/1', { lift: { landmark: 'Mill' } }, true],
  ['admin', 'PUT item/1', { item: { brand: 'Mill' } }, true],

  // Inactivating needs a different right from editing. Without the right to edit, only the people involved in
  // a case can change it.
  ['manager', 'PUT region/1', { region: { active: false } }, false],
  ['manager', 'PUT region/1', { region: { name: 'North', active: true } }, true],
  ['admin', 'PUT region/1', { region: { active: false } }, true],
  // Everyone who can open these lists may edit them.
  ['manager', 'PUT kpi_type/1/inactivate', {}, true],
  ['office', 'PUT kpi_type/1/activate', {}, false],
  ['manager', 'PUT target_type/1/inactivate', {}, true],
  ['office', `PUT case_instance/${started}`, { case_instance: { status: 'Completed' } }, false],
  ['office', `PUT case_instance/${started}/inactivate`, {}, false],
  ['technician', `PUT case_instance/${started}`, { case_instance: { status: 'In Progress' } }, true],

  ['admin', 'POST region', { region: { name: ' ', active: true } }, false],
  ['admin', 'POST set_weightages', { set_weightage: { kpi_id: 1, weightage: 50 } }, false],
  ['admin', 'POST mr_items', { mr_items: { mr_id: 999, quantity: 1 } }, false],

  ['technician', 'PUT approval_process_multiple_update', { approval_process_bulk: [null] }, false],
]

// Every tuple is spread over the four parameters, and the first three make up the title. Order
// matters, because allowed calls really change the data: one case sets the contract's cancel flag
// and a later one clears it. Moving a case or running it alone can change its result.
test.each(cases)('%s: %s %j', async (who, call, body, allowed) => {
  // 'PUT users/2' becomes 'PUT' and 'users/2'. Anything after a second space would be dropped, so
  // an address must not contain one. The defaults are there for the type checker.
  const [method = '', address = ''] = call.split(' ')
  const { status } = await users[who](method, `/tapi/${address}`, body)
  // A 404 or a 500 would not prove that the call was rejected.
  expect(allowed ? [200] : [403, 422]).toContain(status)
})

test('an inactive role gives no rights', async () => {
  const { id } = backend.row('roles', { name: 'Technician' })
  // A function, because the same request is sent before and after the role is inactivated. The
  // session stays the same too: the backend reads the user anew for each request, so the change
  // works without another sign-in.
  const add = async () =>
    (await users.technician('POST', '/tapi/lift', { lift: { lift_code: 'L-1' } })).status
  const before = await add()
  await users.admin('PUT', `/tapi/roles/${id}/inactivate`)
  // The first status shows that the role did give the right, without which the 403 would prove
  // nothing. The second request is sent here, while the role is still inactive.
  expect([before, await add()]).toEqual([200, 403])
  // A later test signs its request with the technician's session, so the role has to work again.
  await users.admin('PUT', `/tapi/roles/${id}/activate`)
})

test('the right to delete is enough to inactivate a record, but not to change it', async () => {
  const { id } = backend.row('screen_rights', { screen_code: 'SCN_STRATEGY' })
  const role = backend.insert('roles', { name: 'Planner' }).id
  // The role can open the screen and delete on it, but has no `edit_screen`.
  const screens = [{ id, landing: true, delete_screen: true }]
  backend.insert('modules_role_right', { role_id: role, modules: [], screens })
  // Keeps the user's present roles for the last step. `row` returns a copy, so the update below
  // does not alter them.
  const { id: office, roles } = backend.row('users', { email: 'meera@acme.co' })
  await users.admin('PUT', `/tapi/users/${office}`, { user: { roles: [role] } })
  const change = async (set_strategy: object) =>
    (await users.office('PUT', '/tapi/set_strategys/1', { set_strategy })).status
  // The calls run from left to right. The first also sends a budget, which needs the right to
  // edit, so the whole request is refused and the record is still active for the second.
  expect([await change({ budget: '1', active: false }), await change({ active: false })]).toEqual([403, 200])
  await users.admin('PUT', `/tapi/users/${office}`, { user: { roles } })
})

test('changing the password ends all other sessions', async () => {
  // Uses two new sessions instead of `users.office`. The change of password ends that one as well
  // if it belongs to the same account, so tests that need the office user belong above this one.
  const [here, there] = [await signIn('User', 'acme', backend), await signIn('User', 'acme', backend)]
  const sent = { old_password: 'meera-works', password: 'meera-anew' }
  expect((await here('POST', '/api/sessions/change_password', sent)).body).toMatchObject({
    result: 'success',
  })
  // The session that changed the password goes on working, while the other has to sign in again.
  expect([(await here('GET', '/tapi/region')).status, (await there('GET', '/tapi/region')).status]).toEqual([
    200, 401,
  ])
})

test('an approved customer stays approved, whatever its approval rows say', async () => {
  // The customer and its only approval row contradict each other on purpose. Both are inserted
  // directly, since the calls would not lead to this state.
  const approved = { customername: 'Mill', status: 'Approved', entity_id: 1 }
  const { id } = backend.insert('customer_dtl', approved)
  backend.insert('approval_process', {
    transaction_type: 'Customer',
    transaction_type_id: id,
    approved_status: 'Rejected',
  })
  // The status of this reply is not checked. What counts is the stored row, which is read
  // afterwards.
  await users.technician('GET', `/tapi/update_customer_status?id=${id}`)
  expect(backend.row('customer_dtl', { id }).status).toBe('Approved')
})

test('no table accepts an empty record, unless it is marked as `blank`', async () => {
  // Picks the tables whose plain POST is answered. Passing `true` includes the proposed calls, as
  // this backend answers them too.
  const addresses = schema.all.flatMap(({ name, blank }) =>
    !blank && isAnswered(true, 'POST', [name]) ? [name] : [],
  )
  // Collects names instead of failing at once, so that a failure lists all tables that took the
  // record.
  const stored = []
  for (const address of addresses) {
    // An empty record still has `active` and `entity_id`, which say nothing about its content.
    const { status } = await users.admin('POST', `/tapi/${address}`, {
      [address]: { active: true, entity_id: 1 },
    })
    if (status === 200) stored.push(address)
  }
  // The count guards against a filter that finds hardly any tables, as an empty list would pass
  // without testing anything.
  expect([addresses.length > 100, stored]).toEqual([true, []])
})
