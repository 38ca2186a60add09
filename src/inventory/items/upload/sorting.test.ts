import { expect, test } from 'vitest'
import { columnName, type SheetValue } from '@/kit/values/sheets'
import type { Attribute } from '../attributes'
import { pictureFileName } from './batch-item'
import { overlooked } from './overlooked'
import { readItems, uploadLists } from './resolve-row'
import { splitRows, type ExistingItem } from './split-rows'
import { missingHeadings, templateSheets } from './workbook'

const master = (id: number, name: string, code: string | null = name) => [{ id, name, code }]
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
const lists = uploadLists(
  {
    levels: {
      division_id: [...master(1, 'D', 'old'), ...master(2, 'd ', 'D')],
      section_id: master(3, 'S'),
      item_category_id: master(4, 'C'),
      item_type_id: [...master(5, '12'), ...master(9, 'Codeless', null)],
      item_classification_id: master(6, 'K'),
    },
    hsCodes: [{ id: 7, name: '853650', description: 'Switches' }],
    units: [{ id: 8, name: 'Box' }],
  },
  [
    attribute('Grade', 'List', 'Fine', 'Coarse'),
    attribute('Warranty Enabled', 'Yes/No'),
    attribute('Made', 'Text'),
  ],
)

type Cells = Record<string, SheetValue>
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
const read = (items: Cells[], units: Cells[] = [], conversions: Cells[] = []) =>
  readItems([sheet(...items), sheet(...units), sheet(...conversions)], lists)

test('replaces the names in a workbook with records, and reads the values of attributes', () => {
  const made = new Date(2026, 0, 1)
  const [item] = read(
    [{ ...row, Grade: ' fine', 'Warranty Enabled': 'YES', WarrantyPeriodFrom: made, Made: made }],
    [
      { ItemSno: '1', Type: 'Selling UOM', Uom: ' BOX ' },
      { ItemSno: 1, Type: 'selling uom', Uom: 'Crate' },
      { ItemSno: 5, Type: 'Selling UOM', Uom: 'Box' },
    ],
  )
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
  expect(item!.cells).toEqual({ ...row, WarrantyPeriodFrom: '2026-01-01' })
})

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
  expect([savable, refused].map((rows) => rows.map(({ sno }) => sno))).toEqual([['8'], ['7']])
})

test('reports the parts of a workbook that are ignored', () => {
  const items = read(
    [
      { ...row, HSCode: '9' },
      { ...row, Sno: 2, HSCode: null },
    ],
    [{ ItemSno: 2, Type: 'Selling UOM', Uom: 'Crate' }],
  )
  const sheets = [
    { name: 'Items', headings: ['Sno', 'Bar Code', 'made', 'Remarks'] },
    { name: 'Units', headings: ['ItemSno', 'Type', 'Uom', 'UOM'] },
    { name: 'Conversions', headings: [] },
  ]
  expect(overlooked(sheets, items, lists.attributes)).toEqual([
    'Items: the column “Bar Code” was left out. Its heading has to be “BarCode”.',
    'Items: the column “made” was left out. Its heading has to be “Made”.',
    'HSN code left empty, because it is not in "HSN codes": Sno 1.',
    'Unit left empty, because it is not in "Units of measure": Sno 2.',
  ])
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
  expect(missingHeadings(sheets.slice(0, 1).concat(sheets[0]!, sheets[0]!), [])).toContain('itemsno')
})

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
