/*
 * Tests the correction of rejected items at two levels. The batch check and the stepping between
 * items are called directly with small hand-made data. The other tests drive the page through a
 * client against a test backend, and then compare the tables of that backend with what the user
 * did. Each of these creates its own backend, so no rows carry over.
 */
import { expect, test } from 'vitest'
import { createBackend } from '../../../../../backend/backend'
import { openClient } from '../../../../../test/client'
import { withoutEmptyLists } from '../../../../../test/other-forms'
import type { BatchItem } from '../batch-item'
import { TOLD_APART, type ExistingItem } from '../split-rows'
import { checkBatch } from './check-batch'
import { nextItem } from './next-item'

/**
 * Bar code and color take the number of the item, so two items made with different numbers clash
 * in neither bar code nor combination. A case then overrides just the field that causes its fault.
 */
const item = (sno: string, more: Partial<BatchItem> = {}): BatchItem => ({
  sno,
  only_code: 'A',
  barcode: sno,
  brand: null,
  color: sno,
  division_id: 1,
  section_id: 1,
  item_category_id: 1,
  item_type_id: 1,
  item_classification_id: 1,
  hs_code_id: null,
  hs_code_desc: null,
  packagingunit: null,
  itemname: null,
  imagelink: null,
  attributelist: [],
  uom_details: [],
  uom_convertion_details: [],
  ...more,
})
/**
 * Only the type is missing. The unit of measure is filled in, so the fault can come from the type
 * alone.
 */
const unit = { ItemSno: '2', Type: null, Uom: null, type_id: null, uom_id: 5 }
/**
 * Its classification is 2 while the items above have 1, so it clashes only where a case asks for
 * it. The bar code "B" is meant to match "b " in spite of case and space.
 */
const existing: ExistingItem = {
  bar_code: 'B',
  division_id: 1,
  section_id: 1,
  item_category_id: 1,
  item_type_id: 1,
  item_classification_id: 2,
  brand: 'Otto',
  colors: null,
}

// Each row holds the expected message and the batch that causes it. Where two items of a batch
// clash, only the later one is named.
test.each<[string, BatchItem[]]>([
  ['Validation failed . Kindly correct it!. ', []],
  [
    'Item Code is empty for sno. 1,3. Kindly correct it!. ',
    [item('1', { only_code: null }), item('2', { barcode: null }), item('3', { only_code: '' })],
  ],
  ['Bar code is duplicated for Sno. 2 Kindly correct it!. ', [item('1'), item('2', { barcode: '1' })]],
  [
    `Item Combination already exists for Sno. 2 Kindly correct it!. ${TOLD_APART}`,
    [item('1'), item('2', { color: '1' })],
  ],
  [' BarCode already exists for Sno. 1Kindly correct it!. ', [item('1', { barcode: 'b ' })]],
  [
    `Item Combination already exists for Sno. 1 . Kindly correct it!. ${TOLD_APART}`,
    [item('1', { item_classification_id: 2 })],
  ],
  [
    'Type is empty for ItemSno. 2 (Item UOM Details) . Kindly correct it!. ',
    [item('1'), item('2', { uom_details: [unit] })],
  ],
  ['', [item('1'), item('2')]],
])('returns the first fault of a batch: "%s"', (fault, items) => {
  expect(checkBatch(items, [existing])).toBe(fault)
})

test('steps from the last item to the first, and back', () => {
  const numbers = ['1', '2', '3']
  // Without a shown item, the step forward starts at place -1 and reaches 0. From "3", place 3 % 3
  // is 0 again.
  expect([null, '1', '3'].map((shown) => nextItem(numbers, shown, 1))).toEqual(['1', '2', '1'])
  // Without a shown item, the step back goes straight to place -1, which is the last. Adding the
  // step to -1 would give -2, and so "2".
  expect([null, '1', '3'].map((shown) => nextItem(numbers, shown, -1))).toEqual(['3', '3', '2'])
})

test('saves corrected items with everything that belongs to them, and then removes them from the list', async () => {
  // A 404 for the units of a new item must not stop the second attempt.
  const backend = withoutEmptyLists(createBackend(), 404)
  const client = await openClient('/item_mstr?tab_selections_name=incomplete', { backend })
  // A function, because the table has to be read after the items were submitted.
  const stored = () => backend.rows('item').filter(({ brand }) => brand === 'Nilgiri')
  const [first] = backend.rows('in_complete_item')
  // If the section of the item does not exist, one from its division is taken, since the page
  // offers only sections that can be found.
  const section =
    backend.rows('spare_parts_master').find(({ id }) => id === first!.section_id) ??
    backend.row('spare_parts_master', { spare_group_name: first!.division_id })
  const category = backend.row('item_category', { id: first!.item_category_id })

  await client.click('Correct Item')
  await client.see('Submit')
  await client.click('Submit')
  // Submitting without a change shows that the check runs before anything is saved.
  await client.see('Item Code is empty for sno. 1.')
  await client.click('OK')

  await client.choose('1, Section', String(section.spare_parts_name))
  // The category has to follow the section, because choosing a section clears it. With both set,
  // the item code can be joined from all levels.
  await client.choose('1, Item Category', String(category.name))
  await client.fill('2, Bar Code', 'N-200')
  await client.fill('3, Bar Code', 'N-300')
  // The items themselves are saved before this request fails, which leaves the batch half done.
  client.fail('POST', 'tapi/item_uom_multiple_insert')
  await client.click('Submit')
  await client.see('Their units are missing.')
  // Rejected items are deleted as the last step of a batch, so all three must still be there.
  expect(backend.rows('in_complete_item')).toHaveLength(3)

  // The second attempt skips the check. Otherwise the items saved by the first one would count as
  // already existing.
  await client.click('Submit')
  await expect.poll(() => backend.rows('in_complete_item')).toEqual([])
  await client.see('No refused items are waiting for correction')
  const ids = stored().map(({ id }) => id)
  // The lengths have to match as well, so this also fails if the second attempt saves an item
  // twice.
  expect(stored()).toMatchObject([
    { bar_code: 'N-100', spare_parts_master_id: section.id, item_code: expect.any(String) },
    { bar_code: 'N-200' },
    { bar_code: 'N-300' },
  ])
  expect(
    backend.rows('item_uom').filter(({ item_mstr_id }) => ids.includes(Number(item_mstr_id))),
  ).toHaveLength(3)
})

test('builds the names of corrected items again, but keeps those that were typed', async () => {
  const backend = createBackend()
  const { id: _, ...refused } = backend.rows('in_complete_item')[0]!
  // "Chain" does not begin with the name built from the parts, so it counts as the item's own name
  // from the start.
  backend.insert('in_complete_item', { ...refused, sno: '4', itemname: 'Chain' })
  const client = await openClient('/item_mstr?tab_selections_name=incomplete', { backend })
  const category = backend.row('item_category', { id: backend.rows('in_complete_item')[1]!.item_category_id })
  await client.click('Correct Item')
  await client.fill('2, Item Name', 'Rope')
  // The brand is a part of built names. Item 2 has a typed name by now, so this must not replace
  // it.
  await client.fill('2, Brand', 'Omega')
  await client.fill('3, Brand', 'Omega')
  await client.fill('4, Brand', 'Omega')
  expect(await client.valueOf('2, Item Name')).toBe('Rope')
  // Item 3 still has a built name, so the new brand shows up in front of color, packaging unit and
  // category.
  expect(await client.valueOf('3, Item Name')).toBe(`Omega/N-3/Piece/${category.name}`)
  expect(await client.valueOf('4, Item Name')).toBe('Chain')
})

test('saves the other items once those that already exist have been removed', async () => {
  const backend = createBackend()
  // It has no brand, which keeps it out of the rows that are compared at the end.
  backend.insert('item', { vendor_bar_code: 'N-200', name: 'Rope' })
  const client = await openClient('/item_mstr?tab_selections_name=incomplete', { backend })
  await client.click('Correct Item')
  // This item lacks a code, and that fault would be reported before the bar code.
  await client.click('Remove item 1')
  // The second click of a double-click hits the next item, which must stay.
  document
    .querySelector('[title="Remove item 2"]')!
    .dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 2 }))
  await client.fill('2, Bar Code', 'N-200')
  await client.fill('3, Bar Code', 'N-300')
  await client.click('Submit')
  await client.see('BarCode already exists for Sno. 2')
  await client.click('OK')
  await client.click('Remove item 2')
  await client.click('Submit')
  await client.see('No refused items are waiting for correction')
  const stored = backend.rows('item').filter(({ brand }) => brand === 'Nilgiri')
  // Just one row may be left: the two removed items must not be saved, and the clash must not hold
  // back the third.
  expect(stored).toMatchObject([{ bar_code: 'N-300' }])
})
