/*
 * Tests that enterPrice keeps amount and percentage of a discount consistent, whichever of the
 * three fields is typed, and that the leading field survives a new selling price.
 */
import { expect, it } from 'vitest'
import { enterPrice } from './discount'

// 12.5 percent of 800 is 100, and 40 of 800 is 5 percent. In the third case 80 is exactly 10
// percent of 800, so the percentage leads and the amount grows to 100.
it.each<[string, Parameters<typeof enterPrice>[1], string, string[]]>([
  ['calculates the amount from the percentage', 'discount_per', '12.5', ['800', '100', '12.5']],
  ['calculates the percentage from the amount', 'discount_rate', '40', ['800', '40', '5']],
  ['keeps the percentage when the price changes', 'selling_price', '1000', ['1000', '100', '10']],
  ['has no discount without a percentage', 'discount_per', '', ['800', '', '']],
])('%s', (_, field, text, [selling_price, discount_rate, discount_per]) => {
  // A new object for each case, because enterPrice remembers the leading field by object.
  const price = { selling_price: '800', discount_rate: '80', discount_per: '10' }
  enterPrice(price, field, text)
  expect(price).toEqual({ selling_price, discount_rate, discount_per })
})

// In the second case 33.33 percent of 300 is 99.99, not 100, so the amount leads and becomes 25
// percent of 400.
it.each<[string, string[], string[]]>([
  ['an amount without a percentage', ['800', '50', '0'], ['1000', '50', '5']],
  ['an amount that no percentage gives exactly', ['300', '100', '33.33'], ['400', '100', '25']],
  ['a percentage without an amount', ['800', '', '10'], ['1000', '100', '10']],
])('keeps %s when the selling price changes', (_, before, after) => {
  const [selling_price, discount_rate, discount_per] = before as [string, string, string]
  // The lead is settled by the first call, while the old price is still there. The empty text then
  // leaves both discounts untouched.
  const price = { selling_price, discount_rate, discount_per }
  // Typed digit by digit, starting with an empty field.
  for (const length of [0, 1, 2, 3, 4]) enterPrice(price, 'selling_price', after[0]!.slice(0, length))
  // Compares by position, so the properties must be created in the order of the arrays.
  expect(Object.values(price)).toEqual(after)
})

it('keeps an amount that was typed after a percentage', () => {
  // Typing 40 makes the amount lead, so at a price of 1000 it stays and the percentage falls from
  // 5 to 4.
  const price = { selling_price: '800', discount_rate: '80', discount_per: '10' }
  enterPrice(price, 'discount_rate', '40')
  enterPrice(price, 'selling_price', '1000')
  expect(price).toMatchObject({ discount_rate: '40', discount_per: '4' })
})
