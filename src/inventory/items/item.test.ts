/*
 * Checks the rules for items that work without a screen: codes, names, field checks, the request
 * body and who may still decide. Most cases are tables of input and expected result, so a new edge
 * case is usually one more row. The expected texts are the exact messages and names that users
 * see.
 */
import { expect, test } from 'vitest'
import { isAwaited } from './decisions'
import { detailRows } from './detail-rows'
import { neededDecimal, neededNumber } from './field-rules'
import { itemName, sizedName } from './item-name'
import { isLitreSection, itemCode, type CodeSetting, type Level } from './levels'
import { pictureTooLarge } from './picture'
import { emptyItem, fieldsOf, itemBody } from './record/item'

/**
 * Section and Item Classification have no code here, so the default order of five levels gives
 * just "DCT".
 */
const codes = new Map<Level, string>([
  ['Division', 'D'],
  ['Item Category', 'C'],
  ['Item Type', 'T'],
])

// A level may be used twice, and "Brand" is no level and adds nothing: C + D + D + T. An empty
// setting still counts as a setting, so it yields no code instead of the default order.
test.each<[code: string, setting?: CodeSetting]>([
  ['DCT'],
  [
    'CDDT',
    {
      first_part: 'Item Category',
      second_part: 'Division',
      third_part: 'Division',
      fourth_part: 'Item Type',
      fifth_part: 'Brand',
    },
  ],
  ['TD', { first_part: 'Item Type', second_part: 'Division', third_part: null }],
  ['', {}],
])('builds the code "%s" in the order of the setting', (code, setting) => {
  expect(itemCode(codes, setting)).toBe(code)
})

test('builds names from the parts that exist', () => {
  expect(itemName({ colors: 'P-12', category: 'Ropes' })).toBe('/P-12/Ropes')
  expect(itemName({ brand: 'Otto', packaging_unit: 'Box' })).toBe('Otto/Box')
  expect(sizedName({ brand: '12', colors: '40', type: 'Rope', material: 'Steel' })).toBe(
    'D12 T 40 mm Rope Steel',
  )
})

test('recognises the section with a content in litres, ignoring case and surrounding spaces', () => {
  expect([' Alcoholic BEVERAGES ', 'Alcoholic Beverage', null].map(isLitreSection)).toEqual([
    true,
    false,
    false,
  ])
})

test('saves an old item without a litre content ratio as it was', () => {
  const stored = { ...emptyItem(), id: 7, ltr_content_ratio: null }
  expect(itemBody(fieldsOf(stored)).ltr_content_ratio).toBeNull()
})

test('rejects a picture as soon as its size rounds up to 5 MB', () => {
  // At 1,048,576 bytes per MB, 4.99995 MB is about 5,242,827.6 bytes. The limit lies between these
  // two sizes, as it does when rounding to four decimals.
  expect([5_242_827, 5_242_828].map(pictureTooLarge)).toEqual([false, true])
})

test.each([
  ['.5', true, true],
  ['-', true, 'Number must be valid'],
  ['1.', 'Number must be valid', true],
  ['12 kg', 'Number must be valid', true],
  ['', 'Field is Required', 'Field is Required*'],
])('checks "%s" as a decimal and as a number', (typed, decimal, number) => {
  expect([neededDecimal(typed), neededNumber(typed)]).toEqual([decimal, number])
})

test('flags each kind of rows, so that the server keeps the saved rows of an empty kind', () => {
  // The flags are texts, not booleans. A kind left out of the call gets no flag at all.
  expect(detailRows(5, { item_uom: [{ uom_id: 1 }], year_mark_space: [] })).toEqual({
    item_mstrs_id: 5,
    item_uom: [{ uom_id: 1 }],
    year_mark_space: [],
    is_item_uom: 'true',
    is_year_mark_space: 'false',
  })
})

// The item's status alone is not enough: "Approved" leaves a further decision possible, but no new
// submission.
test.each([
  [null, true, true],
  ['Open', true, false],
  ['Awaiting approval', true, false],
  ['Approved', true, false],
  ['Hold', true, true],
  ['Reject', false, false],
])(
  'an item with the status "%s" can be decided on: %s, and submitted again: %s',
  (status, awaited, reopens) => {
    const waiting = { id: 1, proc_approval_id: 2, proc_approval_setting_id: 3 }
    expect(isAwaited({ waiting, reopens: false }, status)).toBe(awaited)
    expect([isAwaited({ waiting, reopens: true }, status), isAwaited('resubmit', status)]).toEqual([
      reopens,
      reopens,
    ])
  },
)
