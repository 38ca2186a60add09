/*
 * Drives the material request screens as a user would, by labels and visible texts, and then
 * compares the rows in the backend and the requests the client has sent. Most tests first prepare
 * the backend, then open a client on it, so rows and changed responses are in place before a page
 * loads. Failures are announced just before the click or choice that causes the request. Tests
 * that open a second client pass the same backend on, so both work on the same data.
 * `enterRequest` fills the form for the tests that raise an ordinary request.
 */
import { expect, test, vi } from 'vitest'
import { createBackend } from '../../../backend/backend'
import { approvalRequest, decisionOn } from '../../../backend/testing'
import { withChangedResponse } from '../../../test/changed-response'
import { openClient } from '../../../test/client'
import { withoutEmptyLists } from '../../../test/other-forms'
import { Person } from '../../../test/person'
import { $tenant } from '@/frame/requests/http'
import MrFromTickets from './MrFromTickets.vue'

/** Sample requests in different stages. */
const [WAITING, HALF_APPROVED] = [1, 2]

test('creates only one request if a technician corrects one that was partly saved', async () => {
  const client = await openClient('/mr_landing', { as: 'technician' })
  const [ticket] = client.backend.rows('ticket_detail')
  // The samples already contain requests. Their number lets `slice(before)` return just what this
  // test has added.
  const before = client.backend.rows('material_request').length
  const onCloseSubmitDialog = vi.fn()
  const properties = {
    ticket_flag: true,
    lift_id: ticket!.lift_id,
    ticket_id: ticket!.id,
    onCloseSubmitDialog,
  }
  await client.show('/material', MrFromTickets, properties)

  await client.choose('Material Request Type', 'Repairs')
  await client.choose('Select Item', 'Door roller 40 mm')
  await client.fill('Quantity', '2.5')
  await client.choose('Reason for Requirement', 'Damaged by the customer')
  // The line is stored although the client sees a failure: after the reconnection, the message
  // names it as already saved. The retry therefore has to find out what arrived instead of sending
  // the line again.
  client.cutOff('POST', 'tapi/mr_items')
  await client.click('add')
  await client.see('some of its lines are missing')
  client.reconnect()
  // The type of the request may still change after the partial save, but the quantity of the saved
  // line may not. This attempt changes both, so it is refused because of the 4, while
  // "Replacement" is stored in the end.
  await client.choose('Material Request Type', 'Replacement')
  await client.fill('Quantity', '4')
  await client.click('add')
  await client.see('can no longer be changed: 2 × Door roller 40 mm')
  // The line was typed as 2.5, but 2 was saved. The refused attempt throws in `lineStore` before
  // `tried` is replaced, so a quantity of 2 still matches the line of the first attempt and
  // nothing has to be added.
  await client.fill('Quantity', '2')
  await client.click('add')
  // The dialog closes when everything is saved. Reading the rows before that could miss the last
  // ones.
  await expect.poll(() => onCloseSubmitDialog).toHaveBeenCalledOnce()

  const requests = client.backend.rows('material_request').slice(before)
  // `toMatchObject` also compares the length of an array, so a second request from the retry would
  // fail here.
  expect(requests).toMatchObject([{ mr_type: 'Replacement', ticket_id: ticket!.id, raise_flag: true }])
  const { id } = requests[0]!
  const lines = client.backend.rows('mr_items').filter((line) => line.mr_id === id && line.active)
  expect(lines).toMatchObject([{ quantity: 2, scope_bill_flag: 1, mr_no: `${id}-1` }])
  const rows = client.backend.rows('approval_process').filter((row) => row.transaction_type_id === id)
  // A retry that asked for approval once more would leave more than two rows.
  expect(rows.filter((row) => row.transaction_type === 'MR')).toHaveLength(2)
})

test('raises a request although the details of the lift cannot be loaded', async () => {
  const client = await openClient('/mr_landing')
  const lift = client.backend.row('lift', { lift_code: 'L-006' })
  const ticket = client.backend.row('ticket_detail', { lift_id: lift.id })
  // Fills in whichever form is open and returns the newest request. It does not choose a lift, so
  // the form must have one already: from the choice in the dialog, or from the properties of the
  // ticket form.
  const requested = async () => {
    await client.choose('Material Request Type', 'Repairs')
    await client.choose('Select Item', 'Door roller 40 mm')
    await client.fill('Quantity', '1')
    await client.click('add')
    await client.see('Material Request raised successfully')
    return client.backend.rows('material_request').at(-1)
  }
  // A lift can have several scopes of work. The request must carry the policy of the last one,
  // even when the response that fails below cannot supply it.
  const policy_type = client.backend
    .rows('scope_of_work')
    .findLast(({ lift_id }) => lift_id === lift.id)!.policy_id
  const expected = { lift_id: lift.id, lift_code: 'L-006', policy_type }

  client.fail('GET', `tapi/get_basic_emp_details/${lift.id}/1`, 403)
  await client.click('Raise MR')
  await client.choose('Lift Code', 'L-006')
  expect(await requested()).toMatchObject(expected)

  // The ticket form loads the details from another address, with the ticket in it, so its failure
  // is tested separately, and with a 404 instead of a 403.
  client.fail('GET', `tapi/get_basic_emp_details_from_tkts/${lift.id}/${ticket.id}`, 404)
  const properties = { ticket_flag: true, lift_id: lift.id, ticket_id: ticket.id }
  await client.show('/material', MrFromTickets, properties)
  expect(await requested()).toMatchObject({ ...expected, ticket_id: ticket.id })
})

test('sends nothing before it is known who pays', async () => {
  const client = await openClient('/mr_landing')
  await client.click('Raise MR')
  await client.choose('Lift Code', 'L-006')
  await client.choose('Material Request Type', 'Repairs')
  await client.choose('Select Item', 'Door roller 40 mm')
  await client.fill('Quantity', '1')
  const lift = client.backend.row('lift', { lift_code: 'L-006' })
  const match = `tapi/get_spare_parts_match_details/${lift.id}/1/2`
  client.fail('GET', match)
  await client.choose('Reason for Requirement', 'Damaged by the customer')
  // One failure is used up by the choice of the reason, so a second one is needed for the click,
  // which asks for the match again. The next click gets an answer and can go on.
  client.fail('GET', match)
  await client.click('add')
  await client.see('Not saved')
  expect(client.sent('POST', 'tapi/material_request')).toHaveLength(0)
  // The request is stored, but the client does not learn of it. A single POST in the end shows
  // that the client found the stored request and added its lines to that one, instead of raising
  // another.
  client.loseResponse('POST', 'tapi/material_request')
  await client.click('add')
  await client.see('Material Request raised successfully')
  expect(client.sent('POST', 'tapi/material_request')).toHaveLength(1)
  expect(client.sent('POST', 'tapi/mr_items')[0]!.body).toMatchObject({ mr_items: { scope_bill_flag: 1 } })
})

test.each([
  ['nothing', 200],
  ['a 404', 404],
])('requests an item without a matching spare part if the match returns %s', async (_, status) => {
  const backend = createBackend({ withProposals: false })
  const client = await openClient('/mr_landing', { backend })
  await enterRequest(client)
  const match = `tapi/get_spare_parts_match_details/${backend.row('lift', { lift_code: 'L-006' }).id}/1/2`
  // The case with status 200 needs no preparation, because this backend itself finds no match for
  // the item.
  if (status === 404) client.fail('GET', match, status)
  await client.choose('Reason for Requirement', 'Damaged by the customer')
  await client.click('add')
  await client.see('Material Request raised successfully')
  // Having no match is an answer, even as a 404, so the click on "add" does not ask again. In the
  // test above, a failed match is asked for again.
  expect(client.sent('GET', match)).toHaveLength(1)
  const line = backend.rows('mr_items').at(-1)!
  // The customer pays for what they have damaged.
  expect(line).toMatchObject({ scope_bill_flag: 1, mr_no: `${line.mr_id}-1` })
})

test('offers the approved one of two items with the same name, for requests and for prices', async () => {
  const backend = createBackend()
  const add = (name: string, approved_status: string) => backend.insert('item', { name, approved_status }).id
  // The rejected item comes first, so code that takes the first item with a matching name would
  // pick the wrong one.
  add('Rope 8 mm', 'Reject')
  const approved = add('Rope 8 mm', 'Approved')
  // An item that is still open has no approved namesake here, and must be offered all the same.
  const waiting = add('Chain 4 mm', 'Open')
  const client = await openClient('/mr_landing', { backend })
  for (const [item, id] of [
    ['Rope 8 mm', approved],
    ['Chain 4 mm', waiting],
  ] as const) {
    await enterRequest(client, item)
    await client.click('add')
    // Waits for the line to be stored, so that the next round does not start while the form is
    // still saving.
    await expect.poll(() => backend.rows('mr_items').at(-1)!.item_mstr_id).toBe(id)
  }
  await client.goTo('/price_mstr/add')
  await client.choose('Item name', 'Rope 8 mm')
  await client.choose('Branch', 'Delhi')
  await client.fill('Selling Price', '300')
  await client.click('Save')
  await client.at('/price_mstr')
  expect(backend.rows('price_mstr').at(-1)!.item_mstr_id).toBe(approved)
})

test('names the item of a saved line although it has been inactivated', async () => {
  const backend = createBackend()
  const line = backend.row('mr_items', { mr_id: WAITING })
  // An inactive item is missing from the lists of items to choose from, so the page has to load
  // its name by its id.
  const { id } = backend.insert('item', { name: 'Rope 8 mm', approved_status: 'Approved', active: false })
  backend.insert('mr_items', { ...line, item_mstr_id: id })
  const client = await openClient(`/mr_approval/${WAITING}`, { backend, as: 'manager' })
  await client.click('Approval of Rope 8 mm')
  expect(client.sent('GET', `tapi/item/${id}`)).toHaveLength(1)
})

test('keeps a corrected spare group when another item is added', async () => {
  const client = await openClient('/mr_landing')
  await enterRequest(client)
  await client.choose('Reason for Requirement', 'Damaged by the customer')
  // The group comes from the match, which arrives later. Correcting it before that would let the
  // late answer overwrite "Cabin", and the test would fail for the wrong reason.
  await expect.poll(() => client.valueOf('Spare Group')).toBe('Doors')
  await client.choose('Spare Group', 'Cabin')
  await client.click('Add Type of Item')
  // Both lines have fields with the same labels. A `Person` for each row looks for a label within
  // that row only.
  const [first, second] = [...document.querySelectorAll('[data-buttons="line"]')].map(
    (row) => new Person(row),
  )
  await second!.choose('Select Item', 'Door roller 40 mm')
  await second!.fill('Quantity', '1')
  await second!.choose('Reason for Requirement', 'Damaged by the customer')
  // Waits until the match of the second line has arrived. An update that wrongly reached the first
  // line would have happened by then, so the check of "Cabin" means something.
  await expect.poll(() => second!.valueOf('Spare Group')).toBe('Doors')
  expect(await first!.valueOf('Spare Group')).toBe('Cabin')
})

test('clears the group and type of the previous item if the new one has no reason yet', async () => {
  const backend = createBackend()
  // Leaves out the id, so that the copy becomes an item of its own which differs from the roller
  // in nothing but its name.
  const { id: _, ...roller } = backend.row('item', { name: 'Door roller 40 mm' })
  backend.insert('item', { ...roller, name: 'Rope 8 mm' })
  const client = await openClient('/mr_landing', { backend })
  await enterRequest(client)
  await client.choose('Reason for Requirement', 'Damaged by the customer')
  await expect.poll(() => client.valueOf('Type of Item')).not.toBe('')
  // Without a reason no match is loaded for the new item, so no answer will replace the old
  // values. The change of the item has to clear them itself.
  await client.click('Clear Reason for Requirement')
  await client.choose('Select Item', 'Rope 8 mm')
  await expect.poll(() => client.valueOf('Type of Item')).toBe('')
})

test('clears the group and type of the previous item if the new one has no match', async () => {
  const samples = createBackend()
  let match: object | null = { group_id: 1, package_flag: true, warranty: 1 }
  // The function reads `match` at each response, not once at the start. Setting the variable to
  // null further down therefore changes the next answer of the same backend.
  const backend = withChangedResponse(samples, 'get_spare_parts_match_details', () => ({ data: match }))
  const client = await openClient('/mr_landing', { backend })
  await enterRequest(client)
  await client.choose('Reason for Requirement', 'Damaged by the customer')
  await expect.poll(() => client.valueOf('Type of Item')).toBe('Package')
  await client.see('Customer pays')
  match = null
  await client.choose('Reason for Requirement', 'Worn out')
  await expect.poll(() => client.valueOf('Type of Item')).toBe('')
  expect(await client.valueOf('Spare Group')).toBe('')
  expect(client.reads('Customer pays')).toBe(false)
})

test.each([
  ['waiting requests are listed', true, 'The request was not raised'],
  ['only approved ones are', false, 'This may not have been saved'],
])('does not add lines to an older request for the same lift if %s', async (_, withProposals, message) => {
  // If the server lists waiting requests, the client can see that its own is not among them and
  // says so. Otherwise it can only say that the request may not have been saved.
  const backend = createBackend({ withProposals })
  const client = await openClient('/mr_landing', { backend })
  const lift_id = backend.row('lift', { lift_code: 'L-006' }).id
  // This request resembles the one entered below in lift and type. Only its line differs, with a
  // quantity of 1 instead of 3, so a careless search after the failure would take it for the new
  // one.
  const material_request = { lift_id, lift_code: 'L-006', mr_type: 'Repairs', status: 'Just Created' }
  const { data } = await $tenant.post('material_request', { material_request })
  const older = data.data.id as number
  await $tenant.post('mr_items', { mr_items: { active: true, mr_id: older, item_mstr_id: 1, quantity: 1 } })

  await enterRequest(client)
  client.fail('POST', 'tapi/material_request')
  await client.click('add')
  await client.see(message)
  await client.click('add')
  await client.see('Material Request raised successfully')
  const lines = backend.rows('mr_items').slice(-2)
  // The older request keeps its single line, and the new one has the next id, because the failed
  // attempt stored nothing. Had the client continued the older request, both lines would have the
  // same `mr_id`.
  expect(lines.map(({ mr_id, quantity }) => [mr_id, quantity])).toEqual([
    [older, 1],
    [older + 1, 3],
  ])
})

/** Enters a request for lift L-006, ready to be sent. */
async function enterRequest(client: Awaited<ReturnType<typeof openClient>>, item = 'Door roller 40 mm') {
  // Leaves the reason for the requirement empty. Tests that need the match of a spare part choose
  // one afterwards, which also lets them prepare the response to it first.
  await client.click('Raise MR')
  await client.choose('Lift Code', 'L-006')
  await client.choose('Material Request Type', 'Repairs')
  await client.choose('Select Item', item)
  await client.fill('Quantity', '3')
}

test('sends a request again only after a warning, if the server does not list waiting requests', async () => {
  const backend = createBackend({ withProposals: false })
  const client = await openClient('/mr_landing', { backend })
  await client.click('Pending')
  await client.see('Technical Approved')
  await client.click('Approved')
  await enterRequest(client)
  // The request is stored, but this backend has no list in which the client could find it. Sending
  // it again may create a duplicate, so the client warns and leaves the second click to the user.
  client.loseResponse('POST', 'tapi/material_request')
  await client.click('add')
  await client.see('no list shows whether it was')
  expect(client.sent('POST', 'tapi/material_request')).toHaveLength(1)
  await client.click('add')
  await client.see('Material Request raised successfully')
})

test('lists pending requests by their approvals if the server has no such list', async () => {
  const backend = createBackend({ withProposals: false })
  const client = await openClient('/mr_landing', { backend })
  await client.click('Pending')
  await client.see('Showing 1 to 2 of 2 entries')
  // The substitute list is put together from the approvals, and does not have the column "Raised
  // By".
  expect([client.reads('Just Created'), client.reads('Raised By')]).toEqual([true, false])
  await client.click('Filter Lift Code')
  await client.choose('Lift Code', 'JP-102')
  await (await client.beside('Lift Code Search')).click('Search')
  await client.see('Showing 1 to 1 of 1 entries')
  expect(client.reads('Technical Approved')).toBe(true)
  await client.click('Reset')
  await client.see('Showing 1 to 2 of 2 entries')

  const waiting = [WAITING, HALF_APPROVED].map((id) => backend.row('material_request', { id }))
  // Stores the requests with the given status. Opening and cancelling the dialog then makes the
  // page load its list again.
  const reopen = async (rows: typeof waiting) => {
    for (const row of rows) backend.insert('material_request', row)
    await client.click('Raise MR')
    await client.click('Cancel')
  }
  await reopen(waiting.map((row) => ({ ...row, status: 'Rejected' })))
  // There may be requests without approvers, which neither stage lists.
  await client.see('This list is not available here')
  expect(client.offers('Export to excel')).toBe(false)
  await reopen(waiting)
  await client.see('Showing 1 to 2 of 2 entries')
})

test('does not change the request for another lift if the response contains all lifts', async () => {
  const backend = createBackend()
  // Keeps the original function, because the next statement replaces the one in `backend`. Calling
  // `backend.handle` inside the replacement would call itself without end.
  const { handle } = backend
  // Makes the filter for the lift ineffective: `lift_code_id=6&x=1` becomes
  // `lift_code_id=~~nodata~~&x=1`. The expression stops at the next `&`, so the other parameters
  // stay as they are.
  backend.handle = (request) =>
    handle({ ...request, url: request.url.replace(/lift_code_id[^&]*/, 'lift_code_id=~~nodata~~') })
  const client = await openClient('/mr_landing', { backend })
  const material_request = { lift_id: 1, lift_code: 'L-001', mr_type: 'Replacement', status: 'Just Created' }
  const { data } = await $tenant.post('material_request', { material_request })
  await enterRequest(client)
  client.fail('POST', 'tapi/material_request')
  await client.click('add')
  await client.see('The request was not raised')
  await client.click('add')
  await client.see('Material Request raised successfully')
  // The search after the failure gets this request too, although it is for L-001. It must keep its
  // lift, type and status when the entered request is sent again.
  expect(backend.row('material_request', { id: data.data.id })).toMatchObject(material_request)
})

test('does not count a request as approved because an approver created it', async () => {
  const client = await openClient('/mr_landing', { as: 'manager' })
  const request = { lift_id: 1, mr_type: 'Repairs', status: 'Just Created', active: true }
  const { data } = await $tenant.post('material_request', { material_request: request })
  const { id } = data.data
  const rows = approvalRequest(client.backend, 'MR', id, 'Technician')
  await $tenant.post('approval_process__multiple_insert', rows)
  await client.goTo(`/mr_approval/${id}`)
  await client.click('Approve')
  // Approving without a ticked item is allowed, but only after this question.
  await client.see('No item is ticked')
  await client.click('Yes')
  await client.see('MR Approved successfully')
  const stored = client.backend.rows('material_request').find((row) => row.id === id)
  // The manager created the request and has approved it once. That completes the technical stage
  // only. If creating it counted as well, the status could already be "Approved".
  expect(stored!.status).toBe('Technical Approved')
})

test('does not overwrite the decision on a request from a page that was left open', async () => {
  const client = await openClient(`/mr_approval/${WAITING}`, { as: 'manager' })
  await client.see('Door roller 40 mm')
  // Changes the request behind the open page, which still shows it as waiting. The page has to
  // load the status again before it saves a decision.
  await $tenant.put(`material_request/${WAITING}`, { material_request: { status: 'Rejected' } })
  await client.click('Approve')
  await client.click('Yes')
  await client.see('Someone else has decided on this request')
  // The check comes before the first write, so the lines are untouched as well.
  expect(client.sent('PUT', 'tapi/multi_update_mr_items')).toHaveLength(0)

  // The technical stage of this request is already done, and the manager has no part in the
  // commercial one.
  await client.goTo(`/mr_approval/${HALF_APPROVED}`)
  await client.see('There is nothing for you to decide here')
  expect(client.offers('Approve')).toBe(false)
})

test('lists the requests of a team that is too large for one address', async () => {
  // Adds 400 people with the ids 5000 to 5399, who all report to the same person and so enlarge
  // the team. Their ids in one query would make it very long.
  const people = Array.from({ length: 400 }, (_, place) => ({ id: 5000 + place, reporting_to_id: 1 }))
  // Lists without rows are answered with a 404. A part of the team without any requests must not
  // make the whole list fail.
  const samples = withoutEmptyLists(createBackend(), 404)
  const backend = withChangedResponse(samples, '/users?', ({ data }) => ({
    data: [...(data as object[]), ...people],
  }))
  const client = await openClient('/mr_landing', { backend })
  await client.click('Pending')
  await client.see('Just Created')
  await client.click('To be Approved')
  await client.see('Technical Approved')
  for (const list of ['pending', 'tobe_approved', 'tobe_approved_comm'])
    for (const { query } of client.sent('GET', `tapi/get_mr_landing_data_${list}`))
      expect(String(query).length).toBeLessThan(8000)
})

test('loads both lists of waiting requests together, with the same parameters', async () => {
  const client = await openClient('/mr_landing')
  await client.click('To be Approved')
  await client.see('Technical Approved')
  const asked = () =>
    ['', '_comm'].map((end) => client.sent('GET', `tapi/get_mr_landing_data_tobe_approved${end}`))
  // Each list needs the filters of the other one, and waits for it. One request each shows that
  // they meet, and that neither loads the other a second time.
  expect(asked().map(({ length }) => length)).toEqual([1, 1])
  await client.fill('Search', 'JP-102')
  await client.click('Search for this text')
  await expect.poll(() => asked().map(({ length }) => length)).toEqual([2, 2])
  const [technical, commercial] = asked().map((sent) => String(sent[1]!.query))
  // Compares the text, so the order of the parameters counts too. In `stageAsker`, `own`
  // overwrites names that `members` has already set, which leaves them in their places.
  expect(technical).toBe(commercial)
  expect(technical).toContain('search_Text_value=JP-102')
})

test('shows commercial approvers which items were refused, and lets them tick the rest', async () => {
  const backend = createBackend()
  const line = backend.row('mr_items', { mr_id: HALF_APPROVED })
  // Adds a line that the technical stage has refused, next to one that it has not.
  const refused = backend.insert('mr_items', { ...line, technical_approval_flag: false })
  const client = await openClient(`/mr_approval/${HALF_APPROVED}`, { backend })
  await client.see('Refused')
  await client.see('Selling Price/item')
  for (const box of document.querySelectorAll<HTMLInputElement>('[aria-label^="Approval of"]')) box.click()
  await client.click('Approve')
  await client.see('MR Approved successfully')
  const { body } = client.sent('PUT', 'tapi/multi_update_mr_items')[0]!
  const { mr_items } = body as { mr_items: { mr_items_id: number; commercial_approval_flag: boolean }[] }
  // Every line is sent, the refused one too, but with false. A click on all boxes must not turn a
  // technical refusal into a commercial approval.
  expect(mr_items.map((item) => item.commercial_approval_flag)).toEqual(
    mr_items.map((item) => item.mr_items_id !== refused.id),
  )
})

test('asks before rejecting a request, and names its current status', async () => {
  const client = await openClient(`/mr_approval/${WAITING}`, { as: 'manager' })
  const status = () => client.backend.row('material_request', { id: WAITING }).status
  await client.click('Approval of Door roller 40 mm')
  // Someone approves the technical stage while the page is open. The page still shows the old
  // status, so its question before the rejection has to name the new one.
  const decision = decisionOn(client.backend, 'MR', WAITING, 'Approved')
  await $tenant.put('approval_process_multiple_update_mr', decision)
  await $tenant.get('update_mr_id_status', { params: { id: WAITING } })
  await client.click('Reject')
  await client.see('Its status is now "Technical Approved"')
  // The click on "Reject" only asks. Nothing is written before "Yes".
  expect(status()).toBe('Technical Approved')
  await client.click('Yes')
  await client.see('This request is "Rejected"')
  expect(status()).toBe('Rejected')
})

test('lets only approvers reject a request', async () => {
  // Opening the client also signs in the user in whose name `$tenant` sends the request below. The
  // refusal comes from the server, not from a hidden button.
  await openClient('/mr_landing', { as: 'user' })
  const rejection = { material_request: { status: 'Rejected' } }
  await expect($tenant.put('material_request/1', rejection)).rejects.toThrow('403')
})

test.each([
  ['there are no levels', ['Technical', 'Commercial'], false],
  ['there are only technical levels', ['Commercial'], false],
  ['the server sends a 404 because there are no levels', ['Technical', 'Commercial'], true],
  ['the server sends a 404 because there are only technical levels', ['Commercial'], true],
])('lets a request pass its stages if %s', async (_, without, isMissing) => {
  const backend = createBackend()
  const client = await openClient('/mr_landing', { backend })
  // Deactivates the approval levels named in the case, before the request is raised. The request
  // then gets no approvers for those stages.
  for (const mr_approval_type of without) {
    const { id } = backend.row('approval_list', { transaction_type: 'MR', mr_approval_type })
    await $tenant.put(`approval_list/${id}`, { approval_list: { active: false } })
  }
  await enterRequest(client)
  await client.choose('Reason for Requirement', 'Damaged by the customer')
  await client.click('add')
  await client.see('Material Request raised successfully')
  expect(client.reads('It is under "To be Approved"')).toBe(without.length === 1)
  const request = () => backend.rows('material_request').at(-1)!
  // If only the commercial level is missing, the technical stage still has its approver, who must
  // decide first. Without any levels, this step is left out.
  if (without.length === 1) {
    const manager = await openClient(`/mr_approval/${request().id}`, { backend, as: 'manager' })
    await manager.click('Approval of Door roller 40 mm')
    await manager.click('Approve')
    await manager.see('MR Approved successfully')
  }
  // The wrapper changes only how empty lists are answered. It uses the same data, so `request()`
  // still reads the current status from `backend`.
  const answering = isMissing ? withoutEmptyLists(backend, 404) : backend
  // Each missing stage takes one round, with the page opened anew. Without both levels, the first
  // round leads to "Technical Approved" and the second to "Approved". With only the commercial
  // level missing, there is a single round after the manager's approval.
  for (const stage of without) {
    const open = await openClient(`/mr_view/${request().id}`, { backend: answering })
    await open.click('Approve it yourself')
    await open.click('Approval of Door roller 40 mm')
    await open.click('Approve')
    await open.see('MR Approved successfully')
    if (stage === 'Technical') expect(request().status).toBe('Technical Approved')
  }
  expect(request().status).toBe('Approved')
})

test('offers to send a request for approval if its page was closed too early', async () => {
  const first = await openClient('/mr_landing')
  const { backend } = first
  await first.click('Raise MR')
  await first.choose('Lift Code', 'L-006')
  await first.choose('Material Request Type', 'Repairs')
  await first.choose('Select Item', 'Door roller 40 mm')
  await first.fill('Quantity', '1')
  await first.choose('Reason for Requirement', 'Damaged by the customer')
  first.cutOff('POST', 'tapi/mr_items')
  await first.click('add')
  await first.see('some of its lines are missing')

  // A new client knows nothing of the failed attempt. It has to see from the stored data alone
  // that the request has not been sent for approval.
  const later = await openClient('/mr_landing', { backend })
  await later.click('Pending')
  await (await later.beside('L-006')).click('View')
  await later.click('Send for approval')
  await later.see('The material request has been sent for approval.')
  const { id } = backend.rows('material_request').at(-1)!
  const rows = backend.rows('approval_process').filter((row) => row.transaction_type_id === id)
  // The approval rows come from the button alone, since the first page stopped before it asked for
  // approval.
  expect(rows.filter((row) => row.transaction_type === 'MR')).toHaveLength(2)
})
