/*
 * Follows an item through its form: adding, checking, saving in steps, editing, approval and the
 * name made from its parts. A save checks the input, stores the item, then its units, codes and
 * attributes, and then sends it for approval; many tests break one of these steps and save again.
 * They compare the requests sent with the rows stored, because a step may have succeeded although
 * the page was told otherwise. Colleagues act on the same backend through clients or sessions of
 * their own.
 */
import { expect, it } from 'vitest'
import { createBackend } from '../../../../backend/backend'
import { signIn } from '../../../../backend/testing'
import { session } from '@/frame/session/session'
import { openClient } from '../../../../test/client'

type Client = Awaited<ReturnType<typeof openClient>>

/**
 * Fills in what a save needs, from the upper level down, because the choice on one level narrows
 * the options on the next.
 */
async function fillItem(client: Client, name = 'Door belt') {
  await client.choose('Division', 'Doors')
  await client.choose('Section', 'Door sensors')
  await client.choose('Item Category', 'Electrical')
  await client.choose('Item Type', 'Single')
  await client.choose('Item Classification', 'Critical')
  await client.fill('Item Name', name)
}
const itemsNamed = (client: Client, name: string) =>
  client.backend.rows('item').filter((item) => item.name === name)

it('adds an item with its code, tax, shelf life and units, and sends it for approval', async () => {
  const client = await openClient('/item_mstr/add')
  await fillItem(client)
  // The description comes from the HS codes of the chosen category, which are loaded after the
  // choice. "Save" is not offered until they are there.
  await expect.poll(() => client.valueOf('HS Code Description')).toBe('Switches')
  // The code is joined from the codes of the chosen levels. The final 03 belongs to "Critical";
  // with "Fast moving" the same choices end in 01.
  expect(await client.valueOf('Item Code')).toBe('DRDR2EL0103')
  await client.click('Save')
  await client.see('Item saved')

  const [stored] = itemsNamed(client, 'Door belt')
  expect(stored).toMatchObject({
    item_code: 'DRDR2EL0103',
    only_code: 'DRDR2EL0103',
    approved_status: 'Open',
  })
  // The request names the ratio and the picture even if neither was entered: ratio 1 with the flag
  // false, and null for the picture.
  expect(client.sent('POST', 'tapi/item')[0]!.body).toMatchObject({
    item: {
      created_by: session.text('USER_ID'),
      ltr_content_ratio: 1,
      is_content_ltr: false,
      image_url: null,
    },
  })
  const details = client.sent('POST', 'tapi/all_items_dtls_multiple_insert')[0]!.body
  // The flags are texts and tell the server which lists to store: the units here, but not the
  // vendor codes, which were left alone. Array lengths must match, so each {} demands one more row
  // without saying what it holds. The three unit rows are sent although no unit was chosen.
  expect(details).toMatchObject({
    item_mstrs_id: stored!.id,
    is_item_uom: 'true',
    is_item_vendor_product_code: 'false',
    item_uom: [{ type: 'Counting UOM', uom_id: null }, { type: 'Selling UOM' }, { type: 'Purchase UOM' }],
    item_mstr_attribute: [{ attribute_text: 'Yes' }, { attribute_text: '730' }, {}, {}, {}, {}],
  })
  expect(client.backend.rows('approval_process').at(-1)).toMatchObject({
    transaction_type_id: stored!.id,
    approved_status: 'Open',
  })

  // The page now edits the stored item. The second save must therefore update it with a PUT and
  // store the details again, but not ask the approvers twice.
  await client.click('Continue with the item')
  await client.fill('Brand', 'Otto')
  await client.click('Save')
  await expect.poll(() => client.sent('PUT', `tapi/item/${stored!.id}`)).toHaveLength(1)
  await expect.poll(() => client.sent('POST', 'tapi/all_items_dtls_multiple_insert')).toHaveLength(2)
  expect(client.sent('POST', 'tapi/approval_process__multiple_insert')).toHaveLength(1)
})

it('does not save an item that is like another one, or that could not be checked', async () => {
  const client = await openClient('/item_mstr/add')
  await fillItem(client)
  await client.fill('Vendor Bar Code', '8900000000010')
  // Only the next call fails. The first save stops because nothing is known about duplicates; the
  // second gets an answer and stops because the bar code is taken. Neither may reach the request
  // that creates the item.
  client.fail('POST', 'tapi/validate_item_combination_and_barcode')
  await client.click('Save')
  await client.see('could not be checked')
  await client.click('Save')
  await client.see('Vendor Bar Code Already Exist')
  expect(client.sent('POST', 'tapi/item')).toEqual([])
})

it('rejects mistyped numbers in its tabs, but saves rows without a unit', async () => {
  const client = await openClient('/item_mstr/add')
  await fillItem(client)
  await client.click('ADD ROW')
  // Two tabs get one mistyped number each. Correcting the factor alone is not enough: the length
  // "12-5" blocks the second save as well, until it becomes 125.
  await client.fill('Convertions Factors', '1.2.3')
  await client.click('Attributes')
  await client.fill('Length', '12-5')
  await client.click('Save')
  await client.see('Enter a number')
  await client.fill('Convertions Factors', '12')
  await client.click('Save')
  await client.see('Enter a number')
  expect(client.sent('POST', 'tapi/item')).toEqual([])
  await client.fill('Length', '125')
  await client.click('Save')
  await client.see('Item saved')
  // "ADD ROW" has led to a fourth unit row beside the three that a new item starts with. A row
  // without a unit is stored with null, and the factor is sent as the text "12".
  expect(client.sent('POST', 'tapi/all_items_dtls_multiple_insert')[0]!.body).toMatchObject({
    item_uom: [{ uom_id: null }, {}, {}, {}],
    item_uom_conversions: [{ factors: '12' }],
  })
})

// Each of the first three saves gets one step further: the item is not stored, then it is stored
// without its details, then only the answer about the approval is lost. The fourth has nothing
// left to send for approval and reports success. Each save must remember what the earlier ones
// achieved.
it('completes a partly saved item after a failure, without creating a second one', async () => {
  const client = await openClient('/item_mstr/add')
  await fillItem(client)
  client.cutOff('POST', 'tapi/item')
  await client.click('Save')
  await client.see('The item was not saved.')
  client.reconnect()
  client.fail('POST', 'tapi/all_items_dtls_multiple_insert')
  await client.click('Save')
  await client.see('The item is saved, but its units')
  client.loseResponse('POST', 'tapi/approval_process__multiple_insert')
  await client.click('Save')
  await client.see('was not sent for approval')
  await client.click('Save')
  await client.see('Item saved')
  expect(itemsNamed(client, 'Door belt')).toHaveLength(1)
  // The lost answer belonged to a request that had arrived, so the last save must not repeat it.
  expect(client.sent('POST', 'tapi/approval_process__multiple_insert')).toHaveLength(1)
})

it('offers no "Save" until the approvers are known', async () => {
  const backend = createBackend()
  // A failure can only be set on an open client, so the test starts on another page and then goes
  // to the one whose loading is to fail.
  const client = await openClient('/show_list', { backend })
  client.fail('GET', 'tapi/get_approval_setting_level')
  await client.goTo('/item_mstr/add')
  await client.see('This could not be loaded')
  // Without the levels the page cannot tell whether a new item needs approval, and an item saved
  // now would count as approved.
  expect(client.offers('Save')).toBe(false)
  await client.click('Try again')
  await expect.poll(() => client.offers('Save')).toBe(true)
})

it('offers no "Save" until the levels that make up the code are loaded', async () => {
  const client = await openClient('/show_list')
  client.fail('GET', 'tapi/item_type')
  await client.goTo('/item_mstr/edit/5')
  // Changing a level makes the page build the code anew, which needs the code of the item type
  // that failed to load.
  await client.choose('Item Classification', 'Fast moving')
  await client.see('This could not be loaded')
  expect(client.offers('Save')).toBe(false)
  await client.click('Try again')
  await expect.poll(() => client.offers('Save')).toBe(true)
  // The code is complete only after the second attempt: 01 for the type, followed by 01 for "Fast
  // moving".
  expect(await client.valueOf('Item Code')).toBe('DRDR2EL0101')
})

it('names the level that adds no code because its record is no longer in use', async () => {
  const backend = createBackend()
  // The type is inactive, so it is not among the records the page offers, while the item still
  // refers to it and has its 77 in the stored code.
  const type = backend.insert('item_type', { name: 'Triple', code: '77', active: false })
  const item = backend.insert('item', {
    name: 'Rope',
    item_code: 'DRDR2EL7701',
    spare_group_master_id: 1,
    spare_parts_master_id: 1,
    item_category_id: 1,
    item_type_id: type.id,
    item_classification_id: 1,
    approved_status: 'Approved',
  })
  const client = await openClient(`/item_mstr/edit/${item.id}`, { backend })
  await expect.poll(() => client.valueOf('Item Code')).toBe('DRDR2EL7701')
  // As long as no level is changed, the stored code is shown as it is and nothing is reported as
  // missing.
  expect(client.reads('Not complete: no code for')).toBe(false)
  // The code is now built from the levels in use. The type contributes nothing, so the 77
  // disappears and the page names the level that is missing.
  await client.choose('Item Classification', 'Critical')
  await client.see('Not complete: no code for Item Type')
  expect(await client.valueOf('Item Code')).not.toContain('77')
})

it('offers no "Save" after a change of category until its HS codes are loaded', async () => {
  const backend = createBackend()
  // The item needs an HS code of its own, so that there is an old description that a save could
  // wrongly keep.
  const item = backend.rows('item').find(({ hs_code_id }) => hs_code_id)!
  const client = await openClient(`/item_mstr/edit/${item.id}`, { backend })
  // The page has finished loading at this point, so the failure set next hits the request that
  // follows the change of category.
  await expect.poll(() => client.offers('Save')).toBe(true)
  client.fail('POST', 'tapi/to_get_all_mstr_custom_route')
  await client.choose('Item Category', 'Electrical')
  await client.see('This could not be loaded')
  expect(client.offers('Save')).toBe(false)
  await client.click('Try again')
  await expect.poll(() => client.valueOf('HS Code Description')).toBe('Switches')
  await client.click('Save')
  await client.see('Item saved')
  // The description stored is the one of the new category, not the one the item had when it was
  // opened.
  expect(backend.row('item', { id: item.id })).toMatchObject({ hs_code_desc: 'Switches' })
})

it('keeps saved rows that could not be loaded, and inactivates the last vendor code', async () => {
  const backend = createBackend()
  const [item] = backend.rows('item').filter(({ hs_code_id }) => hs_code_id)
  const code = backend.insert('item_vendor_product_code', { item_mstr_id: item!.id, bar_code: 'V-9' })
  const client = await openClient('/show_list', { backend })
  // The saved units cannot be loaded, so the page has no unit rows to send back.
  client.fail('GET', 'tapi/item_uom_to_item_mstr_data')
  await client.goTo(`/item_mstr/edit/${item!.id}`)
  await client.see('Edit Item')
  await client.click('Vendor Codes')
  await expect.poll(() => client.valueOf('Vendor Product Code')).toBe('V-9')
  await client.click('Remove Row 1')
  await client.click('Save')
  await client.see('Item saved')
  // An empty list could mean that all units were removed or that they are unknown. The flag
  // "false" settles it: the server leaves the stored units alone. The attributes were loaded and
  // are sent as usual.
  expect(client.sent('POST', 'tapi/all_items_dtls_multiple_insert')[0]!.body).toMatchObject({
    item_uom: [],
    is_item_uom: 'false',
    is_item_uom_conversions: 'false',
    is_item_mstr_attribute: 'true',
  })
  // Removing the only row still has to reach the server, which marks the code as inactive instead
  // of deleting it.
  expect(backend.rows('item_vendor_product_code').find(({ id }) => id === code.id)).toMatchObject({
    active: false,
  })
  expect(backend.rows('item_uom').filter(({ item_mstr_id }) => item_mstr_id === item!.id)).toHaveLength(3)
})

it('lets an approver put an item on hold, its creator submit it again, and the approver approve it', async () => {
  const backend = createBackend()
  const own = backend
    .rows('item')
    .filter(({ created_by, approved_status }) => created_by === 1 && approved_status === 'Open')
  // Finds a row of user 2 for an open item of user 1, so that the approver and the creator are two
  // people and each can open the item with a link of their own.
  const waiting = backend
    .rows('approval_process')
    .find((row) => row.open_seq && row.user_id === 2 && own.some(({ id }) => id === row.transaction_type_id))!
  const id = waiting.transaction_type_id
  const stateOf = () => backend.rows('item').find((item) => item.id === id)?.approved_status
  const context = `proc_approval_id=${waiting.id}&proc_approval_setting_id=${waiting.approval_setting_id}`
  const page = `/item_mstr/edit/${id}?${context}&passingStatus=ToApproveOrRejectOrHold`

  const approver = await openClient(page, { as: 'manager', backend })
  await approver.click('Hold')
  await approver.fill('Reason for the hold', 'Which colour?')
  // Two buttons are called "Hold": the one on the page opens the question for the reason, the one
  // beside that field confirms it.
  await (await approver.beside('Reason for the hold')).click('Hold')
  await approver.see('Hold Successfully')
  expect(approver.sent('POST', 'tapi/approval_process_bulk_all')[0]!.body).toMatchObject({
    reason_of_hold: 'Which colour?',
    reason_for_rejection: null,
    proc_approval_id: [waiting.id],
  })
  expect(stateOf()).toBe('Hold')

  // The client is user 1 again, the creator. The status in the link makes the page offer
  // "Re-Submit" in place of the decisions.
  const creator = await openClient(`/item_mstr/edit/${id}?NormalStatusToUpdate=HoldToReSumbit`, { backend })
  await creator.fill('Colours', 'Red')
  await creator.click('Re-Submit')
  await creator.see('Item Reopened Successfully')
  expect(stateOf()).toBe('Reopen')

  // The same link works a second time, because the reopened item waits for the same approval row.
  const again = await openClient(page, { as: 'manager', backend })
  await expect.poll(() => again.valueOf('Colours')).toBe('Red')
  // The decision is stored, but its answer is lost. The page can only say that the decision is not
  // saved; the next click finds it made, says so and returns to the list.
  again.loseResponse('POST', 'tapi/approval_process_bulk_all')
  await again.click('Approve')
  await again.see('but your decision is not')
  await again.click('Approve')
  await again.see('Your first attempt may have been saved')
  await again.at('/item_mstr')
  const rows = backend.rows('approval_process').filter((row) => row.transaction_type_id === id)
  expect(rows.map(({ approved_status }) => approved_status)).toContain('Approved')

  const late = await openClient(page, { as: 'manager', backend })
  // The unsaved colour makes "Reject" ask before it leaves the page, since rejecting would drop
  // the change. After "Stay", "Approve" finds that this row has been decided.
  await late.fill('Colours', 'Blue')
  await late.click('Reject')
  await late.see('Leave without saving?')
  await late.click('Stay')
  await late.click('Approve')
  await late.see('nothing for you to decide')
})

it('saves a whole item if the server supports only the calls it has promised', async () => {
  // This backend lacks the proposed calls, so the page has to manage without what they would tell
  // it.
  const client = await openClient('/item_mstr/add', { backend: createBackend({ withProposals: false }) })
  await fillItem(client)
  client.loseResponse('POST', 'tapi/approval_process__multiple_insert')
  await client.click('Save')
  await client.see('was not sent for approval')
  await client.click('Save')
  await client.see('Item saved')
  // Two saves, one request: a lost answer is not taken to mean that the approvers were never
  // asked.
  expect(client.sent('POST', 'tapi/approval_process__multiple_insert')).toHaveLength(1)

  const [stored] = itemsNamed(client, 'Door belt')
  // A row without the field "active" counts as in use, as does V-1, which is inserted without it
  // below.
  const codes = () =>
    client.backend
      .rows('item_vendor_product_code')
      .filter(({ item_mstr_id, active }) => item_mstr_id === stored!.id && active !== false)
      .map(({ bar_code }) => bar_code)
  client.backend.insert('item_vendor_product_code', { item_mstr_id: stored!.id, bar_code: 'V-1' })
  await client.click('Back to the list')
  await client.goTo(`/item_mstr/edit/${stored!.id}`)
  await client.click('Vendor Codes')
  // The page knows that it cannot read the codes and says so instead of showing an empty list.
  // Saving a new brand therefore leaves V-1 untouched.
  await client.see('The saved codes cannot be shown.')
  await client.fill('Brand', 'Otto')
  await client.click('Save')
  await client.see('Item saved')
  expect(codes()).toEqual(['V-1'])
  await client.click('Continue with the item')
  // Once the user enters codes, the list is sent and replaces what is stored: V-2 takes the place
  // of V-1, although the page never showed V-1.
  await client.click('Add row')
  await client.fill('Vendor Product Code', 'V-2')
  await client.click('Save')
  await client.see('Item saved')
  expect(codes()).toEqual(['V-2'])
})

it('shows an item read-only', async () => {
  const client = await openClient('/item_mstr/view/5')
  // The heading shows that the item is loaded. On a page still loading, the buttons would be
  // missing for another reason.
  await client.see('View Item')
  await client.click('Storage')
  expect([client.offers('Save'), client.offers('Add Division'), client.offers('Choose picture')]).toEqual([
    false,
    false,
    false,
  ])
})

it('keeps changes by others, and the litre content ratio until a different section is chosen', async () => {
  const backend = createBackend()
  // The code S-1 does not match the codes of the levels, so it would change visibly if the page
  // built it anew without need.
  const item = backend.insert('item', {
    name: 'Soda',
    item_code: 'S-1',
    spare_group_master_id: 1,
    spare_parts_master_id: 1,
    item_category_id: 1,
    item_type_id: 1,
    item_classification_id: 1,
    is_content_ltr: true,
    ltr_content_ratio: 0.75,
    approved_status: 'Approved',
  })
  const client = await openClient(`/item_mstr/edit/${item.id}`, { backend })
  // The colleague's changes must come after the page has loaded, so that it holds an outdated
  // brand and unit.
  await expect.poll(() => client.valueOf('Litre Content Ratio')).toBe('0.75')
  const colleague = await signIn('Manager', 'acme', backend)
  await colleague('PUT', `/tapi/item/${item.id}`, { item: { brand: 'Fizz' } })
  const sold = { type: 'Selling UOM', uom_id: 2, item_mstr_id: item.id }
  const details = { item_mstrs_id: item.id, item_uom: [sold], is_item_uom: 'true' }
  await colleague('POST', '/tapi/all_items_dtls_multiple_insert', details)
  await client.fill('Item Name', 'Soda water')
  await client.click('Save')
  await client.see('Item saved')
  const stored = () => backend.rows('item').find(({ id }) => id === item.id)
  // Only the name was edited here. Sending back all the fields the page had loaded would undo the
  // brand "Fizz".
  expect(stored()).toMatchObject({
    brand: 'Fizz',
    name: 'Soda water',
    item_code: 'S-1',
    ltr_content_ratio: 0.75,
    is_content_ltr: true,
  })
  const units = backend.rows('item_uom').filter((row) => row.item_mstr_id === item.id && row.active !== false)
  expect(units.find(({ type }) => type === 'Selling UOM')).toMatchObject({ uom_id: 2 })

  await client.click('Continue with the item')
  // The ratio belongs to the section the item had, so the field goes away when a different section
  // is chosen.
  await client.choose('Section', 'Door sensors')
  await client.missAfterwards('Litre Content Ratio')
})

it.each(['Open', null])(
  'an unsent item with the status "%s" can be sent for approval from its view',
  async (approved_status) => {
    const backend = createBackend()
    const { id } = backend.insert('item', { name: 'Rope', approved_status, created_by: 1, active: true })
    const client = await openClient(`/item_mstr/view/${id}`, { backend })
    await client.click('Send for approval')
    await client.see('1 Item Going To Be Approval Process')
    // The item has its approval rows now and is no longer unsent, so the button must not be
    // offered again.
    await client.missAfterwards('Send for approval')
    expect(backend.rows('approval_process')).toContainEqual(
      expect.objectContaining({
        transaction_type: 'ItemMaster',
        transaction_type_id: id,
        approved_status: 'Open',
      }),
    )
  },
)

// A name that equals its parts joined by slashes is made anew when a part changes, with or without
// the type at its end. In the first case "Otto/Grey/Electrical" becomes "Rival/Grey/Cabin"; "Grey"
// stays because the colour did not change. "Otto switch" does not match the parts, so it counts as
// typed by the user and is kept, even though it contains the old brand.
it.each([
  ['Otto/Grey/Electrical', 'Rival/Grey/Cabin'],
  ['Otto/Grey/Electrical/Single', 'Rival/Grey/Cabin/Single'],
  ['Otto switch', 'Otto switch'],
])('after the brand and the category of %s are corrected, its name is %s', async (name, next) => {
  const backend = createBackend()
  const idOf = (table: string, called: string) => backend.row(table, { name: called }).id
  const parts = {
    brand: 'Otto',
    colors: 'Grey',
    item_category_id: idOf('item_category', 'Electrical'),
    item_type_id: idOf('item_type', 'Single'),
  }
  const { id } = backend.insert('item', { ...parts, name, approved_status: 'Approved', active: true })
  const client = await openClient(`/item_mstr/edit/${id}`, { backend })
  // The item stores only the id of its category. The test waits until the name "Electrical" is
  // shown, because that name is part of the item's name.
  await expect.poll(() => client.valueOf('Item Category')).toBe('Electrical')
  await client.fill('Brand', 'Rival')
  await client.choose('Item Category', 'Cabin')
  expect(await client.valueOf('Item Name')).toBe(next)
})

it('adds a new category to a name that is made from the other fields', async () => {
  const backend = createBackend()
  // The item has no type, so its name consists of three parts.
  const parts = { brand: 'Otto', colors: 'Grey', spare_parts_master_id: 2, item_category_id: 1 }
  const name = 'Otto/Grey/Electrical'
  const { id } = backend.insert('item', { ...parts, name, approved_status: 'Approved', active: true })
  const client = await openClient(`/item_mstr/edit/${id}`, { backend })
  await expect.poll(() => client.valueOf('Item Category')).toBe('Electrical')
  await client.click('Add Item Category')
  await client.fill('Name', 'Fans')
  await client.click('Submit')
  // The new record is chosen as soon as it is created, without a step by the user. This choice has
  // to update the name just like one from the list: the third part becomes "Fans".
  await expect.poll(() => client.valueOf('Item Category')).toBe('Fans')
  expect(await client.valueOf('Item Name')).toBe('Otto/Grey/Fans')
})
