/*
 * Runs the material form and its helpers against a simulated backend. Most tests open a page with
 * openClient, fill fields by their visible labels, save, and then compare the backend's rows or
 * the requests sent. Two call code directly: readLabels for the fallback labels and useItemUnits
 * for the units. Several make a request fail or lose its response and then save again, since a
 * save has several steps and must be repeatable.
 */
import { expect, it } from 'vitest'
import { readInbox } from '@/approvals/own-turn'
import { session } from '@/frame/session/session'
import { createBackend } from '../../../../backend/backend'
import { openClient } from '../../../../test/client'
import { readLabels } from './material'
import { useItemUnits } from './use-units'

it('adds a material as a copy of an approved item, and builds its name', async () => {
  const client = await openClient('/item_mstr/add_material')
  await client.choose('Copy from an item', 'Ashoka/P-1020/Cabin')
  await expect.poll(() => client.valueOf('Item Name')).toBe('Ashoka/P-1020/Cabin')
  await client.click('Save')
  // An unchanged copy has the same details as its source, so the first save is refused. The three
  // quoted names are the labels of brand, colors and packaging unit.
  await client.see(/Item Combination Already Exist. Change ".+", ".+" or ".+"\./)
  await client.click('ok')
  await client.fill('Part No', 'P-9')
  await client.fill('Bar Code', '42')
  // The copied name stays until a field changes. The new Part No makes nameOf rebuild it from
  // brand, part number, packaging unit and category, which is why "Box of 10" now appears.
  expect(await client.valueOf('Item Name')).toBe('Ashoka/P-9/Box of 10/Cabin')
  await client.click('Bill of Materials')
  await client.choose('Item', 'Door roller 40 mm')
  await client.fill('Quantity', '3')
  await client.click('Save')
  await client.see('Saved Successfully!')

  const source = client.backend.row('item', { name: 'Ashoka/P-1020/Cabin' })
  const added = client.backend.rows('item').at(-1)!
  // "Part No" is only a label: the value is stored in `colors`. The code and the HS code still
  // come from the source item.
  expect(added).toMatchObject({
    copy_item_id: source.id,
    bar_code: '42',
    colors: 'P-9',
    item_code: source.item_code,
    package_flag: false,
    hs_code_id: source.hs_code_id,
  })
  // Asha can approve the last level alone, so her own material is approved immediately.
  expect(added.approved_status).toBe('Approved')
  // The unit rows and the bill of materials go out in one request after the item is saved. The
  // quantity stays the text that was typed.
  expect(client.sent('POST', 'tapi/all_items_dtls_multiple_insert')[0]!.body).toMatchObject({
    item_uom: [{ uom_id: 4 }, { uom_id: 4 }, { type: 'Purchase UOM' }],
    item_mstr_bom: [{ bom_item_id: 1, quantity: '3' }],
    is_item_mstr_bom: 'true',
  })
  await client.at('/item_mstr')
})

it('does not save a material on Enter after a bar code, because scanners press it', async () => {
  const client = await openClient('/item_mstr/add_material')
  for (const [label, code] of [
    ['Bar Code', '8901'],
    ['Vendor Bar Code', '8902'],
  ] as const) {
    await client.fill(label, code)
    // The field is found by its value, so the two codes must differ.
    const field = [...document.querySelectorAll('input')].find(({ value }) => value === code)!
    // Without `cancelable`, dispatchEvent would return true even if the form had called
    // preventDefault.
    const enter = new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true })
    // False means that a handler prevented the default action, which would be to submit the form.
    expect(field.dispatchEvent(enter), label).toBe(false)
  }
})

it('asks the next approver for a material whose creator can approve the first level', async () => {
  const backend = createBackend()
  const client = await openClient('/item_mstr/add_material', { backend, as: 'manager' })
  await client.choose('Copy from an item', 'Ashoka/P-1020/Cabin')
  await expect.poll(() => client.valueOf('Item Name')).toBe('Ashoka/P-1020/Cabin')
  await client.fill('Part No', 'P-9')
  await client.fill('Bar Code', '42')
  await client.click('Save')
  await client.see('Saved Successfully!')
  // Opens the same backend again without `as: 'manager'`, so the inbox read next belongs to the
  // default user.
  await openClient('/profile', { backend })
  const waiting = (await readInbox('Just Created')).map((row) => row.transaction_mstr_id)
  expect(waiting).toContain(backend.rows('item').at(-1)!.id)
})

it('uses the labels of the tenant, and saves no rows for tabs that are not shown', async () => {
  const backend = createBackend()
  // One name for each of the thirteen labels, in the order of LABELS: "Width" is the ninth and so
  // renames brand, and "Steel" is the eleventh and renames material.
  const names = 'Room Shelf Kind Form Class Tax Text Code Width Length Steel Pack Title'.split(' ')
  // Inserted backwards, so the test passes only if readLabels sorts by field_order.
  for (const [place, field_display_name] of [...names.entries()].reverse())
    backend.insert('item_field_config', { field_order: place + 1, field_display_name })
  // Both orders share the same text, so only excel_id tells their lines apart.
  for (const excel_id of [7, 8])
    backend.insert('po_excel_upload', { excel_id, po_qty: excel_id, similar_unique_string: 'order 1' })
  // Removing the filter from the URL makes the backend return the line of order 8 too. The form
  // has to drop it itself.
  const { handle } = backend
  // Some servers return the lines of all orders.
  backend.handle = (request) => handle({ ...request, url: request.url.replace('?excel_id=7', '') })
  const client = await openClient('/item_mstr/add_material?flag=uploads&excel_id=7', { backend })
  await client.choose('Room', 'Doors')
  await client.choose('Shelf', 'Door rollers')
  await client.choose('Kind', 'Mechanical')
  await client.choose('Form', 'Single')
  await client.choose('Class', 'Critical')
  await client.fill('Width', '12')
  await client.choose('Steel', 'M-100')
  // Brand "12", type "Single" and material "M-100" give this name. The empty "Length" adds nothing
  // to it.
  expect(await client.valueOf('Title')).toBe('D12 Single M-100')
  expect(client.reads('Attributes')).toBe(false)
  // The first attempt to enter the item in the order is reported as failed, so the second save has
  // to find out whether the line is already there.
  client.loseResponse('POST', 'tapi/all_po_excel_upload_multiple_insert')
  await client.click('Save')
  await client.see('is not in the purchase order yet')
  await client.click('Save')
  await client.at('/item_mstr')
  expect(backend.rows('item').at(-1)).toMatchObject({ material_id: 1, name: 'D12 Single M-100' })
  // With its own labels the tenant has no tabs below the item, so `parts` is null and no request
  // for their rows may be sent.
  expect(client.sent('POST', 'tapi/all_items_dtls_multiple_insert')).toEqual([])
  const { id: item_mstr_id, name } = backend.rows('item').at(-1)!
  const completed = backend.rows('po_excel_upload').filter((line) => line.item_mstr_id === item_mstr_id)
  // Matching an array also checks its length: there must be exactly one line, from order 7,
  // although the form was saved twice.
  expect(completed).toMatchObject([{ name, po_qty: 7, unique_string: 'order 1' }])
})

// Without labels of its own, the tenant gets an empty label for material. With two, only division
// and section are renamed, and material, in eleventh place, keeps its default.
it.each([
  [0, ''],
  [2, 'Material'],
])('with %i labels set by the tenant, the material is called "%s"', async (amount, label) => {
  const backend = createBackend()
  for (let field_order = 1; field_order <= amount; field_order++)
    backend.insert('item_field_config', { field_order, field_display_name: `Field ${field_order}` })
  await openClient('/show_list', { backend })
  expect((await readLabels()).labels.material).toBe(label)
})

it('completes a save even if the purchase order cannot be loaded, and reports it', async () => {
  const backend = createBackend({ withProposals: false })
  const client = await openClient('/item_mstr/add_material?flag=uploads&excel_id=7', { backend })
  await client.choose('Copy from an item', 'Ashoka/P-1020/Cabin')
  await expect.poll(() => client.valueOf('Item Name')).toBe('Ashoka/P-1020/Cabin')
  await client.fill('Part No', 'P-9')
  await client.click('Save')
  // The step only warns and then ends normally with no rows to send, so the save goes on and the
  // page returns to the list.
  await client.see('The lines of the purchase order could not be loaded')
  await client.at('/item_mstr')
  expect(backend.rows('item').at(-1)).toMatchObject({ colors: 'P-9' })
})

it('keeps the previous picture until the new one is saved', async () => {
  const client = await openClient('/item_mstr/edit/12')
  await client.see('Edit Item')
  // The name ends in .txt although the type is an image, which shows that the original file name
  // is kept as it is.
  await client.attach('Choose picture', new File([new Uint8Array([1])], 'belt.txt', { type: 'image/png' }))
  client.fail('POST', 'tapi/image_upload_base_object')
  await client.click('Save')
  await client.see('The item is saved, but its picture is not.')
  // A function, so that each check reads the row as it is at that moment.
  const stored = () => client.backend.row('item', { id: 12 })
  // The item itself is already saved here, but it must still point to the old picture, because the
  // new one was not stored.
  expect(stored().image_url).toMatch(/^item_sample/)
  await client.click('Save')
  await client.see('Item saved')
  expect(stored()).toMatchObject({
    image_name: 'belt.txt',
    image_url: expect.stringMatching(/^item_img_.*__belt.txt$/),
  })
})

it('starts with the preset units of the tenant, and saves units only after the old ones are deleted', async () => {
  const backend = createBackend()
  const unit = backend.insert('uom', { name: 'TONNES', entity_id: null })
  const client = await openClient('/show_list', { backend })
  session.store({ IS_QZV_FLAG_GLOBAL: 'QZV' })
  const heard: string[] = []
  const units = useItemUnits(() => null, {
    qzv_flag: true,
    closeTOGothrowLanding: (what) => heard.push(what),
  })
  // The preset arrives asynchronously, so the test waits before it submits.
  await expect.poll(() => units.kinds['Purchase UOM'][0]!.uom_id).toBe(unit.id)

  await units.Uomsubmit(12)
  // The counting and selling units are still empty. Nothing may be deleted before the units are
  // complete, or the item would lose its old ones.
  expect(client.sent('GET', 'tapi/update_delete_tenant_all_masters')).toEqual([])
  for (const kind of ['Counting UOM', 'Selling UOM'] as const) units.kinds[kind][0]!.uom_id = 1
  client.fail('GET', 'tapi/update_delete_tenant_all_masters')
  await units.Uomsubmit(12)
  // After a failed delete there is neither an insert nor a signal to close. Inserting anyway would
  // leave the item with both old and new units.
  expect([client.sent('POST', 'tapi/item_uom_multiple_insert'), heard]).toEqual([[], []])
  await units.Uomsubmit(12)
  expect(heard).toEqual(['UOMMSTR'])
  const stored = backend.rows('item_uom').filter(({ item_mstr_id }) => item_mstr_id === 12)
  // One row for each kind: the two units chosen above, then the preset purchase unit.
  expect(stored.map(({ uom_id }) => uom_id)).toEqual([1, 1, unit.id])
})
