/*
 * Tests quotations and contracts for material requests through the pages, from the first quotation
 * to the approval of a contract. Most of the tests open a client on a simulated server, act by the
 * visible labels, and then compare the messages with the stored rows or the requests sent. Several
 * of them lose a response, make a request fail or change a row behind the open form, to show that
 * a second press neither duplicates records nor overwrites the work of others. The sample door
 * roller costs 450 and is needed twice, which explains the total of 900 in many places.
 */
import { expect, test } from 'vitest'
import { createBackend, type Backend } from '../../../backend/backend'
import { eachRow, withChangedResponse } from '../../../test/changed-response'
import { openClient } from '../../../test/client'
import { until } from '../../../test/person'
import { $http } from '@/frame/requests/http'
import { readContractLines } from './priced-reads'

/** An approved request without a quotation, and a quotation that the manager has to approve. */
const [REQUEST, QUOTATION] = [5, 2]

type Client = Awaited<ReturnType<typeof openClient>>
/**
 * Removed lines remain in the table as inactive rows, so they have to be filtered out here.
 */
const linesOf = (client: Client, id: number) =>
  client.backend.rows('mr_quotation_item').filter((line) => line.mr_quotation_id === id && line.active)

/**
 * Opens the sample quotation as its approver, with the given button. It waits for the total,
 * because the fields can only be filled once the lines are there.
 */
async function openWaiting(action: string) {
  const client = await openClient('/mr_quotation?tab=toapproved', { as: 'manager' })
  await client.click(`${action} MRQ-0002`)
  await client.see('Total 900')
  return client
}

test('saves the last discounts if a quotation is corrected after a failure', async () => {
  const client = await openClient('/mr_landing')
  await client.click(`quotation ${REQUEST}`)
  await client.see('Total 900')
  await client.fill('Door roller 40 mm, Discount_Rate', '500')
  await client.click('Submit')
  await client.see('Not more than 450')
  // The discount of 500 exceeds the price of 450, so it has to be refused before anything is sent.
  expect(client.sent('POST', 'tapi/mr_quotation')).toHaveLength(0)

  await client.fill('Door roller 40 mm, Discount_Rate', '50')
  // The quotation is stored but the client does not learn of it, and then the line fails too. The
  // second submit must continue with that quotation instead of adding another.
  client.loseResponse('POST', 'tapi/mr_quotation')
  client.fail('POST', 'tapi/mr_quotation_item')
  await client.click('Submit')
  await client.see('some of its lines are missing')
  await client.fill('Door roller 40 mm, Discount_Rate', '100')
  await client.click('Submit')
  await client.see('MR Quotation Added successfully')

  // The first two rows are samples, so `slice` leaves only what this test has created.
  const [quotation, ...others] = client.backend.rows('mr_quotation').slice(QUOTATION)
  expect(others).toEqual([])
  expect(quotation).toMatchObject({ mr_id: REQUEST, total_amt: '700.00' })
  const lines = linesOf(client, quotation!.id)
  // The discount of 100 counts and not the earlier 50: (450 - 100) * 2 = 700. The other item adds
  // nothing to the total. Sorting makes the check independent of the order in which the lines were
  // saved.
  expect(lines.map(({ total_price }) => total_price).sort()).toEqual([0, 700])
})

// The warning must not depend on the list of quotations, so the same steps run against a server
// with it and one without it.
test.each([
  ['if the server lists quotations', true],
  ['even if the server does not list quotations', false],
])('quotes a request again only after a warning, %s', async (_, withProposals) => {
  const backend = createBackend({ withProposals })
  const client = await openClient('/mr_landing', { backend })
  const quote = async () => {
    await client.click(`quotation ${REQUEST}`)
    await client.see('Total 900')
    await client.click('Submit')
  }
  const quotations = () => backend.rows('mr_quotation').filter(({ mr_id }) => mr_id === REQUEST)
  await quote()
  await until(() => quotations().length === 1, 'the first quotation')
  // The first form has to be gone before the next one opens. Otherwise `quote` would find the
  // total of the old form.
  await client.missAfterwards('Total 900')
  await quote()
  await client.see('This material request already has a quotation. Press again to create another one.')
  // The first press only shows the warning. Nothing may be stored until the second one.
  expect(quotations()).toHaveLength(1)
  await client.click('Submit')
  await until(() => quotations().length === 2, 'the second quotation')
})

test('deducts a discount in per cent from the price', async () => {
  const client = await openClient('/mr_landing')
  await client.click(`quotation ${REQUEST}`)
  await client.see('Total 900')
  await client.fill('Door roller 40 mm, Discount_perc', '10')
  await client.see('Total 810')
  await client.click('Submit')
  await client.see('MR Quotation Added successfully')
  const quotation = client.backend.rows('mr_quotation').at(-1)!
  expect(quotation.total_amt).toBe('810.00')
  // Ten per cent of 450 is saved as a discount of 45 for each piece, so the total is (450 - 45) *
  // 2 = 810. The empty object stands for the second line, whose values do not matter here, but it
  // must exist.
  expect(linesOf(client, quotation.id)).toMatchObject([{ discount_rate: 45, discount_per: 10 }, {}])
})

test('asks before it quotes a charged item without a price', async () => {
  // Only the response is changed. The stored items keep their prices.
  const backend = withChangedResponse(
    createBackend(),
    'get_mr_itemsForquotation',
    eachRow((line) => ({ ...line, selling_price: null })),
  )
  const client = await openClient('/mr_landing', { backend })
  await client.click(`quotation ${REQUEST}`)
  await client.see('Total 0')
  await client.click('Submit')
  await client.see('There is no price for Door roller 40 mm, so 0.00 will be quoted.')
  await client.click('Yes')
  await client.see('MR Quotation Added successfully')
})

test('asks before it quotes a request without approved items', async () => {
  const client = await openClient('/mr_landing')
  const mr_items = client.backend
    .rows('mr_items')
    .filter(({ mr_id }) => mr_id === REQUEST)
    .map(({ id }) => ({ mr_items_id: id, technical_approval_flag: false }))
  // The approvals are withdrawn before the form opens, so the form finds no items from the start.
  await $http.put('/multi_update_mr_items', { mr_items })
  await client.click(`quotation ${REQUEST}`)
  await client.see('There are no items here.')
  await client.click('Submit')
  await client.see('Continue without any item?')
  // The question is still open at this point, so no quotation may have been sent.
  expect(client.sent('POST', 'tapi/mr_quotation')).toHaveLength(0)
})

test.each([
  [
    'material request',
    '/mr_landing',
    `quotation ${REQUEST}`,
    'Submit',
    'material_request',
    REQUEST,
    'Rejected',
  ],
  [
    'quotation',
    '/mr_quotation',
    'Create Contract MRQ-0001',
    'Create Contract',
    'mr_quotation',
    1,
    'Quotation Cancelled',
  ],
])(
  'bases nothing on a %s that is no longer approved',
  async (name, page, opens, saves, table, id, status) => {
    const client = await openClient(page)
    await client.click(opens)
    // The form must have loaded while the record was still approved. The status changes only
    // afterwards, so it is the check on saving that has to notice it.
    await client.see(/Total \d/)
    client.backend.insert(table, { ...client.backend.row(table, { id }), status })
    await client.click(saves)
    await client.see(`This ${name} is no longer approved.`)
    // Both addresses are checked in either case, so neither a quotation nor a contract may slip
    // through.
    expect(client.sent('POST', 'tapi/mr_quotation')).toHaveLength(0)
    expect(client.sent('POST', 'tapi/mr_contract')).toHaveLength(0)
  },
)

test('creates another contract after a warning, even if the status of the quotation was never updated', async () => {
  const client = await openClient('/mr_quotation')
  await client.click('Create Contract MRQ-0001')
  await client.see(/Total \d/)
  const quotation = client.backend.row('mr_quotation', { id: 1 })
  // This puts back the status from before the approval, while the contract of the sample quotation
  // remains. The existing contract must lead to a warning that can be confirmed, not to a refusal.
  client.backend.insert('mr_quotation', { ...quotation, status: 'Quotation Created' })
  await client.click('Create Contract')
  await client.see('This quotation already has a contract.')
  await client.click('Create Contract')
  await client.see('MR Contract Added successfully')
})

test.each([
  ['another line is', true, [1]],
  ['no line is', false, [1, 2]],
])('leaves a line that is not ticked out of a contract only if %s', async (_, approval_flag, left) => {
  const quoted = [approval_flag, null].map((flag, place) => ({
    mqi_id: place + 1,
    mr_item_id: place + 1,
    version: 1,
    approval_flag: flag,
  }))
  // The two responses describe the same lines, but one calls the id `mqi_id` and the other `id`.
  // The flags are only in the first, so the lines have to be matched by these ids.
  const samples = withChangedResponse(createBackend(), 'get_mr_quotation_items', () => ({ data: quoted }))
  // This server does not leave out any lines by itself.
  const backend = withChangedResponse(samples, 'get_mr_itemsForcontract', () => ({
    data: quoted.map(({ mqi_id }) => ({ id: mqi_id })),
  }))
  // The page itself does not matter. The client has to be opened with this backend because
  // `readContractLines` is called directly and takes no backend of its own.
  await openClient('/welcome', { backend })
  expect((await readContractLines(1)).map(({ id }) => id)).toEqual(left)
})

test('saves a change as the next version, unless a colleague has saved one first', async () => {
  const client = await openWaiting('Edit')
  await client.fill('Door roller 40 mm, Discount_Rate', '50')
  // This is the colleague's save. It has the version that the open form would use next, but a
  // total of 880 that the form never tried to save.
  await $http.put(`/mr_quotation/${QUOTATION}`, { mr_quotation: { version: 2, total_amt: '880.00' } })
  await client.click('Save')
  await client.see('Someone else has worked on this quotation')
  // The conflict is found in the first step, so no line of the new version may have been sent.
  expect(client.sent('POST', 'tapi/mr_quotation_item')).toHaveLength(0)

  // With the old version and total back in place, the same form can be saved.
  await $http.put(`/mr_quotation/${QUOTATION}`, { mr_quotation: { version: 1, total_amt: '900.00' } })
  await client.click('Save')
  await client.missAfterwards('Total 800')
  // Exactly one line may be active. The line of version 1 has to be gone, and the new one costs
  // (450 - 50) * 2 = 800.
  expect(linesOf(client, QUOTATION)).toMatchObject([{ version: 2, discount_rate: 50, total_price: 800 }])
})

/**
 * Simulates a save that was interrupted before the old line was removed. Another line has been removed
 * already.
 */
function breakOff(backend: Backend) {
  // The id is left out so that the copies become rows of their own next to the line of version 1,
  // which stays active.
  const { id: _, ...line } = backend.row('mr_quotation_item', { mr_quotation_id: QUOTATION })
  const next = { ...line, version: 2, discount_rate: 50, price_peritem: 400 }
  backend.insert('mr_quotation_item', { ...next, active: false })
  backend.insert('mr_quotation_item', next)
}

test('uses the newer of two versions of a line, and removes both with the next save', async () => {
  const backend = createBackend()
  breakOff(backend)
  const client = await openClient('/mr_quotation?tab=toapproved', { as: 'manager', backend })
  await client.click('Edit MRQ-0002')
  await client.see('Total 800')
  await client.fill('Door roller 40 mm, Discount_Rate', '100')
  await client.click('Save')
  await client.missAfterwards('Total 700')
  // Two lines were active before the save, at discounts of 0 and 50. Both must be inactive now, or
  // this list would have more than one entry.
  expect(linesOf(client, QUOTATION)).toMatchObject([{ discount_rate: 100 }])
})

test('creates a contract from the new lines only, and sends it for approval once', async () => {
  const backend = createBackend()
  breakOff(backend)
  const client = await openClient('/mr_quotation?tab=toapproved', { as: 'manager', backend })
  await client.click('Approve MRQ-0002')
  await client.see('Total 800')
  await client.click('Approve Door roller 40 mm')
  await client.click('Approve')
  await client.see('MR Quotation Approved successfully')
  await client.click('Approved')
  await client.click('Create Contract MRQ-0002')
  await client.see('Total 800')
  // The approval request reaches the server, but its response does not come back. The second press
  // must therefore find out that the contract has been sent already.
  client.loseResponse('POST', 'tapi/approval_process__multiple_insert')
  await client.click('Create Contract')
  await client.see('but was not sent for approval')
  await client.click('Create Contract')
  await client.see('MR Contract Added successfully')
  const contract = backend.rows('mr_contract').at(-1)!
  // If the old line were included as well, the total would be 900 + 800 = 1700.
  expect(contract).toMatchObject({ total_amt: '800.00', status: 'Contract Approved' })
  const rows = backend.rows('approval_process').filter(({ transaction_type: type }) => type === 'MRContract')
  // Sending the contract again would leave two rows with its id.
  expect(rows.filter((row) => row.transaction_type_id === contract.id)).toHaveLength(1)
})

test('leaves a quotation unapproved if the approval cannot be saved', async () => {
  const client = await openWaiting('Approve')
  // This is a function so that each check reads the stored row again.
  const quotation = () => client.backend.row('mr_quotation', { id: QUOTATION })
  await client.click('Approve Door roller 40 mm')
  client.fail('PUT', 'tapi/multi_update_mr_quot_items')
  await client.click('Approve')
  await client.see('nothing is approved yet')
  // The status was set to approved before the ticks failed, so this shows that it was taken back.
  expect(quotation().status).toBe('Quotation Created')
  await client.click('Approve')
  await client.see('MR Quotation Approved successfully')
  expect(quotation().status).toBe('Quotation Approved')

  await client.click('Approved')
  await client.click('Create Contract MRQ-0002')
  await client.see('Total 900')
  client.loseResponse('POST', 'tapi/mr_contract')
  // The contract exists after this press, but its line does not. The next press has to add the
  // line to the same contract.
  client.fail('POST', 'tapi/mr_contract_items')
  await client.click('Create Contract')
  await client.see('Not saved: Door roller 40 mm')
  await client.click('Create Contract')
  await client.see('MR Contract Added successfully')
  // The first row is the sample contract. Exactly one more may follow, although the button was
  // pressed twice.
  expect(client.backend.rows('mr_contract').slice(1)).toMatchObject([
    { mrq_id: QUOTATION, total_amt: '900.00' },
  ])
  const { id } = client.backend.rows('mr_contract').at(-1)!
  const lines = client.backend.rows('mr_contract_items').filter((line) => line.mr_contract_id === id)
  // A retry must neither leave out a line nor save one twice.
  expect(lines).toHaveLength(linesOf(client, QUOTATION).length)
})

test('shows the approvers of a contract only the approved items', async () => {
  const backend = createBackend()
  const { mrq_id } = backend.row('mr_contract', { id: 1 })
  const { id: _, ...line } = backend.row('mr_quotation_item', { mr_quotation_id: mrq_id })
  // The item ids differ from the sample line, so the two added lines cannot be taken for versions
  // of it. The prices 77 and 55 make each of them recognisable on the page.
  const other = { ...line, mr_item_id: 999, price_peritem: 77, quantity: 1, warranty: 1, total_price: 77 }
  backend.insert('mr_quotation_item', { ...other, approval_flag: false })
  // This line keeps the `total_price` of 77 from `other`, so the last check would also fail if the
  // page showed that stored total.
  backend.insert('mr_quotation_item', { ...other, mr_item_id: 998, price_peritem: 55, approval_flag: true })
  const client = await openClient('/mr_contract_landing?tab=toapproved', { backend, as: 'manager' })
  await client.click('View MRQ-0001')
  await client.see(/Total [\d,]+/)
  expect([client.reads('55.00'), client.reads('77.00')]).toEqual([true, false])
})

test('lets approvers approve a contract although its quotation cannot be loaded', async () => {
  const backend = createBackend()
  const { mrq_id } = backend.row('mr_contract', { id: 1 })
  const client = await openClient('/mr_contract_landing?tab=toapproved', { backend, as: 'manager' })
  // Only the quotation is refused. The contract itself can still be read and approved.
  client.fail('GET', `tapi/get_mr_quotation/${mrq_id}`, 403)
  await client.click('View MRQ-0001')
  await client.see('the details of this contract cannot be shown')
  await client.click('Approve')
  await client.see('MR Contract Approved successfully')
})

test('offers no contract for a quotation that is still waiting, even in the list of approved ones', async () => {
  const status = 'Quotation Created'
  // Only the list claims that the quotations are waiting. The stored rows keep their status.
  const backend = withChangedResponse(
    createBackend(),
    'get_mr_quotation_landing_data',
    eachRow((row) => ({ ...row, status })),
  )
  const client = await openClient('/mr_quotation', { backend })
  // `offers` answers at once, so the row must be visible before the buttons are checked.
  await client.see('MRQ-0001')
  expect(client.offers('View MRQ-0001')).toBe(true)
  expect(client.offers('Create Contract MRQ-0001')).toBe(false)
})

test('shows an error if the server has no list of quotations, but still lists the indents', async () => {
  const backend = createBackend({ withProposals: false })
  const client = await openClient('/mr_quotation', { backend })
  await client.see('Quotations are only listed for their approvers here')
  await client.click('Pending')
  await client.see('This list is not available here')
  await client.goTo('/indent_landing')
  const request = backend.row('material_request', { id: REQUEST })
  // The request is followed through its lift to the branch, whose name must appear in the row of
  // the indent list.
  const { branch_id } = backend.row('lift', { id: request.lift_id })
  const { name } = backend.row('branch', { id: branch_id })
  expect((await client.beside(String(request.lift_code))).text()).toContain(name)
})

test('lets approvers find quotations and contracts in their inbox if the server has no list of them', async () => {
  const backend = createBackend({ withProposals: false })
  const client = await openClient('/approval_inbox', { backend, as: 'manager' })
  await client.click('Approve MRQ-0002')
  await client.at('/mr_quotation?tab=toapproved')
  await client.fill('Search', 'another')
  await client.click('Search for this text')
  await client.see('Nothing found for "another"')
  // The number is typed in small letters and must still be found.
  await client.fill('Search', 'mrq-0002')
  await client.click('Search for this text')
  await client.click('Approve MRQ-0002')
  await client.see('Total 900')
  await client.click('Approve Door roller 40 mm')
  await client.click('Approve')
  await client.see('MR Quotation Approved successfully')
  await client.click('Approved')
  await client.click('Create Contract MRQ-0002')
  await client.see('Total 900')
  await client.click('Create Contract')
  await client.see('MR Contract Added successfully')
  // The button is still offered after the first contract, so the warning is what prevents a second
  // one by accident.
  await client.click('Create Contract MRQ-0002')
  await client.see('Total 900')
  await client.click('Create Contract')
  await client.see('This quotation already has a contract. Press again to create another one.')
  // The last press has only brought up the warning, so the count stays at one.
  expect(client.sent('POST', 'tapi/mr_contract')).toHaveLength(1)

  await client.goTo('/mr_contract_landing?tab=toapproved')
  await client.click('View MRQ-0001')
  await client.see('the details of this contract')
  await client.click('Approve')
  await client.see('MR Contract Approved successfully')
  // The contract can be approved from here although the server has no list of quotations or
  // contracts.
  expect(backend.row('mr_contract', { id: 1 }).status).toBe('Contract Approved')
})
