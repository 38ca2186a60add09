/*
 * Uploads generated workbooks through the item upload page and checks the messages, the requests
 * sent and the rows that end up in a test backend. A test opens the page, sets up failures or
 * competing records, attaches a workbook and then polls, because saving goes on after the file is
 * attached. Uploaded items are recognised by a brand that starts with "Otto", so records that a
 * test inserts itself must not have such a brand.
 */
import { expect, test } from 'vitest'
import { makeSheets, type SheetValue } from '@/kit/values/sheets'
import { createBackend, type Backend } from '../../../../backend/backend'
import { openClient } from '../../../../test/client'
import { templateSheets } from './workbook'

type Cells = Record<string, SheetValue>

/** Returns the first record with a code from each master, by its heading in a workbook. */
function places(backend: Backend): Cells {
  // A record without an active field counts as active. If a table has no usable record, this
  // throws, and no workbook is built.
  const name = (table: string, field = 'name') =>
    backend.rows(table).find(({ code, active }) => code && active !== false)![field] as string
  return {
    Division: name('spare_group_master', 'group_name'),
    Section: name('spare_parts_master', 'spare_parts_name'),
    ItemCategory: name('item_category'),
    ItemType: name('item_type'),
    ItemClassification: name('item_classification'),
  }
}

async function workbook(backend: Backend, items: Cells[]) {
  const { ItemMaster, UomDetails, UomConversionsDetails } = templateSheets(
    ['Should Expiry be Tracked', 'Shelf Life (in Days)', 'Length', 'Breadth', 'Height', 'Sqft'].map(
      (name) => ({ name }),
    ),
  )
  const Uom = backend.rows('uom')[0]!.name as string
  // The cells of a test come last, so they override the defaults. Numbering starts at 1 but brands
  // at 0, so the second row is Sno 2 with the brand "Otto 1".
  const rows = items.map((cells, index) => ({
    Sno: index + 1,
    ...places(backend),
    Brand: `Otto ${index}`,
    Length: 3,
    ...cells,
  }))
  // Each item gets one selling unit, tied to it by its Sno. The tests rely on this when they
  // expect as many unit rows as saved items.
  const sheets = {
    ItemMaster: { ...ItemMaster, rows },
    UomDetails: { ...UomDetails, rows: rows.map(({ Sno }) => ({ ItemSno: Sno, Type: 'Selling UOM', Uom })) },
    UomConversionsDetails,
  }
  return new File([await makeSheets(sheets)], 'Items.xlsx')
}

async function open() {
  const backend = createBackend()
  const client = await openClient('/item_mstr/upload', { backend })
  // No file can be chosen before the lists are loaded.
  await expect.poll(() => document.querySelector<HTMLInputElement>('[type="file"]')?.disabled).toBe(false)
  // Reads the backend again on each call, so that a poll sees items saved in the meantime.
  const stored = () => backend.rows('item').filter(({ brand }) => String(brand).startsWith('Otto'))
  const rowsOf = (table: string) => {
    const ids = stored().map(({ id }) => id)
    return backend.rows(table).filter(({ item_mstr_id }) => ids.includes(Number(item_mstr_id)))
  }
  // Attributes without a text are dropped. As the workbook fills in only Length, an item adds a
  // single "3".
  const lengths = () => rowsOf('item_mstr_attribute').flatMap(({ attribute_text }) => attribute_text ?? [])
  return { backend, client, stored, rowsOf, lengths }
}

/** Waits for the last request for the items, so that its response does not reach the next test. */
const atRest = (client: Awaited<ReturnType<typeof openClient>>) =>
  expect.poll(() => client.sent('GET', 'tapi/item_mstr_get_all')).toHaveLength(3)

test('sends valid items for approval, and keeps the others for correction', async () => {
  const { backend, client, stored, rowsOf, lengths } = await open()
  const items: Cells[] = [
    { BarCode: 'U-1', ImageLink: 'x.example/rope.png' },
    { BarCode: null, HSCode: 'none' },
    { BarCode: 'U-3' },
  ]
  await client.attach('Excel workbook', await workbook(backend, items))
  await client.see('2 Item Saved Successfully')
  await client.see('2 Item Going To Be Approval Process')
  await client.see('1 item was refused. No bar code: Sno 2.')
  await client.see('HSN code left empty, because it is not in "HSN codes": Sno 2.')
  expect(client.sent('POST', 'tapi/bulk_image_upload_url')[0]!.body).toMatchObject({
    imageUrl: ['x.example/rope.png'],
  })
  // The checks below read the backend once without waiting, so this poll has to come first.
  await expect.poll(() => rowsOf('item_uom')).toHaveLength(2)

  // The arrays must have equal length, so this also proves that the row without a bar code was not
  // saved as an item.
  expect(stored()).toMatchObject([
    { bar_code: 'U-1', vendor_bar_code: 'U-1', image_url: 'rope.png', approved_status: 'Open' },
    { bar_code: 'U-3', image_url: '' },
  ])
  expect(lengths()).toEqual(['3', '3'])
  // The refused row is kept with its number from the workbook, and its unit row still points to
  // it, now with "2" as text.
  expect(backend.rows('in_complete_item').at(-1)).toMatchObject({
    sno: 2,
    brand: 'Otto 1',
    barcode: null,
    data_from: 'Excel Upload',
    uom_details: [{ ItemSno: '2', type_id: 'Selling UOM' }],
  })
  await atRest(client)
})

test('accepts a workbook if the server answers 404 because there are no HSN codes', async () => {
  const client = await openClient('/welcome')
  // The failure is set on another page, because the upload page requests its lists as soon as it
  // opens.
  client.fail('GET', 'tapi/hs_code', 404)
  await client.goTo('/item_mstr/upload')
  await expect.poll(() => document.querySelector<HTMLInputElement>('[type="file"]')?.disabled).toBe(false)
})

test('lists the rejected items and the reasons if the server does not keep them', async () => {
  const { backend, client } = await open()
  client.fail('POST', 'tapi/in_complete_item_multiple_insert', 404)
  // The first row with a bar code wins: Sno 2 is accepted and Sno 3 refused as its duplicate. With
  // Sno 1 and 4, which have no code, that makes three refusals.
  const items: Cells[] = [{ BarCode: null }, { BarCode: 'U-2' }, { BarCode: 'U-2' }, { BarCode: null }]
  await client.attach('Excel workbook', await workbook(backend, items))
  await client.see('3 items were refused.')
  await client.see('No bar code: Sno 1, 4.')
  await client.see('Same bar code as an earlier row: Sno 3.')
  expect(client.offers('Correct')).toBe(false)
  await atRest(client)
})

test('saves only what is missing after a lost response and a failure', async () => {
  const { backend, client, stored, rowsOf, lengths } = await open()
  // The backend saves the items although the page reports a failure, so the retry has to find them
  // instead of sending them again.
  client.loseResponse('POST', 'tapi/item_mstr_multiple_insert')
  await client.attach('Excel workbook', await workbook(backend, [{ BarCode: 'U-1' }, { BarCode: 'U-2' }]))
  await client.see('The items were not saved.')

  // The first retry gets past the items. Its units are saved but their response is lost, and its
  // attributes fail, which leaves only the attributes for the second retry.
  client.loseResponse('POST', 'tapi/item_uom_multiple_insert')
  client.fail('POST', 'tapi/item_mstr_attribute_multiple_insert')
  await client.click('Try again')
  await client.see('Their attributes are missing.')
  await client.click('Try again')
  await expect.poll(() => lengths()).toEqual(['3', '3'])
  // Inserting items or units a second time would give 4 instead of 2.
  expect([stored().length, rowsOf('item_uom').length]).toEqual([2, 2])
  await client.missAfterwards('The items are saved, but')
  await atRest(client)
})

test('sends items again if a 404 says that none of them was saved', async () => {
  const { backend, client, stored } = await open()
  client.fail('POST', 'tapi/item_mstr_multiple_insert')
  await client.attach('Excel workbook', await workbook(backend, [{ BarCode: 'U-1' }]))
  await client.see('The items were not saved.')
  // Set only after the first attempt, so that it hits the lookup made by the retry. The 404 counts
  // as an empty result, and the item is sent again.
  client.fail('POST', 'tapi/items_mstr_by_universal_filters', 404)
  await client.click('Try again')
  await expect.poll(() => stored()).toHaveLength(1)
  await atRest(client)
})

test('uploads nothing until all lists are loaded', async () => {
  // The helper open() cannot be used here, since it waits for a file input that is enabled only
  // once the lists are loaded.
  const backend = createBackend()
  const client = await openClient('/welcome', { backend })
  client.fail('GET', 'tapi/item_mstr_get_all')
  await client.goTo('/item_mstr/upload')
  await client.see('This could not be loaded')
  await client.attach('Excel workbook', await workbook(backend, [{ BarCode: 'U-1' }]))
  expect(client.sent('POST', 'tapi/item_mstr_multiple_insert')).toEqual([])
})

test('does not duplicate items that were added since the page was opened', async () => {
  const { backend, client, stored } = await open()
  // The page must have read its list before the next line inserts U-1. Otherwise the item would
  // already be known, and the case of a later addition would not be tested.
  await expect.poll(() => client.sent('GET', 'tapi/item_mstr_get_all')).toHaveLength(1)
  backend.insert('item', { bar_code: 'U-1', name: 'Rope' })
  await client.attach('Excel workbook', await workbook(backend, [{ BarCode: 'U-1' }, { BarCode: 'U-2' }]))
  await client.see('1 item was refused')
  expect(stored()).toMatchObject([{ bar_code: 'U-2' }])
})

test('rejects a bar code that an item added by hand already has as the code of its vendor', async () => {
  const { backend, client, stored } = await open()
  // This item has no bar_code of its own, so U-1 can only be refused through its vendor_bar_code.
  backend.insert('item', { vendor_bar_code: 'U-1', name: 'Rope' })
  const items = [{ BarCode: 'U-1' }, { BarCode: 'U-2' }, { BarCode: 'U-3' }]
  await client.attach('Excel workbook', await workbook(backend, items))
  await client.see('1 item was refused')
  await expect.poll(() => stored()).toMatchObject([{ bar_code: 'U-2' }, { bar_code: 'U-3' }])
  await atRest(client)

  // If this check fails, the upload still goes on: U-4 becomes the third stored item. Its brand is
  // set because the first row would otherwise repeat "Otto 0" from the first workbook.
  client.fail('POST', 'tapi/validate_item_combination_and_barcode')
  await client.attach('Excel workbook', await workbook(backend, [{ BarCode: 'U-4', Brand: 'Otto 9' }]))
  await expect.poll(() => stored()).toHaveLength(3)
})

test('sends items to someone who became an approver after the page was opened, and insists on that step', async () => {
  const { backend, client } = await open()
  // Waits until the approval settings were read once, so that the new approver is missing from
  // what the page loaded.
  await expect.poll(() => client.sent('GET', 'tapi/get_approval_setting_level')).toHaveLength(1)
  backend.insert('approval_list', {
    setting_type: 'NonMonetaryLevel',
    transaction_type: 'ItemMaster',
    level: 'Level 0',
    users_id: [3],
    active: true,
  })
  client.fail('POST', 'tapi/approval_process__multiple_insert')
  await client.attach('Excel workbook', await workbook(backend, [{ BarCode: 'U-1' }]))
  await client.see('They have not been sent for approval.')
  // The items are already saved at this point, but the user can only retry the approval step, not
  // skip it.
  expect(client.offers('Leave as is')).toBe(false)
  await client.click('Try again')
  await client.see('1 Item Going To Be Approval Process')
  // Takes the last request, which is the retry. It must hold exactly three entries, the first for
  // user 3, while the empty objects accept any entry.
  expect(client.sent('POST', 'tapi/approval_process__multiple_insert').at(-1)!.body).toMatchObject({
    approval_process: [{ user_id: 3 }, {}, {}],
  })
})
