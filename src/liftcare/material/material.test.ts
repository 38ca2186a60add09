/*
 * Checks how lines are priced, numbered and stored. The tests of prices and numbers call plain
 * functions, while the store test works on an array in place of the server.
 */
import { expect, test } from 'vitest'
import { lineStore } from './store-lines'
import { pricesOf, totalOf, type PricedLine } from './prices'
import { requestLine, type RequestRow } from './request'

const line = (entries: Partial<PricedLine>): PricedLine => ({
  id: 1,
  item_mstr_id: 1,
  item_type: 1,
  reason_for_requirement_id: 1,
  quantity: 1,
  selling_price: 0,
  discount_rate: null,
  discount_per: null,
  warranty: 1,
  ...entries,
})

test('rounds the total of a quotation only once, and charges nothing for free lines', () => {
  const lines = [
    line({ selling_price: 1200, discount_rate: '200', quantity: 2 }),
    line({ selling_price: '450.5', quantity: 3, warranty: 0 }),
  ]
  // The discount leaves 1200 - 200 = 1000 for each of the two pieces. The free line keeps its
  // price per piece, but its total is 0.
  expect(lines.map(pricesOf)).toEqual([
    { price_peritem: 1000, total_price: 2000 },
    { price_peritem: 450.5, total_price: 0 },
  ])
  expect(totalOf(lines)).toBe('2000.00')
  // The sum is 0.668, which gives 0.67. Rounding each line first would give 0.33 + 0.33 = 0.66.
  expect(totalOf([line({ selling_price: 0.334 }), line({ selling_price: 0.334 })])).toBe('0.67')
  // Without lines, the total is the number 0, not the text '0.00'.
  expect(totalOf([])).toBe(0)
})

test('saves whole pieces, and shows in the number of a line whether it is billed', () => {
  const row = { quantity: '2.5', warranty: 1 } as RequestRow
  expect(requestLine(row, 57)).toMatchObject({ quantity: 2, mr_no: '57-1' })
  expect(requestLine({ ...row, warranty: null }, 57)).toMatchObject({ scope_bill_flag: null, mr_no: '57-2' })
})

test('a retry adds only the missing lines, and removes those that were changed', async () => {
  const held: { id: number; key: string }[] = []
  let fails = 'b'
  const store = lineStore<string>({
    read: () => Promise.resolve([...held]),
    keyOf: (key) => key,
    create(key) {
      if (key === fails) return Promise.reject(new Error('away'))
      held.push({ id: held.length + 1, key })
      return Promise.resolve()
    },
    remove(id) {
      held.splice(
        held.findIndex((one) => one.id === id),
        1,
      )
      return Promise.resolve()
    },
  })
  // Both 'a' lines are stored although 'b' fails. The second call therefore has to remove one 'a'
  // and add 'b' and 'c'.
  await expect(store(['a', 'b', 'a'])).rejects.toThrow('1 of 3 lines')
  fails = ''
  await store(['a', 'b', 'c'])
  expect(held.map(({ key }) => key).sort()).toEqual(['a', 'b', 'c'])
})
