/*
 * Changes one field of a price of 800 with a discount of 80, or 10 percent, and checks all three
 * fields afterwards.
 */
import { expect, it } from 'vitest'
import { enterPrice } from './discount'

it.each<[string, Parameters<typeof enterPrice>[1], string, string[]]>([
  ['the percentage gives the amount', 'discount_per', '12.5', ['800', '100', '12.5']],
  ['the amount gives the percentage', 'discount_rate', '40', ['800', '40', '5']],
  ['the percentage stays with another price', 'selling_price', '1000', ['1000', '100', '10']],
  ['without one there is no discount', 'discount_per', '', ['800', '', '']],
])('%s', (_, field, text, [selling_price, discount_rate, discount_per]) => {
  // Each case needs a new object, because `enterPrice` changes it in place and remembers for it
  // which discount field leads.
  const price = { selling_price: '800', discount_rate: '80', discount_per: '10' }
  enterPrice(price, field, text)
  expect(price).toEqual({ selling_price, discount_rate, discount_per })
})
