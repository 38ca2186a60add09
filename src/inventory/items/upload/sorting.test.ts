/*
 * Runs small workbooks, written as plain cell objects, through the steps of an upload and checks
 * what comes out. `read` turns up to three sheets into items with the help of `lists`, and the
 * tests then pass these items on to the code that splits, names or reports them. The fixtures
 * depend on each other: `row` names records in `lists`, and `existing` repeats the ids that `row`
 * resolves to, so a change to one shifts the expectations of several tests. Tests share `row` and
 * override its cells in copies.
 */
import { expect, test } from 'vitest'
import { columnName, type SheetValue } from '@/kit/values/sheets'
import type { Attribute } from '../attributes'
import { pictureFileName } from './batch-item'
import { nameApart } from './name-apart'
import { overlooked } from './overlooked'
import { readItems, uploadLists } from './resolve-row'
import { splitRows, type ExistingItem } from './split-rows'
import { hasRepeatedNumber, missingHeadings, templateSheets } from './workbook'

/**
 * The code defaults to the name, so a record without a code needs an explicit null. The record
 * comes in an array so that several can be spread into one level.
 */
const master = (id: number, name: string, code: string | null = name) => [{ id, name, code }]
/**
 * The name doubles as the id. Entry ids start at 1, so "Fine" is 1 and "Coarse" is 2 in the list
 * of Grade.
 */
const attribute = (name: string, field_type: Attribute['field_type'], ...entries: string[]): Attribute => ({
  id: name,
  name,
  description: null,
  field_type,
  is_display: true,
  attribute_lookup_dataset: entries.map((entry, id) => ({ id: id + 1, name: entry })),
  attribute_list_id: null,
  attribute_text: null,
})
/**
 * Both divisions have the same name once case and spaces are ignored, and the last one wins. So "
 * D" in `row` resolves to id 2 with the code "D", not to "old".
 */
const lists = uploadLists(
  {
    levels: {
      division_id: [...master(1, 'D', 'old'), ...master(2, 'd ', 'D')],
      section_id: master(3, 'S'),
      item_category_id: master(4, 'C'),
      item_type_id: [...master(5, '12'), ...master(9, 'Codeless', null), ...master(10, 'T')],
      item_classification_id: [...master(6, 'K'), ...master(11, 'L')],
    },
    hsCodes: [{ id: 7, name: '853650', description: 'Switches' }],
    units: [{ id: 8, name: 'Box' }],
  },
  [
    attribute('Grade', 'List', 'Fine', 'Coarse'),
    attribute('Warranty Enabled', 'Yes/No'),
    attribute('Made', 'Text'),
    attribute('Height', 'Integer'),
  ],
)

type Cells = Record<string, SheetValue>
/**
 * ItemType, HSCode and BarCode are numbers here, so they match records and bar codes only after
 * conversion to text.
 */
const row: Cells = {
  Sno: 1,
  Division: ' D',
  Section: 's',
  ItemCategory: 'C',
  ItemType: 12,
  ItemClassification: 'K',
  HSCode: 853650,
  Brand: 'Otto',
  Color: 'P-1',
  PackagingUnit: null,
  BarCode: 89,
  ImageLink: null,
}
const sheet = (...rows: Cells[]) => ({ rows: rows.map((cells, index) => ({ number: index + 2, cells })) })
/**
 * `readItems` takes the sheets by position and reads the rows of all three, so an omitted one is
 * passed as a sheet without rows.
 */
const read = (items: Cells[], units: Cells[] = [], conversions: Cells[] = []) =>
  readItems([sheet(...items), sheet(...units), sheet(...conversions)], lists)

test('replaces the names in a workbook with records, and reads the values of attributes', () => {
  // Midnight in local time. Converting it through UTC would give 2025-12-31 in time zones east of
  // Greenwich.
  const made = new Date(2026, 0, 1)
  const [item] = read(
    [{ ...row, Grade: ' fine', 'Warranty Enabled': 'YES', WarrantyPeriodFrom: made, Made: made }],
    [
      { ItemSno: '1', Type: 'Selling UOM', Uom: ' BOX ' },
      { ItemSno: 1, Type: 'selling uom', Uom: 'Crate' },
      { ItemSno: 5, Type: 'Selling UOM', Uom: 'Box' },
    ],
  )
  // `toMatchObject` also compares the length of arrays, so the two units show that the one for Sno
  // 5, which has no item, is dropped. The type has to match exactly: "selling uom" gets null.
  expect(item).toMatchObject({
    sno: '1',
    division_id: 2,
    only_code: 'DSC12K',
    hs_code_id: 7,
    hs_code_desc: 'Switches',
    barcode: '89',
    itemname: 'Otto/P-1/C',
    uom_details: [
      { type_id: 'Selling UOM', uom_id: 8 },
      { type_id: null, uom_id: null },
    ],
  })
  // There are three entries for four attributes, because `row` has no Height column.
  expect(
    item!.attributelist.map((entry) => [
      entry.attribute_list_id,
      entry.attribute_text,
      entry.warranty_from_period,
      entry.warranty_to_period,
    ]),
  ).toEqual([
    [1, null, null, null],
    [null, 'Yes', '2026-01-01', null],
    [null, '2026-01-01', null, null],
  ])
  // Attribute columns are taken out of the kept cells, since `attributelist` carries their values.
  // WarrantyPeriodFrom is no attribute, so it stays, and " D" keeps its space.
  expect(item!.cells).toEqual({ ...row, WarrantyPeriodFrom: '2026-01-01' })
})

test('reads "10%" as 10 in attributes, but as 0.1 in factors', () => {
  const [item] = read(
    [{ ...row, Made: '10%', Height: '10%' }],
    [],
    ['96.4%', '10%'].map((Factors) => ({ ItemSno: 1, FromUom: 'Box', ToUom: 'Box', Factors })),
  )
  expect(item!.attributelist.map(({ attribute_text }) => attribute_text)).toEqual(['10%', '10'])
  expect(item!.uom_convertion_details.map(({ Factors }) => Factors)).toEqual([0.964, 0.1])
})

test('removes stray spaces and the commas of numbers, but not the spaces around the type of a unit', () => {
  const [item] = read(
    [{ ...row, Brand: ' Otto ', Color: ' ', BarCode: ' 89', Made: 'by hand ', Height: '1,200 ' }],
    [{ ItemSno: 1, Type: 'Selling UOM ', Uom: 'Box' }],
    [
      { ItemSno: 1, FromUom: ' Box', ToUom: 'Box', Factors: ' 1,000' },
      { ItemSno: 1, FromUom: 'Box', ToUom: 'Box', Factors: 0.5 },
    ],
  )
  expect(item).toMatchObject({ brand: 'Otto', color: null, barcode: '89', itemname: 'Otto/C' })
  expect(item!.attributelist.map(({ attribute_text }) => attribute_text)).toEqual(['by hand', '1200'])
  // With the space, the text equals no known kind, and `splitRows` would refuse the item.
  expect(item!.uom_details).toMatchObject([{ type_id: null }])
  // A factor given as text remains a string after its comma is removed, while a numeric cell
  // passes unchanged.
  expect(item!.uom_convertion_details).toMatchObject([{ FromUom: 'Box', Factors: '1000' }, { Factors: 0.5 }])
})

/**
 * Has the five level ids that `row` resolves to, so by default only the brand, colour and bar code
 * decide whether the two are alike.
 */
const existing = (more: Partial<ExistingItem>): ExistingItem => ({
  bar_code: null,
  division_id: 2,
  section_id: 3,
  item_category_id: 4,
  item_type_id: 5,
  item_classification_id: 6,
  brand: null,
  colors: null,
  ...more,
})

// `refused` lists the Sno of the rejected rows. Repeats within the workbook are case-sensitive, so
// "a" and "A" are both accepted, but the comparison with existing items ignores case, so "ab"
// meets " AB". An existing "Otto" without a colour does not block a new "Otto" in "P-1", whereas a
// new item without a colour is blocked by any colour of its brand.
test.each<[why: string, items: Cells[], there: Partial<ExistingItem>[], refused: number[]]>([
  ['complete and new', [row], [{ brand: 'Otto' }, { brand: 'Otto', colors: 'P-2' }], []],
  ['without a level', [{ ...row, Section: 'T' }], [], [1]],
  ['of a level without a code', [{ ...row, ItemType: 'Codeless' }], [], [1]],
  ['without a bar code', [{ ...row, BarCode: null }], [], [1]],
  ['with the bar code of another row', [row, { ...row, Sno: 2, Color: 'P-2' }], [], [2]],
  [
    'with a bar code in other letters',
    [row, { ...row, Sno: 2, BarCode: 'a', Color: 'a' }, { ...row, Sno: 3, BarCode: 'A', Color: 'A' }],
    [],
    [],
  ],
  ['like another row', [row, { ...row, Sno: 2, BarCode: 90 }], [], [2]],
  ['with a bar code in use', [{ ...row, BarCode: 'ab' }], [{ bar_code: ' AB' }], [1]],
  ['like an item', [row], [{ brand: 'OTTO ', colors: 'p-1' }], [1]],
  [
    'without a colour, like an item of its brand',
    [{ ...row, Color: null }],
    [{ brand: 'otto', colors: 'P-9' }],
    [1],
  ],
  ['without a brand, like any item of its place', [{ ...row, Brand: null }], [{ brand: 'Otis' }], [1]],
])('decides whether to reject an item %s', (_, items, there, refused) => {
  const split = splitRows(read(items), there.map(existing))
  expect(split.refused.map(({ sno }) => Number(sno))).toEqual(refused)
  expect(split.savable).toHaveLength(items.length - refused.length)
})

test('rejects an item with an unknown type of unit, accepts an unknown unit, and adds a missing number', () => {
  const units = [
    { ItemSno: 7, Type: 'Selling', Uom: 'Box' },
    { ItemSno: 8, Type: 'Selling UOM', Uom: 'Crate' },
  ]
  const items = read(
    [
      { ...row, Sno: 7 },
      { ...row, Sno: null, BarCode: 90 },
    ],
    units,
  )
  const { savable, refused } = splitRows(items, [])
  // The missing number becomes 7 + 1 = 8, which also gives that row the second unit. Both rows
  // have the same levels, brand and colour, but 7 is already refused for its unit when repeats are
  // sought among the rest, so 8 can be saved.
  expect([savable, refused].map((rows) => rows.map(({ sno }) => sno))).toEqual([['8'], ['7']])
})

test('reports the parts of a workbook that are ignored', () => {
  const rows: Cells[] = [
    { ...row, HSCode: '9', Grade: 'Rough', 'Warranty Enabled': 'Y', ItemName: 'Belt', WarrantyPeriodTo: 'x' },
    { ...row, Sno: 2, HSCode: null, Grade: 'Fine', 'Warranty Enabled': true },
  ]
  const units = [
    { ItemSno: 2, Type: 'Selling UOM', Uom: 'Crate' },
    { ItemSno: 9, Type: 'Selling UOM', Uom: 'Box' },
  ]
  const items = read(rows, units)
  // Headings are given apart from the cells, so a sheet can have headings that none of its rows
  // use.
  const named = (name: string, headings: string[], cells: Cells[]) => ({
    ...sheet(...cells),
    name,
    headings,
    names: headings.map(columnName),
  })
  const sheets = [
    named('Items', ['Sno', 'Bar Code', 'made', 'Remarks', 'ItemName', 'WarrantyPeriodTo'], rows),
    named('Units', ['ItemSno', 'Type', 'Uom', 'UOM'], units),
    named('Conversions', [], []),
  ]
  // The comparison is exact and includes the order. "Remarks" and the second heading "UOM"
  // therefore have to go unmentioned, as does the empty HSCode of Sno 2.
  expect(overlooked(sheets, items, lists.attributes)).toEqual([
    'Items: the column “Bar Code” was left out. Its heading has to be “BarCode”.',
    'Items: the column “made” was left out. Its heading has to be “Made”.',
    'Columns not imported: ItemName',
    '"Grade" left empty, because its list does not have the value: Sno 1.',
    '"Warranty Enabled" saved as "No", because it has to be "Yes" or "No": Sno 1.',
    'HSN code left empty, because it is not in "HSN codes": Sno 1.',
    'Unit left empty, because it is not in "Units of measure": Sno 2.',
    'Units left out, because the first sheet has no such item: Sno 9.',
  ])
})

test('reads TRUE as "Yes", and finds the units of items whose numbers have leading zeros', () => {
  const [item] = read(
    [{ ...row, Sno: '007', 'Warranty Enabled': true }],
    [{ ItemSno: 7, Type: 'Selling UOM', Uom: 'Box' }],
  )
  // Both sheets reduce their numbers to "7", the key by which units find their item.
  expect(item).toMatchObject({ sno: '7', uom_details: [{ uom_id: 8 }] })
  expect(item!.attributelist[0]).toMatchObject({ attribute_text: 'Yes' })
  expect(hasRepeatedNumber(sheet({ Sno: '007' }, { Sno: 7 }))).toBe(true)
})

test.each<[why: string, items: Cells[], there: Partial<ExistingItem>[], names: string[]]>([
  ['unique', [row, { ...row, Color: 'P-2' }], [{ brand: 'Otto' }], ['Otto/P-1/C', 'Otto/P-2/C']],
  ['told apart by type', [row, { ...row, ItemType: 'T' }], [], ['Otto/P-1/C/12', 'Otto/P-1/C/T']],
  [
    'told apart by classification',
    [row, { ...row, ItemClassification: 'L' }],
    [],
    ['Otto/P-1/C/12/K', 'Otto/P-1/C/12/L'],
  ],
  ['like a saved one', [row], [{ brand: 'otto', colors: 'P-1', item_type_id: 10 }], ['Otto/P-1/C/12']],
])('makes the names of items %s', (_, cells, there, names) => {
  // Unique numbers and bar codes leave the names as the only thing that the rows of a case can
  // share.
  const items = read(cells.map((one, place) => ({ ...one, Sno: place + 1, BarCode: place + 1 })))
  // Changes `itemname` in place, so the names are read from the same items afterwards.
  nameApart(items, items, there.map(existing), lists)
  expect(items.map(({ itemname }) => itemname)).toEqual(names)
})

test('names only the last of several sheets that lack headings', () => {
  const attributes = [{ name: 'Née' }]
  const sheets = Object.entries(templateSheets(attributes)).map(([name, { headings }]) => {
    const left = headings.filter(
      (heading) => !['PackagingUnit', 'Uom', 'FromUom', 'Factors'].includes(heading),
    )
    return { name, headings: left, names: left.map(columnName), rows: [] }
  })
  expect(missingHeadings(sheets, attributes)).toBe(
    'Please fill the Mandatory Fields... fromuom, factors fields are missing in UomConversionsDetails Worksheet',
  )
  // The first sheet stands in all three places. It has no ItemSno column, which the units and
  // conversions need to find their items.
  expect(missingHeadings(sheets.slice(0, 1).concat(sheets[0]!, sheets[0]!), [])).toContain('itemsno')
})

// The text "__NULL__" counts as no picture, just like null. Rejected items are kept with this
// result as both `image_name` and `image_url`.
test.each([
  ['https://x.example/a/My%20Rope.png', 'My Rope.png'],
  ['https://x.example/rope.png?v=12', 'rope.png'],
  ['https://x.example/rope.png?v=1234', 'rope.png?v'],
  ['rope.png', 'rope.png'],
  ['__NULL__', ''],
  [null, ''],
])('saves the picture of %s as "%s"', (link, name) => {
  expect(pictureFileName(link)).toBe(name)
})
