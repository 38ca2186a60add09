/*
 * Drives the item list, the page of an item and the approval inbox as a user would, against a
 * sample backend. Tests that check what was saved create the backend themselves and hand it to the
 * client, so that they can read its rows afterwards. Failures and lost responses are set up just
 * before the click that they should hit, because the next matching request uses them up.
 * `addWaiting` gives one user two levels of the same item, which reveals a decision that is sent
 * twice.
 */
import { expect, test, vi } from 'vitest'
import { createBackend, type Backend } from '../../../../backend/backend'
import { inboxDecision, signIn } from '../../../../backend/testing'
import { eachRow, withChangedResponse } from '../../../../test/changed-response'
import { openClient } from '../../../../test/client'
import { isRecent, statusColour } from './item-row'

test('counts the items for each new search, but not when the user turns a page', async () => {
  const client = await openClient('/item_mstr')
  await client.see('Showing 1 to 10 of 192 entries')
  // Reads the requests sent so far at each call, so the same function serves before and after a
  // click.
  const counts = () => client.sent('POST', 'tapi/items_mstr_by_universal_count')
  const [first] = counts()
  // Filters without a choice are sent as "~~nodata~~" rather than left out.
  expect(first!.body).toMatchObject({
    active: true,
    page: 1,
    pageSize: 10,
    start_Date: '~~nodata~~',
    division_ids: '~~nodata~~',
    search_Text_value: '~~nodata~~',
    approved_status: ['Approved'],
    to_approve: 'false',
  })
  await client.click('Next page')
  await client.see('Showing 11 to 20 of 192 entries')
  // The second page is already on screen here, so a count sent for it would have been seen.
  expect(counts()).toHaveLength(1)

  await client.click('Filters')
  await client.choose('Item Category', 'Cabin')
  // Choosing an option only prepares the search. The count follows after the click on "Search".
  expect(counts()).toHaveLength(1)
  await client.click('Search')
  await expect.poll(() => counts()).toHaveLength(2)
  // The user was on page 2, but a new search has to start at page 1 again, since it may find fewer
  // items.
  expect(counts()[1]!.body).toMatchObject({ page: 1, item_category_id: [expect.any(Number)] })
  await client.click('Reset')
  await client.see('Showing 1 to 10 of 192 entries')
})

test('exports all items found by the last search, and ignores filters chosen since', async () => {
  // Creating an object URL stands for a finished workbook, so the number of calls tells how many
  // exports succeeded.
  const made = vi.spyOn(URL, 'createObjectURL').mockReturnValue('blob:items')
  const client = await openClient('/item_mstr')
  await client.see('Showing 1 to 10 of 192 entries')
  await client.click('Filters')
  await client.choose('Item Category', 'Cabin')
  // The list has loaded by now, so the failure hits the export, which uses the same address.
  client.fail('POST', 'tapi/items_mstr_by_universal_filters')
  await client.click('Export to excel')
  await client.see('Try Again Later.')
  expect(made).not.toHaveBeenCalled()
  await client.click('Export to excel')
  await expect.poll(() => made).toHaveBeenCalledTimes(1)
  const askedLast = () => client.sent('POST', 'tapi/items_mstr_by_universal_filters').at(-1)!.body
  // "Cabin" is chosen but not yet searched for, so the export must still ask without a category.
  expect(askedLast()).toMatchObject({ is_off_set: 'false', item_category_id: '~~nodata~~' })

  await client.click('Search')
  // The total of 192 disappears once the filtered list is shown. Exporting earlier could still use
  // the previous search.
  await client.missAfterwards('of 192 entries')
  await client.click('Export to excel')
  await expect.poll(() => made).toHaveBeenCalledTimes(2)
  expect(askedLast()).toMatchObject({ is_off_set: 'false', item_category_id: [expect.any(Number)] })
  // Without this, the replaced `URL.createObjectURL` would stay in place for the tests after this
  // one.
  made.mockRestore()
})

test('inactivates an item with a reason, and activates it again', async () => {
  const backend = createBackend()
  const client = await openClient('/item_mstr', { backend })
  // Looks the row up anew at each call, so that the checks see the saved state and not an earlier
  // one.
  const item = () => backend.rows('item').find(({ name }) => name === 'Cabin lamp 12 W')
  await client.click('Filters')
  await client.choose('Item Name', 'Cabin lamp 12 W')
  await client.click('Search')
  await (await client.beside('Cabin lamp 12 W')).click('Inactivate')
  await client.fill('Reason', 'Broken')
  // Fails the first attempt only. The dialog has to stay open with its reason, because the second
  // click sends it without filling it in again.
  client.fail('PUT', `tapi/item/${item()!.id}`)
  await (await client.beside('Do you want to inactivate')).click('Inactivate')
  await client.see('Not saved')
  await (await client.beside('Do you want to inactivate')).click('Inactivate')
  await client.see('Inactivated successfully!')
  await client.click('ok')
  // Checks the stored row, since the success message alone does not prove that the reason was
  // saved.
  expect(item()).toMatchObject({ active: false, reason_for_inactivation: 'Broken' })

  await client.click('Inactive')
  await client.see('Broken')
  await (await client.beside('Cabin lamp 12 W')).click('Activate')
  await (await client.beside('Do you want to activate')).click('Activate')
  await client.see('Activated successfully!')
})

test('decides on several items at once with one reason, even if the response is lost', async () => {
  const backend = createBackend()
  const client = await openClient('/item_mstr?tab_selections_name=to_approve', { backend, as: 'manager' })
  await client.see('Reopened')
  await client.click('Select all rows')
  await client.click('Hold (4)')
  await client.fill('Reason for the hold', 'No drawing')
  // The backend carries out the request, but the client never gets the answer and has to find out
  // by itself that the decision was saved.
  client.loseResponse('POST', 'tapi/approval_process_bulk_all')
  await (await client.beside('Put 4 items on hold')).click('Hold')
  await client.see('Hold Successfully')
  const [sent, ...others] = client.sent('POST', 'tapi/approval_process_bulk_all')
  // A second request would mean that the client repeated the decision blindly.
  expect(others).toEqual([])
  expect(sent!.body).toMatchObject({ approved_status: 'Hold', reason_of_hold: 'No drawing' })
  const { item_mstrs_id } = sent!.body as { item_mstrs_id: number[] }
  const decided = backend.rows('item').filter(({ id }) => item_mstrs_id.includes(id))
  // Comparing with four entries also proves that the request named all four ticked items.
  expect(decided.map(({ approved_status }) => approved_status)).toEqual(Array(4).fill('Hold'))
})

test('unticks items that were decided on elsewhere, so that the others can be approved', async () => {
  const backend = createBackend()
  const client = await openClient('/item_mstr?tab_selections_name=to_approve', { backend, as: 'manager' })
  await client.see('Reopened')
  await client.click('Select all rows')
  // A second session on the same backend decides after the list was loaded, so the first client
  // still shows and ticks the item.
  const elsewhere = await signIn('Manager', 'acme', backend)
  // Takes an approval that is open and whose turn has come, because one of a later level could not
  // be decided on yet.
  const waiting = backend
    .rows('approval_process')
    .find((row) => row.transaction_type === 'ItemMaster' && row.approved_status === 'Open' && row.open_seq)
  const decision = inboxDecision(backend, 'ItemMaster', Number(waiting!.transaction_type_id), 2, 'Approved')
  await elsewhere('POST', '/tapi/approval_process_bulk_all', decision)
  // This attempt is refused because of the one outdated item. The client then unticks it, which
  // leaves three of the four.
  await client.click('Approve (4)')
  await client.see('nothing for you to decide')
  await client.click('Approve (3)')
  await client.see('Approved Successfully')
})

/** Adds an item that waits for the manager on two levels. */
function addWaiting(backend: Backend, approved_status = 'Open') {
  const levels = { item_category_id: 1, item_type_id: 1, item_classification_id: 1 }
  const place = { spare_group_master_id: 1, spare_parts_master_id: 1, ...levels }
  const item = backend.insert('item', {
    name: 'Rope',
    active: true,
    approved_status,
    created_by: 1,
    ...place,
  })
  // Both levels belong to the same user. After level 1 is approved, level 2 waits for that user
  // too, so a repeated request could approve it by mistake.
  const own = { transaction_type: 'ItemMaster', transaction_type_id: item.id, user_id: 2 }
  // Only level 1 is open at first. Its `approved_seq` is 2, the setting of the other row, and the
  // last level has null.
  const rows = [1, 2].map((approval_setting_id) =>
    backend.insert('approval_process', {
      ...own,
      approval_setting_id,
      approved_status: 'Open',
      open_seq: approval_setting_id === 1,
      approved_seq: approval_setting_id === 1 ? 2 : null,
      active: true,
    }),
  )
  // Reads the rows from the backend again, because `rows` holds them as they were inserted.
  const states = () => rows.map(({ id }) => backend.row('approval_process', { id }).approved_status)
  return { item, rows, states }
}

test('approves only one level of an item although the response is lost', async () => {
  const backend = createBackend()
  const { states } = addWaiting(backend)
  const client = await openClient('/item_mstr?tab_selections_name=to_approve', { backend, as: 'manager' })
  await client.see('Rope')
  await client.click('Select all rows')
  client.loseResponse('POST', 'tapi/approval_process_bulk_all')
  // The four sample items and the added one.
  await client.click('Approve (5)')
  await client.see('Approved Successfully')
  // "Open" on level 2 is the point of the test: a blind repeat would have made it "Approved" as
  // well.
  expect(states()).toEqual(['Approved', 'Open'])
})

test('approves only one level on the page of an item, too', async () => {
  const backend = createBackend()
  const { item, rows, states } = addWaiting(backend)
  // The address tells the page which approval the user decides on, here the one of level 1.
  const context = `proc_approval_id=${rows[0]!.id}&proc_approval_setting_id=1`
  const page = `/item_mstr/edit/${item.id}?${context}&passingStatus=ToApproveOrRejectOrHold`
  const client = await openClient(page, { backend, as: 'manager' })
  client.loseResponse('POST', 'tapi/approval_process_bulk_all')
  await client.click('Approve')
  await client.see('but your decision is not')
  // The user clicks again after the unclear result. The page must not take this as a decision on
  // level 2.
  await client.click('Approve')
  await client.see('Your first attempt may have been saved')
  expect(states()).toEqual(['Approved', 'Open'])
})

test('lets an approver decide on an item that another approver has put on hold', async () => {
  const backend = createBackend()
  addWaiting(backend, 'Hold')
  const client = await openClient('/item_mstr?tab_selections_name=to_approve', { backend, as: 'manager' })
  const row = await client.beside('Rope')
  // The item is on hold, but this user's own approval is still "Open", so `isOnHold` is false and
  // the row offers a decision.
  expect([row.offers('Decide'), row.offers('Re-Submit')]).toEqual([true, false])
  await client.click('Select all rows')
  await client.see('Approve (5)')
})

test('lets an approver decide on an item submitted again, even if the server keeps their hold', async () => {
  const samples = createBackend()
  addWaiting(samples, 'Reopen')
  // Makes the user's own approval read "Hold" while the item itself says "Reopen". `isOnHold` must
  // let the item's status win.
  const hold = eachRow((row) => ({ ...row, proc_approved_status: 'Hold' }))
  const backend = withChangedResponse(samples, 'approval_process_all', hold)
  const client = await openClient('/item_mstr?tab_selections_name=to_approve', { backend, as: 'manager' })
  expect((await client.beside('Rope')).offers('Decide')).toBe(true)
  const inbox = await openClient('/approval_inbox', { backend, as: 'manager' })
  await inbox.click('Next page')
  await (await inbox.beside('Rope')).click('Approve')
  await inbox.see(' - Rope')
  await inbox.click('Approve')
  await inbox.see('Approved Successfully')
})

test('finds the items to approve even if the server only returns approval rows with the requested status', async () => {
  const samples = createBackend()
  const { states } = addWaiting(samples)
  // Keeps the sample backend but filters its approval rows strictly. A client that asks without a
  // status, or with the wrong one, gets an empty list here.
  const exact: Backend = {
    ...samples,
    async handle(request) {
      const answer = await samples.handle(request)
      // The base address only allows `URL` to parse a request that consists of a path.
      const status = new URL(request.url, 'http://acme.localhost').searchParams.get('approval_status')
      if (!request.url.includes('approval_process_all')) return answer
      const { data } = JSON.parse(String(answer.body)) as { data: { proc_approved_status: string }[] }
      const asked = data.filter((row) => row.proc_approved_status === status)
      return { ...answer, body: JSON.stringify({ data: asked }) }
    },
  }
  const client = await openClient('/item_mstr?tab_selections_name=to_approve', {
    backend: exact,
    as: 'manager',
  })
  await client.see('Rope')
  await client.click('Select all rows')
  await client.click('Approve (5)')
  await client.see('Approved Successfully')
  expect(states()).toEqual(['Approved', 'Open'])
})

test('still lists items in approval after the last level has ended, but no empty tabs', async () => {
  // No levels means that nobody has to approve, which makes `useApprovalTabs` drop the tabs whose
  // `read` finds nothing.
  const empty = () => ({ data: [] })
  const withoutLevels = withChangedResponse(createBackend(), 'get_approval_setting_level', empty)
  const backend = withChangedResponse(withoutLevels, 'approval_process_all', empty)
  const client = await openClient('/item_mstr', { backend })
  // All tabs are shown until the levels are known, so the test has to wait for this one to go.
  await client.missAfterwards('To Approve')
  await client.click('Pending')
  await client.see('Reopened')
})

test('lets the creator of an item on hold submit it again', async () => {
  const client = await openClient('/item_mstr?tab_selections_name=hold', { as: 'manager' })
  await client.see('On Hold')
  // The hold tab offers this only if `created_by` is the signed-in user.
  expect(client.offers('Re-Submit')).toBe(true)
})

test('marks items as new for a week, and gives decisions their colours', () => {
  // 17 December plus seven days is the 24th. Only days are compared, so the last day counts in
  // full, whatever the hour.
  expect(['2026-12-24', '2026-12-25'].map((day) => isRecent('2026-12-17 23:00:00', day))).toEqual([
    true,
    false,
  ])
  expect(['Approved', 'Hold', 'Open'].map(statusColour)).toEqual(['#4CAF50', '#FF9800', undefined])
})
