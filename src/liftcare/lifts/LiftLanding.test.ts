/*
 * Drives the lift list page through its visible texts, against a test backend, and checks what is
 * on the screen, which requests were sent and which rows are stored. The tests rely on rows that
 * the backend already holds, such as L-001 and L-901. A failure has to be queued before the step
 * that sends the request, so the tests that need one start on another page and then go to /lift.
 * Where the stored rows do not give the wanted case, `withChangedResponse` alters the answer of
 * the server.
 */
import { expect, test } from 'vitest'
import { createBackend } from '../../../backend/backend'
import { eachRow, withChangedResponse } from '../../../test/changed-response'
import { openClient } from '../../../test/client'
import { $api } from '@/frame/requests/http'

const LIST = 'tapi/get_lift_approved_Dataset'

test("loads the user's branches before the list, and does without them after two failures", async () => {
  const client = await openClient('/profile')
  // Each call fails one request. The first failure leads to "Try again", and the second lets the
  // page go on without branches.
  client.fail('GET', 'tapi/get_logged_user_branch_dtls/1')
  client.fail('GET', 'tapi/get_logged_user_branch_dtls/1')
  await client.goTo('/lift')
  await client.click('Try again')
  await client.see('L-001')
  // A list request sent before the branches were settled would show up in `others`, so the check
  // for an empty array also guards the order.
  const [first, ...others] = client.sent('GET', LIST)
  expect(others).toEqual([])
  expect(Object.fromEntries(first!.query)).toMatchObject({
    active: 'true',
    status: 'Approved',
    user_id: '1',
    logged_user_id: '1',
    count_flag: 'true',
    page: '1',
    pageSize: '10',
    is_off_set: 'true',
    search_Text_value: '~~nodata~~',
    lift_code_id: '~~nodata~~',
    policy_type_id: '~~nodata~~',
    created_by_id: '~~nodata~~',
  })
})

test('loads the lists without branches and routes if the user has too many for an address', async () => {
  // Joined by commas, the numbers 1 to 285 take 747 digits and 284 commas, so 1031 characters for
  // the routes alone.
  const secondary_route = Array.from({ length: 285 }, (_, place) => place + 1)
  const backend = withChangedResponse(
    createBackend(),
    'get_logged_user_branch_dtls',
    eachRow((scope) => ({ ...scope, secondary_route, secondary_branch: [1] })),
  )
  const client = await openClient('/lift', { backend })
  await client.see('L-001')
  // 285 is the last route, so its absence shows that the routes were left out. No other value in
  // the query may contain these digits.
  expect(String(client.sent('GET', LIST)[0]!.query)).not.toContain('285')
  await client.goTo('/lift_customer')
  await expect.poll(() => client.sent('POST', 'tapi/customers_dtl_filter')).toHaveLength(1)
  // A body has no such limit on its length, so here the routes must arrive complete.
  expect(client.sent('POST', 'tapi/customers_dtl_filter')[0]!.body).toMatchObject({ secondary_route })
  await client.click('Pending')
  await expect.poll(() => client.sent('GET', 'tapi/customer_dtl')).not.toEqual([])
  // This list is a GET too, but it must keep its branch filter: leaving the filter out is not a
  // rule for all lists.
  expect(String(client.sent('GET', 'tapi/customer_dtl')[0]!.query)).toContain('secondary_branch')
})

test('shows on which day the contract of a lift ends, without a time', async () => {
  const amc_end_date = '2031-03-31 00:00:00'
  // All rows get the same end, so it does not matter which lifts the first page shows.
  const ending = eachRow((lift) => ({ ...lift, amc_end_date }))
  const backend = withChangedResponse(createBackend(), 'get_lift_approved_Dataset', ending)
  const client = await openClient('/lift', { backend })
  await client.see('31-03-2031')
  // `\W+` matches any separators, so a time after a space, a comma or a line break would be found
  // too.
  expect(client.text()).not.toMatch(/31-03-2031\W+00:00/)
})

test('inactivates a pending lift', async () => {
  const client = await openClient('/lift', { backend: createBackend({ withProposals: false }) })
  await client.click('Pending')
  await client.click('Inactive L-901')
  await client.click('Inactivate')
  await client.see('Inactivated successfully')
  // The row must still exist after the action, with only its flag changed, because the lookup goes
  // by lift code.
  expect(client.backend.row('lift', { lift_code: 'L-901' }).active).toBe(false)
})

test('shows that there are no lifts if the server answers 404', async () => {
  const client = await openClient('/welcome')
  client.fail('GET', LIST, 404)
  await client.goTo('/lift')
  await client.see('No lifts here')
})

test('says that a calculated status cannot be searched', async () => {
  const client = await openClient('/lift')
  await client.see('L-001')
  await client.fill('Search', 'nowhere')
  await client.click('Search for this text')
  await client.see('Nothing found for "nowhere"')
  // An ordinary text without a match must not bring up the hint, or it would appear after every
  // empty search.
  expect(client.reads('cannot be searched')).toBe(false)
  // Typed in lower case on purpose: the calculated status is "DFR", and the comparison has to
  // ignore case.
  await client.fill('Search', 'dfr')
  await client.click('Search for this text')
  await client.see('This status cannot be searched.')
})

test('accepts only lifts that fit the action, and keeps the selection on other pages', async () => {
  const client = await openClient('/lift')
  await client.see('L-008')
  // Without an action there is no rule by which a lift could fit, so no row can be selected yet.
  expect(client.offers('Select L-001')).toBe(false)
  await client.choose('Action for several lifts', 'Create Quotation')
  await client.click('Select L-001')
  // L-006 is what makes "Proceed" fail below, since L-001 alone gets through at the end of the
  // test.
  await client.click('Select L-006')
  await client.click('Next page')
  await client.see('L-010')
  await client.see('2 chosen')
  await client.click('Proceed')
  await client.see('Some Lifts have already Quotation or Contract')
  await client.click('ok')
  // Clicked on the second page, this must also drop the lifts chosen on the first one. Otherwise
  // the next "Proceed" would not ask for lifts.
  await client.click('Choose none')
  await client.choose('Action for several lifts', 'Renew Contract')
  await client.click('Proceed')
  await client.see('Please select lifts')
  await client.click('ok')
  await client.click('Previous page')
  await client.choose('Action for several lifts', 'Create Quotation')
  await client.click('Select L-001')
  await client.click('Proceed')
  const { id, customer_id } = client.backend.row('lift', { lift_code: 'L-001' })
  await client.at(`/Quotation/Create?customer_Id=${String(customer_id)}&lift_id=${String(id)}`)
})

// The first column only completes the title. In both cases the draft must be offered, whether
// "Proceed" is refused because of the status or leads on to the contract details.
test.each([
  ['has reserved the selected lifts', 'Quotation Created', 'Some Lifts have already Quotation or Contract'],
  ['does not reserve them', 'Approved', 'Edit AMC Details'],
])("offers the user's unfinished contract if it %s", async (_, status, shown) => {
  const client = await openClient('/lift')
  const { backend } = client
  const lift = backend.row('lift', { lift_code: 'L-001' })
  const contract_details = {
    customer_id: lift.customer_id,
    lift_ids: [lift.id],
    status: 'Contract Incomplete',
  }
  const { id } = (await $api.post('contract_details', { contract_details })).data.data
  backend.insert('lift', { ...lift, contract_id: id, status })
  // A second client on the same backend loads the page anew, so that it sees the changed lift and
  // the draft.
  const later = await openClient('/lift', { backend })
  await later.choose('Action for several lifts', 'Create Contract')
  await later.click('Select L-001')
  await later.click('Proceed')
  await later.see(shown)
  await later.click('Open your draft')
  await later.at(`/Contract/Edit/${id}`)
})

test('loads a tab when it is first shown, and two tabs share their choice of columns', async () => {
  const client = await openClient('/lift')
  await client.see('L-001')
  expect(client.sent('GET', 'tapi/get_lift_pending_dataset')).toEqual([])
  await client.click('Pending')
  await client.see('L-901')
  await client.click('Columns')
  // "Contract No" is also a column heading of the table, so the clicks are limited to the menu.
  const menu = await client.beside('Select All')
  await menu.click('Contract No')
  await menu.click('Show')
  await client.missAfterwards('Contract No')
  await client.click('Approved')
  await client.see('Contract No')
  await client.click('Reject')
  await client.see('L-903')
  // Pending and Reject share the choice, while Approved still showed the column. L-903 has to be
  // visible first, because an unloaded table would lack the heading as well.
  expect(client.reads('Contract No')).toBe(false)
  await client.click('Pending')
  // Still one request after coming back: a tab that was shown before is not loaded again.
  expect(client.sent('GET', 'tapi/get_lift_pending_dataset')).toHaveLength(1)
})
