/*
 * Tests approvals from the levels that are set up, through the inbox, to the status of the decided
 * record. The page tests open a client on a test backend, act by the texts a user sees, and then
 * compare stored rows, sent requests or messages. Others call the functions for levels, inbox rows
 * and decisions directly, after opening a client if they need the server. Failed requests and lost
 * responses are arranged on the client before the click that meets them. With `withProposals:
 * false` the backend cannot answer some calls, so the pages have to manage without them.
 */
import { expect, test } from 'vitest'
import { createBackend, type Backend } from '../../../backend/backend'
import { inboxDecision, signIn } from '../../../backend/testing'
import { eachRow, withChangedResponse } from '../../../test/changed-response'
import { openClient } from '../../../test/client'
import { settle } from '../../../test/person'
import { approvalOf } from '@/approvals/decide'
import type { TransactionType } from '@/approvals/kinds'
import { readActiveLevels, readApprovalLevels } from '@/approvals/levels'
import { readInbox, type InboxRow } from '@/approvals/own-turn'
import { updateRecordStatus } from '@/approvals/record-status'
import type { ApprovalLevel } from '@/approvals/rows'
import { $tenant } from '@/frame/requests/http'
import { dayjs, STORED_DATE } from '@/kit/values/dates'
import { levelColumns, listedDelegation, type ListedDelegation } from './delegation'
import { blankLevel, freeLevels, levelRecord, type Level } from './level'
import { readRejectionNotes } from './rejection-notes'
import { isUnsent } from './unsent'

test('offers only later levels for a new entry, but every free level for a saved one', () => {
  const level = (id: number, transaction_type: Level['transaction_type'], name: string): Level => ({
    ...blankLevel(),
    id,
    transaction_type,
    level: name,
  })
  // Levels 2 and 3 are taken for lifts, so a new entry can only have 4 or 5. The customer level
  // must not count, or "Level 5" would be missing from the result.
  const levels = [level(1, 'Lift', 'Level 2'), level(2, 'Lift', 'Level 3'), level(3, 'Customer', 'Level 5')]
  const lift = { ...blankLevel(), transaction_type: 'Lift' } as const
  expect(freeLevels(levels, lift)).toEqual(['Level 4', 'Level 5'])
  // The id "2" belongs to the lift entry at Level 3, and is given as text although the stored id
  // is a number. The entry's own level stays on offer and Level 1 is free, so only Level 2 is left
  // out.
  expect(freeLevels(levels, lift, '2')).toEqual(['Level 1', 'Level 3', 'Level 4', 'Level 5'])
})

test('saves the condition "OR" for a level with one approver', () => {
  const form = { ...blankLevel(), condition_apply: 'AND' } as const
  // A single approver turns the chosen "AND" into "OR". `mr_flag` becomes true only in the second
  // case, which has an `mr_approval_type`.
  expect(levelRecord({ ...form, users_id: [1] })).toMatchObject({ condition_apply: 'OR', mr_flag: false })
  expect(levelRecord({ ...form, users_id: [1, 2], mr_approval_type: 'Technical' })).toMatchObject({
    condition_apply: 'AND',
    mr_flag: true,
  })
})

test('adds a level only once after a lost response', async () => {
  const client = await openClient('/approval_list')
  await client.click('Add level')
  await client.choose('Transaction type', 'Customer')
  await client.choose('Approvers', 'Vikram')
  // The level is stored although its response is lost, so simply sending it again would leave two
  // rows.
  client.loseResponse('POST', 'tapi/approval_list')
  await client.click('Save')
  await client.see('Approval level saved')
  await client.see('Approval levels')
  const stored = client.backend
    .rows('approval_list')
    .filter((row) => row.transaction_type === 'Customer' && row.active)
  // `toMatchObject` also compares the length of an array, so a second active level for customers
  // would fail here.
  expect(stored).toMatchObject([
    { level: 'Level 1', condition_apply: 'OR', setting_type: 'NonMonetaryLevel', effective_from: null },
  ])
})

test('keeps the changes of two administrators to the same level', async () => {
  const client = await openClient('/approval_list')
  const [level] = client.backend.rows('approval_list')
  await client.goTo(`/approval_list/edit/${level!.id}`)
  await client.see('Vikram Nair')
  // Plays the second administrator, who changes the end date while the form still holds the values
  // it loaded.
  await $tenant.put(`approval_list/${level!.id}`, { approval_list: { effective_to: '2031-01-31' } })
  await client.choose('Approvers', 'Asha Rao')
  await client.click('Save')
  await client.see("stay with the previous approvers. The approvers' roles need")
  // Both changes must survive: the approver added in the form and the end date from the other
  // request. Sending every field as it was loaded would reset the date.
  expect(client.backend.rows('approval_list')[0]).toMatchObject({
    users_id: [2, 1],
    effective_to: '2031-01-31',
    setting_type: 'NonMonetaryLevel',
  })
})

test('lets the user edit a level if the server cannot list all levels', async () => {
  const backend = createBackend({ withProposals: false })
  const [level] = backend.rows('approval_list')
  const client = await openClient('/approval_list', { backend })
  await client.click(`Edit ${level!.transaction_type}`)
  await client.see('Vikram Nair')
  await client.choose('Approvers', 'Asha Rao')
  await client.click('Save')
  await client.see('Approval level saved. Records already waiting stay with the previous approvers.')
  expect(backend.rows('approval_list')[0]).toMatchObject({ users_id: [2, 1], level: level!.level })
})

test.each([true, false])(
  'warns only if an inactivated level cannot be activated again: %s',
  async (withProposals) => {
    const client = await openClient('/approval_list', { backend: createBackend({ withProposals }) })
    await client.click('Inactivate')
    await client.see('Do you want to inactivate')
    // Gives a late warning time to appear. Without this wait, the case that expects no warning
    // could pass too early.
    await settle()
    expect(client.reads('It cannot be activated again here.')).toBe(!withProposals)
  },
)

test('lets an approver reject a record in the inbox, with a reason', async () => {
  const backend = createBackend()
  const client = await openClient('/approval_inbox', { backend, as: 'manager' })
  await client.see('Just Created')
  // Collected before the decision, so that the same rows can be found again afterwards. They are
  // the ones that user 2, the manager, can decide on now.
  const waiting = backend
    .rows('approval_process')
    .filter(
      ({ open_seq, approved_status, user_id }) =>
        open_seq && approved_status === 'Just Created' && user_id === 2,
    )
  await (await client.beside('Just Created')).click('Reject')
  // Only the first attempt fails. The dialog stays open and keeps the reason, so the second "Yes"
  // succeeds without typing it again.
  client.fail('POST', 'tapi/approval_process_bulk_all')
  await client.fill('Reason', 'No such lift')
  await client.click('Yes')
  await client.see('Not saved')
  await client.click('Yes')
  await client.see('Rejected Successfully')
  const left = backend.rows('approval_process').filter(({ id }) => waiting.some((row) => row.id === id))
  // Exactly one row may be rejected: the other waiting records stay as they were, and the repeated
  // click decides on nothing else.
  expect(left.filter(({ approved_status }) => approved_status === 'Rejected')).toHaveLength(1)
})

/** Returns the approval rows of a kind of record that their approvers can decide now. */
const waitingRows = (backend: Backend, type: string) =>
  backend
    .rows('approval_process')
    .filter(
      ({ open_seq, approved_status }) => open_seq && /^(Just Created|Open)$/.test(String(approved_status)),
    )
    .filter(({ transaction_type }) => transaction_type === type)
/**
 * The `!` relies on sample data with a waiting row for each type used below. A type without one
 * makes its test fail as soon as a field is read.
 */
const waitingRow = (backend: Backend, type: string) => waitingRows(backend, type)[0]!

// The result differs between the tables. A bill has its status in lower case and becomes inactive,
// an item uses `approved_status`, and for a customer the reason has to be stored as well.
test.each([
  ['Customer', 'customer_dtl', { status: 'Customer Rejected', reason_for_rejection: 'Too dear' }],
  ['Lift', 'lift', { status: 'Lift Rejected' }],
  ['Quotation', 'quotation_details', { status: 'Quotation Rejected' }],
  ['MR', 'material_request', { status: 'Rejected' }],
  ['MRQuotation', 'mr_quotation', { status: 'Rejected' }],
  ['MRContract', 'mr_contract', { status: 'Rejected' }],
  ['Billing', 'billing_details', { status: 'rejected', active: false }],
  ['Receipt', 'receipt', { status: 'Rejected' }],
  ['ItemMaster', 'item', { approved_status: 'Reject' }],
])('marks a record of type %s as rejected after a rejection in the inbox', async (type, table, rejected) => {
  const backend = createBackend({ withProposals: false })
  const { user_id, transaction_type_id: id } = waitingRow(backend, type)
  // The inbox belongs to the user who is signed in, so the test signs in as the approver of the
  // row it has picked.
  const client = await openClient('/approval_inbox', { backend, as: user_id === 1 ? 'admin' : 'manager' })
  // The inbox has its own field names: `transaction_mstr_id` here is `transaction_type_id` in the
  // approval rows. The name is needed because the label of the button contains it.
  const { transaction_mstr_name: name } = (await readInbox('Just Created')).find(
    (row) => row.proc_transaction_type === type && row.transaction_mstr_id === id,
  )!
  await client.click(`Reject ${name}`)
  await client.fill('Reason', 'Too dear')
  await client.click('Yes')
  await client.see('Rejected Successfully')
  expect(backend.row(table, { id: Number(id) })).toMatchObject(rejected)
})

// The last value is the stage, which only material requests have. Their test covers the technical
// approvals alone, and so ends at "Technical Approved" while commercial ones may still be waiting.
test.each([
  ['Customer', 'customer_dtl', 'Approved', undefined],
  ['Lift', 'lift', 'Approved', undefined],
  ['Quotation', 'quotation_details', 'Quotation Approved', undefined],
  ['Contract', 'contract_details', 'Contract Approved', undefined],
  ['MR', 'material_request', 'Technical Approved', 'Technical'],
  ['MRQuotation', 'mr_quotation', 'Quotation Approved', undefined],
  ['MRContract', 'mr_contract', 'Contract Approved', undefined],
  ['Billing', 'billing_details', 'approved', undefined],
  ['Receipt', 'receipt', 'Approved', undefined],
] as const)(
  'asks one level after the other to approve a record of type %s',
  async (type, table, status, stage) => {
    const backend = createBackend()
    const id = Number(waitingRow(backend, type).transaction_type_id)
    // Reads the rows again on each call, because a decision can open the row of the next level.
    // Returns undefined once nobody is left to ask, which ends the loop.
    const next = () =>
      waitingRows(backend, type).find(
        (row) => row.transaction_type_id === id && (!stage || row.mr_transaction_type === stage),
      )
    for (let row = next(); row; row = next()) {
      // The levels can have different approvers, so the one whose turn it is signs in before each
      // decision.
      await openClient('/profile', { backend, as: row.user_id === 1 ? 'admin' : 'manager' })
      // The final status must not appear while an approval is still open.
      expect(backend.row(table, { id }).status).not.toBe(status)
      await approvalOf(type, id, { stage }).decide('approve')
      // Deciding changes the approval rows. The status of the record itself is a separate step
      // that has to come afterwards.
      await updateRecordStatus(type, id, stage)
    }
    expect(backend.row(table, { id }).status).toBe(status)
  },
)

test.each([
  ['customer', 'customer_dtl', { customername: 'Green Acres' }],
  ['lift', 'lift', { lift_code: 'L-902' }],
])('marks a %s as approved after the last approval', async (_, table, named) => {
  const backend = createBackend({ withProposals: false })
  const client = await openClient('/approval_inbox', { backend })
  // The single value in `named` is used twice: as the name in the label of the button and,
  // together with its field, to find the stored row.
  const [name] = Object.values(named)
  await client.click(`Approve ${name}`)
  // "Approve" in the inbox does not decide yet. It opens the page of the record, and the second
  // "Approve" there does.
  await client.see(/Edit (Customer|Lift)/)
  await client.click('Approve')
  await client.see('Approved Successfully')
  expect(backend.row(table, named).status).toBe('Approved')
})

test('finishes an interrupted rejection in the inbox without sending it twice', async () => {
  const backend = createBackend({ withProposals: false })
  const { transaction_type_id: id } = waitingRow(backend, 'Lift')
  const client = await openClient('/approval_inbox', { backend, as: 'manager' })
  await client.click('Reject L-901')
  // The rejection itself gets through, and only the update of the lift's status after it fails.
  client.fail('PUT', `tapi/lift/${id}`)
  await client.click('Yes')
  await client.see('The rejection is saved, but the record does not show it yet.')
  // Leaves the inbox to show that the unfinished step can still be completed from another page.
  await client.goTo('/profile')
  await client.click('Try again')
  await client.see('Rejected Successfully')
  // "Try again" must repeat only the failed update. A second POST would send the rejection twice.
  expect(client.sent('POST', 'tapi/approval_process_bulk_all')).toHaveLength(1)
  expect(backend.row('lift', { id: Number(id) }).status).toBe('Lift Rejected')
})

test('does not reject a record in the inbox on which a colleague has decided', async () => {
  const backend = createBackend({ withProposals: false })
  const { transaction_type_id: id } = waitingRow(backend, 'Receipt')
  const client = await openClient('/approval_inbox', { backend, as: 'manager' })
  await client.click('Reject RC-503')
  // The colleague uses the same backend and decides while the dialog of the manager is already
  // open, so the manager confirms something that is out of date.
  const colleague = await signIn('User', 'acme', backend)
  const approval = inboxDecision(backend, 'Receipt', Number(id), 3, 'Approved')
  await colleague('POST', '/tapi/approval_process_bulk_all', approval)
  await client.click('Yes')
  await client.see('Someone else has decided on this in the meantime.')
  // The page has to notice the other decision before it sends its own. The colleague's POST is not
  // in this list, as it did not go through this client.
  expect(client.sent('POST', 'tapi/approval_process_bulk_all')).toEqual([])
})

test('shows the levels of delegations as columns, in the order in which they first appear', () => {
  const row = (approver: ListedDelegation['approver']): ListedDelegation => ({
    id: 1,
    department: 'Works',
    transaction: 'Contract',
    prepared_by: [],
    verifier: { verifier_1: { condn: 'OR', name: 'Anu' } },
    approver,
  })
  const first = row({ approver_3: { condn: 'AND', name: 'Raj', fromamt: 0, toamt: 500 } })
  // The second row has no people at any level and must not add a column. Approver 3 comes before
  // Approver 2 because the first row already has it: the number in the key does not decide the
  // order.
  const columns = levelColumns([
    first,
    listedDelegation({ ...first, prepared_by: null, verifier: null, approver: undefined }),
    row({ approver_2: { condn: '', name: 'Tara', fromamt: 5, toamt: null } }),
  ])
  expect(columns.map(({ text }) => text)).toEqual(['Verifier 1', 'Approver 3', 'Approver 2'])
  // All three columns are read from the first row. Its amount of 0 is exported like any other, its
  // verifier has no amounts to show, and the missing `approver_2` gives an empty text.
  expect(columns.map(({ exported }) => exported(first))).toEqual([
    'Anu - Condn: OR',
    'Raj - Condn: AND,From_Amt: 0,To_Amt: 500',
    '',
  ])
})

test('opens what has to be decided on a contract, and releases the lifts after a rejection in the inbox', async () => {
  const backend = createBackend({ withProposals: false })
  const contract = (number: string) => backend.row('contract_details', { contract_no: number })
  const client = await openClient('/approval_inbox', { backend, as: 'manager' })
  await client.click('Approve CN-1213')
  await client.see('Customer moved out')
  // The inbox passes `approve_flag` in the address when it opens a contract for a decision.
  expect(client.path).toBe(`/Contract/View/${contract('CN-1213').id}?approve_flag=true`)

  await client.goTo('/approval_inbox')
  await client.click('Reject CN-1204')
  await client.click('Yes')
  await client.see('Rejected Successfully')
  const { status, lift_ids } = contract('CN-1204')
  expect(status).toBe('Contract Rejected')
  // The contract keeps its `lift_ids` after the rejection, so they can be used to look up the
  // lifts, both of which must be "Approved".
  const lifts = backend.rows('lift').filter(({ id }) => (lift_ids as number[]).includes(id))
  expect(lifts.map((lift) => lift.status)).toEqual(['Approved', 'Approved'])
})

// Each title continues in the name of the test. `dropped` is the number of requests expected to
// update what the lifts owe, 1 or 0, and also selects the steps below.
test.each([
  ['removes what the lifts of a new contract owe if it was approved before and is then', 'CN-1205', 1],
  ['keeps what the lifts of a contract in force owe if its cancellation is', 'CN-1213', 0],
])('%s rejected in the inbox', async (_, number, dropped) => {
  const backend = createBackend({ withProposals: false })
  const { id, lift_ids } = backend.row('contract_details', { contract_no: number })
  await openClient('/profile', { backend, as: 'manager' })
  // In the case of the cancellation, the manager approves first, and the rejection then comes from
  // the user who opens the inbox next.
  if (!dropped) await approvalOf('Contract', id).decide('approve')
  const client = await openClient('/approval_inbox', { backend })
  await client.click(`Reject ${number}`)
  await client.click('Yes')
  await client.see('Rejected Successfully')
  const drops = client.sent('PUT', 'tapi/update_outstanding')
  // The request must name exactly the lifts of this contract. For the cancellation, the empty list
  // means that no such request may be sent at all.
  expect(drops.map(({ body }) => body)).toMatchObject(dropped ? [{ lift_ids }] : [])
})

test('finishes a rejection even if the outstanding amounts of the lifts cannot be updated', async () => {
  const client = await openClient('/approval_inbox')
  // The server refuses this follow-up with status 403. The rejection must still be reported as
  // successful, with a separate message about the amounts.
  client.fail('PUT', 'tapi/update_outstanding', 403)
  await client.click('Reject CN-1205')
  await client.click('Yes')
  await client.see('Rejected Successfully')
  await client.see('The outstanding amounts of the lifts were not updated.')
})

test('opens a bill from the inbox and returns there after the decision', async () => {
  const backend = createBackend()
  const { billing_no, id } = backend.row('billing_details', { status: 'created' })
  const client = await openClient('/approval_inbox', { backend, as: 'manager' })
  await client.click(`Approve ${billing_no}`)
  await client.see('Raised Bill')
  await (await client.beside('Vendor No')).click('Approve')
  await client.see('Bill Approved Successfully')
  // The page returns to the inbox because it was opened from there. Otherwise `afterDecision`
  // would lead to the list.
  await client.at('/approval_inbox')
  expect(backend.row('billing_details', { id }).status).toBe('approved')
})

test('sends new records only to the approval levels that are in force today', async () => {
  const backend = createBackend()
  // Days are counted from today, so that the three levels stay ended, in force and not begun
  // whenever the test runs.
  const day = (days: number) => dayjs().add(days, 'day').format(STORED_DATE)
  const add = (level: string, validity: object) =>
    backend.insert('approval_list', {
      transaction_type: 'Customer',
      setting_type: 'NonMonetaryLevel',
      level,
      users_id: [2],
      active: true,
      ...validity,
    })
  add('ended', { effective_to: day(-1) })
  // Both limits belong to the period, so a level that begins and ends today is in force.
  add('only today', { effective_from: day(0), effective_to: day(0) })
  add('not begun', { effective_from: day(1) })
  await openClient('/profile', { backend })
  // Leaves out the levels of the sample data, whose names start with "Level", unlike those added
  // here.
  const added = (levels: ApprovalLevel[]) =>
    levels.map(({ level }) => level).filter((level) => !level.startsWith('Level'))
  expect(added(await readApprovalLevels('Customer'))).toEqual(['only today'])
  // `readActiveLevels` does not look at the dates, so it also returns the levels that have ended
  // or not begun.
  expect(added(await readActiveLevels('Customer'))).toEqual(['ended', 'only today', 'not begun'])
})

test('asks all technical approvers of a material request before the commercial ones', async () => {
  const backend = createBackend()
  const level = { transaction_type: 'MR', setting_type: 'NonMonetaryLevel', condition_apply: 'OR' }
  // This technical level is inserted last and is a "Level 2", yet it has to come before the
  // commercial one. The stage therefore counts more than the order of the rows.
  backend.insert('approval_list', {
    ...level,
    level: 'Level 2',
    users_id: [3],
    mr_approval_type: 'Technical',
  })
  await openClient('/profile', { backend })
  const stages = (await readApprovalLevels('MR')).map(({ mr_approval_type }) => mr_approval_type)
  expect(stages).toEqual(['Technical', 'Technical', 'Commercial'])
})

test('shows former users as approvers of a level, lets the user remove them, and asks only the others', async () => {
  const backend = createBackend()
  const [level] = backend.rows('approval_list')
  const client = await openClient('/approval_list', { backend })
  await $tenant.put(`approval_list/${level!.id}`, {
    approval_list: { users_id: [2, 4], condition_apply: 'AND' },
  })
  await $tenant.put('users/4/false/false/inactivate')
  const type = level!.transaction_type as TransactionType
  // User 4 has left, so only user 2 is asked, although the stored level still names both.
  expect((await readApprovalLevels(type))[0]!.users_id).toEqual([2])
  await $tenant.put('users/2/false/false/inactivate')
  // Once both have left, the ids are returned as they are stored, [2, 4], and the level does not
  // end up without approvers.
  expect((await readApprovalLevels(type))[0]!.users_id).toEqual([2, 4])

  await client.goTo(`/approval_list/edit/${level!.id}`)
  await client.see('Vikram Nair (has left)')
  await client.click('Remove Vikram Nair (has left)')
  await client.choose('Approvers', 'Asha Rao')
  await client.click('Save')
  await client.see('Approval level saved. Records already waiting stay with the previous approvers.')
  // User 4 has left as well but was not removed, so this id stays. Saving must not drop former
  // users on its own. The new approver comes last.
  expect(backend.rows('approval_list')[0]!.users_id).toEqual([4, 1])
})

// Rejected records show who rejected them, why, or both, and waiting ones name the people to wait
// for. The pattern for the receipt allows other text between the reason and the name.
test.each([
  ['customer_dtl', 'Customer Rejected', '/customer_view/:id?mode=view', 'The GST number is not theirs'],
  ['customer_dtl', 'Just Created', '/customer_view/:id?mode=view', 'Waiting for Asha Rao.'],
  ['receipt', 'Rejected', '/receipt/view/:id', /The cheque has bounced.*By Vikram Nair/],
  ['receipt', 'Just Created', '/receipt/view/:id', 'Waiting for Vikram Nair or Meera Iyer.'],
  ['lift', 'Lift Rejected', '/lift_view/:id', 'Lift Rejected By Vikram Nair'],
])(
  'for a record in %s with the status "%s", shows the reason or who has to approve',
  async (table, status, page, told) => {
    const backend = createBackend()
    const [row] = backend.rows(table).filter((one) => one.status === status)
    const client = await openClient(page.replace(':id', String(row!.id)), { backend })
    await client.see(told)
  },
)

test.each([
  ['customer', 'customer_dtl', 'customername', '/lift_customer'],
  ['lift', 'lift', 'lift_code', '/lift'],
])(
  'lets the user send a %s for approval if its page was closed too early',
  async (kind, table, name, list) => {
    const backend = createBackend()
    const transaction_type = kind === 'lift' ? 'Lift' : 'Customer'
    // Adds a level whose only approver is user 4. If this user is asked at the end, the page has
    // used the levels as they are set up now.
    const level = {
      transaction_type,
      setting_type: 'NonMonetaryLevel',
      condition_apply: 'OR',
      level: 'Level 3',
    }
    backend.insert('approval_list', { ...level, users_id: [4], entity_id: 1, active: true })
    // Copies a waiting record without its id. Under its new id it has no approval rows, just like
    // a record whose page was closed before the approvers were asked.
    const { id: _, ...like } = backend.row(table, { status: 'Just Created' })
    const { id } = backend.insert(table, { ...like, [name]: 'Half-way', created_by: 1 })
    const client = await openClient(list, { backend })
    await client.click('Pending')
    await client.see('Half-way')
    await client.goTo(kind === 'lift' ? `/lift_view/${id}` : `/customer_view/${id}?mode=view`)
    await client.click('Send for approval')
    await client.see(`The ${kind} has been sent for approval.`)
    const asked = backend.rows('approval_process').filter((row) => row.transaction_type_id === id)
    // Only checks that user 4 is among those asked, since the other levels can add more people.
    expect(asked.map(({ user_id }) => user_id)).toContain(4)
  },
)

test.each([
  ['customer', 'customer_dtl', '/customer_view/:id?mode=view'],
  ['lift', 'lift', '/lift_view/:id'],
])('treats a %s without a status as new, so that it can be sent for approval', async (kind, table, page) => {
  const backend = createBackend()
  const { id: _, ...like } = backend.row(table, { status: 'Just Created' })
  // The copy has neither a status nor approval rows, and the page must still offer to send it.
  const { id } = backend.insert(table, { ...like, status: null })
  const client = await openClient(page.replace(':id', String(id)), { backend })
  await client.see(`This ${kind} has not been sent for approval yet.`)
})

test.each([
  ['Customer', 'customer_dtl', '/customer_view/:id?mode=view'],
  ['Lift', 'lift', '/lift_view/:id'],
] as const)(
  'finds out through a different call who was asked about a %s if the approval rows cannot be loaded',
  async (transaction_type, table, page) => {
    const backend = createBackend({ withProposals: false })
    // `asked` is the id of a record that was already sent for approval, and `id` that of a copy
    // that was not. The test needs both to see the two possible answers.
    const { id: asked, ...like } = backend.row(table, { status: 'Just Created' })
    const { id } = backend.insert(table, { ...like, created_by: 1 })
    const level = { transaction_type, setting_type: 'NonMonetaryLevel', condition_apply: 'OR' }
    backend.insert('approval_list', { ...level, level: 'Level 1', users_id: [4], active: true })
    const client = await openClient(page.replace(':id', String(id)), { backend })
    // The approval rows cannot be loaded from this backend, and that failure must not be taken for
    // a record that was never sent.
    expect(await isUnsent(null, approvalOf(transaction_type, Number(asked)))).toBe(false)
    // The approval rows are stored, but the page cannot know this and says that they may not have
    // been saved.
    client.loseResponse('POST', 'tapi/approval_process__multiple_insert')
    await client.click('Send for approval')
    await client.see('This may not have been saved')
    await client.click('Send for approval')
    await client.see(`The ${transaction_type.toLowerCase()} has been sent for approval.`)
    // The second click must find the rows from the first attempt and report success without
    // another POST, or the approvers would be asked twice.
    expect(client.sent('POST', 'tapi/approval_process__multiple_insert')).toHaveLength(1)
  },
)

test('says in the inbox what a rejection means, and whether its reason is seen', async () => {
  const backend = createBackend()
  await openClient('/approval_inbox', { backend })
  // The cast is needed because only two of the fields of an inbox row are given here.
  const notesOn = (proc_transaction_type: TransactionType, transaction_mstr_id: number) =>
    readRejectionNotes({ proc_transaction_type, transaction_mstr_id } as InboxRow)
  const contract = (fields: object) => backend.row('contract_details', fields as never).id
  const correctable = { effect: expect.stringContaining('use "Resubmit"') }
  const unseen = { reason: expect.stringContaining('will not see the reason') }
  // `toEqual` also fails if there is a note too many. A new contract gets only the one on
  // resubmitting, and an approved contract that is being cancelled only the one on the reason.
  expect(await notesOn('Contract', contract({ status: 'Contract Generated' }))).toEqual(correctable)
  expect(await notesOn('Contract', contract({ status: 'Contract Approved', cancel_flag: true }))).toEqual(
    unseen,
  )
  expect(await notesOn('Billing', 1)).toEqual(unseen)
  const final = { effect: expect.stringContaining('cannot be corrected') }
  expect(await notesOn('Receipt', 1)).toEqual(final)
  // A rejected material request cannot be corrected and its reason is not seen, so both notes are
  // expected together.
  expect(await notesOn('MR', 1)).toEqual({ ...final, ...unseen })
  // A customer needs no note. The reason is stored with the record, as the rejections in the inbox
  // above check.
  expect(await notesOn('Customer', 1)).toEqual({})
})

test('searches the additional branches of the user, too, to find out who was asked about a customer', async () => {
  // Changes a single response of the backend, so that the user has branch 2 in addition to the
  // main one.
  const backend = withChangedResponse(
    createBackend({ withProposals: false }),
    'get_logged_user_branch_dtls',
    eachRow((scope) => ({ ...scope, secondary_branch: [2] })),
  )
  const { id } = backend.row('customer_dtl', { status: 'Just Created' })
  const client = await openClient('/welcome', { backend })
  expect(await approvalOf('Customer', Number(id)).hasRows()).toBe(true)
  const [search] = client.sent('GET', 'tapi/customer_dtl')
  // The parameter is a list that can occur several times in the address, so all its values are
  // read. They arrive as text.
  expect(search!.query.getAll('secondary_branch[]')).toEqual(['2'])
  // Without the branches of the user, the search has to go on and still find out that someone was
  // asked.
  client.fail('GET', 'tapi/get_logged_user_branch_dtls/1')
  expect(await approvalOf('Customer', Number(id)).hasRows()).toBe(true)
})
