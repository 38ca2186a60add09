/*
 * Checks when a saved item is sent to its approvers, who may send it, and what happens if others
 * act on it in the meantime. Each test creates a backend, drives a page as one user and lets a
 * second user act through rows or signed-in requests on the same backend. The results are read
 * from the requests the page has sent and from the stored rows, so the order of the steps decides
 * which state the page knows.
 */
import { expect, it } from 'vitest'
import { createBackend, type Backend } from '../../../../backend/backend'
import { inboxDecision, signIn } from '../../../../backend/testing'
import { eachRow, withChangedResponse } from '../../../../test/changed-response'
import { openClient } from '../../../../test/client'
import { readUnsent } from '../stored-items'
import { emptyItem } from './item'

/** Returns the approval row of the manager, who decides first. */
const rowOf = (backend: Backend, item: unknown) =>
  backend.row('approval_process', { transaction_type: 'ItemMaster', transaction_type_id: item, user_id: 2 })

/**
 * Decides through a session of its own, so a page that a client has open is not touched. The
 * closing check proves that the item itself has the new status before the test goes on.
 */
async function decide(backend: Backend, item: unknown, approved_status: string) {
  const manager = await signIn('Manager', 'acme', backend)
  const decision = inboxDecision(backend, 'ItemMaster', Number(item), 2, approved_status)
  await manager('POST', '/tapi/approval_process_bulk_all', decision)
  expect(backend.row('item', { id: item }).approved_status).toBe(approved_status)
}

/**
 * Leaves the name to the caller, because the pages differ: "add" takes an item name,
 * "add_material" a brand. The section comes after the division, whose choice decides which
 * sections are offered.
 */
async function fillItem(client: Awaited<ReturnType<typeof openClient>>) {
  await client.choose('Division', 'Doors')
  await client.choose('Section', 'Door sensors')
  await client.choose('Item Category', 'Electrical')
  await client.choose('Item Type', 'Single')
  await client.choose('Item Classification', 'Critical')
}

it.each(['before', 'while'])(
  'saves no changes to an item that was rejected %s its approver had it open',
  async (when) => {
    const backend = createBackend()
    const { id } = backend.row('item', { approved_status: 'Open', created_by: 1 })
    const { id: row, approval_setting_id } = rowOf(backend, id)
    const context = `proc_approval_id=${row}&proc_approval_setting_id=${approval_setting_id}`
    // Deciding here lets the page load an item that is already rejected. In the other case the
    // decision falls after the colour was typed, so the page still holds the old status and must
    // ask again when "Approve" is clicked.
    if (when === 'before') await decide(backend, id, 'Reject')
    const client = await openClient(
      `/item_mstr/edit/${id}?${context}&passingStatus=ToApproveOrRejectOrHold`,
      { as: 'manager', backend },
    )
    await client.fill('Colours', 'Blue')
    if (when === 'while') await decide(backend, id, 'Reject')
    await client.click('Approve')
    await client.see('This item is no longer waiting for you.')
    // The message alone is not enough: the new colour must not be sent either, or a rejected item
    // would change.
    expect(client.sent('PUT', `tapi/item/${id}`)).toEqual([])
  },
)

it('does not ask the approvers again if one of them has decided after a lost response', async () => {
  const backend = createBackend()
  const client = await openClient('/item_mstr/add', { backend })
  await fillItem(client)
  await client.fill('Item Name', 'Otto')
  // The request arrives and only its answer is lost. The approval rows therefore exist, although
  // the page reports a failure.
  client.loseResponse('POST', 'tapi/approval_process__multiple_insert')
  await client.click('Save')
  await client.see('was not sent for approval')
  // Works only because those rows exist. It also moves the item from "Open" to "Hold", so the next
  // save cannot recognise a sent item by the status "Open".
  await decide(backend, backend.row('item', { name: 'Otto' }).id, 'Hold')
  await client.click('Save')
  await client.see('Item saved')
  expect(client.sent('POST', 'tapi/approval_process__multiple_insert')).toHaveLength(1)
})

it.each(['add', 'add_material'])(
  'asks someone who became an approver while /item_mstr/%s was open',
  async (page) => {
    const backend = createBackend()
    const client = await openClient(`/item_mstr/${page}`, { backend })
    await fillItem(client)
    await client.fill(page === 'add' ? 'Item Name' : 'Brand', 'Otto')
    // The approver is added after the page was opened and filled in. A list of approvers loaded
    // with the page would lack user 3, so the save has to read it again.
    backend.insert('approval_list', {
      setting_type: 'NonMonetaryLevel',
      transaction_type: 'ItemMaster',
      level: 'Level 0',
      condition_apply: 'AND',
      users_id: [3],
      active: true,
    })
    await client.click('Save')
    await expect
      .poll(() => client.sent('POST', 'tapi/approval_process__multiple_insert')[0]?.body)
      .toMatchObject({ approval_process: expect.arrayContaining([expect.objectContaining({ user_id: 3 })]) })
  },
)

it.each(['add', 'add_material'])(
  'does not ask approvers who have left about an item from /item_mstr/%s',
  async (page) => {
    const backend = createBackend()
    const { id: left } = backend.insert('users', { name: 'Ravi', active: false })
    const level = { setting_type: 'NonMonetaryLevel', transaction_type: 'ItemMaster', level: 'Level 0' }
    // One level names both an active user and one who has left, so the request must still go out,
    // but for user 3 alone.
    backend.insert('approval_list', { ...level, condition_apply: 'AND', users_id: [3, left], active: true })
    const client = await openClient(`/item_mstr/${page}`, { backend })
    await fillItem(client)
    await client.fill(page === 'add' ? 'Item Name' : 'Brand', 'Otto')
    await client.click('Save')
    const sent = () => client.sent('POST', 'tapi/approval_process__multiple_insert')[0]?.body
    // Until the request is sent there is no body to search, so the test waits for it before it
    // looks for the missing id.
    await expect.poll(sent).toBeDefined()
    expect(JSON.stringify(sent())).not.toContain(`"user_id":${left}`)
  },
)

it.each([
  ['its creator', 'sends', 1, 1],
  ['someone else', 'does not send', 2, 0],
])('a save by %s %s an unsent item for approval', async (_, __, created_by, times) => {
  const backend = createBackend()
  // The item is "Open" but has no approval rows, which is what makes it unsent. The client is
  // signed in as user 1, so only the first case is a save by the creator.
  const { id } = backend.insert('item', {
    name: 'Rope',
    spare_group_master_id: 1,
    spare_parts_master_id: 1,
    item_category_id: 1,
    item_type_id: 1,
    item_classification_id: 1,
    approved_status: 'Open',
    created_by,
    active: true,
  })
  const client = await openClient(`/item_mstr/edit/${id}`, { backend })
  await client.fill('Brand', 'Otto')
  await client.click('Save')
  await client.see('Item saved')
  expect(client.sent('POST', 'tapi/approval_process__multiple_insert')).toHaveLength(times)
})

it('shows why an item is on hold, if the server sends the reason', async () => {
  const samples = createBackend()
  const { id } = samples.row('item', { approved_status: 'Hold' })
  // The reason is added to the answer for this item, not to the stored row.
  const addReason = eachRow((item) => ({ ...item, reason_of_hold: 'Which colour?' }))
  const client = await openClient(`/item_mstr/view/${id}`, {
    backend: withChangedResponse(samples, `/item/${id}`, addReason),
  })
  await client.see('Which colour?')
})

it('lets only the creator of an item send it for approval', async () => {
  const backend = createBackend()
  const { id } = backend.insert('item', {
    name: 'Rope',
    approved_status: 'Open',
    created_by: 2,
    active: true,
  })
  const client = await openClient(`/item_mstr/view/${id}`, { backend })
  // Waiting for this text first proves that the page is loaded; before that, the button would be
  // missing in any case.
  await client.see('Only Vikram Nair can do that.')
  expect(client.offers('Send for approval')).toBe(false)
})

it.each([
  ['has no approvers yet', 'is unsent', true, 0],
  ['waits for its approvers', 'is sent', true, 1],
  ['may wait for approvers that cannot be loaded', 'counts as sent', false, 0],
])('an item without a status that %s %s', async (_, sent, withProposals, rows) => {
  const backend = createBackend({ withProposals })
  const { id } = backend.insert('item', { name: 'Rope', active: true })
  const row = { transaction_type: 'ItemMaster', transaction_type_id: id, approved_status: 'Open' }
  if (rows) backend.insert('approval_process', row)
  // The client is opened only for its side effects: readUnsent is called directly and is given no
  // backend.
  await openClient('/profile', { backend })
  // A failed lookup becomes undefined and so counts as sent. In doubt, an item is not offered for
  // sending a second time.
  const unsent = await readUnsent({ ...emptyItem(), id, approved_status: null }).catch(() => undefined)
  expect(Boolean(unsent)).toBe(sent === 'is unsent')
})

it('keeps what others have changed in a new item before the user continues with it', async () => {
  const backend = createBackend()
  const client = await openClient('/item_mstr/add', { backend })
  await fillItem(client)
  await client.fill('Item Name', 'Otto')
  await client.click('Save')
  await client.see('Item saved')
  const item = backend.row('item', { name: 'Otto' })
  const colleague = await signIn('Manager', 'acme', backend)
  const store = (uom_id: number) =>
    colleague('POST', '/tapi/all_items_dtls_multiple_insert', {
      item_mstrs_id: item.id,
      item_uom: [{ type: 'Selling UOM', uom_id, item_mstr_id: item.id }],
      is_item_uom: 'true',
    })
  const sold = () =>
    backend
      .rows('item_uom')
      .findLast((row) => row.item_mstr_id === item.id && row.type === 'Selling UOM' && row.active !== false)
  // Unit 2 is stored before the user continues and unit 1 afterwards, so the page cannot have
  // loaded the 1. The user then changes only the brand, and the save must leave the 1 in place
  // instead of writing back the units the page knows.
  await store(2)
  await client.click('Continue with the item')
  await store(1)
  await client.fill('Brand', 'Otto')
  await client.click('Save')
  await client.see('Item saved')
  expect(sold()).toMatchObject({ uom_id: 1 })
})
