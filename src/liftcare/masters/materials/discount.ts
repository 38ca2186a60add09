import { percentOf, sumOf } from '@/kit/values/money'
import type { Price } from './price-periods'

type Discounted = Pick<Price, 'selling_price' | 'discount_rate' | 'discount_per'>

type Discount = 'discount_rate' | 'discount_per'

/** Of amount and percentage, the one that was typed last; the other follows from it. */
const typed = new WeakMap<Discounted, Discount>()

/** A stored price does not say so: its percentage stays if the amount is exactly its share. */
const storedLead = ({ selling_price, discount_rate, discount_per }: Discounted): Discount =>
  !discount_rate || percentOf(selling_price, discount_per) === Number(discount_rate)
    ? 'discount_per'
    : 'discount_rate'

/** Enters something of a price. With another selling price the discount stays as it was typed. */
export function enterPrice(price: Discounted, field: keyof Discounted, text: string) {
  const lead = field === 'selling_price' ? (typed.get(price) ?? storedLead(price)) : field
  typed.set(price, lead)
  price[field] = text
  const { selling_price, discount_rate, discount_per } = price
  if (!Number(selling_price)) return
  if (lead === 'discount_rate')
    price.discount_per =
      discount_rate && String(sumOf([(Number(discount_rate) * 100) / Number(selling_price)]))
  else price.discount_rate = discount_per && String(percentOf(selling_price, discount_per))
}
