import { percentOf, sumOf } from '@/kit/values/money'
import type { Price } from './price-periods'

type Discounted = Pick<Price, 'selling_price' | 'discount_rate' | 'discount_per'>

/** Enters something of a price. The amount is what is taken off: it follows from the percentage, and that from the amount. */
export function enterPrice(price: Discounted, field: keyof Discounted, text: string) {
  price[field] = text
  const { selling_price, discount_rate, discount_per } = price
  if (!Number(selling_price)) return
  const isByAmount = field === 'discount_rate' || (field === 'selling_price' && !discount_per)
  if (isByAmount)
    price.discount_per =
      discount_rate && String(sumOf([(Number(discount_rate) * 100) / Number(selling_price)]))
  else price.discount_rate = discount_per && String(percentOf(selling_price, discount_per))
}
