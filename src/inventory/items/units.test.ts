/*
 * Checks how the units and conversions of an item are derived, preset and copied. Each case builds
 * plain rows, passes them through unitsOf, which gives a kind without units one blank row, and
 * compares what the function under test returns. The cases share only constants and row builders,
 * so their order does not matter.
 */
import { expect, test } from 'vitest'
import { copiedUnits, deriveConversions, qzvPresets, unitsOf, type Conversion, type UnitRow } from './units'

const [KG, BOX, PCS] = [1, 2, 3]
const conversion = (from_uom_id: number | null, to_uom_id: number | null, factors: string | null = '5') => ({
  from_uom_id,
  to_uom_id,
  factors,
})
const bought = (uom_id: number | null): UnitRow => ({ type: 'Purchase UOM', uom_id })
const sold = (uom_id: number | null): UnitRow => ({ type: 'Selling UOM', uom_id })

// Derived rows are written as "from>to factor" with nothing in place of null, so "> " is the blank
// row left when no conversion remains. In the first case BOX is both bought and sold, which adds
// "2>2 1" after the typed "1>3 5".
test.each<[why: string, units: UnitRow[], typed: Conversion[], derived: string[]]>([
  [
    'a unit that is bought and sold converts by 1, after the rows entered',
    [bought(KG), bought(BOX), sold(BOX), sold(PCS)],
    [conversion(KG, PCS)],
    ['1>3 5', '2>2 1'],
  ],
  ['two purchases in one unit count once', [bought(BOX), bought(BOX), sold(BOX)], [], ['2>2 1']],
  ['a row from a unit to itself is removed', [bought(KG), sold(PCS)], [conversion(BOX, BOX)], ['> ']],
  [
    'an incomplete row stays, an empty one is removed',
    [bought(KG)],
    [conversion(null, null), conversion(KG, null)],
    ['1> 5'],
  ],
  ['two missing units are not the same unit', [bought(null), sold(null)], [], ['> ']],
])('derives the conversions: %s', (_, rows, typed, derived) => {
  expect(
    deriveConversions(unitsOf(rows, typed)).map(
      ({ from_uom_id, to_uom_id, factors }) => `${from_uom_id ?? ''}>${to_uom_id ?? ''} ${factors ?? ''}`,
    ),
  ).toEqual(derived)
})

test('starts with metres and tonnes for tenants with QZV, if there are units with such names', () => {
  const units = qzvPresets(unitsOf(), [
    { id: 7, name: 'METER' },
    { id: 8, name: 'TONNES' },
  ])
  expect(units.kinds['Purchase UOM']).toEqual([{ type: 'Purchase UOM', uom_id: 8 }])
  // Names must match a listed spelling exactly. "TONNES" does and gives 8, "METER" does not, so
  // this unit stays null.
  expect(units.kinds['Counting UOM']).toEqual([{ type: 'Counting UOM', uom_id: null }])
  expect(units.conversions).toEqual([{ from_uom_id: null, to_uom_id: 8, factors: null }])
})

test('keeps the units of a kind if the copied item has none of that kind', () => {
  const own = unitsOf([sold(PCS), bought(KG)], [conversion(KG, PCS)])
  const copy = copiedUnits(own, {
    count_uom_dtls_arr: [],
    selling_uom_dtls_arr: [],
    purchase_uom_dtls_arr: [{ uom_id: BOX }],
    item_uom_factors_array: [],
  })
  expect(copy.kinds['Purchase UOM']).toEqual([bought(BOX)])
  expect(copy.kinds['Selling UOM']).toEqual([sold(PCS)])
  // An empty list of factors keeps the current conversions, even though the purchase unit changes
  // from KG to BOX.
  expect(copy.conversions).toEqual([conversion(KG, PCS)])
})
